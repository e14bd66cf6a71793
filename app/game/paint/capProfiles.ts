import { capWire, STOCK_CAP } from './StrokeCodec';

/** A flat nib that draws thick and thin lines. */
export interface ChiselNib {
  /** Degrees from the surface's u axis towards its v axis. */
  angle: number;
  /** Thickness ÷ length. */
  ratio: number;
  /** Half length as a multiple of the nozzle radius. */
  len: number;
}

/** How unevenly a cap sprays; what is 0 or false is off. */
export interface CapProfile {
  /** Millimetres by which a stamp's centre moves. */
  jitter: number;
  radiusVar: number;
  flowVar: number;
  /** Tilted strokes use the soft sprite. */
  soft: boolean;
  /** Chance per stamp of one more speck. */
  speck: number;
  /** Widens the distance of specks. */
  scatter: number;
  /** Chance per stamp of a drop beside the spot. */
  splat: number;
  /** Farthest splat, in stamp radii. */
  splatReach: number;
  chisel: ChiselNib | null;
  /** Widens the bounds within which paint can land; at least 1. */
  reachMul: number;
}

export type CapProfileInput = Partial<Omit<CapProfile, 'chisel' | 'reachMul'>> & {
  chisel?: Partial<ChiselNib> | null;
};

/** Place of the calligraphy cap in the cap list: after the skinny, medium and fat caps. */
export const ZORAR_CALLI_SLOT = 3;

/** Radii round a spot that its bounds allow without a profile. */
const BOUNDS_RADII = 1.9;

/** By the cap index of a stroke; an empty entry sprays a clean jet. */
export const CAP_PROFILES: (CapProfile | null)[] = new Array(256).fill(null);

export function setCapProfile(index: number, profile?: CapProfileInput | null): void {
  if (!(index in CAP_PROFILES)) return;
  CAP_PROFILES[index] = profile ? complete(profile) : null;
}

export function setCapProfiles(table: Readonly<Record<number, CapProfileInput | null>>): void {
  CAP_PROFILES.fill(null);
  for (const [index, profile] of Object.entries(table)) setCapProfile(Number(index), profile);
}

function complete(profile: CapProfileInput): CapProfile {
  const filled = {
    jitter: profile.jitter ?? 0,
    radiusVar: profile.radiusVar ?? 0,
    flowVar: profile.flowVar ?? 0,
    soft: profile.soft ?? false,
    speck: profile.speck ?? 0,
    scatter: profile.scatter ?? 0,
    splat: profile.splat ?? 0,
    splatReach: profile.splatReach ?? 2,
    chisel: profile.chisel ? { angle: 40, ratio: 0.14, len: 1.6, ...profile.chisel } : null,
  };
  const reach = Math.max(
    (1 + filled.radiusVar) * (1 + filled.scatter) * 1.1,
    filled.splat > 0 ? filled.splatReach * (1 + filled.radiusVar) + 0.3 : 0,
    filled.chisel ? filled.chisel.len * 1.3 : 0,
  );
  return { ...filled, reachMul: Math.max(1, reach / BOUNDS_RADII) };
}

setCapProfile(STOCK_CAP, {
  jitter: 1.2,
  radiusVar: 0.22,
  flowVar: 0.18,
  soft: true,
  speck: 0.8,
  scatter: 0.35,
  splat: 0.04,
  splatReach: 2.4,
});
setCapProfile(capWire(ZORAR_CALLI_SLOT), { chisel: {} });
