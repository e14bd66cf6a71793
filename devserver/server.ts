/*
 * Runs the game behind one port that answers HTTP requests and takes WebSocket connections. Each
 * connection starts without a player and has to log in first; from then on its messages and binary
 * frames go to the game, until closing takes the player out again. A timer drives the game at a
 * fixed rate. Traffic in both directions passes through `later`, which can imitate a slow line.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { type RawData, type WebSocket, WebSocketServer } from 'ws';
import type { Message } from '../app/game/wire';
import { createAccounts } from './accounts';
import { createCity } from './city';
import type { City } from './city/types';
import { FAMILIES } from './families';
import type { Player } from './family';
import { type Connection, createGame } from './game';
import { STATE_RATE } from './gameRules';
import type { Manner } from './manner';

export interface DevServerOptions {
  /** 0: any free port. */
  port?: number;
  host?: string;
  /** Added to the way there and back, half each way, ms. */
  delay?: number;
  /** Names of administrators; none given: the first account is one. */
  admins?: readonly string[];
  city?: City;
  /** Commands a client may be ahead of real time; as many as it keeps unconfirmed. */
  burst?: number;
  /** An administrator's change to the city that follows his last one sooner is refused, ms. */
  pause?: number;
  /** Answers administrators' tools in another way; the variable MURALYX_MANNER does so by hand. */
  manner?: Manner;
}

export interface DevServer {
  /** WebSocket address; the same with http serves files. */
  url: string;
  /** Open connections. */
  readonly connected: number;
  close(): Promise<void>;
}

/**
 * The WebSocket library itself closes a connection that sends a larger message.
 */
const MAX_MESSAGE = 4 * 1024 * 1024;
const MAX_NAME = 24;
const MAX_PASSWORD = 256;
/** How long a connection may stay without a login, ms. */
const LOGIN_TIME = 15_000;

/**
 * Resolves only once the port is open, so the address in the result can be used at once.
 */
export async function createDevServer(options: DevServerOptions = {}): Promise<DevServer> {
  const { port = 8080, host = '127.0.0.1', admins, city = createCity(), burst = 600, pause } = options;
  const { manner = process.env.MURALYX_MANNER as Manner | undefined, delay = manner ? 100 : 0 } = options;
  const accounts = createAccounts();
  const game = createGame({ city, makers: FAMILIES, admins, burst, pause, manner });
  const http = createServer((request, response) => {
    if (!game.request(request, response)) response.writeHead(404).end();
  });
  await new Promise<void>((resolve, reject) => {
    // A taken port is reported as an event and not thrown by `listen`; this turns it into a
    // rejected promise.
    http.once('error', reject);
    http.listen(port, host, resolve);
  });
  const sockets = new WebSocketServer({ server: http, maxPayload: MAX_MESSAGE });
  // With a delay of 100 a message waits 50 ms on its way in and its answer 50 ms on its way out.
  // Without a delay everything runs at once, with no timer between.
  const later = delay > 0 ? (action: () => void) => void setTimeout(action, delay / 2) : run;

  sockets.on('connection', (socket) => {
    const connection = connectionOf(socket, later);
    let player: Player | undefined;
    // Set by the first login and never reset, so a second one sent while the password is still
    // being checked is ignored.
    let asked = false;
    const timer = setTimeout(() => socket.close(), LOGIN_TIME);

    async function login(message: Message): Promise<void> {
      const name = typeof message.name === 'string' ? message.name.trim() : '';
      const pass = typeof message.pass === 'string' ? message.pass : '';
      if (!name || name.length > MAX_NAME || !pass || pass.length > MAX_PASSWORD) {
        refuse('Enter a username and a password.');
        return;
      }
      const account = await accounts.login(name, pass);
      const refusal = account ? game.refusal(account) : 'Wrong password.';
      // The socket may have closed while the password was checked. Joining then would leave a
      // player in the game for good, since the close event that removes him has already passed.
      if (!account || refusal) refuse(refusal ?? '');
      else if (socket.readyState === socket.OPEN) player = game.join(account, connection);
    }

    // Text and closing are delayed equally and keep their order, so the reason goes out before the
    // connection ends.
    function refuse(text: string): void {
      connection.send({ t: 'error', msg: text });
      connection.close();
    }

    function receive(data: RawData, isBinary: boolean): void {
      // Binary data before the login is dropped without an answer.
      if (isBinary) {
        if (player) game.frame(player, data as Buffer);
        return;
      }
      const message = readMessage(String(data));
      if (!message) socket.close(1007);
      else if (player) game.message(player, message);
      else if (message.t === 'auth' && !asked) {
        asked = true;
        // From here on the check may take its time without the connection being cut.
        clearTimeout(timer);
        login(message).catch((error) => {
          console.error('Login failed:', error);
          refuse('Login failed.');
        });
      }
    }

    socket.on('message', (data, isBinary) => later(() => receive(data, isBinary)));
    // An error event without a listener would be thrown and could end the whole process.
    socket.on('error', () => socket.terminate());
    socket.on('close', () => {
      clearTimeout(timer);
      if (player) game.leave(player);
    });
  });

  // The game is told the nominal step in seconds, even when the timer fires late.
  const ticking = setInterval(() => game.tick(1 / STATE_RATE), 1000 / STATE_RATE);
  // With port 0 the system picks the number, so it has to be read back.
  const { port: bound } = http.address() as AddressInfo;

  return {
    url: `ws://${host}:${bound}`,
    get connected() {
      return sockets.clients.size;
    },
    // Open connections would keep `http.close` waiting, so the sockets and the remaining HTTP
    // connections are cut first.
    async close() {
      clearInterval(ticking);
      for (const socket of sockets.clients) socket.terminate();
      sockets.close();
      http.closeAllConnections();
      await new Promise((resolve) => http.close(resolve));
    },
  };
}

function run(action: () => void): void {
  action();
}

function connectionOf(socket: WebSocket, later: (action: () => void) => void): Connection {
  const write = (data: string | Uint8Array) =>
    later(() => {
      // Checked when the delay is over, not when the message is handed in, because the socket may
      // have closed in between.
      if (socket.readyState === socket.OPEN) socket.send(data);
    });
  return {
    send: (message) => write(JSON.stringify(message)),
    sendBytes: write,
    close: () => later(() => socket.close()),
  };
}

/** A message object, or undefined for anything else. */
function readMessage(text: string): Message | undefined {
  try {
    const value: unknown = JSON.parse(text);
    // JSON `null` also has the type "object", hence the separate check; arrays fail for want of a
    // `t`.
    if (typeof value === 'object' && value !== null && typeof (value as Message).t === 'string') {
      return value as Message;
    }
  } catch {
    // not JSON
  }
  return undefined;
}
