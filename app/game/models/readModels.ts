import { isRecord, listOf, numberFrom, oneOf, type Read, readFlag, recordOf, textUpTo } from '../reading';
import { CAMO_PATTERNS } from './camo';
import { isHexColor } from './partMath';
import {
  type Camo,
  type Grip,
  type HoldPose,
  type IconView,
  MAX_PARTS,
  type ModelKind,
  type ModelKinds,
  type Part,
  type Point,
  type PropBody,
  type RidePose,
} from './types';

/** Farther from its origin no part of a model lies, m. */
const REACH = 100;
const MAX_BODIES = 600;

const metres = numberFrom(-REACH, REACH);
const size = numberFrom(0, REACH);
/** What is built from it keeps its own limits; a 0 may stand for the usual value and stays one. */
const detail = numberFrom(-1000, 1000);
const degrees = numberFrom(-3600, 3600);
const radians = numberFrom(-20, 20);
const name = textUpTo(200);
const color: Read<string> = (value) => (isHexColor(value) ? value : undefined);

function numbers<T extends number[]>(count: T['length']): Read<T> {
  return (value) =>
    Array.isArray(value) && value.length === count && value.every((entry) => metres(entry) !== undefined)
      ? (value.map(metres) as T)
      : undefined;
}
const point = numbers<Point>(3);

const camo = recordOf<Camo>({
  p: oneOf(CAMO_PATTERNS),
  c: listOf(color, 8),
  z: numberFrom(0, 10),
  d: numberFrom(0, 10),
  s: numberFrom(-(2 ** 31), 2 ** 32),
});

const part = recordOf<Part>({
  n: name,
  s: oneOf(['box', 'cyl', 'sph', 'dome', 'wedge', 'tube', 'torus']),
  c: name,
  x: metres,
  y: metres,
  z: metres,
  sx: size,
  sy: size,
  sz: size,
  rx: degrees,
  ry: degrees,
  rz: degrees,
  bv: detail,
  bq: detail,
  tp: detail,
  sg: detail,
  th: detail,
  an: detail,
  mt: detail,
  lt: metres,
  cm: camo,
  lg: name,
  lr: metres,
  k: oneOf(['helmet', 'vest']),
  g: oneOf(['rw', 'fw', 'fk', 'mr', 'tr', 'nl', 'bl']),
});

const parts = listOf(part, MAX_PARTS);
const hold = recordOf<HoldPose>({
  x: metres,
  y: metres,
  z: metres,
  pitch: radians,
  yaw: radians,
  roll: radians,
});
const ride = recordOf<RidePose>({
  sx: metres,
  sy: metres,
  sz: metres,
  tilt: degrees,
  thigh: degrees,
  knee: degrees,
});
const hide = recordOf<{ helmet?: boolean; vest?: boolean }>({ helmet: readFlag, vest: readFlag });
const view = recordOf<IconView>({
  yaw: degrees,
  pitch: degrees,
  roll: degrees,
  zoom: detail,
  x: metres,
  y: metres,
});
const mark: Read<boolean | number> = (value) => (typeof value === 'boolean' ? value : detail(value));
const bodyFields = recordOf<PropBody>({
  b: numbers<[number, number, number, number]>(4),
  c: numbers<Point>(3),
  h: size,
  hl: mark,
  st: mark,
  shoot: detail,
  npc: detail,
  fr: mark,
});
const body: Read<PropBody> = (value) => {
  const fields = bodyFields(value);
  return fields && { h: 0, ...fields };
};

/** Without the right hand's point a grip can't be used; without the left one the tool is held with one hand. */
const grip: Read<Grip> = (value) => {
  const r = isRecord(value) ? point(value.r) : undefined;
  return r && isRecord(value) ? { r, l: point(value.l) ?? null } : undefined;
};

const MODELS: { readonly [K in ModelKind]: Read<Partial<ModelKinds[K]>> } = {
  weapon: recordOf<ModelKinds['weapon']>({ parts, grip, muzzle: point, carry: hold }),
  tool: recordOf<ModelKinds['tool']>({ parts, name, grip, muzzle: point, carry: hold, aim: hold }),
  backpack: recordOf<ModelKinds['backpack']>({ parts }),
  armor: recordOf<ModelKinds['armor']>({ parts, hide }),
  helmet: recordOf<ModelKinds['helmet']>({ parts, hide }),
  character: recordOf<ModelKinds['character']>({
    parts,
    name,
    colors: recordOf({
      uniform: color,
      pants: color,
      boot: color,
      skin: color,
      visor: color,
      glove: color,
      gear: color,
    }),
  }),
  item: recordOf<ModelKinds['item']>({ parts, view }),
  vehicle: recordOf<ModelKinds['vehicle']>({ parts, grip: point, pose: ride, grip2: point, pose2: ride }),
  prop: recordOf<ModelKinds['prop']>({ parts, name, cat: name, col: listOf(body, MAX_BODIES) }),
  skin: recordOf<ModelKinds['skin']>({ parts }),
};

/**
 * The saved models of a kind by their code. Whoever saved them may have sent anything: behind this nobody doubts a
 * part list, a number or a colour.
 */
export function readModels<K extends ModelKind>(kind: K, saved: unknown): ReadonlyMap<string, ModelKinds[K]> {
  const models = new Map<string, ModelKinds[K]>();
  for (const [code, value] of Object.entries(isRecord(saved) ? saved : {})) {
    const model = MODELS[kind](value);
    if (model) models.set(code, { ...model, parts: model.parts ?? [] });
  }
  return models;
}
