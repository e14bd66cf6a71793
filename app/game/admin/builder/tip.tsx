import type { ComponentChild } from 'preact';
import type { PlacedObject } from '../../sim/types';
import { createFloating } from '../../ui/floating';
import { fmtShort } from '../../ui/format';
import styles from './builder.module.css';

/** Lines of a pile that are shown at once, and how many of them stand before the chosen one. */
const WINDOW = 8;
const BEFORE = 3;
const ASIDE = 16;

export interface TipContent {
  /** Tells this content from every other. */
  key: string;
  lines: ComponentChild;
}

/** Beside the pointer: what a click would hit. */
export function createBuilderTip() {
  const box = createFloating('builderTip', styles.tip);
  let bTipKey = '';
  return {
    bTipUpdate(content: TipContent | undefined, px: number, py: number): void {
      if (!content) {
        if (bTipKey) box.hide();
        bTipKey = '';
        return;
      }
      const key = `${content.key} ${px} ${py}`;
      if (key === bTipKey) return;
      bTipKey = key;
      box.show(content.lines, Math.round(px + ASIDE), Math.round(py + ASIDE));
    },
  };
}

interface PileProps {
  chosen: PlacedObject;
  pile: readonly PlacedObject[];
  nameOf(o: PlacedObject): string;
}

/** The object that a click deletes, among all that stand at its spot. */
export function deleteTip(props: PileProps): TipContent {
  const { chosen, pile } = props;
  return { key: [chosen.id, ...pile.map(({ id }) => id)].join(), lines: <Pile {...props} /> };
}

function Pile({ chosen, pile, nameOf }: PileProps) {
  const at = pile.indexOf(chosen);
  const skipped = Math.max(0, Math.min(at - BEFORE, pile.length - WINDOW));
  const shown = pile.slice(skipped, skipped + WINDOW);
  const left = pile.length - skipped - shown.length;
  const height = ({ y }: PlacedObject) => (y ? `${fmtShort(y, 2)} m` : '');
  return (
    <>
      <b>
        Löschen: {nameOf(chosen)}
        {chosen.p ? ' (ganzes Tile)' : ''}
        {height(chosen) && ` · Höhe ${height(chosen)}`}
      </b>
      {pile.length > 1 && (
        <>
          <p class={styles.tipHint}>
            An dieser Stelle ({at + 1}/{pile.length}) · Tab = nächstes, Shift + Tab = zurück
          </p>
          {skipped > 0 && <p>· … {skipped} davor</p>}
          {shown.map((o) => (
            <p key={o.id} data-chosen={o === chosen}>
              {o === chosen ? '▶ ' : '· '}
              {nameOf(o)}
              {height(o) && ` (Höhe ${height(o)})`}
            </p>
          ))}
          {left > 0 && <p>· … +{left}</p>}
        </>
      )}
    </>
  );
}
