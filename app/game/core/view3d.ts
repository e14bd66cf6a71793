import { Color, Fog, PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import { FAR, FOV_ABOVE } from './camera';

/** Near plane, m. */
const NEAR = 0.1;
/** What is seen before the day is known. */
const DUSK = 0x14161c;

/** The 3D picture that fills the page behind every window. */
export function createView3d(canvas: HTMLCanvasElement) {
  const scene = new Scene();
  scene.background = new Color(DUSK);
  scene.fog = new Fog(DUSK, 30, 70);
  const camera = new PerspectiveCamera(FOV_ABOVE, innerWidth / innerHeight, NEAR, FAR);
  const renderer = new WebGLRenderer({ canvas, antialias: true, powerPreference: 'high-performance' });
  addEventListener('resize', () => {
    camera.aspect = innerWidth / innerHeight;
    camera.updateProjectionMatrix();
    renderer.setSize(innerWidth, innerHeight);
  });
  return { scene, camera, renderer };
}
