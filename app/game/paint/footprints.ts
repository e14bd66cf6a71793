import type { CapProfile } from './capProfiles';
import { chiselLen } from './lineTools';
import {
  capScale,
  GLOW_RADIUS_MULT,
  glowFactor,
  longFactor,
  ROLLER_NAP_H,
  SPREAD,
  sideFactor,
  tiltGeom,
} from './strokeShape';

/** The shape of a tool's paint on the wall; metres, y up. */
export interface Footprint {
  /** Half axes. */
  rMaj: number;
  rMin: number;
  /** Direction of the long axis. */
  ex: number;
  ey: number;
  /** 0 at the wall, 1 where the spray is only mist. */
  far: number;
  rect: boolean;
}

export function sprayFootprint(size: number, distanceCm: number, a: number, b: number): Footprint {
  const far = glowFactor(distanceCm);
  const radius = (size * 0.001 + distanceCm * SPREAD) * (1 + far * GLOW_RADIUS_MULT) * capScale(size);
  const { stretch, ex, ey } = tiltGeom(a, b);
  return {
    rMaj: radius * longFactor(stretch),
    rMin: radius * sideFactor(stretch),
    ex,
    ey: -ey,
    far,
    rect: false,
  };
}

export function rollerFootprint(size: number, vertical = false): Footprint {
  const [ex, ey] = vertical ? [0, 1] : [1, 0];
  return { rMaj: size * 0.001, rMin: ROLLER_NAP_H / 2, ex, ey, far: 0, rect: true };
}

export function markerFootprint(size: number): Footprint {
  const radius = Math.max(0.004, size * 0.001);
  return { rMaj: radius, rMin: radius, ex: 1, ey: 0, far: 0, rect: false };
}

export function chiselFootprint(size: number, distanceCm: number, profile: CapProfile): Footprint {
  const { angle, ratio } = profile.chisel!;
  const turn = (angle * Math.PI) / 180;
  const rMaj = chiselLen(profile, size, distanceCm);
  const rMin = Math.max(0.0012, rMaj * ratio);
  return { rMaj, rMin, ex: Math.cos(turn), ey: Math.sin(turn), far: 0, rect: true };
}
