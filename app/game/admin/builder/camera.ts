import type { PerspectiveCamera } from 'three';
import { FAR, type OtherView } from '../../core/camera';
import { clamp } from '../../sim/math';
import type { Point } from '../../sim/types';

/** From here the city looks as it always does from above, rad. */
const BCAM_PITCH0 = Math.atan2(16, 12);
/** Distance at zoom 1 and view factor 1, m. */
const DISTANCE = 20;
const ZOOMS = [0.15, 3] as const;
const PITCHES = [0.17, 1.52] as const;
const EGO_PITCHES = [-1.45, 1.45] as const;
const EGO_START_PITCH = -0.25;
/** rad per pixel */
const ORBIT_TURN = 0.005;
const EGO_TURN = 0.004;
const EYES = 1.65;
const LEAST_ABOVE = 0.6;
/** One notch of the wheel. */
const WIDER = 1.12;
const NARROWER = 0.89;
/** Of the view from above, m. */
const TOP_HEIGHTS = [30, 180] as const;
const TOP_FACTOR = 0.05;
const TOP_FAR = 1500;
const HALF_VIEW = (25 * Math.PI) / 180;

export interface BuilderCameraEnv {
  camera: PerspectiveCamera;
  ground(x: number, z: number): number;
  /** Height of the storey that the player stands on; in an aircraft 0, m. */
  storey(): number;
  /** Tiles are captured from straight above. */
  pfTop(): boolean;
}

export type BuilderCamera = ReturnType<typeof createBuilderCamera>;

/** The builder's ways to look at the city: around the player, from his eyes, and straight down. */
export function createBuilderCamera({ camera, ground, storey, pfTop }: BuilderCameraEnv) {
  const bCam = { yaw: 0, pitch: BCAM_PITCH0, zoom: 1, ego: false, egoYaw: 0, egoPitch: 0, orbit: false };
  const bTopOff: Point = { x: 0, z: 0 };
  const centre: Point = { x: 0, z: 0 };
  let bTopH = 100;
  let panning = false;
  let factor = 1;
  let far = 0;

  const isEgo = () => bCam.ego && !pfTop();

  const view: OtherView = {
    get ego() {
      return isEgo();
    },
    get heading() {
      if (pfTop()) return Math.PI;
      return bCam.ego ? bCam.egoYaw : bCam.yaw + Math.PI;
    },
    get factor() {
      return factor;
    },
    get far() {
      return far;
    },
    centre,
    place(p, groundY, viewFactor) {
      centre.x = p.x;
      centre.z = p.z;
      factor = Math.max(viewFactor, viewFactor * bCam.zoom);
      const distance = DISTANCE * viewFactor * bCam.zoom;
      far = Math.max(FAR, distance + 160);
      if (pfTop()) {
        centre.x += bTopOff.x;
        centre.z += bTopOff.z;
        factor = Math.max(viewFactor, TOP_FACTOR * bTopH);
        far = TOP_FAR;
        camera.position.set(centre.x, groundY + bTopH, centre.z);
        camera.up.set(0, 0, -1);
        camera.lookAt(centre.x, groundY, centre.z);
        camera.up.set(0, 1, 0);
        return;
      }
      if (bCam.ego) {
        const flat = Math.cos(bCam.egoPitch);
        const y = groundY + storey() + EYES;
        camera.position.set(p.x, y, p.z);
        const [dx, dz] = [Math.sin(bCam.egoYaw) * flat, Math.cos(bCam.egoYaw) * flat];
        camera.lookAt(p.x + dx, y + Math.sin(bCam.egoPitch), p.z + dz);
        return;
      }
      const flat = distance * Math.cos(bCam.pitch);
      const [x, z] = [p.x + flat * Math.sin(bCam.yaw), p.z + flat * Math.cos(bCam.yaw)];
      const y = Math.max(groundY + distance * Math.sin(bCam.pitch), ground(x, z) + LEAST_ABOVE);
      camera.position.set(x, y, z);
      camera.lookAt(p.x, groundY, p.z);
    },
  };

  return {
    view,
    isEgo,
    /** The right button turns the view, the middle one moves the map. */
    hold(button: 'right' | 'middle') {
      if (button === 'middle') panning = pfTop();
      else bCam.orbit = !pfTop();
    },
    letGo() {
      panning = false;
      bCam.orbit = false;
    },
    /** Movement of the mouse, px. */
    drag(dx: number, dy: number) {
      if (panning && pfTop()) {
        const metres = (2 * bTopH * Math.tan(HALF_VIEW)) / innerHeight;
        bTopOff.x -= dx * metres;
        bTopOff.z -= dy * metres;
      } else if (bCam.orbit && bCam.ego) {
        bCam.egoYaw -= EGO_TURN * dx;
        bCam.egoPitch = clamp(bCam.egoPitch - EGO_TURN * dy, ...EGO_PITCHES);
      } else if (bCam.orbit) {
        bCam.yaw -= ORBIT_TURN * dx;
        bCam.pitch = clamp(bCam.pitch + ORBIT_TURN * dy, ...PITCHES);
      }
    },
    zoom(way: 1 | -1) {
      const by = way > 0 ? WIDER : NARROWER;
      if (pfTop()) bTopH = clamp(Math.round(bTopH * by), ...TOP_HEIGHTS);
      else bCam.zoom = clamp(bCam.zoom * by, ...ZOOMS);
    },
    /** Into the player's eyes and back; true: into them. */
    toggleEgo(): boolean {
      bCam.ego = !bCam.ego;
      if (bCam.ego) {
        bCam.egoYaw = bCam.yaw + Math.PI;
        bCam.egoPitch = EGO_START_PITCH;
      } else bCam.yaw = bCam.egoYaw - Math.PI;
      return bCam.ego;
    },
    reset() {
      Object.assign(bCam, { yaw: 0, pitch: BCAM_PITCH0, zoom: 1, ego: false, egoYaw: 0, egoPitch: 0 });
    },
    /** The view from above looks at the player again. */
    centreTop() {
      bTopOff.x = 0;
      bTopOff.z = 0;
    },
  };
}
