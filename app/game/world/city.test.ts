import { BoxGeometry, Mesh, MeshStandardMaterial, PlaneGeometry, Scene } from 'three';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { HIDE } from '../sim/bounds';
import type { PlacedObject } from '../sim/types';
import { createSimWorld } from '../sim/world';
import type { Message } from '../wire';
import { createCity } from './city';
import { createTerrain } from './terrain';
import type { ObjectEntry } from './types';

const material = new MeshStandardMaterial();

function entry(k: string, geometry: () => BoxGeometry | PlaneGeometry, more = {}) {
  return {
    k,
    name: k,
    cat: 'Deko',
    r: 1,
    build: (g: Scene) => void g.add(new Mesh(geometry(), material)),
    ...more,
  };
}

const CATALOG = new Map(
  [
    entry('box', () => new BoxGeometry(1, 2, 1)),
    entry('ev_winter_tree', () => new BoxGeometry()),
    entry('flag', () => new BoxGeometry(), { marker: true }),
    entry('tile', () => new PlaneGeometry(8, 8).rotateX(-Math.PI / 2)),
    entry('road', () => new BoxGeometry(), { cat: 'Hauptstraße' }),
  ].map((row) => [row.k, row]),
);

/** A city with a server that answers when it is told to. */
function setUp() {
  const sent: Message[] = [];
  const paint = { registerNode: vi.fn(), unregisterNode: vi.fn() };
  const state = { now: 1000, loading: false, builder: false, online: true };
  const scene = new Scene();
  const terrain = createTerrain();
  const sim = createSimWorld(terrain, () => 1);
  const body = [{ b: [0, 0, 0.5, 0.5], h: 2 }];
  sim.COL = { pr: 0.35, kinds: { box: body, ev_winter_tree: body } };
  const city = createCity({
    scene,
    terrain,
    sim,
    paint,
    catalog: CATALOG as never,
    clock: () => state.now,
    loading: () => state.loading,
    builderOpen: () => state.builder,
    loadTouch: () => {},
    send: (message) => {
      if (state.online) sent.push(message);
      return state.online;
    },
  });
  city.buildWorld(320);
  const frame = (x = 0, z = 0) => {
    state.now += 16;
    city.updateWorld(x, z, 1);
    city.pumpStream(5);
  };
  const frames = (count: number, x = 0, z = 0) => {
    for (let i = 0; i < count; i++) frame(x, z);
  };
  /** Drawn instances of all batches. */
  const drawn = () => {
    let count = 0;
    scene.traverse((node) => {
      if ('instanceCount' in node) count += node.instanceCount as number;
    });
    return count;
  };
  return { city, sent, paint, state, scene, terrain, sim, frame, frames, drawn };
}

const box = (id: number, more: Partial<PlacedObject> = {}): PlacedObject => ({
  id,
  k: 'box',
  x: 5,
  z: 5,
  ...more,
});

let world: ReturnType<typeof setUp>;
beforeEach(() => {
  world = setUp();
});

describe('chunks around the player', () => {
  const numbers = (key: 'visible' | 'all') => {
    const chunks = [...world.city.world!.chunks.values()].filter(({ visible }) => key === 'all' || visible);
    const range = (list: number[]) => [Math.min(...list), Math.max(...list)];
    return { x: range(chunks.map(({ cx }) => cx)), z: range(chunks.map(({ cz }) => cz)) };
  };

  test('the seen area comes first and in one request, the rest two chunks at a time', () => {
    world.frame(16, 16);
    // x ± 62 and z from 44 ahead to 34 behind.
    expect(numbers('all')).toEqual({ x: [-2, 2], z: [-1, 1] });
    expect(world.sent[0]).toMatchObject({ t: 'objs', cs: 32, q: 1 });
    expect(world.sent[0].c).toHaveLength(15);
    world.frame(16, 16);
    expect(world.sent[1].c).toHaveLength(2);
    world.frames(60, 16, 16);
    expect(numbers('all')).toEqual({ x: [-4, 4], z: [-4, 4] });
    expect(numbers('visible')).toEqual({ x: [-2, 2], z: [-1, 1] });
  });

  test('at eye height everything the fog lets through is shown', () => {
    world.city.updateWorld(16, 16, 1, 80);
    expect(numbers('visible')).toEqual({ x: [-2, 2], z: [-2, 2] });
  });

  test('a surveillance camera elsewhere sees as far as the player', () => {
    world.city.updateWorld(16, 16, 1, 80, { x: 208, z: 208 });
    expect(numbers('visible')).toEqual({ x: [-2, 8], z: [-2, 8] });
  });

  test('what lies around a far surveillance camera is asked for and shown first', () => {
    const { city, frames, sent } = world;
    frames(60, 16, 16);
    sent.length = 0;
    // Within the player's sight as well.
    for (let frame = 0; frame < 20; frame++) city.updateWorld(16, 16, 1, 250, { x: 208, z: 16 });
    expect(sent[0].c).toContainEqual([6, 0]);
    const near = [5, 6, 7].flatMap((cx) => [-1, 0, 1].map((cz) => city.chunkAt(cx * 32 + 1, cz * 32 + 1)));
    expect(near.map((chunk) => chunk?.visible)).toEqual(Array(9).fill(true));
  });

  test('a house that sticks out of its chunk is shown as soon as the fog lets through its near end', () => {
    const { city, state, frames } = world;
    state.loading = true;
    frames(60, 16, 16);
    const chunk = city.chunkAt(70, 16)!;
    const sight = 45;
    city.updateWorld(16, 16, 1, sight);
    expect(chunk.visible).toBe(false);
    city.onObjAdd(box(1, { x: 66, z: 16, ln: 20 }));
    city.updateWorld(16, 16, 1, sight);
    expect(chunk.visible).toBe(true);
  });

  test('in the hideout only its own chunk is built', () => {
    world.frames(5, HIDE.x0 + 10, 10);
    expect([...world.city.world!.chunks.values()].map(({ cx, cz }) => [cx, cz])).toEqual([[16, 0]]);
  });

  test('what is left behind goes, and nothing of it stays', () => {
    world.frame();
    world.city.onObjs({ cx: 0, cz: 0, list: [box(1), box(2)] });
    world.frame();
    expect(world.drawn()).toBe(2);
    expect(world.sim.colOf.size).toBe(2);
    for (let x = 0; x < 300; x += 2) world.frame(x);
    world.frames(60, 300);
    expect(world.city.chunkAt(5, 5)).toBeUndefined();
    expect(world.drawn()).toBe(0);
    expect(world.sim.colOf.size).toBe(0);
    expect(world.paint.unregisterNode).toHaveBeenCalledTimes(2);
  });

  test('requests without a connection are dropped and counted as none', () => {
    world.state.online = false;
    world.frame();
    expect(world.city.loadOpen.size).toBe(0);
  });
});

describe('what waits in the queue', () => {
  test('an object deleted while its list waits is never built', () => {
    world.frame();
    world.city.onObjs({ cx: 0, cz: 0, list: [box(1), box(2)] });
    world.city.onObjDel(2);
    world.frame();
    expect(world.city.objectOf(1)).toBeDefined();
    expect(world.city.objectOf(2)).toBeUndefined();
    expect(world.sim.colOf.has(2)).toBe(false);
  });

  test('an answer to a chunk that went feeds no later chunk at its place', () => {
    world.frame();
    world.frames(200, 310);
    world.frames(200, 0);
    const asked = world.sent.filter(({ c }) => (c as number[][]).some(([cx, cz]) => cx === 0 && cz === 0));
    expect(asked).toHaveLength(2);
    world.city.onObjs({ cx: 0, cz: 0, list: [box(1)] });
    world.frame();
    expect(world.city.objectOf(1)).toBeUndefined();
    world.city.onObjs({ cx: 0, cz: 0, list: [box(1)] });
    world.frame();
    expect(world.city.objectOf(1)).toBeDefined();
  });

  test('one object that fails stops neither the list nor what follows it', () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    world.paint.registerNode.mockImplementationOnce(() => {
      throw new Error('no face');
    });
    world.frame();
    const later = vi.fn();
    world.city.onObjs({ cx: 0, cz: 0, list: [box(1), null, box(2)] });
    world.city.streamFn(later);
    world.frame();
    expect(world.city.objectOf(2)).toBeDefined();
    expect(later).toHaveBeenCalledOnce();
    expect(world.city.streamLength).toBe(0);
  });

  test('paint and the end of a request wait for the objects before them', () => {
    world.frame();
    const order: string[] = [];
    world.paint.registerNode.mockImplementation(() => order.push('object'));
    world.city.streamFn(() => order.push('early paint'));
    world.city.onObjs({ cx: 0, cz: 0, list: [box(1)] });
    world.city.streamFn(() => order.push('paint'));
    world.city.onObjsDone({ q: 1 });
    expect(world.city.loadOpen.has(1)).toBe(true);
    world.frame();
    expect(order).toEqual(['early paint', 'object', 'paint']);
    expect(world.city.loadOpen.has(1)).toBe(false);
  });

  test.each([
    ['usual', 5, 16, false, 5],
    ['frames just too long', 20, 20, false, 2],
    ['a slow machine', 95, 100, false, 22],
    ['behind the loading screen', 95, 100, true, 40],
  ])('time for building: %s', (_, busyMs, frameMs, loading, expected) => {
    let done = 0;
    world.frame();
    for (let i = 0; i < 60; i++) {
      world.state.now += frameMs;
      world.city.pumpStream(busyMs);
    }
    world.state.loading = loading;
    world.city.onObjs({ cx: 0, cz: 0, list: [box(1)] });
    for (let i = 0; i < 100; i++) {
      world.city.streamFn(() => {
        world.state.now += 1;
        done++;
      });
    }
    world.state.now += frameMs;
    world.city.pumpStream(busyMs);
    expect(done).toBe(expected);
  });
});

describe('placed objects', () => {
  const add = (o: PlacedObject): ObjectEntry => {
    world.city.onObjAdd(o);
    return world.city.objectOf(o.id)!;
  };
  beforeEach(() => world.frame());

  test('an event object shows and stops people only while its event runs', () => {
    const { node } = add(box(1, { k: 'ev_winter_tree' }));
    const state = () => [node.shown, world.sim.colOf.has(1)];
    expect(state()).toEqual([false, false]);
    world.city.setEvents(['winter']);
    expect(state()).toEqual([true, true]);
    world.city.setEvents('nonsense');
    expect(state()).toEqual([false, false]);
    world.state.builder = true;
    world.city.syncMarkers();
    expect(state()).toEqual([true, false]);
  });

  test('a marker is for the builder only', () => {
    const { node } = add(box(1, { k: 'flag' }));
    expect(node.shown).toBe(false);
    world.state.builder = true;
    world.city.syncMarkers();
    expect(node.shown).toBe(true);
  });

  test.each([
    ['a wall', box(7), 1],
    ['a flat city tile', box(7, { k: 'road' }), 0],
    ['an unknown kind', box(7, { k: 'constructor' }), 1],
  ])('%s can be painted: %s', (_, o, calls) => {
    add(o);
    expect(world.paint.registerNode).toHaveBeenCalledTimes(calls);
  });

  test.each<[string, object, boolean]>([
    ['the largest that there may be', { s: '-30' }, true],
    ['the longest', { s: 6, ln: 30 }, true],
    ['0 for the usual size', { s: 0, ln: '0' }, true],
    ['one too large', { s: 31 }, false],
    ['one too long, told as text', { ln: '-1e3' }, false],
    ['one too large and long at once', { s: 15, ln: 15 }, false],
    ['one beyond every map', { x: 1e300 }, false],
  ])('%s: neither a packet nor a change brings in more', (_, more, isBuilt) => {
    const { city } = world;
    city.onObjs({ cx: 0, cz: 0, list: [box(1, more)] });
    city.onObjAdd(box(2, more));
    city.onObjBatch({ add: [box(3, more)] });
    world.frame();
    expect([1, 2, 3].map((id) => world.sim.colOf.has(id))).toEqual(Array(3).fill(isBuilt));
  });

  test('a batch replaces an object by one with the same id', () => {
    add(box(1));
    world.city.onObjBatch({ del: [1], add: [box(1, { x: 9 })] });
    world.frame();
    expect(world.city.objectOf(1)?.o.x).toBe(9);
    expect(world.drawn()).toBe(1);
  });

  test('an object that comes again in another chunk has moved there, and can be deleted', () => {
    world.frames(60);
    world.city.onObjAdd(box(1));
    world.city.onObjAdd(box(1, { x: -20 }));
    expect(world.city.objectOf(1)?.o.x).toBe(-20);
    expect(world.drawn()).toBe(1);
    world.city.onObjDel(1);
    expect(world.drawn()).toBe(0);
  });

  test('floors follow a hill, what is stacked or has no floor stands on it', () => {
    const hill = { id: 50, k: 'ter_hill', x: 8, z: 8, s: 1, h: 4 };
    const floor = add(box(1, { k: 'tile', x: 8, z: 8 }));
    const stacked = add(box(2, { k: 'tile', x: 8, z: 8, y: 0.5 }));
    const tower = add(box(3, { x: 8, z: 8 }));
    world.city.onObjAdd(hill);
    expect(floor.node.position.y).toBe(0);
    const [[mesh, laid]] = floor.node.reshaped;
    const { position } = laid.attributes;
    expect(position.count).toBe(81);
    for (let i = 0; i < position.count; i++) {
      const ground = world.terrain.height(8 + position.getX(i), 8 + position.getZ(i));
      expect(position.getY(i)).toBeCloseTo(ground + 0.025, 4);
    }
    expect(stacked.node.position.y).toBeCloseTo(4.5);
    expect(stacked.node.reshaped.size).toBe(0);
    expect(tower.node.position.y).toBeCloseTo(4);
    world.city.onObjDel(50);
    expect(floor.node.reshaped.has(mesh)).toBe(false);
    expect(tower.node.position.y).toBe(0);
    expect(world.drawn()).toBe(3);
  });

  test('a floor follows a hill that begins beyond the edge of its chunk', () => {
    const { node } = add(box(1, { k: 'tile', x: 30, z: 8 }));
    const hill = { id: 50, k: 'ter_hill', x: 44, z: 8, s: 1, h: 4 };
    world.city.onObjAdd(hill);
    expect(node.reshaped.size).toBe(1);
    world.city.onObjDel(50);
    expect(node.reshaped.size).toBe(0);
  });

  test('an object whose id arrives as text is found again', () => {
    world.city.onObjBatch({ add: [null, box('7' as never)] });
    world.frame();
    expect(world.drawn()).toBe(1);
    world.city.onObjBatch({ del: ['7'] });
    expect(world.drawn()).toBe(0);
  });

  test('a stretched floor follows a hill at its far end', () => {
    world.city.onObjAdd({ id: 50, k: 'ter_hill', x: 30, z: 8, s: 1, h: 4 });
    const { node } = add(box(1, { k: 'tile', x: 8, z: 8, ln: 5 }));
    const [[, laid]] = node.reshaped;
    expect(laid.attributes.position.count).toBe(41 * 9);
  });

  test('listeners hear of every object, also of those that move with the terrain', () => {
    const heard: string[] = [];
    world.city.addListener({
      built: ({ o }) => heard.push(`built ${o.id}`),
      moved: ({ o }) => heard.push(`moved ${o.id}`),
      removed: ({ o }) => heard.push(`removed ${o.id}`),
    });
    add(box(1));
    world.city.onObjAdd({ id: 50, k: 'ter_hill', x: 8, z: 8 });
    world.city.onObjDel(1);
    expect(heard).toEqual(['built 1', 'moved 1', 'removed 1']);
  });

  test('numbers may come as text and may be missing', () => {
    const { node, o } = add({
      id: 1,
      k: 'box',
      x: '4' as never,
      z: '6' as never,
      s: '2' as never,
      ln: null as never,
      p: null,
      r: 'x' as never,
    });
    // With null or 0 it would be built anew in another way when a deletion is taken back.
    expect(o).toEqual({ id: 1, k: 'box', x: 4, z: 6, s: 2, r: 0 });
    expect(node.position.toArray()).toEqual([4, 0, 6]);
    expect(node.scale.toArray()).toEqual([2, 2, 2]);
    expect(node.rotation.y).toBe(0);
  });
});
