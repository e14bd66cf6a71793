import { dieCut } from '../../graffiti/dieCut';
import { isRecord } from '../../reading';
import { clamp, toNumber } from '../../sim/math';
import type { StationLink, StationWindow } from '../../stations/station';
import { Button, Panel } from '../../ui/controls';
import { apart } from '../../ui/format';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import { createWish } from '../../ui/wish';
import type { Message } from '../../wire';
import { drawMotif } from '../motifPictures';
import { cutPath, type Point } from './cutPath';
import styles from './machine.module.css';
import { ChoiceList, MachineFrame } from './machineFrame';
import { gridOf, layOutSheet, SHEET_H, SHEET_W, type SheetLayout } from './sheetLayout';
import { createSheetCanvas, drawCutLines, drawPaper, drawStickers, writeOnSheet } from './sheetPicture';

/** How long a notice stays, ms. */
const NOTICE_MS = 6000;
/** Room round a sticker's white border, px. */
const DIE_ROOM = 3;
/** The blade's run round one sticker, ms. */
const CUT_MS = 380;
/** From a sticker's place to its cut line, px. */
const INSET = 1;
const BLADE = '#d6334a';

/** A Sticker Sheet in the player's inventory. */
interface SheetEntry {
  iid: number;
  name: string;
  /** Printed on it, and still there. */
  copies: number;
  left: number;
}

interface LoadedSheet {
  iid: number;
  left: number;
  layout: SheetLayout;
}

const readEntry = ({ iid, name, copies, left }: Record<string, unknown>): SheetEntry => ({
  ...{ iid: toNumber(iid), name: String(name ?? '') },
  ...{ copies: toNumber(copies), left: toNumber(left) },
});

/** The stickers still on a sheet lie in its first places, as they were printed. */
function layOutRest(message: Message, count: number): SheetLayout {
  const printed = { cols: toNumber(message.cols), rows: toNumber(message.rows) };
  const isWhole = printed.cols > 0 && printed.rows > 0 && printed.cols * printed.rows >= count;
  const { cell, places } = layOutSheet(isWhole ? printed : gridOf(count));
  return { cell, places: places.slice(0, count) };
}

const counted = (count: number, thing: string) => `${count} ${thing}${count === 1 ? '' : 's'}`;

/** The sticker cutter: its blade runs round every sticker of a sheet, then the server cuts them. */
export function createStickerCutter({ send, closed }: StationLink): StationWindow {
  const view = mountView('zqcutter');
  const notice = createNotice(draw);
  const say = (text: string, ok: boolean) => notice.say(text, ok, NOTICE_MS);
  const asking = createWish((text) => {
    stopCut();
    say(text, false);
  });
  /** The sheet as it was printed, and what is shown of it. */
  const printed = createSheetCanvas();
  const shown = createSheetCanvas();
  let sheets: readonly SheetEntry[] = [];
  let selected: number | null = null;
  let loaded: LoadedSheet | null = null;
  /** Stickers cut so far, the last one in part; null: the blade rests. */
  let progress: number | null = null;
  let frame = 0;

  function drawPrinted(die?: HTMLCanvasElement) {
    drawPaper(printed);
    if (loaded && die) {
      drawStickers(printed, loaded.layout, die);
      drawCutLines(printed, loaded.layout, INSET, 1.4);
    } else {
      const missing = selected === null ? 'Select a sheet' : 'Loading…';
      writeOnSheet(printed, sheets.length === 0 ? 'No Sticker Sheet' : missing);
    }
    drawCuts();
  }

  function drawCuts() {
    shown.drawImage(printed.canvas, 0, 0, SHEET_W, SHEET_H);
    if (!loaded || progress === null) return;
    const { cell, places } = loaded.layout;
    let blade: Point | undefined;
    shown.strokeStyle = BLADE;
    shown.lineWidth = 2;
    for (const [i, { x, y }] of places.entries()) {
      const share = clamp(progress - i, 0, 1);
      if (share === 0) break;
      const path = cutPath(x + INSET, y + INSET, cell - 2 * INSET, share);
      shown.beginPath();
      for (const point of path) shown.lineTo(point.x, point.y);
      shown.stroke();
      blade = share < 1 ? path.at(-1) : undefined;
    }
    if (!blade) return;
    shown.beginPath();
    shown.arc(blade.x, blade.y, 5, 0, 2 * Math.PI);
    shown.fillStyle = BLADE;
    shown.fill();
    shown.strokeStyle = '#fff';
    shown.lineWidth = 1.5;
    shown.stroke();
  }

  function stopCut() {
    cancelAnimationFrame(frame);
    asking.answered();
    progress = null;
    drawCuts();
    draw();
  }

  function startCut({ iid, layout }: LoadedSheet) {
    const count = layout.places.length;
    const start = performance.now();
    notice.clear();
    const step = () => {
      progress = Math.min(count, (performance.now() - start) / CUT_MS);
      drawCuts();
      if (progress < count) frame = requestAnimationFrame(step);
      else asking.make(() => send('sc_cut', { iid }));
    };
    step();
    draw();
  }

  function choose(iid: number) {
    if (progress !== null || (iid === selected && loaded)) return;
    select(iid);
    if (!send('sc_load', { iid })) say('Not connected to the server', false);
  }

  function select(iid: number | null) {
    stopCut();
    selected = iid;
    loaded = null;
    drawPrinted();
    draw();
  }

  function takeSheets(list: unknown) {
    if (Array.isArray(list)) sheets = list.filter(isRecord).map(readEntry);
  }

  async function onSheet(message: Message) {
    const iid = toNumber(message.iid);
    // The sheet under the blade stays as it is.
    if (iid !== selected || progress !== null) return;
    let picture: HTMLCanvasElement | undefined;
    try {
      picture = await drawMotif(message.data, message.sizeM);
    } catch {
      if (iid === selected) say('This sheet is damaged', false);
    }
    // Another one may have been chosen while this one was drawn.
    if (iid !== selected || progress !== null) return;
    const left = toNumber(message.left);
    loaded = picture ? { iid, left, layout: layOutRest(message, Math.max(1, left)) } : null;
    drawPrinted(picture && dieCut(picture, DIE_ROOM));
    draw();
  }

  function onCut(message: Message) {
    takeSheets(message.sheets);
    select(null);
    const name = message.name ? `"${apart(String(message.name))}"` : 'sticker';
    if (view.shown) say(`Cut ${message.n ?? ''} ${name} stickers - they are in your inventory`, true);
  }

  function draw() {
    if (!view.shown) return;
    const isCutting = progress !== null;
    view.draw(
      <MachineFrame
        title="Sticker Cutter"
        line="Cut your printed sheets into real stickers."
        notice={notice}
        onClose={close}
      >
        <ChoiceList
          title="Sticker sheets"
          choices={sheets.map(({ iid, name, copies, left }) => ({
            id: iid,
            name,
            detail: `${left}/${copies}`,
          }))}
          selected={selected}
          none="No Sticker Sheet in your inventory. Print one at the Sticker Printer first."
          onChoose={choose}
        />
        <div class={styles.bed} ref={mountSheet} />
        <Panel title="Cutter">
          <div class={styles.controls}>
            {loaded ? (
              <>
                <b>{counted(loaded.left, 'sticker')}</b>
                <span>Needs {counted(loaded.left, 'free inventory slot')}</span>
              </>
            ) : (
              <>
                <b data-bad={sheets.length === 0}>{sheets.length > 0 ? 'Pick a sheet' : 'Nothing to cut'}</b>
                <span>{sheets.length === 0 && 'Bring a Sticker Sheet'}</span>
              </>
            )}
            <Button kind="main" disabled={isCutting || !loaded} onClick={() => loaded && startCut(loaded)}>
              {isCutting ? 'Cutting…' : 'Cut sheet'}
            </Button>
            <p>
              Cutting uses up the sheet and gives you one Sticker item per sticker. Make sure you have enough
              free inventory slots.
            </p>
          </div>
        </Panel>
      </MachineFrame>,
    );
  }

  const mountSheet = (mat: HTMLElement | null) => mat?.append(shown.canvas);

  function close() {
    if (!view.shown) return;
    view.hide();
    closed(asking.underWay);
    stopCut();
  }

  return {
    get isOpen() {
      return view.shown;
    },
    open() {
      view.show();
    },
    close,
    notice: (text, ok = false) => say(text, ok),
    onDialog(dialog) {
      takeSheets(dialog.sheets);
      if (!sheets.some(({ iid }) => iid === selected)) select(null);
      draw();
    },
    answers: { sc_sheet: onSheet, sc_done: onCut, err: stopCut },
  };
}
