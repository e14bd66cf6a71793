import type { Camera } from 'three';
import { createWorldLabel, type WorldLabel } from '../core/worldLabel';
import type { PlacedObject } from '../sim/types';
import { REACH_KEY } from '../ui/keys';
import { createDroppedBags, type DroppedBags, type DroppedBagsEnv } from './droppedBags';
import type { InvWindows } from './invWindows';
import { createLootWindow, type LootWindow, type LootWindowEnv } from './lootWindow';
import { lootReach, npcReach } from './reachRules';
import { createReachScan, type ReachScanEnv } from './reachScan';

/** Windows of people and machines, as far as this key and the way to them matter. */
export interface Counters {
  /** The station whose window closes when the player walks away from it; 0: none. */
  readonly boundId: number;
  /** The station whose dialog is still to come; 0: none. */
  readonly npcAwait: number;
  /** Closes the window of that station, or keeps it from opening. */
  closeBound(): void;
  /** Turns to a station in reach. */
  npcRequest(station: PlacedObject): void;
}

export interface WithinReachEnv
  extends Omit<ReachScanEnv, 'label' | 'key' | 'bags'>,
    Omit<DroppedBagsEnv, 'height'>,
    LootWindowEnv {
  camera: Camera;
  windows: LootWindowEnv['windows'] & { readonly keysTaken: boolean };
  /** No label shows. */
  covered(): boolean;
  invWindows: Pick<InvWindows, 'closeStation'>;
  counters: Counters;
  stash: { readonly vaultOk: boolean; openStash(): void };
}

export interface WithinReach {
  label: WorldLabel;
  bags: DroppedBags;
  loot: LootWindow;
  /** Every frame. */
  update(now: number): void;
}

/** What the player can do where he stands: the label that says it, and the key that does it. */
export function createWithinReach(env: WithinReachEnv): WithinReach {
  const { own, keys, windows, counters } = env;
  const label = createWorldLabel({ id: 'reachlabel', camera: env.camera, covered: env.covered });
  const bags = createDroppedBags({ ...env, height: env.sim.terrain.height });
  const loot = createLootWindow(env);
  const scan = createReachScan({
    ...env,
    label,
    key: () => (keys.isBound(REACH_KEY) ? '' : keys.codeLabel(REACH_KEY)),
    bags: bags.dropData,
  });

  function closeOne(): boolean {
    if (loot.lootOpenId !== undefined) loot.closeLoot();
    else if (counters.boundId !== 0) counters.closeBound();
    else return env.invWindows.closeStation();
    return true;
  }

  function act() {
    const free = !scan.lootNear && !scan.npcNear && !scan.vaultNear;
    if (env.pump.takeKey(free)) return;
    if (scan.lootNear) loot.search(scan.lootNear.id);
    else if (scan.npcNear) counters.npcRequest(scan.npcNear);
    else if (scan.vaultNear) env.stash.openStash();
  }

  keys.onKey(
    REACH_KEY,
    () => {
      // The windows name this key for closing, whatever else it does in the street.
      if (!closeOne() && !windows.keysTaken && !keys.isBound(REACH_KEY)) act();
    },
    { inWindows: true, evenBound: true },
  );

  /** Whoever walks away or gets on a vehicle has ended the search and the talk, also before the answer has come. */
  function closeWhatIsLeft() {
    const boxId = loot.lootOpenId ?? loot.lootAwait;
    if (boxId !== undefined) {
      const box = typeof boxId === 'string' ? bags.dropData.get(boxId) : env.objectOf(boxId);
      if (!box || own.vh || !lootReach(box, own)) loot.closeLoot();
    }
    const stationId = counters.boundId || counters.npcAwait;
    if (stationId !== 0) {
      const station = env.objectOf(stationId);
      if (!station || own.vh || !npcReach(station, own)) counters.closeBound();
    }
  }

  return {
    label,
    bags,
    loot,
    update(now) {
      if (scan.updateLoot(now)) closeWhatIsLeft();
    },
  };
}
