/*
 * Tests the swing, the frame bytes and the links of city cameras, then the client that asks for,
 * takes and sends their pictures. monitor() gives the client its own clock, timer, picture source
 * and outgoing lists. The tests play the server with `hear`, let game frames pass with `frame`,
 * and compare what was sent and in which order.
 */
import { expect, test, vi } from 'vitest';
import type { Message } from '../../../wire';
import { encodeFrame, iframeOf, linkOf, readCamera, yawNow } from './cameras';
import { createCctv } from './cctvClient';

/**
 * Goes through readCamera, so fields not given get its defaults, such as sweep 0. The token holds
 * a space, an ampersand and a quote, which need escaping in links.
 */
const camera = (fields: object) => readCamera({ id: 1, name: 'Gate', speed: 30, token: 'a b&"', ...fields });

// At 30° per second a sweep of 90° takes 6 s there and back. A quarter of that, 1500 ms, gives 10
// + 45 = 55, and three quarters give 10 - 45 = -35.
test.each([
  [90, 0, 10],
  [90, 1500, 55],
  [90, 4500, -35],
  [0, 1500, 10],
])('a camera that sweeps %d° looks at %d ms to %d°', (sweep, time, yaw) => {
  expect(yawNow(camera({ yaw: 10, sweep }), time)).toBeCloseTo(yaw);
});

test('frames begin with the camera, and its key cannot break out of a link', () => {
  // 258 is 0x0102, sent with the low byte first: 2, 1, 0, 0 between the message type and the
  // picture.
  expect([...encodeFrame(258, new Uint8Array([0xff]))]).toEqual([0x43, 2, 1, 0, 0, 0xff]);
  expect(linkOf('http://x', camera({}), 'jpg')).toBe('http://x/cctv/1.jpg?k=a%20b%26%22');
  // Four quoted attributes have eight quotes and split into nine pieces; a quote from the token
  // would make more.
  expect(iframeOf('', camera({})).split('"')).toHaveLength(9);
});

function monitor() {
  const sent: string[] = [];
  const frames: Uint8Array[] = [];
  // Read at each call, so a test can change the time or the picture while the client runs.
  const env = {
    now: 1000,
    developed: Promise.resolve<Blob | null>(new Blob(['jpeg'])),
    take: vi.fn(async () => {}),
    release: vi.fn(),
  };
  const cctv = createCctv({
    // push returns the new length, so the client is told that sending worked.
    send: ({ a, id }: Message) => sent.push(id === undefined ? `${a}` : `${a} ${id}`) > 0,
    sendBin: (frame) => frames.push(frame) > 0,
    picture: { take: env.take, release: env.release, jpeg: () => env.developed },
    startTimer: () => () => sent.push('timer off'),
    clock: () => env.now,
    note() {},
    changed() {},
  });
  const hear = (a: string, fields: object) => cctv.onMsg({ t: 'cctv', a, ...fields });
  /** A frame of the game, and everything that follows from it. */
  const frame = async (ms = 200) => {
    // 200 ms is longer than the 125 ms between two pictures. The wait afterwards lets the promises
    // of taking and encoding finish before anything is compared.
    env.now += ms;
    cctv.tick();
    await new Promise((done) => setTimeout(done));
  };
  return { cctv, env, sent, frames, hear, frame };
}

test('a confirmed change is asked for once: a list that came before may be older', () => {
  const { cctv, sent, hear } = monitor();
  cctv.ask('key', { id: 1 });
  // This list arrives before the confirmation and does not count as the answer; only the first
  // 'ok' asks for a new one.
  hear('list', { cams: [] });
  hear('ok', {});
  hear('ok', {});
  expect(sent).toEqual(['key 1', 'list']);
});

test('pictures are taken 8 times a second, and sent only while somebody watches this camera', async () => {
  const { cctv, env, sent, frames, hear, frame } = monitor();
  cctv.show(true);
  hear('list', { cams: [camera({}), camera({ id: 2 })] });
  expect(sent).toEqual(['list', 'watch 1']);
  await frame();
  // Only 60 ms after the last picture, so none is taken.
  await frame(60);
  expect(env.take).toHaveBeenCalledTimes(1);
  // Somebody wants camera 2 while camera 1 is shown, so nothing may be sent.
  hear('want', { id: 2, on: true });
  await frame();
  expect(frames).toEqual([]);
  hear('want', { id: 1, on: true });
  await frame();
  expect(frames).toHaveLength(1);

  // While the picture is being encoded another camera is chosen.
  let finish = (_: Blob) => {};
  env.developed = new Promise((resolve) => {
    finish = resolve;
  });
  await frame();
  // The late picture shows camera 1 and must not go out once camera 2 is chosen.
  cctv.choose(2);
  finish(new Blob(['late']));
  await frame();
  expect(frames).toHaveLength(1);
  cctv.show(false);
  expect(sent.slice(2)).toEqual(['watch 2', 'timer off', 'watch 0']);
  expect(env.release).toHaveBeenCalledTimes(1);
});

test('what is typed for a camera outlives a new list, until that itself is saved', () => {
  const { cctv, hear } = monitor();
  const told = () => {
    hear('list', { cams: [camera({ yaw: 5 })] });
    return cctv.selected;
  };
  told();
  cctv.edit(1, { name: 'Yard' });
  expect(told()).toMatchObject({ name: 'Yard', yaw: 5 });
  cctv.edit(1, { yaw: 7 });
  // The typed yaw is dropped as soon as a 'set' names that field, even with another value: the
  // list's 5 shows again, while the typed name stays.
  cctv.ask('set', { id: 1, yaw: 90 });
  expect(told()).toMatchObject({ name: 'Yard', yaw: 5 });
  cctv.ask('set', { id: 1, name: 'Yard' });
  expect(told()).toMatchObject({ name: 'Gate' });
});

test('after a failed picture the camera is switched off and freed, until it is shown again', async () => {
  const { cctv, env, sent, hear, frame } = monitor();
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  cctv.show(true);
  hear('list', { cams: [camera({})] });
  // Fails once only, so showing the camera again can succeed.
  env.take.mockRejectedValueOnce(new Error('context lost'));
  await frame();
  expect(sent.slice(2)).toEqual(['timer off', 'watch 0']);
  expect([cctv.failed, cctv.center(), env.release.mock.calls.length]).toEqual([true, null, 1]);
  cctv.show(false);
  cctv.show(true);
  expect([cctv.failed, sent.at(-1)]).toEqual([false, 'watch 1']);
  warn.mockRestore();
});
