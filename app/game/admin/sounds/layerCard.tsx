/*
 * Edits the selected clip by numbers instead of by dragging. The timeline holds only which index
 * is selected; the values are read from the layers of the open sound, and each edit hands a new
 * array with a changed copy of that layer to the sound's own change method. Path, copy and removal
 * sit above, one row for each number below.
 */
import type { SoundLayer } from '../../audio/catalog';
import { clamp } from '../../sim/math';
import { Button } from '../../ui/controls';
import { CommitField, ValueRow } from '../../ui/valueRow';
import { Buttons, Hint } from '../panelPieces';
import { clipLen, MAXL } from './clips';
import { type FieldRow, normFile } from './soundFields';
import type { SoundWork } from './soundPanel';
import styles from './soundPanel.module.css';
import type { Timeline } from './timeline';

type LayerField = 'offset' | 'start' | 'dur' | 'volume' | 'fadeIn' | 'fadeOut';

/**
 * Each key names the layer's field that its row both reads and writes. A factor applies to display
 * only: a stored volume of 0.55 shows as 55 %.
 */
const ROWS: readonly FieldRow<LayerField>[] = [
  {
    key: 'offset',
    label: 'Position auf der Zeitachse',
    min: 0,
    max: 10,
    step: 0.01,
    unit: 's',
    fieldMax: 120,
  },
  { key: 'start', label: 'Start in der Datei', min: 0, max: 10, step: 0.01, unit: 's', fieldMax: 600 },
  {
    key: 'dur',
    label: 'Länge (0 = bis zum Ende der Datei)',
    min: 0,
    max: 10,
    step: 0.01,
    unit: 's',
    fieldMax: 600,
  },
  { key: 'volume', label: 'Lautstärke dieser Ebene', min: 0, max: 100, step: 1, unit: '%', factor: 100 },
  { key: 'fadeIn', label: 'Einblenden', min: 0, max: 5, step: 0.01, unit: 's', fieldMax: 30 },
  { key: 'fadeOut', label: 'Ausblenden', min: 0, max: 5, step: 0.01, unit: 's', fieldMax: 30 },
];

/** Exact values of the clip that is marked on the timeline. */
export function LayerCard({ work, timeline }: { work: SoundWork; timeline: Timeline }) {
  const layers = work.def.layers ?? [];
  const at = timeline.selected;
  const layer = layers[at];
  // No clip is selected, or the index points past the layers. Everything below relies on a layer
  // being there.
  if (!layer) {
    return <Hint>Klicke in der Zeitachse auf einen Clip, um ihn hier genau einzustellen.</Hint>;
  }
  const change = (next: Partial<SoundLayer>) =>
    work.change({ layers: layers.with(at, { ...layer, ...next }) });

  function duplicate() {
    // Turns null into undefined, which clipLen takes as not decoded. With null it would calculate
    // with a duration of 0 and get 0.01 s. A clip at 1 s that lasts 1.8 s gets its copy at 2.8 s;
    // clips behind it don't move.
    const offset = layer.offset + clipLen(layer, (file) => work.durationOf(file) ?? undefined);
    timeline.select(at + 1);
    work.change({ layers: layers.toSpliced(at + 1, 0, { ...layer, offset }) });
  }

  // The key on the path field gives it a fresh state for another index, so text typed for one clip
  // doesn't stay when the next is selected.
  return (
    <>
      <Buttons>
        <CommitField
          key={at}
          class={styles.path}
          placeholder="sounds/name.ogg"
          value={layer.file}
          onCommit={(text) => {
            const file = normFile(text);
            // An empty path is not stored; the layer keeps its file.
            if (!file) return work.redraw();
            change({ file });
            // Gets only the id, so the new path has to be in the sound before.
            work.prime(work.id);
          }}
        />
        <Button
          title="Kopie direkt hinter diese Ebene legen"
          disabled={layers.length >= MAXL}
          onClick={duplicate}
        >
          Duplizieren
        </Button>
        <Button kind="danger" onClick={() => timeline.removeSel(work)}>
          Entfernen
        </Button>
      </Buttons>
      <div class={styles.columns}>
        {ROWS.map(({ key, factor = 1, ...row }) => (
          <ValueRow
            key={key}
            {...row}
            value={layer[key] * factor}
            onInput={(value) => {
              // Limits the stored value, after the division: 150 % becomes 1.5 and then 1.
              // Rounding to four decimals removes the tails of floating-point division.
              const most = key === 'volume' ? 1 : 10_000;
              change({ [key]: Math.round(clamp(value / factor, 0, most) * 1e4) / 1e4 });
            }}
          />
        ))}
      </div>
    </>
  );
}
