import { mkdtempSync, rmSync } from 'node:fs';
import { createServer, type Server, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPresence } from './discordPresence';

/** On Windows pipes lie in no folder: with a name of its own the peer isn't taken for a Discord that runs there. */
vi.mock('node:net', async (load) => {
  const net = await load<typeof import('node:net')>();
  return { ...net, connect: (path: string) => net.connect(`${path}-${process.pid}`) };
});

/** A peer that speaks Discord's local protocol. */
let peer: Server | undefined;
let sockets: Socket[];
let handshakes: unknown[];
let activities: Record<string, unknown>[];
let folder: string;
let presence: ReturnType<typeof createPresence>;
const START = 1_700_000_000_000;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'muralyx-discord-'));
  vi.stubEnv('XDG_RUNTIME_DIR', folder);
  // Sockets stay real, only the clock is held.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date', 'performance'], now: START });
  sockets = [];
  handshakes = [];
  activities = [];
  presence = createPresence({ applicationId: '42' });
});

afterEach(() => {
  presence.stop();
  closePeer();
  vi.useRealTimers();
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true, force: true });
});

async function openPeer() {
  peer = createServer((socket) => {
    sockets.push(socket);
    socket.on('error', () => {});
    socket.on('data', (bytes) => {
      for (let at = 0; at < bytes.length; at += 8 + bytes.readUInt32LE(at + 4)) {
        const value = JSON.parse(bytes.toString('utf8', at + 8, at + 8 + bytes.readUInt32LE(at + 4)));
        if (bytes.readUInt32LE(at) === 0) {
          handshakes.push(value);
          const ready = Buffer.from(
            `\x01\0\0\0....${JSON.stringify({ cmd: 'DISPATCH', evt: 'READY', data: {} })}`,
          );
          ready.writeUInt32LE(ready.length - 8, 4);
          // In two pieces, as a socket may deliver it.
          socket.write(ready.subarray(0, 11));
          setImmediate(() => socket.write(ready.subarray(11)));
        } else activities.push(value.args.activity);
      }
    });
  });
  const path = process.platform === 'win32' ? '\\\\?\\pipe' : folder;
  await new Promise<void>((done) => peer?.listen(join(path, `discord-ipc-0-${process.pid}`), done));
}

function closePeer() {
  for (const socket of sockets) socket.destroy();
  peer?.close();
  peer = undefined;
}

/** Lets the sockets deliver until something holds, without moving the clock. */
async function until(holds: () => boolean) {
  for (let turn = 0; turn < 20_000 && !holds(); turn++) {
    await new Promise((done) => setImmediate(done));
    vi.advanceTimersByTime(0);
  }
  expect(holds()).toBe(true);
}

/** Step by step, so that connections come about while the clock goes on. */
async function seconds(count: number) {
  for (let second = 0; second < count; second++) {
    for (let turn = 0; turn < 100; turn++) await new Promise((done) => setImmediate(done));
    vi.advanceTimersByTime(1000);
  }
}

test('several states soon after a send give one update with the last one, 15 s after it', async () => {
  await openPeer();
  presence.start();
  await until(() => activities.length === 1);
  expect(handshakes).toEqual([{ v: 1, client_id: '42' }]);
  const launcher = { timestamps: { start: START }, instance: false, state: 'In the launcher' };
  expect(activities).toEqual([launcher]);

  for (const state of ['Login', 'Scouting Spots', 'x'.repeat(200)]) {
    presence.setPresence({ state });
    vi.advanceTimersByTime(1500);
  }
  vi.advanceTimersByTime(10_499);
  await expect(until(() => activities.length > 1)).rejects.toThrow();
  vi.advanceTimersByTime(1);
  await until(() => activities.length > 1);
  expect(activities.slice(1)).toEqual([{ ...launcher, state: 'x'.repeat(128) }]);

  presence.stop();
  await until(() => activities.at(-1) === null);
});

test('Discord started later, or again, is found within 15 s; the time counts from the start', async () => {
  presence.start();
  await seconds(40);
  await openPeer();
  await seconds(15);
  await until(() => activities.length === 1);
  expect(activities).toMatchObject([{ timestamps: { start: START } }]);

  const [lost] = sockets;
  closePeer();
  await until(() => lost.closed);
  presence.setPresence({ state: 'In Action' });
  await openPeer();
  await seconds(15);
  await until(() => activities.length === 2);
  expect(activities).toMatchObject([{}, { state: 'In Action' }]);
});

test('reads the state lines of a page and nothing else', async () => {
  await openPeer();
  const listeners: ((line: string) => void)[] = [];
  presence.start({ onConsoleLine: (listener) => listeners.push(listener) });
  for (const line of [
    '@@muralyx:presence {"state":"In Action"}',
    '@@muralyx:presence {"state":',
    '@@muralyx:presence 5',
    'say @@muralyx:presence {"state":"Hideout"}',
  ]) {
    listeners[0](line);
  }
  await until(() => activities.length > 0);
  expect(activities).toMatchObject([{ state: 'In Action' }]);
});

test('a change is shown in time also when the computer’s clock is put back', async () => {
  await openPeer();
  presence.start();
  await until(() => activities.length === 1);
  vi.setSystemTime(START - 3_600_000);
  presence.setPresence({ state: 'In Action' });
  await seconds(20);
  await until(() => activities.length === 2);
  expect(activities).toMatchObject([{}, { state: 'In Action' }]);
});
