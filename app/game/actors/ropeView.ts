import { CylinderGeometry, Group, Mesh, MeshBasicMaterial } from 'three';
import { anchorParts } from '../models/gear';
import { buildMerged } from '../models/merge';
import type { PlayerMesh } from './figure';

/** Where the rope leaves the harness: height and distance ahead, m. */
const CARABINER = { y: 0.7, z: 0.2 };
const STAND_OFF = 0.4;

interface Rope {
  line: Mesh;
  hook: Group;
}

/** Draws the rope of everybody who hangs on one, from the harness to a hook at the top of the wall. */
export function createRopeView(figures: ReadonlyMap<number, PlayerMesh>): () => void {
  const ropes = new WeakMap<PlayerMesh, Rope>();
  const shape = new CylinderGeometry(0.014, 0.014, 1, 6);
  const material = new MeshBasicMaterial({ color: 0x121316 });

  function ropeOf(figure: PlayerMesh): Rope {
    let rope = ropes.get(figure);
    if (!rope) {
      rope = { line: new Mesh(shape, material), hook: buildMerged(new Group(), anchorParts(0, 0, 1)) };
      figure.group.add(rope.line, rope.hook);
      ropes.set(figure, rope);
    }
    return rope;
  }

  /** In the figure's frame, whose +z points at the wall. */
  function ropeVisual(figure: PlayerMesh): void {
    const { mq } = figure;
    if (!mq?.rp) {
      const rope = ropes.get(figure);
      if (rope) rope.line.visible = rope.hook.visible = false;
      return;
    }
    const { line, hook } = ropeOf(figure);
    line.visible = hook.visible = true;
    const y = mq.H - (figure.group.position.y - figure.gy) + 0.1;
    const z = (mq.so ?? STAND_OFF) + 0.1;
    hook.position.set(0, y, z);
    const up = y - CARABINER.y;
    const ahead = z - CARABINER.z;
    line.position.set(0, CARABINER.y + up / 2, CARABINER.z + ahead / 2);
    line.scale.y = Math.hypot(up, ahead) || 1;
    line.rotation.x = Math.atan2(ahead, up);
  }

  return () => {
    for (const figure of figures.values()) ropeVisual(figure);
  };
}
