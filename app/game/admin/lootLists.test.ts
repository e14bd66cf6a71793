import { expect, test, vi } from 'vitest';
import type { Message } from '../wire';
import { createLootLists, expectedItems, type LootList, simulationText, summaryOf } from './lootLists';

const list = (id: number, name: string): LootList => ({
  ...{ id, name, respawn: 600, respawnMax: 0, max: 0 },
  entries: [30, 50, 150].map((chance) => ({ code: 'snack', chance, min: 1, max: 1 })),
});

test('the number of a saved list goes to the list that was saved, whoever else saves meanwhile', () => {
  const sent: Message[] = [];
  const lists = createLootLists({
    send: (message) => sent.push(message) > 0,
    ...{ changed: vi.fn(), say: vi.fn(), simulated: vi.fn() },
  });
  const told = (saved: number, ...stored: LootList[]) =>
    lists.onLb({ t: 'lb', a: 'lists', lists: stored, saved });
  const numbers: string[] = [];
  lists.save(list(0, 'Kiste'), (id) => numbers.push(`Kiste ${id}`));
  lists.save(list(4, 'Schrank'), (id) => numbers.push(`Schrank ${id}`));
  told(7, list(7, 'Fremd'), list(4, 'Schrank'));
  told(4, list(7, 'Fremd'), list(4, 'Schrank'));
  told(8, list(7, 'Fremd'), list(8, 'Kiste'));
  told(8, list(8, 'Kiste'));
  expect(numbers).toEqual(['Schrank 4', 'Kiste 8']);
  expect([lists.lbListName(8), lists.lbListName(7)]).toEqual(['Kiste', '(keine Liste)']);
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
