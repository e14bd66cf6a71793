import {
  AdditiveBlending,
  Color,
  type Material,
  type Mesh,
  MeshBasicMaterial,
  type Object3D,
  Sprite,
  SpriteMaterial,
  type Texture,
} from 'three';
import { _pvTex } from '../catalog/canvasTexture';
import { HELI_BLINK_RATE } from '../world/lightKinds';

export interface NavLight {
  mat: MeshBasicMaterial;
  glow: Sprite;
  col: Color;
  /** A blinking light; else a steady position light. */
  blink: boolean;
}

let glowTexture: Texture | null | undefined;

/** A soft white spot. */
function NAV_GLOW(): Texture | null {
  glowTexture ??= _pvTex(64, 64, (brush) => {
    const spot = brush.createRadialGradient(32, 32, 0, 32, 32, 32);
    spot.addColorStop(0, '#ffffff');
    spot.addColorStop(0.25, '#ffffff80');
    spot.addColorStop(1, '#ffffff00');
    brush.fillStyle = spot;
    brush.fillRect(0, 0, 64, 64);
  });
  return glowTexture;
}

/** Turns a part of a helicopter into a navigation light with a glow around it. */
export function makeNav(parent: Object3D, mesh: Mesh, blink: boolean): NavLight {
  const col = new Color(0xffffff);
  const { color } = mesh.material as Material & { color?: Color };
  if (color) col.copy(color);
  const mat = new MeshBasicMaterial({ color: col });
  mesh.material = mat;
  const glow = new Sprite(
    new SpriteMaterial({
      map: NAV_GLOW(),
      color: col,
      blending: AdditiveBlending,
      opacity: 0,
      depthWrite: false,
      fog: false,
    }),
  );
  glow.position.copy(mesh.position);
  glow.scale.setScalar(blink ? 1.1 : 0.8);
  glow.visible = false;
  parent.add(glow);
  return { mat, glow, col, blink };
}

/** Lights a helicopter's navigation lights; `navNight` is the darkness from 0 to 1, `now` in ms. */
export function heliNavUpdate(nav: readonly NavLight[], navNight: number, now: number): void {
  const night = navNight > 0.3;
  // In step with the lights of landing pads.
  const strobe = Math.sin(now * HELI_BLINK_RATE) > 0.2;
  for (const { mat, glow, col, blink } of nav) {
    const lit = night && (!blink || strobe);
    mat.color.copy(col).multiplyScalar(lit ? 1 : 0.15);
    glow.visible = lit;
    if (lit) glow.material.opacity = 0.35 + 0.65 * Math.min(1, (navNight - 0.3) / 0.4);
  }
}
