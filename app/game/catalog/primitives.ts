import {
  BoxGeometry,
  type BufferGeometry,
  CircleGeometry,
  ConeGeometry,
  CylinderGeometry,
  DoubleSide,
  type Group,
  IcosahedronGeometry,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  PlaneGeometry,
  RingGeometry,
  TorusGeometry,
} from 'three';
import type { CatalogEntry } from './types';

/** One material, or six for the sides of a box: +x, -x, +y, -y, +z, -z. */
export type Surface = Material | Material[];

/** A new flat-shaded lit material. */
export function om(c: number): MeshStandardMaterial {
  return new MeshStandardMaterial({ color: c, flatShading: true });
}

/**
 * A new material for flat pieces on the ground: of two in one plane the higher layer shows.
 * 1 ground, 2 joints, paths, water and floors, 3 asphalt, 4 lines, 5 to 9 whatever lies on those.
 */
export function gm(c: number, layer: number, o: MeshStandardMaterialParameters = {}): MeshStandardMaterial {
  return new MeshStandardMaterial({ color: c, flatShading: true, ...inLayer(layer), ...o });
}

function inLayer(layer: number) {
  return {
    polygonOffset: true,
    // In pixels of the ground seen at a slant: a whole one would hide the kerbs and feet that stand on it.
    polygonOffsetFactor: -0.1 * layer,
    polygonOffsetUnits: -2 * layer,
  };
}

/** Pieces of these materials are seen where they lie in one plane with others: equal, the two would flicker. */
export function flush(...materials: Material[]): void {
  for (const material of materials) Object.assign(material, inLayer(1));
}

/** Base materials of all kits. */
export const OM = {
  trunk: om(0x5a3a22),
  leaf: om(0x2f5d34),
  leaf2: om(0x3b7040),
  pine: om(0x24472b),
  rock: om(0x6b7080),
  rock2: om(0x575c6a),
  concrete: om(0x8b93a6),
  metal: om(0x555c6e),
  dark: om(0x23262d),
  wood: om(0x7a4b2a),
  plank: om(0x9a6a3a),
  sand: om(0xb59f72),
  band: om(0x3a3f4b),
  red: om(0x9c3b32),
  redD: om(0x7d2e27),
  blue: om(0x2f5f8f),
  blueD: om(0x244a70),
  barrel: om(0x8a3b2e),
  wall: om(0x8a7a5a),
  roof: om(0x7a3a30),
  canvas: om(0x6b7a4a),
  fire: new MeshBasicMaterial({ color: 0xff8a2a }),
  fire2: new MeshBasicMaterial({ color: 0xffd24a }),
  lamp: new MeshBasicMaterial({ color: 0xfff2b0 }),
};

/** Further shared materials: ground layers, water, metal, vehicles. */
export const OX = {
  grass: gm(0x3d5f30, 1),
  forest: gm(0x2b3f25, 1),
  dirt: gm(0x6d543a, 1),
  sandG: gm(0xc2ad7c, 1),
  gravel: gm(0x7b7b80, 1),
  concG: gm(0x8b93a6, 1),
  jointG: gm(0x6a7184, 2),
  asphalt: gm(0x474b55, 3),
  lineW: gm(0xdcdcdc, 4),
  lineY: gm(0xd4b44a, 4),
  path: gm(0x7a6243, 2),
  track: gm(0x5e4c35, 3),
  waterS: gm(0x4b93b5, 2, { transparent: true, opacity: 0.85 }),
  waterD: gm(0x1f5a86, 2, { transparent: true, opacity: 0.92 }),
  foam: gm(0xbfe3f0, 3, { transparent: true, opacity: 0.6 }),
  mesh: new MeshBasicMaterial({
    color: 0xc0c8d0,
    transparent: true,
    opacity: 0.22,
    side: DoubleSide,
    depthWrite: false,
  }),
  wire: om(0x9aa3ae),
  steel: om(0x6a7283),
  steelD: om(0x3c4250),
  white: om(0xe6e6e6),
  red2: om(0xc23b32),
  orange: om(0xe8832a),
  yellow: om(0xd9b83a),
  green: om(0x2f5d3a),
  glass: om(0x1b2430),
  tire: om(0x1c1d21),
  rust: om(0x7b4a30),
  grey: om(0x7d828c),
  hay: om(0xc9a94c),
  log: om(0x6b4a2c),
  dead: om(0x4a3a2c),
  woodD: om(0x5a3d26),
  floorW: gm(0x8a6238, 2),
  stone: om(0x777c88),
  grassB: om(0x4a7a3a),
};

flush(OX.steelD, OX.tire, OX.woodD);
// Roads and field paths stay visible under the snow of the winter event.
OX.asphalt.userData.snowK = 0.4;
OX.lineW.userData.snowK = 0;
OX.lineY.userData.snowK = 0;
OX.path.userData.snowK = 0.3;
OX.track.userData.snowK = 0;

/** Adds a mesh of any other shape; `x`, `y`, `z` is where its own origin goes. */
export function put<G extends BufferGeometry>(
  g: Group,
  geometry: G,
  m: Surface,
  x = 0,
  y = 0,
  z = 0,
): Mesh<G, Surface> {
  const mesh = new Mesh<G, Surface>(geometry, m);
  mesh.position.set(x, y, z);
  g.add(mesh);
  return mesh;
}

/** Box of width `w` (x), height `h` (y) and depth `d` (z) centred at x, y, z. */
export function oBox(g: Group, w: number, h: number, d: number, m: Surface, x: number, y: number, z: number) {
  return put(g, new BoxGeometry(w, h, d), m, x, y, z);
}

/** Upright cylinder or frustum, top radius first, centred at x, y, z. */
export function oCyl(
  g: Group,
  rt: number,
  rb: number,
  h: number,
  m: Surface,
  x: number,
  y: number,
  z: number,
  seg = 8,
) {
  return put(g, new CylinderGeometry(rt, rb, h, seg), m, x, y, z);
}

/** Upright cone centred at half its height; 4 sides turned by π/4 give a pyramid along the axes. */
export function oCone(
  g: Group,
  rad: number,
  h: number,
  m: Surface,
  x: number,
  y: number,
  z: number,
  seg = 8,
  ry = 0,
) {
  const mesh = put(g, new ConeGeometry(rad, h, seg), m, x, y, z);
  mesh.rotation.y = ry;
  return mesh;
}

/** Icosahedron of 20 faces: crowns, bushes, rocks and balls. */
export function oIco(
  g: Group,
  rad: number,
  m: Surface,
  x: number,
  y: number,
  z: number,
  sx = 1,
  sy = 1,
  sz = 1,
) {
  const mesh = put(g, new IcosahedronGeometry(rad, 0), m, x, y, z);
  mesh.scale.set(sx, sy, sz);
  return mesh;
}

/**
 * Horizontal rectangle facing up: the one flat piece that follows the terrain and takes no paint.
 * Its flatness sits in the geometry; a plane turned flat as a mesh would be an ordinary face.
 */
export function oPlane(g: Group, w: number, d: number, m: Material, x: number, y: number, z: number, ry = 0) {
  // Opaque tiles overlap by 3 cm on each side, so that no seam shows; water would be tinted twice there.
  const side = (metres: number) => (metres === 8 && !m.transparent ? 8.06 : metres);
  const mesh = put(g, new PlaneGeometry(side(w), side(d)).rotateX(-Math.PI / 2), m, x, y, z);
  mesh.rotation.y = ry;
  return mesh;
}

/** Flat disc facing up, stretched to an ellipse by `sx` and `sz`; stays rigid on uneven ground. */
export function oDisc(
  g: Group,
  rad: number,
  m: Surface,
  x: number,
  y: number,
  z: number,
  sx = 1,
  sz = 1,
  seg = 28,
) {
  const mesh = put(g, new CircleGeometry(rad, seg).rotateX(-Math.PI / 2), m, x, y, z);
  mesh.scale.set(sx, 1, sz);
  return mesh;
}

/** Flat ring sector facing up. Angle 0 points to +x and grows towards -z. */
export function oArc(
  g: Group,
  r0: number,
  r1: number,
  a0: number,
  a1: number,
  m: Surface,
  cx: number,
  y: number,
  cz: number,
  seg = 20,
) {
  return put(g, new RingGeometry(r0, r1, seg, 1, a0, a1 - a0).rotateX(-Math.PI / 2), m, cx, y, cz);
}

/** Torus lying flat. */
export function oTor(g: Group, rad: number, tube: number, m: Surface, x: number, y: number, z: number) {
  return put(g, new TorusGeometry(rad, tube, 6, 12).rotateX(Math.PI / 2), m, x, y, z);
}

type BoxFace = 'x' | 'y' | 'z';

/**
 * Box whose texture coordinates come from where each corner lies in the model, so that neighbouring
 * pieces and tiles continue one picture.
 */
export function texBox(
  g: Group,
  w: number,
  h: number,
  d: number,
  mats: Surface,
  cx: number,
  cy: number,
  cz: number,
  uvFn: (face: BoxFace, x: number, y: number, z: number) => readonly [number, number],
) {
  const geometry = new BoxGeometry(w, h, d);
  const { position, normal, uv } = geometry.attributes;
  for (let i = 0; i < position.count; i++) {
    const face = Math.abs(normal.getY(i)) > 0.5 ? 'y' : Math.abs(normal.getX(i)) > 0.5 ? 'x' : 'z';
    const [u, v] = uvFn(face, position.getX(i) + cx, position.getY(i) + cy, position.getZ(i) + cz);
    uv.setXY(i, u, v);
  }
  return put(g, geometry, mats, cx, cy, cz);
}

/** An 8 m ground tile of one material, with further pieces on top. */
export function tile(
  name: string,
  k: string,
  mat: Material,
  y: number,
  extra?: (g: Group) => void,
): CatalogEntry {
  return {
    k,
    name,
    cat: 'Boden',
    r: 4,
    grid: 8,
    build(g) {
      oPlane(g, 8.06, 8.06, mat, 0, y, 0);
      extra?.(g);
    },
  };
}

/** An 8 m ground tile whose material, and its texture, is made when the kind is first built. */
export function ftile(name: string, k: string, matFn: () => Material, y: number): CatalogEntry {
  return {
    k,
    name,
    cat: 'Boden',
    r: 4,
    grid: 8,
    build(g) {
      oPlane(g, 8.06, 8.06, matFn(), 0, y, 0);
    },
  };
}
