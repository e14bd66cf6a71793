/*
 * Tests the registry of saved models: what a set read from untrusted data yields, and how
 * listeners hear of it.
 */
import { expect, test, vi } from 'vitest';
import { createModelRegistry } from './modelRegistry';

test('a new set replaces the old one, and whatever is missing is empty', () => {
  const { modelOf, applyModels } = createModelRegistry();
  const hat = { parts: [] };
  // JSON.parse makes `__proto__` an ordinary key of its own; in an object literal it would set the
  // prototype and the entry would be lost.
  applyModels({ helmet: JSON.parse('{"__proto__": {"parts": []}, "hat": {"parts": []}, "broken": null}') });
  expect(modelOf('helmet', 'hat')).toEqual(hat);
  expect(modelOf('helmet', '__proto__')).toEqual(hat);
  expect(modelOf('helmet', 'constructor')).toBeUndefined();
  expect(modelOf('helmet', 'broken')).toBeUndefined();
  for (const nothing of [undefined, null, 'text', { helmet: null }]) {
    applyModels(nothing);
    expect(modelOf('helmet', 'hat')).toBeUndefined();
    expect(modelOf('vehicle', 'bike')).toBeUndefined();
  }
});

test('one feature in trouble does not keep the next from hearing of new models', () => {
  const { applyModels, onModels } = createModelRegistry();
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {});
  const heard = vi.fn();
  onModels(() => {
    throw new Error('no wheels');
  });
  // Added after the failing listener, because listeners run in the order they were added.
  onModels(heard);
  applyModels({});
  expect(heard).toHaveBeenCalledOnce();
  expect(complaint).toHaveBeenCalledOnce();
  complaint.mockRestore();
});
