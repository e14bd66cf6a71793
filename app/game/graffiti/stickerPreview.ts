import { type PerspectiveCamera, Vector3 } from 'three';
import styles from './hud.module.css';
import type { SurfaceHit } from './picking';

const OPACITY = 0.8;

export interface MotifPicture {
  picture: HTMLCanvasElement;
  /** Edge on the wall, m. */
  stickM: number;
}

/** Shows the sticker in hand on the wall under the crosshair, drawn over the whole window. */
export function createStickerPreview(camera: PerspectiveCamera) {
  const canvas = document.createElement('canvas');
  canvas.className = styles.preview;
  canvas.hidden = true;
  document.body.append(canvas);
  const context = canvas.getContext('2d');
  const corner = new Vector3();

  function hide() {
    if (canvas.hidden) return;
    canvas.hidden = true;
    context?.clearRect(0, 0, canvas.width, canvas.height);
  }

  function show({ pt, fu, fv, vs }: SurfaceHit, { picture, stickM }: MotifPicture, rotation: number) {
    const half = stickM / 2;
    const [c, s] = [Math.cos((rotation * Math.PI) / 180), Math.sin((rotation * Math.PI) / 180)];
    let isBehind = false;
    const project = (right: number, up: number) => {
      const [alongU, alongV] = [half * (right * c - up * s), half * vs * (right * s + up * c)];
      corner.set(
        pt[0] + fu[0] * alongU + fv[0] * alongV,
        pt[1] + fu[1] * alongU + fv[1] * alongV,
        pt[2] + fu[2] * alongU + fv[2] * alongV,
      );
      corner.project(camera);
      isBehind ||= corner.z >= 1;
      return { x: (corner.x * 0.5 + 0.5) * innerWidth, y: (0.5 - corner.y * 0.5) * innerHeight };
    };
    const [topLeft, topRight, bottomRight, bottomLeft] = [
      project(-1, 1),
      project(1, 1),
      project(1, -1),
      project(-1, -1),
    ];
    if (isBehind || !context) {
      hide();
      return;
    }
    if (canvas.width !== innerWidth || canvas.height !== innerHeight) {
      canvas.width = innerWidth;
      canvas.height = innerHeight;
    }
    canvas.hidden = false;
    context.setTransform(1, 0, 0, 1, 0, 0);
    context.clearRect(0, 0, canvas.width, canvas.height);

    const size = picture.width;
    context.globalAlpha = OPACITY;
    context.setTransform(
      (topRight.x - topLeft.x) / size,
      (topRight.y - topLeft.y) / size,
      (bottomLeft.x - topLeft.x) / size,
      (bottomLeft.y - topLeft.y) / size,
      topLeft.x,
      topLeft.y,
    );
    context.drawImage(picture, 0, 0);

    context.setTransform(1, 0, 0, 1, 0, 0);
    context.globalAlpha = 1;
    context.setLineDash([6, 5]);
    context.lineWidth = 1.5;
    context.strokeStyle = '#ffffffbf';
    context.beginPath();
    for (const { x, y } of [topLeft, topRight, bottomRight, bottomLeft]) context.lineTo(x, y);
    context.closePath();
    context.stroke();
  }

  return { show, hide };
}
