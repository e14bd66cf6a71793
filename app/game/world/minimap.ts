import type { Session } from '../core/session';
import type { Settings } from '../core/settings';
import type { PlayerSnap } from '../core/snapshots';
import { inHide } from '../sim/bounds';
import { clamp } from '../sim/math';
import type { MoveState, Point, SimWorld, VehicleRow, VehicleState } from '../sim/types';
import { entryOf } from '../sim/world';
import type { ActionKeys } from '../ui/keys';
import type { MapIndex } from './mapIndex';
import type { PaintInPieces } from './mapPaint';
import { createMiniGround } from './miniGround';
import {
  type CreatureSwitches,
  drawArrow,
  drawMiniAnimal,
  drawMiniNpcs,
  drawMiniPeople,
  drawMyVehicles,
  type MiniView,
  OTHER_VEHICLE,
  OWN_VEHICLE,
  type ShownCreature,
} from './miniMarkers';
import { createMinimapHud } from './minimapHud';
import { createRelief } from './relief';
import type { Terrain } from './terrain';

declare global {
  interface Window {
    /** For the developer console. */
    zqMiniNpcs: CreatureSwitches;
  }
}

/** Side of the square map and height of the strip of it that is seen, px. */
const MINI_SIZE = 200;
const MINI_H = 104;
const STRIP_TOP = (MINI_SIZE - MINI_H) / 2;
/** Metres from the middle to the left and right edge: wide, middle, near. */
const MINI_ZOOMS = [100, 60, 30];
const STORAGE_KEY = 'muralyx.miniZoom';
/** Least time between two drawings, ms. */
const DRAW_MS = 33;

export interface MinimapEnv {
  settings: Pick<Settings, 'showMinimap' | 'camDist'>;
  session: Pick<Session, 'playing' | 'hudHp' | 'viewRect' | 'viewMin' | 'viewMax'>;
  sim: Pick<SimWorld, 'MAP_HALF' | 'MV' | 'VEH' | 'vehData'>;
  terrain: Pick<Terrain, 'any' | 'grid' | 'isKind'>;
  index: MapIndex;
  paintInPieces: PaintInPieces;
  keys: Pick<ActionKeys, 'onKey'>;
  /** The predicted own player, and where he looks. */
  own: Readonly<MoveState>;
  aim: Readonly<{ angle: number }>;
  ownId(): number | null;
  /** Players and NPCs of the newest snapshot. */
  people(): Iterable<PlayerSnap>;
  /** Where a row's figure is drawn; undefined: it has none. */
  figureAt(id: number): Point | undefined;
  eachCreature(visit: (creature: ShownCreature) => void): void;
}

export interface Minimap {
  /** Once per frame, with the own figure's drawn position. */
  drawMaps(p: Point, now: number): void;
  /** Adds something to be drawn inside the world, above creatures and below the player. */
  join(layer: (view: MiniView) => void): void;
  setMyVehicles(rows: readonly VehicleRow[]): void;
  terrainChanged(): void;
}

export function createMinimap(env: MinimapEnv): Minimap {
  const { settings, session, sim, index, own, keys } = env;
  const hud = createMinimapHud({ size: MINI_SIZE });
  const relief = createRelief(env.terrain);
  const ground = createMiniGround({
    ...{ index, relief, paintInPieces: env.paintInPieces },
    isTerrain: env.terrain.isKind,
    worldHalf: () => sim.MAP_HALF,
  });
  const layers: ((view: MiniView) => void)[] = [];
  const zqMiniNpcs: CreatureSwitches = {
    pedFriendly: true,
    pedHostile: true,
    police: true,
    humanHostile: true,
    humanFriendly: true,
    animal: true,
    range: true,
  };
  window.zqMiniNpcs = zqMiniNpcs;

  let drawnAt = Number.NEGATIVE_INFINITY;
  let density = 0;
  let g: CanvasRenderingContext2D;
  function fitPage() {
    // The frame grows on large displays; its map stays sharp.
    const grow = Number(document.documentElement.style.getPropertyValue('--grow')) || 1;
    const next = (devicePixelRatio || 1) * grow;
    // A canvas that is given its size is empty, also if it had the same before.
    if (next === density) return;
    density = next;
    g = fitCanvas(hud.canvas, MINI_SIZE, MINI_H, density);
    drawnAt = Number.NEGATIVE_INFINITY;
  }
  fitPage();
  addEventListener('resize', fitPage);

  let miniZoom = readZoom();
  let myVeh: readonly VehicleRow[] = [];

  function setMiniZoom(step: number) {
    miniZoom = clamp(step, 0, MINI_ZOOMS.length - 1);
    drawnAt = Number.NEGATIVE_INFINITY;
    try {
      localStorage.setItem(STORAGE_KEY, String(miniZoom));
    } catch {
      // the step then lasts until the page is closed
    }
  }
  keys.onKey('NumpadAdd', () => setMiniZoom(miniZoom + 1), { inWindows: true });
  keys.onKey('NumpadSubtract', () => setMiniZoom(miniZoom - 1), { inWindows: true });

  function drawMaps(p: Point, now: number) {
    const shown = session.playing && settings.showMinimap;
    hud.setVisible(shown);
    if (!shown) return;
    const hidden = inHide(p.x, p.z);
    hud.setMapVisible(!hidden);
    hud.setVitals({ hp: session.hudHp, st: own.st / (sim.MV.staminaMax || 1), tired: own.tired });
    if (hidden) return;
    hud.setVehicle(own.vh && conditionOf(own.vh));
    if (now - drawnAt < DRAW_MS) return;
    drawnAt = now;
    drawMiniMap(p.x, p.z);
    hud.setInfo(p.x, p.z, 2 * MINI_ZOOMS[miniZoom]);
  }

  function conditionOf({ hp, kind }: VehicleState): number {
    return typeof hp === 'number' ? hp / (entryOf(sim.VEH, kind)?.hp || 100) : 1;
  }

  function drawMiniMap(px: number, pz: number) {
    const half = MINI_ZOOMS[miniZoom];
    const c = MINI_SIZE / 2;
    const k = c / half;
    const bottom = STRIP_TOP + MINI_H;
    const view: MiniView = { g, px, pz, half, c, k, S: MINI_SIZE, top: STRIP_TOP, bottom };
    const world = sim.MAP_HALF;
    const edge = [c - (world + px) * k, c - (world + pz) * k, 2 * world * k, 2 * world * k] as const;

    ground.draw(g, px, pz, half, MINI_SIZE, MINI_H, density);
    g.save();
    g.translate(0, -STRIP_TOP);
    g.save();
    g.beginPath();
    g.rect(...edge);
    g.clip();
    drawMiniNpcs(view, index.miniNpcs.values());
    drawMiniPeople(view, env.people(), (row) => env.figureAt(row.id) ?? row, zqMiniNpcs);
    if (zqMiniNpcs.animal) env.eachCreature((creature) => drawMiniAnimal(view, creature));
    for (const layer of layers) layer(view);
    g.restore();

    g.lineWidth = 2;
    g.strokeStyle = '#ff6b6b';
    g.strokeRect(...edge);
    outlineView(view);
    drawVehicles(view);
    g.lineWidth = 1.5;
    g.strokeStyle = 'rgba(176,107,255,.75)';
    g.beginPath();
    g.arc(c, c, 9, 0, 2 * Math.PI);
    g.stroke();
    drawArrow(g, c, c, 6, own.vh?.yaw ?? env.aim.angle);
    g.restore();
  }

  /** The area from which the server sends other players. */
  function outlineView({ c, k }: MiniView) {
    const { side, fwd, back } = session.viewRect;
    const reach = clamp(settings.camDist, session.viewMin, session.viewMax) * k;
    g.lineWidth = 1;
    g.strokeStyle = 'rgba(255,255,255,.14)';
    g.strokeRect(c - side * reach, c - fwd * reach, 2 * side * reach, (fwd + back) * reach);
  }

  function drawVehicles(view: MiniView) {
    const me = env.ownId();
    const isRidden = ({ d, ps }: VehicleRow) => me !== null && (d === me || ps === me);
    const mine = myVeh.filter((row) => !isRidden(row));
    const others = sim.vehData.filter((row) => !isRidden(row) && !myVeh.some(({ id }) => id === row.id));
    drawMyVehicles(view, mine, OWN_VEHICLE, true);
    drawMyVehicles(view, others, OTHER_VEHICLE, false);
  }

  return {
    drawMaps,
    join: (layer) => layers.push(layer),
    setMyVehicles(rows) {
      myVeh = rows;
    },
    terrainChanged() {
      relief.outdate();
      ground.outdate();
    },
  };
}

/** Gives a canvas `density` real pixels for each display pixel; drawing stays in display pixels. */
export function fitCanvas(
  canvas: HTMLCanvasElement,
  width: number,
  height: number,
  density = devicePixelRatio || 1,
): CanvasRenderingContext2D {
  canvas.width = Math.round(width * density);
  canvas.height = Math.round(height * density);
  canvas.style.width = `${width}px`;
  canvas.style.height = `${height}px`;
  // Small and always new: painted by the processor, like the ground that is copied onto it.
  const g = canvas.getContext('2d', { willReadFrequently: true })!;
  g.setTransform(density, 0, 0, density, 0, 0);
  return g;
}

function readZoom(): number {
  try {
    const stored = localStorage.getItem(STORAGE_KEY);
    if (stored !== null && /^[0-2]$/.test(stored)) return Number(stored);
  } catch {
    // no storage: the middle step serves
  }
  return 1;
}
