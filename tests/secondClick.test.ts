/*
 * Checks in a bare page which presses of a quick series reach a button when the page changes under
 * the pointer. The module is loaded once and watches the whole document, while show replaces the
 * body for a test. The page itself keeps the list of heard presses, which is emptied before each
 * test.
 */
import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { type ModulePage, openModulePage } from '../tools/modulePage';

let stage: ModulePage;
let page: Page;

beforeAll(async () => {
  stage = await openModulePage(400, 300);
  page = stage.page;
  // As text: the test runner rewrites an import() it can see.
  await page.evaluate(`import(${JSON.stringify(stage.sourceUrl('app/game/ui/secondClick.ts'))})
    .then(({ watchSecondClicks, isSecondClick }) => {
      watchSecondClicks();
      globalThis.isSecondClick = isSecondClick;
    })`);
});
afterAll(() => stage.close());
beforeEach(() => page.evaluate('globalThis.heard = []'));

/** A page whose buttons say what was pressed; `onPress` runs after that. */
const show = (html: string, onPress: string) =>
  page.evaluate(
    (body, code) => {
      document.body.innerHTML = body;
      const run = new Function('button', code);
      // Assigning onclick replaces the handler of the page shown before, so a press is not heard
      // twice.
      document.body.onclick = ({ target }) => {
        const button = target as HTMLElement;
        (globalThis as unknown as { heard: string[] }).heard.push(button.id || button.textContent!);
        run(button);
      };
    },
    html,
    onPress,
  );

const ROWS = [1, 2, 3, 4].map((row) => `<p><button id=row${row}>×</button></p>`).join('');

test.each([
  ['a counter hears each press', '<button>+</button>', '', 4, ['+', '+', '+', '+']],
  [
    'figures may change',
    '<button>3 left</button>',
    "button.textContent = 3 - heard.length + ' left'",
    3,
    ['3 left', '2 left', '1 left'],
  ],
  ['a list loses one row', ROWS, 'button.parentElement.remove()', 2, ['row1']],
  ['a third press is for the next row', ROWS, 'button.parentElement.remove()', 3, ['row1', 'row2']],
  ['a switch ends switched', '<button>Follow</button>', "button.textContent = 'Following'", 2, ['Follow']],
  ['no quick press confirms', '<button>Delete</button>', "button.textContent = 'Sure?'", 4, ['Delete']],
  [
    'a window that comes up is not pressed',
    '<button>Buy</button>',
    "document.body.innerHTML = '<button>OK</button>'",
    2,
    ['Buy'],
  ],
])('%s', async (_, html, onPress, count, expected) => {
  await show(html, onPress);
  const { x, y } = await (await page.$('button'))!.clickablePoint();
  // The point is found once, so later presses hit whatever has moved there. With rows, the second
  // press lands on row2 and is not heard, and the third one is.
  await page.mouse.click(x, y, { count });
  expect(await page.evaluate('heard')).toEqual(expected);
});

test('what nobody means twice happens once for each control', async () => {
  // The press is already in the list when this runs, so pop takes back that same press.
  const deed = 'if (isSecondClick()) heard.pop()';
  await show('<button>Follow</button>', deed);
  await (await page.$('button'))!.click({ count: 3 });
  // Of five presses the first, third and fifth count, one for each of three rows. Follow comes
  // from the page before, as the list is not emptied in between.
  await show(ROWS, `${deed}; else button.parentElement.remove()`);
  await (await page.$('button'))!.click({ count: 5 });
  expect(await page.evaluate('heard')).toEqual(['Follow', 'row1', 'row2', 'row3']);
});

test('the next press is heard again, and so are keys', async () => {
  await show('<button>Delete</button>', "button.textContent = 'Sure?'");
  const button = (await page.$('button'))!;
  await button.click({ count: 2 });
  await page.keyboard.press('Enter');
  await button.click();
  expect(await page.evaluate('heard')).toEqual(['Delete', 'Sure?', 'Sure?']);
});
