import { cellAt, shapeHas } from '../../app/game/sim/collision';
import type { Point } from '../../app/game/sim/types';
import type { Family, Game } from '../family';
import { sees } from '../view';

/** m/s, and how long a bullet flies, s. */
const SPEED = 60;
const FLIGHT = 0.8;
/** Above the ground, m. */
const HEIGHT = 0.9;
/** Distance between two looks at what is in the way, m. */
const LOOK = 0.5;
/** Least time between two shots of a player, ms. */
const PAUSE = 120;

interface Bullet extends Point {
  readonly id: number;
  /** Who fired it. */
  readonly o: number;
  readonly vx: number;
  readonly vz: number;
  left: number;
}

export interface ShotsFamily extends Family {
  fire(shooter: Point & { id: number }, aim: number): void;
  /** Asks from now on at every point of a bullet's way whether it hits there; `shooter` is who fired it. */
  addTarget(isHit: (at: Point, shooter: number) => boolean): void;
}

/** Bullets in flight. Players have no firearms; administrators let one fly with every command that shoots. */
export function shotsFamily({ now, terrain, world }: Game): ShotsFamily {
  const targets: ((at: Point, shooter: number) => boolean)[] = [];
  const firedAt = new Map<number, number>();
  let bullets: Bullet[] = [];
  let lastId = 0;

  function isWall({ x, z }: Point): boolean {
    const bodies = cellAt(world, x, z) ?? [];
    return bodies.some(({ shapes }) =>
      shapes.some((shape) => !shape.ns && shape.lo < HEIGHT && shape.h > HEIGHT && shapeHas(shape, x, z)),
    );
  }

  function fly(bullet: Bullet, dt: number): boolean {
    const steps = Math.ceil((SPEED * dt) / LOOK);
    for (let i = 0; i < steps; i++) {
      bullet.x += (bullet.vx * dt) / steps;
      bullet.z += (bullet.vz * dt) / steps;
      if (isWall(bullet) || targets.some((isHit) => isHit(bullet, bullet.o))) return false;
    }
    bullet.left -= dt;
    return bullet.left > 0;
  }

  function fire({ id, x, z }: Point & { id: number }, aim: number): void {
    const [vx, vz] = [Math.sin(aim) * SPEED, Math.cos(aim) * SPEED];
    bullets.push({ id: ++lastId, o: id, x, z, vx, vz, left: FLIGHT });
  }

  return {
    fire,
    addTarget: (isHit) => void targets.push(isHit),
    onCommand({ admin, id, aim, move }, { shoot }) {
      if (shoot !== true || !admin || now() - (firedAt.get(id) ?? 0) < PAUSE) return;
      firedAt.set(id, now());
      fire({ id, x: move.x, z: move.z }, aim);
    },
    onTick(dt) {
      bullets = bullets.filter((bullet) => fly(bullet, dt));
    },
    onState(player, state) {
      for (const { left, ...row } of bullets) {
        if (sees(player, row))
          state.bullets.push({ ...row, y: terrain.height(row.x, row.z) + HEIGHT, w: 0, tr: 1 });
      }
    },
    onLeave: ({ id }) => void firedAt.delete(id),
  };
}
