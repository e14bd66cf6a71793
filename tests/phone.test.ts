/*
 * Drives the phone in a real browser page and checks what the player reads there and what reaches
 * the server. The tests that log in share one page: mia's phone runs in it against a dev server,
 * and ben is a bare client on the same server who sees the other end of posts, payments and
 * messages. Those tests run in order, and one begins on the screen where the one before stopped.
 * From the Delete test on, the tests import one or two of the phone's modules into the page and
 * feed them messages by hand, so no server takes part.
 */
import type { Page } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { TagfeedPost } from '../app/game/phone/tagfeed/records';
import type { Message } from '../app/game/wire';
import { createDevServer, type DevServer } from '../devserver/server';
import { connectClient, type TestClient } from '../devserver/testClient';
import { type ModulePage, openModulePage } from '../tools/modulePage';

let server: DevServer;
let modules: ModulePage;
let page: Page;
let ben: TestClient;
beforeAll(async () => {
  // The two start side by side as neither needs the other. Port 0 lets the system choose a free
  // port, which is why the address is read from server.url afterwards.
  [server, modules] = await Promise.all([createDevServer({ port: 0 }), openModulePage(800, 600)]);
  page = modules.page;
  // The evaluation ends when the promise of login does, so no test presses a key before the phone
  // is in mia's hand.
  await page.evaluate(`import(${JSON.stringify(modules.sourceUrl('tests/phonePage.ts'))})
    .then((phone) => phone.login(${JSON.stringify(server.url)}, 'mia'))`);
  ben = await connectClient(server.url, 'ben');
});
afterAll(async () => {
  // If the setup fails halfway, some of these are still undefined, and the question marks keep the
  // cleanup from hiding the first error behind a second one.
  ben?.close();
  await modules?.close();
  await server?.close();
});

/**
 * Part of a button's text is enough to find it, so 'You have' also finds a longer label. The
 * locator waits until the button can be clicked, and therefore these steps need no pauses between
 * them.
 */
const press = (text: string) => page.locator(`#phHud button ::-p-text(${text})`).click();
const field = (placeholder: string) => page.locator(`#phHud [placeholder="${placeholder}"]`);
const reads = (text: string) => page.locator(`#phHud ::-p-text(${text})`).wait();

/** Asks the social network as the other player. */
async function ask(a: string, answer: string, fields: object = {}): Promise<Message> {
  ben.send({ t: 'tf', a, ...fields });
  // The answer is picked by its a, so other messages of the network that arrive in between are not
  // taken for it.
  return ben.next('tf', (message) => message.a === answer);
}

// Ends on the Vault screen with its Send button, where the payment test goes on.
test('a photo becomes a post, and what hangs on it is sold', async () => {
  // Out of the pocket; the camera is the first app.
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Enter');
  // On a busy machine the next frame may come too late for a photo.
  const shoot = async () => {
    // A poll repeats this, so more than one photo may be taken. Any count that starts with 1 to 9
    // will do, while a count of 0 keeps the poll going.
    await page.keyboard.press('Enter');
    return page.$eval('#phCam', ({ textContent }) => textContent);
  };
  await expect.poll(shoot, { interval: 500 }).toMatch(/PHOTO [1-9]/);
  await page.keyboard.press('Backspace');
  await page.keyboard.press('Tab');
  await press('Tagfeed');
  await page.locator('#phHud [title="Profile"]').click();
  await press('New post');
  // The markup has to survive as plain text: the server must hand out the same characters, neither
  // stripped nor escaped.
  await field('Write a caption…').fill('<b>caps</b>');
  await press('Sell items with this post');
  await press('You have');
  // Typed with a comma, the price reaches the server as the number 100, which is checked below.
  await field('Pack price ($)').fill('1,00');
  await press('Share');
  await reads('Posted!');

  const { posts } = await ask('feed', 'feed', { mode: 'all', before: 0 });
  const [{ caption, trade }] = posts as TagfeedPost[];
  expect([caption, trade?.price]).toEqual(['<b>caps</b>', 100]);
  // Ben offers 103 for a pack priced at 100, and the answer must name the sum he paid, not the
  // price.
  expect(await ask('tpbuy', 'tpbought', { id: trade!.id, item: 0, pay: 103 })).toMatchObject({ paid: 103 });
  await page.locator('#phHud [title="Home"]').click();
  await press('Vault');
  await reads('Sold to ben');
});

test('a payment leaves once, and the next one begins with an empty form', async () => {
  await press('Send');
  await field('Player name').fill('ben');
  await field('Amount ($)').fill('50');
  // Twice before any answer can come.
  await page.$eval('#phHud input', (name) => {
    // Both events are sent in one synchronous run. A message from the socket is a task of its own
    // and can't be handled between them, so the form itself has to refuse the second Enter.
    for (let i = 0; i < 2; i++) name.dispatchEvent(new KeyboardEvent('keydown', { code: 'Enter' }));
  });
  await reads('$50 sent to ben');
  // Without this an older bank message, such as one about the incoming payment, could be taken for
  // the answer to the question below.
  ben.inbox.length = 0;
  ben.send({ t: 'bank', a: 'state' });
  const { tx } = await ben.next('bank', ({ a }) => a === 'state');
  // A payment that left twice would show here as two received movements, even if mia's screen
  // named it once.
  expect((tx as { kind: string }[]).filter(({ kind }) => kind === 'received')).toHaveLength(1);
  await press('Send');
  expect(await page.$$eval('#phHud input', (fields) => fields.map(({ value }) => value))).toEqual([
    '',
    '',
    '',
  ]);
});

test('Enter that only ends a word pays nothing, and digits are taken as an input method writes them', async () => {
  const session = await page.createCDPSession();
  // Types as an input method does: the unfinished text grows by one character, 'ベ' and then 'ベン',
  // and is put in for good at the end. The DevTools protocol is used because the page's keyboard
  // helper has no compositions.
  const compose = async (text: string) => {
    for (let end = 1; end <= text.length; end++)
      await session.send('Input.imeSetComposition', {
        text: text.slice(0, end),
        selectionStart: end,
        selectionEnd: end,
      });
    // This is how a browser reports Enter while the input method has it: the code still says
    // Enter, but the key is Process and the key code 229. A handler that looks at the code alone
    // would pay here.
    const enter = { code: 'Enter', key: 'Process', windowsVirtualKeyCode: 229 };
    await session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...enter });
    await session.send('Input.insertText', { text });
  };
  await field('Player name').click();
  await compose('ベン');
  await field('Amount ($)').click();
  await compose('１２３45');
  // In the middle a letter leaves the caret where it is, and a digit too many doesn't push out the last one.
  await page.keyboard.press('Home');
  // The field holds 12345, with the full-width digits made plain, and the caret is at its start. 9
  // and 8 give 9812345, x is dropped without moving the caret, and 7 and 6 give 987612345. That
  // makes nine digits, so the last 5 is refused and the 5 at the end stays.
  await page.keyboard.type('98x765');
  expect(await page.$$eval('#phHud input', (fields) => fields.map(({ value }) => value))).toEqual([
    'ベン',
    '987612345',
    '',
  ]);
  // Of the payment before.
  expect(await page.$eval('#phHud [role=status]', ({ textContent }) => textContent)).toBe('$50 sent to ben');
});

test('a refused payment is told where the player is by then, and Tab goes round in the form', async () => {
  await field('Player name').fill('nobody');
  await field('Amount ($)').fill('20');
  const focused = () =>
    page.evaluate(() => {
      // ariaLabel is null on an element without the attribute, and the text then names it, as it
      // does for the buttons.
      const { ariaLabel, textContent } = document.activeElement!;
      return ariaLabel ?? textContent;
    });
  const ring = [];
  // Focus starts in the amount, filled last. The ring has five stops, so the fifth Tab must come
  // back to the amount instead of leaving the phone.
  for (let i = 0; i < 5; i++) {
    await page.keyboard.press('Tab');
    ring.push(await focused());
  }
  expect(ring).toEqual(['Note (optional)', 'Send', '‹ Vault', 'Player name', 'Amount ($)']);
  // Two more steps lead from the amount over the note to the Send button, which is the focused
  // button clicked below.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  // The answer comes when the activity has been opened.
  await page.evaluate(() => {
    // All three clicks happen in one run, so the refusal can't arrive before the form is gone. The
    // buttons are looked up again after the second click because Activity belongs to the screen
    // which that click brings up.
    const pressed = [...document.querySelectorAll<HTMLElement>('#phHud button')];
    pressed.find((button) => button === document.activeElement)!.click();
    pressed.find(({ textContent }) => textContent === '‹ Vault')!.click();
    const buttons = [...document.querySelectorAll<HTMLElement>('#phHud button')];
    buttons.find(({ textContent }) => textContent === 'Activity')!.click();
  });
  // The refusal must be readable on the activity screen, although the form that caused it is no
  // longer there.
  await reads('There is no player called nobody');
  await reads('ACTIVITY');
});

test('whoever presses Send goes on writing; Tab leaves the field, and then makes the phone small', async () => {
  await page.locator('#phHud [title="Home"]').click();
  await press('Tagfeed');
  for (const title of ['Messages', 'New message']) await page.locator(`#phHud [title="${title}"]`).click();
  await page.locator('#phHud ::-p-text(ben)').click();
  await field('Message…').click();
  await page.keyboard.type('hey');
  await page.locator('#phHud [title="Send"]').click();
  // Waits until ben has the message, so that the typing below happens after the sending and not
  // during it.
  await ben.next('tf', ({ a }) => a === 'dmin');
  // Nothing clicks the field again: the letters arrive only if focus went back from the button to
  // the field. The value must be exactly 'ben', as a field that was not emptied would read
  // 'heyben'.
  await page.keyboard.type('ben');
  await expect.poll(() => page.$eval('#phHud input', ({ value }) => value)).toBe('ben');
  const isBig = () => page.$eval('#phHud', ({ classList }) => classList.contains('big'));
  // The same key does two things in turn. While a field has focus, Tab gives that up and the phone
  // stays big; the next Tab has no field to leave and takes the big class away.
  await page.keyboard.press('Tab');
  expect(await isBig()).toBe(true);
  await page.keyboard.press('Tab');
  expect(await isBig()).toBe(false);
});

test('Delete takes the photo on the screen, also when a new one has come in front of it', async () => {
  // The app is rendered while 'shown' is at index 0. A new photo then moves it to index 1 before
  // Delete is pressed. An app that remembered the index and not the photo would delete 'new'.
  const deleted =
    await page.evaluate(`import(${JSON.stringify(modules.sourceUrl('app/game/phone/builtinApps.tsx'))})
    .then(({ BUILTIN_APPS }) => {
      let photos = [{ id: 'shown' }, { id: 'older' }];
      const deleted = [];
      const api = { photos: () => photos, delPhoto: (id) => deleted.push(id), setHint() {} };
      const app = BUILTIN_APPS.find(({ id }) => id === 'photos').render(document.createElement('div'), null, api);
      photos = [{ id: 'new' }, ...photos];
      app.key({ code: 'Delete' });
      return deleted;
    })`);
  expect(deleted).toEqual(['shown']);
});

test('in a long feed the place holds when a post comes or one comes back, and a chosen post is scrolled to', async () => {
  // Heights differ on purpose: post 300 repeats its word 20 times (300 % 40), post 280 not at all.
  // After each step, shown lists the cards that cross the 380 pixel window, with their distance
  // from its top. At the end the selection moves on while the view is far from it, and the loop
  // waits until scrollTop stays the same between two rounds. 'out of sight' means that the chosen
  // card isn't in the document.
  const seen =
    await page.evaluate(`import(${JSON.stringify(modules.sourceUrl('app/game/phone/tagfeed/tagfeed.tsx'))})
    .then(({ createTagfeed }) => {
      const stickers = () => ({ icon: () => null, err: () => '' });
      const { app, onMsg } = createTagfeed({ send: () => true, imgBase: () => 'data:,', getItems: () => [], getIcon: () => null, stickers });
      const area = document.createElement('div');
      area.style.cssText = 'display: flex; width: 208px; height: 380px';
      document.body.append(area);
      const { key } = app.render(area, {}, { photos: () => [], setHint() {}, isOpen: true });
      const post = (id) => ({ id, user: 'piece ' + id, caption: 'tall '.repeat(id % 40) });
      onMsg({ t: 'tf', a: 'feed', mode: 'all', posts: Array.from({ length: 300 }, (_, i) => post(300 - i)) });
      const view = area.querySelector('[class*=content]');
      const settled = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)));
      const shown = () => {
        const { top } = view.getBoundingClientRect();
        const cards = [...view.querySelectorAll('article')].map((card) => [card, card.getBoundingClientRect()]);
        return cards
          .filter(([, box]) => box.bottom > top && box.top < top + 380)
          .map(([card, box]) => card.querySelector('b').textContent + ' at ' + Math.round(box.top - top));
      };
      const steps = [
        () => view.scrollTo(0, 20_000),
        () => onMsg({ t: 'tf', a: 'posted', post: post(301) }),
        () => area.querySelector('[title=Comments]').click(),
        () => key({ code: 'Backspace' }),
      ];
      return steps.reduce(async (before, step) => {
        const views = await before;
        step();
        await settled();
        await settled();
        return [...views, shown()];
      }, Promise.resolve([])).then(async (views) => {
        // From far away, past posts whose heights nobody knows yet.
        key({ code: 'ArrowDown' });
        view.scrollTo(0, 90_000);
        await settled();
        key({ code: 'ArrowDown' });
        for (let last = -1; last !== view.scrollTop; await settled()) last = view.scrollTop;
        const box = view.querySelector('[data-selected=true]')?.getBoundingClientRect();
        return [...views, [box ? Math.round(Math.abs(box.top - view.getBoundingClientRect().top)) : 'out of sight']];
      }).finally(() => area.remove());
    })`);
  // The gap skips the third entry, taken while the comments were open.
  const [first, after, , back, chosen] = seen as (string | number)[][];
  // Two empty lists would be equal as well, so the comparison below proves something only if cards
  // were seen.
  expect(first.length).toBeGreaterThan(0);
  expect([after, back]).toEqual([first, first]);
  expect(chosen).toEqual([0]);
});

test('a time stays in one piece behind a text that runs from right to left', async () => {
  // A number behind Hebrew is drawn as part of the right-to-left run, but the Latin letter after
  // it is not. Unless the time is set apart, the 5 and the m land on different sides of the text
  // and the range has two rectangles instead of one. The time lies 300 seconds back, hence 5m. The
  // area is emptied between the two screens so that the second search finds the small element of
  // the vault.
  const pieces = await page.evaluate(`Promise.all([
    import(${JSON.stringify(modules.sourceUrl('app/game/phone/tagfeed/tagfeed.tsx'))}),
    import(${JSON.stringify(modules.sourceUrl('app/game/phone/vaultApp.tsx'))}),
  ]).then(async ([{ createTagfeed }, { createVault }]) => {
    const area = document.createElement('div');
    document.body.append(area);
    const api = { photos: () => [], setHint() {}, isOpen: true };
    const piecesOfTime = () => {
      const range = document.createRange();
      range.selectNode(area.querySelector('small').lastChild);
      return [range.toString(), range.getClientRects().length];
    };
    const text = 'שלום!';
    const ts = Date.now() / 1000 - 300;
    const stickers = () => ({ icon: () => null, err: () => '' });
    const feed = createTagfeed({ send: () => true, getItems: () => [], getIcon: () => null, stickers });
    feed.app.render(area, {}, api);
    area.querySelector('[title=Messages]').click();
    feed.onMsg({ t: 'tf', a: 'dms', list: [{ uid: 2, user: 'ben', text, ts }] });
    await new Promise((done) => setTimeout(done));
    const inMessages = piecesOfTime();
    area.replaceChildren();
    const vault = createVault({ send: () => true });
    vault.app.render(area, {}, api);
    vault.onMsg({ t: 'bank', a: 'state', tx: [{ kind: 'sent', other: 'ben', note: text, ts }] });
    return [inMessages, piecesOfTime()];
  })`);
  expect(pieces).toEqual([
    ['5m', 1],
    ['5m', 1],
  ]);
});

test('an older state of the account that comes late takes nothing back', async () => {
  // The second state lacks the movement at time 2, so it describes the account before the first
  // one did. Its balance of 10 must not replace the 20 on the screen.
  const shown =
    await page.evaluate(`import(${JSON.stringify(modules.sourceUrl('app/game/phone/vaultApp.tsx'))})
    .then(({ createVault }) => {
      const area = document.createElement('div');
      document.body.append(area);
      const { app, onMsg } = createVault({ send: () => true });
      app.render(area, {}, { setHint() {}, isOpen: true });
      const movement = (ts) => ({ kind: 'deposit', amt: 10, ts });
      onMsg({ t: 'bank', a: 'state', bal: 20, tx: [movement(2), movement(1)] });
      onMsg({ t: 'bank', a: 'state', bal: 10, tx: [movement(1)] });
      return area.querySelector('b').textContent;
    })`);
  expect(shown).toBe('$20');
});

test('a payment that is never answered is said to be open, and the next one can be made', async () => {
  // Timers are collected instead of started, and the loop runs them at once, including those that
  // a timer adds. The first press opens the form and the second one sends it. Setting a value
  // fires no event, so the input event is sent by hand. The own setTimeout is put back even after
  // an error, because later tests in this page wait with it.
  const ends =
    await page.evaluate(`import(${JSON.stringify(modules.sourceUrl('app/game/phone/vaultApp.tsx'))})
    .then(({ createVault }) => {
      const area = document.createElement('div');
      document.body.append(area);
      const { setTimeout: own } = globalThis;
      const timers = [];
      globalThis.setTimeout = (run) => void timers.push(run);
      try {
        const { app, onMsg } = createVault({ send: () => true });
        app.render(area, {}, { setHint() {}, isOpen: true });
        onMsg({ t: 'bank', a: 'state', bal: 50 });
        const press = () => [...area.querySelectorAll('button')].find(({ textContent }) => textContent === 'Send').click();
        press();
        [...area.querySelectorAll('input')].slice(0, 2).forEach((field, i) => {
          field.value = ['ben', '20'][i];
          field.dispatchEvent(new Event('input', { bubbles: true }));
        });
        press();
        while (timers.length > 0) timers.shift()();
        return [area.querySelector('[data-waits]').dataset.waits, area.querySelector('[role=status]').textContent];
      } finally {
        globalThis.setTimeout = own;
      }
    })`);
  expect(ends).toEqual(['false', 'No answer from the server. Check your activity before you send again.']);
});

test('while its lists are slow the feed is asked for once, and what is refused ends', async () => {
  const result =
    await page.evaluate(`import(${JSON.stringify(modules.sourceUrl('app/game/phone/tagfeed/tagfeed.tsx'))})
    .then(({ createTagfeed }) => {
      const area = document.createElement('div');
      document.body.append(area);
      const asked = [];
      const stickers = () => ({ icon: () => null, err: () => '' });
      const send = ({ a }) => asked.push(a);
      const { app, onMsg } = createTagfeed({ send, imgBase: () => 'data:,', getItems: () => [], getIcon: () => null, stickers });
      app.render(area, {}, { photos: () => [], setHint() {}, isOpen: true });
      const press = (title) => area.querySelector('[title="' + title + '"]').click();
      for (const title of ['Messages', 'Feed', 'Notifications', 'Feed', 'Search']) press(title);
      onMsg({ t: 'tf', a: 'found', q: '', list: [{ uid: 7, name: 'ben' }] });
      press('Messages');
      press('New message');
      area.querySelector('b').click();
      const waits = area.textContent.includes('Loading…');
      onMsg({ t: 'tf', a: 'err', msg: 'Player not found' });
      return [asked.filter((a) => a === 'feed').length, waits, area.querySelector('h2').textContent];
    })`);
  expect(result).toEqual([1, true, 'Messages']);
});

test.each([
  ['a purchase', { a: 'tpbought', what: 'Cap', paid: 13, delivered: true }],
  ['a refusal', { a: 'err', msg: 'This is sold already' }],
])('after %s nothing is bought before the offer has come anew', async (_, answer) => {
  // Both items cost 13, a price of 12 and a fee of 1, and the first one is bought. Whatever the
  // answer is, what the phone knows of the offer may be outdated, so both Buy buttons stay locked.
  const seen =
    await page.evaluate(`import(${JSON.stringify(modules.sourceUrl('app/game/phone/tagfeed/tagfeed.tsx'))})
    .then(async ({ createTagfeed }) => {
      const area = document.createElement('div');
      document.body.append(area);
      const stickers = () => ({ icon: () => null, err: () => '' });
      const { app, onMsg } = createTagfeed({ send: () => true, imgBase: () => 'data:,', getItems: () => [], getIcon: () => null, stickers });
      app.render(area, {}, { photos: () => [], setHint() {}, isOpen: true });
      const hear = (message) => onMsg({ t: 'tf', ...message });
      const trade = { id: 5, st: 'open', mode: 'single', left: 2, min: 12 };
      hear({ a: 'feed', mode: 'all', posts: [{ id: 1, user: 'ben', trade }] });
      const press = (text) => [...area.querySelectorAll('button')].find(({ textContent }) => textContent.startsWith(text)).click();
      const show = (...sold) => hear({ a: 'tpview', pid: 1, trade: { ...trade, items: sold.map((sold, id) => ({ id: id + 1, name: 'Cap', sold, price: 12, q: { total: 13, buyerFee: 1 } })) } });
      const buttons = () => [...area.querySelectorAll('button')].filter(({ textContent }) => textContent === 'Buy').map(({ disabled }) => disabled);
      // The list makes its cards once it has seen how much room there is.
      await new Promise((done) => setTimeout(done));
      press('For sale');
      show(0, 0);
      press('Buy');
      press('Confirm');
      hear(${JSON.stringify(answer)});
      const before = buttons();
      show(1, 0);
      return [before, buttons()];
    })`);
  // Before the new offer there are two locked buttons. Afterwards item 1 is sold and has no Buy
  // button, and the one left for item 2 can be pressed again.
  expect(seen).toEqual([[true, true], [false]]);
});
