import { Select } from '../../ui/controls';
import type { LootListSummary, LootValue } from './records';

interface LootSelectProps {
  label: string;
  value: LootValue;
  /** What stands for 0. */
  usual: string;
  lists: readonly LootListSummary[];
  onChange(value: LootValue): void;
}

/** Which loot list somebody drops. A list that is gone shows as the default. */
export function LootSelect({ label, value, usual, lists, onChange }: LootSelectProps) {
  const options: [string, string][] = [
    ['0', usual],
    ['-1', 'keine Beute'],
    ...lists.map(({ id, name, n }): [string, string] => [String(id), `${name} (${n} Items)`]),
  ];
  const known = options.some(([option]) => option === String(value));
  return (
    <Select
      label={label}
      options={options}
      value={known ? String(value) : '0'}
      onChange={(chosen) => onChange(Number(chosen))}
    />
  );
}
