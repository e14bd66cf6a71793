import { type Box3, Vector3 } from 'three';
import type { WallRecord } from '../paint/graffitiWorldData';
import { surfaceLayout } from '../paint/strokeShape';
import type { SurfaceFrame } from '../paint/wall/paintLink';
import type { PaintFace } from './faces';

export function frameOf(face: PaintFace): SurfaceFrame {
  const { pxPerM, W, H } = surfaceLayout(face.widthM, face.heightM);
  return {
    c: face.worldCenter.toArray(),
    n: face.worldNormal.toArray(),
    u: face.worldU.toArray(),
    v: face.worldV.toArray(),
    w: face.widthM,
    h: face.heightM,
    ppm: pxPerM,
    pw: W,
    ph: H,
  };
}

/** Where an upright face stands, for the spray tool; none for slopes, floors and ceilings. */
export function wallOf({
  worldCenter,
  worldNormal,
  worldU,
  worldV,
  widthM,
  heightM,
}: PaintFace): WallRecord | undefined {
  if (Math.abs(worldNormal.y) >= 0.2 || Math.abs(worldV.y) <= 0.7) return undefined;
  return {
    x: worldCenter.x,
    z: worldCenter.z,
    y0: worldCenter.y - heightM / 2,
    nx: worldNormal.x,
    nz: worldNormal.z,
    tx: worldU.x,
    tz: worldU.z,
    widthM,
    heightM,
    vSign: worldV.y > 0 ? 1 : -1,
  };
}

const half = new Vector3();

export function boundsOfFace(
  { worldCenter, worldU, worldV, worldNormal, widthM, heightM }: PaintFace,
  out: Box3,
): Box3 {
  for (const axis of ['x', 'y', 'z'] as const) {
    // Relief parts stand in front of the face by up to 10 cm.
    half[axis] =
      (Math.abs(worldU[axis]) * widthM + Math.abs(worldV[axis]) * heightM) / 2 +
      Math.abs(worldNormal[axis]) * 0.1;
  }
  out.min.subVectors(worldCenter, half);
  out.max.addVectors(worldCenter, half);
  return out;
}
