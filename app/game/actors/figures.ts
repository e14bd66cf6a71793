import { BoxGeometry, Group, Mesh, MeshStandardMaterial, type Scene } from 'three';
import type { Figure, FigureStage } from '../core/remote';

/** Plain bodies until the figures are dressed. */
export function createFigures(scene: Scene, ground: (x: number, z: number) => number): FigureStage {
  const meshes = new Map<number, Figure & { gy: number }>();
  const body = new BoxGeometry(0.5, 1.8, 0.3).translate(0, 0.9, 0);
  const material = new MeshStandardMaterial({ color: 0x3a3f4b });
  return {
    meshes,
    makePlayerMesh(id) {
      const group = new Group();
      group.add(new Mesh(body, material));
      scene.add(group);
      const figure = { group, gy: 0, sh: false, rv: null, mq: null, cr: false, fl: false };
      meshes.set(id, figure);
      return figure;
    },
    remove(id) {
      meshes.get(id)?.group.removeFromParent();
      meshes.delete(id);
    },
    setHeight(figure, y) {
      const { position } = figure.group;
      const gy = ground(position.x, position.z);
      Object.assign(figure, { gy });
      position.y = gy + Math.max(0, y);
    },
    wear() {},
    setPlayerTool() {},
  };
}
