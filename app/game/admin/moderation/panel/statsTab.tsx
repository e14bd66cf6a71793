import { isRecord } from '../../../reading';
import { toNumber } from '../../../sim/math';
import { Button } from '../../../ui/controls';
import type { Message } from '../../../wire';
import styles from './modPanel.module.css';
import { NumberField } from './numberField';
import { type PanelDesk, type PanelTab, shortNumber, typedNumber } from './panelTab';

const PP_LABELS = new Map<string, readonly [label: string, description?: string]>([
  ['maxHp', ['Max. Leben', 'Lebenspunkte beim Spawn']],
  ['speed', ['Lauftempo', 'Einheiten pro Sekunde']],
  ['sprintMult', ['Sprint-Faktor', 'Tempo × Faktor beim Sprinten']],
  ['crouchMult', ['Duck-Faktor', 'Tempo × Faktor beim Ducken']],
  ['backMult', ['Rückwärts-Faktor', 'Tempo × Faktor beim Rückwärtslaufen']],
  ['staminaMax', ['Max. Ausdauer']],
  ['sprintDrain', ['Sprint-Verbrauch', 'Ausdauer pro Sekunde']],
  ['staminaRegen', ['Ausdauer-Regeneration', 'Ausdauer pro Sekunde']],
  ['sprintResume', ['Sprint wieder ab', 'Ausdauer, ab der man nach dem Leerlaufen wieder sprinten darf']],
  ['jumpVel', ['Sprungkraft', 'Absprunggeschwindigkeit']],
  ['gravity', ['Schwerkraft']],
  ['jumpCost', ['Sprung-Kosten', 'Ausdauer pro Sprung']],
  ['climbCost', ['Kletter-Kosten', 'Ausdauer pro Kletteraktion']],
]);

interface StatRow {
  key: string;
  label: string;
  hint: string;
  min: number;
  max: number;
  /** The field's text before anybody typed, or as it was sent. */
  start: string;
  text: string;
}

/** How fast and strong the chosen player is. */
export function createStatsTab(desk: PanelDesk): PanelTab {
  let rows: StatRow[] = [];
  /** Whose values the rows are: changes go to him, whoever is chosen by then. */
  let owner = 0;

  function ppSave() {
    const stats: Record<string, number> = {};
    for (const { key, label, start, text } of rows) {
      if (text === start) continue;
      const value = typedNumber(text);
      if (value === undefined) return desk.note(`Ungültiger Wert bei „${label}“`, false);
      stats[key] = value;
    }
    if (Object.keys(stats).length === 0) desk.note('Nichts geändert', false);
    else if (desk.send('set', { id: owner, stats })) for (const row of rows) row.start = row.text;
    desk.redraw();
  }

  function forget() {
    for (const row of rows) row.text = row.start;
  }

  return {
    ofPlayer: true,
    load(player, wasRefused) {
      if (player !== owner) rows = [];
      // What is still being typed was no part of it.
      else if (!wasRefused) forget();
    },
    // The values may not come by themselves.
    granted: () => void (owner && desk.send('get', { id: owner })),
    replies: {
      stats(message) {
        if (toNumber(message.id) !== desk.target) return;
        // What was typed since the values were sent is newer than they are.
        const typed = new Map(rows.flatMap(({ key, start, text }) => (text === start ? [] : [[key, text]])));
        owner = desk.target;
        rows = readRows(message).map((row) => ({ ...row, text: typed.get(row.key) ?? row.text }));
      },
    },
    draw: () => (
      <>
        <div class={styles.stats}>
          {rows.map((row) => (
            <label key={row.key} class={styles.stat}>
              <span>
                {row.label}
                <small>{row.hint}</small>
              </span>
              <NumberField
                value={row.text}
                min={row.min}
                max={row.max}
                changed={row.text !== row.start}
                onText={(text) => {
                  row.text = text;
                  desk.redraw();
                }}
                onEnter={ppSave}
              />
            </label>
          ))}
        </div>
        {rows.length > 0 && (
          <footer class={styles.buttons}>
            <Button onClick={() => desk.send('reset', { id: owner }) && forget()}>Auf Standard</Button>
            <Button kind="main" onClick={ppSave}>
              Speichern
            </Button>
          </footer>
        )}
      </>
    ),
  };
}

function readRows({ spec, stats }: Message): StatRow[] {
  const values = isRecord(stats) ? stats : {};
  return Object.entries(isRecord(spec) ? spec : {}).map(([key, limits]) => {
    const [standard, min, max] = (Array.isArray(limits) ? limits : []).map((value) => toNumber(value));
    const [label, description] = PP_LABELS.get(key) ?? [key];
    const start = shortNumber(toNumber(values[key]));
    const range = `Standard ${standard} · erlaubt ${min}–${max}`;
    return {
      key,
      label,
      hint: description ? `${description} · ${range}` : range,
      min,
      max,
      start,
      text: start,
    };
  });
}
