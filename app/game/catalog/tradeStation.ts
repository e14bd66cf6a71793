/*
 * Builds a trading station from boxes and lays additive glow over its displays and on the ground
 * before it. All stations share the glow materials and one texture, which is drawn when the first
 * station is built. The frame update changes only those materials, so one call lights, dims and
 * flickers every station at once.
 */
import {
  AdditiveBlending,
  type Group,
  MeshBasicMaterial,
  PlaneGeometry,
  Sprite,
  SpriteMaterial,
} from 'three';
import { _pvTex } from './canvasTexture';
import { bas, palette, QUARTER, rot } from './kitFrame';
import { oBox, om, put } from './primitives';

const TSM = {
  ...palette(om, { body: 0x3b4350, dark: 0x14171c, trim: 0x6b7686 }),
  ...palette(bas, { screen: 0x4dff9a, neon: 0x4dff9a, warn: 0xffc24a }),
};

/** Blending and start state of every glow: dark until night falls. */
const GLOW = {
  transparent: true,
  blending: AdditiveBlending,
  depthWrite: false,
  fog: false,
  opacity: 0,
  visible: false,
};

/** Glow of all trading stations, around the displays and on the ground. */
const TS_GLOW = {
  green: new SpriteMaterial({ color: 0x4dff9a, ...GLOW }),
  amber: new SpriteMaterial({ color: 0xffc24a, ...GLOW }),
};
const TS_POOL = new MeshBasicMaterial({ color: 0x4dff9a, ...GLOW });

/**
 * The map of the pool tells whether the texture is there, so later stations return at once. The
 * texture is plain white fading to nothing; each material tints it with its own colour.
 */
function drawGlow(): void {
  if (TS_POOL.map) return;
  const texture = _pvTex(64, 64, (ctx) => {
    const light = ctx.createRadialGradient(32, 32, 0, 32, 32, 32);
    light.addColorStop(0, 'rgba(255,255,255,1)');
    light.addColorStop(0.3, 'rgba(255,255,255,0.45)');
    light.addColorStop(1, 'rgba(255,255,255,0)');
    ctx.fillStyle = light;
    ctx.fillRect(0, 0, 64, 64);
  });
  for (const material of [TS_GLOW.green, TS_GLOW.amber, TS_POOL]) material.map = texture;
}

/** A recycling machine that buys goods. */
export function tradeStationFigure(g: Group): void {
  const { body, trim, dark, screen, warn, neon } = TSM;
  oBox(g, 1.0, 1.9, 0.7, body, 0, 0.95, 0);
  oBox(g, 1.06, 0.1, 0.76, trim, 0, 1.93, 0);
  oBox(g, 0.7, 0.45, 0.04, dark, 0, 1.45, 0.36);
  // Its front lies at 0.375 + 0.015 = 0.39, one centimetre before the dark frame's 0.38, so the
  // two faces don't fight for the same depth.
  oBox(g, 0.62, 0.37, 0.03, screen, 0, 1.45, 0.375);
  oBox(g, 0.6, 0.16, 0.04, dark, 0, 1.0, 0.36);
  oBox(g, 0.5, 0.05, 0.03, warn, 0, 1.0, 0.385);
  oBox(g, 0.5, 0.26, 0.04, dark, 0, 0.35, 0.36);
  for (const x of [-0.5, 0.5]) oBox(g, 0.03, 1.6, 0.03, neon, x, 0.95, 0.36);
  oBox(g, 0.5, 0.1, 0.03, neon, 0, 1.78, 0.37);

  drawGlow();
  glow(g, TS_GLOW.green, 0, 1.45, 0.4, 1.15, 0.8);
  glow(g, TS_GLOW.green, -0.47, 0.95, 0.39, 0.3, 1.85);
  glow(g, TS_GLOW.green, 0.47, 0.95, 0.39, 0.3, 1.85);
  glow(g, TS_GLOW.green, 0, 1.78, 0.39, 0.85, 0.3);
  glow(g, TS_GLOW.amber, 0, 1.0, 0.39, 0.7, 0.25);
  // A plane stands upright; the quarter turn lays it face up, 4 cm above the ground, from z = -0.5
  // to 2.5.
  rot(put(g, new PlaneGeometry(3.4, 3.0), TS_POOL, 0, 0.04, 1.0), -QUARTER).renderOrder = 1;
}

function glow(g: Group, m: SpriteMaterial, x: number, y: number, z: number, w: number, h: number): void {
  const sprite = new Sprite(m);
  sprite.position.set(x, y, z);
  sprite.scale.set(w, h, 1);
  g.add(sprite);
}

/** Called once per frame; `night` is the darkness from 0 to 1, `now` the time in milliseconds. */
export function tsGlowUpdate(night: number, now: number): void {
  const { green, amber } = TS_GLOW;
  const on = night > 0.02;
  green.visible = on;
  amber.visible = on;
  TS_POOL.visible = on;
  if (!on) return;
  const dark = Math.min(1, night);
  // The product of the sines lies between -1 and 1, so the factor stays between 0.86 and 1; at
  // full night green moves between 0.516 and 0.6.
  const flicker = 0.93 + 0.07 * Math.sin(0.011 * now) * Math.sin(0.0047 * now);
  green.opacity = 0.6 * dark * flicker;
  amber.opacity = 0.5 * dark;
  TS_POOL.opacity = 0.38 * dark * flicker;
}
