import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

const derive = promisify(scrypt) as (password: string, salt: Buffer, length: number) => Promise<Buffer>;
const KEY_LENGTH = 32;

export interface Account {
  /** Counts from 1 and stays. */
  id: number;
  name: string;
  /** The first account there is. */
  first: boolean;
  /** True until it has been logged in once. */
  isNew: boolean;
}

/** Accounts live as long as the server; one is made by its first login. */
export function createAccounts() {
  const accounts = new Map<string, { account: Account; salt: Buffer; key: Promise<Buffer> }>();

  return {
    /** The account, or undefined for a wrong password. Upper and lower case in names do not differ. */
    async login(name: string, password: string): Promise<Account | undefined> {
      const id = name.toLowerCase();
      const known = accounts.get(id);
      if (!known) {
        const salt = randomBytes(16);
        const account = { id: accounts.size + 1, name, first: accounts.size === 0, isNew: true };
        const key = derive(password, salt, KEY_LENGTH);
        accounts.set(id, { account, salt, key });
        await key;
        return account;
      }
      const given = await derive(password, known.salt, KEY_LENGTH);
      return timingSafeEqual(given, await known.key) ? known.account : undefined;
    },
  };
}
