import { expect, test } from 'vitest';
import { overloadOf, overloadTexts } from './overload';

test.each<[object, readonly string[] | undefined]>([
  [{ cur: 100, max: 100 }, undefined],
  [{ cur: 101, max: 100 }, ['⚖ Overloaded +1 %', '−2 % speed · +5 % stamina drain']],
  [{ cur: 105, max: 100, over: 10 }, ['⚖ Overloaded +5 %', '−8 % speed · +25 % stamina drain']],
  [{ cur: 130, max: 100, over: 0 }, ['⚖ Overloaded +30 %', '−15 % speed · +50 % stamina drain']],
  [{ cur: 130, max: 100, slow: 0 }, ['⚖ Overloaded +30 %', '−0 % speed · +50 % stamina drain']],
])('the load %j', (weight, texts) => {
  const overload = overloadOf(weight);
  expect(overload && overloadTexts(overload)).toEqual(texts);
});
