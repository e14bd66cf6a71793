import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const source = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.tsx?$/.test(file) && !/\.test\./.test(file))
  .map((file) => readFileSync(join(import.meta.dirname, file), 'utf8'))
  .join('\n');

/*
 * Whatever is looked for under another name is lost to every player: his settings, his photos, his login. Red after a
 * renaming: take the old name back. Red after a new name: add it, and never change it again.
 */
test('the page finds stored things under the names they always had', () => {
  const names = new Set(source.match(/(?<=')(muralyx[._]|zq\.|zqMd)[\w.]+(?=')/g));
  expect([...names].sort()).toEqual([
    'muralyx.builderPresets',
    'muralyx.draft.loot',
    'muralyx.draft.lootBuilder',
    'muralyx.draft.model',
    'muralyx.draft.sound',
    'muralyx.miniZoom',
    'muralyx.name',
    'muralyx.notice',
    'muralyx.photos',
    'muralyx.settings',
    'muralyx_arm',
    'muralyx_rack',
    'muralyx_tooltip',
    'zq.stk.finger',
    'zq.stk.pen',
    'zqMdBright',
    'zqMdGameLight',
    'zqMdMarks',
    'zqMdPanels',
  ]);
});

test('neither does a database, folder, file or address change its name', () => {
  const names = [
    ...["indexedDB.open('muralyx'", "TABLE = 'photos'"],
    // What a page stores belongs to its address, and lies in the folder of its window.
    ...["'http://muralyx.localhost'", "name: 'game'", "dataFolder, 'windows')", "'MURALYX')"],
    ...["'login.dat'", "'MURALYX', 'login-key'", "'window.json'"],
  ];
  expect(names.filter((name) => !source.includes(name))).toEqual([]);
});
