import { Box3, Group, type Mesh, MeshBasicMaterial, MeshStandardMaterial, Object3D, Vector3 } from 'three';
import { partMesh } from '../models/build';
import { DEFAULT_PIZZA_SCOOTER } from '../models/defaultVehicles';
import { buildMerged } from '../models/merge';
import { PART_NAMES } from '../models/partNames';
import type { ModelLookup, Part, PartGroup, PartModel } from '../models/types';
import { toNumber } from '../sim/math';
import { type BuiltInVehicle, E_SCOOTER, HELICOPTER, MOTORBIKE, SEARCHLIGHT } from './builtInVehicles';
import type { Palette } from './crowd';
import { makeNav, type NavLight } from './heliLights';
import { newTilt, type Tilt } from './heliTilt';
import { plainMaterial } from './palettes';
import { type Axles, axlesOf, type RiderPoses } from './riderPose';
import { type EngineSound, newEngineSound, type RotorSound } from './vehicleSounds';

/**
 * One vehicle on stage, in metres: origin on the ground under the seat, +Y up, front +Z.
 * Its group turns by yaw, then pitch (positive: nose down), then roll.
 */
interface Vehicle {
  readonly group: Group;
  /** Shows whether this vehicle's headlight is on. */
  readonly lamp: Mesh<Mesh['geometry'], MeshBasicMaterial>;
  /** Where the beam leaves and what it points at. */
  readonly lampPt: Object3D;
  readonly tgtPt: Object3D;
  /** The owner's skin code it was built for; empty: none. */
  readonly skin: string;
}

export interface TwoWheeler extends Vehicle {
  readonly heli: false;
  /** Wheels turn about their X axis, the fork with handlebar and front wheel about its Y axis. */
  readonly rear: Object3D;
  readonly front: Object3D;
  readonly fork: Object3D;
  /** Angle of the wheels, rad. */
  spin: number;
  readonly wb: Readonly<Axles>;
  /** No engine to hear. */
  readonly quiet: boolean;
  readonly engine: EngineSound;
}

export interface Helicopter extends Vehicle, RotorSound {
  readonly heli: true;
  /** The main rotor turns about its Y axis, the tail rotor about its X axis. */
  readonly rotor: Object3D;
  readonly tailRotor: Object3D;
  readonly nav: readonly NavLight[];
  /** Rotor speed (rad/s) and angle (rad). */
  rs: number;
  rot: number;
  readonly tilt: Tilt;
}

export type VehicleMesh = TwoWheeler | Helicopter;

/** Body colours, which models call "acc". */
const ACCENTS = new Map([
  ['scooter', '#1f9e90'],
  ['pizza_scooter', '#d62828'],
  ['heli', '#4d5b3c'],
]);
const BIKE_ACCENT = '#b8322a';

/** Where a two-wheeler model without a lamp still shines from: height and distance ahead, m. */
const NO_LAMP = { bike: { y: 0.95, z: 0.72 }, scooter: { y: 0.91, z: 0.52 } };

type Look = Pick<BuiltInVehicle, 'parts'> & Partial<BuiltInVehicle>;

export interface VehicleMeshesEnv {
  modelOf: ModelLookup;
  riderPoses: Pick<RiderPoses, 'bikeRide'>;
}

/** Builds a vehicle of a kind in its owner's skin (empty: none). */
export type MakeVehicleMesh = (kind: string, skin?: string) => VehicleMesh;

export function createVehicleMeshes({ modelOf, riderPoses }: VehicleMeshesEnv): MakeVehicleMesh {
  const palettes = new Map<string, Palette>();

  function paletteOf(kind: string): Palette {
    let palette = palettes.get(kind);
    if (!palette) {
      const glass = new MeshStandardMaterial({ color: 0x9cc6dc, flatShading: true });
      glass.transparent = true;
      glass.opacity = 0.55;
      palette = { acc: plainMaterial(ACCENTS.get(kind) ?? BIKE_ACCENT), glass };
      palettes.set(kind, palette);
    }
    return palette;
  }

  function makeTwoWheeler(kind: string, skin: string, look: Look): TwoWheeler {
    const palette = paletteOf(kind);
    const { headZ } = riderPoses.bikeRide(kind);
    const groups = sortParts(look.parts);
    const group = newBody(groups, ['rw', 'fw', 'fk'], palette);
    const fork = new Group();
    buildAround(fork, new Vector3(0, 0, headZ), groups.get('fk'), palette);
    const rear = makeTurning(groups.get('rw'), palette);
    const front = makeTurning(groups.get('fw'), palette);
    front.joint.position.z -= headZ;
    fork.add(front.joint);
    group.add(fork, rear.joint);

    const lampPart = groups.get('lamp')?.[0];
    const light = makeLight(lampPart ?? (kind === 'bike' ? NO_LAMP.bike : NO_LAMP.scooter), look, 0, 6);
    light.lamp.visible = lampPart !== undefined;
    const steers = !lampPart || lampPart.g === 'fk';
    for (const object of Object.values(light)) {
      if (steers) object.position.z -= headZ;
      (steers ? fork : group).add(object);
    }

    const usual = axlesOf(kind);
    const wb = {
      f: front.size ? front.joint.position.z + headZ : usual.f,
      r: rear.size ? rear.joint.position.z : usual.r,
      R: rear.size ? Math.max(0.05, rear.size.y / 2, rear.size.z / 2) : usual.R,
    };
    const turning = { rear: rear.joint, front: front.joint, fork, spin: 0, wb };
    return {
      heli: false,
      group,
      ...light,
      skin,
      ...turning,
      quiet: kind !== 'bike',
      engine: newEngineSound(),
    };
  }

  function makeHelicopter(skin: string, look: Look): Helicopter {
    const palette = paletteOf('heli');
    const groups = sortParts(look.parts);
    const group = newBody(groups, ['mr', 'tr', 'nl', 'bl'], palette);
    const rotor = makeTurning(groups.get('mr'), palette).joint;
    const tailRotor = makeTurning(groups.get('tr'), palette).joint;
    const light = makeLight(groups.get('lamp')?.[0] ?? SEARCHLIGHT, look, -4.5, 13.7);
    group.add(rotor, tailRotor, ...Object.values(light));
    const nav = [...(groups.get('nl') ?? []), ...(groups.get('bl') ?? [])].map((part) => {
      const mesh = partMesh(part, { palette });
      group.add(mesh);
      return makeNav(group, mesh, part.g === 'bl');
    });
    const moving = { rotor, tailRotor, nav, rs: 0, rot: 0, tilt: newTilt(), snd: null };
    return { heli: true, group, ...light, skin, ...moving };
  }

  return function makeVehicleMesh(kind, skin = '') {
    const saved = withParts(modelOf('vehicle', kind));
    const worn = withParts(modelOf('skin', skin));
    switch (kind) {
      case 'pizza_scooter':
        return makeTwoWheeler(kind, skin, saved ?? DEFAULT_PIZZA_SCOOTER);
      case 'scooter':
        return makeTwoWheeler(kind, skin, saved ?? E_SCOOTER);
      case 'heli':
        return makeHelicopter(skin, worn ?? saved ?? HELICOPTER);
      default:
        return makeTwoWheeler('bike', skin, worn ?? withParts(modelOf('vehicle', 'bike')) ?? MOTORBIKE);
    }
  };
}

/** Frees what the vehicle alone owns; shapes and all other materials are shared. */
export function freeVehicleMesh(mesh: VehicleMesh): void {
  mesh.group.removeFromParent();
  mesh.lamp.material.dispose();
  if (!mesh.heli) return;
  for (const { mat, glow } of mesh.nav) {
    mat.dispose();
    glow.material.dispose();
  }
}

const withParts = (model: PartModel | undefined) => (model?.parts?.length ? model : undefined);

type SortedParts = ReadonlyMap<PartGroup | 'lamp' | undefined, Part[]>;

const LAMP_NAME = new RegExp(`${PART_NAMES.lamp}|${PART_NAMES.headlight}`, 'i');

/** The parts by what they move with; the first headlight stands apart. */
function sortParts(parts: readonly Part[]): SortedParts {
  const lamp = parts.find(({ n }) => LAMP_NAME.test(n ?? ''));
  const groups = new Map<PartGroup | 'lamp' | undefined, Part[]>();
  for (const part of parts) {
    const key = part === lamp ? 'lamp' : part.g;
    groups.set(key, [...(groups.get(key) ?? []), part]);
  }
  return groups;
}

/** The vehicle's group with all that does not move by itself. */
function newBody(groups: SortedParts, moving: readonly PartGroup[], palette: Palette): Group {
  const group = new Group();
  group.rotation.order = 'YXZ';
  const apart = new Set<string | undefined>(['lamp', ...moving]);
  const still = [...groups].filter(([key]) => !apart.has(key)).flatMap(([, parts]) => parts);
  return buildMerged(group, still, { palette });
}

/** Puts parts of the vehicle's frame into a joint that stands at `at` in it. */
function buildAround(joint: Group, at: Vector3, parts: readonly Part[] | undefined, palette: Palette) {
  buildMerged(joint, parts, { palette });
  for (const mesh of joint.children) mesh.position.sub(at);
  joint.position.copy(at);
}

/** A wheel or rotor that turns about its own middle; without parts it is empty and has no size. */
function makeTurning(parts: readonly Part[] | undefined, palette: Palette) {
  const joint = new Group();
  if (!parts) return { joint, size: null };
  const bounds = new Box3().setFromObject(buildMerged(new Group(), parts, { palette }));
  buildAround(joint, bounds.getCenter(new Vector3()), parts, palette);
  return { joint, size: bounds.getSize(new Vector3()) };
}

/** The lamp and its beam, which meets the height `toY` some metres ahead. */
function makeLight(part: Part, { beam }: Look, toY: number, ahead: number) {
  const built = partMesh(part);
  // Bright by itself, whatever the model's material.
  const lamp = Object.assign(built, { material: new MeshBasicMaterial() });
  const { x, y, z } = lamp.position;
  const lampPt = new Object3D();
  const tgtPt = new Object3D();
  if (beam) {
    lampPt.position.set(...beam.from);
    tgtPt.position.set(...beam.to);
  } else {
    lampPt.position.set(x, y, z + toNumber(part.sz) / 2 + 0.1);
    tgtPt.position.set(x, toY, lampPt.position.z + ahead);
  }
  return { lamp, lampPt, tgtPt };
}
