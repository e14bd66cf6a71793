import { Chip, Chips, Hint } from '../panelPieces';
import type { NpcSkin } from './records';

interface SkinPickerProps {
  skins: readonly NpcSkin[];
  /** The chosen codes, changed in place. */
  chosen: Set<string>;
  onChange(): void;
}

/** Skins to switch on and off; nothing is sent. */
export function SkinPicker({ skins, chosen, onChange }: SkinPickerProps) {
  if (skins.length === 0) {
    return (
      <Hint>No NPC skins yet. Create one in the model editor (F4): tab "Charakter / NPC", button New.</Hint>
    );
  }
  return (
    <Chips>
      {skins.map(({ code, name }) => (
        <Chip
          key={code}
          title={code}
          on={chosen.has(code)}
          onClick={() => {
            if (!chosen.delete(code)) chosen.add(code);
            onChange();
          }}
        >
          {name}
        </Chip>
      ))}
    </Chips>
  );
}

export const skinName = (skins: readonly NpcSkin[], code: string): string =>
  skins.find((skin) => skin.code === code)?.name ?? `${code} (missing)`;
