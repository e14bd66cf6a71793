import { inHide } from '../app/game/sim/bounds';
import { colBlockedAt } from '../app/game/sim/collision';
import type { PlacedObject, Point } from '../app/game/sim/types';
import type { Game } from './family';

/** Radius of a start marker at scale 1, m. */
const START_RADIUS = 2;

/** A free place at a random start marker, those for newcomers first when it is somebody's first time. */
export function startPoint(game: Game, isNew: boolean): Point {
  const markers = (kind: string) => game.city.objects.filter((object) => object.k === kind);
  const newcomers = isNew ? markers('spawn_new') : [];
  const starts = newcomers.length > 0 ? newcomers : markers('spawn_pt');
  const marker = starts[Math.floor(Math.random() * starts.length)] ?? { id: 0, k: '', x: 0, z: 0 };
  for (let attempt = 0; attempt < 50; attempt++) {
    const point = pointIn(marker);
    if (!colBlockedAt(game.world, point.x, point.z) && !inHide(point.x, point.z)) return point;
  }
  return { x: marker.x, z: marker.z };
}

function pointIn({ x, z, s = 1 }: PlacedObject): Point {
  const angle = Math.random() * 2 * Math.PI;
  const distance = Math.sqrt(Math.random()) * START_RADIUS * s;
  return { x: x + Math.sin(angle) * distance, z: z + Math.cos(angle) * distance };
}
