import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { type ModulePage, openModulePage } from '../tools/modulePage';

let stage: ModulePage;
let page: Page;

beforeAll(async () => {
  stage = await openModulePage(800, 600);
  page = stage.page;
});
afterAll(() => stage.close());

beforeEach(async () => {
  // As text: the test runner rewrites an import() it can see.
  await page.evaluate(`import(${JSON.stringify(stage.sourceUrl('app/game/admin/dialog.tsx'))}).then((dialogs) => {
    Object.assign(globalThis, { dialogs, heard: [], answers: {} });
    globalThis.onkeydown = (event) => heard.push(event.code);
    globalThis.onkeyup = null;
  })`);
});

/** Opens a dialog; its answer is kept under the message. */
const ask = (kind: 'uiConfirm' | 'uiAlert' | 'uiPrompt', message: string, ...rest: unknown[]) =>
  page.evaluate(
    (name, text, more) => {
      const { dialogs, answers } = globalThis as unknown as Record<string, Record<string, unknown>>;
      const open = dialogs[name] as (...values: unknown[]) => Promise<unknown>;
      open(text, ...more).then((answer) => {
        answers[text] = answer;
      });
    },
    kind,
    message,
    rest,
  );
const answers = () => page.evaluate(() => (globalThis as unknown as { answers: object }).answers);

test('keys answer the newest dialog alone, and nothing below hears them', async () => {
  await ask('uiConfirm', 'first');
  await ask('uiConfirm', 'second');
  await page.keyboard.press('KeyW');
  await page.keyboard.press('Escape');
  expect(await answers()).toEqual({ second: false });
  await page.keyboard.press('Enter');
  expect(await answers()).toEqual({ second: false, first: true });
  await page.keyboard.press('KeyW');
  expect(await page.evaluate(() => (globalThis as unknown as { heard: string[] }).heard)).toEqual(['KeyW']);
});

test('a key held since before is let go, others pass unheard', async () => {
  await page.evaluate("globalThis.onkeyup = (event) => heard.push(event.code + ' up')");
  await page.keyboard.down('KeyW');
  await ask('uiAlert', 'wait');
  await page.keyboard.down('KeyW');
  await page.keyboard.press('KeyA');
  await page.keyboard.up('KeyW');
  expect(await page.evaluate('heard')).toEqual(['KeyW', 'KeyW up']);
  await page.keyboard.press('Enter');
});

test.each([
  ['Escape accepts what has one button', 'uiAlert', [], 'Escape', true],
  ['Enter answers an empty text', 'uiPrompt', [''], 'Enter', ''],
  ['Escape answers no text', 'uiPrompt', ['old'], 'Escape', null],
  ['Space presses Cancel under a warning', 'uiConfirm', [{ danger: true }], 'Space', false],
  ['Enter accepts in spite of a warning', 'uiConfirm', [{ danger: true }], 'Enter', true],
] as const)('%s', async (_, kind, rest, key, answer) => {
  await ask(kind, 'question', ...rest);
  await page.keyboard.press(key);
  expect(await answers()).toEqual({ question: answer });
});

test('the double click that asks a question does not press the button that comes up under it', async () => {
  await ask('uiConfirm', 'where');
  const { x, y } = await (await page.$('[name=ok]'))!.clickablePoint();
  await page.mouse.click(x, y);
  await page.evaluate(`addEventListener('mousedown', () => dialogs.uiConfirm('asked')
    .then((answer) => { answers.asked = answer; }), { once: true })`);
  await page.mouse.click(x, y, { count: 2 });
  expect(await answers()).toEqual({ where: true });
  await page.mouse.click(x, y);
  expect(await answers()).toEqual({ where: true, asked: true });
});

test('text from outside is shown as text', async () => {
  await ask('uiAlert', '<img src=x onerror="document.title=1">\nsecond line');
  expect(await page.$$('[role=dialog] img')).toHaveLength(0);
  await page.keyboard.press('Enter');
});
