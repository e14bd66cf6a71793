import type { PlacedObject } from '../../app/game/sim/types';

const QUARTER = Math.PI / 2;

export interface Extra {
  /** Height above the ground, m. */
  y?: number;
  /** Scale. */
  s?: number;
  /** Length factor. */
  ln?: number;
  /** Loot list. */
  l?: number;
}

/**
 * A place to build on, with a frame of its own: metres from its middle, x to the right and z to the front.
 * Turns are in quarters: 0 faces the front, 1 the right, 2 the back, 3 the left.
 */
export interface Site {
  put(kind: string, x: number, z: number, turn?: number, extra?: Extra): void;
  /**
   * A plan, one kind a line: its places as x,z and what they have in common.
   *   container  -18,0 -18,3  turn 1 y 2.6
   * `turn` in quarters, `y` height, `s` scale, `ln` length factor, `l` loot list.
   */
  lay(plan: string): void;
  /** A place within this one. */
  at(x: number, z: number, turn?: number, y?: number): Site;
  /** Repeatable numbers from 0 to below 1. */
  chance(): number;
}

/**
 * Everything of one area. Stored paint names an object by its id, so each area counts from a number of its
 * own, and adding to one moves no paint in another.
 */
export function createArea(objects: PlacedObject[], firstId: number): Site {
  let id = firstId;
  let seed = firstId;

  function chance(): number {
    seed = (Math.imul(seed, 1103515245) + 12345) & 0x7fffffff;
    return ((seed >> 8) & 0xffff) / 0x10000;
  }

  function site(cx: number, cz: number, facing: number, level: number): Site {
    const cos = Math.cos(facing * QUARTER);
    const sin = Math.sin(facing * QUARTER);
    const world = (x: number, z: number) => [cx + x * cos + z * sin, cz - x * sin + z * cos] as const;
    const self: Site = {
      chance,
      put(kind, x, z, turn = 0, extra = {}) {
        const [wx, wz] = world(x, z);
        const y = level + (extra.y ?? 0);
        const o: PlacedObject = { id: id++, k: kind, x: round(wx), z: round(wz) };
        const r = (((turn + facing) % 4) + 4) % 4;
        if (r !== 0) o.r = round(r * QUARTER, 10000);
        if (y !== 0) o.y = round(y);
        if (extra.s) o.s = extra.s;
        if (extra.ln) o.ln = extra.ln;
        if (extra.l) o.l = extra.l;
        objects.push(o);
      },
      lay(plan) {
        for (const { kind, places, turn, extra } of read(plan)) {
          for (const [x, z] of places) self.put(kind, x, z, turn, extra);
        }
      },
      at(x, z, turn = 0, y = 0) {
        const [wx, wz] = world(x, z);
        return site(wx, wz, facing + turn, level + y);
      },
    };
    return self;
  }

  return site(0, 0, 0, 0);
}

interface Line {
  kind: string;
  places: number[][];
  turn?: number;
  extra: Extra;
}

/** Plans already read: rooms and yards are laid out many times. */
const plans = new Map<string, Line[]>();

function read(plan: string): Line[] {
  let lines = plans.get(plan);
  if (!lines) {
    lines = plan.trim().split('\n').map(readLine);
    plans.set(plan, lines);
  }
  return lines;
}

function readLine(line: string): Line {
  const [kind, ...words] = line.trim().split(/\s+/);
  const places = words.filter((word) => word.includes(',')).map((word) => word.split(',').map(Number));
  const { turn, ...extra } = Object.fromEntries(
    words.flatMap((word, i) => (/^[a-z]/.test(word) ? [[word, Number(words[i + 1])]] : [])),
  );
  return { kind, places, turn, extra };
}

function round(value: number, parts = 1000): number {
  return Math.round(value * parts) / parts;
}
