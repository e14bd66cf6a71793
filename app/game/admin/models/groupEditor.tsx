import { useRef } from 'preact/hooks';
import { r4 } from '../../models/partMath';
import type { Part } from '../../models/types';
import { clamp } from '../../sim/math';
import { ColorChips, Swatches } from './colors';
import { type Desk, rememberColor } from './desk';
import type { Entry } from './entries';
import { Axis, CM, ColorField, Hint, Label, Percent } from './fields';
import { type GroupMove, movedGroup, NO_MOVE } from './groupOps';
import styles from './modelEditor.module.css';
import { rangeFor } from './partEditor';
import { changedParts, isSmall, partName, withField } from './partOps';

const XYZ = ['x', 'y', 'z'] as const;

/** Several parts at once: colours for all, and one body to move, resize and turn. */
export function GroupEditor({ desk, entry }: { desk: Desk; entry: Entry }) {
  const { work, memory } = desk;
  const indices = work.selection.parts;
  const chosen = work.chosen;
  const now = () => work.entry?.model.parts ?? [];
  const main = entry.model.parts[work.selection.active];
  const box = chosen.find((part) => (part.s ?? 'box') === 'box');
  const { pos } = rangeFor(entry);
  const reach = isSmall(entry.kind) ? 0.25 : 0.5;
  // While a slider is held, every step starts from the parts as they were.
  const last = useRef<{ from: readonly Part[]; move: GroupMove; made: readonly Part[] }>(undefined);
  const held = () => (last.current?.made === now() ? last.current : undefined);
  const move = held()?.move ?? NO_MOVE;

  const each = (change: (part: Part) => Part, gesture?: string) =>
    work.setParts(changedParts(now(), indices, change), gesture);

  function transform(fields: Partial<GroupMove>) {
    const { from, move: before } = held() ?? { from: work.chosen, move: NO_MOVE };
    const next = { ...before, ...fields };
    const made = [...now()];
    for (const [at, part] of movedGroup(from, next).entries()) made[indices[at]] = part;
    last.current = { from, move: next, made };
    work.setParts(made, 'group');
  }

  function end() {
    last.current = undefined;
    work.endGesture();
    desk.redraw();
  }

  return (
    <>
      <h3 class={styles.group}>GRUPPE · {indices.length} Teile gemeinsam</h3>
      <Hint>
        Duplizieren, Spiegeln und Löschen (oben) wirken auf die ganze Gruppe. Einzelnes Teil: normal
        anklicken.
      </Hint>
      <div class={styles.line}>
        <span>Farbe für alle</span>
        <ColorField
          label="Farbe für alle"
          value={desk.swatch(chosen[0]?.c)}
          onInput={(color) => each((part) => ({ ...part, c: color }), 'c')}
          onEnd={(color) => {
            rememberColor(memory, color);
            end();
          }}
        />
      </div>
      <Swatches desk={desk} kind={entry.kind} onPick={(name) => each((part) => ({ ...part, c: name }))} />
      <ColorChips
        desk={desk}
        active={chosen.map(({ c }) => c)}
        onPick={(color) => each((part) => ({ ...part, c: color }))}
      />
      <Label>METALL für alle (0 = matt, 100 = Metall; wirkt nur bei festen Farben)</Label>
      <Percent
        value={chosen[0]?.mt ?? 0}
        onInput={(value) => each((part) => withField(part, 'mt', clamp(value, 0, 1) || undefined), 'mt')}
        onEnd={end}
      />
      {box && (
        <>
          <Label>ABRUNDUNG aller Boxen (0 = eckig)</Label>
          <Percent
            value={box.bv ?? 0}
            onInput={(value) =>
              each(
                (part) =>
                  (part.s ?? 'box') === 'box' ? withField(part, 'bv', clamp(value, 0, 1) || undefined) : part,
                'bv',
              )
            }
            onEnd={end}
          />
        </>
      )}
      <Label>POSITION (cm) – Hauptteil „{partName(main)}“, die Gruppe folgt</Label>
      <Hint>
        Hauptteil = das zuletzt angeklickte Teil der Auswahl. Zielwert eintippen (z. B. -10 → 0): alle anderen
        Teile behalten ihren Abstand dazu.
      </Hint>
      {XYZ.map((axis) => (
        <Axis
          key={axis}
          label={axis.toUpperCase()}
          value={main?.[axis] ?? 0}
          {...{ min: -pos, max: pos, ...CM }}
          onInput={(value) => {
            const by = value - (now()[work.selection.active]?.[axis] ?? 0);
            if (by !== 0) each((part) => ({ ...part, [axis]: r4((part[axis] ?? 0) + by) }), `place ${axis}`);
          }}
          onEnd={end}
        />
      ))}
      <Label>VERSCHIEBEN (cm)</Label>
      {XYZ.map((axis) => (
        <Axis
          key={axis}
          label={axis.toUpperCase()}
          value={move[`d${axis}`]}
          {...{ min: -reach, max: reach, ...CM, neutral: 0 }}
          onInput={(value) => transform({ [`d${axis}`]: value })}
          onEnd={end}
        />
      ))}
      <Label>SKALIEREN (%) – alle Maße und Abstände</Label>
      <Percent
        value={move.scale}
        {...{ min: 0.25, max: 2, neutral: 1 }}
        onInput={(scale) => transform({ scale })}
        onEnd={end}
      />
      <Label>DREHEN um die Gruppenmitte (Grad)</Label>
      {XYZ.map((axis) => (
        <Axis
          key={axis}
          label={axis.toUpperCase()}
          value={move[`r${axis}`]}
          {...{ min: -180, max: 180, step: 1, unit: '°', neutral: 0 }}
          onInput={(value) => transform({ [`r${axis}`]: value })}
          onEnd={end}
        />
      ))}
    </>
  );
}
