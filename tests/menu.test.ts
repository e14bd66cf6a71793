import type { Page } from 'puppeteer-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { closeWindow, enter, openStage, openWindow, type Stage, square } from './harness';

let stage: Stage;
let page: Page;

beforeAll(async () => {
  stage = await openStage({ city: square(), admins: ['mia'] });
  page = await stage.play('mia');
});
afterAll(() => stage.close());
afterEach(async () => {
  const open = await shown();
  if (open.includes('settings')) await page.keyboard.press('Escape');
  if (open.includes('menu')) await closeWindow(page, 'Escape', '#menu');
});

const shown = () =>
  page.$$eval('#menu:not([hidden]), #settings:not([hidden])', (windows) =>
    windows.map(({ id }) => id).sort(),
  );
const press = (window: 'menu' | 'settings', text: string) =>
  page.locator(`#${window} ::-p-text(${text})`).click();
/** The key button in the row of that title. */
const key = (title: string) => page.locator(`::-p-xpath(//*[@id="settings"]//div[text()="${title}"]/button)`);
const keyText = (title: string) =>
  key(title)
    .map((button) => button.textContent)
    .wait();

async function openSettings(tab: string) {
  await openWindow(page, 'Escape', '#menu');
  await press('menu', 'Settings');
  await press('settings', tab);
}

test('each press of Escape closes one window, and the next opens the menu', async () => {
  await openSettings('General');
  expect(await shown()).toEqual(['menu', 'settings']);
  // Back past the first control of the settings: not to the menu, which they cover.
  await page.keyboard.down('Shift');
  for (let i = 0; i < 3; i++) {
    await page.keyboard.press('Tab');
    expect(await page.$('#settings :focus')).not.toBeNull();
  }
  await page.keyboard.up('Shift');
  await page.keyboard.press('Escape');
  expect(await shown()).toEqual(['menu']);
  await closeWindow(page, 'Escape', '#menu');
  await openWindow(page, 'Escape', '#menu');
  await page.mouse.click(1200, 400);
  expect(await shown()).toEqual([]);
});

test('a window that closes while the browser still reports the mouse as caught leaves no menu behind', async () => {
  await page.waitForFunction(() => document.pointerLockElement);
  await page.evaluate(() => {
    const { exitPointerLock } = document;
    document.exitPointerLock = () => {
      document.exitPointerLock = exitPointerLock;
      document.exitPointerLock();
      dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyE' }));
    };
    // Slow pages may still be told here that the mouse was caught before.
    document.addEventListener('pointerlockchange', () => {
      if (!document.pointerLockElement) Object.assign(window, { wasLetGo: true });
    });
  });
  await page.keyboard.press('KeyE');
  await page.waitForFunction('window.wasLetGo');
  await page.waitForFunction(() => document.pointerLockElement);
  expect(await shown()).toEqual([]);
  expect(await page.$('#inventory:not([hidden])')).toBeNull();
});

test('a key that is taken swaps with the old one, Escape leaves all as it is', async () => {
  await openSettings('Controls');
  await key('Jump').click();
  expect(await keyText('Jump')).toBe('Press a key…');
  await page.keyboard.press('KeyW');
  expect([await keyText('Jump'), await keyText('Forward / Up')]).toEqual(['W', 'Space']);
  await key('Left').click();
  await page.keyboard.press('Escape');
  expect(await keyText('Left')).toBe('A');
  expect(await shown()).toEqual(['menu', 'settings']);
  await key('Forward / Up').click();
  await page.keyboard.press('Space');
  expect(await keyText('Forward / Up')).toBe('Space');
});

test('what is set takes effect at once and outlives the page, until it is reset', async () => {
  const performance = () => page.$eval('#performance', (line) => line.checkVisibility());
  const view = () => page.$eval('#settings input[type=range]', (slider) => slider.value);
  const keyHint = '#graffitiHud ::-p-text(Empty hand)';
  await page.waitForSelector(keyHint, { visible: true });
  await openSettings('Display');
  expect(await performance()).toBe(false);
  await press('settings', 'Show FPS');
  expect(await performance()).toBe(true);
  await press('settings', 'Key hints');
  await press('settings', 'General');
  await page.focus('#settings input[type=range]');
  await page.keyboard.press('ArrowRight');
  expect(await view()).toBe('76');

  await page.reload();
  await enter(page, 'mia');
  expect(await performance()).toBe(true);
  await page.waitForSelector('#graffitiHud', { visible: true });
  expect(await page.$eval(keyHint, (line) => line.checkVisibility())).toBe(false);
  await openSettings('General');
  expect(await view()).toBe('76');
  await press('settings', 'Reset to defaults');
  expect(await view()).toBe('75');
  expect(await performance()).toBe(false);
  await press('settings', 'Controls');
  expect(await keyText('Jump')).toBe('Space');
});

test('only who has tools on a key is told that an action silences it', async () => {
  const told = () => page.$$eval('#settings [role=status]', (lines) => lines.map((line) => line.textContent));
  await openSettings('Controls');
  for (const [title, code] of [
    ['Vehicle: Lights', 'F5'],
    ['Climbing rope: rappel', 'KeyP'],
  ] as const) {
    await key(title).click();
    await page.keyboard.press(code);
  }
  expect(await told()).toEqual([
    'F5 has an action now. It no longer opens its admin tool.',
    'P has an action now. It no longer opens the Mod Tool.',
  ]);
  await page.reload();
  await enter(page, 'leo');
  await openSettings('Controls');
  expect([await keyText('Vehicle: Lights'), await told()]).toEqual(['F5', []]);
});
