import { Nonsense, textOf } from '../checks';
import type { Family, Game } from '../family';
import { START_MODELS } from '../startModels';

const MAX_CODE = 64;

export interface ModelsFamily extends Family {
  saved(kind: string): ReadonlyMap<string, unknown>;
  /** Told before everybody hears of a change. */
  onChange: ((kind: string, code: string) => void) | undefined;
}

/** The part models that administrators build; every change reaches everybody at once. */
export function modelsFamily(game: Game): ModelsFamily {
  const saved = new Map(
    Object.entries(START_MODELS).map(([kind, models]) => [
      kind,
      new Map<string, unknown>(Object.entries(models)),
    ]),
  );

  const told = () =>
    Object.fromEntries([...saved].map(([kind, models]) => [kind, Object.fromEntries(models)]));

  const family: ModelsFamily = {
    onChange: undefined,
    saved: (kind) => saved.get(kind) ?? new Map(),
    welcome: () => ({ models: told() }),
    messages: {
      md(player, message) {
        if (!player.admin || (message.a !== 'save' && message.a !== 'reset')) return;
        const kind = textOf(message, 'kind', MAX_CODE);
        const code = textOf(message, 'code', MAX_CODE);
        const models = saved.get(kind) ?? new Map<string, unknown>();
        saved.set(kind, models);
        if (message.a === 'reset') models.delete(code);
        else if (typeof message.model === 'object' && message.model) models.set(code, message.model);
        else throw new Nonsense('md.model');
        family.onChange?.(kind, code);
        player.send({ t: 'md', a: 'saved', reset: message.a === 'reset' });
        game.broadcast({ t: 'models', models: told() });
      },
    },
  };
  return family;
}
