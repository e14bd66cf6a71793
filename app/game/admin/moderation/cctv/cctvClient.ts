import { rowsOf } from '../../../reading';
import { clamp, toNumber } from '../../../sim/math';
import type { Point } from '../../../sim/types';
import type { Message, Send, SendBytes } from '../../../wire';
import { type CctvCamera, encodeFrame, readCamera } from './cameras';

const LIVE_FPS = 8;
/** Ticks may come a little early, ms. */
const EARLY = 5;
/** Pictures take at most one part in so many of the time. */
const RELIEF = 3;
/** Longest wait for the next picture: a first one is slow once, ms. */
const MAX_PAUSE = 1000;
/** Least time between two uploads, ms. */
const UP_MS = 140;

/** What takes the pictures. */
export interface Darkroom {
  take(shot: CctvCamera, time: number): Promise<void>;
  jpeg(): Promise<Blob | null>;
  release(): void;
}

export interface CctvEnv {
  send: Send;
  sendBin: SendBytes;
  picture: Darkroom;
  startTimer(ms: number, tick: () => void): () => void;
  /** Monotonic, ms. */
  clock(): number;
  note(text: string, ok: boolean): void;
  changed(): void;
}

/** The monitor of the city's cameras: draws the chosen one, and sends it on while somebody watches it elsewhere. */
export interface Cctv {
  readonly cameras: readonly CctvCamera[];
  readonly selected: CctvCamera | undefined;
  /** Somebody watches the chosen camera on the website. */
  readonly want: boolean;
  /** The last picture failed: the monitor is off until it is shown again. */
  readonly failed: boolean;
  show(on: boolean): void;
  choose(id: number): void;
  /** Takes over what is typed; only saving tells the server. */
  edit(id: number, change: Partial<CctvCamera>): void;
  ask(action: string, fields?: Partial<CctvCamera>): boolean;
  /** Where the world has to be loaded as well. */
  center(): Point | null;
  tick(): void;
  onMsg(message: Message): void;
}

export function createCctv(env: CctvEnv): Cctv {
  const { picture, clock } = env;
  let cameras: readonly CctvCamera[] = [];
  /** What was typed and not saved yet, by camera: it outlives a new list. */
  const drafts = new Map<number, Partial<CctvCamera>>();
  let selectedId = 0;
  /** A change that isn't confirmed yet: only a list that is asked for afterwards surely has it. */
  let isChanging = false;
  let live = false;
  let want = false;
  let failed = false;
  let drawing = false;
  let uploading = false;
  let drawnAt = Number.NEGATIVE_INFINITY;
  /** How long the last picture took, ms. */
  let took = 0;
  let sentAt = Number.NEGATIVE_INFINITY;
  let stopTimer: (() => void) | undefined;

  const selected = () => cameras.find(({ id }) => id === selectedId);

  /** What wasn't sent with the rest is still to be saved. */
  function settle({ id = 0, ...sent }: Partial<CctvCamera>) {
    const rest = Object.entries(drafts.get(id) ?? {}).filter(([field]) => !Object.hasOwn(sent, field));
    drafts.set(id, Object.fromEntries(rest));
  }

  function ask(a: string, fields: Partial<CctvCamera> = {}): boolean {
    const isSent = env.send({ t: 'cctv', a, ...fields });
    if (isSent && a === 'set') settle(fields);
    if (isSent && a !== 'list' && a !== 'watch') isChanging = true;
    return isSent;
  }

  function choose(id: number) {
    if (id === selectedId) return;
    selectedId = id;
    want = false;
    if (live) ask('watch', { id });
  }

  function show(on: boolean) {
    if (on === live) return;
    live = on;
    want = false;
    if (on) {
      failed = false;
      ask('list');
      if (selectedId) ask('watch', { id: selectedId });
      stopTimer = env.startTimer(Math.round(1000 / LIVE_FPS), step);
    } else {
      stopTimer?.();
      ask('watch', { id: 0 });
      // A picture under way still reads from it.
      if (!drawing) picture.release();
    }
    env.changed();
  }

  async function step() {
    const shot = selected();
    const now = clock();
    // A slow graphics card has the game to draw as well.
    const pause = clamp(took * RELIEF, 1000 / LIVE_FPS - EARLY, MAX_PAUSE);
    if (!live || !shot || drawing || now - drawnAt < pause) return;
    drawnAt = now;
    drawing = true;
    let fault: unknown;
    try {
      await picture.take(shot, Date.now());
    } catch (error) {
      fault = error;
    }
    drawing = false;
    took = clock() - now;
    if (fault !== undefined) {
      console.warn('CCTV render', fault);
      failed = true;
      show(false);
    } else if (!live) picture.release();
    else if (want && !uploading && selectedId === shot.id && clock() - sentAt >= UP_MS) await upload(shot.id);
  }

  async function upload(id: number) {
    uploading = true;
    sentAt = clock();
    try {
      const jpeg = await picture.jpeg();
      const bytes = jpeg && new Uint8Array(await jpeg.arrayBuffer());
      // Meanwhile the viewer may have left, or another camera was chosen.
      if (bytes && want && live && selectedId === id) env.sendBin(encodeFrame(id, bytes));
    } finally {
      uploading = false;
    }
  }

  const replies: Record<string, (message: Message) => void> = {
    list({ cams }) {
      cameras = rowsOf(cams, readCamera).map((camera) => ({ ...camera, ...drafts.get(camera.id) }));
      if (!selected()) {
        // Also when there is none: the server must hear that nothing is watched.
        selectedId = -1;
        choose(cameras[0]?.id ?? 0);
      }
    },
    select: ({ id }) => choose(toNumber(id)),
    want({ id, on }) {
      if (toNumber(id) === selectedId) want = Boolean(on);
    },
    ok({ msg }) {
      env.note(String(msg ?? ''), true);
      if (isChanging) ask('list');
      isChanging = false;
    },
    err: ({ msg }) => env.note(String(msg ?? ''), false),
  };

  return {
    get cameras() {
      return cameras;
    },
    get selected() {
      return selected();
    },
    get want() {
      return want;
    },
    get failed() {
      return failed;
    },
    show,
    choose,
    edit(id, change) {
      drafts.set(id, { ...drafts.get(id), ...change });
      cameras = cameras.map((camera) => (camera.id === id ? { ...camera, ...change } : camera));
    },
    ask,
    center: () => (live && selected()) || null,
    tick: () => void step(),
    onMsg(message) {
      const a = String(message.a);
      if (!Object.hasOwn(replies, a)) return;
      replies[a](message);
      env.changed();
    },
  };
}
