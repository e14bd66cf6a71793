import { readModels } from '../models/readModels';
import type { ModelKind, ModelKinds, ModelLookup } from '../models/types';
import { isRecord } from '../reading';

const KINDS: readonly ModelKind[] = [
  ...(['weapon', 'backpack', 'armor', 'helmet', 'character'] as const),
  ...(['item', 'vehicle', 'skin', 'tool', 'prop'] as const),
];

export type CustomModels = { readonly [K in ModelKind]: ReadonlyMap<string, ModelKinds[K]> };

/** The models that administrators have saved. What none is saved for has a built-in look. */
export interface ModelRegistry {
  /** Replaced as a whole by every new set: look models up at the moment of use. */
  readonly customModels: CustomModels;
  readonly modelOf: ModelLookup;
  /** Takes the server's set: kind → code → model. Anything missing counts as empty. */
  applyModels(models: unknown): void;
  /** Tells of every new set, in the order of the calls. */
  onModels(listener: () => void): void;
}

export function createModelRegistry(): ModelRegistry {
  const listeners: (() => void)[] = [];
  let customModels = readModelSet(undefined);

  return {
    get customModels() {
      return customModels;
    },
    modelOf: (kind, code) => customModels[kind].get(code),
    applyModels(models) {
      customModels = readModelSet(models);
      for (const listener of listeners) {
        try {
          listener();
        } catch (error) {
          // One feature's trouble with a model does not keep the others from following.
          console.error(error);
        }
      }
    },
    onModels: (listener) => void listeners.push(listener),
  };
}

/** Kind → code → model, as the server tells it. */
export function readModelSet(models: unknown): CustomModels {
  const saved = isRecord(models) ? models : {};
  const kinds = KINDS.map((kind) => [
    kind,
    readModels(kind, Object.hasOwn(saved, kind) ? saved[kind] : undefined),
  ]);
  return Object.fromEntries(kinds) as CustomModels;
}
