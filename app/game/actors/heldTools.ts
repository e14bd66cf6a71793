import { Group } from 'three';
import { buildMerged } from '../models/merge';
import { isHexColor } from '../models/partMath';
import { type ToolPose, toolDefaults } from '../models/toolModels';
import type { ModelLookup } from '../models/types';
import type { PlayerMesh } from './figure';
import { plainMaterial } from './palettes';

/** How long a tool takes to appear in the hand, s. */
const POP_TIME = 0.2;
const NO_COLOR = '#bbbbbb';
const MAX_POSES = 200;

export interface HeldToolsEnv {
  modelOf: ModelLookup;
  /** Every figure on stage. */
  meshes: ReadonlyMap<number, PlayerMesh>;
}

/** The tool in each figure's hand. Tool codes come from other players: an unknown one is a spray can. */
export interface HeldTools {
  /** Shared: only read it. */
  toolPoseOf(code: string): Readonly<ToolPose>;
  /** A tool as it is held: +Z toward the wall. It shares its geometry with all others of its kind. */
  toolModel(code: string, color: string): Group;
  /** Every frame; an empty code means bare hands. */
  setPlayerTool(figure: PlayerMesh, code: unknown, color: unknown): void;
  /** Lets new tools grow into the hand; dt in s. */
  animateHolds(dt: number): void;
  /** After new models. */
  forget(): void;
}

export function createHeldTools({ modelOf, meshes }: HeldToolsEnv): HeldTools {
  const toolPoseCache = new Map<string, ToolPose>();

  function toolPoseOf(code: string): Readonly<ToolPose> {
    const known = toolPoseCache.get(code);
    if (known) return known;
    const { grip, carry, aim, muzzle } = toolDefaults(code);
    const own = modelOf('tool', code);
    const pose: ToolPose = {
      grip: own?.grip?.r ? { r: own.grip.r, l: own.grip.l ?? null } : grip,
      carry: { ...carry, ...own?.carry },
      aim: { ...aim, ...own?.aim },
      muzzle,
    };
    if (toolPoseCache.size >= MAX_POSES) toolPoseCache.clear();
    toolPoseCache.set(code, pose);
    return pose;
  }

  function toolParts(code: string) {
    const parts = modelOf('tool', code)?.parts;
    return parts?.length ? parts : toolDefaults(code).parts;
  }

  const accent = (color: string) => ({ acc: plainMaterial(isHexColor(color) ? color : NO_COLOR) });

  return {
    toolPoseOf,
    toolModel: (code, color) => buildMerged(new Group(), toolParts(code), { palette: accent(color) }),
    setPlayerTool(figure, code, color) {
      const key = typeof code === 'string' ? code : '';
      const tint = key && typeof color === 'string' ? color : '';
      if (figure.toolKey === key && figure.toolColor === tint) return;
      figure.toolKey = key;
      figure.toolColor = tint;
      figure.tool = key ? toolPoseOf(key) : null;
      figure.holdG.fill(key ? toolParts(key) : null, accent(tint));
      if (!key) return;
      figure.pop = 0;
      figure.hold.scale.setScalar(0.5);
    },
    animateHolds(dt) {
      for (const figure of meshes.values()) {
        if (figure.pop >= 1) continue;
        figure.pop = Math.min(1, figure.pop + dt / POP_TIME);
        figure.hold.scale.setScalar(0.5 + 0.5 * (1 - (1 - figure.pop) ** 3));
      }
    },
    forget() {
      toolPoseCache.clear();
      for (const figure of meshes.values()) figure.toolKey = null;
    },
  };
}
