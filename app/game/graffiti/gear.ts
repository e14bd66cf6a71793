import { RACK_PLACES } from '../items/sprayRack';
import { CAP_LIFE_S, itemsFromTypes, type Rgb } from '../paint/itemDefs';
import { applyItems, CAPS, MARKERS, PALETTE, type PaletteEntry, ROLLERS } from '../paint/paintGear';
import { clamp } from '../sim/math';
import type { Send } from '../wire';
import {
  type CanSlot,
  type CapEntry,
  type GearItem,
  type MarkerEntry,
  type RollerEntry,
  readBar,
  readCans,
  readCaps,
  readMarkers,
  readRoller,
  readStickers,
  type StickerEntry,
} from './gearItems';

/** What the own figure holds for painting. */
export interface HeldTool {
  /** Missing for bare hands. */
  kind?: 'can' | 'roller' | 'marker' | 'sticker';
  /** Item code. */
  item: string;
  /** Model code of the tool; empty: nothing to see in the hand. */
  code: string;
  /** "#rrggbb" */
  color: string;
  /** A marker without ink. */
  empty: boolean;
  spraying: boolean;
}

/** What the gear does to the paint tool. */
export interface GearTool {
  colorIndex: number;
  capIndex: number;
  barExt: number;
  readonly rollerVertical: boolean;
  setMode(mode: 'can' | 'roller' | 'marker'): void;
  setColor(index: number): void;
  endStroke(): void;
  toggleRollerOrientation(): void;
}

export interface GearEnv {
  tool: GearTool;
  send: Send;
  /** Something that the player sees has changed. */
  changed(): void;
}

export interface GearState {
  /** False until the server's catalogue has arrived: then the default colours and caps are free. */
  online: boolean;
  cans: CanSlot[];
  sel: number;
  /** The can is put away. */
  holstered: boolean;
  caps: CapEntry[];
  capSel: number;
  roller: RollerEntry | undefined;
  rollerMode: boolean;
  /** Longest telescope bar carried, and how far it is out; m. */
  barLen: number;
  barExt: number;
  markers: MarkerEntry[];
  mSel: number;
  markerMode: boolean;
  stickers: StickerEntry[];
  stSel: number;
  stickerMode: boolean;
  /** The tool in hand painted in the last frame. */
  spraying: boolean;
}

export type Gear = ReturnType<typeof createGear>;

/** What the player can hold for painting, and what of it is in hand. */
export function createGear({ tool, send, changed }: GearEnv) {
  let items: GearItem[] | undefined;
  let rack: unknown[] | undefined;
  let toolSentId = -1;
  let lastSendT = Number.NEGATIVE_INFINITY;
  /** Index in `CAPS` of the cap chosen last, also while none is carried, as before the first inventory. */
  let capKind: number | undefined;

  const state: GearState = {
    online: false,
    cans: PALETTE.slice(0, RACK_PLACES).map(({ can }, i) => ({
      id: undefined,
      pi: i,
      key: i,
      ml: can.volumeMl,
      sent: can.volumeMl,
      qty: 1,
      lock: false,
    })),
    sel: 0,
    holstered: false,
    caps: CAPS.map((_, ci) => ({ id: undefined, ci, ml: undefined, sent: undefined, max: CAP_LIFE_S })),
    capSel: 0,
    roller: undefined,
    rollerMode: false,
    barLen: 0,
    barExt: 0,
    markers: [],
    mSel: 0,
    markerMode: false,
    stickers: [],
    stSel: 0,
    stickerMode: false,
    spraying: false,
  };
  state.sel = Math.max(0, Math.min(2, state.cans.length - 1));
  state.capSel = Math.max(0, Math.min(1, state.caps.length - 1));
  syncTool();

  const can = () => state.cans[state.sel] as CanSlot | undefined;
  const marker = () => (state.markerMode ? state.markers[state.mSel] : undefined);
  const roller = () => (state.rollerMode ? state.roller : undefined);
  const sticker = () => (state.stickerMode ? state.stickers[state.stSel] : undefined);

  function syncTool() {
    tool.colorIndex = state.cans[state.sel]?.pi ?? 0;
    tool.capIndex = state.caps[state.capSel]?.ci ?? -1;
  }

  function setCatalog(types: unknown) {
    if (!applyItems(itemsFromTypes(types))) return;
    state.online = true;
    toolSentId = -1;
    rebuildGear();
  }

  function setInventory(list: unknown, spots?: unknown) {
    items = Array.isArray(list) ? list.filter((item) => typeof item === 'object' && item !== null) : [];
    if (spots === undefined) rebuildGear();
    else setRack(spots);
  }

  function setRack(spots: unknown) {
    rack = Array.isArray(spots) ? spots.slice(0, RACK_PLACES) : undefined;
    rebuildGear();
  }

  /** Takes over the inventory and keeps in hand what is still there. */
  function rebuildGear() {
    if (!state.online) return;
    const before = { ...state, canId: can()?.id };
    capKind = state.caps[state.capSel]?.ci ?? capKind;
    const owned = items ?? [];

    const cans = readCans(owned, state.cans);
    state.caps = readCaps(owned, state.caps);
    state.roller = readRoller(owned, state.roller);
    state.barLen = readBar(owned);
    state.barExt = Math.min(state.barExt, state.barLen);
    tool.barExt = state.barExt;
    if (state.barExt > 0 && tool.rollerVertical) tool.toggleRollerOrientation();
    if (state.rollerMode && !state.roller) {
      state.rollerMode = false;
      tool.setMode('can');
    }

    const markerBefore = before.markers[before.mSel] as MarkerEntry | undefined;
    state.markers = readMarkers(owned, state.markers);
    state.mSel = keepSelected(state.markers, markerBefore?.id, before.mSel);
    if (state.markerMode && !isSameInk(markerBefore, state.markers[state.mSel])) tool.endStroke();
    if (state.markerMode && state.markers.length === 0) {
      state.markerMode = false;
      tool.setMode('can');
    }

    state.stickers = readStickers(owned);
    state.stSel = keepSelected(state.stickers, before.stickers[before.stSel]?.id, before.stSel);
    if (state.stickerMode && state.stickers.length === 0) {
      state.stickerMode = false;
      tool.setMode('can');
    }

    state.cans = placeOnRack(cans, rack);
    const canAt = state.cans.findIndex(({ id }) => id === before.canId);
    if (!state.markerMode && !state.rollerMode && canAt !== before.sel) tool.endStroke();
    state.sel = Math.max(0, canAt);
    const capAt = state.caps.findIndex(({ ci }) => ci === capKind);
    state.capSel = capAt >= 0 ? capAt : Math.max(0, Math.min(before.capSel, state.caps.length - 1));
    syncTool();
    changed();
    sendTool();
  }

  function sendTool() {
    if (!state.online) return;
    const canId = state.holstered ? 0 : can()?.id;
    const id = (sticker() ?? marker() ?? roller())?.id ?? canId ?? 0;
    if (id === toolSentId) return;
    toolSentId = id;
    send({ t: 'tool', id });
  }

  /** Reports one changed level to the server, at most every `minGap` ms. */
  function flushMl(now: number, minGap: number) {
    if (!state.online || now - lastSendT < minGap) return;
    const loads = [...state.cans, ...(state.roller ? [state.roller] : []), ...state.markers];
    const load = loads.find(({ id, ml, sent }) => id !== undefined && ml !== sent);
    if (load) {
      lastSendT = now;
      load.sent = load.ml;
      send({ t: 'spray', id: load.id, ml: Math.round(load.ml * 100) / 100 });
      return;
    }
    const cap = state.caps.find(({ id, ml, sent }) => id !== undefined && ml !== sent);
    if (cap) reportCap(cap, now);
  }

  function reportCap(cap: CapEntry, now: number) {
    lastSendT = now;
    cap.sent = cap.ml;
    send({ t: 'cap', id: cap.id, ml: Math.round((cap.ml ?? 0) * 10) / 10 });
  }

  function onCapDead(cap: CapEntry, now: number) {
    if (state.online && cap.id !== undefined) reportCap(cap, now);
    changed();
  }

  function selectSlot(i: number) {
    if (!state.cans[i] || i === state.sel) return;
    setMarkerMode(false);
    setRollerMode(false);
    state.sel = i;
    state.holstered = false;
    syncTool();
    sendTool();
    tool.setColor(state.cans[i].pi);
  }

  /** A rack key or a click on a rack place: takes that can, or puts it away when it is in hand already. */
  function pickSlot(i: number) {
    if (!state.cans[i]) return;
    if (state.stickerMode || state.markerMode || state.rollerMode) {
      state.holstered = false;
      leaveMode();
      selectSlot(i);
    } else if (i === state.sel) setHolstered(!state.holstered);
    else selectSlot(i);
  }

  function leaveMode() {
    if (state.stickerMode) setStickerMode(false);
    else if (state.markerMode) setMarkerMode(false);
    else if (state.rollerMode) setRollerMode(false);
  }

  function selectCap(i: number) {
    if (!state.caps[i] || i === state.capSel) return;
    state.capSel = i;
    syncTool();
    tool.endStroke();
    changed();
  }

  function setHolstered(value: boolean) {
    if (value === state.holstered) return;
    state.holstered = value;
    tool.endStroke();
    sendTool();
    changed();
  }

  function setMode(mode: 'rollerMode' | 'markerMode' | 'stickerMode', value: boolean) {
    if (state[mode] === value) return;
    if (value) {
      state.rollerMode = false;
      state.markerMode = false;
      state.stickerMode = false;
    }
    state[mode] = value;
    // A stroke may run in can mode too, and then the tool sees no change of mode.
    tool.endStroke();
    tool.setMode(state.rollerMode ? 'roller' : state.markerMode ? 'marker' : 'can');
    sendTool();
    changed();
  }

  const setRollerMode = (value: boolean) => setMode('rollerMode', value && state.roller !== undefined);
  const setMarkerMode = (value: boolean) => setMode('markerMode', value && state.markers.length > 0);
  const setStickerMode = (value: boolean) => setMode('stickerMode', value && state.stickers.length > 0);

  function cycleMarker(dir: number) {
    if (state.markers.length < 2) return;
    tool.endStroke();
    state.mSel = wrap(state.mSel + dir, state.markers.length);
    sendTool();
    changed();
  }

  function cycleSticker(dir: number) {
    if (state.stickers.length < 2) return;
    state.stSel = wrap(state.stSel + dir, state.stickers.length);
    sendTool();
    changed();
  }

  /** Moves the telescope bar; a roller on a bar is held across. */
  function extendBar(by: number) {
    const length = Math.round(clamp(state.barExt + by, 0, state.barLen) * 100) / 100;
    if (length === state.barExt) return;
    state.barExt = length;
    tool.barExt = length;
    if (length > 0 && tool.rollerVertical) tool.toggleRollerOrientation();
    changed();
  }

  /** Holds the roller upright or across; on an extended bar only across. */
  function turnRoller() {
    if (state.barExt === 0 || tool.rollerVertical) tool.toggleRollerOrientation();
    changed();
  }

  function held(): HeldTool {
    const none = { item: '', code: '', color: '#bbbbbb', empty: false, spraying: state.spraying };
    const inHand = { sticker: sticker(), marker: marker(), roller: roller(), can: can() };
    if (inHand.sticker) return { ...none, kind: 'sticker', item: inHand.sticker.code, spraying: false };
    if (inHand.marker) {
      const { mi, rgb, toolCode, ml } = inHand.marker;
      const item = MARKERS[mi]?.key ?? '';
      return { ...none, kind: 'marker', item, code: toolCode, color: hexOf(rgb), empty: ml <= 0 };
    }
    if (inHand.roller) {
      const { ri, rgb, toolCode } = inHand.roller;
      return { ...none, kind: 'roller', item: ROLLERS[ri]?.key ?? '', code: toolCode, color: hexOf(rgb) };
    }
    if (!inHand.can || state.holstered) return { ...none, spraying: false };
    const colour = PALETTE[inHand.can.pi] as PaletteEntry | undefined;
    const color = colour ? hexOf(colour.rgb) : none.color;
    return { ...none, kind: 'can', item: colour?.key ?? '', code: colour?.can.toolCode ?? 'can', color };
  }

  /** Present level of every item that paint is taken from: ml, or seconds of life for caps. */
  function levels(): Map<number, number> {
    const now = new Map<number, number>();
    for (const { id, ml } of [...state.cans, state.roller, ...state.markers, ...state.caps].flatMap(
      (x) => x ?? [],
    )) {
      if (id !== undefined && ml !== undefined) now.set(id, ml);
    }
    return now;
  }

  return {
    state: state as Readonly<GearState>,
    can,
    marker,
    roller,
    sticker,
    setCatalog,
    setInventory,
    setRack,
    rebuildGear,
    sendTool,
    flushMl,
    onCapDead,
    selectSlot,
    pickSlot,
    selectKey: (key: number) => pickSlot(state.cans.findIndex((slot) => slot.key === key)),
    selectCap,
    cycleCap: (dir: number) => selectCap(wrap(state.capSel + dir, state.caps.length)),
    setHolstered,
    setRollerMode,
    setMarkerMode,
    setStickerMode,
    cycleMarker,
    cycleSticker,
    extendBar,
    turnRoller,
    /** Takes a tool in hand, or the can when that tool is in hand already. */
    toggleMode(mode: 'roller' | 'marker' | 'sticker') {
      const set = { roller: setRollerMode, marker: setMarkerMode, sticker: setStickerMode }[mode];
      const on = state[`${mode}Mode`];
      if (!on) state.holstered = false;
      set(!on);
    },
    /** Bare hands; from bare hands the can again. */
    toggleHands() {
      if (state.stickerMode || state.markerMode || state.rollerMode) {
        state.holstered = true;
        leaveMode();
      } else if (state.cans.length > 0) setHolstered(!state.holstered);
    },
    setSpraying(value: boolean) {
      state.spraying = value;
    },
    held,
    levels,
  };
}

/** With a rack, only the cans that lie on it can be used. */
function placeOnRack(cans: CanSlot[], rack: unknown[] | undefined): CanSlot[] {
  if (!rack) return cans.slice(0, RACK_PLACES).map((slot, key) => ({ ...slot, key }));
  return rack.flatMap((entry, key) => {
    const found = cans.find(({ id }) => String(id) === String(entry));
    return found ? [{ ...found, key }] : [];
  });
}

function keepSelected(entries: { id: number }[], id: number | undefined, index: number): number {
  const at = entries.findIndex((entry) => entry.id === id);
  return at >= 0 ? at : Math.max(0, Math.min(index, entries.length - 1));
}

function isSameInk(a: MarkerEntry | undefined, b: MarkerEntry | undefined): boolean {
  return a?.id === b?.id && a?.mi === b?.mi && a?.density === b?.density && String(a?.rgb) === String(b?.rgb);
}

const wrap = (index: number, count: number) => (count > 0 ? (index + count) % count : 0);

export function hexOf(rgb: Rgb | readonly number[]): string {
  return `#${rgb.map((part) => part.toString(16).padStart(2, '0')).join('')}`;
}
