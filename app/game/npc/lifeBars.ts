import { type Object3D, Sprite, SpriteMaterial, type Vector3 } from 'three';
import { clamp } from '../sim/math';

/** Width of a full bar, m. */
const BAR_W = 0.8;
const FILL_H = 0.08;
/** The dark edge around it, m. */
const EDGE = 0.02;

/** Bars over whoever was hit. Each frame says anew where they hang: `begin`, any number of `show`, `end`. */
export interface LifeBars {
  begin(): void;
  /** Hangs a bar `height` metres above a point; `life` from 0 to 1. */
  show(foot: Readonly<Vector3>, height: number, life: number): void;
  end(): void;
}

export function createLifeBars(scene: Object3D): LifeBars {
  const common = { transparent: true, depthTest: false, depthWrite: false };
  const edgeMaterial = new SpriteMaterial({ color: 0x15171c, ...common });
  const fillMaterial = new SpriteMaterial({ color: 0xd9473f, ...common });
  const bars: { edge: Sprite; fill: Sprite }[] = [];
  let used = 0;

  function addBar() {
    const bar = { edge: new Sprite(edgeMaterial), fill: new Sprite(fillMaterial) };
    bar.edge.scale.set(BAR_W + 2 * EDGE, FILL_H + 2 * EDGE, 1);
    for (const sprite of [bar.edge, bar.fill]) {
      sprite.renderOrder = 20;
      sprite.visible = false;
      scene.add(sprite);
    }
    bars.push(bar);
  }
  // The first one is there from the start, so that its shader is ready when a creature is hit.
  addBar();

  return {
    begin() {
      used = 0;
    },
    show({ x, y, z }, height, life) {
      if (used === bars.length) addBar();
      const { edge, fill } = bars[used++];
      const width = Math.max(0.001, BAR_W * clamp(life, 0, 1));
      edge.position.set(x, y + height, z);
      fill.position.copy(edge.position);
      fill.scale.set(width, FILL_H, 1);
      // The left end stays in place, from wherever one looks.
      fill.center.x = BAR_W / 2 / width;
      edge.visible = fill.visible = true;
    },
    end() {
      for (let i = used; i < bars.length; i++) bars[i].edge.visible = bars[i].fill.visible = false;
    },
  };
}
