import { readConfig } from '../app/config';
import { isVersion } from '../app/patcher';
import project from '../package.json';
import { patchKey } from './sign';
import { ROOT } from './steps';

/** What becomes part of a build. */
export interface BuildSettings {
  /** Base URL of the game server. */
  server: string;
  /** PEM text of the key that patches are signed for. */
  publicKey: string;
  /** Empty: no presence. */
  discordId: string;
  /** Of the shipped game folder; patches count on from it. */
  version: string;
}

/** Asked for before anything is built: with a mistake in them a build looks well and serves nobody. */
export async function buildSettings(version = project.version): Promise<BuildSettings> {
  if (!isVersion(version))
    throw new Error(
      `The version ${version} in package.json would reach no player: it needs three numbers, such as 0.1.268.`,
    );
  const discordId = readConfig(ROOT).discordId.trim();
  if (!/^\d*$/.test(discordId))
    throw new Error('MURALYX_DISCORD_ID holds no application: set it to the number that Discord gave it.');
  return { server: serverSetting(), publicKey: patchKey(), discordId, version };
}

/** Base URL of the game server. */
export function serverSetting(): string {
  const { base } = readConfig(ROOT);
  // The server's own paths and parameters are put behind it.
  if (URL.canParse(base) && /^https?:\/\/[^/@?#]*[^/@?#:](\/[^?#]*)?$/i.test(base)) return base;
  throw new Error(
    `MURALYX_SERVER holds no server address: "${base}" should look like https://play.example.org:8443.`,
  );
}
