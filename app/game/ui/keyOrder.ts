/**
 * Who hears a key first. Whoever takes it keeps it from all below, the game's own keys at the end. What is held in the
 * game hears of every release.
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
  for (const layer of LAYERS) {
    for (const listener of [...listeners.get(layer)!]) {
      if (!listener(event)) continue;
      event.stopImmediatePropagation();
      return;
    }
  }
}
