import type { ModelKind, ModelKinds, ModelLookup } from '../models/types';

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
  let customModels = readModels(undefined);

  return {
    get customModels() {
      return customModels;
    },
    modelOf: (kind, code) => customModels[kind].get(code),
    applyModels(models) {
      customModels = readModels(models);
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

function readModels(models: unknown): CustomModels {
  return Object.fromEntries(KINDS.map((kind) => [kind, readKind(fieldOf(models, kind))])) as CustomModels;
}

function readKind(kind: unknown): ReadonlyMap<string, unknown> {
  if (typeof kind !== 'object' || kind === null) return new Map();
  return new Map(Object.entries(kind).filter(([, model]) => typeof model === 'object' && model !== null));
}

function fieldOf(record: unknown, name: string): unknown {
  return typeof record === 'object' && record !== null && Object.hasOwn(record, name)
    ? (record as Record<string, unknown>)[name]
    : undefined;
}
