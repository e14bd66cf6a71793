/*
 * Checks wolves twice: as a bare pack ticked by hand, where minutes pass at once, and on a running
 * server, where two clients shoot at one in real time. The first test is a single story, and its
 * stages build on the state that the stage before left in the pack.
 */
import { expect, test } from 'vitest';
import { ANIM, EV, type MobRow, readMobRow } from '../app/game/npc/rows';
import { testWorld } from '../app/game/sim/testWorld';
import type { Message } from '../app/game/wire';
import { createPack } from './predators';
import { createDevServer } from './server';
import { testCity } from './testCity';
import { connectClient } from './testClient';

const STEP = 0.05;

test('a pack rests by day, howls at nightfall, hunts who comes near, dies and comes back', () => {
  const region = { species: 'wolf', count: 4, x: 0, z: 0, r: 40 };
  const pack = createPack(testWorld(), region);
  const bitten: number[] = [];
  const live = (seconds: number, isNight: boolean, ...people: { id: number; x: number; z: number }[]) => {
    const heard = new Set<number>();
    // Events are told by a changed `seq`, so what an animal did in an earlier call isn't heard
    // again.
    const before = new Map(pack.animals.map(({ id, seq }) => [id, seq]));
    const prey = people.map((one) => ({ ...one, noise: 1 }));
    for (let time = 0; time < seconds; time += STEP) {
      pack.tick(STEP, isNight, prey, (id) => bitten.push(id));
      for (const { id, seq, ev } of pack.animals) if (seq !== before.get(id)) heard.add(ev);
    }
    return [...heard];
  };
  expect(live(60, false, { id: 7, x: 30, z: 0 })).toEqual([]);
  // They keep within 12 m of the centre although their region reaches 40 m.
  expect(Math.max(...pack.animals.map(({ x, z }) => Math.hypot(x, z)))).toBeLessThan(12);
  expect(live(6, true)).toEqual([EV.HOWL]);
  const [first] = pack.animals;
  const near = { id: 7, x: first.x + 12, z: first.z };
  expect(live(8, true, near)).toEqual(expect.arrayContaining([EV.GROWL, EV.BITE]));
  expect(new Set(bitten)).toEqual(new Set([7]));

  // One hit of 60 isn't relied on to kill; after the second `hp` must read 0.
  pack.hurt(first, 60);
  pack.hurt(first, 60);
  expect(first).toMatchObject({ hp: 0, anim: ANIM.DEAD, ev: EV.DIE });
  // After 26 s the body is gone from the list, and within another 121 s a fourth animal has taken
  // its place.
  live(26, true);
  expect(pack.animals).toHaveLength(3);
  live(121, true);
  expect(pack.animals).toHaveLength(4);
});

test('an administrator lets shots fly and hits a wolf; nobody else can', async () => {
  const animals = [{ species: 'wolf', count: 1, x: 0, z: 14, r: 5 }];
  const server = await createDevServer({ port: 0, city: { ...testCity(), animals }, admins: ['Ann'] });
  const [ann, bob] = await Promise.all(['Ann', 'Bob'].map((name) => connectClient(server.url, name)));
  // Awaited from before the first shot, so that the state with the wound can't slip by.
  const hit = ann.next('state', (state) => wolfOf(state)!.hp < 100);
  const shooting = setInterval(() => {
    // Both aim by Ann's latest state. The angle is taken from the origin, with 0 towards +z, where
    // the wolf's region lies.
    const own = ann.inbox.findLast(({ t }) => t === 'state');
    const wolf = own && wolfOf(own);
    for (const client of [ann, bob])
      client.input({ aim: wolf ? Math.atan2(wolf.x, wolf.z) : 0, shoot: true });
  }, 20);
  expect(wolfOf(await hit)).toMatchObject({ ev: EV.HURT, flags: 1 });
  clearInterval(shooting);
  // Bob's own inbox would show his bullets too, yet every owner in it has to be Ann.
  const shooters = bob.inbox.flatMap(({ bullets }) => (bullets ?? []) as { o: number }[]).map(({ o }) => o);
  expect(new Set(shooters)).toEqual(new Set([ann.welcome.id]));
  await server.close();
});

function wolfOf({ mobs }: Message): MobRow | undefined {
  return readMobRow((mobs as unknown[])[0]);
}
