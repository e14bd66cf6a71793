import { BufferGeometry, ExtrudeGeometry, Float32BufferAttribute, type Group, type Mesh, Shape } from 'three';
import { curbMat, paveMat, pavingSideMat, pavingTopMat } from '../groundTextures';
import { QUARTER } from '../kitFrame';
import { gm, OM, OX, oBox, oCyl, oDisc, oIco, om, oPlane, put, type Surface, texBox } from '../primitives';

// The frame of the kit: 8 m tiles beside and between the 6 m road, which leaves 1 m free on each side of
// its own tile. A piece with a curb reaches over its edge into that strip, up to the asphalt.

/** Thickness of a sidewalk slab; a curb stands 5 cm higher. */
export const H = 0.12;
/** Straight pieces end 1 cm beyond the tile, so that no seam shows. */
export const END = 4.01;
const CURB_H = H + 0.05;
/** Curbs are this much bigger on every side, so that none of their faces lies in a slab's face. */
const CE = 0.004;

export const S = {
  paveD: om(0x8a8a87),
  leaf: om(0x3a6b34),
  leaf2: om(0x4a8040),
  edgeF: gm(0x6c6c6a, 3),
  cobble: gm(0x77716a, 2),
  cobbleJ: gm(0x5d5852, 3),
  gutter: gm(0x4f4b46, 4),
  grate: gm(0x2c3038, 5),
  bed: gm(0x4a3a2c, 5),
};

export const X = {
  asphT: gm(0x474b55, 5, { userData: { snowK: 0.4 } }),
  pk: gm(0x5b5f69, 3, { userData: { snowK: 0.4 } }),
  gravelP: gm(0x9a9588, 2, { userData: { snowK: 0.3 } }),
  gravelE: gm(0x6e6a60, 3, { userData: { snowK: 0.3 } }),
  trail: gm(0x7d6a4b, 2, { userData: { snowK: 0.3 } }),
};

/** Sidewalk slab; the paving runs on from slab to slab and from tile to tile. */
export function slab(g: Group, x0: number, x1: number, z0: number, z1: number): void {
  const side = pavingSideMat();
  const mats = [side, side, pavingTopMat(), side, side, side];
  texBox(g, x1 - x0, H, z1 - z0, mats, (x0 + x1) / 2, H / 2, (z0 + z1) / 2, (face, x, _, z) =>
    face === 'y' ? [x / 2, z / 2] : [0, 0],
  );
}

/** Curb along z at `x`. */
export function curbX(g: Group, x: number, z0: number, z1: number): void {
  const [w, h, d] = [0.2 + 2 * CE, CURB_H + 2 * CE, z1 - z0 + 2 * CE];
  texBox(g, w, h, d, curbMat(), x, CURB_H / 2, (z0 + z1) / 2, (face, X, Y, Z) => {
    if (face === 'z') return [X, Y / 0.5];
    return [Z, (face === 'y' ? X : Y) / 0.5];
  });
}

/** Curb along x at `z`. */
export function curbZ(g: Group, z: number, x0: number, x1: number): void {
  const [w, h, d] = [x1 - x0 + 2 * CE, CURB_H + 2 * CE, 0.2 + 2 * CE];
  texBox(g, w, h, d, curbMat(), (x0 + x1) / 2, CURB_H / 2, z, (face, X, Y, Z) => {
    if (face === 'x') return [Z, Y / 0.5];
    return [X, (face === 'y' ? Z : Y) / 0.5];
  });
}

function treeFrom(g: Group, ground: number, x: number, z: number, k: number): void {
  oCyl(g, 0.11 * k, 0.17 * k, 3.2, OM.trunk, x, ground + 1.6, z, 6);
  oIco(g, 1.7 * k, S.leaf, x, ground + 4.1, z, 1, 1.1, 1);
  oIco(g, 1.2 * k, S.leaf2, x + 0.9 * k, ground + 3.5, z + 0.3 * k);
}

/** Street tree in a pit of the slab. */
export function tree(g: Group, x: number, z: number, big = 1): void {
  oDisc(g, 0.6, S.bed, x, H + 0.006, z);
  oDisc(g, 0.4, S.grate, x, H + 0.008, z);
  treeFrom(g, H, x, z, big);
}

/** The same tree on grass. */
export function parkTree(g: Group, x: number, z: number, k = 1): void {
  treeFrom(g, 0, x, z, k);
}

/** Hedge along z. */
export function hedgeBox(g: Group, x: number, z0: number, z1: number, w = 0.9): void {
  oBox(g, w, 1.3, z1 - z0, OX.grassB, x, 0.65, (z0 + z1) / 2);
  oBox(g, w - 0.2, 0.25, z1 - z0 - 0.2, OM.leaf2, x, 1.4, (z0 + z1) / 2);
}

/** Lawn from corner to corner. */
export function lawn(g: Group, w: number, d: number, x: number, z = 0): void {
  oPlane(g, w, d, OX.grass, x, 0.01, z);
}

/**
 * Solid quarter ring from the ground up to `h`. It covers +x and -z of its centre: around the corner
 * (-4, 4) it joins the south and the west edge of the tile. `mats` is [top, walls] or one material.
 */
function arcSolid(g: Group, r0: number, r1: number, h: number, mats: Surface, cx: number, cz: number): Mesh {
  const ring = new Shape().absarc(0, 0, r1, 0, QUARTER, false).absarc(0, 0, r0, QUARTER, 0, true);
  const solid = new ExtrudeGeometry(ring, { depth: h, bevelEnabled: false, curveSegments: 24 });
  return put(g, solid.rotateX(-QUARTER), mats, cx, 0, cz);
}

/** Top and walls of slabs with a curved edge; the top's texture coordinates are metres. */
function roundPaving(): Surface {
  return [paveMat(1, 1, 0), pavingSideMat()];
}

/** Corner slab whose north-west corner is rounded with radius `R`. */
function roundSlab(g: Group, R: number): void {
  const c = -5 + R;
  const outline = new Shape()
    .moveTo(c, -5)
    .lineTo(4, -5)
    .lineTo(4, 4)
    .lineTo(-5, 4)
    .lineTo(-5, c)
    .absarc(c, c, R, Math.PI, 1.5 * Math.PI, false);
  const solid = new ExtrudeGeometry(outline, { depth: H, bevelEnabled: false, curveSegments: 20 });
  // Outline in x and z of the tile, so that the paving matches the neighbours; it is extruded downwards.
  put(g, solid.rotateX(QUARTER), roundPaving(), 0, H, 0);
}

/** Sidewalk corner with curbs west and north and a rounded corner between them. */
export function roundCorner(g: Group, R: number): void {
  const c = -5 + R;
  roundSlab(g, R);
  curbX(g, -4.9, c, END);
  curbZ(g, -4.9, c, END);
  arcSolid(g, R - 0.2, R, CURB_H, curbMat(), c, c).rotation.y = QUARTER;
  roundFill(g, -5, -5, R, 1, 1, X.asphT, 0.05);
}

export function curvedWalk(g: Group): void {
  arcSolid(g, 2.8, 5.2, H, roundPaving(), -4, 4);
  arcSolid(g, 2.8, 3.0, CURB_H, curbMat(), -4, 4);
  arcSolid(g, 5.0, 5.2, CURB_H, curbMat(), -4, 4);
}

/** Ramp up to the slab at a lowered curb, `w` metres wide around z 0. */
export function ramp(g: Group, w: number): void {
  const wedge = new Shape().moveTo(-5, 0).lineTo(-3.6, 0).lineTo(-3.6, H).closePath();
  put(g, new ExtrudeGeometry(wedge, { depth: w, bevelEnabled: false }), S.paveD, 0, 0, -w / 2);
}

type Point = readonly [x: number, z: number];

/** Flat fan of triangles around the first point, facing up whichever way the rim runs. */
function fanFlat(g: Group, pts: readonly Point[], m: Surface, y: number): void {
  const corners: Point[] = [];
  const [a] = pts;
  for (let i = 1; i < pts.length - 1; i++) {
    const [b, c] = [pts[i], pts[i + 1]];
    const up = (b[1] - a[1]) * (c[0] - a[0]) - (b[0] - a[0]) * (c[1] - a[1]) >= 0;
    corners.push(a, ...(up ? [b, c] : [c, b]));
  }
  const geometry = new BufferGeometry()
    .setAttribute(
      'position',
      new Float32BufferAttribute(
        corners.flatMap(([x, z]) => [x, 0, z]),
        3,
      ),
    )
    .setAttribute(
      'normal',
      new Float32BufferAttribute(
        corners.flatMap(() => [0, 1, 0]),
        3,
      ),
    )
    .setAttribute('uv', new Float32BufferAttribute(corners.flat(), 2));
  put(g, geometry, m, 0, y, 0);
}

/** Fills what a rounded corner of radius `R` leaves open; `sx` and `sz` (±1) point into the quadrant. */
export function roundFill(
  g: Group,
  cx: number,
  cz: number,
  R: number,
  sx: number,
  sz: number,
  m: Surface,
  y: number,
  seg = 14,
): void {
  const rim = Array.from({ length: seg + 1 }, (_, i): Point => {
    const f = Math.PI * (1.5 - (0.5 * i) / seg);
    return [cx + sx * (R + R * Math.cos(f)), cz + sz * (R + R * Math.sin(f))];
  });
  fanFlat(g, [[cx, cz], ...rim], m, y);
}
