/*
 * Pins down the texts for durations and time stamps, and which evidence becomes a picture address.
 */
import { expect, test } from 'vitest';
import { pictureOf } from './reading';
import { fmtTime, mtDur } from './times';

test.each([
  [4999, 'a few seconds'],
  [5000, '5 s'],
  [60_000, '1 min'],
  [3_600_000, '1 h 0 min'],
  [86_400_000, '1 d 0 h'],
  [-1, 'a few seconds'],
])('%d ms are "%s"', (ms, text) => expect(mtDur(ms)).toBe(text));

// Built from local parts, so it holds in any time zone; month 11 is December.
test('a time stamp is local and British; none is a dash', () => {
  expect(fmtTime(new Date(2026, 11, 21, 17, 42).getTime())).toBe('21/12/26, 17:42');
  expect([fmtTime(0), fmtTime(undefined)]).toEqual(['–', '–']);
});

// Only a listed type with plain Base64 gives an address; a quotation mark in the data already
// rules it out.
test.each([
  ['image/webp', 'UklGRg==', 'data:image/webp;base64,UklGRg=='],
  ['image/svg+xml', 'PHN2Zz4=', undefined],
  ['image/png', 'x" onerror="alert(1)', undefined],
  ['image/png', undefined, undefined],
])('evidence of type %s is a picture or nothing', (mime, image, address) => {
  expect(pictureOf({ mime, image })).toBe(address);
});
