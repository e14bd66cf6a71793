import { Group, type Object3D, PerspectiveCamera, type Scene, Vector3, type WebGLRenderer } from 'three';
import { expect, test } from 'vitest';
import type { HeldTool } from '../graffiti/gear';
import { buildParts } from '../models/build';
import { markerIconParts, rollerParts } from '../models/paintTools';
import type { IconSpec, Part } from '../models/types';
import type { AimHit } from '../paint/hand/sprayAim';
import { createHeldTools } from './heldTools';
import { createViewmodel } from './viewmodel';
import { createViewmodelModels, rollerDrum, unfightMarkerParts } from './viewmodelModels';

const DT = 1 / 60;
const items = new Map<string, IconSpec>([
  // A logo without a known maker shows nothing and harms nothing.
  ['roller', { parts: [...rollerParts('roller_std'), { lg: '*' }] }],
  ['marker', { parts: markerIconParts(1.5), acc: '#ffffff' }],
]);
const tools = createHeldTools({ modelOf: () => undefined, meshes: new Map() });
const heldSpec = createViewmodelModels({ itemIconSpec: (code) => items.get(code) ?? null, tools });
const held = (kind: HeldTool['kind'], more: Partial<HeldTool> = {}): HeldTool => ({
  ...{ kind, item: kind ?? '', code: kind ?? '', color: '#cc0000', empty: false, spraying: false },
  ...more,
});

/** Looks along −z from the origin. */
function stage(first: HeldTool) {
  const camera = new PerspectiveCamera(70, 1.6);
  const state = {
    ...{ camera, held: first, active: true, hit: null as Omit<AimHit, 't'> | null, now: 0 },
    ...{ vertical: false, barExt: 0, root: undefined as Object3D | undefined },
  };
  const renderer = {
    info: { autoReset: true },
    autoClear: true,
    clearDepth() {},
    render: (scene: Scene) => {
      state.root = scene.children[2];
    },
  };
  const view = createViewmodel({
    camera,
    renderer: renderer as unknown as WebGLRenderer,
    isActive: () => state.active,
    held: () => state.held,
    aimHit: () => state.hit && { ...state.hit, t: state.now },
    toolInfo: () => state,
    heldSpec,
    iconRev: () => 0,
    dayElev: () => 1,
  });
  function live(seconds: number, dt = DT): Object3D | undefined {
    for (let left = seconds; left > dt / 2; left -= dt) {
      state.now += dt * 1000;
      view.updateViewmodel(dt, state.now);
    }
    state.root = undefined;
    view.renderViewmodel();
    return state.root;
  }
  return { state, live };
}

/** A wall straight ahead that faces the player. */
const wall = (distance: number, x = 0, y = 0): Omit<AimHit, 't'> => ({
  ...{ point: new Vector3(x, y, -distance), distance, nx: 0, ny: 0, nz: 1 },
});
const ahead = (root: Object3D | undefined, axis: Vector3) => axis.applyQuaternion(root!.quaternion);

test.each([
  ['can', [0.21, -0.11, -0.46]],
  ['marker', [0.19, -0.1, -0.4]],
  ['roller', [0.15, -0.07, -0.55]],
] as const)('%s at rest', (kind, place) => {
  const root = stage(held(kind)).live(1);
  expect(root!.position.distanceTo(new Vector3(...place))).toBeLessThan(0.001);
});

test('the view shows nothing for a sticker, an empty hand, or while a window takes the mouse', () => {
  const { state, live } = stage(held('can'));
  expect(live(0.1)).toBeDefined();
  for (const tool of [held('sticker'), held(undefined), held('can', { code: '' })]) {
    state.held = tool;
    expect(live(0.1)).toBeUndefined();
  }
  state.held = held('can');
  state.active = false;
  expect(live(0.1)).toBeUndefined();
});

test('a can stands at a near wall, an arm away from a far one, its hole toward it', () => {
  const { state, live } = stage(held('can'));
  state.hit = wall(2);
  expect(live(1)!.position.distanceTo(new Vector3(0.012, -0.02, -0.55))).toBeLessThan(0.001);
  state.hit = wall(0.5);
  const near = live(1);
  expect(near!.position.z).toBeCloseTo(-0.43, 1);
  expect(ahead(near, new Vector3(0, 1, 0)).y).toBeGreaterThan(0.9);
  expect(ahead(near, new Vector3(0, 0, 1)).z).toBeLessThan(-0.9);
});

test('a marker points into whatever it writes on', () => {
  const { state, live } = stage(held('marker'));
  state.hit = { ...wall(1), nx: 0, ny: 1, nz: 0 };
  expect(ahead(live(1), new Vector3(0, 0, 1)).y).toBeCloseTo(-1, 3);
});

test('a roller lies across the wall and rolls as far as the paint goes', () => {
  const { state, live } = stage(held('roller', { spraying: true }));
  state.barExt = 0.3;
  const roll = (distance: number) => {
    state.hit = wall(1, 0, distance);
    let angle = Number.NaN;
    live(DT)!.traverse((part) => {
      // The drum and its four stripes.
      if (part.children.length === 5) angle = part.rotation.z;
    });
    return angle;
  };
  state.hit = wall(1);
  const root = live(1)!;
  expect(ahead(root, new Vector3(1, 0, 0)).x).toBeCloseTo(1, 2);
  expect(root.children.some(({ scale, visible }) => visible && scale.y === 0.3)).toBe(true);
  const before = roll(0);
  expect(Math.abs(roll(-0.1) - before)).toBeCloseTo(2.5, 1);
  const after = roll(-0.1);
  expect(roll(0.6)).toBe(after);
});

test('the tool stays in the hand when frames are rare and the view turns', () => {
  const { state, live } = stage(held('marker'));
  live(0.5);
  for (let i = 0; i < 40; i++) {
    state.camera.rotation.y += i % 2 ? 0.5 : 0.3;
    const tip = ahead(live(0.1, 0.1), new Vector3(0, 0, 1));
    expect(tip.z).toBeLessThan(-0.8);
  }
});

test('a marker shows its ink until it is empty', () => {
  const colours = (empty: boolean) => {
    const found = new Set<string>();
    heldSpec(held('marker', { empty })).model.traverse((part) => {
      if ('material' in part)
        found.add((part.material as { color: { getHexString(): string } }).color.getHexString());
    });
    return found;
  };
  expect(colours(false)).toContain('cc0000');
  expect(colours(true)).not.toContain('cc0000');
});

const cylinder = (n: string, y: number, sz: number): Part => ({ n, s: 'cyl', c: '#ffffff', y, sz });

test.each([
  ['0.05 mm apart', cylinder('Boden', 0.00305, 0.006), 0.1, 0.0988],
  ['0.2 mm apart', cylinder('Boden', 0.0032, 0.006), 0.1, 0.1],
  ['a body too short', cylinder('Boden', 0.003, 0.006), 0.003, 0.003],
])('bottoms of body and base: %s', (_, base, length, left) => {
  const parts = [cylinder('Körper', length / 2, length), base];
  const [body] = unfightMarkerParts(parts);
  expect(body.sz).toBeCloseTo(left, 6);
  expect(body.y! + body.sz! / 2).toBeCloseTo(length, 6);
  expect(parts[0].sz).toBe(length);
});

test('a wide roller has long stripes on its drum; without a drum nothing turns', () => {
  const parts = rollerParts('roller_wide');
  const drum = rollerDrum(buildParts(new Group(), parts), parts)!;
  expect(drum.r).toBeCloseTo(0.04);
  expect(drum.spin.children).toHaveLength(5);
  const handle = parts.filter(({ n }) => n !== 'Walze');
  expect(rollerDrum(buildParts(new Group(), handle), handle)).toBeNull();
});
