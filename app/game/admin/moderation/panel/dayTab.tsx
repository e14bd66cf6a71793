import { Button } from '../../../ui/controls';
import { fmtPhase } from '../../../ui/format';
import { type DayNight, NIGHT_FOG, NIGHT_HEMI, NIGHT_MOON } from '../../../world/daylight';
import { hourOf, TimeField } from '../../timeField';
import styles from './modPanel.module.css';
import { NumberField } from './numberField';
import { type PanelDesk, type PanelTab, shortNumber, typedNumber } from './panelTab';

const PRESETS = [
  ['Morgen 06:00', 6],
  ['Mittag 12:00', 12],
  ['Abend 18:00', 18],
  ['Mitternacht 00:00', 0],
] as const;

const NIGHT = [
  {
    key: 'hemi',
    title: 'Nachthelligkeit',
    hint: 'Grundlicht nachts · 0 = stockdunkel · Standard 0.22',
    min: 0,
    max: 1,
  },
  { key: 'moon', title: 'Mondlicht', hint: 'Blaues Licht von oben · 0–2 · Standard 0.4', min: 0, max: 2 },
  {
    key: 'fog',
    title: 'Sichtweite nachts',
    hint: 'Nebel im Verhältnis zum Tag · 0.2–1 · Standard 0.8',
    min: 0.2,
    max: 1,
  },
] as const;

type DayField = 'len' | (typeof NIGHT)[number]['key'];

/** The time of day for everybody, and how dark the nights are. */
export function createDayTab(desk: PanelDesk, day: DayNight): PanelTab {
  let shownClock = '';
  let time = '12:00';
  /** What is typed, and what the server had then. */
  const typed = new Map<DayField, { text: string; was: string }>();

  function clockNow(): string {
    const phase = day.dayPhaseNow(performance.now());
    return phase === null ? '--:--' : fmtPhase(phase);
  }

  function told(field: DayField): string {
    const { dayCfg } = day;
    if (!dayCfg) return '';
    return shortNumber(field === 'len' ? Math.round((dayCfg.len / 60) * 100) / 100 : dayCfg[field]);
  }

  const shown = (field: DayField) => typed.get(field)?.text ?? told(field);

  /** The server has told of the day; what is typed goes where it has another value now, but for the field in use. */
  function renderDay() {
    const inUse = document.activeElement?.getAttribute('name');
    for (const [field, { was }] of typed) if (field !== inUse && told(field) !== was) typed.delete(field);
    desk.redraw();
  }

  function read(field: DayField, name: string): number | undefined {
    const value = typedNumber(shown(field));
    if (value === undefined) desk.note(`Ungültiger Wert bei „${name}“`, false);
    return value;
  }

  function setTime() {
    const hour = hourOf(time);
    if (hour === undefined) desk.note('Bitte eine Uhrzeit angeben', false);
    else desk.send('day_set', { time: hour });
  }

  function setLength() {
    const lenMin = read('len', 'Tageslänge');
    if (lenMin !== undefined) desk.send('day_set', { lenMin });
  }

  function setNight() {
    const [hemi, moon, fog] = NIGHT.map(({ key, title }) => read(key, title));
    if (hemi !== undefined && moon !== undefined && fog !== undefined)
      desk.send('day_set', { hemi, moon, fog });
  }

  const field = (
    name: DayField,
    label: string,
    limits: { min: number; max: number; step?: number },
    save: () => void,
  ) => (
    <NumberField
      {...{ name, label, ...limits }}
      value={shown(name)}
      onText={(text) => typed.set(name, { text, was: told(name) })}
      onEnter={save}
    />
  );

  return {
    show: () => typed.clear(),
    tick() {
      if (clockNow() !== shownClock) desk.redraw();
    },
    hears: { day: renderDay },
    replies: {
      day(message) {
        day.setDay(message.day, performance.now());
        renderDay();
      },
    },
    draw() {
      const { dayCfg } = day;
      shownClock = clockNow();
      const state = dayCfg?.paused ? 'Zeit ist angehalten' : 'Zeit läuft';
      return (
        <>
          <p class={styles.hint}>
            Gilt sofort für alle Spieler und bleibt nach einem Server-Neustart erhalten.
          </p>
          <section class={styles.group}>
            <h3>Spielzeit</h3>
            <p class={styles.value}>
              {dayCfg ? state : 'Keine Tageszeit vom Server (Server noch nicht aktualisiert?)'}
            </p>
            <b class={styles.clock}>{shownClock}</b>
          </section>
          <section class={styles.group}>
            <h3>Uhrzeit setzen</h3>
            <div class={styles.line}>
              {PRESETS.map(([label, hour]) => (
                <Button key={label} onClick={() => desk.send('day_set', { time: hour })}>
                  {label}
                </Button>
              ))}
            </div>
            <div class={styles.line}>
              <TimeField
                class={styles.number}
                label="Uhrzeit"
                value={time}
                onInput={(text) => {
                  time = text;
                }}
                onEnter={setTime}
              />
              <Button onClick={setTime}>Uhrzeit setzen</Button>
              <Button onClick={() => dayCfg && desk.send('day_set', { paused: !dayCfg.paused })}>
                {dayCfg?.paused ? 'Zeit fortsetzen' : 'Zeit anhalten'}
              </Button>
            </div>
          </section>
          <section class={styles.group}>
            <h3>Tageslänge</h3>
            <div class={styles.stat}>
              <span>
                Ein voller Tag dauert
                <small>Minuten Echtzeit (1–1440)</small>
              </span>
              {field('len', 'Tageslänge', { min: 1, max: 1440 }, setLength)}
            </div>
            <div class={styles.line}>
              <Button onClick={setLength}>Länge setzen</Button>
            </div>
          </section>
          <section class={styles.group}>
            <h3>Nacht</h3>
            {NIGHT.map(({ key, title, hint, min, max }) => (
              <div key={key} class={styles.stat}>
                <span>
                  {title}
                  <small>{hint}</small>
                </span>
                {field(key, title, { min, max, step: 0.01 }, setNight)}
              </div>
            ))}
            <div class={styles.line}>
              <Button onClick={setNight}>Nachtwerte speichern</Button>
              <Button
                kind="link"
                onClick={() => {
                  for (const { key } of NIGHT) typed.delete(key);
                  desk.send('day_set', { hemi: NIGHT_HEMI, moon: NIGHT_MOON, fog: NIGHT_FOG });
                  desk.redraw();
                }}
              >
                Auf Standard
              </Button>
            </div>
          </section>
        </>
      );
    },
  };
}
