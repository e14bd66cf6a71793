import { expect, test } from 'vitest';
import { regroup } from './digitField';

/** What an edit makes of a text; | is the caret. */
function after(edited: string, change?: string): string {
  const at = edited.indexOf('|');
  const { text, caret } = regroup(edited.replace('|', ''), at, change);
  return `${text.slice(0, caret)}|${text.slice(caret)}`;
}

test.each([
  ['letters are left out', '12a34|', undefined, '1,234|'],
  ['a digit in the middle', '1,29|34', undefined, '12,9|34'],
  ['eleven digits pasted', '12345678901|', undefined, '1,234,567,890|'],
  ['a digit deleted', '1|34,567', 'deleteContentBackward', '1|34,567'],
  ['a separator deleted backwards', '1|234', 'deleteContentBackward', '1|,234'],
  ['a separator deleted forwards', '1|234', 'deleteContentForward', '1,|234'],
  ['zeros in front', '00|7', undefined, '|7'],
  ['the last digit deleted', '|', 'deleteContentBackward', '|'],
])('%s', (_, edited, change, expected) => {
  expect(after(edited, change)).toBe(expected);
});
