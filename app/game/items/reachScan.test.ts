import { expect, test } from 'vitest';
import { standing, testWorld } from '../sim/testWorld';
import type { MoveState, PlacedObject } from '../sim/types';
import { type Bag, createReachScan } from './reachScan';

interface Scene {
  /** Kind, x, z and whatever differs from the defaults; the player stands at 0, 0. */
  objects?: [string, number, number, Partial<PlacedObject>?][];
  bags?: Omit<Bag, 'id'>[];
  own?: Partial<MoveState>;
  vaultOk?: boolean;
}

const WALLS = { wall: [{ b: [0, 0, 2, 0.1], h: 2 }], counter: [{ b: [0, 0, 2, 0.3], h: 1.1 }] };

/** What one scan finds, by kind, and what the label says. */
function scan({ objects = [], bags = [], own, vaultOk = true }: Scene) {
  const placed = objects.map(([k, x, z, more], i) => ({ id: i + 1, k, x, z, ...more }));
  let said = '';
  const found = createReachScan({
    sim: testWorld({ kinds: WALLS, objects }),
    own: standing(own),
    playing: () => true,
    label: {
      show: (text, _x, y) => {
        said = `${text} @${y.toFixed(1)}`;
      },
      hide: () => {},
    },
    key: () => 'F',
    eachAround: (_, visit) => {
      for (const o of placed) visit({ o, ev: undefined, node: { shown: true } });
    },
    bags: new Map(bags.map((bag, i) => [`d${i}`, { ...bag, id: `d${i}` }])),
    stash: { vaultOk },
    pump: {
      act: 'Open',
      fuelWin: false,
      updateFuel: () => placed.find(({ k }) => k === 'gas_pump') ?? null,
      takeKey: () => false,
    },
    isDelivery: ({ id }) => id === 2,
  });
  found.updateLoot(0);
  const { lootNear, npcNear, vaultNear } = found;
  return { loot: lootNear?.id, npc: npcNear?.id, vault: vaultNear?.id, said };
}

test.each<[string, Scene, Partial<ReturnType<typeof scan>>]>([
  ['a container 1.7 m away', { objects: [['loot_crate', 0, 1.7]] }, { loot: 1 }],
  ['one 1.9 m away', { objects: [['loot_crate', 0, 1.9]] }, { loot: undefined, said: '' }],
  ['a larger one', { objects: [['loot_crate', 0, 1.9, { s: 1.5 }]] }, { loot: 1 }],
  ['one on the floor above', { objects: [['loot_crate', 0, 1, { y: 1.7 }]] }, { loot: undefined }],
  ['one on a table', { objects: [['loot_crate', 0, 1, { y: 1.1 }]] }, { said: 'F · Search @2.8' }],
  ['any object with a loot list', { objects: [['sofa', 0, 1, { l: 3 }]] }, { loot: 1 }],
  [
    'two just as near',
    {
      objects: [
        ['loot_a', 1, 0],
        ['loot_b', 0, 1],
      ],
      bags: [{ x: -1, z: 0 }],
    },
    { loot: 1 },
  ],
  ['a bag that lies nearer', { objects: [['loot_a', 1, 0]], bags: [{ x: 0.5, z: 0 }] }, { loot: 'd0' }],
  ['somebody at 4 m', { objects: [['npc_trader', 0, 3.95]] }, { npc: 1, said: 'F · Talk @2.3' }],
  ['somebody at 4.4 m', { objects: [['npc_trader', 0, 4.4]] }, { npc: undefined, said: '' }],
  ['the banker, who is heard farther', { objects: [['npc_banker', 0, 4.4]] }, { npc: 1 }],
  [
    'somebody behind a wall',
    {
      objects: [
        ['npc_trader', 0, 3],
        ['wall', 0, 1.5],
      ],
    },
    { npc: undefined, said: '' },
  ],
  [
    'somebody behind a counter',
    {
      objects: [
        ['npc_trader', 0, 3],
        ['counter', 0, 1.5],
      ],
    },
    { npc: 1 },
  ],
  [
    'a wall beside the way',
    {
      objects: [
        ['npc_trader', 0, 3],
        ['wall', 0.8, 1.5, { r: Math.PI / 2 }],
      ],
    },
    { npc: 1 },
  ],
  [
    'a container beside somebody',
    {
      objects: [
        ['npc_trader', 0, 1.5, { y: 1 }],
        ['loot_crate', 0, 1.7],
      ],
    },
    // The key searches first, however near somebody stands.
    { loot: 2, npc: 1, said: 'F · Search @1.7' },
  ],
  [
    'the door of the own delivery',
    {
      objects: [
        ['pizza_drop', 1, 0],
        ['pizza_drop', 2, 0],
      ],
    },
    { npc: 2 },
  ],
  ['the stash', { objects: [['bank_vault', 1, 0]] }, { vault: 1, said: 'F · Open @1.6' }],
  [
    'the stash without access',
    { objects: [['bank_vault', 1, 0]], vaultOk: false },
    { vault: undefined, said: '' },
  ],
  ['a pump', { objects: [['gas_pump', 0, 9, { y: 0.2 }]] }, { said: 'F · Open @2.2' }],
  [
    'a pump with somebody near',
    {
      objects: [
        ['gas_pump', 0, 2],
        ['npc_trader', 0, 5],
      ],
    },
    { said: 'F · Open @2.0' },
  ],
  [
    'anything, from a vehicle',
    {
      objects: [
        ['loot_crate', 0, 1],
        ['npc_trader', 1, 0],
      ],
      own: { vh: { kind: 'bike', v: 0, yaw: 0 } },
    },
    { loot: undefined, npc: undefined, said: '' },
  ],
])('within reach: %s', (_, scene, expected) => {
  expect(scan(scene)).toMatchObject(expected);
});
