/*
 * Draws the right-hand side of the sound editor for one chosen sound. Controls write through
 * work.change, and the panel's next drawing hands the new def back down, so the pieces here keep
 * no copy of the values. Two module-level objects outlive a drawing: the timeline with its marked
 * layer, and the distance of the 3D test. A def with layers gets the timeline and the layer card,
 * one without gets the waveform, the file list and the section rows. Switching between the two
 * converts the def and asks first where files or layers could be lost.
 */
import type { ComponentChildren } from 'preact';
import { type SoundDef, soundFiles } from '../../audio/catalog';
import { clamp } from '../../sim/math';
import { Button, EmptyNote, Select, Switch } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import { CommitField, ValueRow } from '../../ui/valueRow';
import { uiConfirm } from '../dialog';
import { Buttons, Hint } from '../panelPieces';
import { lenOfDef, toLayers, toOneFile } from './clips';
import { LayerCard } from './layerCard';
import { rightOf } from './listening';
import { type CrossedEnds, onCrossings, type Section, sectionOf } from './samples';
import {
  CHAINED,
  type FieldRow,
  fileField,
  GROUPS,
  groupOf,
  JOIN_ROWS,
  LOOP_ROWS,
  type NumberField,
  SECTION_ROWS,
  SPACE_ROWS,
  seconds,
  VOLUME_ROWS,
} from './soundFields';
import type { SoundWork } from './soundPanel';
import styles from './soundPanel.module.css';
import { createTimeline } from './timeline';
import { Waveform } from './waveform';

interface SoundFormProps {
  /** None: no sound is chosen. */
  work: SoundWork | null;
  /**
   * The panel answers this with a reload for the def it drew last.
   */
  onReload(): void;
}

/** The distance of a 3D test, kept from sound to sound. */
const test = { distance: '20' };
/**
 * One timeline for all sounds, made outside the component because the panel keys the form by id
 * and so mounts it anew for another sound. Its marked layer is shared by the drawing, LayerCard,
 * Loop and toMulti.
 */
const timeline = createTimeline();

/** The chosen sound: player, timeline or waveform, and a card for each group of values. */
export function SoundForm({ work, onReload }: SoundFormProps) {
  // Runs in each drawing, before anything below reads the marked layer, and also without a sound,
  // when the id is undefined.
  timeline.turnTo(work?.id);
  if (!work) {
    return (
      <EmptyNote title="Noch kein Sound gewählt">
        Wähle links einen Sound aus der Liste oder lege mit „Neuer Sound“ einen an.
      </EmptyNote>
    );
  }
  // This def is the one of the current drawing. On work itself def is a getter to the session,
  // which is why toMulti and toSingle read work.def again instead of taking this one.
  const { id, def, change } = work;
  // Null alone means single-file mode; an empty list of layers still counts as layered.
  const layered = def.layers !== null;
  const rows = (list: readonly FieldRow[]) => list.map((row) => <Row key={row.key} work={work} row={row} />);
  return (
    <div class={styles.form}>
      <div class={styles.modes}>
        <button
          type="button"
          aria-pressed={!layered}
          title="Eine Datei, oder mehrere zur zufälligen Auswahl (wie bisher)"
          onClick={() => toSingle(work)}
        >
          Eine Datei
        </button>
        <button
          type="button"
          aria-pressed={layered}
          title="Mehrere Dateien auf einer Zeitachse anordnen: verschieben, schneiden, überlagern"
          onClick={() => toMulti(work)}
        >
          Mehrspur: mehrere Dateien als Gruppe
        </button>
      </div>

      <section class={styles.player}>
        {layered ? timeline.draw(work) : <Waveform work={work} />}
        <Transport work={work} onReload={onReload} />
      </section>

      <div class={styles.cards}>
        {layered ? (
          <Card title="Ausgewählte Ebene" subtitle="Genaue Werte für den markierten Clip" wide>
            <LayerCard work={work} timeline={timeline} />
          </Card>
        ) : (
          <Card title="Dateien" subtitle="Quelle des Sounds" wide>
            <Files work={work} />
          </Card>
        )}
        <Card title="Allgemein" subtitle="Einordnung und Wiedergabe">
          <div class={styles.choice}>
            Gruppe
            <Select
              label="Gruppe"
              options={GROUPS.map(([group, name]) => [group, name] as const)}
              value={groupOf(def.group)[0]}
              onChange={(group) => change({ group })}
            />
          </div>
          <Switch
            label="Loop"
            hint="Läuft in Schleife, bis er gestoppt wird"
            checked={def.loop}
            onChange={(loop) => change({ loop })}
          />
        </Card>
        {def.loop && (
          <Card title="Loop" subtitle="Nahtloser Übergang von Ende zu Anfang">
            <Loop work={work}>{rows(LOOP_ROWS)}</Loop>
          </Card>
        )}
        <Card title="Lautstärke und Variation" subtitle="Wie laut, wie abwechslungsreich">
          {rows(VOLUME_ROWS)}
        </Card>
        {!layered && (
          <Card title="Ausschnitt und Blenden" subtitle="Die Änderungen siehst du oben in der Wellenform">
            {rows(SECTION_ROWS)}
          </Card>
        )}
        <Card title="3D-Raum" subtitle="Leiser mit Entfernung, links und rechts verteilt">
          <Switch label="3D-Sound aktiv" checked={def.spatial} onChange={(spatial) => change({ spatial })} />
          {rows(SPACE_ROWS)}
        </Card>
        {CHAINED.has(id) && (
          <Card title="Übergang" subtitle="Wie dieser Sound hinter einem anderen einsetzt">
            <Join work={work}>{rows(JOIN_ROWS)}</Join>
          </Card>
        )}
      </div>

      <Hint>
        Änderungen hörst du sofort, aber nur bei dir. „Speichern“ legt sie in der Datenbank ab, dann gelten
        sie live für alle Spieler. Schüsse nutzen automatisch den Sound „shot_&lt;Waffencode&gt;“, zum
        Beispiel shot_rifle. Nachladen nutzt „reload_&lt;Waffencode&gt;“ (z. B. reload_rifle); fehlt der
        Waffen-Sound, gilt „reload“ für alle.
      </Hint>
    </div>
  );
}

interface CardProps {
  title: string;
  subtitle: string;
  /**
   * Left out, the section gets no data-wide attribute.
   */
  wide?: boolean;
  children: ComponentChildren;
}

const Card = ({ title, subtitle, wide, children }: CardProps) => (
  <section class={styles.card} data-wide={wide}>
    <h3>{title}</h3>
    <p>{subtitle}</p>
    {children}
  </section>
);

/**
 * Translates between stored and shown values. With factor 100 a stored volume of 0.35 shows as 35,
 * and a typed 42.5 is stored as 0.425. Rows without a factor, such as seconds, pass unchanged.
 * Four decimals are kept, so 33.333 % becomes 0.3333 and no long floating-point tails end up in
 * the def.
 */
function Row({ work, row }: { work: SoundWork; row: FieldRow }) {
  // key must come out of the spread, since JSX would take it as the element's own key. What stays
  // in rest goes to ValueRow as it is.
  const { key, factor = 1, spatial, ...rest } = row;
  // The limit for typed numbers is fieldMax, which falls back to the slider's max. For the start
  // row the slider ends at 10, yet a typed 45 is kept and a typed 700 becomes 600.
  const { min, max, fieldMax = max } = rest;
  return (
    <ValueRow
      {...rest}
      value={work.def[key] * factor}
      disabled={spatial && !work.def.spatial}
      onInput={(value) =>
        // Whoever tunes it hears what everybody will hear: a typed volume of 500 % is none.
        work.change({ [key]: Math.round((clamp(value, min, fieldMax) / factor) * 1e4) / 1e4 } as Partial<
          Pick<SoundDef, NumberField>
        >)
      }
    />
  );
}

/**
 * Plays the sound with its current id, either plainly or from a point to the right of the
 * listener.
 */
function Transport({ work, onReload }: { work: SoundWork; onReload(): void }) {
  const { id, def, Sound, testPlay } = work;
  // The distance is text and is read only at the click. An empty field, 0 or anything that is no
  // number gives 20, while 0.5 or -5 is raised to 1, so the source is at least a metre away.
  const fromTheRight = () => testPlay(id, rightOf(Sound.listener, Math.max(1, Number(test.distance) || 20)));
  return (
    <Buttons>
      <Button kind="main" onClick={() => testPlay(id)}>
        ▶ Testen
      </Button>
      <Button onClick={work.stopTest}>■ Stopp</Button>
      <Button
        disabled={!def.spatial}
        title="Spielt den Sound von rechts, in der eingestellten Entfernung"
        onClick={fromTheRight}
      >
        3D-Test
      </Button>
      <CommitField
        type="number"
        class={styles.distance}
        title="Entfernung in Metern, die Quelle liegt rechts von dir"
        min={1}
        max={400}
        value={test.distance}
        onCommit={(text) => {
          // Needs no redraw: nothing else on the panel shows the distance, and the next 3D test
          // reads it here.
          test.distance = text;
        }}
      />
      <span>m rechts</span>
      <Button class={styles.last} title="Nach dem Ersetzen einer Datei im Ordner sounds/" onClick={onReload}>
        ⟳ Dateien neu laden
      </Button>
    </Buttons>
  );
}

/**
 * The text is split by fileField: blank lines drop out, a single line is stored as a string and
 * several as a list. The status below follows by itself, because the panel redraws at intervals
 * while it is open and asks durationOf again.
 */
function Files({ work }: { work: SoundWork }) {
  const { def, durationOf, change } = work;
  const files = soundFiles(def);
  return (
    <>
      <textarea
        class={`${controls.field} ${styles.files}`}
        rows={3}
        spellcheck={false}
        placeholder={'sounds/name.ogg\n(eine Datei pro Zeile, bei mehreren wird zufällig eine gewählt)'}
        // Written anew only with other files: what is being typed stays.
        key={files.join('\n')}
        defaultValue={files.join('\n')}
        onChange={(event) => change({ file: fileField(event.currentTarget.value) })}
      />
      <pre class={styles.status}>
        {files.length === 0 && 'Noch keine Datei eingetragen'}
        {files.map((file) => `${statusOf(durationOf(file))}  ${file}`).join('\n')}
      </pre>
    </>
  );
}

/**
 * Tells the three results of durationOf apart. The comparisons are strict on purpose: a plain
 * falsy test would mix up failed, loading and a duration of 0.
 */
function statusOf(duration: number | null | undefined): string {
  if (duration === null) return '✗ nicht ladbar';
  return duration === undefined ? '… lädt' : `✓ ${seconds(duration)} s`;
}

/**
 * The Record type asks for a text for each outcome of onCrossings, so a new outcome without one
 * does not compile.
 */
const CROSSED: Record<CrossedEnds, string> = {
  both: 'Start und Ende liegen jetzt auf Nulldurchgängen',
  start: 'Nur der Start liegt jetzt auf einem Nulldurchgang, am Ende ist keiner in der Nähe',
  end: 'Nur das Ende liegt jetzt auf einem Nulldurchgang, am Start ist keiner in der Nähe',
  none: 'Kein Nulldurchgang in der Nähe von Start und Ende',
};

/**
 * Works on one section: the marked layer of a layered sound, otherwise the def itself, whose start
 * and length have the same shape. The fade rows come in as children.
 */
function Loop({ work, children }: { work: SoundWork; children: ComponentChildren }) {
  const { id, def, Sound, change, note, testPlay } = work;
  const layer = def.layers?.[timeline.selected];
  // Undefined only when the sound has layers and none is marked; loopInfo then asks for one to be
  // marked.
  const target: Section | undefined = def.layers ? layer : def;
  // With several random files the first one stands for all: its length is shown and its zero
  // crossings are used, though the section applies to each of them.
  const file = layer?.file ?? (def.layers ? '' : soundFiles(def)[0]);
  // Null here means that loading failed, undefined that the file is loading or that there is
  // nothing to look up. loopInfo words the two differently, while the button only needs to know
  // whether there is a buffer.
  const buffer = target && file ? Sound.buffers.get(file) : undefined;

  function toCrossings() {
    if (!buffer || !target) {
      note('Datei noch nicht geladen oder keine Ebene gewählt', false);
      return;
    }
    const { section, moved } = onCrossings(buffer, target);
    // Only the case in which both ends were moved is reported as a success; one end alone may
    // still leave a jump at the seam.
    note(CROSSED[moved], moved === 'both');
    // Without this return a search that found nothing would still write to the def through change.
    if (moved === 'none') return;
    // The layer is found by identity, which works because layer and def.layers come from the same
    // drawing. The other layers are passed on as the same objects.
    if (layer)
      change({ layers: def.layers!.map((other) => (other === layer ? { ...layer, ...section } : other)) });
    else change(section);
  }

  return (
    <>
      <p class={styles.info}>{loopInfo(def, target, file, buffer)}</p>
      {children}
      <Buttons>
        <Button
          kind="main"
          title="Spielt den Loop ab den letzten 2 Sekunden, damit du den Übergang von Ende zu Anfang sofort hörst"
          onClick={() => testPlay(id, { loop: true, seek: -2 })}
        >
          ▶ Naht anhören
        </Button>
        <Button
          disabled={!buffer}
          title="Start und Ende des Ausschnitts auf den nächsten Nulldurchgang schieben (verhindert Knacken, auch ohne Überblendung)"
          onClick={toCrossings}
        >
          Auf Nulldurchgang
        </Button>
      </Buttons>
      <Hint>
        Hörst du beim Wiederholen einen Schnitt? Stelle die Überblendung auf 0,2 bis 1 s: Das Ende wird in den
        Anfang übergeblendet, der Loop wird um diese Zeit kürzer. In der Wellenform kannst du Start und Ende
        (cyanfarbene Linien) direkt ziehen, sie rasten auf Nulldurchgänge ein (Alt = frei).
      </Hint>
    </>
  );
}

/** How long the loop really is, as the game plays it. */
export function loopInfo(
  { layers, loopFade }: Pick<SoundDef, 'layers' | 'loopFade'>,
  target: Section | undefined,
  file: string | undefined,
  buffer: Pick<AudioBuffer, 'duration'> | null | undefined,
): string {
  // The order of the checks matters: a missing target means an unmarked layer only if there are
  // layers, and the state of the buffer says something only once there is a file.
  if (!target && layers) return 'Markiere eine Ebene, um sie auf Nulldurchgänge zu legen.';
  if (!target || !file) return 'Noch keine Datei eingetragen';
  // Must come before the next check, which would otherwise report a failed file as still loading.
  if (buffer === null) return 'Datei nicht ladbar';
  if (!buffer) return 'Datei lädt …';
  const { from, to } = sectionOf(target, buffer.duration);
  const length = to - from;
  // The fade takes its time from the section and may use up half of it at most. A section of 4 s
  // with a fade of 0.5 s loops every 3.50 s; with a fade of 3 s it is cut to 2 s and the loop
  // lasts 2.00 s.
  const fade = Math.min(loopFade, length / 2);
  // Also reached by an empty section, whose half length is 0. A millisecond or less is shown as no
  // fade at all.
  if (fade <= 0.001) return `Loop-Länge ${seconds(length)} s, ohne Überblendung (harter Sprung an der Naht)`;
  const info = `Loop-Länge ${seconds(length - fade)} s (Ausschnitt ${seconds(length)} s minus ${seconds(fade)} s Überblendung)`;
  return loopFade > length / 2
    ? `${info}\nZu lang: Die Überblendung wird auf die halbe Ausschnittlänge begrenzt.`
    : info;
}

function Join({ work, children }: { work: SoundWork; children: ComponentChildren }) {
  const { id, def, Sound, durationOf, testBehind } = work;
  // The ! holds because SoundForm draws this card only for ids that CHAINED has. For bike_idle
  // this gives bike_start.
  const before = CHAINED.get(id)!;
  const previous = Sound.getDef(before);
  // Null for a failed file is turned into undefined, so lenOfDef gets one value for every length
  // that is not known. A predecessor without a def leaves length undefined too.
  const length = previous && lenOfDef(previous, (file) => durationOf(file) ?? undefined);
  // A negative offset pulls the start into the predecessor: 2.5 s with -0.3 gives 2.20 s. The sum
  // is held at 0, so -3 behind the same sound shows 0.00 s and no negative time.
  const info =
    length === undefined
      ? `Vorgänger „${before}“ lädt …`
      : `Vorgänger „${before}“ dauert ${seconds(length)} s. Dieser Sound setzt bei ${seconds(Math.max(0, length + def.joinOffset))} s ein.`;

  return (
    <>
      <p class={styles.info}>{info}</p>
      <Buttons>
        <Button
          kind="main"
          title="Spielt erst den Vorgänger, dann diesen Sound mit den eingestellten Werten"
          onClick={() => testBehind(before)}
        >
          ▶ Übergang testen
        </Button>
      </Buttons>
      {children}
      <Hint>
        Negativ: setzt früher ein und überlappt das Ende des Vorgängers. Positiv: kurze Pause dazwischen. Für
        ein weiches Überblenden: Einsatz leicht negativ, „Einblenden“ hier und „Ausblenden“ beim Vorgänger auf
        dieselbe Länge stellen.
      </Hint>
    </>
  );
}

/**
 * Does nothing if the sound already has layers, so a click on the pressed button is harmless to
 * the def. It asks only with two or more files, because one file or none loses no random variants.
 */
async function toMulti(work: SoundWork) {
  if (work.def.layers) return;
  const { length } = soundFiles(work.def);
  // Only the first eight fit on the timeline.
  const count = length > 8 ? `ersten 8 der ${length}` : length;
  const text = `Die ${count} Dateien (bisher zufällige Varianten) werden zu Ebenen, die alle gleichzeitig laufen. Mit „Aneinanderreihen“ kannst du sie nacheinander legen. Fortfahren?`;
  const title = 'Zu Mehrspur wechseln';
  if (length > 1 && !(await uiConfirm(text, { title, okText: 'Fortfahren' }))) return;
  // Marks the first layer, so that the layer card and the loop card have a target as soon as the
  // new def is drawn.
  timeline.select(0);
  work.stopTest();
  // work.def is read after the question was answered, so it is the session's def at that moment
  // and not the one from before the wait.
  work.change(toLayers(work.def, soundFiles(work.def)));
}

/**
 * The way back from toMulti. With one layer or none nothing would be lost, so there is no
 * question.
 */
async function toSingle(work: SoundWork) {
  if (!work.def.layers) return;
  const text =
    'Zurück zu einer Datei: Nur die erste Ebene bleibt erhalten, die anderen gehen verloren. Fortfahren?';
  const options = { title: 'Zu einer Datei wechseln', okText: 'Fortfahren', danger: true };
  if (work.def.layers.length > 1 && !(await uiConfirm(text, options))) return;
  // Stopped before the def changes, so that a test of the layers does not sound on under the
  // single file.
  work.stopTest();
  work.change(toOneFile(work.def));
}
