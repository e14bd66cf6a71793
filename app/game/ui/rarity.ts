export type Rarity = 'common' | 'uncommon' | 'rare' | 'epic' | 'legendary';

export const RARITY_LABELS: Readonly<Record<Rarity, string>> = {
  common: 'Common',
  uncommon: 'Uncommon',
  rare: 'Rare',
  epic: 'Epic',
  legendary: 'Legendary',
};

/** From the most ordinary to the rarest. */
export const RARITIES = Object.keys(RARITY_LABELS) as readonly Rarity[];

export function isRarity(value: unknown): value is Rarity {
  return typeof value === 'string' && Object.hasOwn(RARITY_LABELS, value);
}
