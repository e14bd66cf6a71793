import type { Camera } from 'three';
import { createWorldLabel, type WorldLabel } from '../core/worldLabel';
import type { PlacedObject } from '../sim/types';
import { type ActionKeys, REACH_KEY } from '../ui/keys';
import type { InvWindows } from './invWindows';
import { npcReach } from './reachRules';
import { createReachScan, type ReachScanEnv } from './reachScan';

/** Windows of people and machines, as far as this key and the way to them matter. */
export interface Counters {
  /** The station whose window closes when the player walks away from it; 0: none. */
  readonly boundId: number;
  /** Closes the window of that station. */
  closeBound(): void;
  /** Asks for the dialog of a station in reach. */
  npcRequest(id: number): void;
}

export interface WithinReachEnv extends Omit<ReachScanEnv, 'label' | 'key' | 'bags'> {
  camera: Camera;
  keys: ActionKeys;
  windows: { readonly menuOpen: boolean; readonly pointerTaken: boolean };
  /** No label shows. */
  covered(): boolean;
  invWindows: Pick<InvWindows, 'closeStation'>;
  counters: Counters;
  objectOf(id: number): PlacedObject | undefined;
}

export interface WithinReach {
  label: WorldLabel;
  /** Every frame. */
  update(now: number): void;
}

/** What the player can do where he stands: the label that says it, and the key that does it. */
export function createWithinReach(env: WithinReachEnv): WithinReach {
  const { own, keys, windows, counters } = env;
  const label = createWorldLabel({ id: 'reachlabel', camera: env.camera, covered: env.covered });
  const scan = createReachScan({ ...env, label, key: () => keys.codeLabel(REACH_KEY), bags: new Map() });

  function closeOne(): boolean {
    if (counters.boundId === 0) return env.invWindows.closeStation();
    counters.closeBound();
    return true;
  }

  function act() {
    if (scan.npcNear) counters.npcRequest(scan.npcNear.id);
  }

  keys.onKey(
    REACH_KEY,
    () => {
      if (!closeOne() && !windows.pointerTaken && !keys.isBound(REACH_KEY)) act();
    },
    { inWindows: true, evenBound: true },
  );

  /** Whoever walks away, or gets on a vehicle, has ended the talk. */
  function endTalks() {
    if (counters.boundId === 0) return;
    const station = env.objectOf(counters.boundId);
    if (!station || own.vh || !npcReach(station, own)) counters.closeBound();
  }

  return {
    label,
    update(now) {
      if (scan.updateLoot(now)) endTalks();
    },
  };
}
