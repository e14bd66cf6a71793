import { rowsOf } from '../../../reading';
import { toNumber } from '../../../sim/math';
import { Button, Select } from '../../../ui/controls';
import controls from '../../../ui/controls.module.css';
import { textOf } from '../../reading';
import styles from './modPanel.module.css';
import type { PanelDesk, PanelTab } from './panelTab';
import { fmtEv, fromLocalInput, localInput, pastedInput } from './texts';

/** Also four digits for the year, so that the time can be typed right behind it. */
const [EARLIEST, LATEST] = ['2000-01-01T00:00', '9999-12-31T23:59'];

interface EventRow {
  code: string;
  name: string;
  active: boolean;
  /** ms since the epoch; 0: not planned. */
  startAt: number;
  endAt: number;
  /** Objects in the city. */
  count: number;
  /** Weather list that holds while it runs; 0: the usual one. */
  wxList: number;
}

/** Seasons: their objects, weather and times. */
export function createEventsTab(desk: PanelDesk): PanelTab {
  let events: readonly EventRow[] = [];
  let lists: readonly (readonly [id: string, name: string])[] = [];
  /** What is typed into the fields of an event's start and end, until the server has it. */
  const typed = new Map<string, string>();
  /** Weather lists that were chosen, by event, until the server tells what holds. */
  const chosen = new Map<string, number>();

  const ask = () => void desk.send('events_get');

  function describe({ active, startAt, endAt, count }: EventRow): string {
    const planned = startAt || endAt ? ` · geplant: ${fmtEv(startAt)} bis ${fmtEv(endAt)}` : '';
    return `${active ? 'läuft' : 'beendet'}${planned} · ${count} ${count === 1 ? 'Objekt' : 'Objekte'} platziert`;
  }

  function timeField(label: string, key: string, ms: number) {
    return (
      <label class={styles.time}>
        {label}
        <input
          type="datetime-local"
          min={EARLIEST}
          max={LATEST}
          class={controls.field}
          value={typed.get(key) ?? localInput(ms)}
          onInput={(event) => typed.set(key, event.currentTarget.value)}
          onPaste={({ currentTarget, clipboardData }) => {
            // Browsers leave such a field as it is.
            const pasted = pastedInput(clipboardData?.getData('text') ?? '');
            if (pasted === undefined) return;
            currentTarget.value = pasted;
            typed.set(key, pasted);
          }}
        />
      </label>
    );
  }

  function schedule({ code, startAt, endAt }: EventRow) {
    const [start, end] = [`${code} start`, `${code} end`];
    return (
      <div class={styles.line}>
        {timeField('Start', start, startAt)}
        {timeField('Ende', end, endAt)}
        <Button
          onClick={({ currentTarget }) => {
            // A date without its time reads as an empty field.
            if (currentTarget.parentElement?.querySelector(':invalid'))
              return desk.note('Bitte Datum und Uhrzeit angeben', false);
            desk.send('events_sched', {
              code,
              start: fromLocalInput(typed.get(start) ?? localInput(startAt)),
              end: fromLocalInput(typed.get(end) ?? localInput(endAt)),
            });
          }}
        >
          Zeitplan speichern
        </Button>
      </div>
    );
  }

  return {
    show() {
      typed.clear();
      chosen.clear();
      ask();
    },
    hears: { events: ask },
    refused: () => chosen.clear(),
    replies: {
      events(message) {
        events = rowsOf(message.list, (row) => ({
          code: textOf(row.code),
          name: textOf(row.name),
          active: Boolean(row.active),
          startAt: toNumber(row.startAt),
          endAt: toNumber(row.endAt),
          count: toNumber(row.count),
          wxList: toNumber(row.wxList),
        }));
        for (const { code, startAt, endAt, wxList } of events) {
          if (chosen.get(code) === wxList) chosen.delete(code);
          if (typed.get(`${code} start`) === localInput(startAt)) typed.delete(`${code} start`);
          if (typed.get(`${code} end`) === localInput(endAt)) typed.delete(`${code} end`);
        }
        lists = rowsOf(message.lists, ({ id, name }) => [textOf(id), `Wetter: ${textOf(name)}`] as const);
        if (message.ok) desk.note(String(message.ok));
      },
    },
    draw: () => (
      <>
        <p class={styles.hint}>
          Gilt sofort für alle Spieler. Event-Objekte (Kategorien im World Builder, die mit „Event: “
          beginnen) sind nur sichtbar, solange ihr Event läuft, im World Builder (Taste F2) immer. Der Stand
          bleibt nach einem Server-Neustart erhalten. Jedes Event kann eine eigene Wetterliste haben (Listen
          entstehen im Tab „Wetter“): Sie gilt, solange das Event läuft, danach wieder die aktive Liste, und
          nur bei eingeschalteter Wetter-Automatik. Mit Start und Ende (deine Ortszeit) beginnt und endet ein
          Event von selbst; ein leeres Feld heißt: nur Start oder nur Ende. Von Hand umschalten geht trotzdem
          jederzeit.
        </p>
        {events.length === 0 && <p class={styles.hint}>Keine Events angelegt</p>}
        {events.map((event) => (
          <section key={event.code} class={styles.group}>
            <h3>{event.name}</h3>
            <p class={styles.value}>{describe(event)}</p>
            <div class={styles.line}>
              <Select
                label={`Wetter von ${event.name}`}
                options={[['0', 'Wetter: normale Liste'], ...lists]}
                value={String(chosen.get(event.code) ?? event.wxList)}
                atOnce
                onChange={(id) => {
                  const { code } = event;
                  if (desk.send('events_wx', { code, list: toNumber(id) })) chosen.set(code, toNumber(id));
                  desk.redraw();
                }}
              />
              <Button
                kind={event.active ? 'danger' : 'main'}
                onClick={() => desk.send('events_set', { code: event.code, active: !event.active })}
              >
                {event.active ? 'Beenden' : 'Starten'}
              </Button>
            </div>
            {schedule(event)}
          </section>
        ))}
      </>
    ),
  };
}
