import { createHash, randomUUID } from 'node:crypto';
import { rmSync } from 'node:fs';
import { connect, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

/** Longest path that every system takes for a socket, bytes. */
const MOST_PATH = 100;

/**
 * True when this is the only shell on its data folder. Otherwise the running one hears of it through its
 * `onSecondStart`, and this one should end.
 */
export async function claimInstance(dataFolder: string, onSecondStart: () => void): Promise<boolean> {
  const path = socketPath(dataFolder);
  const own = randomUUID();
  const listen = () =>
    new Promise<boolean>((resolve) => {
      const server = createServer((socket) => {
        socket.on('error', () => {});
        socket.once('data', (greeting) => {
          if (String(greeting) !== own) onSecondStart();
          socket.end(own);
        });
      });
      server.once('error', () => resolve(false));
      server.listen(path, () => resolve(true)).unref();
      process.once('exit', () => server.close());
    });

  if (await listen()) return true;
  if (await greet(path, own)) return false;
  // A crash left the socket behind. Two shells may find that at the same moment: the later socket counts.
  rmSync(path, { force: true });
  // Where no socket can be made at all, nobody else can have one either.
  if (!(await listen())) return (await greet(path, own)) === null;
  await wait(100);
  return (await greet(path, own)) === own;
}

/** Whether a shell runs on the data folder; it hears of it as of a second start. */
export async function callInstance(dataFolder: string): Promise<boolean> {
  return (await greet(socketPath(dataFolder), randomUUID())) !== null;
}

/** The name of the shell that listens there, or null. */
function greet(path: string, own: string): Promise<string | null> {
  return new Promise((resolve) => {
    const socket = connect(path, () => socket.write(own));
    socket.once('data', (answer) => resolve(String(answer)));
    socket.once('error', () => resolve(null));
    socket.once('close', () => resolve(null));
  });
}

function socketPath(dataFolder: string): string {
  const name = `muralyx-${createHash('sha256').update(dataFolder).digest('hex').slice(0, 16)}`;
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`;
  const path = join(dataFolder, 'running.sock');
  return Buffer.byteLength(path) < MOST_PATH ? path : join(tmpdir(), `${name}.sock`);
}
