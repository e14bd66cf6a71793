import {
  CanvasTexture,
  ConeGeometry,
  CylinderGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  OrthographicCamera,
  type PerspectiveCamera,
  Scene,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  Vector3,
  type WebGLRenderer,
} from 'three';
import { drawingSurface } from '../../../models/surface';

/** Red is X, green Y, blue Z; arrows point to where values grow. */
const COLORS = ['#ff5555', '#55dd77', '#5599ff'];
const BALLS = ['#ff6b6b', '#6fe08c', '#6f9fff'];
/** Of the corner's square and its distance from the edges, px. */
const SIZE = 100;
const MARGIN = 8;

const unlit = (color: string) =>
  new MeshBasicMaterial({ color, depthTest: false, transparent: true, opacity: 0.95 });

/** Turns what lies along +Y onto an axis. */
function ontoAxis(group: Group, axis: number): Group {
  if (axis === 0) group.rotation.z = -Math.PI / 2;
  if (axis === 2) group.rotation.x = Math.PI / 2;
  return group;
}

/** Three arrows 1 m long, seen through everything. */
export function createArrows(): Group {
  const arrows = new Group();
  for (const [axis, color] of COLORS.entries()) {
    const material = unlit(color);
    const shaft = new Mesh(new CylinderGeometry(0.012, 0.012, 0.86), material);
    const head = new Mesh(new ConeGeometry(0.04, 0.14), material);
    shaft.position.y = 0.43;
    head.position.y = 0.93;
    arrows.add(ontoAxis(new Group().add(shaft, head), axis));
  }
  arrows.traverse((node) => {
    node.renderOrder = 9;
  });
  return arrows;
}

export interface CornerAxes {
  /** Draws the axes as the camera sees them into the upper left corner; sizes in px. */
  draw(renderer: WebGLRenderer, camera: PerspectiveCamera, width: number, height: number): void;
}

export function createCornerAxes(): CornerAxes {
  const scene = new Scene();
  const camera = new OrthographicCamera(-1.5, 1.5, 1.5, -1.5, 0.1, 20);
  for (const [axis, letter] of ['X', 'Y', 'Z'].entries()) {
    const shaft = new Mesh(new CylinderGeometry(0.045, 0.045, 0.8, 8), unlit(COLORS[axis]));
    shaft.position.y = 0.4;
    const arm = ontoAxis(new Group().add(shaft), axis);
    const end = new Vector3().setComponent(axis, 1);
    scene.add(arm, letterBall(letter, BALLS[axis], end, 0.5), letterBall('', BALLS[axis], end, 0.3));
  }
  return {
    draw(renderer, seen, width, height) {
      const side = Math.min(SIZE, 0.4 * width, 0.4 * height);
      camera.quaternion.copy(seen.quaternion);
      camera.position.set(0, 0, 5).applyQuaternion(seen.quaternion);
      renderer.autoClear = false;
      renderer.setScissorTest(true);
      renderer.setViewport(MARGIN, height - side - MARGIN, side, side);
      renderer.setScissor(MARGIN, height - side - MARGIN, side, side);
      renderer.clearDepth();
      renderer.render(scene, camera);
      renderer.setScissorTest(false);
      renderer.setViewport(0, 0, width, height);
      renderer.autoClear = true;
    },
  };
}

/** A lettered ball at the end of an axis, or a faint one at the other. */
function letterBall(letter: string, color: string, end: Vector3, size: number): Sprite {
  const { canvas, context } = drawingSurface(64, 64)!;
  context.fillStyle = color;
  context.globalAlpha = letter ? 1 : 0.4;
  context.arc(32, 32, 28, 0, 2 * Math.PI);
  context.fill();
  Object.assign(context, { fillStyle: '#10131a', textAlign: 'center', textBaseline: 'middle' });
  context.font = 'bold 38px sans-serif';
  context.fillText(letter, 32, 35);
  const map = new CanvasTexture(canvas);
  map.colorSpace = SRGBColorSpace;
  const ball = new Sprite(new SpriteMaterial({ map, depthTest: false, transparent: true }));
  ball.position.copy(end).multiplyScalar(letter ? 1 : -0.9);
  ball.scale.setScalar(size);
  ball.renderOrder = letter ? 3 : 2;
  return ball;
}
