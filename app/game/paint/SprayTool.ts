import type { Mesh, Object3D, PerspectiveCamera, Vector3 } from 'three';
import type { Rgb } from './itemDefs';
import type { PaintSurface } from './PaintSurface';
import type { Stroke } from './StrokeCodec';

export {
  applyItems,
  BARS,
  BUCKETS,
  CAPS,
  type CapEntry,
  type GearEntry,
  INKS,
  ITEMS,
  MARKERS,
  PALETTE,
  type PaletteEntry,
  ROLLERS,
  STOCK,
} from './paintGear';

export type ToolMode = 'can' | 'roller' | 'marker';

/** The can in hand. The tool lowers `ml` in place, here and in the records below. */
export interface CanLoad {
  ml: number;
}

/** The cap in hand: seconds of spraying left and when new; offline caps carry none and never wear. */
export interface CapLoad {
  ml?: number;
  max?: number;
}

/** The roller or marker in hand. */
export interface WetLoad {
  ml: number;
  capacity: number;
  seconds: number;
  widthCm: number;
  rgb: Rgb | readonly number[];
  density: number;
}

/** What the tool points at; metres, `t` in ms. The normal is absent where the face has no wall record. */
export interface AimHit {
  point: Vector3;
  distance: number;
  t: number;
  nx?: number;
  ny?: number;
  nz?: number;
}

export interface LiveStroke {
  surface: PaintSurface;
  stroke: Stroke;
}

export declare const MAX_DIST_M: number;
export declare const ARM: {
  enabled: boolean;
  radius: number;
  soft: number;
  followFire: number;
  returnIdle: number;
};

/**
 * The player's painting hand. Paint proxies among `meshes` carry in `userData`: `surface` (PaintSurface),
 * `graffitiScale` ({u, v}: metres per local unit) and, on relief parts, `graffitiRelief` (true).
 */
export declare class SprayTool<
  Can extends CanLoad = CanLoad,
  Cap extends CapLoad = CapLoad,
  Wet extends WetLoad = WetLoad,
> {
  readonly camera: PerspectiveCamera;
  /** The aim ring. The owner adds it to the scene; the tool moves, shows and hides it. */
  readonly ring: Object3D;
  meshes: Mesh[];
  readonly center: { x: number; y: number };
  readonly mode: ToolMode;
  colorIndex: number;
  capIndex: number;
  barExt: number;
  readonly rollerVertical: boolean;
  minDist: number;
  previewOn: boolean;
  getSlot: (() => Can | null) | null;
  getCap: (() => Cap | null) | null;
  getRoller: (() => Wet | null) | null;
  getMarker: (() => Wet | null) | null;
  onCapDead: ((cap: Cap) => void) | null;
  onCommit: ((surface: PaintSurface, stroke: Stroke) => void) | null;
  readonly aimHit: AimHit | null;
  readonly arm: { x: number; y: number };
  readonly lastDist: number;
  /** The stroke being recorded; set to null it is dropped without being committed. */
  live: LiveStroke | null;

  constructor(camera: PerspectiveCamera, meshes: Mesh[], onChange: () => void);
  update(fire: boolean, now: number): void;
  endStroke(): void;
  setMode(mode: string): void;
  setColor(index: number): void;
  toggleRollerOrientation(): boolean;
  armLook(mx: number, my: number, sens: number): [number, number] | null;
  armFollow(dt: number, firing: boolean): void;
  armClear(): void;
  limitMove(
    px: number,
    py: number,
    pz: number,
    dx: number,
    dz: number,
    step?: number,
  ): [number, number] | null;
}
