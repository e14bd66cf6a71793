/*
 * Pins down which settings patchKey turns into a build's public key and which it refuses. Every
 * case passes a text, so the key file is never touched; the keys are made anew for each run.
 */
import { generateKeyPairSync } from 'node:crypto';
import { expect, test } from 'vitest';
import { patchKey } from './sign';

const own = generateKeyPairSync('ed25519');
const publicText = own.publicKey.export({ type: 'spki', format: 'pem' }).toString();
const privateText = own.privateKey.export({ type: 'pkcs8', format: 'pem' }).toString();
/**
 * Readable as a public key, so only the check of the key's type can refuse it.
 */
const other = generateKeyPairSync('x25519').publicKey.export({ type: 'spki', format: 'pem' }).toString();

test.each([
  ['the public key', publicText],
  ['the private key', privateText],
  ['lines that end as on Windows', privateText.replaceAll('\n', '\r\n')],
])('a build that is given %s carries the public one', (_, setting) => {
  expect(patchKey(setting)).toBe(publicText);
});

// An empty text counts as a setting: only undefined falls back to the key file.
test.each([
  ['nothing', ''],
  ['line ends written out', publicText.replaceAll('\n', '\\n')],
  ['the Base64 line alone', publicText.split('\n')[1]],
  ["a file's name", '.keys/update.pem'],
  ['a key of another kind', other],
])('a build that is given %s as key is refused', (_, setting) => {
  expect(() => patchKey(setting)).toThrow('MURALYX_PUBLIC_KEY holds no Ed25519 key');
});
