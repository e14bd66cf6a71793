import { ExtrudeGeometry, Group, type Material, Matrix4, Shape, Vector2 } from 'three';
import { put } from '../../primitives';

export type Outline = readonly (readonly [number, number])[];

/** An outline in the x-y plane, extruded `th` along z and centred on z = 0. */
function extruded(outline: Outline, th: number): ExtrudeGeometry {
  const shape = new Shape(outline.map(([across, y]) => new Vector2(across, y)));
  const geometry = new ExtrudeGeometry(shape, { depth: th, bevelEnabled: false });
  geometry.translate(0, 0, -th / 2);
  return geometry;
}

/** Adds a plate standing across z: outline of (x, y) points, `th` thick along z. */
export function plate(g: Group, outline: Outline, th: number, m: Material) {
  return put(g, extruded(outline, th), m);
}

/** Adds a prism across x: outline of (z, y) points, `th` thick and centred on `x`. */
export function prism(g: Group, outline: Outline, th: number, m: Material, x: number) {
  return put(g, extruded(outline, th).rotateY(-Math.PI / 2), m, x);
}

/** Outline of a gable wall for a span and a rise; it reaches 0.4 m down into the wall beneath. */
export function gableOutline(span: number, rise: number, oy = 0): Outline {
  const e = span / 2 + 0.15;
  return [
    [-e, oy - 0.4],
    [e, oy - 0.4],
    [e, oy - 0.1],
    [0, oy + rise - 0.12],
    [-e, oy - 0.1],
  ];
}

/**
 * Adds a part turned by `ry` and standing at x, z, its pieces as direct members of `g`: they merge
 * with the rest of the building.
 */
export function bake(g: Group, build: (part: Group) => void, x: number, z: number, ry = 0): void {
  const part = new Group();
  build(part);
  const place = new Matrix4().makeRotationY(ry).setPosition(x, 0, z);
  for (const piece of [...part.children]) {
    piece.applyMatrix4(place);
    g.add(piece);
  }
}
