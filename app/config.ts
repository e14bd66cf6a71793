import { homedir } from 'node:os';
import { join } from 'node:path';

export interface Config {
  /** Server base URL without a slash at its end. */
  base: string;
  /** The game page's `server` parameter. */
  wsUrl: string;
  /** PEM text; patches must be signed for it. */
  publicKey: string;
  /** The Discord application the presence belongs to; empty: no presence. */
  discordId: string;
  /** Per-user data folder. */
  dataFolder: string;
  /** The shell's own files: `game`, `launcher`, `icon.ico`. */
  shellFolder: string;
}

/**
 * `MURALYX_SERVER`, `MURALYX_PUBLIC_KEY` and `MURALYX_DISCORD_ID` are fixed when the application is built;
 * `MURALYX_DATA` names another data folder for trials.
 */
export function readConfig(shellFolder: string): Config {
  return {
    ...serverAddresses(process.env.MURALYX_SERVER || 'http://localhost:8080'),
    publicKey: process.env.MURALYX_PUBLIC_KEY || '',
    discordId: process.env.MURALYX_DISCORD_ID || '',
    dataFolder: process.env.MURALYX_DATA || join(applicationData(), 'MURALYX'),
    shellFolder,
  };
}

export function serverAddresses(setting: string): { base: string; wsUrl: string } {
  const base = setting.trim().replace(/\/+$/, '');
  return { base, wsUrl: base.replace(/^http/i, 'ws') };
}

function applicationData(): string {
  if (process.platform === 'win32') return process.env.APPDATA || join(homedir(), 'AppData', 'Roaming');
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support');
  return process.env.XDG_CONFIG_HOME || join(homedir(), '.config');
}
