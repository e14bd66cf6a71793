import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Message } from '../app/game/wire';
import type { Manner } from '../devserver/manner';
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
  modules = await openModulePage(1280, 900);
  page = modules.page;
  // What changed comes a while after its `ok`, with null for what is missing.
  await enter('late');
});
afterAll(async () => {
  guest?.close();
  await modules?.close();
  await server?.close();
});

async function enter(manner: Manner) {
  server = await createDevServer({ port: 0, admins: ['Root', 'Second'], manner });
  await page.reload();
  await page.evaluate(`import(${JSON.stringify(modules.sourceUrl('tests/adminPage.ts'))})
    .then((admin) => admin.login(${JSON.stringify(server.url)}, 'Root'))
    .then((panels) => Object.assign(globalThis, { panels }))`);
  guest = await connectClient(server.url, 'Guest');
}

const show = (panel: 'npcs' | 'world' | 'sounds' | 'moderation', open = true) =>
  page.evaluate(`panels.${panel}(${open})`);
const press = (text: string) => page.locator(`button ::-p-text(${text})`).click();
const reads = (text: string) =>
  page.waitForFunction((wanted) => document.body.textContent.includes(wanted), { polling: 50 }, text);
const rest = (ms: number) => new Promise((done) => setTimeout(done, ms));
const boxesIn = (panel: string) => `${panel} input[type=checkbox]`;
const ticked = (panel: string) =>
  page.$$eval(boxesIn(panel), (boxes) => boxes.map((box) => (box as HTMLInputElement).checked));

/** The first answer comes after the second box was ticked, and knows nothing of it. */
async function turnTwo(panel: string) {
  const before = await ticked(panel);
  const after = before.map((on, i) => (i < 2 ? !on : on));
  const boxes = await page.$$(boxesIn(panel));
  await boxes[0].click();
  await rest(700);
  await boxes[1].click();
  for (let i = 0; i < 12; i++) {
    expect(await ticked(panel)).toEqual(after);
    await rest(200);
  }
}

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

  const radius = (await page.$('[aria-label="Radius (m)"]'))!;
  await radius.click();
  await page.mouse.wheel({ deltaY: 100 });
  await rest(200);
  expect(await radius.evaluate((field) => (field as HTMLInputElement).value)).toBe('40');

  await press('City');
  await press('Place crowd area here');
  await reads('global lists');
  await show('npcs', false);
});

test('the keys go through a list of choices entry by entry, also where each is asked about', async () => {
  await show('npcs');
  await press('Menschen');
  const value = (list: string) =>
    page.$eval(`tr ${list}`, (select) => [
      (select as HTMLSelectElement).value,
      select === document.activeElement,
    ]);
  const behaviour = '[aria-label=Verhalten]';
  await page.focus(`tr ${behaviour}`);
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowDown');
  expect(await value(behaviour)).toEqual(['sentry', true]);
  await reads('schaut aber fest in eine Richtung');
  // Letters that follow quickly are one word: this isn't “Patrouille”.
  await page.keyboard.type('po');
  expect(await value(behaviour)).toEqual(['sentry', true]);

  const tier = '[aria-label=Stufe]';
  await page.focus(`tr ${tier}`);
  for (const [answer, expected] of [
    ['Escape', 'soldier'],
    ['Enter', 'elite'],
  ] as const) {
    await page.keyboard.press('ArrowDown');
    await page.waitForSelector('[role=dialog]');
    await page.keyboard.press(answer);
    expect(await value(tier)).toEqual([expected, true]);
  }

  // A list that the mouse has opened gives them back.
  await page.click(`tr ${behaviour}`);
  await rest(200);
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  expect(await value(behaviour)).toEqual(['ambush', false]);
  await show('npcs', false);
});

test('a rank is given away neither by an arrow nor by Escape, only where it is taken in the open list', async () => {
  await show('moderation');
  await press('Players');
  const rank = '[aria-label="Rank of Guest"]';
  await page.waitForSelector(rank);
  await page.focus(rank);
  const ranks = [];
  for (const keys of [
    ['ArrowDown'],
    ['ArrowDown', 'Escape'],
    ['m', 'ArrowDown', 'ArrowDown', 'Enter'],
  ] as const) {
    for (const key of keys) await page.keyboard.press(key);
    ranks.push(await page.$eval(rank, (select) => (select as HTMLSelectElement).value));
  }
  expect(ranks).toEqual(['user', 'user', 'moderator']);
  await reads('Guest is now Moderator');
  await show('moderation', false);
});

test('a loot list that somebody else saves: whoever has changed nothing follows, whoever has is told', async () => {
  const second = await connectClient(server.url, 'Second');
  const field = '[aria-label="Name der Liste"]';
  const name = () => page.$eval(field, (input) => (input as HTMLInputElement).value);
  const rename = (list: unknown, next: string) =>
    second.send({ t: 'lb', a: 'save', list: { ...(list as object), name: next } });
  await show('npcs');
  await press('Loot-Listen');
  await page.locator(field).fill('Kiste');
  await press('Speichern');
  await reads('Gespeichert: Kiste');
  const { lists } = await second.next('lb', ({ lists }) => JSON.stringify(lists).includes('Kiste'));
  const [list] = (lists as { name: string }[]).filter((one) => one.name === 'Kiste');
  rename(list, 'Truhe');
  await page.waitForFunction(
    (at) => document.querySelector<HTMLInputElement>(at)?.value === 'Truhe',
    {},
    field,
  );
  await page.locator(field).fill('Schrank');
  rename(list, 'Fass');
  await reads('anderswo gespeichert');
  expect(await name()).toBe('Schrank');
  await press('Speichern');
  await reads('Gespeichert: Schrank');
  await press('Tiere');
  second.close();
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
  // As a German writes it.
  await write('Sprint-Faktor', '1,5');
  await write('Lauftempo', '6');
  await page.keyboard.press('Enter');
  await reads('Gespeichert');
  await write('Duck-Faktor', '0.6');
  const typed = await values();
  expect(typed.slice(0, 3)).toEqual(['100', '6', '1.5']);
  await rest(1500);
  expect(await values()).toEqual(typed);
  // A refusal takes back only what was refused.
  await write('Lauftempo', '999');
  await page.keyboard.press('Enter');
  await write('Duck-Faktor', '0.8');
  await reads('erlaubt sind');
  await page.waitForFunction(() => !document.querySelector('#modPanel input:invalid'));
  expect(await values()).toEqual(typed.with(3, '0.8'));

  await press('Wetter');
  await reads('Stadt');
  await turnTwo('#modPanel');
  // What was changed in a list goes with it.
  await press('Neue Liste');
  await press('Liste speichern');
  await reads('„Neue Liste“ gespeichert');
  await page.locator('[name=listName]').fill('Sommer');
  await page.waitForFunction(
    () => document.querySelector<HTMLSelectElement>('[aria-label=Wetterliste]')?.value !== '0',
  );
  await page.locator('#modPanel button ::-p-text(Löschen)').click();
  await page.locator('[data-layer=dialog] button ::-p-text(Löschen)').click();
  await page.waitForFunction(
    () => document.querySelector<HTMLInputElement>('[name=listName]')?.value === 'Stadt',
  );
  expect(await page.$eval('#modPanel', ({ textContent }) => textContent)).not.toContain('inzwischen');
  await show('world', false);
});

test('a number to remove holds for each press, and who has left is no longer chosen', async () => {
  const visitor = await connectClient(server.url, 'Visitor');
  const id = String(visitor.welcome.id);
  await show('world');
  await press('Inventar');
  const player = (await page.waitForSelector(`[aria-label=Spieler]:has([value="${id}"])`))!;
  await player.select(id);
  await page.locator('#modPanel [title^="Copper Wire"]').click();
  await page.locator('[placeholder=alle]').fill('2');
  for (const left of [4, 2]) {
    await press('Entfernen');
    await page.locator(`#modPanel b ::-p-text(× ${left})`).wait();
  }
  visitor.close();
  await page.waitForFunction((choice, gone) => (choice as HTMLSelectElement).value !== gone, {}, player, id);
  await show('world', false);
});

test('an event starts when it was typed in one go, or pasted', async () => {
  await show('world');
  await press('Events');
  const start = (await page.waitForSelector('[type=datetime-local]'))!;
  await start.click({ offset: { x: 14, y: 12 } });
  // At noon, whatever the order of day and month.
  await page.keyboard.type('121220271200PM');
  await press('Zeitplan speichern');
  await reads('geplant: 12.12.27, 12:00');
  await start.evaluate((field) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData('text', '24.12.27, 18:00');
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
  });
  await press('Zeitplan speichern');
  await reads('geplant: 24.12.27, 18:00');
  await show('world', false);
});

test('a camera that is moved to the own view stays so when the rest is saved before the answer', async () => {
  const second = await connectClient(server.url, 'Second');
  await show('world');
  await press('CCTV');
  await press('+ Camera here');
  await page.locator('#modPanel label::-p-text(Name)').wait();
  second.send({ t: 'cctv', a: 'set', id: 1, yaw: 90 });
  await page.waitForFunction(() =>
    [...document.querySelectorAll('input')].some(({ value }) => value === '90'),
  );
  await page.locator('#modPanel label::-p-text(Name)').click();
  await page.keyboard.type('Yard');
  await page.$$eval('#modPanel button', (buttons) => {
    for (const text of ['Move camera to my view', 'Save'])
      buttons.find(({ textContent }) => textContent === text)!.click();
  });
  const fits = ({ cams }: Message) => JSON.stringify(cams ?? '').includes('Yard');
  expect(await second.next('cctv', fits)).toMatchObject({ cams: [{ yaw: -180 }] });
  second.close();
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
  // The list of files hears Tab and Escape before the game does.
  await press('Dateien hinzufügen');
  await page.locator('[placeholder^=Filtern]').wait();
  await show('sounds', false);
  expect(await page.$('[placeholder^=Filtern]')).toBeNull();
});

test('a row that others have moved under the pointer hears no press until that was seen', async () => {
  const report = (reason: string) => guest.send({ t: 'report', name: 'Root', reason });
  report('First');
  await show('moderation');
  await press('Reports');
  const button = await page.locator('#moderation article button::-p-text(Resolve)').waitHandle();
  const { x, y } = await button.clickablePoint();
  const underPointer = `document.elementFromPoint(${x}, ${y}).textContent`;
  await expect.poll(() => page.evaluate(underPointer)).toBe('Resolve');
  const atOnce = page.evaluate(`new Promise((done) => {
    const look = () => done(${underPointer});
    new MutationObserver(look).observe(document.querySelector('#moderation'), { childList: true, subtree: true });
  })`);
  report('Second');
  expect(await atOnce).not.toBe('Resolve');
  await expect.poll(() => page.evaluate(underPointer)).toBe('Resolve');
  await show('moderation', false);
});

test('neither does one that has moved while a field of the list was in use, once that is shown', async () => {
  const second = await connectClient(server.url, 'Second');
  const change = (a: string, fields: object) => second.send({ t: 'mob', a, ...fields });
  for (const r of [20, 30]) change('region_add', { species: 'wolf', count: 1, r, respMin: 10, respMax: 20 });
  await show('npcs');
  await press('Tiere');
  await page.locator('tbody tr + tr select').wait();
  await page.focus('tbody tr + tr select');
  change('region_del', { id: 1 });
  await rest(LONG);
  const atOnce = page.evaluate(`new Promise((done) => {
    const rows = document.querySelector('tbody');
    new MutationObserver(() => done(getComputedStyle(rows).pointerEvents)).observe(rows, { childList: true });
    document.activeElement.blur();
  })`);
  expect(await atOnce).toBe('none');
  second.close();
  await show('npcs', false);
});

test('of a long list only what is in view is made, and that stays where it is when more comes in above', async () => {
  const report = (reason: string) => guest.send({ t: 'report', name: 'Root', reason });
  for (let i = 0; i < 200; i++) report(`Piece ${i}`);
  await show('moderation');
  await press('Reports');
  await reads('Piece 199');
  const list = (await page.$('#moderation [role=tabpanel]'))!;
  const height = () => list.evaluate(({ scrollHeight }) => scrollHeight);
  const rows = () => page.$$eval('#moderation article', (all) => all.length);
  const inTheMiddle = () =>
    list.evaluate((page) => {
      const { x, y, height } = page.getBoundingClientRect();
      return document.elementFromPoint(x + 60, y + height / 2)?.closest('article')?.textContent;
    });
  await list.evaluate((page) => page.scrollTo(0, page.scrollHeight / 2));
  await expect.poll(inTheMiddle).toMatch(/Piece (9|10)\d/);
  expect(await rows()).toBeLessThan(30);
  const [before, read] = [await height(), await inTheMiddle()];
  report('One more');
  await expect.poll(height).toBeGreaterThan(before);
  expect(await inTheMiddle()).toBe(read);

  // The row that has the focus is no longer made at the end. A row that is seen for the first time may stop the list on
  // its way: then the key is pressed again.
  const after = async (key: 'End' | 'Home') => {
    await page.keyboard.press(key);
    await rest(300);
    return list.evaluate(({ scrollTop }) => scrollTop);
  };
  await list.evaluate((page) => page.scrollTo(0, 0));
  await reads('One more');
  await page.focus('#moderation article button');
  await expect.poll(() => after('End')).toBeGreaterThan(before / 2);
  await expect.poll(() => after('Home')).toBe(0);
  await show('moderation', false);
});

test.each<Manner>(['late', 'bare'])(
  'moderation, answers %s: what was sent stays, and no quick second press is a second wish',
  async (manner) => {
    guest.close();
    await server.close();
    await enter(manner);
    await show('moderation');
    await press('Permissions');
    await reads('Supporter');
    await turnTwo('#moderation');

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

    await press('Ban …');
    await page.locator('[name=reason]').fill('Crossing pieces');
    await (await page.$('#moderation [type=submit]'))!.click({ count: 2, delay: 50 });
    await reads('banned by Root');
    expect(await page.$eval('#moderation', ({ textContent }) => textContent)).toContain('Guest was banned');
    // The list that the tab asks for leaves the server before the change, and comes after it.
    await page.evaluate(() => {
      const press = (selector: string) => document.querySelector<HTMLElement>(selector)!.click();
      press('#moderation [aria-selected=true]');
      press('#moderation article button');
      press('#moderation article button');
    });
    await reads('Nobody is banned');
    expect(await page.$eval('#moderation', ({ textContent }) => textContent)).toContain(
      'Guest may play again',
    );

    // The answer comes when the next one is being written.
    const toy = await connectClient(server.url, 'Toy');
    await page.$eval('#moderation form', (form) => {
      const write = (field: HTMLInputElement, text: string) => {
        field.value = text;
        field.dispatchEvent(new Event('input'));
      };
      const [name, reason] = form.querySelectorAll('input');
      write(name, 'Toy');
      write(reason, 'Spam');
      form.requestSubmit();
      write(name, 'King');
    });
    await toy.closed;
    await reads('Toy was banned');
    expect(await page.$$eval('#moderation form input', (all) => all.map(({ value }) => value))).toEqual([
      'King',
      '',
    ]);
  },
);
