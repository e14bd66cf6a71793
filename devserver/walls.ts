import { encodePaintBatch, encodeSurfaceImage } from '../app/game/paint/paintProtocol';
import { drawWallPicture } from './wallPictures';

/** Strokes since the last picture, or since the first stroke, that are worth a new one. */
const CROWDED = 300;
/** One batch frame, bytes. */
const MAX_BATCH = 60_000;

export interface WallStroke {
  bytes: Uint8Array;
  /** Account of the painter; 0: nobody's, as what a sticker takes away. */
  uid: number;
  /** s since the epoch */
  at: number;
}

export interface Wall {
  readonly sid: number;
  /** m; the first size reported counts. */
  size: { widthM: number; heightM: number } | undefined;
  /** All strokes in drawing order. */
  strokes: WallStroke[];
  /** Stands for the first strokes. */
  picture: { bytes: Uint8Array; covers: number } | undefined;
  version: number;
  drawing: Promise<void> | undefined;
}

/** The strokes since the picture: who made them is still known, and they can be taken away. */
export const liveStrokes = ({ strokes, picture }: Wall): readonly WallStroke[] =>
  strokes.slice(picture?.covers ?? 0);

/** The painted walls of the world. They live as long as the server. */
export function createWalls() {
  const walls = new Map<number, Wall>();

  function wallOf(sid: number): Wall {
    let wall = walls.get(sid);
    if (!wall) {
      wall = { sid, size: undefined, strokes: [], picture: undefined, version: 0, drawing: undefined };
      walls.set(sid, wall);
    }
    return wall;
  }

  async function draw(wall: Wall, size: { widthM: number; heightM: number }) {
    const { strokes } = wall;
    const covers = strokes.length;
    const bytes = await drawWallPicture(
      { id: wall.sid, ...size },
      strokes.map((stroke) => stroke.bytes),
    );
    // Meanwhile the wall may have been cleared.
    if (wall.strokes !== strokes) return;
    wall.picture = { bytes, covers };
    wall.version++;
  }

  return {
    get: (sid: number) => walls.get(sid),

    setSize(sid: number, widthM: number, heightM: number) {
      wallOf(sid).size ??= { widthM, heightM };
    },

    add(sid: number, bytes: Uint8Array, uid: number) {
      const wall = wallOf(sid);
      wall.strokes.push({ bytes, uid, at: Math.floor(Date.now() / 1000) });
      const covered = wall.picture?.covers ?? 0;
      // Every picture is drawn from the first stroke on, so they come at growing distances.
      if (wall.strokes.length - covered < Math.max(CROWDED, covered / 2) || !wall.size || wall.drawing)
        return;
      wall.drawing = draw(wall, wall.size)
        .catch((error) => console.error(`Picture of wall ${sid} failed:`, error))
        .finally(() => {
          wall.drawing = undefined;
        });
    },

    clear(sid: number) {
      const wall = walls.get(sid);
      if (!wall) return;
      wall.strokes = [];
      wall.picture = undefined;
    },

    /** Another surface takes over what is painted on one. */
    move(from: number, to: number): Wall | undefined {
      const wall = walls.get(from);
      if (!wall) return undefined;
      const moved = { ...wall, sid: to, drawing: undefined };
      walls.delete(from);
      walls.set(to, moved);
      return moved;
    },

    /** Takes away what an account has painted since the picture; answers how many strokes that were. */
    removeBy(sid: number, uid: number): number {
      const wall = walls.get(sid);
      if (!wall) return 0;
      const before = wall.strokes;
      const covered = wall.picture?.covers ?? 0;
      wall.strokes = before.filter((stroke, i) => i < covered || stroke.uid !== uid);
      return before.length - wall.strokes.length;
    },

    /** What a client needs to show the wall: its picture, then the strokes made since. */
    framesOf({ sid, strokes, picture, version }: Wall): Uint8Array[] {
      const frames = picture ? [encodeSurfaceImage(sid, version, picture.bytes)] : [];
      let batch: Uint8Array[] = [];
      let bytes = 0;
      for (const { bytes: stroke } of strokes.slice(picture?.covers ?? 0)) {
        if (bytes + stroke.length > MAX_BATCH) {
          frames.push(encodePaintBatch(sid, batch));
          batch = [];
          bytes = 0;
        }
        batch.push(stroke);
        bytes += stroke.length + 2;
      }
      if (batch.length > 0) frames.push(encodePaintBatch(sid, batch));
      return frames;
    },
  };
}
