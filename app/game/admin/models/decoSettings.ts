import type { CamoPattern } from '../../models/types';
import type { BrushForm, DecoForm } from './decals';

/** Settings of stamp, brush and pattern. */
export interface Decoration {
  /** Clicks on the model decorate instead of choosing. */
  on: boolean;
  mode: 'stamp' | 'brush' | 'pattern';
  form: DecoForm;
  /** Of stamp, blob and pattern cell, m. */
  size: number;
  small: boolean | undefined;
  /** Degrees on the face. */
  roll: number;
  color: string;
  brush: BrushForm;
  vary: number;
  /** Between blobs, as a share of the size. */
  gap: number;
  oneColor: boolean;
  pattern: CamoPattern | 'none';
  density: number;
  layer: number;
  /** Two to six; the first is the ground. */
  palette: readonly string[];
}

export const PALETTES: Readonly<Record<string, readonly string[]>> = {
  Woodland: ['#5b6b3a', '#3d4a26', '#7a6a45', '#221f18'],
  Wüste: ['#c2a878', '#a88b5c', '#8a7048', '#d9c9a0'],
  Schnee: ['#e6eaee', '#b9c3cc', '#8e9aa6', '#cfd6dc'],
  'Urban grau': ['#6d7075', '#4a4d52', '#2e3034', '#8f9398'],
  Dschungel: ['#2e4a22', '#1c3014', '#5a7a34', '#0f1a0c'],
  Schwarz: ['#1a1c1f', '#2b2e33', '#101113', '#3a3e44'],
  Tiger: ['#c9701f', '#1a1209', '#e3a15a'],
  'Rot/Weiß': ['#d9382f', '#f2f2f2', '#8c1f1a'],
};

export const FIRST_DECORATION: Decoration = {
  ...{ on: false, mode: 'stamp', form: 'circle', size: 0.04, small: undefined, roll: 0, color: '#d9382f' },
  ...{ brush: 'blob', vary: 0.4, gap: 0.6, oneColor: false, pattern: 'blob', density: 1, layer: 0 },
  palette: PALETTES.Woodland,
};

/** A newly loaded entry: the tool is off, and its size suits the model. */
export function resetDecoration(deco: Decoration, small: boolean): void {
  deco.on = false;
  if (deco.small !== small) deco.size = small ? 0.02 : 0.06;
  deco.small = small;
}
