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
    .then(({ watchSecondClicks, isSecondClick, rememberSight }) => {
      watchSecondClicks();
      Object.assign(globalThis, { isSecondClick, rememberSight });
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
  await page.mouse.click(x, y, { count });
  expect(await page.evaluate('heard')).toEqual(expected);
});

test('what nobody means twice happens once for each control', async () => {
  const deed = 'if (isSecondClick()) heard.pop()';
  await show('<button>Follow</button>', deed);
  await (await page.$('button'))!.click({ count: 3 });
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

test.each([
  [
    'a row that has come under the pointer',
    ROWS,
    "document.body.prepend(document.querySelector('p:last-child'))",
  ],
  [
    'a row in the place of another',
    ROWS,
    "document.querySelector('p').innerHTML = '<button id=new>×</button>'",
  ],
  ['another meaning', '<button>Start</button>', "document.querySelector('button').textContent = 'End'"],
])('what others have just changed hears no press: %s', async (_, html, change) => {
  await show(html, '');
  const { x, y } = await (await page.$('button'))!.clickablePoint();
  const heardAfter = async (ms: number) => {
    await page.evaluate(`rememberSight(document.body); ${change}`);
    await new Promise((done) => setTimeout(done, ms));
    await page.mouse.click(x, y);
    return page.evaluate('heard.length');
  };
  expect(await heardAfter(50)).toBe(0);
  // Nothing has changed since: this one has seen it.
  await page.evaluate('rememberSight(document.body)');
  expect(await heardAfter(600)).toBe(1);
});

test('a key that follows at once does what its button said, or nothing', async () => {
  await show('<button>Start</button>', '');
  await page.focus('button');
  await page.evaluate(`rememberSight(document.body); document.querySelector('button').textContent = 'End'`);
  await page.keyboard.press('Enter');
  expect(await page.evaluate('heard')).toEqual([]);
  await page.evaluate('rememberSight(document.body)');
  await new Promise((done) => setTimeout(done, 600));
  await page.keyboard.press('Enter');
  expect(await page.evaluate('heard')).toEqual(['End']);
});

test('who works through a list in one place is heard as soon as he sees the next row', async () => {
  await show(ROWS, 'setTimeout(() => { rememberSight(document.body); button.parentElement.remove() }, 300)');
  const { x, y } = await (await page.$('button'))!.clickablePoint();
  for (const left of [3, 2, 1]) {
    await page.mouse.click(x, y);
    await page.waitForFunction((rows) => document.querySelectorAll('p').length === rows, {}, left);
    await new Promise((done) => setTimeout(done, 250));
  }
  expect(await page.evaluate('heard')).toEqual(['row1', 'row2', 'row3']);
});

test('a box is ticked by a key also just after others have changed something', async () => {
  await show('<input type=checkbox id=box>', '');
  await page.focus('input');
  await page.evaluate('rememberSight(document.body)');
  await page.keyboard.press('Space');
  expect(await page.$eval('input', ({ checked }) => checked)).toBe(true);
});
