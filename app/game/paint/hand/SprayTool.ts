import type { Mesh, Object3D, PerspectiveCamera, Vector2, Vector3 } from 'three';
import { clamp, lerp } from '../../sim/math';
import type { Random } from '../../sim/random';
import { CAP_PROFILES } from '../capProfiles';
import {
  chiselFootprint,
  type Footprint,
  markerFootprint,
  rollerFootprint,
  sprayFootprint,
} from '../footprints';
import { SPRAY_REACH, SURFACES } from '../graffitiWorldData';
import {
  CAP_LIFE_S,
  CAP_WORN,
  canPressure,
  drainPerSec,
  flowByte,
  MARKER_REACH,
  markerDrainPerSec,
  markerFlowByte,
  REF_BAR,
  ROLLER_REACH,
  reachFactor,
  rollerDrainPerSec,
  rollerFlowByte,
} from '../itemDefs';
import { CAPS, type CapEntry, PALETTE, STOCK } from '../paintGear';
import {
  dequantize,
  MARKER_CAP,
  quantize,
  ROLLER_CAP,
  STOCK_CAP,
  type Stroke,
  strokeSeed,
} from '../StrokeCodec';
import type { PaintSurface } from '../wall/PaintSurface';
import { type HandOffset, moveHand, returnHand } from './armReach';
import { PreviewRing } from './previewRing';
import { type AimHit, placeOnWall, SprayAim, type SurfaceHit } from './sprayAim';
import { limitMove } from './wallDistance';

/** Reach of a can at full pressure, in metres. */
export const MAX_DIST_M = SPRAY_REACH;

/** A stroke is closed and sent after so many points, so that others can watch while someone paints. */
const NET_CHUNK_POINTS = 48;
/** A new point after so much movement on the surface, or after so long without. */
const MIN_STEP_M = 0.01;
const DWELL_MS = 60;
const HUD_EVERY_MS = 150;
/** A stroke is carried over to a panel in the same plane within this, and over this distance at most; metres. */
const SAME_PLANE_M = 0.02;
const CARRY_OVER_M = 1;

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
  rgb: readonly number[];
  density: number;
}

interface GrowingStroke extends Stroke {
  pts: number[];
  tilt: number[] | null;
}

export interface LiveStroke {
  surface: PaintSurface;
  stroke: GrowingStroke;
  rng: Random | null;
  /** The last point: surface steps, time in ms, place in the world, distance in cm. */
  qu: number;
  qv: number;
  t: number;
  point: Vector3 | null;
  distance: number;
}

/**
 * The player's painting hand. Paint proxies among `meshes` carry in `userData`: `surface` (PaintSurface),
 * `graffitiScale` ({u, v}: metres per local unit) and, on relief parts, `graffitiRelief` (true).
 */
export class SprayTool<
  Can extends CanLoad = CanLoad,
  Cap extends CapLoad = CapLoad,
  Wet extends WetLoad = WetLoad,
> {
  readonly camera: PerspectiveCamera;
  /** The aim ring. The owner adds it to the scene; the tool moves, shows and hides it. */
  readonly ring: Object3D;
  /** What the ray can hit near the player: blockers and paint proxies. */
  meshes: Mesh[];
  mode: ToolMode = 'can';
  /** Place in `PALETTE`. */
  colorIndex = 2;
  /** Place in `CAPS`; −1 is the stock cap. */
  capIndex = 1;
  /** Metres by which the telescope bar is extended. */
  barExt = 0;
  rollerVertical = false;
  /** Least distance to walls while walking with a tool, in metres; 0 is off. */
  minDist = 0;
  previewOn = true;
  getSlot: (() => Can | null) | null = null;
  getCap: (() => Cap | null) | null = null;
  getRoller: (() => Wet | null) | null = null;
  getMarker: (() => Wet | null) | null = null;
  onCapDead: ((cap: Cap) => void) | null = null;
  onCommit: ((surface: PaintSurface, stroke: Stroke) => void) | null = null;
  aimHit: AimHit | null = null;
  /** Offset of the hand across the view, in metres. */
  readonly arm: HandOffset = { x: 0, y: 0 };
  /** Smoothed distance to what is aimed at, in metres. */
  lastDist = 1.2;
  /** The stroke being recorded; set to null it is dropped without being committed. */
  live: LiveStroke | null = null;

  private readonly onChange: () => void;
  private readonly aim: SprayAim;
  private readonly preview = new PreviewRing();
  private pressure = REF_BAR;
  private updatedAt: number | null = null;
  private hudAt = 0;

  constructor(camera: PerspectiveCamera, meshes: Mesh[], onChange: () => void) {
    this.camera = camera;
    this.meshes = meshes;
    this.onChange = onChange;
    this.aim = new SprayAim(camera);
    this.ring = this.preview.object;
  }

  /** Aim point on the screen, −1 to 1 on both axes. */
  get center(): Vector2 {
    return this.aim.center;
  }

  setMode(mode: string): void {
    const next = mode === 'roller' || mode === 'marker' ? mode : 'can';
    if (next === this.mode) return;
    this.endStroke();
    this.mode = next;
    this.onChange();
  }

  setColor(index: number): void {
    if (!(index in PALETTE)) return;
    this.endStroke();
    this.colorIndex = index;
    this.onChange();
  }

  /** A stroke has one orientation, so the running one ends. */
  toggleRollerOrientation(): boolean {
    this.endStroke();
    this.rollerVertical = !this.rollerVertical;
    this.onChange();
    return this.rollerVertical;
  }

  armLook(mx: number, my: number, sens: number): [number, number] | null {
    return moveHand(this.arm, mx, my, sens, this.lastDist);
  }

  armFollow(dt: number, firing: boolean): void {
    if (!firing) returnHand(this.arm, dt);
  }

  armClear(): void {
    this.arm.x = 0;
    this.arm.y = 0;
  }

  limitMove(px: number, py: number, pz: number, dx: number, dz: number, step = 0.1): [number, number] | null {
    return limitMove(SURFACES, this.meshes, px, py, pz, dx, dz, step, this.minDist);
  }

  /** One frame: `fire` while the button is held and the tool may be used, `now` in ms. */
  update(fire: boolean, now: number): void {
    const dt = this.updatedAt === null ? 0 : Math.min(0.1, (now - this.updatedAt) / 1000);
    this.updatedAt = now;
    if (!this.previewOn && !fire) {
      this.aimHit = null;
      this.preview.hide();
      this.endStroke();
      return;
    }

    const wet = this.wetLoad();
    const flows = this.mode === 'can' ? this.sprayCan(fire, dt, now) : fire && !!wet && wet.ml > 0;
    const hit = this.aim.cast(this.meshes, this.reach(), this.arm);
    this.noteAim(hit, now);
    this.showPreview(hit, wet);
    if (!flows || !hit) {
      this.endStroke();
      return;
    }
    if (wet) {
      const load = { capacityMl: wet.capacity, seconds: wet.seconds };
      const drain = this.mode === 'roller' ? rollerDrainPerSec(load) : markerDrainPerSec(load);
      wet.ml = Math.max(0, wet.ml - drain * dt);
      this.refreshHud(wet.ml, now);
    }
    this.capture(hit, now);
  }

  /** Closes the running stroke and hands it on. */
  endStroke(): void {
    const { live } = this;
    this.live = null;
    if (!live || live.stroke.n === 0) return;
    live.surface.finishStroke(live.stroke);
    live.surface.commitStroke(live.stroke);
    this.onCommit?.(live.surface, live.stroke);
    this.onChange();
  }

  /** The roller or marker in hand. */
  private wetLoad(): Wet | null {
    if (this.mode === 'can') return null;
    return (this.mode === 'roller' ? this.getRoller : this.getMarker)?.() ?? null;
  }

  /** Spends paint and cap life while the button is held, whatever the ray hits; true when paint flows. */
  private sprayCan(fire: boolean, dt: number, now: number): boolean {
    const slot = this.getSlot?.() ?? null;
    const can = PALETTE[this.colorIndex]?.can;
    this.pressure = slot && can ? canPressure(can, slot.ml) : REF_BAR;
    if (!fire || !slot || !can || slot.ml <= 0) return false;

    slot.ml = Math.max(0, slot.ml - drainPerSec(can, this.capInUse().flowMult, this.pressure) * dt);
    const cap = this.capLoad();
    if (cap?.ml && cap.ml > 0) {
      cap.ml = Math.max(0, cap.ml - dt);
      if (cap.ml === 0) {
        this.endStroke();
        this.onCapDead?.(cap);
      }
    }
    this.refreshHud(slot.ml, now);
    return true;
  }

  private refreshHud(ml: number, now: number): void {
    if (now - this.hudAt <= HUD_EVERY_MS && ml > 0) return;
    this.hudAt = now;
    this.onChange();
  }

  private reach(): number {
    if (this.mode === 'roller') return ROLLER_REACH + Math.max(0, this.barExt);
    return this.mode === 'marker' ? MARKER_REACH : MAX_DIST_M * reachFactor(this.pressure);
  }

  private capLoad(): Cap | null {
    return this.capIndex >= 0 ? (this.getCap?.() ?? null) : null;
  }

  /** A clogged cap gives way to the stock cap. */
  private capInUse(): Readonly<CapEntry> {
    const left = this.capLoad()?.ml;
    return left !== undefined && left <= 0 ? STOCK : (CAPS[this.capIndex] ?? STOCK);
  }

  private capWorn(): boolean {
    const cap = this.capLoad();
    return !!cap?.ml && cap.ml > 0 && cap.ml <= (cap.max ?? CAP_LIFE_S) * CAP_WORN;
  }

  private noteAim(hit: SurfaceHit | null, now: number): void {
    this.aimHit = null;
    if (!hit) return;
    this.lastDist += (Math.max(0.2, hit.distance) - this.lastDist) * 0.25;
    this.aimHit = { point: hit.point, distance: hit.distance, t: now };
    const wall = SURFACES.get(hit.surface.id);
    if (wall) Object.assign(this.aimHit, { nx: wall.nx, ny: 0, nz: wall.nz });
    const normal = this.mode === 'marker' ? this.aim.trueNormal(hit) : null;
    if (normal) Object.assign(this.aimHit, { nx: normal.x, ny: normal.y, nz: normal.z });
  }

  private showPreview(hit: SurfaceHit | null, wet: Wet | null): void {
    if (!this.previewOn || !hit) {
      this.preview.hide();
      return;
    }
    this.preview.show(
      hit,
      this.footprint(hit, wet),
      wet?.rgb ?? PALETTE[this.colorIndex]?.rgb ?? [255, 255, 255],
    );
  }

  private footprint(hit: SurfaceHit, wet: Wet | null): Footprint {
    if (wet && this.mode === 'roller') return rollerFootprint(lineSize(wet), this.rollerVertical);
    if (wet) return markerFootprint(lineSize(wet));
    const { size, index } = this.capWorn() ? STOCK : this.capInUse();
    const distance = distanceByte(hit.distance);
    const profile = CAP_PROFILES[index];
    if (profile?.chisel) return chiselFootprint(size, distance, profile);
    const [a, b] = this.aim.tiltOn(hit.surface.id);
    return sprayFootprint(size, distance, a, b);
  }

  /** Turns the hit into a point of the stroke when enough has happened since the last one. */
  private capture(hit: SurfaceHit, now: number): void {
    const { surface, point } = hit;
    if (this.live && this.live.surface !== surface) this.carryOver(hit, now);
    const live = this.live ?? this.begin(surface);
    const qu = quantize(hit.u);
    const qv = quantize(hit.v);
    const distance = distanceByte(hit.distance);
    if (live.stroke.n > 0 && now - live.t < DWELL_MS) {
      const du = dequantize(qu - live.qu) * surface.wM;
      const dv = dequantize(qv - live.qv) * surface.hM;
      if (Math.hypot(du, dv) < MIN_STEP_M) return;
    }
    this.push(live, qu, qv, distance, now, point);
    if (live.stroke.n < NET_CHUNK_POINTS) return;
    // The next stroke starts on the same spot, so the line goes on without a gap.
    this.endStroke();
    this.push(this.begin(surface), qu, qv, distance, now, point);
  }

  private begin(surface: PaintSurface): LiveStroke {
    const stroke: GrowingStroke = { ...this.paintInHand(), dense: true, n: 0, pts: [], erase: false };
    this.live = { surface, stroke, rng: null, qu: 0, qv: 0, t: 0, point: null, distance: 0 };
    return this.live;
  }

  /** Flow is fixed at the start: what runs low paints thinner from its next stroke on. */
  private paintInHand(): Pick<GrowingStroke, 'cap' | 'r' | 'g' | 'b' | 'size' | 'flow' | 'tilt'> {
    const wet = this.wetLoad();
    if (wet) {
      const [r, g, b] = wet.rgb;
      const left = wet.ml / wet.capacity;
      const size = lineSize(wet);
      if (this.mode === 'marker') {
        return { cap: MARKER_CAP, r, g, b, size, flow: markerFlowByte(wet.density, left), tilt: null };
      }
      const tilt = this.rollerVertical ? [] : null;
      return { cap: ROLLER_CAP, r, g, b, size, flow: rollerFlowByte(wet.density, left), tilt };
    }
    const { rgb, can } = PALETTE[this.colorIndex];
    const { size, index } = this.capInUse();
    const cap = this.capWorn() ? STOCK_CAP : index;
    return { cap, r: rgb[0], g: rgb[1], b: rgb[2], size, flow: flowByte(can, this.pressure), tilt: [] };
  }

  private push(
    live: LiveStroke,
    qu: number,
    qv: number,
    distance: number,
    now: number,
    point: Vector3,
  ): void {
    const { stroke, surface } = live;
    stroke.pts.push(qu, qv, distance);
    // On a roller the pair only says that it is held vertically.
    stroke.tilt?.push(...(stroke.cap === ROLLER_CAP ? [127, 127] : this.aim.tiltOn(surface.id)));
    stroke.n++;
    live.qu = qu;
    live.qv = qv;
    live.t = now;
    live.point = point.clone();
    live.distance = distance;
    live.rng ??= surface.createRng(strokeSeed(stroke));
    surface.drawPoint(stroke, stroke.n - 1, live.rng);
  }

  /** Ends the stroke exactly on the edge of its panel and goes on from the same spot on the next one. */
  private carryOver(hit: SurfaceHit, now: number): void {
    const { surface: from, point: start, distance: startDistance, stroke } = this.live!;
    const wall = SURFACES.get(from.id);
    const next = SURFACES.get(hit.surface.id);
    const offPlane = wall && (hit.point.x - wall.x) * wall.nx + (hit.point.z - wall.z) * wall.nz;
    if (
      !wall ||
      !next ||
      !start ||
      stroke.n === 0 ||
      wall.nx * next.nx + wall.nz * next.nz <= 0.99 ||
      Math.abs(offPlane!) > SAME_PLANE_M ||
      start.distanceTo(hit.point) >= CARRY_OVER_M
    ) {
      this.endStroke();
      return;
    }
    const inside = placeOnWall(wall, start);
    const beyond = placeOnWall(wall, hit.point);
    const share = Math.min(shareToEdge(inside.u, beyond.u), shareToEdge(inside.v, beyond.v));
    const seam = start.clone().lerp(hit.point, share);
    const distance = Math.round(lerp(startDistance, distanceByte(hit.distance), share));

    const last = placeOnWall(wall, seam);
    this.push(this.live!, quantize(last.u), quantize(last.v), distance, now, seam);
    this.endStroke();
    const first = placeOnWall(next, seam);
    this.push(this.begin(hit.surface), quantize(first.u), quantize(first.v), distance, now, seam);
  }
}

/** Share of the way between two surface coordinates at which it leaves 0 to 1. */
function shareToEdge(start: number, end: number): number {
  if (end === start || (end >= 0 && end <= 1)) return 1;
  return clamp(((end > 1 ? 1 : 0) - start) / (end - start), 0, 1);
}

/** Half the width in mm. */
function lineSize({ widthCm }: WetLoad): number {
  return clamp(Math.round(widthCm * 5), 1, 255);
}

/** Whole centimetres as strokes carry them. */
function distanceByte(metres: number): number {
  return Math.min(255, Math.round(metres * 100));
}
