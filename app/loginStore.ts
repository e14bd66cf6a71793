import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import { readFile, rm, writeFile } from 'node:fs/promises';
import type { CredStore, RememberedLogin } from './bridges';
import { parseJson } from './json';

/** Keeps one secret for the user's account. Both reject when the system offers no vault. */
export interface Vault {
  read(): Promise<Uint8Array | null>;
  write(secret: Uint8Array): Promise<void>;
}

interface Stored {
  name?: unknown;
  pass?: unknown;
}

const IV_BYTES = 12;
const TAG_BYTES = 16;

/**
 * The remembered login. The file holds it encrypted (AES-256-GCM) with a random key that lives in the system's
 * vault; without a vault the file holds the name alone.
 */
export function createLoginStore(file: string, vault: Vault = systemVault()): CredStore {
  return {
    async load() {
      try {
        const stored = parseJson(await readFile(file));
        if (stored.enc === undefined) return toLogin({ name: stored.name });
        return toLogin(decrypt(await vault.read(), stored.enc));
      } catch {
        return null;
      }
    },

    async save(name, pass) {
      const login = toLogin({ name, pass });
      const key = await usableKey(vault);
      const stored = key ? { enc: encrypt(key, JSON.stringify(login)) } : { name: login.name };
      return writeFile(file, JSON.stringify(stored), { mode: 0o600 }).then(
        () => true,
        () => false,
      );
    },

    async clear() {
      await rm(file, { force: true }).catch(() => {});
    },
  };
}

function toLogin({ name, pass }: Stored): RememberedLogin {
  return { name: String(name ?? ''), pass: String(pass ?? '') };
}

async function usableKey(vault: Vault): Promise<Uint8Array | null> {
  try {
    const kept = await vault.read();
    if (kept?.length === 32) return kept;
    const key = randomBytes(32);
    await vault.write(key);
    return key;
  } catch {
    return null;
  }
}

/** Base64 text of the initialisation vector, the tag and the encrypted text. */
function encrypt(key: Uint8Array, text: string): string {
  const iv = randomBytes(IV_BYTES);
  const cipher = createCipheriv('aes-256-gcm', key, iv);
  const bytes = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
  return Buffer.concat([iv, cipher.getAuthTag(), bytes]).toString('base64');
}

function decrypt(key: Uint8Array | null, enc: string): Stored {
  if (!key) throw new Error('The key is gone');
  const bytes = Buffer.from(enc, 'base64');
  const start = IV_BYTES + TAG_BYTES;
  const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, IV_BYTES), {
    authTagLength: TAG_BYTES,
  });
  decipher.setAuthTag(bytes.subarray(IV_BYTES, start));
  return JSON.parse(
    Buffer.concat([decipher.update(bytes.subarray(start)), decipher.final()]).toString('utf8'),
  );
}

function systemVault(): Vault {
  const entry = async () => {
    // Loaded when it is needed: where that fails, the game starts all the same.
    const { AsyncEntry } = await import('@napi-rs/keyring');
    // Linux would fall back to a keyring in memory that is empty after a restart.
    return new AsyncEntry('MURALYX', 'login-key', { linux: { store: 'secret-service' } });
  };
  return {
    read: async () => {
      const secret = await (await entry()).getSecret();
      return secret && Uint8Array.from(secret);
    },
    write: async (secret) => (await entry()).setSecret(secret),
  };
}
