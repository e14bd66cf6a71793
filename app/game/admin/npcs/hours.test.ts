/*
 * Pins how opening hours travel between typed text and decimal hours, and how a number field
 * settles on the value it sends.
 */
import { expect, test } from 'vitest';
import { fmtHour } from '../../ui/format';
import { hourOf } from '../timeField';
import { intOf, whole } from './fields';
import { hoursFrom, hoursText } from './hours';

// Minutes are rounded and the day wraps: 23.995 is 23:59.7, which rounds to midnight and reads
// 00:00, not 24:00.
test.each([
  [6.5, '06:30'],
  [0, '00:00'],
  [23.995, '00:00'],
])('hour %d reads %s', (hour, text) => expect(fmtHour(hour)).toBe(text));

test.each([
  ['22:00', 22],
  ['7:30', 7.5],
  ['2215', 22.25],
  ['24:00', undefined],
  ['07:5', undefined],
  ['7 pm', undefined],
])('"%s" typed is hour %s', (text, hour) => expect(hourOf(text)).toBe(hour));

test('opening hours need both times or none', () => {
  expect(hoursFrom({ from: '22:00', to: '04:15' })).toEqual({ from: 22, to: 4.25 });
  expect(hoursFrom({ from: '', to: '' })).toEqual({ from: null, to: null });
  expect(hoursFrom({ from: '08:00', to: '' })).toBeUndefined();
  expect([{ from: 22, to: 4 }, { from: 8, to: 8 }, {}].map(hoursText)).toEqual([
    '22:00 - 04:00',
    'all day',
    'all day',
  ]);
});

// 10.5 rounds up, 25 is held at the maximum, an empty field gives the minimum, and a lone minus
// sign falls back to 3.
test.each([
  ['10.5', 11],
  ['25', 20],
  ['', 1],
  ['-', 3],
])('a field from 1 to 20 that holds "%s" sends %d', (text, value) => {
  expect(intOf({ ...whole(3, 1, 20), text })).toBe(value);
});
