/*
 * Draws the searchable list of sounds with its group chips and a state dot for each entry. Search
 * text and group live in a module-level object, not in component state, so each change to them has
 * to be followed by redraw() to become visible. Choosing, testing and creating are passed up to
 * the panel, which hands back the new rows and the chosen id with its next drawing.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import { soundFiles } from '../../audio/catalog';
import { Button, Field } from '../../ui/controls';
import { Chip, Chips, Hint } from '../panelPieces';
import { GROUPS, groupOf, type SoundRow, shownRows } from './soundFields';
import styles from './soundPanel.module.css';

interface SoundListProps {
  rows: readonly SoundRow[];
  chosen: string | null;
  /**
   * An empty result draws no tag.
   */
  tagOf(id: string): string;
  durationOf(file: string): number | null | undefined;
  redraw(): void;
  onSelect(id: string): void;
  onTest(id: string): void;
  onNew(): void;
}

/** What is looked for stays while the panel is closed. */
const filter = { search: '', group: '' };

export function SoundList(props: SoundListProps) {
  const { rows, chosen, tagOf, durationOf, redraw, onSelect, onTest, onNew } = props;
  // Worked out anew in each drawing, so it follows both the filter and the rows from the panel.
  const shown = shownRows(rows, filter.search, filter.group);
  const list = useRef<HTMLDivElement>(null);
  // A new sound may stand far down.
  useLayoutEffect(() => {
    // Runs after the DOM is up to date, and only when the choice changes: the panel's regular
    // redraws would otherwise pull the list back while somebody scrolls. The chosen sound may be
    // filtered out, in which case no element is found and nothing scrolls.
    if (chosen !== null)
      list.current!.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
  }, [chosen]);
  const choose = (group: string) => () => {
    filter.group = group;
    redraw();
  };
  return (
    <>
      <header class={styles.find}>
        <h2>
          Sounds{' '}
          <small>
            {shown.length} von {rows.length}
          </small>
        </h2>
        <Field
          placeholder="Sound suchen …"
          value={filter.search}
          onInput={(event) => {
            filter.search = event.currentTarget.value;
            redraw();
          }}
        />
        <Chips>
          <Chip on={filter.group === ''} onClick={choose('')}>
            Alle
          </Chip>
          {GROUPS.map(([group, name, color]) => (
            <Chip key={group} on={filter.group === group} onClick={choose(group)}>
              <i class={styles.dot} style={{ background: color }} />
              {name}
            </Chip>
          ))}
        </Chips>
      </header>
      <div ref={list} class={styles.list} role="listbox">
        {shown.map(({ id, def }) => {
          // An unknown group gets the name and colour of the effects here, the same fallback that
          // the filter uses.
          const [, group, color] = groupOf(def.group);
          const tag = tagOf(id);
          return (
            <div
              key={id}
              class={styles.sound}
              style={{ '--group': color }}
              role="option"
              tabIndex={0}
              aria-selected={id === chosen}
              onClick={() => onSelect(id)}
              onKeyDown={(event) => {
                // Keys pressed on the test button bubble up to the row. Without this check Enter
                // there would choose the sound, and preventDefault would keep the button from
                // being pressed.
                if (event.target !== event.currentTarget) return;
                if (event.code !== 'Enter' && event.code !== 'Space') return;
                // Keeps Space from scrolling the list.
                event.preventDefault();
                onSelect(id);
              }}
            >
              <i class={styles.dot} data-state={stateOf(soundFiles(def), durationOf)} />
              <b>{id}</b>
              <span>{group}</span>
              {tag && <em data-tag={tag}>{tag}</em>}
              <button
                type="button"
                title="Testen"
                onClick={(event) => {
                  // The click would otherwise reach the row as well and choose the sound that is
                  // only to be heard.
                  event.stopPropagation();
                  onTest(id);
                }}
              >
                ▶
              </button>
            </div>
          );
        })}
        {shown.length === 0 && <Hint>Kein Sound gefunden.</Hint>}
      </div>
      <footer class={styles.foot}>
        <Button onClick={onNew}>+ Neuer Sound</Button>
        <Hint>
          Grüner Punkt: Datei geladen. Roter Punkt: Datei fehlt oder ist kaputt. Sounddateien liegen im Ordner
          sounds/ neben dem Spiel.
        </Hint>
      </footer>
    </>
  );
}

/**
 * One loaded file is enough for ready: 2.1 and null give ready, null and undefined give loading,
 * and null twice gives missing.
 */
function stateOf(files: readonly string[], durationOf: SoundListProps['durationOf']): string {
  const known = files.map(durationOf);
  if (known.some((duration) => typeof duration === 'number')) return 'ready';
  // every() is true for an empty list, so a sound without files counts as missing.
  return known.every((duration) => duration === null) ? 'missing' : 'loading';
}
