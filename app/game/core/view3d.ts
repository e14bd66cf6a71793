import { Color, Fog, PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import { FAR, FOV_ABOVE } from './camera';
import { waitForGraphics } from './noGraphics';

/** Near plane, m. */
const NEAR = 0.1;
/** What is seen before the day is known. */
const DUSK = 0x14161c;
/** After a fault of the graphics card the browser gives the picture back within seconds, or not at all, ms. */
const GIVEN_BACK_MS = 10_000;

export interface View3dEnv {
  canvas: HTMLCanvasElement;
  /** Ends the game; none outside the shell. */
  quit: (() => void) | null;
  /** The picture is gone for good. */
  onLost(): void;
}

/** The 3D picture that fills the page behind every window. Throws where there is none: no game without it. */
export function createView3d({ canvas, quit, onLost }: View3dEnv) {
  const scene = new Scene();
  scene.background = new Color(DUSK);
  scene.fog = new Fog(DUSK, 30, 70);
  const camera = new PerspectiveCamera(FOV_ABOVE, innerWidth / innerHeight, NEAR, FAR);
  const renderer = createRenderer(canvas, quit);
  let waiting: ReturnType<typeof setTimeout> | undefined;
  canvas.addEventListener('webglcontextlost', () => {
    // Each fault has the whole time.
    clearTimeout(waiting);
    waiting = setTimeout(() => renderer.getContext().isContextLost() && onLost(), GIVEN_BACK_MS);
  });
  addEventListener('resize', () => {
    camera.aspect = innerWidth / innerHeight;
    camera.updateProjectionMatrix();
    renderer.setSize(innerWidth, innerHeight);
  });
  return { scene, camera, renderer };
}

function createRenderer(canvas: HTMLCanvasElement, quit: View3dEnv['quit']): WebGLRenderer {
  try {
    return new WebGLRenderer({ canvas, antialias: true, powerPreference: 'high-performance' });
  } catch (error) {
    waitForGraphics(quit);
    throw error;
  }
}
