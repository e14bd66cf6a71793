import { randomUUID } from 'node:crypto';
import dns from 'node:dns';
import { once } from 'node:events';
import {
  chmodSync,
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { createServer, type RequestListener, type Server } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join, sep } from 'node:path';
import { Readable } from 'node:stream';
import { Worker } from 'node:worker_threads';
import { afterEach, beforeEach, expect, type Mock, test, vi } from 'vitest';
import { createUpdates } from '../devserver/updates';
import { makeZip } from '../tests/makeZip';
import { keyPair, signArchive } from '../tools/sign';
import type { Progress } from './bridges';
import { dropFolder } from './gameFolder';
import { cmp, ensureInstalled, readVersion, update } from './patcher';

/** Files that another program reads, as on Windows: they can't be deleted, nor their folders renamed. */
const held = new Set<string>();
vi.mock('node:fs/promises', async (load) => {
  const real = await load<typeof import('node:fs/promises')>();
  const refuse = (path: string) => {
    const isHeld = [...held].some((file) => file.startsWith(`${path}${sep}`));
    if (isHeld) throw Object.assign(new Error(`EPERM: ${path}`), { code: 'EPERM' });
  };
  return {
    ...real,
    async rename(from: string, to: string) {
      refuse(from);
      await real.rename(from, to);
    },
    async rm(path: string, options: object) {
      const files = [...held].some((file) => file.startsWith(path))
        ? readdirSync(path, { recursive: true }).map((file) => join(path, String(file)))
        : [path];
      for (const file of files) if (!held.has(file)) await real.rm(file, options);
      refuse(path);
    },
  };
});

let root: string;
let game: string;
let patches: string;
const servers: Server[] = [];
let key: ReturnType<typeof keyPair>;
let reports: Progress[] = [];

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'muralyx-patcher-'));
  game = join(root, 'game');
  patches = join(root, 'patches');
  key = keyPair(join(root, 'update.pem'));
  reports = [];
  put(game, {
    'version.json': '{"version":"1.0.5"}',
    'index.html': 'five',
    'models/car.json': '5',
    'models/old.json': '5',
  });
  mkdirSync(patches);
});

afterEach(() => {
  for (const server of servers.splice(0)) {
    server.closeAllConnections();
    server.close();
  }
  held.clear();
  rmSync(root, { recursive: true, force: true });
});

function put(folder: string, files: Record<string, string>) {
  for (const [path, text] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    writeFileSync(join(folder, path), text);
  }
}

/** As a crash or a file in use leaves it beside the game. */
const leftover = (kind: 'new' | 'old') => `${game}.${kind}-${randomUUID()}`;

/** Every file with its content. */
function contents(folder: string): Record<string, string> {
  const files = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((entry) =>
    entry.isFile(),
  );
  return Object.fromEntries(
    files
      .map((entry) => join(entry.parentPath, entry.name))
      .sort()
      .map((path) => [path.slice(folder.length + 1), readFileSync(path, 'utf8')]),
  );
}

function publish(version: string, files: Record<string, string>, signedAs = version) {
  const archive = makeZip(files);
  writeFileSync(join(patches, `${version}.zip`), archive);
  writeFileSync(join(patches, `${version}.zip.sig`), signArchive(signedAs, archive, key.privateKey));
}

async function serve(listener: RequestListener): Promise<string> {
  const server = createServer(listener);
  servers.push(server);
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

async function run(listener: RequestListener = createUpdates({ patchFolder: patches }), silence?: number) {
  const base = await serve(listener);
  return update(base, game, (report) => reports.push(report), { publicKey: key.publicKey, silence });
}

test.each([
  ['0.1.10', '0.1.9', 1],
  ['1.0', '1.0.0', 0],
  ['1.0.0.7', '1.0.0.2', 0],
  ['1.x.3', '1.0.4', -1],
])('%s against %s', (a, b, sign) => {
  expect(Math.sign(cmp(a, b))).toBe(sign);
});

test('applies every newer version in its order, and again only what is new', async () => {
  publish('1.0.7', { 'index.html': 'seven' });
  publish('1.0.6', {
    '_delete.txt': 'models\r\n\r\n gone.txt \n',
    'index.html': 'six',
    'models/car.json': '6',
  });
  for (const other of ['1.0.5', '1.1', 'latest']) publish(other, { 'index.html': other });

  expect(await run()).toEqual({ version: '1.0.7', applied: 2 });
  expect(contents(game)).toEqual({
    'index.html': 'seven',
    'models/car.json': '6',
    'version.json': '{"version":"1.0.7"}',
  });
  expect(readdirSync(root)).toEqual(['game', 'patches', 'update.pem']);
  expect(reports.filter((report, i) => report.text !== reports[i - 1]?.text).map(({ text }) => text)).toEqual(
    [
      'Downloading update 1.0.6 (1/2) ...',
      'Installing 1.0.6 ...',
      'Downloading update 1.0.7 (2/2) ...',
      'Installing 1.0.7 ...',
    ],
  );
  expect(reports.map(({ pct }) => pct)).toEqual([50, 50, 100, 100]);

  reports = [];
  expect(await run()).toEqual({ version: '1.0.7', applied: 0 });
  expect(reports).toEqual([]);
});

test.each<[string, () => void, string]>([
  [
    'climbs out after a good file',
    () => publish('1.0.6', { 'index.html': 'six', 'a/../../out.txt': 'x' }),
    'Invalid path in patch: a/../../out.txt',
  ],
  [
    'climbs out with backslashes',
    () => publish('1.0.6', { '..\\out.txt': 'x' }),
    'Invalid path in patch: ..\\out.txt',
  ],
  ['is absolute', () => publish('1.0.6', { '/tmp/out.txt': 'x' }), 'Invalid path in patch: /tmp/out.txt'],
  [
    'deletes the game folder itself',
    () => publish('1.0.6', { 'index.html': 'six', '_delete.txt': 'models\n.' }),
    'Invalid path in patch: .',
  ],
  ['puts a file where a folder is', () => publish('1.0.6', { 'index.html': 'six', models: 'x' }), 'models'],
  [
    'was changed after signing',
    () => {
      publish('1.0.6', { 'index.html': 'six' });
      writeFileSync(join(patches, '1.0.6.zip'), makeZip({ 'index.html': 'evil' }));
    },
    'Update 1.0.6 is not signed by the maker',
  ],
  [
    'is an old archive under a new number',
    () => publish('1.0.6', { 'index.html': 'old' }, '1.0.2'),
    'Update 1.0.6 is not signed by the maker',
  ],
  [
    'is damaged though signed',
    () => {
      const archive = makeZip({ 'index.html': 'six', 'b.txt': 'b'.repeat(99) });
      archive[archive.indexOf('b.txt') + 5] ^= 0xff;
      writeFileSync(join(patches, '1.0.6.zip'), archive);
      writeFileSync(join(patches, '1.0.6.zip.sig'), signArchive('1.0.6', archive, key.privateKey));
    },
    'The update archive is damaged',
  ],
])('an archive that %s changes nothing', async (_, publishBad, message) => {
  publishBad();
  const before = contents(root);
  await expect(run()).rejects.toThrow(message);
  expect(contents(root)).toEqual(before);
});

test('what was applied before a failure stays, and the next run goes on from there', async () => {
  publish('1.0.6', { 'index.html': 'six' });
  publish('1.0.7', { 'index.html': 'seven' });
  const good = createUpdates({ patchFolder: patches });
  const asked: string[] = [];
  await expect(
    run((request, response) => {
      if (request.url === '/patches/1.0.7.zip') response.writeHead(503).end();
      else good(request, response);
    }),
  ).rejects.toThrow('Download failed (503)');
  expect(await readVersion(game)).toBe('1.0.6');

  await run((request, response) => {
    asked.push(request.url ?? '');
    good(request, response);
  });
  expect(asked).toEqual(['/patches/index.json', '/patches/1.0.7.zip', '/patches/1.0.7.zip.sig']);
  expect(contents(game)['index.html']).toBe('seven');
});

function* endless() {
  for (;;) yield Buffer.alloc(65_536);
}

test.each<[string, RequestListener, string]>([
  ['never answers', () => {}, 'Update server unreachable'],
  [
    'stalls in the middle of an archive',
    (request, response) => {
      if (request.url?.endsWith('index.json')) response.end('{"versions":["1.0.6"]}');
      else response.writeHead(200, { 'content-length': 100 }).write('PK');
    },
    'Update server unreachable',
  ],
  ['refuses', (_, response) => response.writeHead(500).end(), 'Update server responded with 500'],
  ['sends a page', (_, response) => response.end('<html>'), 'unreadable list of versions'],
  ['sends no list', (_, response) => response.end('{"versions":"1.0.6"}'), 'unreadable list of versions'],
  [
    'sends a list without an end',
    (_, response) => void Readable.from(endless()).pipe(response),
    'Update server sent too much',
  ],
])('a server that %s', async (_, listener, message) => {
  // A busy machine may be silent for a while, too.
  const silence = message === 'Update server unreachable' ? 150 : undefined;
  await expect(run(listener, silence)).rejects.toThrow(message);
});

test('files that begin with a byte order mark are read like others', async () => {
  publish('1.0.6', { 'index.html': 'six', '_delete.txt': '\uFEFFmodels' });
  put(game, { 'version.json': '\uFEFF{"version":"1.0.5"}' });
  const good = createUpdates({ patchFolder: patches });
  await run((request, response) => {
    if (request.url?.endsWith('index.json')) response.end('\uFEFF{"versions":["1.0.6"]}');
    else good(request, response);
  });
  expect(contents(game)).toEqual({ 'index.html': 'six', 'version.json': '{"version":"1.0.6"}' });
});

/** Its system drops further connections while two wait to be taken; they are tried again after a second. */
const SLOW_SERVER = `
  const server = require('node:http').createServer((_, response) => response.end('{}'));
  server.listen({ port: 0, host: '127.0.0.1', backlog: 1 }, () => {
    require('node:worker_threads').parentPort.postMessage(server.address().port);
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500);
  });`;

test('a server that answers late is reached, also where its name has a second address that leads nowhere', async () => {
  const server = new Worker(SLOW_SERVER, { eval: true });
  const [port] = await once(server, 'message');
  const waiting = [connect(port, '127.0.0.1'), connect(port, '127.0.0.1')];
  for (const socket of waiting) socket.on('error', () => {});
  await Promise.all(waiting.map((socket) => once(socket, 'connect')));
  const addresses = [
    { address: '127.0.0.1', family: 4 },
    { address: '::1', family: 6 },
  ];
  const lookup = vi.spyOn(dns, 'lookup') as unknown as Mock;
  lookup.mockImplementation((_name, _options, done) => done(null, addresses));
  const updated = update(`http://muralyx.example:${port}`, game, () => {}, { publicKey: key.publicKey });
  await expect(updated).resolves.toEqual({ version: '1.0.5', applied: 0 });
  lookup.mockRestore();
  await server.terminate();
});

test('the shipped folder replaces an older or missing one entirely, never a newer one', async () => {
  const shipped = join(root, 'shipped');
  put(shipped, { 'version.json': '{"version":"1.0.6"}', 'index.html': 'shipped' });
  expect(await ensureInstalled(shipped, game)).toBe('1.0.6');
  expect(contents(game)).toEqual(contents(shipped));

  put(game, { 'version.json': '{"version":"1.0.10"}', 'added.txt': 'by a patch' });
  expect(await ensureInstalled(shipped, game)).toBe('1.0.10');
  expect(existsSync(join(game, 'added.txt'))).toBe(true);
});

test('what a read-only folder shipped can be patched', async () => {
  const shipped = join(root, 'shipped');
  put(shipped, { 'version.json': '{"version":"1.0.6"}', 'models/car.json': '6' });
  for (const path of ['version.json', 'models/car.json']) chmodSync(join(shipped, path), 0o444);
  chmodSync(join(shipped, 'models'), 0o555);
  await ensureInstalled(shipped, game);
  const rights = ['version.json', 'models/car.json', 'models'].map((path) => statSync(join(game, path)).mode);
  expect(rights.map((mode) => mode & 0o200)).toEqual([0o200, 0o200, 0o200]);
  chmodSync(join(shipped, 'models'), 0o755);
});

test.each([
  ['while the first install was copied', ['new'], '1.0.5'],
  ['while a patch was written', ['game', 'new'], '1.0.5'],
  ['after the new folder was complete', ['game', 'ready'], '1.0.6'],
  ['between the two renames', ['old', 'ready'], '1.0.6'],
  ['while the old folder was removed', ['game', 'old'], '1.0.5'],
])('a crash %s is finished or undone at the next start', async (_, left, version) => {
  const shipped = join(root, 'shipped');
  cpSync(game, shipped, { recursive: true });
  rmSync(game, { recursive: true });
  if (left.includes('game')) cpSync(shipped, game, { recursive: true });
  if (left.includes('old')) put(leftover('old'), { 'version.json': '{"version":"1.0.4"}' });
  if (left.includes('new')) put(leftover('new'), { 'version.json': '{"version":"1.0.6"}' });
  if (left.includes('ready')) put(`${game}.ready`, { 'version.json': '{"version":"1.0.6"}' });

  expect(await ensureInstalled(shipped, game)).toBe(version);
  expect(readdirSync(root).filter((name) => name.startsWith('game'))).toEqual(['game']);
});

test('a leftover that cannot be deleted is in nobody’s way and never becomes the game', async () => {
  const shipped = join(root, 'shipped');
  cpSync(game, shipped, { recursive: true });
  const old = leftover('old');
  put(old, { 'version.json': '{"version":"1.0.4"}', 'index.html': 'four', 'a.txt': 'x' });
  held.add(join(old, 'version.json'));
  expect(await ensureInstalled(shipped, game)).toBe('1.0.5');

  publish('1.0.6', { 'index.html': 'six' });
  expect(await run()).toEqual({ version: '1.0.6', applied: 1 });
  expect(contents(game)['index.html']).toBe('six');

  rmSync(game, { recursive: true });
  expect(await ensureInstalled(shipped, game)).toBe('1.0.5');
  expect(contents(game)).toEqual(contents(shipped));
});

test('an update waits until a virus scanner has read the files', async () => {
  publish('1.0.6', { 'index.html': 'six' });
  held.add(join(game, 'models/car.json'));
  setTimeout(() => held.clear(), 300);
  expect(await run()).toEqual({ version: '1.0.6', applied: 1 });
});

test('a game that somebody reads while it is removed is never left half there', async () => {
  held.add(join(game, 'version.json'));
  setTimeout(() => held.clear(), 300);
  await dropFolder(game);
  expect(readdirSync(root)).toEqual(['patches', 'update.pem']);
});
