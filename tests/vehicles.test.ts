import type { Page } from 'puppeteer-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import type { PlayerSnap } from '../app/game/core/snapshots';
import { decodePaintBatch, splitSurfaceId } from '../app/game/paint/paintProtocol';
import type { VehicleRow } from '../app/game/sim/types';
import { connectClient, type TestClient } from '../devserver/testClient';
import { connectPlayer } from '../devserver/testPlayer';
import { openStage, SMALL, type Stage, square } from './harness';

/**
 * Two containers, one on the other, in front of the start; a helicopter behind it and a motorbike to the right.
 * The roof is so narrow that whoever has climbed it reaches the other edge without a step.
 */
const city = {
  ...square(
    { k: 'cty_container_stapel', x: 0, z: 1.5, s: 0.5 },
    { k: 'vspawn_heli', x: 0, z: -2.2, r: Math.PI / 2 },
  ),
  colliders: { cty_container_stapel: [{ b: [0, 0, 3, 1.2], h: 5.2 }] },
};

let stage: Stage;
let witness: TestClient;
const players = new Map<string, PlayerSnap>();

beforeAll(async () => {
  stage = await openStage({ city });
  witness = await connectClient(stage.url, 'witness');
  witness.listen((message) => {
    if (message.t !== 'state') return;
    for (const row of message.players as PlayerSnap[]) players.set(row.name ?? '', row);
  });
});
afterAll(() => stage.close());

const pages: Page[] = [];
async function play(name: string): Promise<Page> {
  const page = await stage.play(name, SMALL);
  pages.push(page);
  // The first press also wakes the sound.
  await page.mouse.click(SMALL.width / 2, SMALL.height / 2);
  return page;
}
afterEach(async () => {
  for (const page of pages.splice(0)) await page.browser().close();
});

/** Waits for what the server or a page comes to say. */
async function until(what: string, holds: () => boolean | Promise<boolean>): Promise<void> {
  for (const end = Date.now() + 60_000; Date.now() < end; ) {
    if (await holds()) return;
    await new Promise((done) => setTimeout(done, 50));
  }
  throw new Error(`Waited in vain: ${what}`);
}

const textOf = (page: Page, id: string) =>
  page.$eval(id, (line) => ((line as HTMLElement).hidden ? '' : line.textContent));

async function hold(page: Page, key: 'KeyW' | 'ArrowUp' | 'Space', what: string, holds: () => boolean) {
  await page.keyboard.down(key);
  await until(what, holds);
  await page.keyboard.up(key);
}

test('up a wall on the rope, painting it, over the roof and down the other side', async () => {
  const ana = await play('ana');
  const row = () => players.get('ana')!;
  await ana.keyboard.press('KeyQ');
  await until('a hang', () => row().mq?.rp === 1);
  expect(await textOf(ana, '#ropehint')).toBe('W / S climb · A / D sideways · Space detach');

  await ana.keyboard.press('KeyM');
  await ana.mouse.down();
  for (let i = 0; i < 20; i++) await ana.mouse.move(SMALL.width / 2 + 3 * i, SMALL.height / 2);
  await ana.mouse.up();
  await until('paint on the container', () =>
    witness.frames.some((frame) => splitSurfaceId(decodePaintBatch(frame)?.surfaceId ?? 0).oid === 2),
  );

  await hold(ana, 'KeyW', 'the top', () => Number(row().y) > 2.59);
  await until(
    'the hint',
    async () =>
      (await textOf(ana, '#ropehint')) === 'W / S climb · A / D sideways · Space climb onto the roof',
  );
  await hold(ana, 'Space', 'the roof', () => !row().mq);
  await until('a stand', () => row().y === 2.6);
  await ana.keyboard.press('KeyQ');
  await until('a hang on the other side', () => row().mq?.rp === 1 && row().z > 2.4);
});

test('a passenger flies where the pilot flies, on both screens', async () => {
  const [eva, ben] = await Promise.all([play('eva'), play('ben')]);
  const place = (page: Page) => page.$eval('#mmHud', (map) => map.textContent?.match(/X.*Z\D*\d+/)?.[0]);
  await eva.keyboard.press('KeyV');
  await until('a pilot', () => players.get('eva')?.vh?.kind === 'heli');
  const hint = () => ben.$eval('#vehlabel', (label) => label.textContent);
  await until('an offer', async () => (await hint()) === 'V · Ride along');
  await ben.keyboard.press('KeyV');
  await until('a passenger', () => players.get('ben')?.vh?.pass === true);
  const start = await place(ben);
  await hold(eva, 'KeyW', 'height', () => Number(players.get('eva')!.y) > 2);
  await eva.keyboard.press('KeyV');
  await until('a refusal', async () => (await textOf(eva, '#toast')) === 'Land first');
  await hold(eva, 'ArrowUp', 'a way', () => players.get('eva')!.x > 8);
  await until('one place on both screens', async () => {
    const [pilot, passenger] = [await place(eva), await place(ben)];
    return pilot === passenger && passenger !== start;
  });
});

test('a motorbike that passes by is heard from one side, then from the other', async () => {
  const mia = await play('mia');
  await mia.evaluate(() => {
    const heard = { least: 0, most: 0 };
    const create = BaseAudioContext.prototype.createStereoPanner;
    BaseAudioContext.prototype.createStereoPanner = function () {
      const panner = create.call(this);
      setInterval(() => {
        heard.least = Math.min(heard.least, panner.pan.value);
        heard.most = Math.max(heard.most, panner.pan.value);
      }, 20);
      return panner;
    };
    Object.assign(window, { heard });
  });
  const rider = await connectPlayer(stage.url, 'rider');
  const bike = rider.world.vehData.find(({ k }: VehicleRow) => k === 'bike')!;
  await rider.walkTo(bike.x, bike.z);
  rider.client.send({ t: 'veh', a: 'mount', id: bike.id });
  await until('a rider', () => players.get('rider')?.vh?.kind === 'bike');
  const heard = () =>
    mia.evaluate(() => (window as unknown as { heard: { least: number; most: number } }).heard);
  await until('the engine', async () => (await heard()).most > 0.2);
  // Past the player and on.
  for (let i = 0; i < 90; i++) {
    rider.step({ dz: -1 });
    await new Promise((done) => setTimeout(done, 16));
  }
  await until('the engine from the other side', async () => (await heard()).least < -0.2);
});
