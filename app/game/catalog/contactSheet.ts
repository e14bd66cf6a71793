import {
  AmbientLight,
  Box3,
  Color,
  DirectionalLight,
  GridHelper,
  Group,
  PerspectiveCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import type { CatalogEntry } from './types';

/** Size of one picture on the sheet in pixels. */
const WIDTH = 312;
const HEIGHT = 270;

/**
 * Draws a page of models with their keys, labels and sizes; the grid has 1 m cells.
 * `from` is the side the camera looks from: 'front' (+z and a little right) or 'back'.
 */
export function contactSheet(entries: readonly CatalogEntry[], from: 'front' | 'back' = 'front'): void {
  document.body.style.cssText = 'margin:0;background:#20242c;color:#e8eaee;font:12px sans-serif';
  const page = document.createElement('div');
  page.style.cssText = 'display:flex;flex-wrap:wrap;gap:4px;padding:4px';
  document.body.append(page);
  const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  renderer.setSize(WIDTH, HEIGHT);
  for (const entry of entries) {
    const cell = document.createElement('figure');
    cell.style.cssText = `margin:0;width:${WIDTH}px`;
    const caption = document.createElement('figcaption');
    cell.append(picture(renderer, entry, from, caption), caption);
    page.append(cell);
  }
  renderer.dispose();
}

function picture(
  renderer: WebGLRenderer,
  entry: CatalogEntry,
  from: 'front' | 'back',
  caption: HTMLElement,
): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = WIDTH;
  canvas.height = HEIGHT;
  const model = new Group();
  try {
    entry.build(model);
  } catch (error) {
    caption.textContent = `${entry.k} cannot be built: ${error}`;
    return canvas;
  }
  const box = new Box3().setFromObject(model, true);
  const size = box.getSize(new Vector3());
  const middle = box.getCenter(new Vector3());
  const metres = [size.x, size.y, size.z].map((side) => side.toFixed(2)).join(' × ');
  caption.textContent = `${entry.k} · ${entry.name} · ${metres}${entry.nomap ? ' · nomap' : ''}`;

  const scene = new Scene();
  scene.background = new Color(0x8fa3b8);
  const sun = new DirectionalLight(0xffffff, 2.4);
  sun.position.set(4, 9, from === 'front' ? 6 : -6);
  const span = Math.ceil(Math.max(size.x, size.z)) + 2;
  scene.add(model, sun, new AmbientLight(0xffffff, 1.1), new GridHelper(span, span, 0x5b6b7c, 0x76889b));
  const reach = Math.max(size.length() / 2, 0.2);
  const camera = new PerspectiveCamera(32, WIDTH / HEIGHT, reach / 20, reach * 20);
  const side = from === 'front' ? 1 : -1;
  camera.position
    .set(0.55 * side, 0.5, side)
    .normalize()
    .multiplyScalar(reach * 3.7)
    .add(middle);
  camera.lookAt(middle);
  renderer.render(scene, camera);
  canvas.getContext('2d')?.drawImage(renderer.domElement, 0, 0);
  return canvas;
}

function isEntries(value: unknown): value is CatalogEntry[] {
  return Array.isArray(value) && value.length > 0 && typeof value[0]?.build === 'function';
}

/**
 * For `npx tsx tools/sheet.ts app/game/catalog/contactSheet.ts out.png 1600 1000 "<file> [words] [back]"`:
 * the entries of a file of this folder (`camp`, `general/parts`) or of the whole `registry`; a word
 * picks the entries whose key or category contains it.
 */
export default async function sheet(argument: string): Promise<void> {
  const [file = 'registry', ...rest] = argument.split(' ').filter(Boolean);
  const words = rest.filter((word) => word !== 'back');
  const kit: Record<string, unknown> = await import(/* @vite-ignore */ `./${file}.ts`);
  const lists = file === 'registry' ? [kit.BUILD_CATALOG] : Object.values(kit);
  const entries = lists.filter(isEntries).flat();
  const chosen = entries.filter(
    (entry) => words.length === 0 || words.some((word) => entry.k.includes(word) || entry.cat.includes(word)),
  );
  contactSheet(chosen, rest.includes('back') ? 'back' : 'front');
}
