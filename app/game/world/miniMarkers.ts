import { NPC_KINDS } from '../catalog/npcStations';
import type { PlayerSnap } from '../core/snapshots';
import type { Point, VehicleRow } from '../sim/types';
import type { MapNpc } from './mapIndex';
import type { Surface2D } from './mapPaint';

/** What a layer of the minimap draws on; a world point (x, z) lies at `c` + (x − px)·k, `c` + (z − pz)·k. */
export interface MiniView {
  readonly g: Surface2D;
  /** The player, m. */
  readonly px: number;
  readonly pz: number;
  /** Metres from the middle to the left and right edge. */
  readonly half: number;
  /** Middle and side of the square map, px; only the rows from `top` to `bottom` are seen. */
  readonly c: number;
  readonly S: number;
  readonly top: number;
  readonly bottom: number;
  /** Pixels per metre. */
  readonly k: number;
}

const OWN_COLOUR = '#3ddc84';
export const OWN_VEHICLE = { colour: '#ffb020', size: 5 };
export const OTHER_VEHICLE = { colour: '#2fe0c4', size: 4 };
const EDGE = '#0b0d11';

const MINI_ANIMAL_COL = new Map([
  ['wolf', '#e8c04a'],
  ['bear', '#b9743f'],
]);
const PIZZA_ICON_ROT = -0.6;

/** Which markers of living things are drawn. */
export interface CreatureSwitches {
  pedFriendly: boolean;
  pedHostile: boolean;
  police: boolean;
  humanHostile: boolean;
  humanFriendly: boolean;
  animal: boolean;
  /** How far hostile passers-by see and hear. */
  range: boolean;
}

/** A wolf or bear as it is shown now. */
export interface ShownCreature extends Point {
  /** Species. */
  key: string;
}

/** Whether a point lies within sight or `more` metres beyond it. */
function isNear({ px, pz, half }: MiniView, { x, z }: Point, more = 0): boolean {
  const reach = half * 1.2 + 4 + more;
  return Math.abs(x - px) <= reach && Math.abs(z - pz) <= reach;
}

export function drawMiniNpcs(view: MiniView, stations: Iterable<MapNpc>): void {
  const { g, c, k, px, pz } = view;
  for (const station of stations) {
    if (!isNear(view, station)) continue;
    const X = c + (station.x - px) * k;
    const Y = c + (station.z - pz) * k;
    if (station.k === 'pizzeria') drawPizzaIcon(g, X, Y, 9);
    else drawDot(g, X, Y, 4, NPC_KINDS.get(station.k)?.dot ?? '#ffffff', 1.5);
  }
}

/** City NPCs; `placeOf` is where a row's figure is drawn. Other players are never shown. */
export function drawMiniPeople(
  view: MiniView,
  rows: Iterable<PlayerSnap>,
  placeOf: (row: PlayerSnap) => Point,
  show: Readonly<CreatureSwitches>,
): void {
  const { g, c, k, px, pz } = view;
  const near: { row: PlayerSnap; X: number; Y: number }[] = [];
  for (const row of rows) {
    if (!row.npc) continue;
    const place = placeOf(row);
    const X = c + (place.x - px) * k;
    const Y = c + (place.z - pz) * k;
    if (show.range && show.pedHostile && isWatching(row) && isNear(view, place, row.sg)) {
      drawSenses(g, X, Y, row, k);
    }
    if (isNear(view, place)) near.push({ row, X, Y });
  }
  for (const { row, X, Y } of near) drawPerson(g, X, Y, row, show);
}

function isWatching({ cls, fr, sg = 0 }: PlayerSnap): boolean {
  return cls === 'ped' && !fr && sg > 0;
}

/** What a hostile passer-by sees and hears. */
function drawSenses(g: Surface2D, X: number, Y: number, row: PlayerSnap, k: number) {
  const { aim, sg = 0, fv = 110, hr = 0 } = row;
  const ahead = Math.atan2(Math.cos(aim), Math.sin(aim));
  const side = (fv * Math.PI) / 360;
  g.lineWidth = 1;
  g.beginPath();
  g.moveTo(X, Y);
  g.arc(X, Y, sg * k, ahead - side, ahead + side);
  g.closePath();
  paint(g, 'rgba(255,77,77,.13)', 'rgba(255,77,77,.55)');
  if (!(hr > 0)) return;
  g.beginPath();
  g.arc(X, Y, Math.max(2, hr * k), 0, 2 * Math.PI);
  paint(g, 'rgba(255,160,40,.14)', 'rgba(255,160,40,.7)');
}

function drawPerson(
  g: Surface2D,
  X: number,
  Y: number,
  { cls, fr }: PlayerSnap,
  show: Readonly<CreatureSwitches>,
) {
  if (cls === 'cop') {
    if (!show.police) return;
    drawDot(g, X, Y, 3.5, '#3d7bff', 1.2);
    g.lineWidth = 1.5;
    g.strokeStyle = '#ffffff';
    g.beginPath();
    g.arc(X, Y, 5, 0, 2 * Math.PI);
    g.stroke();
  } else if (cls === 'ped') {
    if (fr && show.pedFriendly) drawDot(g, X, Y, 2.8, '#6fe08c', 1.2);
    if (!fr && show.pedHostile) drawDot(g, X, Y, 3.4, '#ff4d4d', 1.2);
  } else if (fr ? show.humanFriendly : show.humanHostile) {
    drawPolygon(g, [X, Y - 4, X + 4, Y, X, Y + 4, X - 4, Y], fr ? '#35d0b0' : '#ff8a2a');
  }
}

export function drawMiniAnimal(view: MiniView, animal: ShownCreature): void {
  if (!isNear(view, animal)) return;
  const X = view.c + (animal.x - view.px) * view.k;
  const Y = view.c + (animal.z - view.pz) * view.k;
  drawPolygon(
    view.g,
    [X, Y - 4, X + 4, Y + 3.2, X - 4, Y + 3.2],
    MINI_ANIMAL_COL.get(animal.key) ?? '#d9a441',
  );
}

/** A vehicle seen from above. Own ones stay in sight: beyond the edge they become a dot on it. */
export function drawMyVehicles(
  view: MiniView,
  rows: Iterable<VehicleRow>,
  { colour, size }: { colour: string; size: number },
  isKept: boolean,
): void {
  const { g, c, S, k, px, pz, top, bottom } = view;
  for (const { x, z, yaw } of rows) {
    const X = c + (x - px) * k;
    const Y = c + (z - pz) * k;
    const heldX = Math.min(Math.max(X, 9), S - 9);
    const heldY = Math.min(Math.max(Y, top + 9), bottom - 9);
    g.lineWidth = 1;
    g.beginPath();
    if (isKept && (heldX !== X || heldY !== Y)) g.arc(heldX, heldY, 0.7 * size, 0, 2 * Math.PI);
    else addVehicle(g, X, Y, Math.sin(yaw) * size, Math.cos(yaw) * size);
    paint(g, colour, '#2a1a00');
  }
}

/** 2.2 long along (dx, dy) and 0.9 wide. */
function addVehicle(g: Surface2D, X: number, Y: number, dx: number, dy: number) {
  const corner = (along: number, across: number) =>
    [X + along * dx + across * dy, Y + along * dy - across * dx] as const;
  g.moveTo(...corner(1.1, 0.45));
  g.lineTo(...corner(1.1, -0.45));
  g.lineTo(...corner(-1.1, -0.45));
  g.lineTo(...corner(-1.1, 0.45));
  g.closePath();
}

/** The player, looking along `heading`: 0 is down the map. */
export function drawArrow(g: Surface2D, x: number, y: number, s: number, heading: number): void {
  const dx = Math.sin(heading) * s;
  const dy = Math.cos(heading) * s;
  g.lineWidth = 1;
  g.beginPath();
  g.moveTo(x + 1.3 * dx, y + 1.3 * dy);
  g.lineTo(x - 0.8 * dx + 0.8 * dy, y - 0.8 * dy - 0.8 * dx);
  g.lineTo(x - 0.8 * dx - 0.8 * dy, y - 0.8 * dy + 0.8 * dx);
  g.closePath();
  paint(g, OWN_COLOUR, '#08210f');
}

function drawPizzaIcon(g: Surface2D, x: number, y: number, s: number): void {
  const w = 0.85 * s;
  const slice = () => {
    g.beginPath();
    g.moveTo(-w, -0.6 * s);
    g.quadraticCurveTo(0, -1.15 * s, w, -0.6 * s);
    g.lineTo(0, s);
    g.closePath();
  };
  const line = (width: number, colour: string) => {
    g.lineWidth = width;
    g.strokeStyle = colour;
    g.stroke();
  };
  g.save();
  g.translate(x, y);
  g.rotate(PIZZA_ICON_ROT);
  g.lineJoin = 'round';
  g.lineCap = 'round';
  slice();
  line(4, EDGE);
  g.fillStyle = '#f6cf5c';
  g.fill();
  g.beginPath();
  g.moveTo(-w, -0.6 * s);
  g.quadraticCurveTo(0, -1.15 * s, w, -0.6 * s);
  line(0.5 * s, '#c2802c');
  g.fillStyle = '#d6332a';
  for (const [dotX, dotY, radius] of [
    [-0.3, -0.1, 0.2],
    [0.32, 0, 0.2],
    [0, 0.42, 0.18],
  ]) {
    g.beginPath();
    g.arc(dotX * s, dotY * s, radius * s, 0, 2 * Math.PI);
    g.fill();
  }
  slice();
  line(1.2, '#3a1d05');
  g.restore();
}

function drawDot(g: Surface2D, X: number, Y: number, radius: number, colour: string, edge: number) {
  g.lineWidth = edge;
  g.beginPath();
  g.arc(X, Y, radius, 0, 2 * Math.PI);
  paint(g, colour, EDGE);
}

function drawPolygon(g: Surface2D, corners: readonly number[], colour: string) {
  g.lineWidth = 1.2;
  g.beginPath();
  for (let i = 0; i < corners.length; i += 2) g.lineTo(corners[i], corners[i + 1]);
  g.closePath();
  paint(g, colour, EDGE);
}

function paint(g: Surface2D, fill: string, edge: string) {
  g.fillStyle = fill;
  g.fill();
  g.strokeStyle = edge;
  g.stroke();
}
