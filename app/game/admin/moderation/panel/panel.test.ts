import { expect, test } from 'vitest';
import { fmtPhase } from '../../../ui/format';
import { fmtEv, fromLocalInput, localInput, pastedInput, ppKg } from './texts';
import { countdown, faultOf, sharesOf } from './weatherDraft';

test.each([
  [0, '0 g'],
  [0.25, '250 g'],
  [0.9996, '1000 g'],
  [1, '1 kg'],
  [10.5, '10,5 kg'],
  [12.254, '12,25 kg'],
])('%d kg are "%s"', (kg, text) => expect(ppKg(kg)).toBe(text));

test('clocks never run ahead of what is left', () => {
  expect([0.999, 0.5, 1].map(fmtPhase)).toEqual(['23:58', '12:00', '00:00']);
  expect([65, 60, 245.9, -3].map(countdown)).toEqual(['1:05', '1:00', '4:05', '0:00']);
});

test('the time of an event comes back from its field as it was', () => {
  const time = new Date(2026, 11, 24, 18, 0).getTime();
  expect(fmtEv(time)).toBe('24.12.26, 18:00');
  expect([fromLocalInput(localInput(time)), fromLocalInput(localInput(0))]).toEqual([time, 0]);
  const copied = [fmtEv(time), '24.12.2026 18:00', localInput(time), '2026-12-24 18:00'];
  expect(copied.map(pastedInput)).toEqual(copied.map(() => localInput(time)));
  expect(
    ['31.02.2027 10:00', '2026-12-24', 'soon', ''].filter((text) => pastedInput(text) !== undefined),
  ).toEqual([]);
});

const entry = (weight: number, min = 5) => ({ w: 'clear', min, max: 10, weight });

test('shares of a weather list', () => {
  expect(sharesOf([entry(1), entry(3), entry(0)])).toEqual([25, 75, 0]);
  expect(sharesOf([entry(0), entry(0)])).toEqual([0, 0]);
});

test.each([
  [{ id: 0, name: 'Winter', entries: [entry(1)] }, undefined],
  [{ id: 0, name: '  ', entries: [entry(1)] }, 'Bitte einen Namen für die Liste angeben'],
  [{ id: 0, name: 'Winter', entries: [] }, 'Eine Liste braucht mindestens einen Eintrag'],
  [
    { id: 0, name: 'Winter', entries: [entry(1, 0.4)] },
    'Dauer: mindestens 0,5 Minuten · Gewicht: mindestens 1',
  ],
])('a list is saved only when it can be run: %j', (list, fault) => expect(faultOf(list)).toBe(fault));
