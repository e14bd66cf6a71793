import { NPC_KINDS } from '../catalog/npcStations';
import { CATALOG_BY_KIND } from '../catalog/registry';
import type { WorldLabel } from '../core/worldLabel';
import { toNumber } from '../sim/math';
import type { MoveState, PlacedObject, Point, SimWorld } from '../sim/types';
import { npcWalled } from './lineOfSight';
import { distanceTo, lootReach, npcReach, type Thing } from './reachRules';

const PERIOD_MS = 120;
/** The shelf at which the own stash opens. */
const VAULT_KIND = 'bank_vault';

/** A loaded object of the city. */
export interface StandingObject {
  readonly o: PlacedObject;
  /** Code of the seasonal event it belongs to. */
  readonly ev: string | undefined;
  readonly node: { readonly shown: boolean };
}

/** What players leave on the ground. */
export interface Bag extends Thing {
  readonly id: string;
}

/** The fuel pump, which is open to whoever stands in its zone. */
export interface ReachPump {
  /** What the key does there. */
  readonly act: string;
  /** Its window is open and has the key. */
  readonly fuelWin: boolean;
  /** Looks for the pump that serves the player. */
  updateFuel(): PlacedObject | null;
  /** Offers a press of the key; `free`: it has nothing else to act on. True: the pump has taken it. */
  takeKey(free: boolean): boolean;
}

export interface ReachScanEnv {
  sim: SimWorld;
  own: Readonly<MoveState>;
  playing(): boolean;
  label: Pick<WorldLabel, 'show' | 'hide'>;
  /** Text of the key that acts on what is found; empty: an action has taken it. */
  key(): string;
  /** Visits the loaded objects of the nine chunks around a point. */
  eachAround(p: Readonly<Point>, visit: (object: StandingObject) => void): void;
  bags: ReadonlyMap<string, Bag>;
  pump: ReachPump;
  /** The stash may be opened. */
  stash: { readonly vaultOk: boolean };
  /** The player carries a delivery for this door. */
  isDelivery(door: PlacedObject): boolean;
}

export interface ReachScan {
  /** The nearest container or bag in reach. */
  readonly lootNear: PlacedObject | Bag | null;
  readonly npcNear: PlacedObject | null;
  readonly vaultNear: PlacedObject | null;
  /** Every frame; looks around every 120 ms and answers true when it did. */
  updateLoot(now: number): boolean;
}

/** Finds what stands within reach, and says over what the key acts on what it does there. */
export function createReachScan(env: ReachScanEnv): ReachScan {
  const { sim, own, label, bags } = env;
  const loot = createNearest<PlacedObject | Bag>();
  const npc = createNearest<PlacedObject>();
  const vault = createNearest<PlacedObject>();
  let lastScan = Number.NEGATIVE_INFINITY;

  function look({ o, ev, node }: StandingObject): void {
    if (ev !== undefined && !node.shown) return;
    if (NPC_KINDS.has(o.k)) {
      if ((o.k === 'pizza_drop' && !env.isDelivery(o)) || !npcReach(o, own)) return;
      if (npcWalled(sim, own, o.x, o.z, o.s || 1)) return;
      npc.offer(o, distanceTo(o, own));
    } else if (o.k === VAULT_KIND) {
      if (env.stash.vaultOk && lootReach(o, own)) vault.offer(o, distanceTo(o, own));
    } else if ((o.l || o.k.startsWith('loot_')) && lootReach(o, own)) loot.offer(o, distanceTo(o, own));
  }

  function lookAtBag(bag: Bag): void {
    if (lootReach(bag, own)) loot.offer(bag, distanceTo(bag, own));
  }

  /** What the next press of the key is for, how high over its base that is said, m, and what the key does. */
  function aimOf(pump: PlacedObject | null): readonly [thing: Thing, lift: number, act: string] | null {
    const atPump = pump && ([pump, 2, env.pump.act] as const);
    if (atPump && env.pump.fuelWin) return atPump;
    if (loot.found) return [loot.found, heightOf(loot.found), 'Search'];
    if (npc.found) {
      const { k } = npc.found;
      return [npc.found, k === 'firestation' ? 1.4 : 2.3, NPC_KINDS.get(k)!.act];
    }
    return vault.found ? [vault.found, 1.6, 'Open'] : atPump;
  }

  function showLabel(pump: PlacedObject | null): void {
    const aim = aimOf(pump);
    if (!aim) {
      label.hide();
      return;
    }
    const [thing, lift, act] = aim;
    const key = env.key();
    const x = toNumber(thing.x);
    const z = toNumber(thing.z);
    label.show(key && `${key} · ${act}`, x, sim.terrain.height(x, z) + toNumber(thing.y) + lift, z);
  }

  return {
    get lootNear() {
      return loot.found;
    },
    get npcNear() {
      return npc.found;
    },
    get vaultNear() {
      return vault.found;
    },
    updateLoot(now) {
      if (now - lastScan < PERIOD_MS) return false;
      lastScan = now;
      loot.clear();
      npc.clear();
      vault.clear();
      if (env.playing() && !own.vh) {
        env.eachAround(own, look);
        bags.forEach(lookAtBag);
      }
      showLabel(env.pump.updateFuel());
      return true;
    },
  };
}

/** Where the label of a container or bag stands over its base, m. */
const heightOf = (box: PlacedObject | Bag): number =>
  'k' in box ? 0.9 + (CATALOG_BY_KIND.get(box.k)?.r ?? 0.6) : 1.3;

/** The nearest of what is offered; of two at the same distance the first. */
function createNearest<T>() {
  let found: T | null = null;
  let least = Number.POSITIVE_INFINITY;
  return {
    get found() {
      return found;
    },
    clear() {
      found = null;
      least = Number.POSITIVE_INFINITY;
    },
    /** Answers whether it is the nearest so far. */
    offer(one: T, distance: number): boolean {
      if (distance >= least) return false;
      found = one;
      least = distance;
      return true;
    },
  };
}
