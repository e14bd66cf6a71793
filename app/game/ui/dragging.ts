import { type ComponentChild, render } from 'preact';
import styles from './dragging.module.css';

/** Pointer travel in pixels after which a press is a drag. */
const THRESHOLD = 5;
/** A list scrolls while the pointer is this near to its upper or lower edge (inside, outside), px. */
const SCROLL_BAND = [26, 20];
const SCROLL_STEP = 10;

/** What a press has taken up. */
export interface Grabbed<Item> {
  item: Item;
  /** Dimmed while its item is dragged. */
  element: HTMLElement;
  /** What follows the pointer; layout pixels, scaled like its window. */
  phantom(): { content: ComponentChild; width: number; height: number };
  /** The pointer holds the phantom where it was pressed; otherwise by its middle. */
  holdsPoint?: boolean;
}

export interface DragEnv<Item, Target> {
  root: HTMLElement;
  scale(): number;
  /** What lies under a press; nothing: the press is not for dragging. */
  grab(pressed: Element): Grabbed<Item> | null;
  /** The drag has begun. */
  began(): void;
  /**
   * What a release here would do; `corner` is the phantom's upper left corner on the page. Marks are the
   * caller's: `clear` takes them away before each call and at the end.
   */
  aim(item: Item, under: Element, pointer: PointerEvent, corner: { x: number; y: number }): Target | null;
  clear(): void;
  drop(item: Item, target: Target): void;
  /** Pressed and released in place. */
  click(item: Item, event: MouseEvent): void;
}

export interface Dragging<Item> {
  /** What is being dragged. */
  readonly item: Item | null;
  /** Goes on with a newer state of the item. */
  refresh(item: Item): void;
  /** Ends a press or drag without effect. */
  cancel(): void;
}

/** Press, drag and release anywhere on the page. */
export function createDragging<Item, Target>(env: DragEnv<Item, Target>): Dragging<Item> {
  const { root } = env;
  let press: { grabbed: Grabbed<Item>; x: number; y: number; dx: number; dy: number } | null = null;
  let phantom: HTMLElement | null = null;
  let target: Target | null = null;
  /** Let go in place: the click that follows is for it. */
  let released: Item | null = null;

  function start() {
    if (!press) return;
    const { grabbed } = press;
    const { content, width, height } = grabbed.phantom();
    phantom = document.createElement('div');
    phantom.className = styles.phantom;
    Object.assign(phantom.style, { width: `${width}px`, height: `${height}px`, zoom: String(env.scale()) });
    document.body.append(phantom);
    render(content, phantom);
    if (!grabbed.holdsPoint) {
      press.dx = (width * env.scale()) / 2;
      press.dy = (height * env.scale()) / 2;
    }
    grabbed.element.dataset.dragged = '';
    root.dataset.dragging = '';
    env.began();
  }

  function move(event: PointerEvent) {
    if (!press || !phantom) return;
    const corner = { x: event.clientX - press.dx, y: event.clientY - press.dy };
    const scale = env.scale();
    phantom.style.transform = `translate(${corner.x / scale}px, ${corner.y / scale}px)`;
    env.clear();
    const under = document.elementFromPoint(event.clientX, event.clientY);
    target = under && env.aim(press.grabbed.item, under, event, corner);
  }

  function end() {
    if (press) delete press.grabbed.element.dataset.dragged;
    if (phantom) {
      render(null, phantom);
      phantom.remove();
      delete root.dataset.dragging;
      env.clear();
    }
    press = null;
    phantom = null;
    target = null;
  }

  root.addEventListener('pointerdown', (event) => {
    released = null;
    if (event.button !== 0 || !(event.target instanceof Element)) return;
    const grabbed = env.grab(event.target);
    if (!grabbed) return;
    end();
    const { left, top } = grabbed.element.getBoundingClientRect();
    const { clientX: x, clientY: y } = event;
    press = { grabbed, x, y, dx: x - left, dy: y - top };
  });
  addEventListener('pointermove', (event) => {
    if (!press) return;
    // Released where the page did not hear it, or while another button was held.
    if ((event.buttons & 1) === 0) {
      end();
      return;
    }
    if (!phantom) {
      if (Math.hypot(event.clientX - press.x, event.clientY - press.y) <= THRESHOLD) return;
      start();
    }
    move(event);
  });
  addEventListener('pointerup', (event) => {
    if (event.button !== 0 || !press) return;
    const { item } = press.grabbed;
    // A list may have been scrolled under the resting pointer.
    move(event);
    const [wasDrag, aimed] = [phantom !== null, target];
    end();
    if (!wasDrag) released = item;
    else if (aimed) env.drop(item, aimed);
  });
  root.addEventListener('click', (event) => {
    if (released !== null) env.click(released, event);
    released = null;
  });
  addEventListener('pointercancel', end);

  return {
    get item() {
      return phantom && press ? press.grabbed.item : null;
    },
    refresh(item) {
      if (press) press.grabbed.item = item;
    },
    cancel: end,
  };
}

/** Scrolls a list that something is dragged over, towards the edge that the pointer is near to. */
export function scrollNear(view: Element, { clientX, clientY, type }: PointerEvent) {
  // A release must find what was shown before it.
  if (type !== 'pointermove') return;
  const { left, right, top, bottom } = view.getBoundingClientRect();
  if (clientX < left || clientX > right) return;
  const [inside, outside] = SCROLL_BAND;
  if (clientY > top - outside && clientY < top + inside) view.scrollTop -= SCROLL_STEP;
  else if (clientY > bottom - inside && clientY < bottom + outside) view.scrollTop += SCROLL_STEP;
}
