import { MARKER_CAP } from '../../paint/StrokeCodec';
import { clamp } from '../../sim/math';

/** What the studio draws with. Sizes are nozzle or tip radii in mm. */
export interface Tool {
  id: 'marker' | 'fine' | 'medium' | 'fat' | 'calli';
  name: string;
  /** On the button. */
  label: string;
  /** Cap index of its strokes: paint on a sticker looks like paint on a wall. */
  cap: number;
  size: number;
  min: number;
  max: number;
  flow: number;
  /** To the paper, cm. A marker's lies beyond that of any drip. */
  distance: number;
  hint: string;
}

export const TOOLS: readonly Tool[] = [
  {
    ...{ id: 'marker', name: 'Marker', label: 'Marker', cap: MARKER_CAP },
    ...{ size: 6, min: 2, max: 40, flow: 255, distance: 255 },
    hint: 'Solid ink, like a felt-tip pen',
  },
  {
    ...{ id: 'fine', name: 'Fine Cap', label: 'Fine', cap: 0 },
    ...{ size: 3, min: 1, max: 10, flow: 210, distance: 12 },
    hint: 'Thin lines and details',
  },
  {
    ...{ id: 'medium', name: 'Medium Cap', label: 'Medium', cap: 1 },
    ...{ size: 8, min: 3, max: 20, flow: 210, distance: 12 },
    hint: 'All-rounder',
  },
  {
    ...{ id: 'fat', name: 'Fat Cap', label: 'Fat', cap: 2 },
    ...{ size: 20, min: 8, max: 50, flow: 210, distance: 12 },
    hint: 'Wide jet for filling',
  },
  {
    ...{ id: 'calli', name: 'Calligraphy', label: 'Calli', cap: 3 },
    ...{ size: 8, min: 2, max: 40, flow: 230, distance: 3 },
    hint: 'Flat nib - set the nib width with Brush size',
  },
];

export const COLORS: readonly string[] = [
  '#121214',
  '#f5f5f0',
  '#dc2626',
  '#f58214',
  '#fad61e',
  '#28aa46',
  '#1ebedc',
  '#2850dc',
  '#8c3cc8',
  '#f050a0',
];

/** Designs from before sizes existed are drawn on 1 m. */
export const isOld = (edge: number): boolean => edge > 0.5;

/** The largest brush for a sticker: a fifth of its edge. */
export function brushMax({ min, max }: Tool, edge: number): number {
  return isOld(edge) ? max : clamp(Math.round(edge * 200), min, max);
}
