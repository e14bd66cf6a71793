import { randomUUID } from 'node:crypto';
import { connect, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** An activity as Discord takes it; null clears it. */
export type Activity = Record<string, unknown> | null;

export interface DiscordClient {
  setActivity(activity: Activity): void;
  /** Lets what was sent go out first. */
  close(): void;
}

export interface DiscordEvents {
  onReady(): void;
  /** Once, whether Discord was never there, refused or went away; not after `close`. */
  onGone(): void;
}

const HANDSHAKE = 0;
const FRAME = 1;
const CLOSE = 2;
const PING = 3;
const PONG = 4;
const HEADER_BYTES = 8;
const READY_WAIT = 10_000;

/** Speaks Discord's local protocol: frames of operation, length (32 bits each, little endian) and JSON text. */
export function connectDiscord(applicationId: string, { onReady, onGone }: DiscordEvents): DiscordClient {
  let socket: Socket | undefined;
  let over = false;
  const timer = setTimeout(gone, READY_WAIT);

  function gone() {
    if (over) return;
    over = true;
    clearTimeout(timer);
    socket?.destroy();
    onGone();
  }

  function send(operation: number, value: unknown) {
    const text = Buffer.from(JSON.stringify(value));
    const header = Buffer.alloc(HEADER_BYTES);
    header.writeUInt32LE(operation, 0);
    header.writeUInt32LE(text.length, 4);
    socket?.write(Buffer.concat([header, text]));
  }

  function receive(operation: number, text: string) {
    if (operation === PING) return send(PONG, JSON.parse(text));
    if (operation === CLOSE) return gone();
    if (operation === FRAME && JSON.parse(text).evt === 'READY') {
      clearTimeout(timer);
      onReady();
    }
  }

  async function open() {
    for (const path of socketPaths()) {
      const found = await tryPath(path);
      if (over) return found?.destroy();
      if (!found) continue;
      socket = found.on('close', gone).on('data', frameReader(receive, gone));
      return send(HANDSHAKE, { v: 1, client_id: applicationId });
    }
    gone();
  }

  void open();
  return {
    setActivity(activity) {
      send(FRAME, { cmd: 'SET_ACTIVITY', args: { pid: process.pid, activity }, nonce: randomUUID() });
    },
    close() {
      over = true;
      clearTimeout(timer);
      socket?.end();
    },
  };
}

function frameReader(receive: (operation: number, text: string) => void, onNonsense: () => void) {
  let waiting = Buffer.alloc(0);
  return (chunk: Buffer) => {
    waiting = Buffer.concat([waiting, chunk]);
    try {
      while (waiting.length >= HEADER_BYTES) {
        const end = HEADER_BYTES + waiting.readUInt32LE(4);
        if (waiting.length < end) return;
        const frame = waiting.subarray(0, end);
        waiting = waiting.subarray(end);
        receive(frame.readUInt32LE(0), frame.toString('utf8', HEADER_BYTES));
      }
    } catch {
      onNonsense();
    }
  };
}

function tryPath(path: string): Promise<Socket | undefined> {
  return new Promise((resolve) => {
    const socket = connect(path);
    socket.once('connect', () => resolve(socket));
    // Stays on: an error without a listener would end the shell. The socket closes after it.
    socket.on('error', () => resolve(undefined));
  });
}

/** Several Discord clients may run; sandboxed ones keep their socket in a folder of their own. */
function socketPaths(): string[] {
  const numbers = [...Array(10).keys()];
  if (process.platform === 'win32') return numbers.map((i) => `\\\\?\\pipe\\discord-ipc-${i}`);
  const folder = process.env.XDG_RUNTIME_DIR || tmpdir();
  return ['', 'snap.discord', 'app/com.discordapp.Discord'].flatMap((sandbox) =>
    numbers.map((i) => join(folder, sandbox, `discord-ipc-${i}`)),
  );
}
