import { Mesh, MeshBasicMaterial, OrthographicCamera, PlaneGeometry, Scene, WebGLRenderer } from 'three';
import { LARGE_STROKES, SAMPLE_WALL, sampleStrokes } from '../app/game/paint/sampleWall';
import type { OverlayMaterial } from '../app/game/paint/wall/PaintPicture';
import { PaintSurface } from '../app/game/paint/wall/PaintSurface';
import { paintMemory } from '../app/game/paint/wall/paintMemory';

const SIZE = 512;

async function settle(): Promise<void> {
  do {
    PaintSurface.updateActive(14);
    await new Promise((resolve) => setTimeout(resolve, 5));
  } while (PaintSurface.activeCount() > 0);
}

/** The sample wall as a surface of the game paints it; straight colours, row by row from the top, base64. */
export async function samplePixels(count: number): Promise<string> {
  const surface = new PaintSurface(SAMPLE_WALL);
  surface.addStrokes(sampleStrokes(count));
  await settle();
  const context = surface.texture!.image.getContext('2d')!;
  const { data } = context.getImageData(0, 0, surface.W, surface.H);
  let text = '';
  for (let i = 0; i < data.length; i += 8192) text += String.fromCharCode(...data.subarray(i, i + 8192));
  return btoa(text);
}

/** Shows a surface on a real GPU context and reads back what is seen. */
function createStage() {
  const renderer = new WebGLRenderer();
  renderer.setSize(SIZE, SIZE, false);
  PaintSurface.setRenderer(renderer);
  const scene = new Scene();
  const camera = new OrthographicCamera(-1, 1, 1, -1, 0, 2);
  camera.position.z = 1;
  // Both sides are odd: their pixels don't lie exactly under those of the smaller pictures.
  const surface = new PaintSurface({ id: 5, widthM: 5.01, heightM: 2.003 });
  const material = new MeshBasicMaterial({ transparent: true, visible: false });
  surface.material = material as unknown as OverlayMaterial;
  scene.add(new Mesh(new PlaneGeometry(2, 2), material));
  /** From afar the smaller pictures of the texture are seen. */
  const see = (zoom = 1) => {
    camera.zoom = zoom;
    camera.updateProjectionMatrix();
    renderer.render(scene, camera);
    const gl = renderer.getContext();
    const pixels = new Uint8Array(SIZE * SIZE * 4);
    gl.readPixels(0, 0, SIZE, SIZE, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    return pixels;
  };
  return { surface, see, renderer };
}

function largestDifference(a: Uint8Array, b: Uint8Array): number {
  return a.reduce((most, value, index) => Math.max(most, Math.abs(value - b[index])), 0);
}

/** Largest difference of a pixel between the changes copied one by one and one complete upload. */
export async function partsAgainstWhole(): Promise<{ difference: number; wholeUploads: number }> {
  const { surface, see } = createStage();
  const strokes = sampleStrokes(30);
  for (const stroke of strokes) {
    surface.addStrokes([stroke]);
    await settle();
  }
  return differenceToWhole(surface, see);
}

function differenceToWhole(surface: PaintSurface, see: (zoom: number) => Uint8Array) {
  const views = [1, 0.4, 0.15, 0.03];
  const parts = views.map(see);
  const wholeUploads = surface.texture!.version;
  surface.texture!.needsUpdate = true;
  const differences = views.map((zoom, i) => largestDifference(parts[i], see(zoom)));
  return { difference: Math.max(...differences), wholeUploads };
}

/** The same for a wall that was painted over while it was hidden, and once more when it came into view. */
export async function afterHiding(): Promise<number> {
  const { surface, see } = createStage();
  const [first, large, last] = [sampleStrokes(1), [LARGE_STROKES[6].stroke], sampleStrokes(2).slice(1)];
  let shown = true;
  surface.isShown = () => shown;
  for (const strokes of [first, large, last]) {
    shown = strokes !== large;
    surface.addStrokes(strokes);
    await settle();
  }
  return differenceToWhole(surface, see).difference;
}

/** The same for a wall that was hidden until its texture was freed and its canvas packed. */
export async function afterRest(): Promise<{ difference: number; packed: boolean }> {
  const { surface, see } = createStage();
  let shown = true;
  surface.isShown = () => shown;
  surface.addStrokes(sampleStrokes(30));
  await settle();
  const before = see();
  Object.assign(paintMemory, { canvasBytes: 1, restMs: 0, hiddenMs: 0 });
  shown = false;
  for (let second = 0; second < 40 && surface.texture!.image.width > 1; second++) {
    PaintSurface.updateActive();
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  const packed = surface.texture!.image.width === 1;
  Object.assign(paintMemory, { canvasBytes: 2 ** 30, hiddenMs: 30_000 });
  shown = true;
  see();
  await settle();
  return { difference: largestDifference(before, see()), packed };
}

/** Largest difference of a pixel after the graphics card was lost while the canvas lay packed. */
export async function afterLostContext(): Promise<number> {
  const { surface, see, renderer } = createStage();
  surface.addStrokes(sampleStrokes(30));
  await settle();
  const before = see();
  await surface.picture.pack();
  const restored = new Promise((resolve) => {
    renderer.domElement.addEventListener('webglcontextlost', () => setTimeout(renderer.forceContextRestore));
    renderer.domElement.addEventListener('webglcontextrestored', resolve);
  });
  renderer.forceContextLoss();
  await restored;
  // The first picture finds out what is missing.
  see();
  await settle();
  return largestDifference(before, see());
}
