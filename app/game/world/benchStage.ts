import { DirectionalLight, HemisphereLight, PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import { skipDrawing } from './skipDrawing';

/** A lit scene seen from above, for measurements of the main thread's work: nothing is really drawn. */
export function openBenchStage() {
  const scene = new Scene();
  scene.add(new HemisphereLight(0xffffff, 0x667788, 2), new DirectionalLight(0xffffff, 2));
  const camera = new PerspectiveCamera(50, innerWidth / innerHeight, 0.1, 200);
  camera.position.set(0, 16, 12);
  camera.lookAt(0, 0, 0);
  const renderer = new WebGLRenderer({ antialias: true });
  renderer.setSize(innerWidth, innerHeight);
  document.body.append(renderer.domElement);
  skipDrawing(renderer);
  return { scene, camera, renderer };
}

export function median(values: number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)];
}
