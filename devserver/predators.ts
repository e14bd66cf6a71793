import { ANIM, EV } from '../app/game/npc/rows';
import { colBlockedAt } from '../app/game/sim/collision';
import type { Point, SimWorld } from '../app/game/sim/types';
import { type Body, face, far, headingTo, placeNear, stepToward } from './walk';

/** Where animals of one species live. */
export interface AnimalRegion extends Point {
  species: string;
  count: number;
  /** How far they roam from their den, m. */
  r: number;
  /** Shortest and longest time until a dead one is replaced, s. */
  respawn?: readonly [from: number, to: number];
}

/** Somebody who may be hunted. */
export interface Prey extends Point {
  readonly id: number;
  /** A factor on the distance at which he is noticed. */
  noise: number;
}

export interface Animal extends Body {
  readonly id: number;
  anim: number;
  /** How long it goes on with that, s. */
  left: number;
  /** Life in percent. */
  hp: number;
  /** Since it was hit, s. */
  hurtFor: number;
  /** Its latest event, and how many there were. */
  ev: number;
  seq: number;
}

export interface Pack {
  readonly region: AnimalRegion;
  readonly animals: readonly Animal[];
  /** `bite` tells who was bitten. */
  tick(
    dt: number,
    isNight: boolean,
    people: readonly Prey[],
    bite: (id: number, damage: number) => void,
  ): void;
  hurt(animal: Animal, damage: number): void;
}

/** Speeds, m/s. */
const WALK = 1.3;
const TROT = 3.2;
/** How an attack of a species goes: its damage, when it strikes, and how long it lasts, s. */
const WOLF = { run: 6.3, damage: 9, strike: 0.45, lasts: 1.1, howls: true };
const BEAR = { run: 5.6, damage: 22, strike: 0.65, lasts: 1.3, howls: false };

/** How near people are noticed by night and by day; they are given up at three times that, m. */
const SIGHT = { night: 18, day: 5 };
/** Where an attack begins, and how near the living stand to each other, m. */
const REACH = 2.3;
const APART = 1.1;
/** After so long wounds begin to heal, s. */
const HEALS = 20;
/** How long the dead lie, and how long it then usually takes until the next one is born, s. */
const CORPSE = 25;
const REBIRTH = [120, 120] as const;

let lastId = 0;

/** Animals that rest at their den by day, howl at nightfall, roam, and hunt who comes too near. */
export function createPack(world: SimWorld, region: AnimalRegion): Pack {
  const kind = region.species === 'bear' ? BEAR : WOLF;
  const [soonest, latest] = region.respawn ?? REBIRTH;
  const isBlocked = (x: number, z: number) => colBlockedAt(world, x, z);
  let animals = Array.from({ length: region.count }, born);
  let births: number[] = [];
  let goal: Point = region;
  /** When it looks for another one, however far this still is, s. */
  let goalFor = 0;
  let hunted: Prey | undefined;
  let wasNight = false;
  /** Once hit they are as wary as at night, s. */
  let alarm = 0;
  /** Whoever has nothing better to do now joins in the howling, s. */
  let chorus = 0;

  function born(): Animal {
    const calm = { anim: ANIM.SIT as number, left: 5, hp: 100, hurtFor: CORPSE, side: 1, ev: 0, seq: 0 };
    return { id: ++lastId, ...placeNear(region, 6, isBlocked), yaw: Math.random() * 6, ...calm };
  }

  function act(animal: Animal, anim: number, left: number): void {
    animal.anim = anim;
    animal.left = left;
  }

  function cry(animal: Animal, event: number): void {
    animal.ev = event;
    animal.seq++;
  }

  function go(animal: Animal, to: Point, anim: number, speed: number, dt: number): void {
    animal.anim = anim;
    stepToward(animal, to, speed, dt, isBlocked);
  }

  function keepApart(animal: Animal, dt: number): void {
    for (const other of animals) {
      const distance = far(animal, other);
      if (other.hp <= 0 || distance >= APART || distance === 0) continue;
      const x = animal.x + ((animal.x - other.x) / distance) * dt;
      const z = animal.z + ((animal.z - other.z) / distance) * dt;
      if (!colBlockedAt(world, x, z)) Object.assign(animal, { x, z });
    }
  }

  function notice(living: readonly Animal[], isNight: boolean, people: readonly Prey[]): void {
    const sight = isNight || alarm > 0 ? SIGHT.night : SIGHT.day;
    const isSeen = (one: Prey, reach: number) =>
      far(one, region) < region.r + 20 && living.some((animal) => far(animal, one) < reach);
    const known = people.find(({ id }) => id === hunted?.id);
    if (known && isSeen(known, 3 * sight)) {
      hunted = known;
      return;
    }
    hunted = people.find((one) => isSeen(one, sight * one.noise));
    if (!hunted) return;
    // Only the latest event is heard: nobody growls over his own yelp.
    const growler = living.find(({ hurtFor }) => hurtFor > 1);
    if (growler) cry(growler, EV.GROWL);
    for (const animal of living) animal.left = 0;
  }

  function hunt(animal: Animal, prey: Prey, dt: number, bite: (id: number, damage: number) => void): void {
    const distance = far(animal, prey);
    if (animal.left > 0) {
      face(animal, headingTo(animal, prey), dt);
      const due = kind.lasts - kind.strike;
      if (animal.anim !== ANIM.ATTACK || animal.left > due || animal.left + dt <= due) return;
      cry(animal, EV.BITE);
      if (distance < REACH + 0.5) bite(prey.id, kind.damage);
    } else if (animal.anim === ANIM.ATTACK) act(animal, ANIM.IDLE, 0.5);
    else if (distance < REACH) act(animal, ANIM.ATTACK, kind.lasts);
    else go(animal, prey, ANIM.RUN, kind.run, dt);
  }

  /** The first one says where the pack goes. */
  function lead(living: readonly Animal[], isNight: boolean): void {
    const isNightfall = isNight && !wasNight;
    const isThere = living.length > 0 && living[0].left <= 0 && far(living[0], goal) < 3;
    const chance = Math.random();
    wasNight = isNight;
    if (!isNight) goal = region;
    else if (isNightfall || (isThere && chance < 0.05)) {
      chorus = 5;
      for (const animal of living) animal.left = Math.min(animal.left, Math.random() * 3);
    } else if ((isThere && chance < 0.5) || goalFor <= 0) {
      goal = placeNear(region, region.r, isBlocked);
      goalFor = 20;
    }
  }

  function roam(animal: Animal, isNight: boolean, dt: number): void {
    if (animal.left > 0) return;
    if (chorus > 0 && kind.howls && animal.anim !== ANIM.HOWL) {
      act(animal, ANIM.HOWL, 3);
      cry(animal, EV.HOWL);
      return;
    }
    // Each has its own place in the pack.
    const i = animals.indexOf(animal);
    const place = { x: goal.x + Math.sin(i * 2.4) * i * 0.8, z: goal.z + Math.cos(i * 2.4) * i * 0.8 };
    const distance = far(animal, place);
    const chance = Math.random();
    if (isNight && distance > 2.5) go(animal, place, ANIM.TROT, TROT, dt);
    else if (distance > 9) go(animal, place, ANIM.WALK, WALK, dt);
    else if (chance < 0.4) act(animal, ANIM.SNIFF, 2 + Math.random() * 3);
    else if (isNight || chance < 0.6) act(animal, ANIM.IDLE, 1 + Math.random() * 4);
    else act(animal, ANIM.SIT, 8 + Math.random() * 15);
  }

  return {
    region,
    get animals() {
      return animals;
    },
    tick(dt, isNight, people, bite) {
      const living = animals.filter(({ hp }) => hp > 0);
      chorus -= dt;
      alarm -= dt;
      goalFor -= dt;
      for (const animal of animals) {
        animal.hurtFor += dt;
        animal.left -= dt;
      }
      notice(living, isNight, people);
      lead(living, isNight);
      for (const animal of living) {
        if (animal.hurtFor > HEALS) animal.hp = Math.min(100, animal.hp + dt);
        if (hunted) hunt(animal, hunted, dt, bite);
        else roam(animal, isNight, dt);
        keepApart(animal, dt);
      }
      const lying = animals.filter(({ hp, hurtFor }) => hp > 0 || hurtFor < CORPSE);
      const gone = animals.length - lying.length;
      births = births
        .map((left) => left - dt)
        .concat(Array.from({ length: gone }, () => soonest + Math.random() * (latest - soonest)));
      animals = lying.concat(births.filter((left) => left <= 0).map(born));
      births = births.filter((left) => left > 0);
    },
    hurt(animal, damage) {
      if (animal.hp <= 0) return;
      animal.hp = Math.max(0, animal.hp - damage);
      animal.hurtFor = 0;
      alarm = 15;
      cry(animal, animal.hp > 0 ? EV.HURT : EV.DIE);
      if (animal.hp === 0) act(animal, ANIM.DEAD, 0);
    },
  };
}
