import { createServer } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { serverAddresses } from '../app/config';
import { createDevServer, type DevServer } from '../devserver/server';
import { serverSetting } from './buildSettings';

/** How long a program at the address may take to answer, ms. */
const ANSWER_TIME = 3000;
/** Windows keeps whole ranges for its virtual machines, a hundred ports each. */
const MOST_PORTS = 1000;
const NOT_FREE = new Set(['EADDRINUSE', 'EACCES']);

export interface Reached {
  /** Where the game finds its server. */
  base: string;
  wsUrl: string;
  /** Started here, because there was none. */
  server?: DevServer;
}

/**
 * Finds the game server at the configured address. Where that is this machine's and no game server is there, a local
 * one starts: on its port or on the next free one, but never beside an address that somebody has set.
 */
export async function reachServer(
  base = serverSetting(),
  isSet = Boolean(process.env.MURALYX_SERVER),
): Promise<Reached> {
  const { hostname, port } = new URL(base);
  const isOurs = hostname === 'localhost' || hostname === '127.0.0.1';
  const there = isOurs ? await whoAnswers(base) : 'game';
  if (there === 'game') return serverAddresses(base);

  const first = Number(port) || 80;
  // The local one speaks no https and has no folders.
  const isPlain = /^http:\/\/[^/]+$/i.test(base);
  const isFirst = there === 'nobody' && isPlain && (await isFree(first));
  if (isSet && !isFirst)
    throw new Error(
      there === 'other'
        ? `Another program answers at ${base}, where MURALYX_SERVER says the game server is. End it or set another address.`
        : `No server answers at ${base}, and the local one can’t start there. Set MURALYX_SERVER to another address.`,
    );
  const server = await createDevServer({ port: isFirst ? first : await freePort(first + 1) });
  console.log(`\nLocal server: ${server.url}`);
  // By its number: under the machine's name another program may listen on the same port.
  return { ...serverAddresses(server.url.replace(/^ws/, 'http')), server };
}

/** Every game server has a list of updates; other programs answer something else, or nothing that can be read. */
async function whoAnswers(base: string): Promise<'game' | 'other' | 'nobody'> {
  try {
    const answer = await fetch(`${base}/patches/index.json`, { signal: AbortSignal.timeout(ANSWER_TIME) });
    const index = (await answer.json()) as { versions?: unknown } | null;
    return Array.isArray(index?.versions) ? 'game' : 'other';
  } catch (error) {
    const { cause } = error as { cause?: { code?: string } };
    return cause?.code === 'ECONNREFUSED' ? 'nobody' : 'other';
  }
}

/** The port, or the next one that neither a program nor the system has. */
export async function freePort(first: number): Promise<number> {
  for (let port = first; port < first + MOST_PORTS; port++) if (await isFree(port)) return port;
  throw new Error(`No port from ${first} on is free.`);
}

function isFree(port: number): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const server = createServer();
    server.once('error', (error: NodeJS.ErrnoException) =>
      NOT_FREE.has(error.code ?? '') ? resolve(false) : reject(error),
    );
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(true)));
  });
}

/** Ends the server as soon as nobody plays in its city any more. */
export async function closeWhenLeft(server: DevServer): Promise<void> {
  // The own window's connection ends a little after the window.
  await wait(1000);
  if (server.connected > 0) {
    console.log('Others play here: the local server goes on until they leave. Ctrl+C ends it now.');
    // Who logs out may come back.
    for (let left = 0; left < 30; left = server.connected > 0 ? 0 : left + 1) await wait(1000);
  }
  await server.close();
}
