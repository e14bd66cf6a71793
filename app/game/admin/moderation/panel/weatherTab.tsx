import { isRecord } from '../../../reading';
import { toNumber } from '../../../sim/math';
import { Button, Field, Select } from '../../../ui/controls';
import { isSecondClick } from '../../../ui/secondClick';
import type { Weather } from '../../../world/weather';
import { uiConfirm } from '../../dialog';
import { LATE_MS } from '../moderationWindow';
import styles from './modPanel.module.css';
import { NumberField } from './numberField';
import type { PanelDesk, PanelTab } from './panelTab';
import {
  copyOf,
  countdown,
  faultOf,
  MAX_ENTRIES,
  MAX_LIST_NAME,
  newEntry,
  newList,
  readWeather,
  savedAs,
  sharesOf,
  type WeatherAdminState,
  type WeatherList,
  type WeatherListEntry,
} from './weatherDraft';

const NUMBERS = [
  { key: 'min', title: 'Dauer von (Minuten)', min: 0.5, step: 0.5 },
  { key: 'max', title: 'Dauer bis (Minuten)', min: 0.5, step: 0.5 },
  { key: 'weight', title: 'Gewicht (je höher, desto häufiger)', min: 1, step: 1 },
] as const;

type NumberKey = (typeof NUMBERS)[number]['key'];

/** The weather for everybody, and the lists it runs through. */
export function createWeatherTab(desk: PanelDesk, weather: Weather): PanelTab {
  let wxAdm: WeatherAdminState | undefined;
  /** ms */
  let wxAdmAt = 0;
  let wxEdit: WeatherList | undefined;
  let wxDirty = false;
  /** The list as the server had it when the work on it began; empty: it is new. */
  let start = '';
  /** The list that is being deleted here: what was changed in it goes with it. */
  let dropped = 0;
  /** The draft as it was sent to be saved, until it is known to be. */
  let saving: WeatherList | undefined;
  /** What was ticked, until the server tells what holds, and when, ms. */
  let fxSent: WeatherAdminState['fx'];
  let fxSentAt = 0;
  let shownStatus = '';
  /** The number in use, as it is typed: on its way to 1.05 it is "1.0". */
  let typed: { entry: WeatherListEntry; key: NumberKey; text: string } | undefined;

  const types = () => [...(weather.wxTypes ?? [])].map(([code, { name }]) => [code, name] as const);
  const wxName = (code: string) => weather.wxTypes?.get(code)?.name ?? code;

  const storedText = (id: number) => JSON.stringify(wxAdm?.lists.find((list) => list.id === id)) ?? '';

  function wxLoadEdit(id: number) {
    const lists = wxAdm?.lists ?? [];
    const list = lists.find((other) => other.id === id) ?? lists[0];
    open(list && copyOf(list));
  }

  function open(draft: WeatherList | undefined) {
    wxEdit = draft;
    start = storedText(draft?.id ?? 0);
    wxDirty = false;
    saving = undefined;
  }

  /** Tells whoever has unsaved changes what others have made of the list meanwhile. */
  function compare(draft: WeatherList) {
    const now = storedText(draft.id);
    if (now === start) return;
    if (!now && draft.id === dropped) return wxLoadEdit(wxAdm?.active ?? 0);
    start = now;
    if (!now) draft.id = 0;
    const fate = now
      ? 'anderswo gespeichert. „Liste speichern“ ersetzt diesen Stand.'
      : 'gelöscht. „Liste speichern“ legt sie neu an.';
    desk.note(`Die Liste wurde inzwischen ${fate}`, false, 0);
  }

  function change(by: (draft: WeatherList) => void) {
    if (!wxEdit) return;
    by(wxEdit);
    wxDirty = true;
    desk.redraw();
  }

  function statusText(): string {
    if (!wxAdm || !weather.wxTypes) return 'Kein Wetter vom Server (Server noch nicht aktualisiert?)';
    const { w, left, auto, evOver } = wxAdm;
    const rest = countdown(left - (performance.now() - wxAdmAt) / 1000);
    const next = auto ? `Wechsel in ${rest}` : 'Automatik ist aus, das Wetter bleibt';
    const event = evOver ? ` · Event-Liste „${evOver.list}“ (${evOver.event}) gilt` : '';
    return `${wxName(w)} · ${next}${event}`;
  }

  /** Whether unsaved changes may go. */
  async function mayLeave(): Promise<boolean> {
    if (!wxDirty) return true;
    const answers = { title: 'Änderungen verwerfen', okText: 'Verwerfen', danger: true };
    const agreed = await uiConfirm('Ungespeicherte Änderungen an der Liste verwerfen?', answers);
    // What was said of them goes as well.
    if (agreed) desk.note('');
    return agreed;
  }

  async function choose(id: number) {
    if (await mayLeave()) wxLoadEdit(id);
    desk.redraw();
  }

  async function startList() {
    if (!(await mayLeave())) return;
    open(newList());
    desk.redraw();
    document.querySelector<HTMLInputElement>('#modPanel [name=listName]')?.select();
  }

  function save() {
    if (!wxEdit) return;
    const fault = faultOf(wxEdit);
    if (fault) desk.note(fault, false);
    else if (desk.once('weather_list_save', { list: wxEdit })) saving = copyOf(wxEdit);
  }

  async function remove() {
    if (!wxEdit?.id) {
      // The server has it by now, under a number that is still to come.
      if (saving) return desk.note('Die neue Liste wird noch gespeichert', false);
      desk.note('');
      wxLoadEdit(wxAdm?.active ?? 0);
      desk.redraw();
      return;
    }
    // The list that was named is the one that goes, whatever is chosen by then.
    const { id } = wxEdit;
    const name = wxAdm?.lists.find((list) => list.id === id)?.name ?? wxEdit.name;
    const answers = { title: 'Liste löschen', okText: 'Löschen', danger: true };
    if (!(await uiConfirm(`Liste „${name}“ wirklich löschen?`, answers))) return;
    saving = undefined;
    if (desk.send('weather_list_delete', { id })) dropped = id;
  }

  function add() {
    if ((wxEdit?.entries.length ?? 0) >= MAX_ENTRIES) desk.note('Maximal 30 Einträge pro Liste', false);
    else change(({ entries }) => entries.push(newEntry()));
  }

  const fxShown = () => fxSent ?? wxAdm?.fx ?? { sight: false, grip: false };

  const effect = (name: 'sight' | 'grip', text: string) => (
    <label class={styles.check}>
      <input
        type="checkbox"
        checked={fxShown()[name]}
        onChange={({ currentTarget }) => {
          const fx = { ...fxShown(), [name]: currentTarget.checked };
          if (desk.send('weather_fx', fx)) [fxSent, fxSentAt] = [fx, performance.now()];
          desk.redraw();
        }}
      />
      {text}
    </label>
  );

  const row = (entry: WeatherListEntry, i: number, share: number) => (
    <div key={i} class={styles.entry}>
      <Select
        label="Wetter"
        options={types()}
        value={entry.w}
        onChange={(w) =>
          change(() => {
            entry.w = w;
          })
        }
      />
      {NUMBERS.map(({ key, ...rest }) => (
        <NumberField
          key={key}
          {...rest}
          label={rest.title}
          value={typed?.entry === entry && typed.key === key ? typed.text : String(entry[key])}
          onText={(text) =>
            change(() => {
              typed = { entry, key, text };
              entry[key] = Number(text);
            })
          }
        />
      ))}
      <span>{share} %</span>
      <button
        type="button"
        title="Eintrag entfernen"
        onClick={() => {
          // The next entry has moved up.
          if (isSecondClick()) return;
          change((draft) => {
            draft.entries = draft.entries.filter((other) => other !== entry);
          });
        }}
      >
        ✕
      </button>
    </div>
  );

  function editor() {
    const stored = (wxAdm?.lists ?? []).map(
      ({ id, name }) => [String(id), id === wxAdm?.active ? `${name}  ✓ aktiv` : name] as const,
    );
    const isNew = wxEdit?.id === 0;
    const shares = sharesOf(wxEdit?.entries ?? []);
    return (
      <section class={styles.group}>
        <h3>Wetterlisten</h3>
        <div class={styles.line}>
          <Select
            label="Wetterliste"
            options={isNew ? [...stored, ['0', '– neue Liste –']] : stored}
            value={String(wxEdit?.id ?? '')}
            onChange={(id) => choose(Number(id))}
          />
          <Button
            onClick={() => {
              if (wxEdit?.id) desk.send('weather_list_use', { id: wxEdit.id });
              else desk.note('Die neue Liste erst speichern', false);
            }}
          >
            Aktiv setzen
          </Button>
          <Button onClick={startList}>Neue Liste</Button>
          <Button kind="danger" onClick={remove}>
            Löschen
          </Button>
        </div>
        <label class={styles.stat}>
          <span>Name der Liste</span>
          <Field
            class={styles.listName}
            name="listName"
            maxLength={MAX_LIST_NAME}
            value={wxEdit?.name ?? ''}
            onInput={({ currentTarget }) =>
              change((draft) => {
                draft.name = currentTarget.value;
              })
            }
          />
        </label>
        <p class={styles.hint}>
          Wetter · Dauer von / bis (Minuten) · Gewicht (je höher, desto häufiger) · Anteil
        </p>
        {wxEdit?.entries.map((entry, i) => row(entry, i, shares[i]))}
        {wxEdit?.entries.length === 0 && (
          <p class={styles.hint}>Noch keine Einträge – mit „+ Eintrag“ hinzufügen.</p>
        )}
        <div class={styles.line}>
          <Button onClick={add}>+ Eintrag</Button>
          <Button kind="main" onClick={save}>
            Liste speichern
          </Button>
        </div>
      </section>
    );
  }

  const ask = () => void desk.send('weather_get');

  return {
    show: ask,
    tick(now) {
      // An answer that left the server before the last tick got there would take it back for a moment.
      const isTold = fxSent && wxAdmAt > fxSentAt && now - fxSentAt > LATE_MS;
      if (isTold) fxSent = undefined;
      if (isTold || statusText() !== shownStatus) desk.redraw();
    },
    hears: { weather: ask },
    // The lists may not come by themselves.
    granted: ask,
    refused() {
      fxSent = undefined;
      saving = undefined;
      dropped = 0;
    },
    replies: {
      weather(message) {
        if (isRecord(message.types)) weather.setWeather({ types: message.types }, performance.now());
        const known = wxAdm?.lists ?? [];
        wxAdm = readWeather(message.wx);
        wxAdmAt = performance.now();
        const sel = message.sel == null ? undefined : toNumber(message.sel);
        const next = sel ?? (saving && savedAs(saving, wxAdm?.lists ?? [], known)?.id);
        const isOpen = wxEdit && (wxDirty || wxEdit.id === 0);
        if (next !== undefined && saving && wxEdit && JSON.stringify(wxEdit) !== JSON.stringify(saving)) {
          // What was written since it was sent is newer than what the server has.
          wxEdit.id = next;
          start = storedText(next);
          saving = undefined;
        } else if (next !== undefined || !isOpen) wxLoadEdit(next ?? wxEdit?.id ?? 0);
        else if (wxEdit && !saving) compare(wxEdit);
      },
    },
    draw() {
      shownStatus = statusText();
      return (
        <>
          <p class={styles.hint}>
            Gilt sofort für alle Spieler. Die aktive Liste wird zufällig durchlaufen; Wetter, Listen und
            Restzeit bleiben nach einem Server-Neustart erhalten.
          </p>
          <section class={styles.group}>
            <h3>Aktuelles Wetter</h3>
            <p class={styles.value}>{shownStatus}</p>
            <div class={styles.line}>
              <Button onClick={() => desk.send('weather_next')}>Nächstes Wetter</Button>
              <Button onClick={() => wxAdm && desk.send('weather_auto', { auto: !wxAdm.auto })}>
                {wxAdm?.auto === false ? 'Automatik einschalten' : 'Automatik ausschalten'}
              </Button>
            </div>
          </section>
          <section class={styles.group}>
            <h3>Einfluss aufs Spiel</h3>
            {effect('sight', 'Nebel, Regen und Schnee verkürzen die Sicht auf andere Spieler')}
            {effect('grip', 'Regen und Schnee verringern den Grip von Fahrzeugen')}
          </section>
          <section class={styles.group}>
            <h3>Wetter sofort setzen</h3>
            <div class={styles.line}>
              {types().map(([code, name]) => (
                <Button
                  key={code}
                  class={code === wxAdm?.w ? styles.current : undefined}
                  onClick={() => desk.send('weather_set', { w: code })}
                >
                  {name}
                </Button>
              ))}
            </div>
          </section>
          {editor()}
        </>
      );
    },
  };
}
