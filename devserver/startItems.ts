/** What an account owns at its first login; a slot means worn, none means in the backpack. */
export const START_ITEMS: readonly { code: string; qty: number; slot?: string }[] = [
  { code: 'harness', qty: 1, slot: 'harness' },
  { code: 'climb_rope', qty: 5 },
];
