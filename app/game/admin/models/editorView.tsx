/*
 * Lays out the model editor: the entry list, the preview with its bars, and the column for parts
 * and values. The view keeps no state of its own; it draws from the desk, the props and the sides
 * object, and hands user actions back through callbacks or straight to the desk's work. After a
 * change outside the props, such as in desk.memory, someone must call desk.redraw for it to show.
 * The canvas is created elsewhere and placed into the preview by a ref. What the right column
 * offers depends on the open entry: its kind, whether its parts are locked and whether a skin is
 * being edited.
 */
import { useMemo } from 'preact/hooks';
import { Button, NoticeLine } from '../../ui/controls';
import type { Notice } from '../../ui/notice';
import { duplicate, removeChosen } from './actions';
import type { EditKind, EditorData } from './data';
import { DecoForm } from './decoForm';
import type { Desk } from './desk';
import type { Entry } from './entries';
import { EntryList } from './entryList';
import { Hint } from './fields';
import { GroupEditor } from './groupEditor';
import { InsertBuiltIn } from './insertBuiltIn';
import { ItemForm } from './itemForm';
import styles from './modelEditor.module.css';
import { NewEntry } from './newEntry';
import { PartEditor } from './partEditor';
import { AddParts, PartButtons, PartList, WheelMaker } from './partList';
import type { ViewSettings } from './preview/viewSettings';
import { PropForm } from './propForm';
import { fineWheel } from './scrub';
import type { Side, Sides } from './sides';
import { Skins } from './skins';
import { ToolForm } from './toolForm';
import { VehicleForm } from './vehicleForm';
import { ViewBar } from './viewBar';
import { BackpackForm, CapForm, CharacterForm, HoodieForm } from './wornForms';

/**
 * Everything the view cannot decide itself comes in here. The whole set is also spread into
 * TopBar, which picks what it needs, so a renamed prop has to be followed there as well.
 */
interface EditorViewProps {
  desk: Desk;
  /**
   * Undefined while the models are still loading. The welcome text then says so, and the right
   * column shows no parts even if an entry were set.
   */
  data: EditorData | undefined;
  /**
   * Decides the list and the delete and reset rules of the top bar. The right column goes by
   * entry.kind instead.
   */
  kind: EditKind;
  search: string;
  /** The form of a new entry is open. */
  creating: boolean;
  /**
   * Controls the unsaved label in the bar; the star on the save button follows work.dirty.
   */
  dirty: boolean;
  notice: Notice;
  settings: Readonly<ViewSettings>;
  sides: Sides;
  /**
   * A ready-made element that JSX does not render. It is prepended to the preview box, so the tabs
   * and the quick bar follow it in the DOM.
   */
  canvas: HTMLCanvasElement;
  /** The line that explains mouse, keys or fingers. */
  helpShown: boolean;
  onHelp(): void;
  onKind(kind: EditKind): void;
  onSearch(text: string): void;
  onOpen(code: string): void;
  onNew(): void;
  onFormClose(): void;
  onSave(): void;
  onReset(): void;
  onDelete(): void;
  onClose(): void;
  onView(yaw: number, pitch: number): void;
  onSettings(settings: Partial<ViewSettings>): void;
}

const MOUSE_HELP =
  'Linke Taste halten = drehen · rechte/mittlere Taste halten = verschieben · Mausrad = zoomen · Teil anklicken = auswählen · Strg+Klick / Umschalt+Klick = mehrere Teile als Gruppe · Strg+A = alle · Entf = Teil(e) löschen · Strg+Z = zurück · Achsen: rot = X, grün = Y (oben), blau = Z · der Pfeil zeigt in plus-Richtung';
/**
 * Replaces MOUSE_HELP when sides.touch is set. The button that toggles the help is also offered
 * only then.
 */
const TOUCH_HELP =
  'Ein Finger = drehen · zwei Finger = verschieben und zoomen (Pinch) · Teil antippen = auswählen · mehrere Teile: „Mehrfach“ einschalten und antippen · leere Fläche antippen = Auswahl aufheben · Beschriftung X/Y/Z neben den Reglern seitlich ziehen = Wert verschieben (dabei nach unten wegziehen = fein) · Listen mit den Laschen am Rand ein-/ausklappen · Achsen: rot = X, grün = Y (oben), blau = Z';

/** The editor's three columns: what there is, the model, and its parts. */
export function EditorView(props: EditorViewProps) {
  const { desk, data, kind, sides, canvas, notice, search } = props;
  const { entry } = desk.work;
  // Stable, so that the canvas stays in its place.
  const holdCanvas = useMemo(() => (box: HTMLElement | null) => box?.prepend(canvas), [canvas]);
  // Kept stable for the same reason as holdCanvas: a new function on each render would make Preact
  // detach and attach the ref again, and fineWheel would run on the same element each time.
  const listen = useMemo(
    () => (root: HTMLElement | null) => {
      // Preact calls the ref with null when the element goes away, hence the check.
      if (root) fineWheel(root);
    },
    [],
  );
  return (
    <div class={styles.editor} ref={listen} data-narrow={sides.narrow} data-touch={sides.touch}>
      <aside class={styles.left} data-hidden={!sides.isShown('left')}>
        <EntryList
          {...{ data, kind, entry, search }}
          {...{ onKind: props.onKind, onSearch: props.onSearch, onOpen: props.onOpen, onNew: props.onNew }}
          form={props.creating && <NewEntry key={kind} desk={desk} kind={kind} onClose={props.onFormClose} />}
        />
      </aside>
      <main class={styles.middle}>
        <TopBar {...props} entry={entry} />
        <div class={styles.preview} ref={holdCanvas}>
          <EdgeTab side="left" sides={sides} />
          <EdgeTab side="right" sides={sides} />
          {sides.touch && <QuickBar desk={desk} sides={sides} />}
          {!entry && (
            <div class={styles.welcome}>
              <b>{data ? 'Links ein Modell wählen' : 'Modelle werden geladen …'}</b>
            </div>
          )}
        </div>
        <ViewBar
          work={desk.work}
          settings={props.settings}
          help={sides.touch ? { shown: props.helpShown, toggle: props.onHelp } : undefined}
          onView={props.onView}
          onChange={props.onSettings}
        />
        <NoticeLine notice={notice} />
        {props.helpShown && <p class={styles.help}>{sides.touch ? TOUCH_HELP : MOUSE_HELP}</p>}
      </main>
      <aside class={styles.right} data-hidden={!sides.isShown('right')}>
        <h2>{entry?.lockedParts ? 'TEILE (aus dem Waffenmodell)' : 'TEILE'}</h2>
        {entry && data ? (
          <Parts key={desk.work.opening} {...{ desk, entry }} />
        ) : (
          <Hint>Kein Modell geöffnet.</Hint>
        )}
      </aside>
      {sides.narrow && (sides.isShown('left') || sides.isShown('right')) && (
        <div class={styles.scrim} onClick={sides.hideAll} />
      )}
    </div>
  );
}

/**
 * Save, reset, delete and close for the open entry. Whether reset and delete appear at all depends
 * on the kind and code; whether they can be pressed depends on the request in flight, the skin and
 * what the data holds. The two are kept apart, so a built-in model can show a disabled delete
 * button whose title explains why.
 */
function TopBar({
  desk,
  data,
  dirty,
  entry,
  kind,
  onSave,
  onReset,
  onDelete,
  onClose,
}: EditorViewProps & { entry?: Entry }) {
  const { busy, work } = desk;
  const code = entry?.code;
  // An entry without a code has not been created on the server yet. No entry at all is not new, so
  // the save button then keeps its normal text and is merely disabled.
  const isNew = entry !== undefined && code === undefined;
  // The lookups here and in hasOwn need a code and loaded data; without either they give false.
  const isBuiltIn = code !== undefined && Boolean(data?.builtin.get(kind)?.includes(code));
  // Enables the reset: without a stored model under this code there is nothing to go back from.
  const hasOwn = code !== undefined && Boolean(data?.models[kind].has(code));
  // The character tab with nothing open counts as the player too, so no delete button appears
  // there before a choice is made.
  const isPlayer = kind === 'character' && (!entry || code === 'default');
  // Vehicles and the player never get the button. An item gets it only while it is new or when its
  // code starts with 'item_'; other kinds, such as props, get it in any case.
  const mayDelete =
    kind !== 'vehicle' && !isPlayer && (kind !== 'item' || isNew || Boolean(code?.startsWith('item_')));
  // Props have no reset, and neither has an open character other than 'default'. With the
  // character tab empty the button shows, but stays disabled because hasOwn is false.
  const mayReset = kind !== 'prop' && !(kind === 'character' && entry && code !== 'default');
  return (
    <header class={styles.bar}>
      <h1>
        <span>MODELL-EDITOR</span>
        {entry && <b> · {entry.name}</b>}
        {entry?.skin && <b> · SKIN: {entry.skin.name}</b>}
      </h1>
      {dirty && (
        <span class={styles.unsaved} title="Nicht gespeichert">
          Nicht gespeichert
        </span>
      )}
      <Button kind="main" disabled={!entry || busy} onClick={onSave}>
        {isNew ? 'Neu anlegen' : work.dirty ? 'Speichern *' : 'Speichern'}
      </Button>
      {mayReset && (
        <Button disabled={!hasOwn || busy || entry?.skin !== undefined} onClick={onReset}>
          Auf Standard
        </Button>
      )}
      {mayDelete && (
        <Button
          kind="danger"
          disabled={!entry || busy || isBuiltIn || entry.skin !== undefined}
          title={
            isBuiltIn
              ? 'Eingebaute Modelle lassen sich nicht löschen (nur „Auf Standard“)'
              : isNew
                ? 'Neues, ungespeichertes Modell verwerfen'
                : 'Dieses Modell samt Item löschen'
          }
          onClick={onDelete}
        >
          Löschen
        </Button>
      )}
      <Button onClick={onClose}>Schließen (F4)</Button>
    </header>
  );
}

/** The right column: everything about the parts, then what only this kind has. */
function Parts({ desk, entry }: { desk: Desk; entry: Entry }) {
  // Selection decides the editor below: several parts open GroupEditor, a single one PartEditor,
  // none the hint. Both editors are keyed by the indices, for instance '2,5', so choosing other
  // parts mounts a fresh editor and no half-typed input carries over to the wrong part.
  const { selection } = desk.work;
  // Undefined when active points at no part, which leads to the hint instead of an editor.
  const part = entry.model.parts[selection.active];
  // The helicopter is a vehicle as well, but gets no wheel maker.
  const isCar = entry.kind === 'vehicle' && entry.code !== 'heli';
  return (
    <>
      {!entry.lockedParts && (
        <>
          <AddParts desk={desk} />
          {entry.kind === 'prop' && <InsertBuiltIn desk={desk} />}
          {isCar && <WheelMaker desk={desk} />}
          <PartList {...{ desk, entry }} />
          <PartButtons desk={desk} />
        </>
      )}
      <Skins {...{ desk, entry }} />
      {!entry.lockedParts && (
        <>
          <DecoForm desk={desk} />
          <section class={styles.form}>
            {selection.parts.length > 1 ? (
              <GroupEditor key={selection.parts.join()} {...{ desk, entry }} />
            ) : part ? (
              <PartEditor key={selection.active} {...{ desk, entry, part }} />
            ) : (
              <Hint>
                Kein Teil ausgewählt. Klicke ein Teil in der Liste oder in der Vorschau an, oder füge oben ein
                neues hinzu.
              </Hint>
            )}
          </section>
        </>
      )}
      {/* They belong to the thing: saving its skin does not carry them. */}
      {!entry.skin && (
        <section class={styles.form}>
          <Extras {...{ desk, entry }} />
        </section>
      )}
    </>
  );
}

/**
 * Looked up by entry.kind without a fallback, so a new kind needs its form added here.
 */
const EXTRAS = {
  tool: ToolForm,
  prop: PropForm,
  character: CharacterForm,
  armor: HoodieForm,
  helmet: CapForm,
  vehicle: VehicleForm,
  item: ItemForm,
  backpack: BackpackForm,
} as const;

function Extras(props: { desk: Desk; entry: Entry }) {
  // The capital letter matters: JSX would take a lower-case name for an HTML tag. Another kind
  // yields another component, so Preact mounts its form afresh.
  const Form = EXTRAS[props.entry.kind];
  return <Form {...props} />;
}

/**
 * Each triple holds the tooltip, the text while the column is hidden and the text while it is
 * shown; EdgeTab unpacks them by position.
 */
const EDGES = {
  left: ['Modell-Liste ein-/ausklappen', 'MODELLE ›', '‹'],
  right: ['Teile und Werte ein-/ausklappen', '‹ TEILE', '›'],
} as const;

function EdgeTab({ side, sides }: { side: Side; sides: Sides }) {
  const [title, hidden, shown] = EDGES[side];
  // Taken once per render and used for the text, the data attribute and the click, which asks for
  // the opposite state.
  const isShown = sides.isShown(side);
  return (
    <button
      type="button"
      class={styles.edge}
      data-side={side}
      data-hidden={!isShown}
      title={title}
      onClick={() => sides.show(side, !isShown)}
    >
      {isShown ? shown : hidden}
    </button>
  );
}

/** What fingers need most, over the preview. */
function QuickBar({ desk, sides }: { desk: Desk; sides: Sides }) {
  const { work, memory } = desk;
  const { chosen } = work;
  // Returns a handler, so the column's state is read at the moment of the tap and not when the bar
  // was drawn.
  const toggle = (side: Side) => () => sides.show(side, !sides.isShown(side));
  const none = chosen.length === 0;
  // Several parts give a count. A single one gives its own name or, lacking one, its position
  // counted from one, so active 0 reads 'Teil 1'. With nothing chosen the value is meaningless,
  // and the bar leaves it out.
  const name =
    chosen.length > 1
      ? `${chosen.length} Teile gewählt`
      : chosen[0]?.n || `Teil ${work.selection.active + 1}`;
  return (
    <div class={styles.quick}>
      <Button title="Modell-Liste öffnen" onClick={toggle('left')}>
        ☰ Modelle
      </Button>
      <Button title="Rückgängig" disabled={!work.canUndo} onClick={work.undo}>
        ↶
      </Button>
      <Button title="Wiederholen" disabled={!work.canRedo} onClick={work.redo}>
        ↷
      </Button>
      <Button
        title="Mehrfach-Auswahl: Teile antippen fügt sie zur Auswahl hinzu"
        aria-pressed={memory.multiple}
        disabled={!work.entry || work.entry.lockedParts !== undefined}
        onClick={() => {
          // Kept in memory and not in the entry, so multiple selection stays on when another model
          // is opened, until it is tapped off.
          memory.multiple = !memory.multiple;
          desk.redraw();
        }}
      >
        ☑ Mehrfach
      </Button>
      <Button title="Ausgewähltes Teil duplizieren" disabled={none} onClick={() => duplicate(desk)}>
        Duplizieren
      </Button>
      <Button
        kind="danger"
        title="Ausgewählte Teile löschen"
        disabled={none}
        onClick={() => removeChosen(desk)}
      >
        Löschen
      </Button>
      <Button title="Teile und Werte öffnen" onClick={toggle('right')}>
        ⚙ Teile
      </Button>
      {!none && <b>{name}</b>}
    </div>
  );
}
