/*
 * Checks which tools each list of granted tabs gives, asked through the two questions that the
 * rights answer from their latest list.
 */
import { expect, test } from 'vitest';
import { createRights } from './rights';

test.each<[string, unknown, { admin: boolean; wall: boolean }]>([
  ['a player', [], { admin: false, wall: false }],
  ['a reader of reports', ['reports'], { admin: false, wall: false }],
  ['a supporter', ['graffiti', 'reports'], { admin: false, wall: true }],
  ['a moderator', ['reports', 'graffiti', 'players', 'bans'], { admin: false, wall: true }],
  ['an administrator', ['reports', 'graffiti', 'players', 'bans', 'perms'], { admin: true, wall: true }],
  ['somebody of whom the server says nothing', undefined, { admin: false, wall: false }],
])('%s has his own tools and no others', (_, tabs, { admin, wall }) => {
  const rights = createRights();
  // Both tools are granted first, so each row also proves that a new list replaces the old one and
  // that undefined clears it.
  rights.setModInfo(['perms', 'graffiti']);
  rights.setModInfo(tabs);
  expect([rights.isAdmin(), rights.canMt()]).toEqual([admin, wall]);
});
