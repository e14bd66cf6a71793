/**
 * Signs patch archives with this copy's key, which is made on first use:
 *   npx tsx tools/sign.ts 0.1.268 0.1.268.zip      writes 0.1.268.zip.sig, to be published beside the archive
 *   npx tsx tools/sign.ts                          shows the public key, for builds that are made elsewhere
 * Who has the key can put files on every player's computer: keep it off the update server.
 */
import { createPublicKey, generateKeyPairSync, sign } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { signedBytes } from '../app/archive';
import { isVersion } from '../app/patcher';
import { isCommand } from './steps';

const KEY_FILE = resolve(import.meta.dirname, '../.keys/update.pem');

/** PEM texts. */
export function keyPair(file = KEY_FILE): { privateKey: string; publicKey: string } {
  if (!existsSync(file)) {
    const { privateKey } = generateKeyPairSync('ed25519');
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, privateKey.export({ type: 'pkcs8', format: 'pem' }), { mode: 0o600 });
  }
  const privateKey = readFileSync(file, 'utf8');
  return { privateKey, publicKey: publicHalf(privateKey) };
}

/** The key that becomes part of the build: of whatever key is set, the public half. */
export function patchKey(setting = process.env.MURALYX_PUBLIC_KEY): string {
  if (setting === undefined) return keyPair().publicKey;
  try {
    return publicHalf(setting);
  } catch {
    throw new Error(
      'MURALYX_PUBLIC_KEY holds no Ed25519 key: set it to the text that "npx tsx tools/sign.ts" shows, or not at all.',
    );
  }
}

function publicHalf(pem: string): string {
  const key = createPublicKey(pem);
  if (key.asymmetricKeyType !== 'ed25519') throw new Error('Another kind of key');
  return key.export({ type: 'spki', format: 'pem' }).toString();
}

/** Base64 text. */
export function signArchive(version: string, archive: Uint8Array, privateKey: string): string {
  return sign(null, signedBytes(version, archive), privateKey).toString('base64');
}

if (isCommand(import.meta.filename)) {
  const [version, file] = process.argv.slice(2);
  if (version === undefined) {
    process.stdout.write(keyPair().publicKey);
  } else if (!isVersion(version) || !file) {
    console.error('Usage: npx tsx tools/sign.ts [<version, such as 0.1.268> <archive.zip>]');
    process.exitCode = 1;
  } else {
    writeFileSync(`${file}.sig`, signArchive(version, readFileSync(file), keyPair().privateKey));
    console.log(`written ${file}.sig`);
  }
}
