import { Matrix4, Vector3 } from 'three';
import type { FaceCandidate, PaintFace } from './faces';

/** Farthest a relief part may stand in front of its face, m. */
const RELIEF_MAX = 0.1;
const FRONT_SLACK = 0.02;
const SIDE_MARGIN = 0.01;
const VOLUME_SLACK = 0.005;
const MIN_STANDOFF = 0.001;

/** Thickest pane whose two faces share paint, m. */
const GLASS_MAX_THICK = 0.2;
/** Largest sideways offset, and difference in size, between the two faces of a pane, m. */
const PANE_MATCH = 0.05;

export interface ReliefCandidate extends FaceCandidate {
  face: PaintFace;
  /** The face is a relief part of another one and takes no paint of its own. */
  covered: boolean;
  /** Faces painted through this one. */
  relief: ReliefCandidate[];
}

/** Hangs small parts that stand in front of a larger face on that face: grooves, ribs, handles, latches. */
export function markRelief(faces: ReliefCandidate[]): void {
  const area = ({ face }: ReliefCandidate) => face.widthM * face.heightM;
  const bySize = [...faces].sort((a, b) => area(b) - area(a));
  for (const [i, large] of bySize.entries()) {
    if (large.covered) continue;
    for (let j = i + 1; j < bySize.length; j++) {
      const part = bySize[j];
      if (part.covered || area(part) >= area(large) || !isRelief(large.face, part)) continue;
      part.covered = true;
      large.relief.push(part);
    }
  }
}

const apart = new Vector3();
const corner = new Vector3();

function isRelief(large: PaintFace, { face, part, shape }: ReliefCandidate): boolean {
  apart.subVectors(face.worldCenter, large.worldCenter);
  const standoff = apart.dot(large.worldNormal);
  if (standoff < MIN_STANDOFF || standoff > RELIEF_MAX) return false;
  const sideways = Math.abs(apart.dot(large.worldU));
  const upwards = Math.abs(apart.dot(large.worldV));
  const facing = large.worldNormal.dot(face.worldNormal);
  if (facing >= 0.999) {
    return (
      sideways + face.widthM / 2 <= large.widthM / 2 + FRONT_SLACK &&
      upwards + face.heightM / 2 <= large.heightM / 2 + FRONT_SLACK
    );
  }
  if (Math.abs(facing) >= 0.02 || standoff === MIN_STANDOFF) return false;
  if (sideways >= large.widthM / 2 - SIDE_MARGIN || upwards >= large.heightM / 2 - SIDE_MARGIN) return false;
  for (let i = 0; i < shape.vertices.length; i += 3) {
    corner.fromArray(shape.vertices, i).applyMatrix4(part.matrix);
    const height = corner.sub(large.worldCenter).dot(large.worldNormal);
    if (height < -VOLUME_SLACK || height > RELIEF_MAX + VOLUME_SLACK) return false;
  }
  return true;
}

export interface ReliefShape {
  /** Ray target and paint layer, in the frame of the large face: u, v and outwards from its centre. */
  proxy: Float32Array;
  hull: Float32Array;
  /** Straight projection onto the texture of the large face. */
  uv: Float32Array;
}

/** The triangles of a relief part as seen from the face that it hangs on. */
export function projectRelief(large: ReliefCandidate, part: ReliefCandidate): ReliefShape {
  const { uAxis, vAxis, normal, center, width, height } = large.shape;
  const { scaleU, scaleV } = large.face;
  const toLarge = new Matrix4().copy(large.part.matrix).invert();
  const into = (vector: Vector3) => vector.set(vector.dot(uAxis), vector.dot(vAxis), vector.dot(normal));
  const outwards = into(part.face.worldNormal.clone().transformDirection(toLarge)).normalize();
  const unitsPerMetre = 1 / Math.max(scaleU, scaleV, 0.001);
  toLarge.multiply(part.part.matrix);

  const { vertices } = part.shape;
  const proxy = new Float32Array(vertices.length);
  const hull = new Float32Array(vertices.length);
  const uv = new Float32Array((vertices.length / 3) * 2);
  for (let i = 0; i < vertices.length; i += 3) {
    into(corner.fromArray(vertices, i).applyMatrix4(toLarge).sub(center));
    uv[(i / 3) * 2] = corner.x / width + 0.5;
    uv[(i / 3) * 2 + 1] = corner.y / height + 0.5;
    corner.addScaledVector(outwards, 0.002 * unitsPerMetre).toArray(hull, i);
    corner.addScaledVector(outwards, 0.004 * unitsPerMetre).toArray(proxy, i);
  }
  return { proxy, hull, uv };
}

/** Distance to the opposite face of a pane, m; 0 without one. `others` are the glass faces of the same mesh. */
export function glassThickness(face: PaintFace, others: Iterable<PaintFace>): number {
  for (const other of others) {
    if (other === face || face.worldNormal.dot(other.worldNormal) > -0.99) continue;
    apart.subVectors(other.worldCenter, face.worldCenter);
    const along = apart.dot(face.worldNormal);
    if (along > -MIN_STANDOFF || -along > GLASS_MAX_THICK) continue;
    if (apart.addScaledVector(face.worldNormal, -along).length() > PANE_MATCH) continue;
    if (Math.abs(face.widthM - other.widthM) > PANE_MATCH) continue;
    if (Math.abs(face.heightM - other.heightM) <= PANE_MATCH) return -along;
  }
  return 0;
}
