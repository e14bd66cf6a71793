/** Reach of a spray can in metres; the server checks with the same value. */
export const SPRAY_REACH = 2.5;

/** Where a paintable face that stands upright is in the world; metres. */
export interface WallRecord {
  /** Centre. */
  x: number;
  z: number;
  /** Height of the lower edge. */
  y0: number;
  /** Horizontal unit normal, to the front side. */
  nx: number;
  nz: number;
  /** Horizontal unit direction of the face's u axis. */
  tx: number;
  tz: number;
  widthM: number;
  heightM: number;
  /** 1 when the face's v axis runs up in the world, −1 when it runs down (a mirrored model). */
  vSign: 1 | -1;
}

const CELL_M = 8;

interface Entry {
  wall: WallRecord;
  cells: number[];
  /** Walls are answered in the order in which they were added. */
  order: number;
  seen: number;
}

/** Wall records by surface id, with a grid that finds those near a place. */
export class WallTable extends Map<number, WallRecord> {
  private readonly placed = new Map<number, Entry>();
  private readonly cells = new Map<number, Entry[]>();
  private added = 0;
  private query = 0;

  override set(id: number, wall: WallRecord): this {
    this.delete(id);
    super.set(id, wall);
    const entry = { wall, cells: cellsOfWall(wall), order: ++this.added, seen: 0 };
    this.placed.set(id, entry);
    for (const key of entry.cells) {
      const cell = this.cells.get(key);
      if (cell) cell.push(entry);
      else this.cells.set(key, [entry]);
    }
    return this;
  }

  override delete(id: number): boolean {
    const entry = this.placed.get(id);
    for (const key of entry?.cells ?? []) {
      const rest = this.cells.get(key)!.filter((other) => other !== entry);
      if (rest.length > 0) this.cells.set(key, rest);
      else this.cells.delete(key);
    }
    this.placed.delete(id);
    return super.delete(id);
  }

  override clear(): void {
    this.placed.clear();
    this.cells.clear();
    super.clear();
  }

  /** Writes into `out` every wall that comes within `radius` of a place, and perhaps some beyond. */
  near(x: number, z: number, radius: number, out: WallRecord[]): WallRecord[] {
    out.length = 0;
    const query = ++this.query;
    found.length = 0;
    for (let i = cellOf(x - radius); i <= cellOf(x + radius); i++) {
      for (let j = cellOf(z - radius); j <= cellOf(z + radius); j++) {
        for (const entry of this.cells.get(cellKey(i, j)) ?? NONE) {
          if (entry.seen === query) continue;
          entry.seen = query;
          found.push(entry);
        }
      }
    }
    found.sort(byOrder);
    for (const entry of found) out.push(entry.wall);
    return out;
  }
}

/** Every upright paintable face of the loaded world. */
export const SURFACES = new WallTable();

const NONE: Entry[] = [];
const found: Entry[] = [];
const byOrder = (a: Entry, b: Entry) => a.order - b.order;
const cellOf = (metres: number) => Math.floor(metres / CELL_M);
const cellKey = (i: number, j: number) => i * 1048576 + j;

/** The cells of the box around the wall's footprint, which is a line. */
function cellsOfWall({ x, z, tx, tz, widthM }: WallRecord): number[] {
  const halfX = Math.abs(tx) * widthM * 0.5;
  const halfZ = Math.abs(tz) * widthM * 0.5;
  const keys: number[] = [];
  for (let i = cellOf(x - halfX); i <= cellOf(x + halfX); i++) {
    for (let j = cellOf(z - halfZ); j <= cellOf(z + halfZ); j++) keys.push(cellKey(i, j));
  }
  return keys;
}
