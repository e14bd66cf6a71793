import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { parseJson } from '../json';
import { createBrowserHost } from './browserHost';
import type { WindowOptions } from './host';

/** With anything but an object there, a browser opens with a complaint. */
test.each([
  ['', false],
  ['{"zoom":', false],
  ['[]', false],
  ['null', false],
  ['{"zoom":1}', true],
  ['\uFEFF{"zoom":1}', true],
])('settings in a browser’s profile that read "%s" stay: %s', async (settings, stay) => {
  const profileFolder = mkdtempSync(join(tmpdir(), 'muralyx-profile-'));
  const file = join(profileFolder, 'game/Default/Preferences');
  mkdirSync(join(file, '..'), { recursive: true });
  writeFileSync(file, settings);
  const launch = () => Promise.reject(new Error('none here'));
  const host = createBrowserHost({ program: process.execPath, profileFolder, launch });
  await expect(host.openWindow({ name: 'game' } as WindowOptions)).rejects.toThrow('gives no answer');
  const now = readFileSync(file, 'utf8');
  expect(now === settings).toBe(stay);
  expect(parseJson(readFileSync(file))).toBeInstanceOf(Object);
  rmSync(profileFolder, { recursive: true });
});
