import { motifOf } from '../../app/game/graffiti/gearItems';
import { fromB64, packStrokes, STICKER_SIZES, toB64, unpackStrokes } from '../../app/game/graffiti/motif';
import { decodeStrokeStandalone, validateStroke } from '../../app/game/paint/StrokeCodec';
import type { Message } from '../../app/game/wire';
import type { OwnedStack } from '../belongings';
import { numberIn, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { countersFamily } from './counters';
import { inventoryFamily } from './inventory';
import { type Motif, paintFamily } from './paint';

const MAX_DESIGNS = 12;
const MAX_STROKES = 500;
const MAX_BYTES = 150_000;
/** Points of one stroke. */
const MAX_POINTS = 64;
const MAX_NAME = 24;

interface Grid {
  cols: number;
  rows: number;
  copies: number;
}

const grid = (cols: number, rows: number): Grid => ({ cols, rows, copies: cols * rows });
const SHEET = grid(2, 3);
/** Small stickers: more on a sheet. By the edge in metres. */
const SHEETS: Readonly<Record<string, Grid>> = { '0.08': grid(4, 6), '0.12': grid(3, 4) };

interface Design extends Motif {
  id: number;
  name: string;
  strokes: number;
  /** Of its prints; none since it was changed. */
  art?: number;
}

/** The machines of the hideout: designs are drawn, printed on paper and cut into stickers. */
export function stickersFamily(game: Game): Family {
  const counters = game.use(countersFamily);
  const inventory = game.use(inventoryFamily);
  const paint = game.use(paintFamily);
  /** By account. */
  const shelves = new Map<string, Design[]>();
  let lastDesign = 0;

  function shelfOf({ name }: Player): Design[] {
    const shelf = shelves.get(name) ?? [];
    shelves.set(name, shelf);
    return shelf;
  }

  const designOf = (player: Player, { did }: Message) => shelfOf(player).find(({ id }) => id === did);
  const answer = (player: Player, a: string, fields: object) => player.send({ ...fields, t: 'npc', a });

  function designs(player: Player) {
    return shelfOf(player).map(({ id, name, strokes, data, srcM }) => ({
      ...{ id, name, strokes, sizeM: srcM },
      bytes: fromB64(data).length,
    }));
  }

  const studio = (player: Player) => ({
    designs: designs(player),
    sizes: STICKER_SIZES,
    ...{ max: MAX_DESIGNS, maxStrokes: MAX_STROKES, maxBytes: MAX_BYTES },
  });

  function save(player: Player, message: Message) {
    const shelf = shelfOf(player);
    const known = designOf(player, message);
    const name = textOf(message, 'name', MAX_NAME).trim() || 'Design';
    const srcM = numberIn(message, 'sizeM', 0.01, 1);
    const strokes = readDesign(textOf(message, 'data', 2 * MAX_BYTES));
    if (!strokes) return counters.err(player, 'This design cannot be saved');
    if (!known && shelf.length >= MAX_DESIGNS)
      return counters.err(player, `You can keep ${MAX_DESIGNS} designs. Delete one first.`);
    if (srcM !== known?.srcM && !STICKER_SIZES.includes(srcM))
      return counters.err(player, 'Stickers do not come in this size');
    const design = { id: known?.id ?? ++lastDesign, name, srcM, strokes: strokes.length };
    const saved: Design = { ...design, data: toB64(packStrokes(strokes)) };
    if (known) shelf[shelf.indexOf(known)] = saved;
    else shelf.push(saved);
    answer(player, 'sd_saved', { did: saved.id, ...studio(player) });
  }

  function load(player: Player, message: Message) {
    const design = designOf(player, message);
    if (!design) return counters.err(player, 'This design is gone');
    const { id, name, srcM, data } = design;
    answer(player, 'sd_data', { did: id, name, sizeM: srcM, data });
  }

  counters.serve('sticker_pc', {
    dialog: studio,
    wishes: {
      sd_save: save,
      sd_load: load,
      sd_del(player, message) {
        const design = designOf(player, message);
        if (design) shelfOf(player).splice(shelfOf(player).indexOf(design), 1);
        answer(player, 'sd_list', studio(player));
      },
    },
  });

  const papers = (player: Player) => inventory.of(player).packed('sticker_paper');
  const paperOf = (player: Player) => papers(player).reduce((sum, { qty }) => sum + qty, 0);

  counters.serve('sticker_printer', {
    dialog: (player) => ({ designs: designs(player), paper: paperOf(player), sheet: SHEET, sheets: SHEETS }),
    wishes: {
      sd_load: load,
      sp_print(player, message) {
        const design = designOf(player, message);
        if (!design) return counters.err(player, 'This design is gone');
        const [paper] = papers(player);
        if (!paper) return counters.err(player, 'You have no Sticker Paper');
        const { id, name, data, srcM } = design;
        design.art ??= paint.addMotif({ name, data, srcM });
        const sheet = { paint: `stk:${design.art}`, label: name };
        if (!inventory.of(player).exchange(paper, 'sticker_sheet', 1, sheet))
          return counters.err(player, 'No room in your inventory');
        inventory.tell(player);
        answer(player, 'sp_done', { did: id, name, copies: gridOf(srcM).copies, paper: paperOf(player) });
      },
    },
  });

  function sheetOf(stack: OwnedStack) {
    const motif = paint.motif(motifOf(stack));
    if (!motif) return undefined;
    const { cols, rows, copies } = gridOf(motif.srcM);
    const fields = { iid: stack.id, name: stack.label ?? '', copies, left: copies, cols, rows };
    return { fields: { ...fields, sizeM: motif.srcM }, motif };
  }

  const sheets = (player: Player) =>
    inventory
      .of(player)
      .packed('sticker_sheet')
      .flatMap((stack) => sheetOf(stack)?.fields ?? []);

  /** A sheet in the player's backpack. */
  function ownSheet(player: Player, message: Message) {
    const stack = inventory.of(player).get(wholeIn(message, 'iid', 1, Number.MAX_SAFE_INTEGER));
    const sheet = stack?.key === 'sticker_sheet' ? sheetOf(stack) : undefined;
    if (!stack || !sheet) counters.err(player, 'This sheet is gone');
    return stack && sheet && { stack, ...sheet };
  }

  counters.serve('sticker_cutter', {
    dialog: (player) => ({ sheets: sheets(player) }),
    wishes: {
      sc_load(player, message) {
        const sheet = ownSheet(player, message);
        if (sheet) answer(player, 'sc_sheet', { ...sheet.fields, data: sheet.motif.data });
      },
      sc_cut(player, message) {
        const sheet = ownSheet(player, message);
        if (!sheet) return;
        const { stack, fields } = sheet;
        const { paint: art, label } = stack;
        if (!inventory.of(player).exchange(stack, 'sticker', fields.left, { paint: art, label }, 1))
          return counters.err(player, `You need ${fields.left} free inventory slots`);
        inventory.tell(player);
        answer(player, 'sc_done', { name: fields.name, n: fields.left, sheets: sheets(player) });
      },
    },
  });

  return {};
}

const gridOf = (edge: number): Grid => SHEETS[String(edge)] ?? SHEET;

/** The strokes of a design within the limits; nothing for anything else. */
function readDesign(text: string): Uint8Array[] | undefined {
  try {
    const packed = fromB64(text);
    const strokes = unpackStrokes(packed);
    if (packed.length > MAX_BYTES || strokes.length === 0 || strokes.length > MAX_STROKES) return undefined;
    return strokes.every(isDrawable) ? strokes : undefined;
  } catch {
    return undefined;
  }
}

function isDrawable(bytes: Uint8Array): boolean {
  const stroke = decodeStrokeStandalone(bytes);
  return validateStroke(stroke) && !stroke.erase && !stroke.tilt && stroke.n <= MAX_POINTS;
}
