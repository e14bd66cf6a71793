import type { Camera, Light, Mesh, MeshBasicMaterial, Object3D, Scene, WebGLRenderer } from 'three';
import type { Pieces } from './workAhead';

/** The layer of what is drawn by itself. */
const ALONE = 1;

export interface PrewarmEnv {
  renderer: WebGLRenderer;
  scene: Scene;
  camera: Camera;
  lights: {
    /** Runs `compile` with the lights of the night in the scene and without them. */
    prewarmLightStates(compile: () => void): void;
  };
}

/** Lets the graphics card get to know things before they are first seen, which would stall the frame. */
export interface Prewarm {
  /** Has the shaders of an object, or of the whole scene, made for day and night; the card takes a while over it. */
  compile(object?: Object3D): void;
  /** The shaders and the picture of what is drawn with one material. */
  know(mesh: Mesh): void;
  /** Sends all there is, also what lies behind the camera, and waits until the card has it. */
  all(): void;
  /** The same in pieces, while nobody sees the picture. */
  pieces(): Pieces;
  /** Goes on when the card has caught up: whoever asks it something earlier stands still till then. */
  settled(): Pieces;
}

export function createPrewarm({ renderer, scene, camera, lights }: PrewarmEnv): Prewarm {
  /** The card has something to do that takes a while. */
  let isBusy = false;
  const shaders = () => renderer.info.programs?.length ?? 0;

  function compile(object: Object3D = scene) {
    const before = shaders();
    lights.prewarmLightStates(() => renderer.compile(object, camera, scene));
    isBusy ||= shaders() > before;
  }

  function* settled(): Pieces {
    if (!isBusy) return;
    isBusy = false;
    const gl = renderer.getContext() as WebGL2RenderingContext;
    const fence = gl.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0);
    gl.flush();
    if (!fence) return;
    while (gl.getSyncParameter(fence, gl.SYNC_STATUS) === gl.UNSIGNALED) yield 'waiting';
    gl.deleteSync(fence);
  }

  /** The first use of a shader waits for the card. */
  function* firstUses(): Pieces {
    for (const program of renderer.info.programs ?? []) {
      program.getUniforms();
      yield;
    }
  }

  function* pieces(): Pieces {
    const eye = camera.clone();
    eye.layers.set(ALONE);
    const drawn: Object3D[] = [];
    scene.traverse((node) => {
      if ((node as Light).isLight) node.layers.enable(ALONE);
      else if ('material' in node) drawn.push(node);
    });
    // All shaders before their first use: the card goes on with them when it is told other things.
    for (const node of drawn) {
      compile(node);
      yield;
    }
    for (const node of drawn) {
      yield* settled();
      const { frustumCulled } = node;
      node.frustumCulled = false;
      node.layers.enable(ALONE);
      // Wiping the picture each time would take long.
      renderer.autoClear = false;
      renderer.render(scene, eye);
      renderer.autoClear = true;
      node.layers.disable(ALONE);
      node.frustumCulled = frustumCulled;
      isBusy = true;
    }
    yield* settled();
    yield* firstUses();
  }

  return {
    compile,
    know(mesh) {
      compile(mesh);
      const { map } = mesh.material as MeshBasicMaterial;
      if (map) renderer.initTexture(map);
    },
    all() {
      const culled: Object3D[] = [];
      scene.traverse((node) => {
        if (!node.frustumCulled) return;
        node.frustumCulled = false;
        culled.push(node);
      });
      try {
        compile();
        renderer.render(scene, camera);
        // Also of the shaders that only the night uses.
        for (const _ of firstUses());
        renderer.getContext().finish();
      } catch (error) {
        console.warn('GPU prewarm failed', error);
      } finally {
        for (const node of culled) node.frustumCulled = true;
      }
    },
    pieces,
    settled,
  };
}
