import { paintGround } from '../catalog/groundTextures';
import { CATALOG_BY_KIND } from '../catalog/registry';
import { type Pieces, workAhead } from '../core/workAhead';
import type { Game } from './game';

/** While the player logs in the page has nothing to do: what doesn't depend on the server is made ready then. */
export function readyAhead(game: Game): void {
  workAhead(piecesOf(game), () => !game.session.playing);
}

function* piecesOf({ city, creatures, prewarm, vehicles }: Game): Pieces {
  // The longest piece comes before anybody types.
  creatures.prewarm();
  yield;
  yield* paintGround();
  city.prepareKinds(CATALOG_BY_KIND.keys());
  while (city.prepareNext()) {
    yield;
    yield* prewarm.settled();
  }
  for (const sample of [...city.samples(), ...vehicles.samples()]) {
    prewarm.compile(sample);
    yield* prewarm.settled();
  }
  yield* prewarm.pieces();
}
