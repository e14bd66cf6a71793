/*
 * Runs reachServer against real servers on this machine, one test for each thing it may find at an
 * address: a foreign program, a port it may not use, a game server, or nobody. Helpers put what
 * they start into one shared list, which is emptied and closed after each test.
 */
import { createServer as createHttp } from 'node:http';
import { type AddressInfo, createServer as createNet, Server } from 'node:net';
import { afterEach, expect, test, vi } from 'vitest';
import { createDevServer, type DevServer } from '../devserver/server';
import { reachServer } from './localServer';

vi.spyOn(console, 'log').mockImplementation(() => {});

const open: { close(): unknown }[] = [];
afterEach(async () => {
  await Promise.all(open.splice(0).map((server) => server.close()));
});

/**
 * Port 0 lets the system choose a free one, so the address is known only after listening has
 * begun.
 */
async function addressOf(server: Server): Promise<string> {
  open.push(server);
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', () => done()));
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}

const web = () => createHttp((_, response) => response.end('<!doctype html>Hello'));
/** Takes connections and hangs up without a word. */
const other = () => createNet((socket) => socket.destroy());

async function reach(base: string, isSet: boolean) {
  const reached = await reachServer(base, isSet);
  if (reached.server) open.push(reached.server);
  return reached;
}

test.each([
  ['a web program', web],
  ['a program that speaks no HTTP', other],
])(
  'where %s has the port, the local server takes the next one, but never beside a set address',
  async (_, make) => {
    // Neither gives readable JSON: the page fails to parse and the other connection breaks off.
    // Both count as a foreign program, since only a refused connection means nobody.
    const base = await addressOf(make());
    const { server, ...address } = await reach(base, false);
    // Greater, not exactly one more: the next port may be taken as well.
    expect(Number(new URL(address.base).port)).toBeGreaterThan(Number(new URL(base).port));
    expect(address.wsUrl).toBe(server?.url);
    expect((await fetch(`${address.base}/patches/index.json`)).ok).toBe(true);
    await expect(reach(base, true)).rejects.toThrow(`Another program answers at ${base}`);
  },
);

test('ports that the system keeps for itself are passed over, and a set address among them is named', async () => {
  const server = createNet();
  const base = await addressOf(server);
  // Only the number is needed. With the port closed nobody answers, so the search gets as far as
  // trying to listen.
  server.close();
  const first = Number(new URL(base).port);
  // Kept before the spy replaces it, so that ports outside the hundred still open for real.
  const { listen } = Server.prototype;
  const kept = vi.spyOn(Server.prototype, 'listen').mockImplementation(function (this: Server, ...args) {
    const port = Number(args[0]);
    if (port < first || port >= first + 100) return listen.apply(this, args);
    const error = Object.assign(new Error(`listen EACCES: permission denied 127.0.0.1:${port}`), {
      code: 'EACCES',
    });
    // Like a real failure, the error comes after listen() has returned.
    process.nextTick(() => this.emit('error', error));
    return this;
  });
  const reached = await reach(base, false);
  expect(Number(new URL(reached.base).port)).toBeGreaterThanOrEqual(first + 100);
  await expect(reach(base, true)).rejects.toThrow('the local one can’t start there');
  kept.mockRestore();
});

test('a game server that is there serves, and where nobody is, one starts on that port', async () => {
  const there: DevServer = await createDevServer({ port: 0 });
  const base = there.url.replace('ws', 'http');
  // A server started here would appear in the result and fail the comparison.
  expect(await reach(base, false)).toEqual({ base, wsUrl: there.url });
  // Frees the port, so that the second call finds nobody and can start its own server there, even
  // for a set address.
  await there.close();
  // Under the machine's name a browser may find another program.
  const named = base.replace('127.0.0.1', 'localhost');
  expect(await reach(named, true)).toMatchObject({ base, server: { url: there.url } });
});
