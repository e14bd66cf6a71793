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
