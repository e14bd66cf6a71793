import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from '../devserver/server';
import { connectClient, type TestClient } from '../devserver/testClient';
import { type ModulePage, openModulePage } from '../tools/modulePage';

/** Longer than the panels wait between two looks at their lists, ms. */
const LONG = 2500;

let server: DevServer;
let modules: ModulePage;
let page: Page;
let guest: TestClient;
beforeAll(async () => {
  // What changed comes a while after its `ok`, with null for what is missing.
  const serving = createDevServer({ port: 0, admins: ['Root'], manner: 'late' });
  [server, modules] = await Promise.all([serving, openModulePage(1280, 900)]);
  page = modules.page;
  await page.evaluate(`import(${JSON.stringify(modules.sourceUrl('tests/adminPage.ts'))})
    .then((admin) => admin.login(${JSON.stringify(server.url)}, 'Root'))
    .then((panels) => Object.assign(globalThis, { panels }))`);
  guest = await connectClient(server.url, 'Guest');
});
afterAll(async () => {
  guest?.close();
  await modules?.close();
  await server?.close();
});

const show = (panel: 'npcs' | 'world' | 'sounds' | 'moderation', open = true) =>
  page.evaluate(`panels.${panel}(${open})`);
const press = (text: string) => page.locator(`button ::-p-text(${text})`).click();
const reads = (text: string) =>
  page.waitForFunction((wanted) => document.body.textContent.includes(wanted), { polling: 50 }, text);
const rest = (ms: number) => new Promise((done) => setTimeout(done, ms));
const boxesIn = (panel: string) => `${panel} input[type=checkbox]`;
const ticked = (panel: string) =>
  page.$$eval(boxesIn(panel), (boxes) => boxes.map((box) => (box as HTMLInputElement).checked));

test('whoever stays in a field of the NPC panel loses none of his next edits', async () => {
  await show('npcs');
  await press('Menschen');
  await press('Trupp hier anlegen');
  await press('Bearbeiten');
  await press('+ Punkt an meiner Position');
  const x = await page.locator('[aria-label="Punkt 1 x"]').waitHandle();
  await x.click({ count: 3 });
  await rest(LONG);
  await page.keyboard.type('12');
  await page.keyboard.press('Tab');
  await page.keyboard.type('7');
  await page.locator('[placeholder^="Name"]').click();
  await rest(LONG);
  await page.keyboard.type('Kalle');
  await press('Keine');
  // Seen before and after the server has answered.
  for (const wait of [0, LONG]) {
    await rest(wait);
    const fields = '[aria-label="Punkt 1 x"], [aria-label="Punkt 1 z"], [placeholder^="Name"]';
    expect(await page.$$eval(fields, (all) => all.map((field) => (field as HTMLInputElement).value))).toEqual(
      ['12', '7', 'Kalle'],
    );
    expect(await page.$eval('[title=Keine]', (card) => card.getAttribute('aria-pressed'))).toBe('true');
  }

  await press('City');
  await press('Place crowd area here');
  await reads('global lists');
  await show('npcs', false);
});

test('what is typed while the server still saves stays, and so do two effects of the weather', async () => {
  await show('world');
  const write = async (label: string, text: string) => {
    await page.locator(`#modPanel label ::-p-text(${label})`).click();
    await page.keyboard.down('Control');
    await page.keyboard.press('a');
    await page.keyboard.up('Control');
    await page.keyboard.type(text);
  };
  const values = () =>
    page.$$eval('#modPanel input', (fields) => fields.map((field) => (field as HTMLInputElement).value));
  await write('Lauftempo', '6');
  await page.keyboard.press('Enter');
  await reads('Gespeichert');
  await write('Schwerkraft', '12');
  const typed = await values();
  await rest(1500);
  expect(await values()).toEqual(typed);

  await press('Wetter');
  await reads('Stadt');
  const before = await ticked('#modPanel');
  for (const box of await page.$$(boxesIn('#modPanel'))) await box.click();
  await rest(500);
  expect(await ticked('#modPanel')).toEqual(before.map((on) => !on));
  await show('world', false);
});

test('all that is written into the sound panel is saved by the next press, however long a frame takes', async () => {
  await show('sounds');
  await page.locator('#sndRoot [role=option] ::-p-text(dry_fire)').click();
  await press('Mehrspur');
  await page.locator('[aria-label="Position auf der Zeitachse"]').wait();
  // Saved once, there is nothing to save until a field is left.
  await press('Speichern');
  await reads('Gespeichert. Gilt');
  const frames = await page.evaluateHandle(() => window.requestAnimationFrame);
  await page.evaluate(() => {
    window.requestAnimationFrame = () => 0;
  });
  for (const [label, text] of [
    ['Position auf der Zeitachse', '1.5'],
    ['Start in der Datei', '0.25'],
  ]) {
    const field = (await page.$(`[type=number][aria-label="${label}"]`))!;
    await field.click({ count: 3 });
    await page.keyboard.type(text);
  }
  await (await page.$('header button::-p-text(Speichern)'))!.click();
  const fits = ({ sounds }: Message) => JSON.stringify(sounds).includes('"offset":1.5,"start":0.25,');
  await guest.next('sounds', fits);
  await page.evaluate((next) => {
    window.requestAnimationFrame = next;
  }, frames);
  await show('sounds', false);
});

test('a permission and a rank stay as they were sent; a kick keeps to what is searched', async () => {
  await show('moderation');
  await press('Permissions');
  await reads('Supporter');
  const before = await ticked('#moderation');
  await page.locator(boxesIn('#moderation')).click();
  await reads('Permissions of Supporter saved');
  expect(await ticked('#moderation')).toEqual(before.with(0, !before[0]));

  await press('Players');
  const rank = (await page.waitForSelector('[aria-label="Rank of Guest"]'))!;
  await rank.select('moderator');
  await reads('Guest is now Moderator');
  expect(await rank.evaluate((choice) => (choice as HTMLSelectElement).value)).toBe('moderator');
  await page.locator('[placeholder^="Search"]').fill('gue');
  await press('Kick');
  await guest.closed;
  await reads('Guest was kicked');
  await page.waitForFunction(() => document.querySelectorAll('#moderation article').length === 1);
});
