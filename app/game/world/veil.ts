import type { Color } from 'three';
import { clamp } from '../sim/math';
import type { WeatherFrame } from './weather';

/** Dense weather closes in at the edge of the picture too, where little of the scene's own fog is seen. */
export function createVeil(colour: Readonly<Color>): {
  update(frame: Readonly<WeatherFrame>): void;
  /** No weather gets into the room the player is in. */
  lift(): void;
} {
  const veil = document.createElement('div');
  veil.style.cssText = 'position:fixed;inset:0;pointer-events:none';
  veil.hidden = true;
  document.querySelector('#view')?.after(veil);
  let key = 0;

  function draw(strength: number) {
    const hex = colour.getHex();
    // The lowest bits of a colour are not seen.
    const next = strength === 0 ? 0 : ((hex & 0xfcfcfc) << 6) | strength;
    if (next === key) return;
    key = next;
    veil.hidden = strength === 0;
    const rgb = `${hex >> 16} ${(hex >> 8) & 255} ${hex & 255}`;
    veil.style.background = `radial-gradient(ellipse at center,rgb(${rgb}/0) 45%,rgb(${rgb}/${strength}%) 110%)`;
  }

  return {
    update: ({ weather }) => draw(Math.round(clamp((0.85 - weather.fog) / 0.5, 0, 1) * 40)),
    lift: () => draw(0),
  };
}
