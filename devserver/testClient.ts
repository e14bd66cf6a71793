import { WebSocket } from 'ws';
import type { MoveInput } from '../app/game/sim/types';
import type { Message } from '../app/game/wire';

export interface TestClient {
  welcome: Message;
  /** All that arrived and was not taken by `next`, oldest first. */
  inbox: Message[];
  frames: Uint8Array[];
  send(message: Message): void;
  sendBytes(frame: Uint8Array): void;
  /** Sends one input command; what is not named stands still. Returns its number. */
  input(command: Partial<MoveInput> & { shoot?: boolean }): number;
  /** The next message of a type that fits, from those already there or still to come. */
  next<M extends Message = Message>(type: string, fits?: (message: M) => boolean): Promise<M>;
  /** The next message that arrives, left for other readers. */
  soon(): Promise<void>;
  /** Calls back for every message from now on. */
  listen(listener: (message: Message) => void): void;
  closed: Promise<void>;
  close(): void;
}

/** How long a message is waited for, ms. */
const PATIENCE = 30_000;
/** Messages kept for a reader. */
const KEPT = 5000;

/** Logs a player in without a page: for tests, and to have somebody else in the city. */
export async function connectClient(url: string, name: string, pass = 'test'): Promise<TestClient> {
  const socket = new WebSocket(url);
  const inbox: Message[] = [];
  const frames: Uint8Array[] = [];
  const listeners = new Set<(message: Message) => void>();
  let seq = 0;
  const closed = new Promise<void>((resolve) => socket.once('close', () => resolve()));

  socket.on('message', (data, isBinary) => {
    if (isBinary) {
      frames.push(data as Buffer);
      return;
    }
    const message = JSON.parse(String(data)) as Message;
    inbox.push(message);
    if (inbox.length > KEPT) inbox.shift();
    for (const listener of [...listeners]) listener(message);
  });

  function take(what: string, fits: (message: Message) => boolean): Promise<Message> {
    const index = inbox.findIndex(fits);
    if (index >= 0) return Promise.resolve(inbox.splice(index, 1)[0]);
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        listeners.delete(listener);
        reject(new Error(`${name} got no ${what}`));
      }, PATIENCE);
      const listener = (message: Message) => {
        if (!fits(message)) return;
        clearTimeout(timer);
        listeners.delete(listener);
        inbox.splice(inbox.indexOf(message), 1);
        resolve(message);
      };
      listeners.add(listener);
    });
  }

  function next<M extends Message>(type: string, fits: (message: M) => boolean = () => true): Promise<M> {
    return take(type, (message) => message.t === type && fits(message as M)) as Promise<M>;
  }

  const client = {
    inbox,
    frames,
    closed,
    next,
    send: (message: Message) => socket.send(JSON.stringify(message)),
    sendBytes: (frame: Uint8Array) => socket.send(frame),
    soon: () =>
      new Promise<void>((resolve) => {
        const listener = () => {
          listeners.delete(listener);
          resolve();
        };
        listeners.add(listener);
      }),
    listen: (listener: (message: Message) => void) => void listeners.add(listener),
    close: () => socket.close(),
    input(command: Partial<MoveInput> & { shoot?: boolean }) {
      const still = { dx: 0, dz: 0, sprint: false, jump: false, crouch: false, sx: 0, rel: true, aim: 0 };
      const ends = { ad: 2, shoot: false, ads: false };
      client.send({ t: 'input', seq: ++seq, ...still, ...ends, ...command });
      return seq;
    },
  };

  await new Promise<void>((resolve, reject) => {
    socket.once('open', resolve);
    socket.once('error', reject);
  });
  client.send({ t: 'auth', mode: 'login', name, pass });
  const answer = await take('answer', ({ t }) => t === 'welcome' || t === 'error');
  if (answer.t === 'error') throw new Error(String(answer.msg));
  return { ...client, welcome: answer };
}
