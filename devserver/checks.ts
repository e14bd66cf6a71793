import type { Message } from '../app/game/wire';

/** Thrown for what no client of ours sends; the sender is dropped. */
export class Nonsense extends Error {}

/** A number field inside its limits. */
export function numberIn(message: Message, field: string, min: number, max: number): number {
  const value = message[field];
  if (typeof value !== 'number' || !(value >= min && value <= max))
    throw new Nonsense(`${message.t}.${field}`);
  return value;
}

/** A whole number field inside its limits. */
export function wholeIn(message: Message, field: string, min: number, max: number): number {
  const value = numberIn(message, field, min, max);
  if (!Number.isInteger(value)) throw new Nonsense(`${message.t}.${field}`);
  return value;
}

export function textOf(message: Message, field: string, maxLength: number): string {
  const value = message[field];
  if (typeof value !== 'string' || value.length > maxLength) throw new Nonsense(`${message.t}.${field}`);
  return value;
}

export function listOf(message: Message, field: string, maxLength: number): unknown[] {
  const value = message[field];
  if (!Array.isArray(value) || value.length > maxLength) throw new Nonsense(`${message.t}.${field}`);
  return value;
}
