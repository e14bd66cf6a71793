/*
 * Turns clicks and drags on the preview into changes of the open model's parts, following the
 * settings in memory.deco. A click either adds the parts of a sticker or gives existing parts a
 * pattern, depending on the mode. A drag runs as start, move and end, and lays blobs at a minimum
 * spacing until the pointer lifts, the brush goes off or the part limit is reached. Screen
 * positions are resolved through the hit function handed in, and all changes go through work,
 * which keeps them undoable.
 */
import { MAX_PARTS, type Part } from '../../models/types';
import { blobPart, nextLayer, type SurfacePoint, stampParts } from './decals';
import { type Desk, rememberColor } from './desk';
import { appended, changedParts, TOO_MANY } from './partOps';
import type { Hit } from './preview/preview';

export interface Decorator {
  brushIsOn(): boolean;
  click(x: number, y: number): void;
  start(x: number, y: number): void;
  move(x: number, y: number): void;
  end(): void;
}

/** Least distance between two blobs, m. */
const LEAST_STEP = 0.003;
/** Two clicks within this time (ms) and distance (px) are a double click. */
const DOUBLE_MS = 500;
const DOUBLE_PX = 5;

/** What clicks and drags on the model do while the decorating tool is on. */
export function createDecorator(
  desk: Desk,
  hit: (x: number, y: number, through: boolean) => Hit | undefined,
): Decorator {
  const { work, memory } = desk;
  // Held for the decorator's whole life, so settings must be changed inside this object; replacing
  // memory.deco would leave the old values in use here.
  const { deco } = memory;
  // Minus infinity makes the time difference infinite for the first click, so it can never count
  // as the second half of a double click.
  let stamped = { x: 0, y: 0, at: Number.NEGATIVE_INFINITY };
  // Undefined when no stroke is running. last is where the latest blob landed, placed counts the
  // blobs, and full records that the part limit stopped the stroke.
  let stroke: { last?: SurfacePoint; placed: number; full?: boolean } | undefined;

  const editable = () => work.entry !== undefined && !work.entry.lockedParts;
  // Read anew for each change, since the previous one may have put a new list in place. Callers
  // must have checked editable first, as there may be no entry.
  const parts = () => work.entry!.model.parts;
  const brushIsOn = () => deco.on && deco.mode === 'brush' && editable();

  function stamp(x: number, y: number) {
    const now = performance.now();
    // The second half of a double click would lay another sticker on the first.
    if (now - stamped.at < DOUBLE_MS && Math.hypot(x - stamped.x, y - stamped.y) < DOUBLE_PX) return;
    const at = hit(x, y, false);
    if (!at) {
      desk.note('Dort ist kein Teil – tippe direkt auf das Modell, um den Aufkleber zu setzen.', false);
      return;
    }
    // Checked before anything is arranged, so a sticker that would exceed the part limit is
    // refused as a whole.
    const added = appended(parts(), stampParts(at, deco.form, deco.size, deco.color, deco.roll));
    if (!added) return desk.note(TOO_MANY, false);
    work.arrange(added);
    // Set only after success: a click that missed the model or hit the limit does not block a
    // quick second try at the same spot.
    stamped = { x, y, at: now };
    rememberColor(memory, deco.color);
    desk.note(
      'Aufkleber gesetzt – unten anpassbar, Strg+Z macht es rückgängig. Weitere Stellen antippen oder Modus ausschalten.',
    );
  }

  function fill(x: number, y: number) {
    const at = hit(x, y, true);
    if (!at) return desk.note('Dort ist kein Teil – tippe direkt auf das Modell.', false);
    const chosen = work.selection.parts;
    // With parts 2 and 5 chosen, tapping 5 fills both, while tapping 7 fills only 7 and ignores
    // the selection.
    const targets = chosen.length > 1 && chosen.includes(at.index) ? chosen : [at.index];
    // Drawn once per tap, so all targets share a seed, and tapping again with the same settings
    // can give another arrangement.
    const seed = Math.floor(Math.random() * 99999);
    const { pattern, palette, size, density } = deco;
    work.setParts(
      changedParts(parts(), targets, ({ cm: _, ...part }): Part => {
        if (pattern === 'none') return part;
        // Rounds to four decimals, so slider arithmetic leaves no long fractions in the part:
        // 0.12344 becomes 0.1234.
        const [z, d] = [size, density].map((value) => Math.round(value * 1e4) / 1e4);
        return { ...part, cm: { p: pattern, c: [...palette], z, d, s: seed } };
      }),
    );
    if (pattern === 'none') return desk.note(`Muster von ${targets.length} Teil(en) entfernt.`);
    for (const color of palette) rememberColor(memory, color);
    desk.note(`Muster auf ${targets.length} Teil(e) gelegt – Strg+Z macht es rückgängig.`);
  }

  function move(x: number, y: number) {
    if (!stroke) return;
    // The mode, the switch or the entry can change in mid-stroke; ending here still closes the
    // gesture and reports what was placed.
    if (!brushIsOn()) return end();
    const at = hit(x, y, true);
    if (!at) return;
    // At size 0.04 and gap 0.6 blobs lie at least 0.024 m apart. At size 0.005 and gap 0.2 the
    // product is only 0.001, so LEAST_STEP applies and spares the part limit.
    const step = Math.max(LEAST_STEP, deco.size * deco.gap);
    const from = stroke.last?.point;
    if (from && Math.hypot(...at.point.map((value, axis) => value - from[axis])) < step) return;
    const colors = deco.oneColor ? [deco.color] : deco.palette;
    const brush = { form: deco.brush, size: deco.size, vary: deco.vary, colors };
    // Adding placed gives each blob of the stroke its own layer: starting from layer 3, the blobs
    // get 3, 4 and 5.
    const added = appended(parts(), [blobPart(at, brush, deco.layer + stroke.placed)]);
    if (!added) {
      stroke.full = true;
      return end();
    }
    // The whole stroke is one step for undo.
    work.setParts(added.parts, 'brush');
    // Only a placed blob moves the reference point. Skipped moves add up until the distance from
    // the last blob reaches the step, however slowly the pointer goes.
    stroke.last = at;
    stroke.placed++;
  }

  function end() {
    if (!stroke) return;
    const { placed, full } = stroke;
    // Cleared first, and further moves return at once. When the limit ends a stroke early, the
    // later end from lifting the pointer finds nothing to do and shows no second message.
    stroke = undefined;
    work.endGesture();
    deco.layer = nextLayer(deco.layer, placed);
    // Waits for the end of the stroke and skips one that placed nothing, so a miss leaves the
    // recent colours alone. From a palette all colours are remembered, used or not.
    for (const color of placed === 0 ? [] : deco.oneColor ? [deco.color] : deco.palette)
      rememberColor(memory, color);
    const done = `${placed} Pinselkleckse gesetzt – Strg+Z macht den ganzen Strich rückgängig.`;
    const limit = `Teile-Limit erreicht (${MAX_PARTS}). Größeren Pinsel/Abstand nehmen oder Teile löschen.`;
    if (full) desk.note(placed > 0 ? `${done} ${limit}` : limit, false);
    else if (placed > 0) desk.note(done);
  }

  return {
    brushIsOn,
    click(x, y) {
      // Covers stamp and fill, which both read the entry's parts without checking. In brush mode a
      // click does nothing, because painting comes through start and move.
      if (!editable()) return;
      if (deco.mode === 'stamp') stamp(x, y);
      else if (deco.mode === 'pattern') fill(x, y);
    },
    start(x, y) {
      // The first move runs straight away with no last point, so a press without dragging already
      // places one blob if it hits the model.
      stroke = { placed: 0 };
      move(x, y);
    },
    move,
    end,
  };
}
