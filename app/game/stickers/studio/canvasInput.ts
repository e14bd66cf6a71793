/** A pen this recently means that a touch is the palm, ms. */
const PEN_NEAR_MS = 500;
/** Longest and farthest touch that still is a tap; ms and px. */
const TAP_MS = 320;
const TAP_PX = 16;
/** Fingers nearer to each other than this don't zoom, px. */
const SPREAD_MIN_PX = 8;

/** What is read of a pointer event. */
export type Pointer = Pick<
  PointerEvent,
  'pointerId' | 'pointerType' | 'clientX' | 'clientY' | 'button' | 'buttons' | 'timeStamp' | 'type'
>;

export interface CanvasInputEnv<Event extends Pointer> {
  fingersDraw(): boolean;
  /** A pen moves over the window or touches the canvas. */
  penSeen(): void;
  /** False: there is no room for another stroke. */
  startDraw(event: Event): boolean;
  drawMove(event: Event): void;
  finish(): void;
  cancelLive(): void;
  undo(): void;
  redoDo(): void;
  view: {
    readonly zoom: number;
    pan(dx: number, dy: number): void;
    zoomAt(x: number, y: number, zoom: number): void;
    moveRing(x: number, y: number): void;
    hideRing(): void;
  };
}

interface Place {
  x: number;
  y: number;
}

/** Fingers that move the view. */
interface Gesture {
  since: number;
  centre: Place;
  /** Between the first two fingers, px. */
  spread: number;
  /** Most fingers at a time. */
  most: number;
  travel: number;
}

/** Decides what each pointer on the canvas does: draw, move the view, zoom, or tap to undo. */
export function createCanvasInput<Event extends Pointer>(env: CanvasInputEnv<Event>) {
  const { view } = env;
  /** By pointer id, in the order in which they came down. */
  const fingers = new Map<number, Place>();
  let gesture: Gesture | null = null;
  /** Pointer id; null: nobody draws. */
  let drawing: number | null = null;
  let panning: (Place & { id: number }) | null = null;
  let lastPen = Number.NEGATIVE_INFINITY;

  const penNear = ({ timeStamp }: Event) => timeStamp - lastPen < PEN_NEAR_MS;
  const placeOf = ({ clientX: x, clientY: y }: Event): Place => ({ x, y });

  function start(event: Event) {
    if (env.startDraw(event)) drawing = event.pointerId;
  }

  function grip(): Pick<Gesture, 'centre' | 'spread'> {
    const places = [...fingers.values()];
    const [a, b] = places;
    const mean = (axis: 'x' | 'y') => places.reduce((sum, at) => sum + at[axis], 0) / places.length;
    return { centre: { x: mean('x'), y: mean('y') }, spread: b ? Math.hypot(b.x - a.x, b.y - a.y) : 0 };
  }

  function fingerDown(event: Event) {
    if (penNear(event)) return;
    fingers.set(event.pointerId, placeOf(event));
    if (fingers.size === 1 && drawing === null && env.fingersDraw()) {
      start(event);
      return;
    }
    if (drawing !== null) {
      // The stroke was the first touch of a gesture.
      env.cancelLive();
      drawing = null;
    }
    gesture ??= { since: event.timeStamp, ...grip(), most: 0, travel: 0 };
    Object.assign(gesture, grip(), { most: Math.max(gesture.most, fingers.size) });
  }

  function fingerMove(event: Event) {
    if (!fingers.has(event.pointerId)) return;
    fingers.set(event.pointerId, placeOf(event));
    if (event.pointerId === drawing) env.drawMove(event);
    else if (gesture) followGrip(gesture);
  }

  function followGrip(held: Gesture) {
    const { centre, spread } = grip();
    const [dx, dy] = [centre.x - held.centre.x, centre.y - held.centre.y];
    view.pan(dx, dy);
    if (fingers.size > 1 && Math.min(spread, held.spread) > SPREAD_MIN_PX) {
      view.zoomAt(centre.x, centre.y, (view.zoom * spread) / held.spread);
    }
    held.travel += Math.hypot(dx, dy) + Math.abs(spread - held.spread);
    Object.assign(held, { centre, spread });
  }

  function fingerUp(event: Event) {
    if (!fingers.delete(event.pointerId)) return;
    if (event.pointerId === drawing) {
      drawing = null;
      env.finish();
    } else if (gesture && fingers.size > 0) Object.assign(gesture, grip());
    else if (gesture) {
      const { since, travel, most } = gesture;
      gesture = null;
      const isTap = event.timeStamp - since <= TAP_MS && travel <= TAP_PX && event.type === 'pointerup';
      if (!isTap || penNear(event)) return;
      if (most === 2) env.undo();
      else if (most === 3) env.redoDo();
    }
  }

  function seePen(event: Event) {
    if (event.pointerType !== 'pen') return;
    lastPen = event.timeStamp;
    env.penSeen();
  }

  return {
    /** Every movement over the window, also beside the canvas. */
    seePen,
    down(event: Event) {
      seePen(event);
      if (event.pointerType === 'touch') fingerDown(event);
      else if (event.pointerType === 'pen' && (event.button === 2 || event.buttons & 2)) {
        panning = { id: event.pointerId, ...placeOf(event) };
      } else if (event.button === 0 && drawing === null) {
        fingers.clear();
        gesture = null;
        start(event);
      }
    },
    move(event: Event) {
      if (event.pointerType === 'touch') {
        view.hideRing();
        fingerMove(event);
      } else if (event.pointerId === panning?.id) {
        view.pan(event.clientX - panning.x, event.clientY - panning.y);
        Object.assign(panning, placeOf(event));
      } else {
        view.moveRing(event.clientX, event.clientY);
        if (event.pointerId === drawing) env.drawMove(event);
      }
    },
    /** Lifted or cancelled. */
    up(event: Event) {
      if (event.pointerType === 'touch') fingerUp(event);
      else if (event.pointerId === panning?.id) panning = null;
      else if (event.pointerId === drawing) {
        drawing = null;
        env.finish();
      }
    },
    leave() {
      if (drawing === null) view.hideRing();
    },
    /** The window closes under the pointers. */
    release() {
      fingers.clear();
      gesture = null;
      drawing = null;
      panning = null;
    },
  };
}
