import { type Camera, Vector3 } from 'three';
import { VIEW_ASIDE } from '../../../core/camera';
import { clamp, toNumber } from '../../../sim/math';
import { textOf } from '../../reading';

export const MSG_CCTV_FRAME = 0x43;
export const MAX_NAME = 40;
const RAD = Math.PI / 180;

/** A camera of the city. */
export interface CctvCamera {
  id: number;
  name: string;
  /** m */
  x: number;
  y: number;
  z: number;
  /** Degrees: 0 looks along +z, 90 along +x; a negative pitch looks down. */
  yaw: number;
  pitch: number;
  fov: number;
  /** Full width of its swing in degrees, 0: it stands still; degrees per second. */
  sweep: number;
  speed: number;
  /** 1: the website may show it. */
  pub: 0 | 1;
  /** Opens its links on the website. */
  token: string;
}

export function readCamera(row: Record<string, unknown>): CctvCamera {
  return {
    id: toNumber(row.id),
    name: textOf(row.name),
    x: toNumber(row.x),
    y: toNumber(row.y),
    z: toNumber(row.z),
    yaw: toNumber(row.yaw),
    pitch: toNumber(row.pitch),
    fov: toNumber(row.fov, 60),
    sweep: toNumber(row.sweep),
    speed: toNumber(row.speed),
    pub: row.pub ? 1 : 0,
    token: textOf(row.token),
  };
}

/** Brings what was typed within the limits. */
export function limit(camera: CctvCamera): CctvCamera {
  const { name, pitch, fov, sweep, speed } = camera;
  return {
    ...camera,
    name: name.slice(0, MAX_NAME) || 'Camera',
    pitch: clamp(pitch, -80, 80),
    fov: clamp(fov, 20, 110),
    sweep: clamp(sweep, 0, 360),
    speed: clamp(speed, 1, 90),
  };
}

/** Where a camera looks at a time (ms since the epoch), degrees. Every monitor shows the same swing. */
export function yawNow({ yaw, sweep, speed }: CctvCamera, time: number): number {
  if (sweep <= 0 || speed <= 0) return yaw;
  const period = (2 * sweep) / speed;
  const phase = ((time / 1000) % period) / period;
  return yaw + (sweep / 2) * Math.sin(2 * Math.PI * phase);
}

export function directionOf(camera: CctvCamera, time: number, target: Vector3): Vector3 {
  const yaw = yawNow(camera, time) * RAD + VIEW_ASIDE;
  const pitch = camera.pitch * RAD;
  return target.set(Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch), Math.cos(yaw) * Math.cos(pitch));
}

/** Where the game's camera stands and looks, as a new camera of the city would. */
export function myPose(camera: Camera) {
  const round = (value: number, parts: number) => Math.round(value * parts) / parts || 0;
  const { x, y, z } = camera.getWorldPosition(new Vector3());
  const view = camera.getWorldDirection(new Vector3());
  return {
    x: round(x, 100),
    y: round(y, 100),
    z: round(z, 100),
    yaw: round(Math.atan2(view.x, view.z) / RAD, 10),
    pitch: round(Math.asin(clamp(view.y, -1, 1)) / RAD, 10),
  };
}

/** A picture on its way to the server. */
export function encodeFrame(id: number, jpeg: Uint8Array): Uint8Array {
  const frame = new Uint8Array(5 + jpeg.length);
  frame[0] = MSG_CCTV_FRAME;
  new DataView(frame.buffer).setUint32(1, id, true);
  frame.set(jpeg, 5);
  return frame;
}

/** Where visitors of the website see a camera: a picture, a stream or a page. */
export function linkOf(base: string, { id, token }: CctvCamera, kind: 'jpg' | 'mjpg' | 'html'): string {
  return `${base}/cctv/${id}.${kind}?k=${encodeURIComponent(token)}`;
}

/** A line of HTML that shows a camera on another page. */
export function iframeOf(base: string, camera: CctvCamera): string {
  const src = linkOf(base, camera, 'html').replaceAll('&', '&amp;').replaceAll('"', '&quot;');
  return `<iframe src="${src}" width="640" height="360" style="border:0" allowfullscreen></iframe>`;
}
