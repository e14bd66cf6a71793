import { h, type JSX } from 'preact';
import { createIconRenderer, type IconRenderer } from './iconRenderer';
import { createItemSpec, type ItemSpecEnv, tintMarkerSpec } from './itemSpec';
import { logoHooks } from './logos';
import { barAttachParts } from './paintTools';
import { isHexColor } from './partMath';
import type { IconSpec, ItemLook } from './types';

export interface ItemIconsEnv extends ItemSpecEnv {
  /** Item codes worth drawing before a window asks: the player's own first. */
  ahead?(): Iterable<string>;
  /** Another renderer, for tests. */
  renderer?: IconRenderer;
}

export interface ItemIcons {
  /**
   * The item's picture as a PNG address, or null: show the glyph. A picture not drawn yet is drawn in the
   * next idle moments; `onPictures` tells when it is there.
   * A code may end in "+bar0" to "+bar4" (a roller on its telescope bar); `tint` "#rrggbb" colours a marker.
   */
  itemIcon(code: string, tint?: string): string | null;
  /** The same for callers that need the picture itself, such as the upload of all of them. */
  drawItemIcon(code: string, tint?: string): Promise<string | null>;
  /** What an item's picture shows, with its maker's logo: for the tool in the hand and the model viewer. */
  itemIconSpec(code: string): IconSpec | null;
  /** Picture of an item type as a block element for lists; while there is none, its drawing or its glyph. */
  iconEl(type: ItemLook | null | undefined, className?: string, drawing?: JSX.Element): JSX.Element;
  /** Pictures have arrived or changed: redraw the tiles of these item codes. */
  onPictures(listener: (codes: ReadonlySet<string>) => void): () => void;
  /** Models, skins or logos have changed: what was built from a spec is out of date. */
  onRefresh(listener: () => void): () => void;
  /**
   * Models, skins, the weapon list or the catalogue have changed: draws the pictures again. The old ones stay
   * until then, so that nothing flickers.
   */
  refreshIcons(): void;
  /** The player's items have changed: looks again for pictures to draw ahead. */
  drawAhead(): void;
  /** Draws any model, such as the one a player turns in the viewer. */
  readonly iconRenderer: IconRenderer;
  /** Raised by every refresh. */
  readonly iconRev: number;
}

/** One picture: an item, perhaps on a bar or filled with ink. */
interface Wanted {
  key: string;
  code: string;
  bar?: number;
  tint?: string;
  /** Its first drawing was interrupted. */
  again?: boolean;
}

/** Longest wait (ms) of a picture that a window has asked for, and of one that nobody has, in a busy game. */
const ASKED_WAIT = 60;
const AHEAD_WAIT = 1000;
const MOST_UNDER_WAY = 3;

export function createItemIcons(env: ItemIconsEnv): ItemIcons {
  const { itemType } = env;
  const iconRenderer = env.renderer ?? createIconRenderer();
  const { itemIconSpec } = createItemSpec(env);
  const pictureListeners = new Set<(codes: ReadonlySet<string>) => void>();
  const refreshListeners = new Set<() => void>();
  /** The last picture of everything drawn so far, perhaps of another density or an older model. */
  const latest = new Map<string, { wanted: Wanted; picture: string | null }>();
  const asked = new Map<string, Wanted>();
  const outdated = new Map<string, Wanted>();
  let ahead: Iterator<string> | undefined;
  let iconRev = 0;
  let waiting: { cancel(): void; urgent: boolean } | undefined;
  const arrived = new Set<string>();
  let warm = false;
  /** Pictures that are being packed. */
  let underWay = 0;
  /** What one picture usually takes of a frame (ms). */
  let usual = 4;

  function wantedOf(text: string, tint?: string): Wanted {
    const [, code = text, bar] = /^(.+)\+bar([0-4])$/s.exec(text) ?? [];
    const wanted: Wanted = { key: text, code };
    if (bar) wanted.bar = Number(bar);
    if (isHexColor(tint) && itemType(code)?.roller === 'marker') {
      wanted.tint = tint.toLowerCase();
      wanted.key += `|${wanted.tint}`;
    }
    return wanted;
  }

  function specOf({ code, bar, tint }: Wanted): IconSpec | null {
    let spec = itemIconSpec(code);
    if (spec && bar !== undefined) spec = { ...spec, parts: [...spec.parts, ...barAttachParts(bar)] };
    return spec && tint ? tintMarkerSpec(spec, tint) : spec;
  }

  async function draw(wanted: Wanted): Promise<string | null> {
    const spec = specOf(wanted);
    const type = itemType(wanted.code);
    const before = latest.get(wanted.key)?.picture ?? null;
    const picture = spec && (await iconRenderer.get(wanted.key, spec, type?.w, type?.h));
    if (spec && iconRenderer.kept(wanted.key) === undefined) {
      // Out of date before it was ready, or interrupted, which is tried once more. The old one still serves.
      if (picture || !wanted.again) asked.set(wanted.key, { ...wanted, again: !picture });
      schedule();
      return picture;
    }
    latest.set(wanted.key, { wanted, picture });
    if (picture !== before) announce(wanted.code);
    return picture;
  }

  /** Windows hear of several pictures at once. */
  function announce(code: string) {
    if (!arrived.size) {
      setTimeout(() => {
        const codes = new Set(arrived);
        arrived.clear();
        tell(pictureListeners, codes);
      }, 30);
    }
    arrived.add(code);
  }

  function itemIcon(code: string, tint?: string): string | null {
    const wanted = wantedOf(code, tint);
    const kept = iconRenderer.kept(wanted.key);
    if (kept !== undefined) return kept;
    if (!itemIconSpec(wanted.code)) return null;
    asked.set(wanted.key, wanted);
    schedule();
    return latest.get(wanted.key)?.picture ?? null;
  }

  /** What a window waits for, then what has changed, then what may be needed soon. */
  function next(): Wanted | undefined {
    for (const queue of [asked, outdated]) {
      for (const [key, wanted] of queue) {
        queue.delete(key);
        if (iconRenderer.kept(key) === undefined) return wanted;
      }
    }
    for (let step = ahead?.next(); step && !step.done; step = ahead?.next()) {
      const wanted = wantedOf(step.value);
      if (iconRenderer.kept(wanted.key) === undefined && itemIconSpec(wanted.code)) return wanted;
    }
    ahead = undefined;
    return undefined;
  }

  function schedule() {
    if (underWay >= MOST_UNDER_WAY || !(asked.size || outdated.size || ahead)) return;
    const urgent = asked.size > 0;
    if (waiting && (waiting.urgent || !urgent)) return;
    waiting?.cancel();
    waiting = { urgent, cancel: whenIdle(work, urgent ? ASKED_WAIT : AHEAD_WAIT) };
  }

  function work(timeRemaining: () => number) {
    waiting = undefined;
    if (!warm) {
      warm = true;
      underWay = MOST_UNDER_WAY;
      iconRenderer
        .warmUp()
        .catch(console.error)
        .finally(() => {
          underWay = 0;
          schedule();
        });
      return;
    }
    do {
      if (underWay >= MOST_UNDER_WAY) return;
      const wanted = next();
      if (!wanted) return;
      const start = performance.now();
      underWay++;
      draw(wanted)
        .catch((error) => console.error(`No picture of ${wanted.code}:`, error))
        .finally(() => {
          underWay--;
          schedule();
        });
      usual += (performance.now() - start - usual) / 4;
    } while (timeRemaining() > usual);
    schedule();
  }

  function refreshIcons() {
    iconRev++;
    iconRenderer.clear();
    for (const [key, { wanted }] of latest) outdated.set(key, wanted);
    tell(refreshListeners, undefined);
    drawAhead();
  }

  function drawAhead() {
    ahead = env.ahead?.()[Symbol.iterator]();
    schedule();
  }

  let refreshing = false;
  logoHooks.on.push(() => {
    if (refreshing) return;
    refreshing = true;
    setTimeout(() => {
      refreshing = false;
      refreshIcons();
    });
  });

  return {
    itemIcon,
    drawItemIcon: (code, tint) => draw(wantedOf(code, tint)),
    itemIconSpec,
    iconEl(type, className, drawing) {
      const picture = type && itemIcon(type.code);
      if (picture)
        return h('div', { class: className }, h('img', { src: picture, alt: '', draggable: false }));
      const sign = type ? type.glyph : '?';
      return h('div', { class: className, style: { color: type?.color || '#bbb' } }, drawing ?? sign);
    },
    onPictures: (listener) => subscribe(pictureListeners, listener),
    onRefresh: (listener) => subscribe(refreshListeners, listener),
    refreshIcons,
    drawAhead,
    iconRenderer,
    get iconRev() {
      return iconRev;
    },
  };
}

function subscribe<T>(listeners: Set<T>, listener: T): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** One window's trouble does not keep the others from hearing. */
function tell<T>(listeners: ReadonlySet<(news: T) => void>, news: T) {
  for (const listener of [...listeners]) {
    try {
      listener(news);
    } catch (error) {
      console.error(error);
    }
  }
}

function whenIdle(work: (timeRemaining: () => number) => void, timeout: number): () => void {
  if (typeof requestIdleCallback === 'undefined') {
    const timer = setTimeout(() => work(() => 0));
    return () => clearTimeout(timer);
  }
  const handle = requestIdleCallback((deadline) => work(() => deadline.timeRemaining()), { timeout });
  return () => cancelIdleCallback(handle);
}
