/**
 * Signs patch archives with this copy's key, which is made on first use:
 *   npx tsx tools/sign.ts 0.1.268 0.1.268.zip      writes 0.1.268.zip.sig, to be published beside the archive
 * Who has the key can put files on every player's computer: keep it off the update server.
 */
import { createPublicKey, generateKeyPairSync, sign } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { signedBytes } from '../app/archive';

const KEY_FILE = resolve(import.meta.dirname, '../.keys/update.pem');

/** PEM texts; the public one becomes part of the build. */
export function keyPair(file = KEY_FILE): { privateKey: string; publicKey: string } {
  if (!existsSync(file)) {
    const { privateKey } = generateKeyPairSync('ed25519');
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, privateKey.export({ type: 'pkcs8', format: 'pem' }), { mode: 0o600 });
  }
  const privateKey = readFileSync(file, 'utf8');
  const publicKey = createPublicKey(privateKey).export({ type: 'spki', format: 'pem' }).toString();
  return { privateKey, publicKey };
}

/** Base64 text. */
export function signArchive(version: string, archive: Uint8Array, privateKey: string): string {
  return sign(null, signedBytes(version, archive), privateKey).toString('base64');
}

if (process.argv[1] === import.meta.filename) {
  const [version, file] = process.argv.slice(2);
  if (!/^\d+\.\d+\.\d+$/.test(version ?? '') || !file) {
    console.error('Usage: npx tsx tools/sign.ts <version, such as 0.1.268> <archive.zip>');
    process.exit(1);
  }
  writeFileSync(`${file}.sig`, signArchive(version, readFileSync(file), keyPair().privateKey));
  console.log(`written ${file}.sig`);
}
