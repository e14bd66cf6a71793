import type { ModelKinds, Part, Point } from '../../../models/types';
import { clamp } from '../../../sim/math';
import type { Entry } from '../entries';

/** Where the preview's camera stands: on a ball around its target. Angles in rad, lengths in m. */
export interface Orbit {
  yaw: number;
  pitch: number;
  dist: number;
  target: Point;
}

const ZOOM_MIN = 0.03;
const ZOOM_MAX = 8;
const PITCH_MAX = 1.5;

export function cameraOf({ yaw, pitch, dist, target: [x, y, z] }: Orbit): Point {
  return [
    x + dist * Math.sin(yaw) * Math.cos(pitch),
    y + dist * Math.sin(pitch),
    z + dist * Math.cos(yaw) * Math.cos(pitch),
  ];
}

/** Moves of the pointer in px. */
export function turnOrbit(orbit: Orbit, dx: number, dy: number): void {
  orbit.yaw -= 0.008 * dx;
  orbit.pitch = clamp(orbit.pitch + 0.008 * dy, -PITCH_MAX, PITCH_MAX);
}

/** The model follows the hand. */
export function panOrbit(orbit: Orbit, dx: number, dy: number): void {
  const { yaw, dist, target } = orbit;
  const metres = 0.0016 * dist;
  target[0] -= dx * metres * Math.cos(yaw);
  target[1] += dy * metres;
  target[2] += dx * metres * Math.sin(yaw);
}

export function zoomOrbit(orbit: Orbit, factor: number): void {
  orbit.dist = clamp(orbit.dist * factor, ZOOM_MIN, ZOOM_MAX);
}

const RADIAN = Math.PI / 180;

/** The picture turns the model, the camera goes round it: the same look needs opposite angles. */
export function anglesFromView({ view }: ModelKinds['item']): [yaw: number, pitch: number] {
  const { yaw = 0, pitch = 0 } = view ?? {};
  return [-yaw * RADIAN, clamp(pitch * RADIAN, -PITCH_MAX, PITCH_MAX)];
}

/** The picture's angles for the present view, in tenths of a degree. */
export function viewFromOrbit({ yaw, pitch }: Orbit): { yaw: number; pitch: number } {
  const tenths = (angle: number) => Math.round((angle / RADIAN) * 10) / 10 + 0;
  const turn = -yaw / RADIAN;
  return { yaw: tenths((turn - 360 * Math.floor((turn + 180) / 360)) * RADIAN), pitch: tenths(pitch) };
}

/** How far from the origin parts lie, m. */
function reachOf(parts: readonly Part[]): number {
  const ends = parts.map(
    ({ x = 0, y = 0, z = 0, sx = 0, sy = 0, sz = 0 }) => Math.hypot(x, y, z) + Math.max(sx, sy, sz) / 2,
  );
  return Math.max(0, ...ends);
}

/** How an entry is first seen. */
export function firstOrbit(entry: Entry): Orbit {
  const { kind, code, item, lockedParts, model } = entry;
  const isNew = code === undefined;
  const at = (dist: number, target: Point, yaw = 0.7, pitch = isNew ? 0.2 : 0.15): Orbit => ({
    ...{ yaw, pitch, dist, target },
  });
  switch (kind) {
    case 'item': {
      const angles = anglesFromView(model as ModelKinds['item']);
      if (lockedParts) return at(1.7, [0, 0, 0.3], ...angles);
      if (item?.vehicle === 'heli') return at(11, [0, 1.4, 0.04], ...angles);
      if (item?.vehicle) return at(3.8, [0, 0.6, 0.04], ...angles);
      // The model of a vehicle can be the picture of anything.
      return at(Math.max(0.9, 3 * reachOf(model.parts)), [0, 0, 0.04], ...angles);
    }
    case 'tool':
      return at(0.5, [0, 0.02, 0], 0.9, 0.25);
    case 'helmet':
      return at(1.5, [0, 1.5, 0]);
    case 'vehicle':
      if (code === 'heli') return at(11, [0, 1.4, 0]);
      return code === 'bike' ? at(3.8, [0, 0.7, 0]) : at(2.6, [0, 0.55, 0]);
    case 'prop':
      return at(9, [0, 1.3, 0]);
    case 'backpack':
      return at(3.2, [0, 0.9, 0], 0.7 + Math.PI);
    default:
      return at(3.2, [0, isNew ? 1 : 0.9, 0]);
  }
}
