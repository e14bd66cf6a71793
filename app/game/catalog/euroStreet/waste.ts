import type { Group, Material } from 'three';
import { M } from '../euroBuildings/materials';
import { entriesOf, rot, wheelAt } from '../kitFrame';
import { oBox, oCyl, oIco, om } from '../primitives';
import type { CatalogEntry } from '../types';

/** Bins in their fixed order: residual waste, paper, organic waste, recyclables. */
const T4 = [0x5f6368, 0x2f5f9a, 0x6b4a30, 0xe2b72f].map(om);

/** Wheelie bin of 240 litres, its grip at the back. */
function tonne(g: Group, x: number, z: number, body: Material, lid: Material): void {
  oCyl(g, 0.29, 0.24, 0.95, body, x, 0.55, z);
  oCyl(g, 0.31, 0.31, 0.06, lid, x, 1.04, z);
  oBox(g, 0.34, 0.04, 0.05, lid, x, 1.04, z - 0.32);
  for (const s of [-0.24, 0.24]) wheelAt(g, 0.08, 0.04, M.black, x + s, 0.08, z - 0.12, 'x', 8);
}

function binRow(g: Group, xs: readonly number[], z: number): void {
  for (const [i, x] of xs.entries()) tonne(g, x, z, T4[i], i === 0 ? M.greyD : T4[i]);
}

/** Round bottle bank. */
function iglu(colour: number): CatalogEntry['build'] {
  const body = om(colour);
  return (g) => {
    oCyl(g, 0.85, 0.85, 0.75, body, 0, 0.375, 0, 12);
    oIco(g, 0.85, body, 0, 0.75, 0, 1, 0.8, 1);
    oBox(g, 0.4, 0.16, 0.1, M.black, 0, 1.0, 0.8);
    oCyl(g, 0.86, 0.86, 0.08, M.greyD, 0, 0.04, 0, 12);
  };
}

/** Waste container of 1100 litres. */
function cont1100(colour: number): CatalogEntry['build'] {
  const body = om(colour);
  return (g) => {
    oBox(g, 1.37, 0.95, 1.07, body, 0, 0.7, 0);
    for (const s of [-1, 1]) rot(oBox(g, 0.68, 0.05, 1.12, body, 0.34 * s, 1.2, 0), 0, 0, -0.08 * s);
    oBox(g, 1.2, 0.05, 0.05, M.chrome, 0, 1.0, -0.56);
    for (const x of [-0.6, 0.6]) {
      for (const z of [-0.4, 0.4]) wheelAt(g, 0.1, 0.06, M.black, x, 0.12, z, 'x', 8);
    }
  };
}

const waste = entriesOf('Stadt', { nomap: true });

export const WASTE: readonly CatalogEntry[] = [
  waste('eu_tonnen', 'Mülltonnen 4er-Standplatz', 1.6, (g) => binRow(g, [-1.05, -0.35, 0.35, 1.05], 0)),
  waste('eu_muellplatz', 'Müllplatz mit Einhausung', 2, (g) => {
    oBox(g, 3.4, 0.05, 2.0, M.concreteD, 0, 0.025, 0);
    oBox(g, 3.2, 1.5, 0.1, M.woodD, 0, 0.8, -0.85);
    for (let i = 0; i < 8; i++) oBox(g, 0.03, 1.5, 0.04, M.wood, -1.4 + 0.4 * i, 0.8, -0.78);
    for (const x of [-1.55, 1.55]) oBox(g, 0.1, 1.5, 1.8, M.woodD, x, 0.8, 0);
    oBox(g, 3.4, 0.1, 2.0, M.green, 0, 1.6, 0);
    for (const x of [-1.6, 1.6]) oBox(g, 0.1, 1.6, 0.1, M.steelD, x, 0.8, 0.94);
    binRow(g, [-0.95, -0.32, 0.32, 0.95], -0.3);
  }),
  waste('eu_glas_gruen', 'Altglascontainer grün', 1, iglu(0x2e7d4f)),
  waste('eu_glas_weiss', 'Altglascontainer weiß', 1, iglu(0xe8e8e0)),
  waste('eu_glas_braun', 'Altglascontainer braun', 1, iglu(0x7a4a2a)),
  waste('eu_container_1100', 'Müllcontainer 1100 l (grau)', 1, cont1100(0x5d6168)),
  waste('eu_container_blau', 'Müllcontainer 1100 l (blau, Papier)', 1, cont1100(0x2f5f9a)),
];
