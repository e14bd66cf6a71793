import {
  type Object3D,
  PerspectiveCamera,
  type Scene,
  SRGBColorSpace,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { EYE_ASIDE } from '../../../core/camera';
import { drawingSurface } from '../../../models/surface';
import { type CctvCamera, directionOf } from './cameras';

/** Size of a picture, pixels. */
const RW = 480;
const RH = 270;
const NEAR = 0.2;
const FAR = 200;
const BLINK_MS = 600;
const FONT = '600 13px ui-monospace, Consolas, monospace';

export interface CctvPictureEnv {
  renderer: WebGLRenderer;
  scene: Scene;
  /** The game's own camera, which the sky stands around. */
  camera: PerspectiveCamera;
  skyObjs(): readonly Object3D[];
  /** The own figure, which the own eyes don't see. */
  self(): Object3D | undefined;
  /** What only administrators see in the world: the pictures are for everybody. */
  aids(): readonly Object3D[];
}

/** The picture of a surveillance camera: what the monitor shows, and what the website gets. */
export function createCctvPicture({ renderer, scene, camera, skyObjs, self, aids }: CctvPictureEnv) {
  const canvas = document.createElement('canvas');
  canvas.width = RW;
  canvas.height = RH;
  const context = canvas.getContext('2d')!;
  const image = new ImageData(RW, RH);
  const pixels = new Uint8Array(RW * RH * 4);
  const lens = new PerspectiveCamera(60, RW / RH, NEAR, FAR);
  const direction = new Vector3();
  const offset = new Vector3();
  const vignette = context.createRadialGradient(RW / 2, RH / 2, 94.5, RW / 2, RH / 2, 297.6);
  vignette.addColorStop(0, 'transparent');
  vignette.addColorStop(1, 'rgb(0 0 0 / 50%)');
  const scanlines = context.createPattern(scanlineTile(), 'repeat')!;
  let target: WebGLRenderTarget | undefined;

  /** Drawn with the shaders of the screen: others would first have to be built, for seconds. */
  function makeTarget(): WebGLRenderTarget {
    const made = new WebGLRenderTarget(RW, RH, { colorSpace: SRGBColorSpace });
    made.texture.internalFormat = 'RGBA8';
    return Object.assign(made, { isXRRenderTarget: true });
  }

  function render(shot: CctvCamera, time: number): WebGLRenderTarget {
    target ??= makeTarget();
    if (lens.fov !== shot.fov) {
      lens.fov = shot.fov;
      lens.updateProjectionMatrix();
    }
    lens.position.set(shot.x + EYE_ASIDE, shot.y, shot.z + EYE_ASIDE);
    lens.lookAt(directionOf(shot, time, direction).add(lens.position));
    offset.subVectors(lens.position, camera.position);
    const bodies = skyObjs();
    const figure = self();
    const hidden = aids().filter(({ visible }) => visible);
    const before = { target: renderer.getRenderTarget(), clear: renderer.autoClear, seen: figure?.visible };
    for (const body of bodies) body.position.add(offset);
    for (const aid of hidden) aid.visible = false;
    if (figure) figure.visible = true;
    try {
      renderer.setRenderTarget(target);
      renderer.autoClear = true;
      renderer.render(scene, lens);
    } finally {
      for (const body of bodies) body.position.sub(offset);
      for (const aid of hidden) aid.visible = true;
      if (figure) figure.visible = before.seen ?? true;
      renderer.setRenderTarget(before.target);
      renderer.autoClear = before.clear;
    }
    return target;
  }

  /** Upright and a little less colourful. */
  function develop() {
    const { data } = image;
    for (let y = 0; y < RH; y++) {
      let from = (RH - 1 - y) * RW * 4;
      for (let to = y * RW * 4; to < (y + 1) * RW * 4; to += 4, from += 4) {
        const [r, g, b] = [pixels[from], pixels[from + 1], pixels[from + 2]];
        const grey = (77 * r + 150 * g + 29 * b) >> 8;
        data[to] = (3 * r + grey) >> 2;
        data[to + 1] = (3 * g + grey) >> 2;
        data[to + 2] = (3 * b + grey) >> 2;
        data[to + 3] = 255;
      }
    }
    context.putImageData(image, 0, 0);
  }

  function write({ id, name }: CctvCamera, time: number) {
    context.fillStyle = vignette;
    context.fillRect(0, 0, RW, RH);
    context.fillStyle = scanlines;
    context.fillRect(0, 0, RW, RH);

    context.save();
    context.font = FONT;
    context.textBaseline = 'top';
    context.fillStyle = '#eef1f6';
    context.shadowColor = '#000';
    context.shadowBlur = 3;
    context.fillText(`CAM ${String(id).padStart(2, '0')}  ${name.toUpperCase()}`, 10, 8);
    context.textAlign = 'right';
    context.fillText(new Date(time).toLocaleTimeString('de-DE'), RW - 10, 8);
    context.fillText('REC', RW - 10, 246);
    if (Math.floor(time / BLINK_MS) % 2 === 0) {
      context.fillStyle = '#ff3b3b';
      context.beginPath();
      context.arc(404, 254, 4, 0, 2 * Math.PI);
      context.fill();
    }
    context.restore();
  }

  return {
    canvas,
    /** Takes a new picture; `time` in ms since the epoch. */
    async take(shot: CctvCamera, time: number): Promise<void> {
      const drawn = render(shot, time);
      // Waiting for the graphics card would stall the game. Nobody plays in a hidden window, and timers are slow there.
      if (document.hidden) renderer.readRenderTargetPixels(drawn, 0, 0, RW, RH, pixels);
      else await renderer.readRenderTargetPixelsAsync(drawn, 0, 0, RW, RH, pixels);
      develop();
      write(shot, time);
    },
    jpeg: () => new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.6)),
    /** Gives the graphics memory back; the next picture takes it again. */
    release() {
      target?.dispose();
      target = undefined;
    },
  };
}

/** Every third row is darker. */
function scanlineTile(): HTMLCanvasElement {
  const { canvas, context } = drawingSurface(1, 3)!;
  context.fillStyle = 'rgb(0 0 0 / 16%)';
  context.fillRect(0, 2, 1, 1);
  return canvas;
}
