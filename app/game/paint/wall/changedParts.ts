import type { Bounds } from '../paintBounds';

const MOST_PARTS = 4;
/** Sending one more part takes as long as sending so many pixels. */
const PART_PX = 10_000;

/** What has changed on a canvas: a few rectangles of whole pixels with little else in them. */
export class ChangedParts {
  readonly parts: Bounds[] = [];

  private readonly width: number;
  private readonly height: number;

  constructor(width: number, height: number) {
    this.width = width;
    this.height = height;
  }

  /** Pixels of all parts; where they overlap, more than once. */
  get area(): number {
    return this.parts.reduce((sum, part) => sum + areaOf(part), 0);
  }

  add(changed: Readonly<Bounds>): void {
    const x0 = Math.max(0, Math.floor(changed.x0));
    const y0 = Math.max(0, Math.floor(changed.y0));
    const x1 = Math.min(this.width, Math.ceil(changed.x1));
    const y1 = Math.min(this.height, Math.ceil(changed.y1));
    if (x0 >= x1 || y0 >= y1) return;
    const part = { x0, y0, x1, y1 };
    let nearest: Bounds | undefined;
    let least = this.parts.length < MOST_PARTS ? PART_PX : Number.POSITIVE_INFINITY;
    for (const other of this.parts) {
      const width = Math.max(x1, other.x1) - Math.min(x0, other.x0);
      const height = Math.max(y1, other.y1) - Math.min(y0, other.y0);
      const more = width * height - areaOf(other) - areaOf(part);
      if (more >= least) continue;
      nearest = other;
      least = more;
    }
    if (!nearest) {
      this.parts.push(part);
      return;
    }
    nearest.x0 = Math.min(nearest.x0, x0);
    nearest.y0 = Math.min(nearest.y0, y0);
    nearest.x1 = Math.max(nearest.x1, x1);
    nearest.y1 = Math.max(nearest.y1, y1);
  }

  clear(): void {
    this.parts.length = 0;
  }
}

const areaOf = ({ x0, y0, x1, y1 }: Bounds) => (x1 - x0) * (y1 - y0);
