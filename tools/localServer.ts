import { setTimeout as wait } from 'node:timers/promises';
import { serverAddresses } from '../app/config';
import { createDevServer, type DevServer } from '../devserver/server';

/** How long a program at the address may take to answer, ms. */
const ANSWER_TIME = 3000;
const MOST_PORTS = 50;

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
  base: string,
  isSet = Boolean(process.env.MURALYX_SERVER),
): Promise<Reached> {
  const { hostname, port } = new URL(base);
  const isOurs = hostname === 'localhost' || hostname === '127.0.0.1';
  const there = isOurs ? await whoAnswers(base) : 'game';
  if (there === 'game') return serverAddresses(base);

  const first = Number(port) || 80;
  let server = there === 'nobody' ? await startOn(first) : undefined;
  if (!server && isSet)
    throw new Error(
      `Another program answers at ${base}, where MURALYX_SERVER says the game server is. End it or set another address.`,
    );
  const isFirst = server !== undefined;
  for (let next = first + 1; !server && next < first + MOST_PORTS; next++) server = await startOn(next);
  if (!server) throw new Error(`No port from ${first} on is free for the local server.`);
  console.log(`\nLocal server: ${server.url}`);
  // By its number: under the machine's name another program may listen on the same port.
  return { ...serverAddresses(isFirst ? base : server.url.replace(/^ws/, 'http')), server };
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

/** Undefined: another program has the port. */
async function startOn(port: number): Promise<DevServer | undefined> {
  try {
    return await createDevServer({ port });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') return undefined;
    throw error;
  }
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
