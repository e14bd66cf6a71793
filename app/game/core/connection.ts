import type { Message, Send, SendBytes } from '../wire';

const ANSWER_MS = 15_000;
export const NO_ANSWER = 'The server is not responding. Check the server address and status.';

export interface ConnectionEnv {
  /** The server's WebSocket address; asked at every attempt. */
  address(): string | null;
  onText(text: string): void;
  onBytes(bytes: Uint8Array): void;
  /** A login attempt has ended without a welcome. */
  onFailure(text: string): void;
  /** The connection was lost; false: nobody was playing, so the login screen tells. */
  onLost(): boolean;
}

/** The one socket of the page. */
export interface Connection {
  readonly open: boolean;
  /** The server's address over HTTP, without a slash at the end. */
  readonly httpBase: string;
  readonly send: Send;
  readonly sendBytes: SendBytes;
  /** Number of messages that have come, of any kind. */
  readonly received: number;
  /** Starts a login attempt; false: one is running already. */
  connect(name: string, pass: string): boolean;
  /** The welcome has come. */
  accept(): void;
  /** Ends the attempt, or the play, with a text. */
  refuse(text: string): void;
  close(): void;
  /** Counts the connection as closed at once: a dead one would only end after minutes. */
  drop(): void;
}

export function createConnection(env: ConnectionEnv): Connection {
  let ws: WebSocket | null = null;
  let httpBase = '';
  let received = 0;
  /** True from the first answer of any kind on: each attempt shows one text. */
  let answered = true;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const isOpen = () => ws?.readyState === WebSocket.OPEN;

  function answer() {
    answered = true;
    clearTimeout(timer);
  }

  function fail(text: string) {
    if (answered) return;
    answer();
    env.onFailure(text);
  }

  function lose() {
    clearTimeout(timer);
    ws = null;
    if (!env.onLost()) fail('Connection to the server was closed.');
  }

  function connect(name: string, pass: string): boolean {
    if (ws && ws.readyState <= WebSocket.OPEN) return false;
    answered = false;
    const url = env.address();
    if (!url) {
      fail('No server address configured');
      return true;
    }
    let socket: WebSocket;
    try {
      socket = new WebSocket(url);
    } catch {
      fail('Invalid server address');
      return true;
    }
    ws = socket;
    socket.binaryType = 'arraybuffer';
    httpBase = httpAddress(url);
    timer = setTimeout(() => {
      fail(NO_ANSWER);
      socket.close();
    }, ANSWER_MS);
    listen(socket, { t: 'auth', mode: 'login', name, pass });
    return true;
  }

  /** A socket that was given up may still report for a while; only the present one is heard. */
  function listen(socket: WebSocket, auth: Message) {
    const heard = (handler: (event: MessageEvent) => void) => (event: Event) => {
      if (ws === socket) handler(event as MessageEvent);
    };
    socket.onopen = heard(() => {
      try {
        socket.send(JSON.stringify(auth));
      } catch (error) {
        fail(`Could not send login request: ${error instanceof Error ? error.message : error}`);
        socket.close();
      }
    });
    socket.onerror = heard(() => {
      fail('Server unreachable. Check the server address and status.');
      socket.close();
    });
    socket.onclose = heard(lose);
    socket.onmessage = heard(({ data }) => {
      received++;
      if (typeof data === 'string') env.onText(data);
      else env.onBytes(new Uint8Array(data));
    });
  }

  return {
    get open() {
      return isOpen();
    },
    get httpBase() {
      return httpBase;
    },
    get received() {
      return received;
    },
    send(message) {
      if (!isOpen()) return false;
      ws?.send(JSON.stringify(message));
      return true;
    },
    sendBytes(frame) {
      if (!isOpen()) return false;
      ws?.send(frame as Uint8Array<ArrayBuffer>);
      return true;
    },
    connect,
    accept: answer,
    refuse(text) {
      answer();
      env.onFailure(text);
      ws?.close();
    },
    close: () => ws?.close(),
    drop() {
      if (!ws) return;
      ws.close();
      lose();
    },
  };
}

export function httpAddress(url: string): string {
  return url.replace(/^ws/i, 'http').replace(/\/+$/, '');
}
