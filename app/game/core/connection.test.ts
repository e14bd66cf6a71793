import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createConnection, httpAddress } from './connection';

class FakeSocket {
  static OPEN = 1;
  static made: FakeSocket[] = [];
  readyState = 0;
  sent: string[] = [];
  onopen?: () => void;
  onerror?: () => void;
  onclose?: () => void;
  onmessage?: (event: { data: unknown }) => void;
  constructor(readonly url: string) {
    if (url === 'nonsense') throw new SyntaxError('bad address');
    FakeSocket.made.push(this);
  }
  send(text: string) {
    this.sent.push(text);
  }
  close() {
    this.readyState = 2;
  }
  opened() {
    this.readyState = 1;
    this.onopen?.();
  }
  closed() {
    this.readyState = 3;
    this.onclose?.();
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', FakeSocket);
  FakeSocket.made = [];
});
afterEach(() => vi.useRealTimers());

function start(address: string | null = 'ws://localhost:8080') {
  const shown: string[] = [];
  const lost = vi.fn(() => false);
  const connection = createConnection({
    address: () => address,
    onText: vi.fn(),
    onBytes: vi.fn(),
    onFailure: (text) => shown.push(text),
    onLost: lost,
  });
  connection.connect('ana', 'secret');
  return { connection, shown, lost, socket: FakeSocket.made[0] };
}

test.each<[string, string | null, (socket: FakeSocket) => void, string]>([
  ['no address', null, () => {}, 'No server address configured'],
  ['an address that is none', 'nonsense', () => {}, 'Invalid server address'],
  [
    'nobody there',
    'ws://x',
    (s) => s.onerror?.(),
    'Server unreachable. Check the server address and status.',
  ],
  ['closed at once', 'ws://x', (s) => s.closed(), 'Connection to the server was closed.'],
  [
    'no answer',
    'ws://x',
    () => vi.advanceTimersByTime(15_000),
    'The server is not responding. Check the server address and status.',
  ],
])('%s', (_, address, happens, text) => {
  const { shown, socket } = start(address);
  happens(socket);
  socket?.closed();
  expect(shown).toEqual([text]);
});

test('sends the login and only one at a time', () => {
  const { connection, socket } = start();
  expect(connection.connect('ana', 'secret')).toBe(false);
  socket.opened();
  expect(socket.sent).toEqual(['{"t":"auth","mode":"login","name":"ana","pass":"secret"}']);
  expect(FakeSocket.made).toHaveLength(1);
});

test('a socket given up earlier does not end the play of a later one', () => {
  const { connection, lost, socket } = start();
  vi.advanceTimersByTime(15_000);
  connection.connect('ana', 'secret');
  FakeSocket.made[1].opened();
  connection.accept();
  socket.closed();
  expect(lost).not.toHaveBeenCalled();
});

test('a dropped connection is closed before anybody hears of it, and only once', () => {
  const { connection, lost, socket } = start();
  socket.opened();
  connection.accept();
  lost.mockImplementation(() => !connection.open);
  connection.drop();
  socket.closed();
  expect(lost.mock.results).toEqual([{ type: 'return', value: true }]);
});

test('nothing is sent before the socket is open', () => {
  const { connection, socket } = start();
  expect(connection.send({ t: 'ping' })).toBe(false);
  socket.opened();
  expect(connection.send({ t: 'ping' })).toBe(true);
});

test.each([
  ['wss://play.example', 'https://play.example'],
  ['WS://10.0.0.1:8080/', 'http://10.0.0.1:8080'],
])('%s', (url, base) => expect(httpAddress(url)).toBe(base));
