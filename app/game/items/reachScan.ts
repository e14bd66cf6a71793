import { NPC_KINDS } from '../catalog/npcStations';
import { CATALOG_BY_KIND } from '../catalog/registry';
import type { WorldLabel } from '../core/worldLabel';
import { toNumber } from '../sim/math';
import type { MoveState, PlacedObject, Point, SimWorld } from '../sim/types';
import { npcWalled } from './lineOfSight';
import { distanceTo, lootReach, npcReach, sameFloor, type Thing } from './reachRules';

const PERIOD_MS = 120;
/** Nearer than this, people hide the labels behind them even when they are out of reach, m. */
const INT_SHOW = 7;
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

/** Finds what stands within reach, and says over the nearest what the key does there. */
export function createReachScan(env: ReachScanEnv): ReachScan {
  const { sim, own, label, bags } = env;
  const loot = createNearest<PlacedObject | Bag>();
  const npc = createNearest<PlacedObject>();
  const vault = createNearest<PlacedObject>();
  const labelled = createNearest<Thing>();
  let lastScan = Number.NEGATIVE_INFINITY;
  /** Over the base of what is labelled, m. */
  let lift = 0;
  let act = '';

  function offer(thing: Thing, distance: number, height: number, does: string): void {
    if (distance >= INT_SHOW || !labelled.offer(thing, distance)) return;
    lift = height;
    act = does;
  }

  function look({ o, ev, node }: StandingObject): void {
    if (ev !== undefined && !node.shown) return;
    const kind = NPC_KINDS.get(o.k);
    if (kind) {
      if ((o.k === 'pizza_drop' && !env.isDelivery(o)) || !sameFloor(o, own)) return;
      const distance = distanceTo(o, own);
      if (distance < INT_SHOW && npcWalled(sim, own, toNumber(o.x), toNumber(o.z), toNumber(o.s) || 1))
        return;
      if (npcReach(o, own)) npc.offer(o, distance);
      offer(o, distance, o.k === 'firestation' ? 1.4 : 2.3, kind.act);
    } else if (o.k === VAULT_KIND) {
      if (!env.stash.vaultOk || !lootReach(o, own)) return;
      const distance = distanceTo(o, own);
      vault.offer(o, distance);
      offer(o, distance, 1.6, 'Open');
    } else if ((o.l || o.k.startsWith('loot_')) && lootReach(o, own)) {
      const distance = distanceTo(o, own);
      loot.offer(o, distance);
      offer(o, distance, 0.9 + (CATALOG_BY_KIND.get(o.k)?.r ?? 0.6), 'Search');
    }
  }

  function lookAtBag(bag: Bag): void {
    if (!lootReach(bag, own)) return;
    const distance = distanceTo(bag, own);
    loot.offer(bag, distance);
    offer(bag, distance, 1.3, 'Search');
  }

  function showLabel(pump: PlacedObject | null): void {
    const { found } = labelled;
    const acts =
      found !== null &&
      (found === loot.found || found === npc.found || found === vault.found || found === pump);
    if (!acts) {
      label.hide();
      return;
    }
    const key = env.key();
    const x = toNumber(found.x);
    const z = toNumber(found.z);
    label.show(key && `${key} · ${act}`, x, sim.terrain.height(x, z) + toNumber(found.y) + lift, z);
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
      labelled.clear();
      if (env.playing() && !own.vh) {
        env.eachAround(own, look);
        bags.forEach(lookAtBag);
      }
      const pump = env.pump.updateFuel();
      if (pump && !labelled.found) offer(pump, 0, 2, env.pump.act);
      showLabel(pump);
      return true;
    },
  };
}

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
