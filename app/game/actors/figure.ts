import { Group, Object3D } from 'three';
import type { Figure } from '../core/remote';
import { DEFAULT_CHARACTER } from '../models/defaultOutfit';
import type { ToolPose } from '../models/toolModels';
import type { ArmorModel, CharacterModel, ModelLookup, Part } from '../models/types';
import type { Crowd, CrowdMember, Layer, Palette } from './crowd';
import { type Motion, newMotion } from './motion';
import type { Palettes } from './palettes';
import type { Axles } from './riderPose';

/** Height of the hips and their distance from the middle, m. */
export const HIP_Y = 0.76;
export const HIP_X = 0.14;
/** How far below them the knees are, m. */
export const KNEE = 0.33;

/** A leg turns at the hip, its lower half at the knee. */
export type Leg = Object3D & { readonly knee: Object3D };

/** Upper arm, forearm and hand; placed by their matrices, in the torso's frame. */
export interface Arm {
  readonly up: Object3D;
  readonly lo: Object3D;
  readonly hand: Object3D;
}

/**
 * The figure of a player or a human NPC, in metres: feet at the origin, +Y up, front +Z.
 * Its right side is at +X.
 */
export interface PlayerMesh extends Figure, Motion {
  readonly id: number;
  readonly isMe: boolean;
  gy: number;
  /** Axles of the ridden two-wheeler where they differ from those of its kind. */
  wb: Readonly<Axles> | null;

  readonly member: CrowdMember;
  readonly legL: Leg;
  readonly legR: Leg;
  readonly torso: Object3D;
  readonly armR: Arm;
  readonly armL: Arm;
  readonly hold: Object3D;
  /** Night vision turns on its own joint. */
  readonly nvg: Object3D;

  readonly limbs: readonly Limb[];
  readonly body: Layer;
  readonly pack: Layer;
  readonly armorG: Layer;
  readonly helmetG: Layer;
  readonly nvgG: Layer;
  readonly harnessG: Layer;
  readonly hnL: Layer;
  readonly hnR: Layer;
  readonly holdG: Layer;

  /** What each layer was last filled for; null: fill again. */
  npcSkin: CharacterModel | 'none' | null;
  npcModel: CharacterModel | null;
  npcPal: Palette | null;
  helmetCode: string | null;
  helmetSkin: string;
  helmetHide: boolean;
  armorCode: string | null;
  armorSkin: string;
  armorHide: NonNullable<ArmorModel['hide']>;
  nvgCode: string | null;
  /** 0: up on the forehead, 1: before the eyes. */
  nvgK: number;
  packCode: string | null;
  packSkin: string;
  harnessCode: string | null;

  /** Code of the tool in hand and its colour as they came; null: fill again. */
  toolKey: string | null;
  toolColor: string;
  /** How the tool in hand is held; null: bare hands. */
  tool: ToolPose | null;
  lastTool: ToolPose | null;
  /** Progress of the tool's appearance, 0 to 1. */
  pop: number;
}

interface Limb {
  layer: Layer;
  parts: readonly Part[];
}

const box = (c: string, sx: number, sy: number, sz: number, y = 0, z = 0): Part => ({ c, y, z, sx, sy, sz });

const THIGH = [box('pants', 0.2, 0.33, 0.24, -0.165)];
const SHIN = [box('pants', 0.2, 0.31, 0.24, -0.155), box('boot', 0.22, 0.14, 0.34, -0.36, 0.04)];
/** Both halves of an arm are 1 m long here and scaled to length. */
const UPPER_ARM = [box('uniform', 0.14, 1, 0.14)];
const FOREARM = [box('uniform', 0.12, 1, 0.12)];
const HAND = [box('glove', 0.1, 0.1, 0.1)];

export interface FigureEnv {
  scene: Object3D;
  crowd: Crowd;
  palettes: Palettes;
  modelOf: ModelLookup;
  /** Terrain height, m. */
  ground(x: number, z: number): number;
}

export interface FigureBuilder {
  makePlayerMesh(id: number, isMe: boolean): PlayerMesh;
  /** Places a figure `y` metres above the terrain. */
  setHeight(figure: PlayerMesh, y: number | undefined): void;
  /** Builds the body of the figure's own look anew; helmet and vest follow with their next call. */
  fillBody(figure: PlayerMesh): void;
  /** Colours arms and legs like the body. */
  paintLimbs(figure: PlayerMesh): void;
}

export function createFigureBuilder({ scene, crowd, palettes, modelOf, ground }: FigureEnv): FigureBuilder {
  function charParts(): readonly Part[] {
    const parts = modelOf('character', 'default')?.parts;
    return parts?.length ? parts : DEFAULT_CHARACTER.parts;
  }

  function fillBody(figure: PlayerMesh) {
    figure.body.fill(figure.npcModel?.parts ?? charParts(), figure.npcPal ?? palettes.bodyPalette());
    figure.helmetCode = null;
    figure.armorCode = null;
  }

  function paintLimbs({ limbs, npcPal }: PlayerMesh) {
    for (const { layer, parts } of limbs) layer.fill(parts, npcPal ?? palettes.bodyPalette());
  }

  function makePlayerMesh(id: number, isMe: boolean): PlayerMesh {
    const group = new Group();
    const legL = makeLeg(-HIP_X);
    const legR = makeLeg(HIP_X);
    const torso = new Object3D();
    const armR = makeArm(torso);
    const armL = makeArm(torso);
    const nvg = new Object3D();
    const hold = new Object3D();
    hold.rotation.order = 'YXZ';
    torso.add(nvg, hold);
    group.add(legL, legR, torso);
    scene.add(group);

    const member = crowd.join(group);
    const limb = (joint: Object3D, parts: readonly Part[]): Limb => ({ layer: member.layer(joint), parts });
    const legs = [legL, legR].flatMap((leg) => [limb(leg, THIGH), limb(leg.knee, SHIN)]);
    const arms = [armR, armL].flatMap(({ up, lo, hand }) => [
      limb(up, UPPER_ARM),
      limb(lo, FOREARM),
      limb(hand, HAND),
    ]);
    const figure: PlayerMesh = {
      ...{ id, isMe, group, gy: 0, sh: false, rv: null, mq: null, cr: false, fl: false, wb: null },
      ...{ member, legL, legR, torso, armR, armL, hold, nvg, limbs: [...legs, ...arms] },
      body: member.layer(torso),
      pack: member.layer(torso),
      armorG: member.layer(torso),
      helmetG: member.layer(torso),
      nvgG: member.layer(nvg),
      harnessG: member.layer(torso),
      hnL: member.layer(legL),
      hnR: member.layer(legR),
      holdG: member.layer(hold),
      ...{ npcSkin: null, npcModel: null, npcPal: null },
      ...{
        helmetCode: null,
        helmetSkin: '',
        helmetHide: false,
        armorCode: null,
        armorSkin: '',
        armorHide: {},
      },
      ...{ nvgCode: null, nvgK: 0, packCode: null, packSkin: '', harnessCode: null },
      ...{ toolKey: null, toolColor: '', tool: null, lastTool: null, pop: 1 },
      ...newMotion(),
    };
    paintLimbs(figure);
    fillBody(figure);
    return figure;
  }

  return {
    makePlayerMesh,
    fillBody,
    paintLimbs,
    setHeight(figure, y = 0) {
      const { position } = figure.group;
      figure.gy = ground(position.x, position.z);
      position.y = figure.gy + Math.max(0, y);
    },
  };
}

function makeLeg(x: number): Leg {
  const knee = new Object3D();
  knee.position.y = -KNEE;
  const leg = Object.assign(new Object3D(), { knee });
  leg.position.set(x, HIP_Y, 0);
  leg.add(knee);
  return leg;
}

function makeArm(torso: Object3D): Arm {
  const arm = { up: new Object3D(), lo: new Object3D(), hand: new Object3D() };
  for (const joint of [arm.up, arm.lo, arm.hand]) joint.matrixAutoUpdate = false;
  torso.add(arm.up, arm.lo, arm.hand);
  return arm;
}
