/*
 * Shows the form of an item in the editor: its values, the death setting, its icon as the
 * inventory draws it, a template loader and the sliders for the icon's view. The saved view is
 * laid over the default of the item's kind, and each change writes a full view back into the model
 * through the desk's work. The pictures are drawn again from parts, view and maker when one of
 * these changes. Items whose parts are locked show those instead of the model's own and offer no
 * templates, but their view stays adjustable.
 */
import { useMemo } from 'preact/hooks';
import { createIconRenderer } from '../../models/iconRenderer';
import type { IconKind } from '../../models/itemKind';
import { viewFor } from '../../models/itemViews';
import { CAN_DESIGNS } from '../../models/paintTools';
import type { IconView, ModelKinds } from '../../models/types';
import { toNumber } from '../../sim/math';
import { CELL, cellSpan } from '../../ui/cellGrid';
import { Button } from '../../ui/controls';
import { isRarity } from '../../ui/rarity';
import rarities from '../../ui/rarity.module.css';
import { mayReplace } from './actions';
import type { ItemRow } from './data';
import type { Desk } from './desk';
import type { Entry } from './entries';
import { Axis, Choice, Hint, Label, Row } from './fields';
import { ICON_TEMPLATES, itemKindOf, partsInPicture, TEMPLATE_NAMES, templateFor } from './itemModels';
import { BoundForm, ItemValues } from './itemValues';
import styles from './modelEditor.module.css';
import { only } from './selection';

const START =
  'Startmodell in der Item-Farbe. Teile umbauen oder eine Vorlage laden, dann Speichern: ersetzt das Icon';
const FREE = 'Teile frei umbaubar, Speichern ersetzt das Icon für alle Spieler.';
/**
 * The first row that lists the item's kind gives the hint; a kind in no row gets OTHER_HINT.
 * Locked items never get here, as LOCKED_HINT is chosen before.
 */
const HINTS: readonly (readonly [kinds: readonly IconKind[], hint: string])[] = [
  [
    ['vehicle'],
    'Fahrzeug-Item: Startmodell ist das Fahrzeugmodell (Tab „Fahrzeuge“), hier frei umbaubar. Speichern ersetzt das Icon für alle Spieler. Das Fahrzeug in der Welt bleibt unverändert.',
  ],
  [
    ['can', 'cap'],
    `Spraydose/Düse: Startmodell in der Item-Farbe (Label und Kappe passen sich der Helligkeit an). Unter „Vorlage“ gibt es weitere Designs (${Object.values(CAN_DESIGNS).join(', ')} bzw. Skinny, Medium, Fat). ${FREE}`,
  ],
  [
    ['marker', 'ink'],
    `Marker/Tinte (ZORAR Dripper, Liquid Ink): Startmodell in der Item-Farbe (Flasche mit Tintenfenster und Filzspitze bzw. Tintenflasche mit Etikett). Startmodell des Droppers ist dein Tool-Modell (Tab „Tools“), aufrecht gestellt; unter „Vorlage“ gibt es zusätzlich die Standardflasche und die Tinte. ${FREE}`,
  ],
  [
    ['roller', 'bucket'],
    `Farbroller/Farbeimer: Startmodell in der Item-Farbe (Walze bzw. Farbband, Farbe und Deckel). Unter „Vorlage“ gibt es Roller (normal, breit) und Eimer (offen, mit Deckel). ${FREE}`,
  ],
  [
    ['ammo', 'junk', 'backpack', 'armor', 'helmet'],
    `${START} für alle Spieler. Ohne eigenes Icon-Modell folgt das Icon dem Modell am Charakter (Tabs Rucksäcke/Hoodies/Caps); das Modell am Charakter bleibt beim Speichern hier unverändert.`,
  ],
];
const LOCKED_HINT =
  'Waffen-Item: Das Icon wird automatisch aus dem Waffenmodell gebaut. Hier stellst du nur die Ansicht ein.';
const OTHER_HINT =
  'Ohne gespeichertes Modell zeigt das Inventar das alte Symbol. Baue ein Modell und speichere, dann ersetzt es das Symbol.';

const DEGREES = { step: 1, unit: '°' };
/**
 * The model stores fractions and the form shows percent: a zoom from 0.4 to 2.5 reads as 40 to
 * 250, a shift of 0.5 as 50.
 */
const PERCENT = { scale: 100, step: 1, unit: '%' };
/**
 * The first value names the field of the view that the slider reads and writes. Pitch has half the
 * range of the other two turns.
 */
const TURNS = [
  ['yaw', 'Y', { min: -180, max: 180, ...DEGREES }],
  ['pitch', 'X', { min: -90, max: 90, ...DEGREES }],
  ['roll', 'Z', { min: -180, max: 180, ...DEGREES }],
] as const;
const SHIFTS = [
  ['zoom', '%', { min: 0.4, max: 2.5, ...PERCENT }],
  ['x', 'X', { min: -0.5, max: 0.5, ...PERCENT }],
  ['y', 'Y', { min: -0.5, max: 0.5, ...PERCENT }],
] as const;

/** An item: its values, and the picture that its model gives. */
export function ItemForm({ desk, entry }: { desk: Desk; entry: Entry }) {
  const { item } = entry;
  // The check has a component of its own, so everything below can count on an item.
  if (!item) return <Hint>Item nicht gefunden.</Hint>;
  return <KnownItemForm {...{ desk, entry, item }} />;
}

function KnownItemForm({ desk, entry, item }: { desk: Desk; entry: Entry; item: ItemRow }) {
  const { work, data } = desk;
  const model = entry.model as ModelKinds['item'];
  const kind = itemKindOf(data, item);
  // Fields missing in the saved view fall back to the default of the kind, one by one; without a
  // saved view the default stands alone.
  const view = { ...viewFor(kind), ...model.view };
  // Takes the entry from the work when it is called, not the one this form was drawn with, so that
  // a newer state of the model isn't overwritten. The view passed in replaces the old one whole,
  // so callers spread the current view first.
  const setView = (next: IconView, gesture?: string) => {
    const changed: ModelKinds['item'] = { ...work.entry!.model, view: next };
    work.setModel(changed, gesture);
  };
  const rows = (fields: typeof TURNS | typeof SHIFTS) =>
    fields.map(([field, label, range]) => (
      <Axis
        key={field}
        {...{ label, ...range }}
        value={view[field]}
        onInput={(value) => {
          // The gesture name holds the field, so one drag on yaw is one undo step while a move to
          // pitch starts another. Letting go ends the gesture; a second drag on the same slider is
          // then a new step.
          setView({ ...view, [field]: value }, `view ${field}`);
          // Only these two turn the preview along; roll, zoom and shifts leave it where it is.
          if (field === 'yaw' || field === 'pitch') desk.faceView();
        }}
        onEnd={work.endGesture}
      />
    ));
  return (
    <>
      <ItemValues {...{ desk, entry, item }} />
      <BoundForm {...{ desk, entry, item }} />
      <Label>ICON-VORSCHAU (so sieht es im Inventar aus)</Label>
      <Pictures {...{ desk, entry, item }} />
      <Hint>
        {entry.lockedParts ? LOCKED_HINT : (HINTS.find(([kinds]) => kinds.includes(kind))?.[1] ?? OTHER_HINT)}
      </Hint>
      {!entry.lockedParts && <TemplateForm key={entry.code} {...{ desk, item }} />}
      <Label>ICON-ANSICHT · DREHEN (Grad)</Label>
      {rows(TURNS)}
      <Label>ZOOM (%) · VERSCHIEBEN (%)</Label>
      {rows(SHIFTS)}
      <Row>
        <Button
          title="Dreh das Modell in der Vorschau so, wie das Icon aussehen soll, und klick hier"
          onClick={() => setView({ ...view, ...desk.viewNow() })}
        >
          Ansicht aus 3D-Vorschau übernehmen
        </Button>
        <Button
          onClick={() => {
            // Stores the plain default of the kind, with no gesture and so as a step of its own,
            // then turns the preview to match.
            setView(viewFor(kind));
            desk.faceView();
          }}
        >
          Zurücksetzen
        </Button>
      </Row>
    </>
  );
}

function TemplateForm({ desk, item }: { desk: Desk; item: ItemRow }) {
  const { work, data } = desk;
  // One object for as long as the form is mounted, changed in place when another template is
  // picked. The parent gives the form the entry's code as key, so another item mounts it anew and
  // starts at its own template.
  const chosen = useMemo(() => ({ key: templateFor(data, item) }), []);

  // Replaces all parts of the model with the chosen template, provided mayReplace agrees. The
  // choice and the item are read after that wait, so they are the ones that hold at that moment.
  async function load() {
    if (!(await mayReplace(desk, 1, 'die Vorlage', 'Vorlage laden'))) return;
    const parts = ICON_TEMPLATES.get(chosen.key)?.[1](data, work.entry?.item);
    if (!parts) return;
    // Parts and selection change together, since a selection made among the old parts would point
    // at others. The first new part becomes the chosen one.
    work.arrange({ parts, selection: only(0) });
    desk.resetView();
  }

  return (
    <>
      <Label>VORLAGE</Label>
      <div class={styles.line}>
        <Choice
          label="Vorlage"
          options={Object.fromEntries(TEMPLATE_NAMES)}
          value={chosen.key}
          onChange={(key) => {
            chosen.key = key;
            desk.redraw();
          }}
        />
        <Button onClick={load}>Vorlage laden</Button>
      </div>
    </>
  );
}

/**
 * Shared by all pictures and created once, when the module loads.
 */
const renderer = createIconRenderer();
/** px */
const WIDEST = 220;

/** The picture in one cell of the inventory, and in its own size. */
function Pictures({ desk, entry, item }: { desk: Desk; entry: Entry; item: ItemRow }) {
  const { parts, view } = entry.model as ModelKinds['item'];
  // Locked parts win over the model's own, so such an item shows them whatever its model holds.
  const shown = entry.lockedParts ?? parts;
  // A missing or zero size counts as one cell; the divisions and canvas sizes below need more than
  // 0.
  const [w, h] = [toNumber(item.w, 1) || 1, toNumber(item.h, 1) || 1];
  const { manufacturer, maker } = item;
  // The item itself isn't in the list, because every edit of a value makes a new one. Typing a
  // name therefore doesn't draw the icon again, while a new maker does.
  const inputs = [shown, view, entry.accent, manufacturer, maker, desk.data];
  const spec = useMemo(
    () => ({ parts: partsInPicture(desk.data, item, shown), acc: entry.accent, view }),
    [...inputs, desk.memory.logos],
  );
  const small = useMemo(() => renderer.draw(spec, 1, 1), [spec]);
  // An item of a single cell would only repeat the small picture, so it gets no second one.
  const large = useMemo(() => (w * h > 1 ? renderer.draw(spec, w, h) : null), [spec, w, h]);
  const [width, height] = [cellSpan(w), cellSpan(h)];
  // Wide pictures shrink to WIDEST and small ones are never enlarged. A width of 440 gives 0.5,
  // and the height shrinks by the same factor.
  const scale = Math.min(1, WIDEST / width);
  // An unknown rarity takes the frame of "common" instead of a class that doesn't exist.
  const look = `${styles.picture} ${rarities[isRarity(item.rarity) ? item.rarity : 'common']}`;
  return (
    <div class={styles.pictures}>
      <div class={look} style={{ width: `${CELL}px`, height: `${CELL}px` }}>
        {small && <img src={small} alt="" />}
      </div>
      {w * h > 1 && (
        <div class={look} style={{ width: `${width * scale}px`, height: `${height * scale}px` }}>
          {large && <img src={large} alt="" />}
        </div>
      )}
    </div>
  );
}
