/*
 * Builds the panels for editing the parts of a model: buttons that add a part, a wheel generator,
 * the list in which parts are chosen, and the buttons that act on the choice. Changes to the model
 * are left to the functions from `./actions`, which get the shared `desk`. The choice is kept in
 * `desk.work` and is replaced through `work.select`; the wheel's numbers and the multiple mode lie
 * in `desk.memory`, are written in place and need `desk.redraw()` to show. Only the row that the
 * keys have come to is state of the list itself.
 */
import { useEffect, useRef, useState } from 'preact/hooks';
import { clamp } from '../../sim/math';
import { Button } from '../../ui/controls';
import { LongGrid } from '../../ui/longGrid';
import { rowKey } from '../../ui/rowKey';
import {
  addLogo,
  addPart,
  addWheel,
  canCopy,
  canPaste,
  copyModel,
  copyParts,
  duplicate,
  pasteModel,
  pasteModelTitle,
  pasteParts,
  pastePartsTitle,
  removeChosen,
  removePart,
  selectAll,
} from './actions';
import type { Desk } from './desk';
import type { Entry } from './entries';
import { Choice, Fold, Hint, NumberField, Row } from './fields';
import styles from './modelEditor.module.css';
import { partName, shapeName } from './partOps';
import { NOTHING, picked, type Selection } from './selection';

const TUBE_HINT =
  'Hohlzylinder mit Loch in der Mitte: Reifen, Rohr, Felge, Fass. Wandstärke und Bogen (Teilstück, z. B. Schutzblech) im Teil-Editor.';
const LOGO_HINT =
  'Teil auswählen, dann klicken: das Logo legt sich automatisch eng an dieses Teil an (Radius, Achse, Verjüngung). Ohne Auswahl: Standardplatz. Position, Größe, Drehung, Krümmung bleiben einstellbar. Mit „Auswahl kopieren“ / „Auswahl einfügen“ auf andere Dosen übertragen: jede Dose zeigt dann das Logo ihres Herstellers an derselben Stelle.';
const WHEEL_HINT =
  'Die Gruppe (Hinterrad/Vorderrad) gilt nur im Tab Fahrzeuge. Die Teile des Rads sind danach gemeinsam ausgewählt und lassen sich als Gruppe verschieben.';

/**
 * The text is also the button's key in `AddParts`, so no two entries may share it; the title
 * becomes the tooltip.
 */
type Add = readonly [text: string, add: (desk: Desk) => void, title?: string];

/**
 * Cone and pyramid are no shapes of their own: both start as 'cyl', and the last argument replaces
 * fields of the usual start, such as `tp: 0`.
 */
const ADDS: readonly Add[] = [
  ['+ Box', (desk) => addPart(desk, 'box')],
  ['+ Zylinder', (desk) => addPart(desk, 'cyl')],
  ['+ Kugel', (desk) => addPart(desk, 'sph')],
  ['+ Halbkugel', (desk) => addPart(desk, 'dome')],
  ['+ Keil', (desk) => addPart(desk, 'wedge')],
  ['+ Rohr / Reifen', (desk) => addPart(desk, 'tube'), TUBE_HINT],
  [
    '+ Ring (rund)',
    (desk) => addPart(desk, 'torus'),
    'Ring mit rundem Querschnitt (Donut): Reifen, Reling, Lenkerbogen.',
  ],
  ['+ Kegel', (desk) => addPart(desk, 'cyl', { n: 'Kegel', tp: 0 })],
  ['+ Pyramide', (desk) => addPart(desk, 'cyl', { n: 'Pyramide', tp: 0, sg: 4, rz: 45 })],
  ['+ Hersteller-Logo', addLogo, LOGO_HINT],
];

/**
 * The content is passed as a function, so the buttons are built when `Fold` calls it, not
 * beforehand.
 */
export const AddParts = ({ desk }: { desk: Desk }) => (
  <Fold title="NEUES TEIL HINZUFÜGEN" open={desk.memory.open} redraw={desk.redraw}>
    {() => (
      <div class={styles.pair}>
        {ADDS.map(([text, add, title]) => (
          <Button key={text} title={title} onClick={() => add(desk)}>
            {text}
          </Button>
        ))}
      </div>
    )}
  </Fold>
);

/**
 * The keys are what `wheel.group` holds, the values what is shown. `wheelParts` writes a chosen
 * group into field `g` of every part of the wheel.
 */
const WHEEL_GROUPS = { '': 'Gruppe: keine', rw: 'Hinterrad', fw: 'Vorderrad' } as const;

/**
 * The limits of the three fields are those to which `wheelParts` clamps as well: 2 to 300 cm, 1 to
 * 100 cm, 0 to 8 lines. Change them in both places, or a number shown here differs from the wheel
 * that is made.
 */
export function WheelMaker({ desk }: { desk: Desk }) {
  const { wheel, open } = desk.memory;
  return (
    <Fold title="RAD-GENERATOR (Ø cm · Breite cm · Speichenlinien)" open={open} redraw={desk.redraw}>
      {() => (
        <>
          <div class={styles.triple}>
            {(
              [
                ['diameter', 'Raddurchmesser (cm)', 2, 300],
                ['width', 'Reifenbreite (cm)', 1, 100],
                ['spokes', 'Speichenlinien (jede Linie = 2 Speichen, 0 = keine)', 0, 8],
              ] as const
            ).map(([field, title, min, max]) => (
              <NumberField
                key={field}
                {...{ title, min, max }}
                label={title}
                value={wheel[field]}
                onInput={(value) => {
                  // A write into this plain object is not noticed by Preact, hence the redraw
                  // after it.
                  wheel[field] = value;
                  desk.redraw();
                }}
              />
            ))}
          </div>
          <Row>
            <Choice
              label="Gruppe"
              options={WHEEL_GROUPS}
              value={wheel.group}
              onChange={(group) => {
                wheel.group = group;
                desk.redraw();
              }}
            />
            <Button onClick={() => addWheel(desk)}>+ Rad</Button>
          </Row>
          <Hint>{WHEEL_HINT}</Hint>
        </>
      )}
    </Fold>
  );
}

/** Of a part's row with the gap below it, px: for the mouse, and for a finger on its button. */
const ROW = 29;
const TOUCH_ROW = 41;

/**
 * No step is 0, so a lookup that gives something truthy means an arrow key.
 */
const STEPS = new Map([
  ['ArrowUp', -1],
  ['ArrowDown', 1],
]);

/**
 * The parts of the open model; of a long list only the rows in view are made. Its keys are those of lists of files:
 * arrows choose, with Shift a range, with Control they only go on to what the space bar then adds or takes off.
 */
export function PartList({ desk, entry }: { desk: Desk; entry: Entry }) {
  const { work, memory } = desk;
  const { selection } = work;
  // Full distance from row to row. The grid below gets it as height plus a gap of 1 (28 + 1 or 40
  // + 1), and the scrolling counts with the same number, so the two must agree.
  const pitch = desk.touch ? TOUCH_ROW : ROW;
  const list = useRef<HTMLDivElement>(null);
  /** The row that the keys have come to; another choice counts more. */
  const [reached, setReached] = useState({ row: -1, active: -1 });
  // A reached row holds only while the active part is still the one noted with it. With part 2
  // active, Control+Down gives row 3 and notes 2, so 3 counts; if part 7 is then picked in the
  // preview, 7 differs from 2 and the list goes to 7.
  const at = reached.active === selection.active ? reached.row : selection.active;
  // What was picked in the preview is found in the list as well.
  useEffect(() => {
    // Runs only when the row changes, so a redraw does not undo the user's own scrolling.
    const { scrollTop = 0, clientHeight = 0 } = list.current ?? {};
    const top = at * pitch;
    // The whole row must be in view. Row 20 at 29 px begins at 580; in a view from 0 to 300 it is
    // not seen, and the list scrolls to 580 - 150 = 430. Row -1 gives a negative top and scrolls
    // nothing.
    const isSeen = top >= scrollTop && top + pitch <= scrollTop + clientHeight;
    if (top >= 0 && !isSeen) list.current?.scrollTo(0, top - clientHeight / 2);
  }, [at]);
  // The place is kept with each part, because the choice consists of places in the whole list
  // while the grid makes only some rows.
  const rows = entry.model.parts.map((part, index) => ({ part, index }));

  function press(event: KeyboardEvent) {
    const step = STEPS.get(event.code);
    if (step) {
      const row = clamp(at + step, 0, rows.length - 1);
      // The multiple mode acts like a held Control key, here and in `choose`.
      const stays = event.ctrlKey || event.metaKey || memory.multiple;
      // Handing back the same selection object tells `go` to move on without choosing.
      go(row, stays ? selection : picked(selection, row, event.shiftKey ? 'range' : 'one'));
    } else if ((event.code === 'Space' || event.code === 'Enter') && at >= 0) choose(at, event);
    else return;
    // Reached only by keys handled above, which would otherwise scroll the list; others keep their
    // usual effect.
    event.preventDefault();
  }

  // Notes the row together with the active part to come. When part 4 is taken off [1, 4], part 1
  // becomes active, yet the keys stay at row 4.
  function go(row: number, next: Selection) {
    setReached({ row, active: next.active });
    if (next !== selection) work.select(next);
  }

  function choose(index: number, event: MouseEvent | KeyboardEvent) {
    // The list takes the focus, since a row is gone once it leaves the view. Without
    // `preventScroll` the page could jump at a click.
    list.current?.focus({ preventScroll: true });
    const toggle = event.ctrlKey || event.metaKey || memory.multiple;
    // A second plain click on the only chosen part takes the choice away. With Control and Shift
    // together, Control wins.
    const alone = selection.parts.length === 1 && selection.active === index;
    if (alone && !toggle && !event.shiftKey) go(index, NOTHING);
    else go(index, picked(selection, index, toggle ? 'toggle' : event.shiftKey ? 'range' : 'one'));
  }

  return (
    <div
      ref={list}
      class={styles.parts}
      role="listbox"
      aria-multiselectable
      aria-activedescendant={`part${at}`}
      tabIndex={0}
      onKeyDown={press}
    >
      <LongGrid items={rows} columns={1} height={pitch - 1} gap={1}>
        {({ part, index }) => (
          <div
            key={rowKey(part)}
            id={`part${index}`}
            class={styles.part}
            role="option"
            tabIndex={-1}
            aria-selected={selection.parts.includes(index)}
            data-reached={index === at}
            onClick={(event) => choose(index, event)}
          >
            <i style={{ background: desk.swatch(part.c) }} />
            <b>{partName(part)}</b>
            <small>{shapeName(part)}</small>
            <button
              type="button"
              tabIndex={-1}
              title="Teil löschen"
              onClick={(event) => {
                // Otherwise the click would go on to the row and choose a place in the list from
                // which the part was just removed.
                event.stopPropagation();
                removePart(desk, part);
              }}
            >
              ✕
            </button>
          </div>
        )}
      </LongGrid>
      {rows.length === 0 && <Hint>Noch keine Teile</Hint>}
    </div>
  );
}

/** What can be done to all chosen parts, and both clipboards. */
export function PartButtons({ desk }: { desk: Desk }) {
  const { work, memory } = desk;
  // Nothing chosen disables all that works on chosen parts; copying the whole model needs no
  // choice.
  const count = work.selection.parts.length;
  const copyTitle =
    'Die ausgewählten Teile in die Zwischenablage legen (Strg+C). Mehrere Teile: Strg+Klick, Umschalt+Klick oder Strg+A.';
  return (
    <>
      <div class={styles.pair}>
        <Button
          title="An: Teile antippen fügt sie zur Auswahl hinzu / entfernt sie (wie Strg+Klick)"
          aria-pressed={memory.multiple}
          onClick={() => {
            // `press` and `choose` read this at each event; the redraw is for the pressed look of
            // the button.
            memory.multiple = !memory.multiple;
            desk.redraw();
          }}
        >
          ☑ Mehrfach
        </Button>
        <Button onClick={() => selectAll(desk)}>Alle auswählen</Button>
      </div>
      <div class={styles.triple}>
        <Button disabled={count === 0} onClick={() => duplicate(desk)}>
          Duplizieren
        </Button>
        <Button disabled={count === 0} onClick={() => duplicate(desk, true)}>
          Spiegeln ⇋ X
        </Button>
        <Button
          kind="danger"
          title="Ausgewähltes Teil löschen (Entf)"
          disabled={count === 0}
          onClick={() => removeChosen(desk)}
        >
          Teil löschen
        </Button>
      </div>
      <div class={styles.pair}>
        <Button
          title={count > 0 ? `${copyTitle} Aktuell ausgewählt: ${count}` : copyTitle}
          disabled={!canCopy(desk) || count === 0}
          onClick={() => copyParts(desk)}
        >
          Auswahl kopieren
        </Button>
        <Button
          title={pastePartsTitle(desk)}
          disabled={!canPaste(desk, memory.partsClip)}
          onClick={() => pasteParts(desk)}
        >
          Auswahl einfügen
        </Button>
        <Button
          title="Alle Teile dieses Modells in die Zwischenablage legen"
          disabled={!canCopy(desk)}
          onClick={() => copyModel(desk)}
        >
          Modell kopieren
        </Button>
        <Button
          title={pasteModelTitle(desk)}
          disabled={!canPaste(desk, memory.modelClip)}
          onClick={() => pasteModel(desk)}
        >
          Modell einfügen
        </Button>
      </div>
    </>
  );
}
