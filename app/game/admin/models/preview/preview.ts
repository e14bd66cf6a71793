/*
 * Draws an entry on a WebGL canvas and finds the part under the pointer. show compares its input
 * with the last one, brings lights, meshes, figures, marks and outlines up to date and sets `due`;
 * draw renders only when `due` is set, so it can be called for each frame. Part meshes, marks and
 * arrows hang in `held`, which takes the pose, while figures and outlines stand in the scene
 * itself. Selection, outlines and hits all rely on mesh i being part i.
 */
import {
  Box3,
  BoxGeometry,
  Color,
  DirectionalLight,
  EdgesGeometry,
  GridHelper,
  Group,
  HemisphereLight,
  LineBasicMaterial,
  LineSegments,
  type Material,
  Matrix3,
  type Object3D,
  PerspectiveCamera,
  Raycaster,
  Scene,
  Vector2,
  Vector3,
  WebGLRenderer,
} from 'three';
import type { HoldPose, Part } from '../../../models/types';
import { isDecalPart, type SurfacePoint } from '../decals';
import type { Entry } from '../entries';
import { groupCenter } from '../groupOps';
import { isSmall } from '../partOps';
import type { Selection } from '../selection';
import { createArrows, createCornerAxes } from './axes';
import { cameraOf, type Orbit } from './orbit';
import { type CharacterColors, createPalette } from './palette';
import { createPartMeshes } from './partMeshes';
import { aroundInputs, surroundingsOf } from './surroundings';
import type { ViewSettings } from './viewSettings';

export interface Shown {
  entry: Entry | undefined;
  selection: Selection;
  settings: Readonly<ViewSettings>;
  /** What a logo "*" stands for. */
  maker: string;
  /** The players' character and its colours, under worn things. */
  character: { parts: readonly Part[]; colors: CharacterColors };
  /** A tool in this pose at a figure; none: the tool alone. */
  pose?: Partial<HoldPose>;
}

export interface Hit extends SurfacePoint {
  index: number;
}

export interface Preview {
  readonly orbit: Orbit;
  /** Takes over what is to be seen; only what differs is made anew. */
  show(shown: Shown): void;
  /** Draws if anything has changed. */
  draw(): void;
  /**
   * Needed after a change to `orbit`, which nothing here compares with its former state.
   */
  redraw(): void;
  resize(width: number, height: number): void;
  /** The part at a point of the page; `through`: decals are looked through. */
  hit(clientX: number, clientY: number, through?: boolean): Hit | undefined;
  /** Lets the lights of a helicopter blink; `now` in ms. */
  blink(now: number): void;
}

const OUTLINE = '#ffcc33';

export function createPreview(canvas: HTMLCanvasElement): Preview {
  const renderer = new WebGLRenderer({ canvas, antialias: true });
  const scene = new Scene();
  // The renderer's own colour would be gone with a lost graphics context.
  scene.background = new Color('#12151c');
  // The near plane at 0.005 m lies well inside the closest zoom of 0.03 m, so the target is not
  // cut away.
  const camera = new PerspectiveCamera(40, 1, 0.005, 50);
  const orbit: Orbit = { yaw: 0.9, pitch: 0.35, dist: 2, target: [0, 0, 0] };
  const lights = createLights();
  const grid = new GridHelper(4, 40, '#3a4254', '#232833');
  const palette = createPalette();
  const meshes = createPartMeshes(palette.materials);
  /** What moves with a tool into a hand. */
  const held = new Group();
  const marks = new Group();
  const figures = new Group();
  const outlines = createOutlines();
  const arrows = createArrows();
  held.add(meshes.group, marks, arrows);
  scene.add(...lights.all, grid, held, figures, outlines.group);
  const corner = createCornerAxes();
  const ray = new Raycaster();
  const upright = new Matrix3();
  const size = new Vector2(50, 50);
  let last: Shown | undefined;
  let around: unknown[] = [];
  let due = true;

  function show(shown: Shown) {
    const { entry, settings, character, pose, maker } = shown;
    // The keys of both objects are compared, so a pose that has been dropped counts as a change.
    // Values are compared by identity: an entry changed in place goes unnoticed.
    const unchanged =
      last &&
      (Object.keys({ ...last, ...shown }) as (keyof Shown)[]).every((key) => last![key] === shown[key]);
    if (unchanged) return;
    last = shown;
    due = true;
    lights.set(settings);
    grid.visible = settings.grid;
    marks.visible = settings.marks;
    const recoloured = entry && palette.color(entry, character.colors);
    // Copies of palette materials took their colour when they were cloned, so a new palette colour
    // does not reach them until they are made again.
    if (recoloured) meshes.recolour();
    meshes.setPhantom(settings.phantom);
    meshes.show(entry ? (entry.lockedParts ?? entry.model.parts) : [], maker);
    // After a change of colour the surroundings are rebuilt even with equal inputs, because the
    // worn-on character consists of cloned materials too.
    surround(shown, Boolean(recoloured));
    const { x = 0, y = 0, z = 0, pitch = 0, yaw = 0, roll = 0 } = pose ?? {};
    held.position.set(x, y, z);
    held.rotation.set(pitch, yaw, roll, 'YXZ');
    // The outlines are measured in world space right afterwards, and measuring an object does not
    // refresh its parents. Without this step the frames would show the former pose.
    held.updateMatrixWorld(true);
    mark(shown);
  }

  function surround({ entry, settings, character, pose }: Shown, recoloured: boolean) {
    const { phantom } = settings;
    const env = { phantom, pose, character: character.parts, palette: palette.materials };
    const inputs = entry ? aroundInputs(entry, env) : [];
    const same = inputs.length === around.length && inputs.every((value, index) => value === around[index]);
    if (same && !recoloured) return;
    around = inputs;
    for (const group of [figures, marks]) {
      // Just the materials listed in `own` belong to one figure. The others are cached for reuse
      // and must outlive this group.
      for (const { userData } of group.children)
        for (const own of (userData.own ?? []) as Material[]) own.dispose();
      group.clear();
    }
    if (!entry) return;
    const made = surroundingsOf(entry, env);
    for (const figure of made.figures) figures.add(figure);
    for (const one of made.marks) marks.add(one);
  }

  function mark({ entry, selection, settings }: Shown) {
    const parts = entry && !entry.lockedParts ? entry.model.parts : [];
    // Drops indices beyond the end of the parts. With locked parts the list is empty, so nothing
    // is outlined.
    const chosen = selection.parts.filter((index) => index < parts.length);
    outlines.show(chosen.map((index) => meshes.group.children[index]));
    arrows.visible = settings.axes === 'all' && chosen.length > 0;
    if (!arrows.visible || !entry) return;
    arrows.scale.setScalar(isSmall(entry.kind) ? 0.1125 : 0.225);
    arrows.position.set(...groupCenter(chosen.map((index) => parts[index])));
  }

  function draw() {
    // That of the display on which the window lies now.
    const ratio = Math.min(devicePixelRatio || 1, 2);
    // The ratio is capped at 2: a display with 3 device pixels per CSS pixel is drawn with 2.
    // Setting it resizes the drawing buffer, which empties the picture, so a new one is due.
    if (ratio !== renderer.getPixelRatio()) {
      renderer.setPixelRatio(ratio);
      due = true;
    }
    if (!due) return;
    due = false;
    camera.position.set(...cameraOf(orbit));
    camera.lookAt(...orbit.target);
    renderer.render(scene, camera);
    if (last && last.settings.axes !== 'none') corner.draw(renderer, camera, size.x, size.y);
  }

  function hit(clientX: number, clientY: number, through = false): Hit | undefined {
    const { left, top, width, height } = canvas.getBoundingClientRect();
    // From page pixels to the range -1 to 1 with y upwards: on a canvas 400 px wide whose left
    // edge is at 100, clientX 200 gives 0.25 * 2 - 1 = -0.5.
    const point = new Vector2(((clientX - left) / width) * 2 - 1, 1 - ((clientY - top) / height) * 2);
    // The orbit may have moved since the last drawing, and the ray is taken from the camera's
    // world matrix, which otherwise waits for the next render.
    camera.position.set(...cameraOf(orbit));
    camera.lookAt(...orbit.target);
    camera.updateMatrixWorld();
    ray.setFromCamera(point, camera);
    const { children } = meshes.group;
    const parts = last?.entry?.model.parts ?? [];
    const solid = through ? children.filter((_, index) => !isDecalPart(parts[index] ?? {})) : children;
    // Hits come sorted by distance, so the first one with a face is the nearest.
    const found = ray.intersectObjects(solid, false).find(({ face }) => face);
    if (!found?.face) return undefined;
    // Parts are stretched: what stands upright on a face is not what is stretched with it.
    upright.getNormalMatrix(found.object.matrixWorld);
    const normal = found.face.normal.clone().applyNormalMatrix(upright);
    // A face met from behind has its normal turned round, so that the result points towards the
    // viewer.
    if (normal.dot(ray.ray.direction) > 0) normal.negate();
    // In the model's own frame, also while a figure holds it.
    const inward = held.matrixWorld.clone().invert();
    // The index is looked up among all children, not in `solid`, where left-out decals would shift
    // it. `held` is moved and turned but not scaled, so its inverse keeps the normal upright.
    return {
      index: children.indexOf(found.object),
      point: found.point.clone().applyMatrix4(inward).toArray(),
      normal: normal.transformDirection(inward).toArray(),
    };
  }

  return {
    orbit,
    show,
    draw,
    hit,
    redraw() {
      due = true;
    },
    resize(width, height) {
      // The lower limit keeps the aspect finite for a canvas without a size: 0 by 0 becomes 50 by
      // 50, aspect 1.
      size.set(Math.max(50, Math.floor(width)), Math.max(50, Math.floor(height)));
      renderer.setSize(size.x, size.y, false);
      camera.aspect = size.x / size.y;
      camera.updateProjectionMatrix();
      due = true;
    },
    blink(now) {
      const on = last?.settings.night === true;
      // The sine has a period of about 2.1 s and stays above 0.2 for about 0.9 s of it. A drawing
      // is due only when a lamp of the model really switches.
      if (meshes.light(on, on && Math.sin(0.003 * now) > 0.2)) due = true;
    },
  };
}

function createLights() {
  const sky = new HemisphereLight();
  const main = new DirectionalLight('#ffffff');
  const fill = new DirectionalLight('#88aaff');
  fill.position.set(-2, 1, -2);
  return {
    all: [sky, main, fill],
    /** The editor's own light, or that of the game at noon. */
    set({ gameLight, bright }: Readonly<ViewSettings>) {
      sky.color.set(gameLight ? '#bfd4ff' : '#dfe8ff');
      sky.groundColor.set(gameLight ? '#20242c' : '#2a2f3a');
      sky.intensity = gameLight ? 1 : 1.1 * bright;
      // A directional light shines from its position towards the origin, so the distance does not
      // matter: [0, 25, 8] is a steep light from above.
      main.position.set(...((gameLight ? [0, 25, 8] : [2, 3, 2]) as [number, number, number]));
      main.intensity = gameLight ? 1.5 : 1.6 * bright;
      fill.intensity = gameLight ? 0 : 0.5 * bright;
    },
  };
}

/** Frames around the chosen parts; they are kept for the next selection. */
function createOutlines() {
  const group = new Group();
  const frame = new EdgesGeometry(new BoxGeometry());
  const material = new LineBasicMaterial({ color: OUTLINE });
  const box = new Box3();
  const extent = new Vector3();
  return {
    group,
    show(chosen: readonly Object3D[]) {
      // The pool only grows. After a selection of five parts and then one of two, the last three
      // frames stay and are hidden.
      while (group.children.length < chosen.length) group.add(new LineSegments(frame, material));
      for (const [index, outline] of group.children.entries()) {
        const object = chosen[index];
        // The test also fills `box`, from which the next lines take centre and size. An object
        // without extent gets no frame.
        outline.visible = object !== undefined && !box.setFromObject(object).isEmpty();
        if (!outline.visible) continue;
        box.getCenter(outline.position);
        outline.scale.copy(box.getSize(extent));
      }
    },
  };
}
