import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { Message } from '../wire';
import { createLootLists, expectedItems, type LootList, simulationText, summaryOf } from './lootLists';

const list = (id: number, name: string): LootList => ({
  ...{ id, name, respawn: 600, respawnMax: 0, max: 0 },
  entries: [30, 50, 150].map((chance) => ({ code: 'snack', chance, min: 1, max: 1 })),
});

describe('a saved list gets its number', () => {
  let sent: Message[];
  let numbers: string[];
  let lists: ReturnType<typeof createLootLists>;
  let say: ReturnType<typeof vi.fn<(text: string, ok: boolean) => void>>;

  beforeEach(() => {
    vi.useFakeTimers();
    say = vi.fn();
    sent = [];
    numbers = [];
    lists = createLootLists({
      send: (message) => sent.push(message) > 0,
      ...{ changed: vi.fn(), say, simulated: vi.fn() },
    });
  });
  afterEach(() => vi.useRealTimers());

  const save = (given: LootList) => {
    const { name } = given;
    lists.save(given, (id) => {
      given.id = id;
      numbers.push(`${name} ${id}`);
    });
  };
  const told = (saved: unknown, ...stored: LootList[]) =>
    lists.onLb({ t: 'lb', a: 'lists', lists: stored, saved });

  test('whoever else saves meanwhile', () => {
    save(list(0, 'Kiste'));
    save(list(0, 'Truhe'));
    save(list(4, 'Schrank'));
    told(7, list(7, 'Fremd'), list(4, 'Schrank'));
    told(4, list(7, 'Fremd'), list(4, 'Schrank'));
    told(8, list(7, 'Fremd'), list(8, 'Kiste'));
    told(8, list(8, 'Kiste'));
    expect(numbers).toEqual(['Schrank 4', 'Kiste 8']);
    expect([lists.lbListName(8), lists.lbListName(7)]).toEqual(['Kiste', '(keine Liste)']);
    // Some servers give the number of a deleted list again.
    told(null);
    save(list(0, 'Fass'));
    told(8, list(8, 'Fass'));
    expect(numbers.at(-1)).toBe('Fass 8');
  });

  test('also under a tidied name, and what was changed meanwhile is saved after it', () => {
    told(undefined, list(3, 'Alt'));
    const fresh = list(0, 'Neue  Liste');
    save(fresh);
    save(fresh);
    fresh.max = 5;
    save(fresh);
    expect(sent).toHaveLength(1);
    // Everybody hears of it first, and of another one.
    told(null, list(3, 'Alt'), list(4, 'Neue Liste'));
    told(3, list(3, 'Alt'), list(4, 'Neue Liste'));
    expect(numbers).toEqual([]);
    told(4, list(3, 'Alt'), list(4, 'Neue Liste'));
    expect(numbers).toEqual(['Neue  Liste 4']);
    expect(sent.slice(1)).toMatchObject([{ a: 'save', list: { id: 4, max: 5 } }]);
  });

  test('whatever else is refused meanwhile', () => {
    told(undefined, list(3, 'Alt'), list(5, 'Weg'));
    lists.remove(5);
    lists.simulate(3);
    save(list(0, 'Kiste'));
    // Somebody else was first with the deletion.
    lists.onLb({ t: 'lb', a: 'err', msg: 'Diese Liste gibt es nicht mehr' });
    lists.onLb({ t: 'lb', a: 'sim', id: 3 });
    told(6, list(3, 'Alt'), list(6, 'Kiste'));
    expect(numbers).toEqual(['Kiste 6']);
  });

  test('also when it is refused and saved once more while a test is due', () => {
    told(undefined, list(3, 'Alt'));
    lists.simulate(3);
    const fresh = list(0, '');
    save(fresh);
    lists.onLb({ t: 'lb', a: 'err', msg: 'Bitte einen Namen eingeben' });
    fresh.name = 'Kiste';
    save(fresh);
    expect(sent.slice(1)).toMatchObject([{ list: { name: '' } }, { list: { name: 'Kiste' } }]);
    told(4, list(3, 'Alt'), list(4, 'Kiste'));
    lists.onLb({ t: 'lb', a: 'sim', id: 3 });
    vi.advanceTimersByTime(20_000);
    expect(numbers).toEqual(['Kiste 4']);
    expect(say).toHaveBeenCalledTimes(1);
  });

  test('also when it was mended before the refusal came', () => {
    const fresh = list(0, '');
    save(fresh);
    fresh.name = 'Kiste';
    save(fresh);
    lists.onLb({ t: 'lb', a: 'err', msg: 'Bitte einen Namen eingeben' });
    expect(sent).toMatchObject([{ list: { name: '' } }, { list: { name: 'Kiste' } }]);
  });

  test('without an answer that is told, and it can be saved again', () => {
    const fresh = list(0, 'Kiste');
    save(fresh);
    vi.advanceTimersByTime(20_000);
    expect(say).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('Keine Antwort'), false);
    save(fresh);
    expect(sent).toHaveLength(2);
  });
});

test('what a container is likely to hold, and what was found in many', () => {
  expect(expectedItems(list(1, ''))).toBeCloseTo(1.8);
  expect(summaryOf({ ...list(1, ''), max: 1 })).toBe(
    'Erwartet: im Schnitt ca. 1,00 verschiedene Items pro Behälter (höchstens 1)',
  );
  const result = { id: 1, n: 2000, avg: 1.234, empty: 0.125, items: [{ code: 'cap', pct: 30, avgQty: 1.5 }] };
  const { head, rows } = simulationText(result, () => 'Skinny Cap');
  expect(head).toBe('2000 Behälter gewürfelt: im Schnitt 1,23 Items, leer: 12,5 %');
  expect(rows).toEqual([{ code: 'cap', name: 'Skinny Cap', text: '30,0 % · Ø 1,5 Stück' }]);
});
