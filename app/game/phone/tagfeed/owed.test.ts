import { expect, test } from 'vitest';
import { createOwed } from './owed';

test('a refusal is ours while an answer is due, and settles the oldest wish', () => {
  let time = 0;
  const owed = createOwed(() => time);
  owed.asked('iconput');
  expect(owed.isDue()).toBe(false);
  owed.asked('view');
  owed.asked('like');
  expect(owed.heard('err')).toBe('view');
  expect(owed.heard('nbadge')).toBeUndefined();
  expect(owed.isDue()).toBe(true);
  owed.heard('liked');
  expect(owed.isDue()).toBe(false);
  owed.asked('view');
  time = 15_000;
  expect(owed.isDue()).toBe(false);
});
