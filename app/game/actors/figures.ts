import type { Object3D } from 'three';
import type { FigureStage } from '../core/remote';
import type { ItemLook } from '../models/types';
import { createCrowd } from './crowd';
import { createEquipment } from './equipment';
import { createFigureBuilder, type PlayerMesh } from './figure';
import { createFigureAnimation } from './figureAnimation';
import { createHeldTools, type HeldTools } from './heldTools';
import type { ModelRegistry } from './modelRegistry';
import { createPalettes } from './palettes';
import { createRiderPoses, type RiderPoses } from './riderPose';

export interface FiguresEnv {
  scene: Object3D;
  /** Terrain height, m. */
  ground(x: number, z: number): number;
  registry: Pick<ModelRegistry, 'modelOf' | 'onModels'>;
  /** The item catalogue. */
  itemType(code: string): ItemLook | undefined;
  /** The own night vision: its item code (empty: none) and whether it is on. */
  ownDevice(): Readonly<{ nvgCode: string; nvgOn: boolean }>;
  /** Page clock, ms. */
  clock(): number;
}

/** Everybody on stage: players and human NPCs. */
export interface Figures extends FigureStage {
  readonly meshes: ReadonlyMap<number, PlayerMesh>;
  readonly tools: HeldTools;
  readonly riderPoses: RiderPoses;
  /** Once per frame, when all figures stand in place: the tools in their hands, then their poses. */
  animateHolds(dt: number): void;
  animateWalk(dt: number): void;
}

export function createFigures(env: FiguresEnv): Figures {
  const { scene, ground, registry, itemType, ownDevice, clock } = env;
  const { modelOf } = registry;
  const meshes = new Map<number, PlayerMesh>();
  const crowd = createCrowd();
  scene.add(crowd.mesh);
  const palettes = createPalettes({ modelOf, itemType });
  const builder = createFigureBuilder({ scene, crowd, palettes, modelOf, ground });
  const equipment = createEquipment({ modelOf, itemType, palettes, builder, ownDevice });
  const tools = createHeldTools({ modelOf, meshes });
  const riderPoses = createRiderPoses({ modelOf, ground });

  registry.onModels(() => {
    palettes.recolour();
    tools.forget();
    for (const figure of meshes.values()) equipment.forget(figure);
  });

  return {
    meshes,
    tools,
    riderPoses,
    makePlayerMesh(id, own) {
      const figure = builder.makePlayerMesh(id, own);
      meshes.set(id, figure);
      return figure;
    },
    remove(id) {
      const figure = meshes.get(id);
      figure?.member.remove();
      figure?.group.removeFromParent();
      meshes.delete(id);
    },
    setHeight: builder.setHeight,
    wear: equipment.wear,
    setPlayerTool: tools.setPlayerTool,
    animateHolds: tools.animateHolds,
    animateWalk: createFigureAnimation({ meshes, riderPoses, clock }),
  };
}
