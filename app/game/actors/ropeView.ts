import { CylinderGeometry, Group, Mesh, MeshBasicMaterial } from 'three';
import { anchorParts } from '../models/gear';
import { buildMerged } from '../models/merge';
import type { PlayerMesh } from './figure';

/** Where the rope leaves the harness: height and distance ahead, m. */
const CARABINER = { y: 0.7, z: 0.2 };
const STAND_OFF = 0.4;
const THICK = 0.014;

interface Rope {
  /** From the harness to the edge of the wall, and over it to the hook. */
  line: Mesh;
  end: Mesh;
  hook: Group;
}

/** Draws the rope of everybody who hangs on one, from the harness to a hook at the top of the wall. */
export function createRopeView(figures: ReadonlyMap<number, PlayerMesh>): () => void {
  const ropes = new WeakMap<PlayerMesh, Rope>();
  const shape = new CylinderGeometry(THICK, THICK, 1, 6);
  const material = new MeshBasicMaterial({ color: 0x121316 });

  function ropeOf(figure: PlayerMesh): Rope {
    let rope = ropes.get(figure);
    if (!rope) {
      const hook = buildMerged(new Group(), anchorParts(0, 0, 1));
      rope = { line: new Mesh(shape, material), end: new Mesh(shape, material), hook };
      figure.group.add(rope.line, rope.end, rope.hook);
      ropes.set(figure, rope);
    }
    return rope;
  }

  /** In the figure's frame, whose +z points at the wall. */
  function ropeVisual(figure: PlayerMesh): void {
    const { mq } = figure;
    if (!mq?.rp) {
      const rope = ropes.get(figure);
      if (rope) rope.line.visible = rope.end.visible = rope.hook.visible = false;
      return;
    }
    const { line, end, hook } = ropeOf(figure);
    const top = mq.H - (figure.group.position.y - figure.gy);
    const wall = mq.so ?? STAND_OFF;
    const belowEdge = top > CARABINER.y;
    const edge = belowEdge ? { y: top + THICK, z: wall - THICK } : CARABINER;
    hook.position.set(0, top + 0.1, wall + 0.1);
    span(line, CARABINER, edge);
    span(end, edge, hook.position);
    line.visible = belowEdge;
    end.visible = hook.visible = true;
  }

  return () => {
    for (const figure of figures.values()) ropeVisual(figure);
  };
}

/** Stretches a line of 1 m between two points ahead of the figure. */
function span(line: Mesh, from: { y: number; z: number }, to: { y: number; z: number }): void {
  const up = to.y - from.y;
  const ahead = to.z - from.z;
  line.position.set(0, from.y + up / 2, from.z + ahead / 2);
  line.scale.y = Math.hypot(up, ahead) || 1;
  line.rotation.x = Math.atan2(ahead, up);
}
