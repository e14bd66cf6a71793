import { colAdd } from '../app/game/sim/collision';
import { stepCommand } from '../app/game/sim/move';
import { setRopeFromInv } from '../app/game/sim/rope';
import type {
  ColliderTable,
  MoveInput,
  MoveState,
  MoveTable,
  PlacedObject,
  VehicleRow,
  VehicleTable,
} from '../app/game/sim/types';
import { createSimWorld } from '../app/game/sim/world';
import type { Message } from '../app/game/wire';
import { createTerrain, loadTerrain } from '../app/game/world/terrain';
import { connectClient, type TestClient } from './testClient';

interface Row extends MoveState {
  id: number;
  seq: number;
  ti: boolean;
}

/** A client that predicts its own movement, as the game does, and measures how far it was wrong. */
export async function connectPlayer(url: string, name: string) {
  const client = await connectClient(url, name);
  const { welcome } = client;
  const terrain = createTerrain();
  loadTerrain(terrain, await client.next('terr'));
  const world = createSimWorld(terrain, () => 1);
  world.CMD_DT = 1 / Number(welcome.cmdRate);
  world.MAP_HALF = Number(welcome.map);
  world.MV = welcome.move as MoveTable;
  world.VEH = (welcome.veh as VehicleTable) ?? null;
  world.COL = welcome.col as ColliderTable;
  world.CLIMB_DENY = new Set(world.MV.climbDeny);
  setRopeFromInv(world, (await client.next('inv')).items);
  await loadObjects(client, (object) => colAdd(world, object));

  const pending: { seq: number; command: MoveInput }[] = [];
  const first = await client.next('state');
  world.vehData = first.veh as VehicleRow[];
  let state = stateOf(first, Number(welcome.id));
  const player = {
    client,
    world,
    /** Largest correction a snapshot has brought, m. */
    worst: 0,
    /** Commands replayed on top of snapshots. */
    checked: 0,
    /** Last command the server has confirmed. */
    confirmed: 0,
    get state(): Readonly<MoveState> {
      return state;
    },
    step(change: Partial<MoveInput>): void {
      const still = { dx: 0, dz: 0, sx: 0, aim: 0, rel: true, sprint: false, jump: false, crouch: false };
      const command: MoveInput = { ...still, rope: false, rd: 0, ...change };
      const seq = client.input(command);
      stepCommand(world, state, command);
      pending.push({ seq, command });
    },
    /** Walks towards a point until he is there or something stops him. */
    async walkTo(x: number, z: number): Promise<void> {
      const left = () => Math.hypot(x - state.x, z - state.z);
      for (let before = Number.POSITIVE_INFINITY; left() > 1 && left() < before - 0.3; ) {
        before = left();
        for (let i = 0; i < 15; i++) player.step({ dz: -1, aim: Math.atan2(x - state.x, z - state.z) });
        await player.settle();
      }
    },
    /** Waits until the server has answered every command. */
    async settle(): Promise<void> {
      while (pending.length > 0) await client.soon();
    },
  };

  client.listen((message) => {
    if (message.t === 'inv') setRopeFromInv(world, message.items);
    if (message.t !== 'state') return;
    world.vehData = message.veh as VehicleRow[];
    const row = stateOf(message, Number(welcome.id));
    player.confirmed = row.seq;
    while (pending.length > 0 && pending[0].seq <= row.seq) pending.shift();
    for (const { command } of pending) stepCommand(world, row, command);
    player.checked += pending.length;
    const error = Math.hypot(row.x - state.x, row.z - state.z, row.y - state.y);
    player.worst = Math.max(player.worst, error);
    state = row;
  });
  return player;
}

function stateOf(message: Message, id: number): Row {
  const row = (message.players as Row[]).find((other) => other.id === id);
  if (!row) throw new Error('The snapshot has no own row');
  return { ...structuredClone(row), tired: row.ti };
}

async function loadObjects(client: TestClient, add: (object: PlacedObject) => void): Promise<void> {
  const chunks: number[][] = [];
  for (let cx = -10; cx < 10; cx++) for (let cz = -10; cz < 10; cz++) chunks.push([cx, cz]);
  client.send({ t: 'objs', cs: 32, c: chunks, q: 1 });
  await client.next('objs_done');
  // In the server's order: it counts where two bodies touch the player at once.
  const lists = client.inbox.filter(({ t }) => t === 'objs').flatMap(({ list }) => list as PlacedObject[]);
  lists.sort((a, b) => a.id - b.id).forEach(add);
}
