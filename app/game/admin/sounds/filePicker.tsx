/*
 * Shows a dialog in which files are ticked in a list or typed one per line, and hands the chosen
 * paths to the caller when it closes. The search, the ticks and the typed text live here until
 * then, and the sound itself is not changed. An empty answer means cancelled, whether by Escape,
 * the button or a press beside the panel, so the main button is disabled while nothing is chosen.
 */
import { useEffect, useRef, useState } from 'preact/hooks';
import { soundFiles } from '../../audio/catalog';
import { Button, Field, Panel } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import { hearKeys } from '../../ui/keyOrder';
import { moveFocus } from '../../ui/keys';
import { Buttons, Hint } from '../panelPieces';
import { normFile } from './soundFields';
import type { SoundWork } from './soundPanel';
import styles from './soundPanel.module.css';

interface FilePickerProps {
  work: SoundWork;
  /** The chosen paths; none: cancelled. */
  onClose(files: readonly string[]): void;
}

/** Files for new layers: those that the game knows, and typed ones. */
export function FilePicker({ work, onClose }: FilePickerProps) {
  const { Sound, def, durationOf } = work;
  const [search, setSearch] = useState('');
  const [ticked, setTicked] = useState<readonly string[]>([]);
  const [typed, setTyped] = useState('');

  const box = useRef<HTMLDivElement>(null);

  // The button that opened it still has the focus.
  useEffect(() => box.current!.querySelector('input')!.focus(), []);
  // Runs again whenever onClose is another function, so that Escape calls the current one.
  useEffect(
    () =>
      hearKeys('question', (event) => {
        const { type, code, shiftKey } = event;
        // Only presses of Escape and Tab are taken; for the rest the answer is false and their
        // default is not prevented here.
        if (type !== 'keydown' || (code !== 'Escape' && code !== 'Tab')) return false;
        event.preventDefault();
        if (code === 'Escape') onClose([]);
        // The panel below has controls as well.
        else moveFocus(box.current!, shiftKey ? -1 : 1);
        return true;
      }),
    [onClose],
  );

  // One file may serve several sounds, so the set keeps each path once.
  const known = [...new Set([...Sound.getCatalog().values()].flatMap(soundFiles))].sort();
  // A blank line becomes an empty string in normFile, and the filter drops it.
  const extra = typed.split('\n').map(normFile).filter(Boolean);
  const count = ticked.length + extra.length;
  // A sound without layers gives an empty set.
  const used = new Set(def.layers?.map(({ file }) => file));
  // An empty query is part of every name and so hides nothing.
  const query = search.trim().toLowerCase();

  function stateOf(file: string): string {
    if (used.has(file)) return 'schon dabei';
    const duration = durationOf(file);
    // The two empty values differ: null marks a file as missing, while undefined means that there
    // is no result yet and shows no mark.
    return duration === null ? '✗ fehlt' : duration === undefined ? '' : '✓ geladen';
  }

  // A press closes the dialog only if it hits the backdrop itself; one that bubbles up from the
  // panel has another target. The answer is built from the unfiltered list, so ticks that the
  // search hides still count, and its set drops a typed path that was ticked as well.
  return (
    <div
      ref={box}
      class={styles.picker}
      onMouseDown={(event) => event.target === event.currentTarget && onClose([])}
    >
      <Panel title="Dateien hinzufügen">
        <div class={styles.pickerBody}>
          <Hint>
            Kreuze eine oder mehrere Dateien an. Sie landen als eigene Ebenen übereinander und lassen sich
            danach auf der Zeitachse verschieben.
          </Hint>
          <Field
            placeholder="Filtern …"
            value={search}
            onInput={(event) => setSearch(event.currentTarget.value)}
          />
          <div class={styles.pickerList}>
            {known
              .filter((file) => file.toLowerCase().includes(query))
              .map((file) => (
                <label key={file}>
                  <input
                    type="checkbox"
                    checked={ticked.includes(file)}
                    onChange={(event) => {
                      // Taken out before it is added again, so a file can't be listed twice.
                      const others = ticked.filter((other) => other !== file);
                      setTicked(event.currentTarget.checked ? [...others, file] : others);
                    }}
                  />
                  {file}
                  <small>{stateOf(file)}</small>
                </label>
              ))}
            {known.length === 0 && 'Noch keine Dateien bekannt. Trage unten Pfade ein.'}
          </div>
          <textarea
            class={`${controls.field} ${styles.files}`}
            rows={3}
            spellcheck={false}
            placeholder="Weitere Dateien, eine pro Zeile, zum Beispiel sounds/boom.ogg (der Ordner sounds/ wird automatisch ergänzt)"
            value={typed}
            onInput={(event) => setTyped(event.currentTarget.value)}
          />
          <Buttons>
            <Button class={styles.last} onClick={() => onClose([])}>
              Abbrechen
            </Button>
            <Button
              kind="main"
              disabled={count === 0}
              onClick={() =>
                onClose([...new Set([...known.filter((file) => ticked.includes(file)), ...extra])])
              }
            >
              {count === 0 ? 'Hinzufügen' : `Hinzufügen (${count})`}
            </Button>
          </Buttons>
        </div>
      </Panel>
    </div>
  );
}
