import {
  BufferGeometry,
  CircleGeometry,
  DoubleSide,
  Group,
  LineBasicMaterial,
  LineLoop,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  SRGBColorSpace,
  Vector2,
  Vector3,
} from 'three';
import type { Footprint } from '../footprints';
import type { SurfaceHit } from './sprayAim';

/** Local units in front of the face. */
const LIFT = 0.004;
/** The soft rim of a spot is seen only up to here. */
const VISIBLE_SHARE = 0.85;

/** Shows on the wall where the next paint will land, and in which shape. */
export class PreviewRing {
  readonly object = new Group();
  private readonly fillMaterial = new MeshBasicMaterial({
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    fog: false,
  });
  private readonly lineMaterial = new LineBasicMaterial({ transparent: true, depthWrite: false });
  private readonly round = this.shape(new CircleGeometry(1, 48), circlePoints(64));
  private readonly rect = this.shape(new PlaneGeometry(2, 2), [
    new Vector2(-1, -1),
    new Vector2(1, -1),
    new Vector2(1, 1),
    new Vector2(-1, 1),
  ]);
  private readonly local = new Matrix4();
  private readonly place = new Vector3();

  constructor() {
    this.object.visible = false;
    this.object.matrixAutoUpdate = false;
  }

  hide(): void {
    this.object.visible = false;
  }

  show({ mesh, point }: SurfaceHit, footprint: Footprint, rgb: readonly number[]): void {
    const { rMaj, rMin, ex, ey, far, rect } = footprint;
    const scale = mesh.userData.graffitiScale as { u: number; v: number } | undefined;
    const su = scale ? Math.max(scale.u, 0.001) : 1;
    const sv = scale ? Math.max(scale.v, 0.001) : 1;
    const length = Math.hypot(ex, ey) || 1;
    const cx = ex / length;
    const cy = ey / length;
    const share = rect ? 1 : VISIBLE_SHARE;
    const ra = rMaj * share;
    const rb = rMin * share;
    const { x, y, z } = mesh.worldToLocal(this.place.copy(point));
    const depth = (mesh.userData.graffitiRelief ? z : 0) + LIFT;
    // Turned in metres first and then brought to local units, so unevenly scaled objects show it right.
    this.local.set(
      ...[(cx * ra) / su, (-cy * rb) / su, 0, x],
      ...[(cy * ra) / sv, (cx * rb) / sv, 0, y],
      ...[0, 0, 1, depth],
      ...[0, 0, 0, 1],
    );
    this.object.matrix.multiplyMatrices(mesh.matrixWorld, this.local);
    this.object.matrixWorldNeedsUpdate = true;
    this.object.visible = true;
    this.round.visible = !rect;
    this.rect.visible = rect;
    this.fillMaterial.color.setRGB(rgb[0] / 255, rgb[1] / 255, rgb[2] / 255, SRGBColorSpace);
    this.fillMaterial.opacity = 0.28 * (1 - 0.6 * far);
    this.lineMaterial.opacity = 0.9 - 0.4 * far;
  }

  private shape(fillGeometry: BufferGeometry, outline: Vector2[]): Group {
    const fill = new Mesh(fillGeometry, this.fillMaterial);
    const line = new LineLoop(new BufferGeometry().setFromPoints(outline), this.lineMaterial);
    // After the paint.
    fill.renderOrder = 8;
    line.renderOrder = 9;
    const shape = new Group().add(fill, line);
    this.object.add(shape);
    return shape;
  }
}

function circlePoints(count: number): Vector2[] {
  return Array.from({ length: count }, (_, index) => {
    const angle = (index / count) * Math.PI * 2;
    return new Vector2(Math.cos(angle), Math.sin(angle));
  });
}
