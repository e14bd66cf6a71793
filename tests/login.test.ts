import type { KeyInput } from 'puppeteer-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { connectClient } from '../devserver/testClient';
import { login, openStage, SMALL, type Stage, square } from './harness';

let stage: Stage;

beforeAll(async () => {
  stage = await openStage({ city: square() });
});
afterAll(() => stage.close());

test('a wrong password is told on the login screen, and the next try counts', async () => {
  const first = await connectClient(stage.url, 'mia', 'right');
  first.close();
  const page = await stage.open();
  await login(page, 'mia', 'wrong');
  await page.waitForFunction(() => document.querySelector('[role=alert]')?.textContent === 'Wrong password.');
  await page.focus('[name=pass]');
  await page.keyboard.down('Control');
  await page.keyboard.press('KeyA');
  await page.keyboard.up('Control');
  await page.keyboard.type('right');
  await page.keyboard.press('Enter');
  await page.waitForSelector('#login', { hidden: true });
});

test('the login stands in the middle of a window that was opened next to nothing', async () => {
  const page = await stage.open({ width: 1, height: 1 });
  await page.waitForSelector('[name=name]:focus');
  await page.setViewport({ width: 1280, height: 720 });
  const middle = await page.$eval('[name=name]', (field) => {
    const { left, right } = field.getBoundingClientRect();
    return (left + right) / 2;
  });
  expect(middle).toBeCloseTo(640, 0);
});

test('two players see each other move', async () => {
  interface Row {
    name: string;
    x: number;
    z: number;
  }
  const [ana, ben] = await Promise.all([stage.play('ana', SMALL), stage.play('ben', SMALL)]);
  const witness = await connectClient(stage.url, 'witness');
  const isThere = (fits: (row: Row) => boolean) =>
    witness.next<{ t: string; players: Row[] }>('state', ({ players }) =>
      players.some((row) => row.name === 'ben' && fits(row)),
    );
  const walk = async (key: KeyInput, fits: (row: Row) => boolean) => {
    await ben.keyboard.down(key);
    await isThere(fits);
    await ben.keyboard.up(key);
    await new Promise((done) => setTimeout(done, 1000));
  };
  const picture = () => ana.screenshot({ encoding: 'base64' });

  const alone = await picture();
  await walk('KeyW', ({ z }) => z > 2);
  const inView = await picture();
  expect(inView === alone).toBe(false);
  await walk('KeyD', ({ x }) => x < -1);
  expect((await picture()) === inView).toBe(false);
  witness.close();
});

test('a lost connection leads back to the login screen with the last word of the server, once', async () => {
  const page = await stage.play('tom');
  const reloaded = page.waitForNavigation();
  const elsewhere = await connectClient(stage.url, 'tom');
  await reloaded;
  const shown = await page.waitForFunction(() => document.querySelector('[role=alert]')?.textContent);
  expect(await shown.jsonValue()).toBe('You logged in somewhere else.');
  elsewhere.close();
  await page.reload();
  expect(await page.$eval('[role=alert]', (line) => line.textContent)).toBe('');
});
