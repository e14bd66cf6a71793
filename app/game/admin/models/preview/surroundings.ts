/*
 * Builds the figures and marks shown around a model, chosen by the kind of entry: someone who
 * carries, rides, wears or walks past it, plus balls for hands and nozzles and frames for
 * collision bodies. The caller compares the list from aroundInputs with the previous one and calls
 * surroundingsOf when it differs, so whatever shapes the result has to appear in that list. Sizes
 * come from scaling a few unit shapes. Materials are cached by colour, except the faint copies
 * made for a worn-on character, which the caller disposes of.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  CylinderGeometry,
  EdgesGeometry,
  Group,
  LineBasicMaterial,
  LineSegments,
  type Material,
  MathUtils,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  SphereGeometry,
} from 'three';
import { HIP_X, HIP_Y, KNEE } from '../../../actors/figure';
import { buildParts } from '../../../models/build';
import type { HoldPose, ModelKinds, Part, Point, PropBody } from '../../../models/types';
import { type Entry, type Seat, seatsOf } from '../entries';

/**
 * What stands around a model so that it gets the right size and place: a figure, the points of its hands, what players
 * bump into. All shapes and materials are shared and last as long as the page.
 */
export interface Surroundings {
  /**
   * Not moved by the pose of a held tool; the model comes to the figure's hand.
   */
  figures: Object3D[];
  /** Hidden together by a switch; they move with the model. */
  marks: Object3D[];
}

export interface AroundEnv {
  phantom: boolean;
  /** The pose in which a tool is held, if a figure shows it. */
  pose?: Partial<HoldPose>;
  /** The players' character, under worn things. */
  character: readonly Part[];
  palette: Readonly<Record<string, Material>>;
}

/** The same values need no new surroundings. */
export function aroundInputs(
  { kind, code, model }: Entry,
  { phantom, pose, character }: AroundEnv,
): unknown[] {
  // The parts themselves are left out, so editing them does not rebuild the figures. For a prop
  // their left end still counts, as the passer-by stands beside it.
  const { parts, ...rest } = model;
  const beside = kind === 'prop' ? leftOf(parts) : 0;
  // A pose counts only as present or absent, so its changing numbers cost no rebuild. The model's
  // other fields are listed as they are: a new array in one of them differs even with equal
  // contents.
  return [kind, code, phantom, pose && 'held', character, beside, ...Object.values(rest)];
}

export function surroundingsOf(entry: Entry, env: AroundEnv): Surroundings {
  const { kind, code, model } = entry;
  const material = figureMaterial(false, env.phantom);
  const bodies = (boxes: readonly Box[], dx = 0) => boxes.map((box) => bodyBox(material, box, dx));
  switch (kind) {
    case 'tool': {
      const { grip, muzzle } = model as ModelKinds['tool'];
      return {
        figures: env.pose ? bodies(CARRIER) : [],
        marks: [
          ...(grip?.r ? [ball(0.018, '#ff5555', grip.r)] : []),
          ...(muzzle ? [ball(0.012, '#ffee55', muzzle)] : []),
          ...(grip?.l ? [ball(0.018, '#55aaff', grip.l)] : []),
        ],
      };
    }
    case 'vehicle': {
      const seats = seatsOf(code, model as ModelKinds['vehicle']);
      // The second seat is taken from `grip2` and `pose2` and given the shape of the first, so
      // rider and hands serve both.
      const second = 'grip2' in seats ? { grip: seats.grip2, pose: seats.pose2 } : undefined;
      return {
        figures: [
          rider(seats, material),
          ...(second ? [rider(second, figureMaterial(true, env.phantom))] : []),
        ],
        marks: [
          ...hands(seats, '#ffee55', '#998833'),
          ...(second ? hands(second, '#66ddff', '#3a8899') : []),
        ],
      };
    }
    case 'prop': {
      const { parts, col = [] } = model as ModelKinds['prop'];
      // With the prop's left end at -1 the figure's middle lies at -1.9. Its arm reaches 0.36 m
      // from there, to -1.54, which leaves a gap of 0.54 m.
      return { figures: bodies(PASSER_BY, leftOf(parts) - 0.9), marks: col.flatMap(outlineOf) };
    }
    case 'item':
      return { figures: [], marks: [] };
    case 'character':
      return { figures: bodies(LIMBS), marks: [] };
    default:
      return { figures: [...bodies(LIMBS), wearer(entry, env)], marks: [] };
  }
}

/** Width, height, depth, then the middle. */
type Box = readonly [w: number, h: number, d: number, x: number, y: number, z: number];

/**
 * The middle of a leg is half its height, 0.38 of 0.76, so the feet stand on y = 0.
 */
const LIMBS: readonly Box[] = [
  [0.2, 0.76, 0.24, -0.14, 0.38, 0],
  [0.2, 0.76, 0.24, 0.14, 0.38, 0],
  [0.12, 0.5, 0.12, 0.36, 0.98, 0.05],
  [0.12, 0.5, 0.12, -0.36, 0.98, 0.05],
];
const CARRIER: readonly Box[] = [...LIMBS, [0.46, 0.62, 0.26, 0, 1.05, 0], [0.3, 0.3, 0.3, 0, 1.5, 0.02]];
const PASSER_BY: readonly Box[] = [
  [0.2, 0.8, 0.24, -0.12, 0.4, 0],
  [0.2, 0.8, 0.24, 0.12, 0.4, 0],
  [0.46, 0.62, 0.26, 0, 1.11, 0],
  [0.12, 0.62, 0.12, 0.3, 1.11, 0],
  [0.12, 0.62, 0.12, -0.3, 1.11, 0],
  [0.24, 0.26, 0.24, 0, 1.55, 0],
];

/** The left end of an object, m. */
function leftOf(parts: readonly Part[]): number {
  // Rotation is not read; the larger of `sx` and `sz` stands in for the width. A part at x = 0.5
  // with sx 3 and sz 1 reaches to -1. The result is at most 0, also for an empty list.
  return Math.min(0, ...parts.map(({ x = 0, sx = 0, sz = 0 }) => x - Math.max(sx, sz) / 2));
}

const cube = new BoxGeometry();

function bodyBox(material: Material, [w, h, d, x, y, z]: Box, dx = 0): Mesh {
  const mesh = new Mesh(cube, material);
  mesh.scale.set(w, h, d);
  mesh.position.set(x + dx, y, z);
  return mesh;
}

const figureMaterials = new Map<string, Material>();

function figureMaterial(passenger: boolean, phantom: boolean): Material {
  // Each of the four combinations has its own colour, so the colour alone can serve as the key of
  // the cache, although opacity and depthWrite depend on `phantom` as well.
  const color = phantom ? (passenger ? '#4fc3f7' : '#f0a63c') : passenger ? '#3a5a7a' : '#3a4152';
  let material = figureMaterials.get(color);
  if (!material) {
    const opacity = phantom ? 0.9 : 0.55;
    material = new MeshStandardMaterial({ color, opacity, transparent: true, flatShading: true });
    material.depthWrite = !phantom;
    figureMaterials.set(color, material);
  }
  return material;
}

const sphere = new SphereGeometry(1, 10, 8);
const ballMaterials = new Map<string, Material>();

function ball(radius: number, color: string, [x, y, z]: Point): Mesh {
  let material = ballMaterials.get(color);
  if (!material) {
    // Without a depth test the ball shows through the model. Being transparent puts it after the
    // opaque meshes, and the renderOrder below puts it after other transparent ones.
    material = new MeshBasicMaterial({ color, depthTest: false, transparent: true });
    ballMaterials.set(color, material);
  }
  const mesh = new Mesh(sphere, material);
  mesh.scale.setScalar(radius);
  mesh.position.set(x, y, z);
  mesh.renderOrder = 5;
  return mesh;
}

function hands({ grip: [x, y, z], pose: { sx } }: Seat, right: string, left: string): Mesh[] {
  // The sign of the grip's x does not matter: x = -0.3 with sx = 0.1 gives hands at 0.4 and -0.2.
  return [ball(0.02, right, [Math.abs(x) + sx, y, z]), ball(0.02, left, [-Math.abs(x) + sx, y, z])];
}

/** Somebody who sits: legs that bend at hip and knee, and a body that leans. */
function rider({ pose }: Seat, material: Material): Group {
  const { sx, sy, sz } = pose;
  const [tilt, thigh, knee] = [pose.tilt, pose.thigh, pose.knee].map(MathUtils.degToRad);
  // A group that turns about its own origin. What is added to it follows the turn, including
  // further joints.
  const joint = (parent: Group, angle: number, x: number, y: number, z: number) => {
    const made = new Group();
    made.position.set(x, y, z);
    made.rotation.x = angle;
    parent.add(made);
    return made;
  };
  const figure = new Group();
  for (const side of [-HIP_X, HIP_X]) {
    const hip = joint(figure, thigh, side + sx, HIP_Y + sy, sz);
    // The box hangs from the joint: its middle lies half its length, 0.165 of 0.33, below the
    // pivot.
    hip.add(bodyBox(material, [0.2, 0.33, 0.24, 0, -0.165, 0]));
    // The knee is a child of the hip, so its angle adds to that of the thigh.
    joint(hip, knee, 0, -KNEE, 0).add(bodyBox(material, [0.2, 0.43, 0.24, 0, -0.215, 0]));
  }
  // Leaning forward, the hip stays above the seat.
  const waist = joint(figure, tilt, sx, sy, sz - HIP_Y * Math.sin(Math.max(0, tilt)));
  // The body's height counts from the foot of the waist group, not from the hip. A forward tilt of
  // 30° would carry the hip forward by half of HIP_Y, which the shift above takes back; leaning
  // backwards is not shifted.
  waist.add(bodyBox(material, [0.46, 0.62, 0.26, 0, 1.05, 0]));
  return figure;
}

/** The players' character without what the worn thing hides. */
function wearer({ kind, model }: Entry, { character, palette }: AroundEnv): Group {
  const { hide = {} } = model as ModelKinds['armor'];
  const hidden = (part: Part) =>
    (part.k === 'helmet' && hide.helmet) || (part.k === 'vest' && kind === 'armor' && hide.vest);
  const body = buildParts(
    new Group(),
    character.filter((part) => !hidden(part)),
    { palette },
  );
  // Meshes with the same palette material share one faint copy, and the palette's own material
  // stays opaque for the model.
  const faint = new Map<Material, Material>();
  for (const mesh of body.children as Mesh[]) {
    const plain = mesh.material as Material;
    const copy = faint.get(plain) ?? Object.assign(plain.clone(), { transparent: true, opacity: 0.6 });
    faint.set(plain, copy);
    mesh.material = copy;
  }
  // Handed to the preview, which disposes of these copies when it clears the group.
  body.userData.own = [...faint.values()];
  return body;
}

const frames: Record<'b' | 'c', BufferGeometry> = {
  b: new EdgesGeometry(cube),
  c: new EdgesGeometry(new CylinderGeometry(1, 1, 1, 24)),
};
const solidFrame = new LineBasicMaterial({ color: '#55ff88', depthTest: false, transparent: true });
const openFrame = new LineBasicMaterial({ color: '#ffcc55', depthTest: false, transparent: true });

/**
 * A body without a rectangle or circle has no frame; with both, the circle wins. Rectangles store
 * half sizes, hence the doubling: b [0, 0, 1, 1] with h 2 becomes a frame of 2 by 2 by 2 m whose
 * middle is at y = 1. A circle's radius scales a cylinder of radius 1 directly.
 */
function outlineOf({ b, c, h, shoot }: PropBody): LineSegments[] {
  if (!b && !c) return [];
  const frame = new LineSegments(frames[c ? 'c' : 'b'], shoot === 0 ? openFrame : solidFrame);
  const [x, z, first, second = first] = (c ?? b)!;
  frame.scale.set(c ? first : 2 * first, h, c ? first : 2 * second);
  frame.position.set(x, h / 2, z);
  return [frame];
}
