import { splitSurfaceId } from '../../app/game/paint/paintProtocol';
import { wholeIn } from '../checks';
import type { Family, Game } from '../family';

/** Reported graffiti; who looks at them has no window of his own yet. */
export function reportsFamily({ city }: Game): Family {
  return {
    messages: {
      gfx_report(player, message) {
        const { oid } = splitSurfaceId(wholeIn(message, 'sid', 0, Number.MAX_SAFE_INTEGER));
        const known = city.objects.some(({ id }) => id === oid);
        player.send({
          t: 'gfxres',
          ok: known,
          msg: known ? 'Report sent. Thank you!' : 'There is nothing to report.',
        });
      },
    },
  };
}
