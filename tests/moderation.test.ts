import { afterAll, beforeAll, expect, test } from 'vitest';
import { encodeStrokeMsg, surfaceIdOf } from '../app/game/paint/paintProtocol';
import { encodeStrokeStandalone } from '../app/game/paint/StrokeCodec';
import { sampleStrokes } from '../app/game/paint/sampleWall';
import { connectClient } from '../devserver/testClient';
import { closeWindow, openStage, openWindow, type Stage, square } from './harness';

/** Two walls side by side, one step in front of the start. */
const city = square({ k: 'wall_brick', x: 0, z: 3 }, { k: 'wall_brick', x: 6, z: 3 });
const FRONT = 5;
const [LEFT, RIGHT] = [surfaceIdOf(2, FRONT), surfaceIdOf(3, FRONT)];
const strokes = sampleStrokes(5).map(encodeStrokeStandalone);

let stage: Stage;
beforeAll(async () => {
  stage = await openStage({ city });
});
afterAll(() => stage.close());

test('at the wall: only the chosen painter loses his strokes, and a ban is asked for and told', async () => {
  const page = await stage.play('Root', { width: 800, height: 450 });
  const [toy, king] = [await connectClient(stage.url, 'Toy'), await connectClient(stage.url, 'King')];
  for (const sid of [LEFT, RIGHT]) {
    for (const [i, bytes] of strokes.entries()) (i < 3 ? toy : king).sendBytes(encodeStrokeMsg(sid, bytes));
  }
  const press = (where: string, text: string) =>
    page.evaluate(
      (where, text) => {
        const buttons = [...document.querySelectorAll<HTMLButtonElement>(`${where} button`)];
        buttons.find((button) => button.textContent?.trim() === text)?.click();
      },
      where,
      text,
    );
  const shows = (text: string) => page.waitForSelector(`#modTool ::-p-text(${text})`);

  await page.keyboard.press('KeyP');
  await shows('Toy');
  // The game goes on until the mouse is wanted.
  expect(await page.$eval('#modTool aside', (panel) => getComputedStyle(panel).pointerEvents)).toBe('none');
  await page.keyboard.press('Tab');
  await page.waitForSelector('#modTool [data-free=true]');
  await press('#modTool', 'Remove');
  await press('[role=dialog]', 'Remove');
  expect(await king.next('paint_clear')).toMatchObject({ oid: 2, mi: FRONT });
  await shows('3 strokes by Toy removed');
  await shows('Painted by · 1');

  await press('#modTool', 'Ban');
  await page.waitForSelector('[role=dialog] input');
  await page.keyboard.type('Crossing pieces');
  await page.keyboard.press('Enter');
  expect((await king.next('error')).msg).toBe('You are banned by Root: Crossing pieces');
  await shows('King was banned');
  await expect(connectClient(stage.url, 'King')).rejects.toThrow('Crossing pieces');

  await closeWindow(page, 'Escape', '#modTool');
  expect(await page.$('#menu:not([hidden])')).toBeNull();
  await openWindow(page, 'Escape', '#menu');
});
