import { setTimeout as wait } from 'node:timers/promises';
import { createDevServer, type DevServer } from '../devserver/server';

/** Starts the local server where the configured address is this machine's and nobody answers there. */
export async function reachServer(base: string): Promise<DevServer | undefined> {
  const { hostname, port } = new URL(base);
  if (hostname !== 'localhost' && hostname !== '127.0.0.1') return undefined;
  const answers = await fetch(base).then(
    () => true,
    () => false,
  );
  if (answers) return undefined;
  const server = await createDevServer({ port: Number(port) || 80 });
  console.log(`\nLocal server: ${server.url}`);
  return server;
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
