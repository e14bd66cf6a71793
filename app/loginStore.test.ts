/*
 * Checks the login store against a real file in a fresh temporary folder and a vault held in a
 * variable. Because the tests can reach both the file and the key, they can damage either one
 * between saving and loading. A login that can't be recovered has to come back as null, not as an
 * error.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createLoginStore, type Vault } from './loginStore';

let folder: string;
let file: string;
/**
 * The key as the vault holds it; null means none was stored yet, which makes save create one.
 */
let secret: Uint8Array | null;
const vault: Vault = {
  read: async () => secret,
  write: async (value) => {
    secret = value;
  },
};
/**
 * Behaves like a system without a vault: both calls reject, and save then falls back to the name
 * alone.
 */
const noVault: Vault = {
  read: () => Promise.reject(new Error('no vault')),
  write: () => Promise.reject(new Error('no vault')),
};

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'muralyx-login-'));
  file = join(folder, 'login.dat');
  secret = null;
});
afterEach(() => rmSync(folder, { recursive: true, force: true }));

test('a login comes back in the next session, and the file shows nothing of it', async () => {
  expect(await createLoginStore(file, vault).save('Änne', 'pass & word')).toBe(true);
  const stored = readFileSync(file, 'utf8');
  expect(Object.keys(JSON.parse(stored))).toEqual(['enc']);
  // Latin-1 turns each byte into one character, so any unencrypted piece of the password would be
  // found.
  expect(Buffer.from(JSON.parse(stored).enc, 'base64').toString('latin1')).not.toContain('word');
  // A new store on the same file and vault stands for the next session: nothing can come from the
  // memory of the first.
  const next = createLoginStore(file, vault);
  expect(await next.load()).toEqual({ name: 'Änne', pass: 'pass & word' });
  await next.clear();
  // The second call finds no file and must still succeed.
  await next.clear();
  expect(await next.load()).toBeNull();
});

test('without a vault only the name is kept', async () => {
  const store = createLoginStore(file, noVault);
  expect(await store.save('kite', 'secret')).toBe(true);
  expect(readFileSync(file, 'utf8')).toBe('{"name":"kite"}');
  expect(await store.load()).toEqual({ name: 'kite', pass: '' });
});

test.each<[string, (stored: string) => void]>([
  ['another key', () => (secret = new Uint8Array(32))],
  ['a lost key', () => (secret = null)],
  [
    'a changed byte',
    (stored) =>
      writeFileSync(
        file,
        stored.replace(/(?<="enc":")./, (c) => (c === 'A' ? 'B' : 'A')),
      ),
  ],
  ['half a file', (stored) => writeFileSync(file, stored.slice(0, 30))],
  ['null', () => writeFileSync(file, 'null')],
])('%s gives no login', async (_, damage) => {
  // Each case starts from a good save. Another key or a changed first character, which belongs to
  // the initialisation vector, fails the tag check; 30 characters end inside the Base64 text, so
  // the JSON can't be parsed.
  await createLoginStore(file, vault).save('kite', 'secret');
  damage(readFileSync(file, 'utf8'));
  expect(await createLoginStore(file, vault).load()).toBeNull();
});

test('a folder that cannot be written is a failure', async () => {
  // Saving doesn't create missing folders: the write fails, and save answers false instead of
  // rejecting.
  expect(await createLoginStore(join(folder, 'missing', 'login.dat'), vault).save('a', 'b')).toBe(false);
});
