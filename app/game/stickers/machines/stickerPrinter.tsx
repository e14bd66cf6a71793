/*
 * Keeps the state of one printing window and redraws the window from it. A dialog from the server
 * brings the designs, the paper count and the grids. A chosen design is fetched by its id, painted
 * from its strokes into `motif` and laid out on a canvas that lasts as long as the window object.
 * Printing sends just the id of the design, and the answer brings the new paper count. Answers
 * come late, so a design is matched with `selected` before it is shown, and nothing is drawn while
 * the view is hidden.
 */
import { sizeLabel } from '../../graffiti/motif';
import { toNumber } from '../../sim/math';
import type { StationLink, StationWindow } from '../../stations/station';
import { Button, Panel } from '../../ui/controls';
import { apart } from '../../ui/format';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import { createWish } from '../../ui/wish';
import type { Message } from '../../wire';
import { type DesignEntry, readDesigns } from '../designs';
import { drawMotif } from '../motifPictures';
import styles from './machine.module.css';
import { ChoiceList, MachineFrame } from './machineFrame';
import { type Grid, layOutSheet } from './sheetLayout';
import { createSheetCanvas, drawCutLines, drawPaper, drawStickers, writeOnSheet } from './sheetPicture';

/** How long a notice stays, ms. */
const NOTICE_MS = 6000;
/** Sheets that the tray shows at most. */
const TRAY_SHEETS = 5;
/** A fresh sheet comes out with its top edge first. */
const SLIDE_OUT = [
  { clipPath: 'inset(0 0 100% 0)', translate: '0 -18px' },
  { clipPath: 'inset(0 0 0 0)', translate: '0 0' },
];
const SLIDE_TIMING = { duration: 1400, easing: 'cubic-bezier(0.3, 0.1, 0.2, 1)' };

/** The grid that a sheet is printed with, and how many stickers that makes. */
interface SheetGrid extends Grid {
  copies: number;
}

/**
 * Undefined makes the callers fall back on a grid that they already have, since a sheet without
 * columns or rows can't be laid out. A `copies` that reads as 0 becomes the full grid: 2 columns
 * by 3 rows give 6.
 */
function readGrid(value: unknown): SheetGrid | undefined {
  const { cols, rows, copies } = (value ?? {}) as Record<string, unknown>;
  const grid = { cols: toNumber(cols), rows: toNumber(rows) };
  if (grid.cols <= 0 || grid.rows <= 0) return undefined;
  return { ...grid, copies: toNumber(copies) || grid.cols * grid.rows };
}

/** The sticker printer: shows the sheet that a design makes, and asks the server to print it. */
export function createStickerPrinter({ send, closed }: StationLink): StationWindow {
  const view = mountView('zqprinter');
  const notice = createNotice(draw);
  const say = (text: string, ok: boolean) => notice.say(text, ok, NOTICE_MS);
  const printing = createWish((text) => say(text, false));
  const sheet = createSheetCanvas();
  let designs: readonly DesignEntry[] = [];
  let paper = 0;
  let usual: SheetGrid = { cols: 2, rows: 3, copies: 6 };
  /** By the edge of the design as text. */
  let grids = new Map<string, SheetGrid>();
  let selected: number | null = null;
  // Null while nothing is selected, while the design is on its way and after its drawing failed.
  // Printing is disabled for as long as it is null.
  let motif: HTMLCanvasElement | null = null;

  // The keys of `grids` are text, so an edge of 0.25 is looked up as '0.25'. Without a selected
  // design the key is 'undefined', which leads to `usual` as an unlisted edge does.
  function grid(): SheetGrid {
    const design = designs.find(({ id }) => id === selected);
    return grids.get(String(design?.sizeM)) ?? usual;
  }

  function drawSheet() {
    const layout = layOutSheet(grid());
    drawPaper(sheet);
    if (motif) drawStickers(sheet, layout, motif);
    drawCutLines(sheet, layout, 0, 1);
    if (!motif) writeOnSheet(sheet, selected === null ? 'Select a design' : 'Loading…');
  }

  // Serves both the first dialog and later ones. A dialog without a list of designs or without
  // `sheets` leaves the known ones as they are.
  function takeDialog(dialog: Message) {
    if (Array.isArray(dialog.designs)) designs = readDesigns(dialog.designs);
    paper = toNumber(dialog.paper, paper);
    // Comes before the grids by edge, because an unreadable entry among those takes the value set
    // here.
    usual = readGrid(dialog.sheet) ?? usual;
    if (dialog.sheets && typeof dialog.sheets === 'object') {
      // The map is replaced, not merged, so edges that the server no longer lists go back to
      // `usual`.
      grids = new Map();
      for (const [edge, value] of Object.entries(dialog.sheets)) grids.set(edge, readGrid(value) ?? usual);
    }
    // A design that has gone from the list must not stay selected, or its id would still be sent
    // for printing.
    if (!designs.some(({ id }) => id === selected)) {
      selected = null;
      motif = null;
    }
    draw();
  }

  function load() {
    if (!send('sd_load', { did: selected })) say('Not connected to the server', false);
  }

  function choose(id: number) {
    // Choosing the selected design again does nothing once its picture is there. Without a picture
    // it asks the server once more, so a click can repeat a failed load.
    if (id === selected && motif) return;
    selected = id;
    motif = null;
    load();
    draw();
  }

  // The design is named by its id alone; the grid shown here is not sent. The notice is cleared
  // first, so that the text of an earlier print doesn't stand beside the new one.
  function print() {
    if (!printing.isFree) return;
    notice.clear();
    printing.make(() => send('sp_print', { did: selected }));
    draw();
  }

  async function onDesign({ sizeM, data, ...message }: Message) {
    const did = toNumber(message.did);
    // The answer to an earlier choice is dropped before any drawing is spent on it.
    if (did !== selected) return;
    let picture: HTMLCanvasElement | null = null;
    try {
      picture = await drawMotif(data, sizeM);
    } catch {
      // The selection can change during the wait above, and damage in a design that is no longer
      // selected is of no interest.
      if (did === selected) say('This design is damaged', false);
    }
    // Another one may have been chosen while this one was drawn.
    if (did !== selected) return;
    motif = picture;
    draw();
  }

  function onPrinted(message: Message) {
    // Ends the wait before the check below, so that an answer to a closed window doesn't leave the
    // wish open.
    printing.answered();
    if (!view.shown) return;
    paper = toNumber(message.paper, paper);
    const name = message.name ? `"${apart(String(message.name))}"` : 'design';
    say(`Printed ${name} - the Sticker Sheet is in your inventory`, true);
    sheet.canvas.animate(SLIDE_OUT, SLIDE_TIMING);
  }

  // State may change while the window is hidden; the next `open` draws it.
  function draw() {
    if (!view.shown) return;
    drawSheet();
    view.draw(
      <MachineFrame
        title="Sticker Printer"
        line="Load Sticker Paper, pick a design, print a sheet."
        notice={notice}
        onClose={close}
      >
        <ChoiceList
          title="Design"
          choices={designs.map(({ id, name, strokes, sizeM }) => ({
            ...{ id, name },
            detail: sizeM ? `${sizeLabel(sizeM)} · ${strokes}` : String(strokes),
          }))}
          selected={selected}
          none="No designs yet. Draw one in RE VIDAZA first."
          onChoose={choose}
        />
        <div class={styles.outlet} ref={mountSheet} />
        <Panel title="Paper tray">
          <div class={styles.controls}>
            <Tray paper={paper} />
            <b data-bad={paper < 1}>{paper < 1 ? 'No Sticker Paper' : `Sticker Paper ×${paper}`}</b>
            <span>
              {paper < 1 ? 'Put Sticker Paper into your inventory' : `${grid().copies} stickers per sheet`}
            </span>
            <Button kind="main" disabled={printing.underWay || !motif || paper < 1} onClick={print}>
              {printing.underWay ? 'Printing…' : 'Print sheet'}
            </Button>
            <p>Printing uses 1 Sticker Paper from your inventory and gives you 1 Sticker Sheet.</p>
          </div>
        </Panel>
      </MachineFrame>,
    );
  }

  // One canvas serves for every outlet: `append` moves the node and keeps its pixels. The outlet
  // is null when the element is taken away.
  const mountSheet = (outlet: HTMLElement | null) => outlet?.append(sheet.canvas);

  function close() {
    if (!view.shown) return;
    view.hide();
    // `underWay` is read before `answered` ends the wait; the other way round, `closed` could not
    // learn that a print was still open.
    closed(printing.underWay);
    printing.answered();
  }

  // Puts no text up itself. It ends the wait and redraws, so that the button follows the state
  // again.
  function refused() {
    printing.answered();
    draw();
  }

  return {
    get isOpen() {
      return view.shown;
    },
    // The view is shown first, since `draw` inside `takeDialog` does nothing while it is hidden. A
    // selection from the last visit is kept if the design is still listed, and its old picture
    // stays until the new one is drawn.
    open(dialog) {
      view.show();
      takeDialog(dialog);
      // It may have been drawn on since the last visit.
      if (selected !== null) load();
    },
    close,
    notice: (text, ok = false) => say(text, ok),
    onDialog: takeDialog,
    answers: { sd_data: onDesign, sp_done: onPrinted, err: refused },
  };
}

/**
 * Shows at most five sheets, whatever the count. They are stacked 5 px apart and tilted in turn:
 * the first lies at 6 px and straight, the second at 11 px and 1.2°, the third at 16 px and -1.2°.
 */
function Tray({ paper }: { paper: number }) {
  return (
    <div class={styles.tray}>
      {paper < 1 && <em>Tray empty</em>}
      {Array.from({ length: Math.min(TRAY_SHEETS, paper) }, (_, i) => (
        <i key={i} style={{ bottom: `${6 + 5 * i}px`, rotate: `${i === 0 ? 0 : i % 2 ? 1.2 : -1.2}deg` }} />
      ))}
    </div>
  );
}
