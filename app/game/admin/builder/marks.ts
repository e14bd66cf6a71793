import {
  BufferAttribute,
  BufferGeometry,
  Color,
  DoubleSide,
  InstancedMesh,
  LineBasicMaterial,
  LineSegments,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  RingGeometry,
  type Scene,
} from 'three';
import { type Cell, RN_CELL } from './roadPlan';

/** What is marked lies over everything. */
const OVER = { transparent: true, depthTest: false, depthWrite: false, fog: false, side: DoubleSide };
const LAST = 10;
const SQUARE = RN_CELL - 0.3;
const MOST_SQUARES = 300;
const ABOVE_GROUND = 0.3;
const GRID_CELLS = 30;

export type Height = (x: number, z: number) => number;

/** The red ring around what a click would delete. */
export function createRing(scene: Scene) {
  const geometry = new RingGeometry(0.85, 1, 32).rotateX(-Math.PI / 2);
  const ring = new Mesh(geometry, new MeshBasicMaterial({ ...OVER, color: 0xff4d4d, opacity: 0.9 }));
  ring.renderOrder = LAST;
  ring.visible = false;
  scene.add(ring);
  return {
    show(x: number, y: number, z: number, radius: number) {
      ring.visible = true;
      ring.position.set(x, y, z);
      ring.scale.setScalar(radius);
    },
    hide() {
      ring.visible = false;
    },
  };
}

export type SquareLook = 'stroke' | 'pointer' | 'erase';
const LOOKS: Readonly<Record<SquareLook, Color>> = {
  stroke: new Color(0x4da3ff),
  pointer: new Color(0xffffff),
  erase: new Color(0xff4d4d),
};

/** The cells of a stroke, drawn at once. */
export function createSquares(scene: Scene, height: Height) {
  const geometry = new PlaneGeometry(SQUARE, SQUARE).rotateX(-Math.PI / 2);
  const material = new MeshBasicMaterial({ ...OVER, opacity: 0.35 });
  const squares = new InstancedMesh(geometry, material, MOST_SQUARES);
  const place = new Matrix4();
  squares.renderOrder = LAST;
  squares.frustumCulled = false;
  squares.count = 0;
  scene.add(squares);
  return {
    show(path: readonly Cell[], look: SquareLook) {
      squares.count = Math.min(path.length, MOST_SQUARES);
      material.color.copy(LOOKS[look]);
      for (const [i, cell] of path.slice(0, MOST_SQUARES).entries()) {
        const [x, z] = cell.map((at) => at * RN_CELL);
        squares.setMatrixAt(i, place.makeTranslation(x, height(x, z) + ABOVE_GROUND, z));
      }
      squares.instanceMatrix.needsUpdate = true;
    },
  };
}

export interface Rectangle {
  x0: number;
  z0: number;
  x1: number;
  z1: number;
}

/** The rectangle that becomes a tile, on the grid that it keeps to. */
export function createCaptureMarks(scene: Scene, height: Height) {
  const area = new Mesh(
    new PlaneGeometry(1, 1).rotateX(-Math.PI / 2),
    new MeshBasicMaterial({ ...OVER, color: 0xffc857, opacity: 0.3 }),
  );
  const lines = new LineSegments(
    gridLines(),
    new LineBasicMaterial({ transparent: true, depthTest: false, fog: false, opacity: 0.35 }),
  );
  for (const mark of [lines, area]) {
    mark.renderOrder = LAST;
    mark.visible = false;
    mark.frustumCulled = false;
    scene.add(mark);
  }
  return {
    show({ x0, z0, x1, z1 }: Rectangle, step: number, x: number, z: number) {
      const [cx, cz] = [(x0 + x1) / 2, (z0 + z1) / 2];
      area.visible = true;
      area.position.set(cx, height(cx, cz) + 0.4, cz);
      area.scale.set(x1 - x0, 1, z1 - z0);
      lines.visible = true;
      lines.position.set(Math.round(x / step) * step, height(x, z) + 0.35, Math.round(z / step) * step);
      lines.scale.set(step, 1, step);
    },
    hide() {
      area.visible = false;
      lines.visible = false;
    },
  };
}

function gridLines(): BufferGeometry {
  const half = GRID_CELLS / 2;
  const points: number[] = [];
  for (let i = -half; i <= half; i++) points.push(i, 0, -half, i, 0, half, -half, 0, i, half, 0, i);
  return new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(points), 3));
}
