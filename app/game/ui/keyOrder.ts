import { isTyping } from './keys';

/**
 * Who hears a key first. Whoever takes it keeps it from all below, the game's own keys at the end. What is held in the
 * game hears of every press and release; after that come the words that an input method composes.
 */
const LAYERS = ['held', 'question', 'phone', 'undo', 'walking', 'window'] as const;

type KeyLayer = (typeof LAYERS)[number];

/** Hears presses and releases; true: it takes the key. */
type KeyListener = (event: KeyboardEvent) => boolean;

const listeners = new Map<KeyLayer, KeyListener[]>(LAYERS.map((layer) => [layer, []]));
let listening = false;

/** Joins a layer, as its first listener. Returns what leaves it again. */
export function hearKeys(layer: KeyLayer, listener: KeyListener): () => void {
  if (!listening) {
    listening = true;
    addEventListener('keydown', passOn, { capture: true });
    addEventListener('keyup', passOn, { capture: true });
  }
  const joined = listeners.get(layer)!;
  joined.unshift(listener);
  return () => void joined.splice(joined.indexOf(listener), 1);
}

function passOn(event: KeyboardEvent) {
  const takes = (layer: KeyLayer) => [...listeners.get(layer)!].some((listener) => listener(event));
  if (LAYERS.some((layer) => takes(layer) || (layer === 'held' && isComposing(event))))
    event.stopImmediatePropagation();
}

/**
 * Whether a press chooses, ends or gives up what is written in Japanese, Chinese or Korean. Where a word begins, and in
 * a list of suggestions, only the number tells. Some input methods put it on every key, also where nobody writes.
 */
const isComposing = (event: KeyboardEvent) =>
  event.type === 'keydown' && isTyping(event) && (event.isComposing || event.keyCode === 229);
