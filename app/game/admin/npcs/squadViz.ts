import {
  BufferGeometry,
  CanvasTexture,
  ConeGeometry,
  CylinderGeometry,
  Group,
  Line,
  LineBasicMaterial,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  OctahedronGeometry,
  SphereGeometry,
  Sprite,
  SpriteMaterial,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { drawingSurface } from '../../models/surface';
import type { Point } from '../../sim/types';

/** What the overlay shows of a squad or a pedestrian. */
export interface SquadMark extends Point {
  id: number;
  /** Radius of a patrol, m. */
  r: number;
  /** Everything but `patrol` is a post. */
  behavior?: string;
  /** Direction of view at a post, rad; none: no arrow. */
  yaw?: number;
  faction?: string;
  pts?: readonly Point[];
  /** The route does not lead back to its first point. */
  open?: boolean;
  /** In place of the number, side and behaviour. */
  label?: string;
}

/** All of them, only the selected one, or none. */
export type ShowMode = 'all' | 'sel' | 'off';

export interface SquadViz {
  set(marks: readonly SquadMark[], selected: number, mode: ShowMode): void;
  clear(): void;
}

const COL = { hostile: 0x6f86b8, friendly: 0x3fae72 };
const COL_SEL = { hostile: 0xf5b84b, friendly: 0x7dffb0 };
/** Height of the pole at a patrol point, m. */
const POLE_H = 4;
const POST_RING = 1.3;
const RING_ABOVE = 0.35;
const ROUTE_ABOVE = 0.45;
/** Routes follow the ground in steps of at most so much, m. */
const ROUTE_STEP = 3;
const POSTS = new Map([
  ['guard', 'Wache'],
  ['sentry', 'Posten'],
  ['ambush', 'Hinterhalt'],
]);

interface SquadVizEnv {
  scene: Object3D;
  /** Height of the ground, m. */
  terrainH(x: number, z: number): number;
}

/** Squads and routes as lines, poles and labels in the world, for administrators. All of it is in `root`. */
export function createSquadViz({ scene, terrainH }: SquadVizEnv): SquadViz & { root: Object3D } {
  const root = new Group();
  root.name = 'squadViz';
  root.visible = false;
  scene.add(root);
  const drawn = new Map<number, { signature: string; group: Group }>();
  const badges = new Map<string, CanvasTexture>();
  let last: Parameters<SquadViz['set']> = [[], 0, 'all'];

  function redraw(): void {
    const [marks, selected, mode] = last;
    const wanted = mode === 'off' ? [] : marks.filter(({ id }) => mode === 'all' || id === selected);
    root.visible = mode !== 'off';
    for (const mark of wanted) {
      const { x, z, r, pts, behavior, yaw, faction, label, open } = mark;
      const isSelected = mark.id === selected;
      const signature = JSON.stringify([x, z, r, pts, isSelected, behavior, yaw, faction, label, open]);
      if (drawn.get(mark.id)?.signature === signature) continue;
      drop(mark.id);
      const group = build(mark, isSelected);
      root.add(group);
      drawn.set(mark.id, { signature, group });
    }
    for (const id of drawn.keys()) if (!wanted.some((mark) => mark.id === id)) drop(id);
  }

  function drop(id: number): void {
    const group = drawn.get(id)?.group;
    if (!group) return;
    drawn.delete(id);
    root.remove(group);
    group.traverse((part) => {
      if (!(part instanceof Mesh || part instanceof Line || part instanceof Sprite)) return;
      // All sprites share one geometry.
      if (!(part instanceof Sprite)) part.geometry.dispose();
      part.material.dispose();
    });
  }

  function build(mark: SquadMark, isSelected: boolean): Group {
    const { x, z, faction, behavior = 'patrol', yaw, pts = [], open = false } = mark;
    const side = faction === 'friendly' ? 'friendly' : 'hostile';
    const color = (isSelected ? COL_SEL : COL)[side];
    const isPost = behavior !== 'patrol';
    const ground = terrainH(x, z);
    const group = new Group();
    const solid = new MeshBasicMaterial({ color });

    const line = (points: Vector3[], opacity: number) => {
      const look = new LineBasicMaterial({ color, opacity, transparent: opacity < 1 });
      const drawnLine = new Line(new BufferGeometry().setFromPoints(points), look);
      group.add(drawnLine);
      return drawnLine;
    };
    const badge = (text: string, isWide: boolean, height: number, at: Vector3) => {
      const map = badgeOf(text, color, isWide);
      const sprite = new Sprite(new SpriteMaterial({ map, depthTest: false, transparent: true, fog: false }));
      sprite.scale.set(isWide ? 4 * height : height, height, 1);
      sprite.position.copy(at);
      sprite.renderOrder = 30;
      group.add(sprite);
    };
    const solidPart = (geometry: BufferGeometry, at: Vector3) => {
      const part = new Mesh(geometry, solid);
      part.position.copy(at);
      group.add(part);
      return part;
    };

    line(ringPoints(mark, isPost ? POST_RING : mark.r, terrainH), isSelected ? 0.9 : 0.45);
    const centre = new Vector3(x, ground + 1.3, z);
    solidPart(new OctahedronGeometry(0.35), centre);
    badge(labelOf(mark), true, 0.55, new Vector3(x, centre.y + 1, z));

    if (isPost && yaw !== undefined) {
      const arrow = new Group();
      arrow.position.set(x, ground + 0.6, z);
      arrow.rotation.y = yaw;
      const tip = solidPart(new ConeGeometry(0.22, 0.7, 8).rotateX(Math.PI / 2), new Vector3(0, 0, 3.3));
      arrow.add(line([new Vector3(), new Vector3(0, 0, 3)], 1), tip);
      group.add(arrow);
    }

    for (const [i, point] of pts.entries()) {
      const foot = terrainH(point.x, point.z);
      const at = (height: number) => new Vector3(point.x, foot + height, point.z);
      solidPart(new CylinderGeometry(0.05, 0.05, POLE_H, 6), at(POLE_H / 2));
      solidPart(new SphereGeometry(isSelected ? 0.26 : 0.2, 12, 8), at(POLE_H + 0.1));
      badge(String(i + 1), false, 0.9, at(POLE_H + 0.9));
    }
    if (pts.length > 1) line(routePoints(pts, open, terrainH), isSelected ? 1 : 0.6);
    return group;
  }

  function badgeOf(text: string, color: number, isWide: boolean): CanvasTexture {
    const key = `${text} ${color} ${isWide}`;
    const known = badges.get(key) ?? drawBadge(text, `#${color.toString(16).padStart(6, '0')}`, isWide);
    badges.set(key, known);
    return known;
  }

  return {
    root,
    set(...next) {
      last = next;
      redraw();
    },
    clear() {
      last = [[], last[1], last[2]];
      redraw();
    },
  };
}

type Height = SquadVizEnv['terrainH'];

/** A closed ring on the ground with a point at least every 2.5 m. */
export function ringPoints({ x, z }: Point, radius: number, terrainH: Height): Vector3[] {
  const count = Math.max(24, Math.ceil((2 * Math.PI * radius) / 2.5));
  return Array.from({ length: count + 1 }, (_, i) => {
    const angle = (2 * Math.PI * (i % count)) / count;
    const [px, pz] = [x + radius * Math.sin(angle), z + radius * Math.cos(angle)];
    return new Vector3(px, terrainH(px, pz) + RING_ABOVE, pz);
  });
}

/** The way along the points, which follows the ground; a closed one ends at its first point. */
export function routePoints(pts: readonly Point[], isOpen: boolean, terrainH: Height): Vector3[] {
  const stops = isOpen ? pts : [...pts, pts[0]];
  const above = (x: number, z: number) => new Vector3(x, terrainH(x, z) + ROUTE_ABOVE, z);
  const points = [above(stops[0].x, stops[0].z)];
  for (let leg = 1; leg < stops.length; leg++) {
    const [a, b] = [stops[leg - 1], stops[leg]];
    const steps = Math.max(1, Math.ceil(Math.hypot(b.x - a.x, b.z - a.z) / ROUTE_STEP));
    for (let i = 1; i <= steps; i++) {
      const share = i / steps;
      points.push(above(a.x + (b.x - a.x) * share, a.z + (b.z - a.z) * share));
    }
  }
  return points;
}

export function labelOf({ id, faction, behavior, label }: SquadMark): string {
  const friend = faction === 'friendly' ? 'Freund' : '';
  return label ?? [`#${id}`, friend, POSTS.get(behavior ?? '')].filter(Boolean).join(' ');
}

function drawBadge(text: string, color: string, isWide: boolean): CanvasTexture {
  const { canvas, context: brush } = drawingSurface(isWide ? 256 : 64, 64)!;
  brush.beginPath();
  if (isWide) brush.roundRect(3, 8, 250, 48, 14);
  else brush.arc(32, 32, 28, 0, 2 * Math.PI);
  brush.fillStyle = 'rgba(10, 12, 16, 0.85)';
  brush.fill();
  brush.lineWidth = 4;
  brush.strokeStyle = color;
  brush.stroke();
  brush.fillStyle = color;
  brush.font = `bold ${isWide ? 30 : 34}px sans-serif`;
  brush.textAlign = 'center';
  brush.textBaseline = 'middle';
  brush.fillText(text, canvas.width / 2, 34, canvas.width - 20);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}
