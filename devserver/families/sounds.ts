/*
 * Keeps tuned sounds in memory by id. A player gets them all when he is welcomed, and everybody
 * gets the whole set again after a save or a reset; only administrators may ask, save or reset
 * here.
 */
import { textOf } from '../checks';
import type { Family, Game } from '../family';

const MAX_ID = 32;

/** The sounds that administrators have tuned; every change reaches everybody at once. */
export function soundsFamily(game: Game): Family {
  const saved = new Map<string, object>();
  const told = () => Object.fromEntries(saved);

  return {
    welcome: () => ({ sounds: told() }),
    messages: {
      snd(player, message) {
        if (!player.admin) {
          player.send({ t: 'snd', a: 'error', msg: 'Keine Berechtigung' });
          return;
        }
        if (message.a === 'get') {
          player.send({ t: 'snd', a: 'data', sounds: told() });
          return;
        }
        const id = textOf(message, 'id', MAX_ID);
        const reset = message.a === 'reset';
        // Resetting an unknown id does no harm. Whatever is neither `get` nor `reset` counts as
        // saving; null is an object to `typeof`, hence the second look at `def`.
        if (reset) saved.delete(id);
        else if (/^[a-z0-9_]+$/.test(id) && typeof message.def === 'object' && message.def)
          saved.set(id, message.def);
        else {
          player.send({ t: 'snd', a: 'error', msg: `„${id}“ kann nicht gespeichert werden` });
          return;
        }
        game.broadcast({ t: 'sounds', sounds: told() });
        player.send({ t: 'snd', a: 'saved', id, reset });
      },
    },
  };
}
