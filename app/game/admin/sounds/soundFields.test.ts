/*
 * Checks how typed names become ids and how typed paths become the file entry of a sound.
 */
import { expect, test } from 'vitest';
import { fileField, normFile, slug } from './soundFields';

// The row of 31 letters ends in an underscore because the cut to 32 characters comes after the
// trimming.
test.each([
  ['Tür Öffnen!', 'tuer_oeffnen'],
  [' __Boom__ ', 'boom'],
  ['café', 'caf'],
  [`${'a'.repeat(31)} b`, `${'a'.repeat(31)}_`],
  ['!?', ''],
])('the sound "%s" gets the id "%s"', (name, id) => {
  expect(slug(name)).toBe(id);
});

test('typed paths lie in the folder of the sounds', () => {
  expect(['.\\boom.ogg', '/sounds/boom.ogg', ' '].map(normFile)).toEqual([
    'sounds/boom.ogg',
    'sounds/boom.ogg',
    '',
  ]);
  // Several paths give an array, one a plain string, none an empty string.
  expect([' a.ogg \n\nb.ogg', 'a.ogg\n', '\n'].map(fileField)).toEqual([['a.ogg', 'b.ogg'], 'a.ogg', '']);
});
