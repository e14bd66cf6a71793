/*
 * Guards the link between the names in use, the shipped files and the recipes. Recipes are only
 * looked up, not run.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { CATALOG, soundFiles } from '../../app/game/audio/catalog';
import { SOUNDS } from '.';

/** Sounds that administrators have stored may name these, too. */
const STORED = ['m16', 'm4', 'p226', 'scar'].flatMap((weapon) =>
  ['single_shot', 'reload'].map((what) => `sounds/${weapon}_${what}.ogg`),
);

test('every sound that the game or a stored entry names is shipped, and can be made anew', () => {
  // Filtering for what is missing makes a failure list the names themselves.
  const named = [...[...CATALOG.values()].flatMap(soundFiles), ...STORED];
  const isShipped = (file: string) => existsSync(join(import.meta.dirname, '../../app/game/public', file));
  expect(named.filter((file) => !isShipped(file))).toEqual([]);
  // Strips folder and extension to get the key: sounds/m16_reload.ogg becomes m16_reload.
  expect(named.filter((file) => !SOUNDS[file.replace(/^sounds\/|\.ogg$/g, '')])).toEqual([]);
});
