/*
 * Aims a pointer ray at a small, freshly built world and checks where the object in hand would
 * land, which object a click would delete and which models count as hanging. `stand` enters an
 * object both in the list that the city reads and in the collision data, so that a body leads back
 * to its object by id. `point` then turns the one shared ray and runs `aimPoint`; its result is
 * either checked directly or handed to `hover.choose`. The switches for floor, storeys and view
 * are read through closures, so a test can change them between two aims.
 */
import { BoxGeometry, Mesh, Object3D, Ray, Vector3 } from 'three';
import { beforeEach, describe, expect, test } from 'vitest';
import { CATALOG_BY_KIND } from '../../catalog/registry';
import { BUILDING_PARTS, type CatalogEntry } from '../../catalog/types';
import { colAdd } from '../../sim/collision';
import type { PlacedObject } from '../../sim/types';
import { createSimWorld } from '../../sim/world';
import { createKindModels } from '../../world/kindModels';
import { createTerrain } from '../../world/terrain';
import type { ObjectEntry } from '../../world/types';
import { hangingBox } from './hanging';
import { createHover } from './hover';
import { createPlacing } from './placing';
import { createRays } from './rays';
import { type BuilderState, newState } from './state';

/**
 * The default `build` adds nothing, so such a kind has an empty model; what matters to a test must
 * come in through `more`.
 */
const entry = (k: string, more: Partial<CatalogEntry> = {}) =>
  [k, { k, name: k, cat: 'Deko', r: 1, build() {}, ...more }] as const;
/**
 * Of these kinds just `tile` has a `grid`: it docks and, without a step of its own, snaps to
 * multiples of 8 m; the others snap to whole metres.
 */
const catalog = new Map([
  entry('container', { r: 3 }),
  entry('bench'),
  entry('tile', { grid: 8, r: 4 }),
  entry('slab', { r: 2.9 }),
  entry('ter_hill'),
  entry('wall', { r: 2 }),
  entry('oak', { r: 2 }),
  // Without a body, 3 m above its base, with a beam that comes down to 2 m.
  entry('ceiling', {
    cat: BUILDING_PARTS,
    r: 2.9,
    // The plate spans 3 to 3.2 m and the beam 2 to 3 m at one edge, so a single box around both
    // also holds the air under the plate.
    build(group) {
      group.add(new Mesh(new BoxGeometry(4, 0.2, 4).translate(0, 3.1, 0)));
      group.add(new Mesh(new BoxGeometry(4, 1, 0.2).translate(0, 2.5, -1.9)));
    },
  }),
  // Its model hangs 2 to 2.4 m above its base.
  entry('lamp', {
    r: 0.4,
    // Its top at 2.4 m and its middle at 2.2 m are the heights that get subtracted when it is hung
    // on a ceiling or a wall.
    build: (group) => void group.add(new Mesh(new BoxGeometry(0.4, 0.4, 0.4).translate(0, 2.2, 0))),
  }),
]);
const models = createKindModels({ catalog });

let objects: PlacedObject[];
let state: BuilderState;
let floor: number;
let overhead: number[];
let ego: boolean;
let ray: Ray;
let placing: ReturnType<typeof createPlacing>;
let hover: ReturnType<typeof createHover>;

beforeEach(() => {
  objects = [];
  state = newState();
  floor = 0;
  overhead = [];
  ego = false;
  // `createRays` keeps this ray's two vectors, so the ray has to exist before it, and later aims
  // must write into them.
  ray = new Ray(new Vector3(), new Vector3(0, -1, 0));
  const terrain = createTerrain();
  const sim = createSimWorld(terrain, () => 1);
  sim.MAP_HALF = 320;
  sim.MV.standMinW = 0.4;
  // Half width, half depth and height: a container at z = -4 has its front at -4 + 1.2 = -2.8.
  const box = (hw: number, hd: number, h: number) => [{ b: [0, 0, hw, hd], h }];
  sim.COL = {
    pr: 0.35,
    kinds: {
      container: box(3, 1.2, 2.6),
      bench: box(1, 0.3, 0.5),
      slab: box(2, 2, 0.3),
      wall: box(2, 0.1, 3),
      oak: box(0.4, 0.4, 6),
    },
  };
  const city = {
    // Visits all objects whatever their distance, so docking depends on the range checks in `dock`
    // itself.
    eachWithin: (_: unknown, __: number, visit: (found: ObjectEntry) => void) =>
      objects.forEach((o) => void visit({ o, node: nodeOf(o) } as ObjectEntry)),
    kindModel: models.model,
    objectOf: (id: number) => ({ o: objects.find((o) => o.id === id) }) as ObjectEntry,
  };
  const rules = { catalog, isTerrain: terrain.isKind };
  const isOverhead = (id: number) => overhead.includes(id);
  const rays = createRays({ sim, ray, groundY: () => 0, isOverhead });
  placing = createPlacing({ state, rules, rays, sim, city, bFloor: () => floor, isEgo: () => ego });
  hover = createHover({ rules, rays, city, isOverhead, widestRadius: () => 10 });
  // Ids count up from 1 and stay unique because nothing is taken out of the list. The object
  // itself is returned, so tests can compare by identity.
  stand = (k, x, z, more = {}) => {
    const o = { id: objects.length + 1, k, x, z, ...more };
    objects.push(o);
    colAdd(sim, o);
    return o;
  };
});
let stand: (k: string, x: number, z: number, more?: Partial<PlacedObject>) => PlacedObject;

/**
 * `rayBox` inverts the world matrix, which is therefore brought up to date here; the rotation of
 * the object is left out.
 */
function nodeOf({ k, x, y = 0, z, s = 1 }: PlacedObject) {
  const node = new Object3D();
  node.position.set(x, y, z);
  node.scale.setScalar(s);
  node.updateMatrixWorld();
  return Object.assign(node, { model: models.model(k) });
}

/** Looks from the south and above at a point. */
function point(x: number, y: number, z: number, from = new Vector3(x, y + 20, z + 12)) {
  // Copied, not replaced: the rays hold on to these vectors. The direction has length 1, so that
  // distances along it are metres.
  ray.origin.copy(from);
  ray.direction.set(x, y, z).sub(from).normalize();
  placing.aimPoint(false);
  // The same object every time: the next aim overwrites it, so read its values first.
  return placing.bPos;
}

describe('where the next object lands', () => {
  test('on the ground it keeps to the grid; on one of its kind it stands exactly', () => {
    state.bKind = 'container';
    expect(point(3.4, 0, 5.6)).toMatchObject({ ok: true, x: 3, z: 6, y: 0, rot: undefined });
    stand('container', 10.3, 10.2, { r: 0.7 });
    state.bLift = 1.25;
    // It takes over the middle and rotation of the lower container; the height is its top at 2.6
    // plus the lift of 1.25.
    expect(point(11, 2.6, 10)).toMatchObject({ x: 10.3, z: 10.2, y: 3.85, rot: 0.7 });
    state.bKind = 'bench';
    expect(point(11.2, 2.6, 10.1)).toMatchObject({ x: 11, z: 10, y: 3.85, rot: undefined });
    state.bStack = false;
    expect(point(11.2, 2.6, 10.1).y).toBe(1.25);
  });

  test('on a pile it stands on top, but not on a storey above the player', () => {
    state.bKind = 'container';
    stand('container', 0, 0);
    const upper = stand('container', 0, 0, { y: 2.6 });
    expect(point(0, 5.2, 0)).toMatchObject({ x: 0, z: 0, y: 5.2 });
    // Both the ray and `stackBase` now skip the upper container, which leaves the top of the lower
    // one.
    overhead = [upper.id];
    expect(point(0, 2.6, 0).y).toBe(2.6);
  });

  test('tiles dock edge to edge, also larger ones, and end at the edge of the map', () => {
    state.bKind = 'tile';
    stand('tile', 1.5, 2);
    // Two half edges make 8 m, so x is 1.5 + 8 = 9.5; z is 1 m off, less than the 3 m limit, and
    // becomes flush.
    expect(point(9, 0, 3)).toMatchObject({ x: 9.5, z: 2 });
    state.bScale = 2;
    // At double size its half edge is 8 m: 1.5 + 4 + 8 = 13.5.
    expect(point(12, 0, 3)).toMatchObject({ x: 13.5, z: 2 });
    state.bScale = 1;
    // A tile stops half its edge before the border, 320 - 4; a thing without a grid stops 1 m
    // before it.
    expect(point(330, 0, 0).x).toBe(316);
    state.bKind = 'bench';
    expect(point(330, 0, 0).x).toBe(319);
  });

  test('upstairs it stands on that floor; at eye height wherever the pointer meets something', () => {
    state.bKind = 'bench';
    floor = 3;
    expect(point(5, 3, 5)).toMatchObject({ x: 5, z: 5, y: 3 });
    ego = true;
    stand('container', 0, 0);
    expect(point(0, 1.5, 1.2, new Vector3(0, 1.5, 6))).toMatchObject({ ok: true, y: 1.5 });
  });

  test('at eye height a lamp itself comes to the ceiling or the wall that is pointed at', () => {
    const eyes = new Vector3(0.3, 1.65, 6);
    ego = true;
    state.bKind = 'lamp';
    stand('slab', 0, 0, { y: 4 });
    stand('slab', 8, 0, { y: 2.2 });
    stand('container', 0, -4);
    // Its top at the ceiling, on the grid; never under the ground.
    expect(point(0.3, 4, 0.4, eyes)).toMatchObject({ x: 0, z: 0, y: 1.6 });
    // 2.2 - 2.4 would be below the ground, so the height is held at 0.
    expect(point(8, 2.2, 0, eyes).y).toBe(0);
    // Its middle at the wall, off the grid, which would carry it inside.
    state.bScale = 0.5;
    state.bLift = 0.1;
    // At half size the lamp's middle is 1.1 m up: 2 - 1.1 + 0.1 of lift gives 1. Rounding absorbs
    // the small gap that the halving search leaves before the wall.
    const { x, y, z } = point(0.3, 2, -2.8, eyes);
    expect([x, y, z].map((value) => Math.round(value * 100) / 100)).toEqual([0.3, 1, -2.8]);
    // Also in the hideout, where other things keep away from the walls.
    stand('container', 520, -0.9);
    expect(point(520, 2, 0.3, new Vector3(520, 1.65, 6)).z).toBeCloseTo(0.3, 1);
    // On the floor, and on what stands there, it stands on its base.
    expect(point(2, 0, 2, eyes)).toMatchObject({ x: 2, z: 2, y: 0.1 });
    state.bKind = 'bench';
    // A bench doesn't hang, so nothing is subtracted: 4 m plus the lift.
    expect(point(0.3, 4, 0.4, eyes).y).toBe(4.1);
  });

  test('the sky and a panel give no point', () => {
    expect(point(0, 30, 0, new Vector3(0, 2, 10)).ok).toBe(false);
    state.bOverPanel = true;
    expect(point(0, 0, 0).ok).toBe(false);
  });
});

describe('what a click deletes', () => {
  const all = () => true;
  beforeEach(() => {
    // With this tool `aimPoint` neither snaps nor docks, so the point stays where the pointer is.
    state.bTool = 'delete';
  });

  test('whatever stands on a tile comes before it, and the tile where it is bare', () => {
    // Turned by 45°, its corners reach 5.66 m along the axes: (5, 0) is on it, while (3.9, 3.9) is
    // outside, although an unturned tile would hold it.
    const tile = stand('tile', 0, 0, { r: Math.PI / 4 });
    const bench = stand('bench', 1, 1);
    expect(hover.choose(point(1.2, 0, 1.8), all)).toBe(bench);
    expect(hover.choose(point(5, 0, 0), all)).toBe(tile);
    expect(hover.choose(point(3.9, 0, 3.9), all)).toBeUndefined();
  });

  test('in a pile the aimed one is first, the others follow from the top down, and round again', () => {
    const [low, middle, high] = [0, 2.6, 5.2].map((y) => stand('container', 0, 0, { y }));
    const next = (way: 1 | -1 = 1) => {
      hover.cycle(way);
      return hover.choose(point(0, 7.8, 0), all);
    };
    expect(hover.choose(point(0, 7.8, 0), all)).toBe(high);
    // Each call moves on from the one before, so the order in the array matters; the third is back
    // at the top, and one step back from there wraps to the lowest.
    expect([next(), next(), next()]).toEqual([middle, low, high]);
    expect(next(-1)).toBe(low);
  });

  test('at eye height a lamp is found where it is seen, and what it hangs on beside it', () => {
    const eyes = new Vector3(0, 1.65, 6);
    ego = true;
    const ceiling = stand('slab', 3, 0, { y: 4, s: 2 });
    // `rayWorld` doesn't ask `isOverhead`, so at eye height the ceiling still stops the pointer.
    overhead = [ceiling.id];
    const wall = stand('container', 0, -4, { y: 1 });
    const lamp = stand('lamp', 0, 0, { y: 1.6 });
    expect(hover.choose(point(0.1, 3.7, 0, eyes), all)).toBe(lamp);
    expect(hover.choose(point(0.5, 4, 0, eyes), all)).toBe(ceiling);
    expect(hover.choose(point(0, 1.5, -2.8, eyes), all)).toBe(wall);
    // Nothing but the sky behind it.
    const sign = stand('lamp', -20, 0);
    // The ray climbs and meets no body, so `ok` is false and `away` is 30; only the lamp's model
    // can give the answer.
    expect(hover.choose(point(-20, 2.2, 0, new Vector3(-20, 1.65, 6)), all)).toBe(sign);
    // Who stands in one still points at others.
    expect(hover.choose(point(0, 3.8, 0, new Vector3(-20, 2.2, 0)), all)).toBe(lamp);
  });

  test('at eye height it is what one sees: the floor, the ceiling, or the wall and nothing behind it', () => {
    ego = true;
    const [x, z] = [520, 16];
    const floor = stand('tile', x, z);
    const ceiling = stand('ceiling', x, z);
    const eyes = new Vector3(x, 1.65, z + 1);
    expect(hover.choose(point(x, 0, z, eyes), all)).toBe(floor);
    expect(hover.choose(point(x, 3, z, eyes), all)).toBe(ceiling);
    const lamp = stand('lamp', x, z);
    // The line passes 2 m, the lower edge of the ceiling's box, about 0.7 m before the lamp's
    // middle; the lamp must win all the same.
    expect(hover.choose(point(x, 2.2, z, new Vector3(x, 1.65, z + 1.9)), all)).toBe(lamp);

    const wall = stand('wall', 0, -10);
    const roof = stand('slab', 0, -10, { y: 3 });
    stand('oak', 0, -80);
    const street = new Vector3(0, 1.65, 0);
    // Just below the horizon, and the upper half.
    for (const y of [1.6, 2.8]) expect(hover.choose(point(0, y, -9.9, street), all)).toBe(wall);
    expect(hover.choose(point(0, 3.1, -8, street), all)).toBe(roof);
    // Beyond what is searched inch by inch.
    const far = stand('wall', 20, -50);
    stand('oak', 20, -90);
    // The wall is beyond the 30 m of `rayWorld`, and the line reaches the ground only after some
    // 330 m, behind both wall and oak.
    expect(hover.choose(point(20, 1.4, -50, new Vector3(20, 1.65, 0)), all)).toBe(far);
  });

  test('a storey above the player is not in the way', () => {
    const bench = stand('bench', 0, 0);
    const ceiling = stand('container', 0, 0, { y: 2.6 });
    expect(hover.choose(point(0, 0.5, 0), all)).toBe(ceiling);
    overhead = [ceiling.id];
    expect(hover.choose(point(0, 0.5, 0), all)).toBe(bench);
    // The ceiling leaves the list altogether instead of moving to second place.
    expect(hover.bSame).toEqual([bench]);
  });
});

test('lamps, pictures and signs hang; ceilings, lintels and all that stands do not', () => {
  const { model } = createKindModels({ catalog: CATALOG_BY_KIND });
  const hangs = (kind: string) => hangingBox(model(kind)) !== null;
  const hanging = ['int_ceiling_lamp', 'ind_highbay', 'in_picture', 'in_towel_rack', 'pizza_awning'];
  const standing = ['cellar_ceiling', 'hall_wall_gate', 'in_urinal', 'in_mirror', 'awning', 'bench'];
  // `filter` keeps the order, so this holds only if all of the first list hang and none of the
  // second; a failure shows the kinds by name.
  expect([...hanging, ...standing].filter(hangs)).toEqual(hanging);
});
