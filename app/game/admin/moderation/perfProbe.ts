/*
 * Measures what drawing costs while the game runs, and helps to find the cause by leaving out one
 * kind of mesh at a time. A wrapper around the renderer's render method and a frame counter add to
 * shared sums; a timer turns these into a row with a census of the scene, shows it in a panel and
 * logs it. The sums start again after each sample, so a row covers only the time since the one
 * before. Each mode but the normal one leaves its way back in `undo`, which runs before the next
 * mode and when the probe stops.
 */
import {
  type BufferGeometry,
  Light,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type MeshStandardMaterial,
  type Object3D,
  type Scene,
  type Texture,
  Vector2,
  type WebGLRenderer,
} from 'three';
import { fakeGlassOf } from '../../catalog/dayMaterials';
import type { World } from '../../world/types';
import styles from './perfProbe.module.css';

const INTERVAL_MS = 10_000;
/**
 * An early first row, so that the panel has figures long before the first interval is over.
 */
const FIRST_MS = 2000;
const AFTER_MODE_MS = 3000;
/**
 * At one row in 10 s this holds 100 minutes; after that the oldest row goes for each new one.
 * Changes of mode add rows and shorten that time.
 */
const MAX_ROWS = 600;
/** Mipmaps take a third more. */
const MIPMAPS = 1.33;

/**
 * F10 goes through these in order and from the last back to the first. `applyMode` compares the
 * names, so a name changed here has to change there too.
 */
const MODES = [
  'normal',
  'no glass',
  'no wall paint',
  'no stickers',
  'paint unlit',
  'half resolution',
] as const;

export interface PerfRow {
  /** Minutes since the start. */
  min: number;
  fps: number;
  mode: string;
  /** Time in render calls and their number, draw calls and triangles: each per frame. */
  renderMs: number;
  passes: number;
  calls: number;
  tris: number;
  /**
   * Textures, geometries and programs are what the renderer holds at the moment of the sample, not
   * figures per frame.
   */
  tex: number;
  geo: number;
  progs: number;
  meshes: number;
  /**
   * Counts by the mesh's own flag and layers; a hidden parent is not taken into account.
   */
  visible: number;
  glass: number;
  paintN: number;
  stickN: number;
  paintMB: number;
  lights: number;
  chunks: number;
  objs: number;
  paintActive: number;
  /**
   * Null where the browser does not offer `performance.memory`.
   */
  heapMB: number | null;
}

export interface PerfProbeOptions {
  renderer: WebGLRenderer;
  scene: Scene;
  PaintSurface: { activeCount?(): number };
  getWorld(): World | null;
  /** Further fields of every row. */
  extra?(): Record<string, unknown>;
  /**
   * Asked again at each key, sample and dump, so losing the right takes effect while the probe
   * runs.
   */
  canUse(): boolean;
  /** The next key is for the settings. */
  capturing(): boolean;
}

declare global {
  interface Window {
    perfProbeDump?: () => string | undefined;
  }
}

type AnyMesh = Mesh<BufferGeometry, Material | Material[]>;

/** F9 shows what a frame costs, F10 leaves out one suspect after the other. */
export function startPerfProbe(options: PerfProbeOptions): { rows: readonly PerfRow[] } {
  const { renderer, scene, canUse } = options;
  // The caller holds this same array, so it is emptied in place and never replaced.
  const rows: PerfRow[] = [];
  const sums = { frames: 0, ms: 0, passes: 0, calls: 0, tris: 0 };
  /** What leads back to the picture as it was, and unlit doubles of materials. */
  const undo: (() => void)[] = [];
  // Keyed weakly by the lit material, so that a double does not keep its original in memory.
  const unlit = new WeakMap<Material, MeshBasicMaterial>();
  let on = false;
  let mode = 0;
  let startedAt = 0;
  let sampledAt = 0;
  let timer: ReturnType<typeof setInterval> | undefined;
  let soon: ReturnType<typeof setTimeout> | undefined;
  let frame = 0;
  let panel: HTMLElement | undefined;

  const render = renderer.render;
  // Stays in place for good; while the probe is off it only passes the call on, with `this` and
  // the arguments unchanged.
  renderer.render = function (...args) {
    if (!on) return render.apply(this, args);
    const from = performance.now();
    render.apply(this, args);
    sums.ms += performance.now() - from;
    sums.passes++;
    // three.js clears these counters at the start of a render call unless `info.autoReset` is off,
    // so they hold this pass alone and can be added up.
    sums.calls += renderer.info.render.calls;
    sums.tris += renderer.info.render.triangles;
  };

  // Sums and `sampledAt` have to start together: the frame rate divides the one by the time since
  // the other.
  function resetSums() {
    Object.assign(sums, { frames: 0, ms: 0, passes: 0, calls: 0, tris: 0 });
    sampledAt = performance.now();
  }

  // Counts animation frames and not render calls, as one frame may render several passes.
  function countFrame() {
    sums.frames++;
    frame = requestAnimationFrame(countFrame);
  }

  function start() {
    on = true;
    // Made at the first start and used again later; stopping only hides it.
    panel ??= document.body.appendChild(document.createElement('pre'));
    panel.className = styles.panel;
    panel.hidden = false;
    panel.textContent = 'measuring ...';
    rows.length = 0;
    resetSums();
    startedAt = sampledAt;
    frame = requestAnimationFrame(countFrame);
    timer = setInterval(sample, INTERVAL_MS);
    soon = setTimeout(sample, FIRST_MS);
  }

  // Also sets the mode back to 0, so the next start measures the normal picture. The rows stay and
  // can still be dumped.
  function stop() {
    on = false;
    mode = 0;
    restore();
    clearInterval(timer);
    clearTimeout(soon);
    cancelAnimationFrame(frame);
    if (panel) panel.hidden = true;
  }

  function sample() {
    if (!canUse()) {
      stop();
      return;
    }
    const row = measure();
    // Only after measuring, which reads the sums.
    resetSums();
    rows.push(row);
    if (rows.length > MAX_ROWS) rows.shift();
    console.log('[perf]', JSON.stringify(row));
    // The differences refer to the oldest row still kept, which is the first one until the limit
    // is passed.
    if (panel) panel.textContent = panelText(row, rows[0]);
  }

  // Example: 600 frames with 1500 ms in render calls over 10,000 ms give 60 fps and 2.5 ms per
  // frame. Fields from `extra` come last and win over fields of the same name.
  function measure(): PerfRow {
    const now = performance.now();
    // Prevents a division by zero when no frame has come since the last sample, as in a background
    // tab.
    const frames = Math.max(1, sums.frames);
    const { memory, programs } = renderer.info;
    const chunks = [...(options.getWorld()?.chunks.values() ?? [])];
    const { memory: heap } = performance as { memory?: { usedJSHeapSize: number } };
    return {
      min: round((now - startedAt) / 60_000, 1),
      fps: round((sums.frames * 1000) / (now - sampledAt), 1),
      mode: MODES[mode],
      renderMs: round(sums.ms / frames, 2),
      passes: round(sums.passes / frames, 1),
      calls: Math.round(sums.calls / frames),
      tris: Math.round(sums.tris / frames),
      tex: memory.textures,
      geo: memory.geometries,
      progs: programs?.length ?? 0,
      ...census(scene),
      chunks: chunks.length,
      objs: chunks.reduce((sum, { objs }) => sum + objs.size, 0),
      paintActive: options.PaintSurface.activeCount?.() ?? 0,
      heapMB: heap ? Math.round(heap.usedJSHeapSize / 1_048_576) : null,
      ...options.extra?.(),
    };
  }

  function restore() {
    // `splice(0)` empties the list while handing it over, so a second call changes nothing.
    for (const back of undo.splice(0)) back();
  }

  /** By its layers: the city tells its batches in every frame whether they are visible. */
  function hide({ layers }: AnyMesh) {
    // An empty mask matches no camera, and setting the old mask brings back exactly the former
    // layers. Layers are not inherited: children of the mesh are still drawn.
    const { mask } = layers;
    layers.disableAll();
    undo.push(() => {
      layers.mask = mask;
    });
  }

  function unlight(mesh: AnyMesh) {
    const lit = mesh.material;
    // A mesh with several materials stays lit.
    if (Array.isArray(lit)) return;
    mesh.material = unlitOf(lit as MeshStandardMaterial);
    undo.push(() => {
      mesh.material = lit;
    });
  }

  /** Textures change while paint is drawn: then the double is made anew. */
  function unlitOf(lit: MeshStandardMaterial): MeshBasicMaterial {
    const known = unlit.get(lit);
    if (known?.map === lit.map) return known;
    // Frees what the renderer holds for the outdated double before another takes its place.
    known?.dispose();
    const { map, side, alphaTest } = lit;
    // Paint lies on the wall's own surface: the negative polygon offset pulls it towards the
    // camera, without which the two would flicker through each other.
    const made = new MeshBasicMaterial({
      ...{ map, side, alphaTest, transparent: true, depthWrite: false },
      ...{ polygonOffset: true, polygonOffsetFactor: -1, polygonOffsetUnits: -1 },
    });
    unlit.set(lit, made);
    return made;
  }

  function halve() {
    const ratio = renderer.getPixelRatio();
    const set = (next: number) => {
      // The size is read without the pixel ratio, and `false` leaves the canvas's CSS size alone.
      // So 800 × 450 at ratio 2 goes from 1600 × 900 to 800 × 450 pixels but fills the same area
      // on screen.
      const { x, y } = renderer.getSize(new Vector2());
      renderer.setPixelRatio(next);
      renderer.setSize(x, y, false);
    };
    set(ratio / 2);
    undo.push(() => set(ratio));
  }

  function applyMode() {
    // Comes first, so that modes never add up and `halve` starts from the full ratio.
    restore();
    const name = MODES[mode];
    if (name === 'half resolution') halve();
    if (name === 'normal' || name === 'half resolution') return;
    scene.traverse((node) => {
      // Works on what is shown at this moment; meshes that join the scene later keep their look in
      // this mode.
      if (!isMesh(node) || !isShown(node)) return;
      const kind = kindOf(node);
      if (name === 'no glass' && isGlass(node)) hide(node);
      if ((name === 'no wall paint' && kind === 'paint') || (name === 'no stickers' && kind === 'sticker'))
        hide(node);
      if (name === 'paint unlit' && kind) unlight(node);
    });
  }

  function nextMode() {
    mode = (mode + 1) % MODES.length;
    applyMode();
    // Frames of the old mode must not count in the first row of the new one.
    resetSums();
    // Several quick presses thus lead to one early sample, 3 s after the last. The regular
    // interval runs on and may come sooner.
    clearTimeout(soon);
    soon = setTimeout(sample, AFTER_MODE_MS);
  }

  addEventListener(
    'keydown',
    (event) => {
      // While the probe is off, F10 keeps its usual meaning in the browser.
      const isKey = event.code === 'F9' || (event.code === 'F10' && on);
      if (!isKey || !canUse() || options.capturing()) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (event.code === 'F10') nextMode();
      else if (on) stop();
      else start();
    },
    { capture: true },
  );
  // Shows the rows as a table in the console and returns them as JSON for copying.
  window.perfProbeDump = () => {
    if (!canUse()) return undefined;
    console.table(rows);
    return JSON.stringify(rows);
  };

  return { rows };
}

const isMesh = (node: Object3D): node is AnyMesh => node instanceof Mesh;
const isShown = ({ visible, layers }: AnyMesh) => visible && layers.mask !== 0;
/**
 * A mesh may have one material or a list; this always gives a list, without empty places.
 */
const materialsOf = ({ material }: AnyMesh): readonly Material[] =>
  (Array.isArray(material) ? material : [material]).filter(Boolean);
/** The city's window panes are opaque and only look like glass. */
const isGlass = (mesh: AnyMesh) =>
  !mesh.userData.graffitiOverlay &&
  materialsOf(mesh).some((material) => material.transparent || fakeGlassOf(material));

/** What the paint layer has put on a wall: paint, or a sticker. */
function kindOf(mesh: AnyMesh): 'paint' | 'sticker' | undefined {
  const materials = materialsOf(mesh);
  if (!mesh.userData.graffitiOverlay || materials.length === 0) return undefined;
  // One invisible material is enough for the mesh to count as neither.
  if (materials.some(({ visible }) => !visible)) return undefined;
  // The render order tells the two apart: 2 is paint, 1.7 a sticker, and 1.4 or less neither.
  if (mesh.renderOrder === 2) return 'paint';
  return mesh.renderOrder > 1.4 && mesh.renderOrder < 2 ? 'sticker' : undefined;
}

function census(scene: Scene) {
  const counts = { meshes: 0, visible: 0, glass: 0, paintN: 0, stickN: 0, paintMB: 0, lights: 0 };
  let bytes = 0;
  scene.traverse((node) => {
    // Lights count even when they are switched invisible, unlike the meshes by kind below.
    if (node instanceof Light) counts.lights++;
    if (!isMesh(node)) return;
    counts.meshes++;
    if (!isShown(node)) return;
    counts.visible++;
    const kind = kindOf(node);
    if (kind === 'sticker') counts.stickN++;
    else if (kind === 'paint') {
      counts.paintN++;
      // Estimates by the first material's texture. A map shared by several meshes counts once for
      // each.
      bytes += bytesOf((materialsOf(node)[0] as MeshStandardMaterial).map);
    } else if (isGlass(node)) counts.glass++;
  });
  counts.paintMB = Math.round(bytes / 1_048_576);
  return counts;
}

/**
 * Four bytes per pixel plus mipmaps: 1024 × 1024 comes to about 5.3 MB, which the census rounds to
 * 5. Without a map, or with an image of unknown size, it is 0.
 */
function bytesOf(map: Texture | null): number {
  const { width = 0, height = 0 } = (map?.image ?? {}) as { width?: number; height?: number };
  return width * height * 4 * MIPMAPS;
}

/**
 * Back to a number, so that 60.0 is written as 60.
 */
const round = (value: number, decimals: number) => Number(value.toFixed(decimals));

function panelText(row: PerfRow, first: PerfRow): string {
  // Change since the first row, with its sign: 130 after 120 gives "+10", 115 gives "-5", no
  // change "+0". Empty if either value is not a number, as with an unknown heap.
  const d = (key: keyof PerfRow) => {
    const [now, then] = [row[key], first[key]];
    if (typeof now !== 'number' || typeof then !== 'number') return '';
    return now >= then ? `+${now - then}` : `${now - then}`;
  };
  return [
    `FPS ${row.fps}   t ${row.min} min   mode: ${row.mode}  (F10)`,
    `render ${row.renderMs} ms/frame   passes ${row.passes}`,
    `calls ${row.calls}   tris ${row.tris}   (per frame, all passes)`,
    `tex ${row.tex} (${d('tex')})  geo ${row.geo} (${d('geo')})  progs ${row.progs} (${d('progs')})`,
    `meshes ${row.meshes} (${d('meshes')})  visible ${row.visible}  glass ${row.glass}  lights ${row.lights}`,
    `paint ${row.paintN} (${row.paintMB} MB)  stickers ${row.stickN}`,
    `chunks ${row.chunks}  objs ${row.objs} (${d('objs')})  paintActive ${row.paintActive}`,
    `heap ${row.heapMB ?? '-'} MB (${d('heapMB')})`,
  ].join('\n');
}
