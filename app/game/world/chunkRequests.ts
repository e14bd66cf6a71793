import type { ViewRect } from '../core/session';
import { HIDE, inHide } from '../sim/bounds';
import type { Point } from '../sim/types';
import type { Send } from '../wire';
import { type Chunks, chunkKey, type LoadedChunk } from './chunks';
import { CHUNK } from './groundMesh';
import { createLookAhead } from './lookAhead';

/** Metres beyond the visible area that are built too, so that nothing appears at its edge. */
const CHUNK_BUFFER = 24;
/** Metres beyond the built area before a chunk goes. */
const CHUNK_KEEP = 32;
const CHUNKS_PER_FRAME = 2;
const PRELOAD_R = 128;
/** With nothing missing, the search runs in every fourth frame. */
const IDLE_FRAMES = 4;

export interface StreamingEnv {
  chunks: Chunks;
  send: Send;
  clock: () => number;
  loading: () => boolean;
  /** Marks loading activity. */
  loadTouch: () => void;
}

export interface Streaming {
  setViewRect(rect: ViewRect): void;
  /**
   * Builds, shows and unloads chunks around the player. `sight` is how far the fog lets him see at eye height
   * (0 from above), `extra` a second centre that is looked at.
   */
  updateWorld(px: number, pz: number, viewFactor: number, sight?: number, extra?: Point | null): void;
  /** The chunk an `objs` answer belongs to: the one that asked, if it is still there. */
  claimAnswer(cx: number, cz: number): LoadedChunk | undefined;
  /** The server has sent everything of a request. */
  closeRequest(q: number): void;
  resetRequests(): void;
  readonly worldMissing: number;
  /** When missing chunks were last looked for, ms. */
  readonly lookedAt: number;
  readonly loadOpen: ReadonlySet<number>;
}

/** What is built and what is drawn around one centre. */
interface Area extends Point {
  hide: boolean;
  sight: number;
  load: Box;
  seen: Box;
}

interface Box {
  x0: number;
  z0: number;
  x1: number;
  z1: number;
}

interface Missing {
  cx: number;
  cz: number;
  distance: number;
  visible: boolean;
}

export function createStreaming(env: StreamingEnv): Streaming {
  const { chunks, send, clock } = env;
  const lookAhead = createLookAhead();
  const areas = [newArea(), newArea()];
  let centres = 1;
  let rect: ViewRect = { side: 38, fwd: 20, back: 10 };
  let needTick = 0;
  let needPending = true;
  let worldMissing = 0;
  let lookedAt = 0;
  let lastRequest = 0;
  const loadOpen = new Set<number>();
  /** Chunks that wait for their objects, by request. */
  const waiting = new Map<number, LoadedChunk[]>();

  function setArea(area: Area, x: number, z: number, factor: number, sight: number): void {
    const { load, seen } = area;
    area.x = x;
    area.z = z;
    area.hide = false;
    area.sight = sight;
    seen.x0 = x - rect.side * factor - CHUNK_BUFFER;
    seen.x1 = x + rect.side * factor + CHUNK_BUFFER;
    seen.z0 = z - rect.fwd * factor - CHUNK_BUFFER;
    seen.z1 = z + rect.back * factor + CHUNK_BUFFER;
    load.x0 = Math.min(seen.x0, x - sight);
    load.x1 = Math.max(seen.x1, x + sight);
    load.z0 = Math.min(seen.z0, z - sight);
    load.z1 = Math.max(seen.z1, z + sight);
  }

  function widen(area: Area, now: number): void {
    const { load, x, z } = area;
    const ahead = lookAhead(x, z, now);
    load.x0 = Math.min(load.x0, x - PRELOAD_R) + Math.min(0, ahead.x);
    load.x1 = Math.max(load.x1, x + PRELOAD_R) + Math.max(0, ahead.x);
    load.z0 = Math.min(load.z0, z - PRELOAD_R) + Math.min(0, ahead.z);
    load.z1 = Math.max(load.z1, z + PRELOAD_R) + Math.max(0, ahead.z);
  }

  /** One chunk at most: releasing a whole row at once would stall the frame. */
  function unloadOne(): void {
    for (const chunk of chunks.world!.chunks.values()) {
      let kept = false;
      for (let i = 0; i < centres; i++) kept ||= overlaps(areas[i].load, chunk.cx, chunk.cz, CHUNK_KEEP);
      if (kept) continue;
      chunks.disposeChunk(chunk);
      return;
    }
  }

  /** `reach` is how far the chunk's objects stick out over its edges. */
  function inView(cx: number, cz: number, reach = 0): boolean {
    for (let i = 0; i < centres; i++) if (sees(areas[i], cx, cz, reach)) return true;
    return false;
  }

  /** Squared distance to the nearest centre: around a far camera the city comes as it does around the player. */
  function distanceTo(x: number, z: number): number {
    let nearest = Number.POSITIVE_INFINITY;
    for (let i = 0; i < centres; i++)
      nearest = Math.min(nearest, (x - areas[i].x) ** 2 + (z - areas[i].z) ** 2);
    return nearest;
  }

  /** One chunk turns visible per frame, the nearest first, so that its upload is spread over frames. */
  function reveal(): void {
    const all = env.loading();
    let next: LoadedChunk | undefined;
    let nearest = Number.POSITIVE_INFINITY;
    for (const chunk of chunks.world!.chunks.values()) {
      const wanted = inView(chunk.cx, chunk.cz, chunk.reach);
      if (wanted === chunk.visible) continue;
      if (!wanted || all) {
        chunks.setVisible(chunk, wanted);
        continue;
      }
      const distance = distanceTo(chunk.x0, chunk.z0);
      if (distance >= nearest) continue;
      nearest = distance;
      next = chunk;
    }
    if (next) chunks.setVisible(next, true);
  }

  function findMissing(): Missing[] {
    const { chunks: built, cMin, cMax } = chunks.world!;
    const listed = new Map<number, Missing>();
    for (let i = 0; i < centres; i++) {
      const area = areas[i];
      const range = area.hide ? HIDE_CHUNKS : { x0: cMin, x1: cMax, z0: cMin, z1: cMax };
      const lastX = Math.min(range.x1, Math.floor(area.load.x1 / CHUNK));
      const lastZ = Math.min(range.z1, Math.floor(area.load.z1 / CHUNK));
      for (let cx = Math.max(range.x0, Math.floor(area.load.x0 / CHUNK)); cx <= lastX; cx++) {
        for (let cz = Math.max(range.z0, Math.floor(area.load.z0 / CHUNK)); cz <= lastZ; cz++) {
          const key = chunkKey(cx, cz);
          if (built.has(key) || listed.has(key)) continue;
          const distance = distanceTo((cx + 0.5) * CHUNK, (cz + 0.5) * CHUNK);
          listed.set(key, { cx, cz, distance, visible: inView(cx, cz) });
        }
      }
    }
    return [...listed.values()].sort(
      (a, b) => Number(b.visible) - Number(a.visible) || a.distance - b.distance,
    );
  }

  function build(missing: readonly Missing[]): void {
    const world = chunks.world!;
    const visible = missing.filter((chunk) => chunk.visible).length;
    const limit = world.first ? visible : CHUNKS_PER_FRAME;
    const showNow = world.first || env.loading();
    const built = missing.slice(0, limit).map((wanted) => {
      const chunk = chunks.buildChunk(wanted.cx, wanted.cz);
      if (wanted.visible && showNow) chunks.setVisible(chunk, true);
      return chunk;
    });
    worldMissing = Math.max(0, visible - limit);
    needPending = missing.length > built.length;
    world.first = false;
    request(built);
  }

  function request(asking: LoadedChunk[]): void {
    if (asking.length === 0) return;
    const q = lastRequest + 1;
    if (!send({ t: 'objs', cs: CHUNK, c: asking.map(({ cx, cz }) => [cx, cz]), q })) return;
    lastRequest = q;
    loadOpen.add(q);
    waiting.set(q, asking);
  }

  return {
    setViewRect(next) {
      rect = next;
    },
    updateWorld(px, pz, viewFactor, sight = 0, extra) {
      if (!chunks.world) return;
      setArea(areas[0], px, pz, viewFactor, sight);
      areas[0].hide = inHide(px, pz);
      if (!areas[0].hide) widen(areas[0], clock());
      centres = extra ? 2 : 1;
      if (extra) setArea(areas[1], extra.x, extra.z, viewFactor, sight);
      unloadOne();
      reveal();
      if (!needPending && worldMissing === 0 && ++needTick % IDLE_FRAMES !== 0) return;
      lookedAt = clock();
      const missing = findMissing();
      if (missing.length > 0) {
        build(missing);
      } else {
        worldMissing = 0;
        needPending = false;
      }
    },
    claimAnswer(cx, cz) {
      for (const asking of waiting.values()) {
        const i = asking.findIndex((chunk) => chunk.cx === cx && chunk.cz === cz);
        if (i < 0) continue;
        const [chunk] = asking.splice(i, 1);
        return chunks.world?.chunks.get(chunkKey(cx, cz)) === chunk ? chunk : undefined;
      }
      return chunks.world?.chunks.get(chunkKey(cx, cz));
    },
    closeRequest(q) {
      loadOpen.delete(q);
      waiting.delete(q);
      env.loadTouch();
    },
    resetRequests() {
      loadOpen.clear();
      waiting.clear();
    },
    get worldMissing() {
      return worldMissing;
    },
    get lookedAt() {
      return lookedAt;
    },
    loadOpen,
  };
}

const HIDE_CHUNKS: Box = {
  x0: Math.floor(HIDE.x0 / CHUNK),
  x1: Math.ceil(HIDE.x1 / CHUNK) - 1,
  z0: Math.floor(HIDE.z0 / CHUNK),
  z1: Math.ceil(HIDE.z1 / CHUNK) - 1,
};

function newArea(): Area {
  const box = () => ({ x0: 0, z0: 0, x1: 0, z1: 0 });
  return { x: 0, z: 0, hide: false, sight: 0, load: box(), seen: box() };
}

/** Whether a chunk touches a box grown by a margin. */
function overlaps({ x0, z0, x1, z1 }: Box, cx: number, cz: number, margin = 0): boolean {
  return (
    (cx + 1) * CHUNK >= x0 - margin &&
    cx * CHUNK <= x1 + margin &&
    (cz + 1) * CHUNK >= z0 - margin &&
    cz * CHUNK <= z1 + margin
  );
}

/** The view rectangle; at eye height whatever the fog does not hide, in every direction. */
function sees({ x, z, seen, sight }: Area, cx: number, cz: number, reach: number): boolean {
  if (sight === 0) return overlaps(seen, cx, cz);
  const dx = Math.max(cx * CHUNK - reach - x, 0, x - reach - (cx + 1) * CHUNK);
  const dz = Math.max(cz * CHUNK - reach - z, 0, z - reach - (cz + 1) * CHUNK);
  return dx * dx + dz * dz < sight * sight;
}
