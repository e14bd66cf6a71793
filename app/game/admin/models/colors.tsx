import { isHexColor } from '../../models/partMath';
import type { EditKind } from './data';
import { type Desk, rememberColor } from './desk';
import styles from './modelEditor.module.css';

const WEAR = ['acc', 'gear', 'uniform', 'boot', 'glove', 'visor'];
const BODY = ['team', 'uniform', 'pants', 'boot', 'skin', 'visor', 'glove', 'gear'];

/** Palette names that a part of a kind can follow. */
const PALETTES: Readonly<Record<EditKind, readonly string[]>> = {
  ...{ prop: [], item: ['acc'], tool: ['acc'], vehicle: ['acc'] },
  ...{ backpack: WEAR, helmet: WEAR, character: BODY, armor: BODY },
};

const ACCENTS: Partial<Record<EditKind, string>> = {
  vehicle: 'Fahrzeugfarbe',
  tool: 'Dosenfarbe (Item-Farbe)',
  item: 'Item-Farbe',
  backpack: 'Rucksackfarbe (Item-Farbe)',
  helmet: 'Helmfarbe (Item-Farbe)',
};

const NAMES: Readonly<Record<string, string>> = {
  ...{ team: 'Teamfarbe', uniform: 'Uniform', pants: 'Hose', boot: 'Stiefel', skin: 'Haut' },
  ...{ visor: 'Visier', glove: 'Handschuh', gear: 'Ausrüstung' },
};

interface SwatchesProps {
  desk: Desk;
  kind: EditKind;
  active?: string;
  onPick(name: string): void;
}

/** Colours that follow the item, the vehicle or the character. */
export function Swatches({ desk, kind, active, onPick }: SwatchesProps) {
  if (PALETTES[kind].length === 0) return null;
  return (
    <div class={styles.chips}>
      {PALETTES[kind].map((name) => (
        <button
          type="button"
          key={name}
          title={name === 'acc' ? ACCENTS[kind] : NAMES[name]}
          aria-pressed={name === active}
          data-palette
          style={{ background: desk.swatch(name) }}
          onClick={() => onPick(name)}
        />
      ))}
    </div>
  );
}

const MOST_CHIPS = 20;

interface ColorChipsProps {
  desk: Desk;
  active: readonly (string | undefined)[];
  onPick(color: string): void;
}

/** The colours of the open model, then those picked lately. */
export function ColorChips({ desk, active, onPick }: ColorChipsProps) {
  const used = (desk.work.entry?.model.parts ?? []).map(({ c = '' }) => c.toLowerCase()).filter(isHexColor);
  const colors = [...new Set([...used, ...desk.memory.recentColors])].slice(0, MOST_CHIPS);
  if (colors.length === 0) return null;
  const chosen = new Set(active.map((color) => color?.toLowerCase()));
  return (
    <>
      <small class={styles.caption}>EIGENE FARBEN (anklicken = übernehmen)</small>
      <div class={styles.chips}>
        {colors.map((color) => (
          <button
            type="button"
            key={color}
            title={color}
            aria-pressed={chosen.has(color)}
            style={{ background: color }}
            onClick={() => {
              rememberColor(desk.memory, color);
              onPick(color);
            }}
          />
        ))}
      </div>
    </>
  );
}
