import type { PerspectiveCamera } from 'three';
import { floorAt } from '../sim/collision';
import { clamp } from '../sim/math';
import type { Point, SimWorld } from '../sim/types';
import { isAircraft } from '../sim/vehicle';
import type { Look } from './look';
import type { DrawnSelf, Predictor } from './predict';
import type { Session } from './session';
import type { Settings } from './settings';

/** Field of view from above, degrees. */
export const FOV_ABOVE = 50;
const FOV_LEAST = 5;
/** Far plane from the ground, m. */
export const FAR = 200;
/**
 * Keeps the eye off round coordinates (m) and the view off the axes (rad): an edge of the ground exactly beside
 * the eye has no depth, and software renderers then draw the whole triangle in front of everything.
 */
export const EYE_ASIDE = 0.001;
export const VIEW_ASIDE = 0.0001;

export interface CameraEnv {
  camera: PerspectiveCamera;
  sim: SimWorld;
  session: Session;
  settings: Settings;
  look: Look;
  predictor: Predictor;
  /** Zoom of the phone camera, 1: none. */
  zoom(): number;
}

/** A view of the city that a tool has taken over: around the player, or wherever it looks. */
export interface OtherView {
  /** At eye height, under the fog and the sky of the street; else from above, with neither. */
  readonly ego: boolean;
  /** Where the player walks to when he walks ahead, rad. */
  readonly heading: number;
  /** What is loaded: the middle, and the view factor. */
  readonly centre: Readonly<Point>;
  readonly factor: number;
  /** Far plane, m. */
  readonly far: number;
  /** Places the camera; then all the rest is up to date. */
  place(player: Readonly<Point>, groundY: number, viewFactor: number): void;
}

/** The camera of the frame, and what else follows from where the player is seen from. */
export interface CameraRig {
  /** Replaces the player's own view while it is set. */
  view: OtherView | null;
  /** The city is seen from eye height. */
  readonly atEyes: boolean;
  /** First person applies in this frame. */
  readonly fps: boolean;
  /** Smoothed ground height under the player, m. */
  readonly groundY: number;
  /** View factor within the server's limits. */
  readonly viewFactor: number;
  /** How much farther is loaded from a flying helicopter, 1 .. 3. */
  readonly altKs: number;
  place(self: DrawnSelf, dt: number): void;
}

export function createCameraRig(env: CameraEnv): CameraRig {
  const { camera, sim, session, settings, look, predictor } = env;
  let fps = false;
  let groundY = 0;
  let lastGround = 0;
  let flew = false;
  let viewFactor = 1;
  let altKs = 1;
  let view: OtherView | null = null;

  function setLens(far: number, fov: number) {
    if (camera.far === far && camera.fov === fov) return;
    camera.far = far;
    camera.fov = fov;
    camera.updateProjectionMatrix();
  }

  function fieldOfView(): number {
    const base = fps ? settings.fov : FOV_ABOVE;
    const zoom = env.zoom();
    if (zoom <= 1) return base;
    const half = Math.tan((base * Math.PI) / 360) / zoom;
    return Math.max(FOV_LEAST, (Math.atan(half) * 360) / Math.PI);
  }

  function place(self: DrawnSelf, dt: number) {
    const { vh } = predictor.state;
    const flying = isAircraft(sim, vh);
    viewFactor = clamp(settings.camDist, session.viewMin, session.viewMax);
    fps = !view && look.isEgo();
    const ground = sim.terrain.height(self.x, self.z) + (flying ? self.y : 0);
    // In a fall the land drops away from under the feet, and the eyes follow the feet; so they do when somebody gets
    // off on a roof, where the flight height no longer counts as ground.
    const dropped = flew || predictor.state.y > floorAt(sim, predictor.state);
    if (fps && !flying && dropped) groundY += ground - lastGround;
    flew = flying;
    lastGround = ground;
    groundY += (ground - groundY) * Math.min(1, 10 * dt);
    look.followVehicle(fps && vh ? self.yaw : null);
    if (view) {
      view.place(self, groundY, viewFactor);
      setLens(view.far, FOV_ABOVE);
      camera.updateMatrixWorld();
      return;
    }
    if (fps) {
      const eyeY = groundY + (flying ? 0 : self.y) + look.eyeHeight();
      const flat = Math.cos(look.pitch);
      const yaw = look.yaw + VIEW_ASIDE;
      const x = self.x + EYE_ASIDE;
      const z = self.z + EYE_ASIDE;
      camera.position.set(x, eyeY, z);
      camera.lookAt(x + Math.sin(yaw) * flat, eyeY + Math.sin(look.pitch), z + Math.cos(yaw) * flat);
    } else {
      camera.position.set(self.x, 16 * viewFactor + groundY, self.z + 12 * viewFactor);
      camera.lookAt(self.x, groundY, self.z);
    }

    const wanted = flying ? clamp(1 + Math.max(0, self.y) / (16 * viewFactor), 1, 3) : 1;
    altKs += (wanted - altKs) * Math.min(1, 1.5 * dt);
    if (Math.abs(wanted - altKs) < 0.005) altKs = wanted;
    setLens(FAR + (altKs - 1) * 120, fieldOfView());
    camera.updateMatrixWorld();
  }

  return {
    get view() {
      return view;
    },
    set view(next) {
      view = next;
    },
    get atEyes() {
      return view ? view.ego : fps;
    },
    get fps() {
      return fps;
    },
    get groundY() {
      return groundY;
    },
    get viewFactor() {
      return viewFactor;
    },
    get altKs() {
      return altKs;
    },
    place,
  };
}
