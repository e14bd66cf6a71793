import { newLayer, type SoundDef, type SoundLayer } from '../../audio/catalog';
import { clamp } from '../../sim/math';

/** Layers that a sound may have. */
export const MAXL = 8;
/** The shortest clip, s. */
const SHORTEST = 0.02;
/** A clip is not split closer to its ends, s. */
const SPLIT_MARGIN = 0.03;
/** A length this close to the end of the file means "to the end", s. */
const TO_THE_END = 0.005;

/** Duration of a decoded file in seconds; undefined: not decoded. */
export type DurationOf = (file: string) => number | undefined;

const round = (value: number) => Math.round(value * 1000) / 1000;

/** How long a section of a file sounds, s. */
export function sectionLength(start: number, dur: number, duration: number): number {
  const available = Math.max(0.01, duration - start);
  return dur > 0 ? Math.min(dur, available) : available;
}

export function clipLen({ file, start, dur }: SoundLayer, durationOf: DurationOf): number {
  const duration = durationOf(file);
  if (duration === undefined) return dur > 0 ? dur : 1;
  return sectionLength(start, dur, duration);
}

export function totalLen(layers: readonly SoundLayer[], durationOf: DurationOf): number {
  return Math.max(1, ...layers.map((layer) => layer.offset + clipLen(layer, durationOf)));
}

/** One pass of an entry in the file's own speed, s; undefined while a file is missing. */
export function lenOfDef({ layers, file, start, dur }: SoundDef, durationOf: DurationOf): number | undefined {
  const lengths = layers?.length
    ? layers.map((layer) => {
        const duration = durationOf(layer.file);
        return duration === undefined
          ? Number.NaN
          : layer.offset + sectionLength(layer.start, layer.dur, duration);
      })
    : [sectionLength(start, dur, durationOf([file].flat()[0] ?? '') ?? Number.NaN)];
  const length = Math.max(...lengths);
  return Number.isNaN(length) ? undefined : length;
}

/** What a drag on the timeline knows since its press. */
export interface ClipGrip {
  layer: SoundLayer;
  length: number;
  /** File behind the clip's start, s. */
  room: number;
  /** Starts and ends of the other clips, and 0. */
  edges: readonly number[];
}

export type ClipDrag = 'move' | 'left' | 'right' | 'fadeIn' | 'fadeOut';

export interface Snapping {
  /** s; 0: none. */
  grid: number;
  /** How near an edge draws, s. */
  pull: number;
  /** Alt: nothing snaps. */
  free: boolean;
}

export function gripOf(layers: readonly SoundLayer[], at: number, durationOf: DurationOf): ClipGrip {
  const layer = layers[at];
  const duration = durationOf(layer.file);
  return {
    layer,
    length: clipLen(layer, durationOf),
    room: duration === undefined ? Number.POSITIVE_INFINITY : duration - layer.start,
    edges: [
      0,
      ...layers
        .filter((_, i) => i !== at)
        .flatMap((other) => [other.offset, other.offset + clipLen(other, durationOf)]),
    ],
  };
}

/** The layer after its clip, an edge or a fade was dragged by `by` seconds since the press. */
export function draggedClip(grip: ClipGrip, drag: ClipDrag, by: number, snapping: Snapping): SoundLayer {
  const { layer, length, room } = grip;
  const { offset, start, dur, fadeIn, fadeOut } = layer;
  switch (drag) {
    case 'move':
      return { ...layer, offset: round(movedTo(grip, Math.max(0, offset + by), snapping)) };
    case 'left': {
      const wanted = edgeAt(grip, offset + by, snapping) - offset;
      const cut = Math.min(Math.max(wanted, -start, -offset), length - SHORTEST);
      const left = dur > 0 ? round(length - cut) : 0;
      return { ...layer, offset: round(offset + cut), start: round(start + cut), dur: left };
    }
    case 'right': {
      const wanted = edgeAt(grip, offset + length + by, snapping) - offset;
      const kept = clamp(wanted, SHORTEST, room);
      return { ...layer, dur: kept >= room - TO_THE_END ? 0 : round(kept) };
    }
    case 'fadeIn':
      return { ...layer, fadeIn: round(clamp(fadeIn + by, 0, Math.max(0, length - fadeOut))) };
    case 'fadeOut':
      return { ...layer, fadeOut: round(clamp(fadeOut - by, 0, Math.max(0, length - fadeIn))) };
  }
}

function nearestEdge({ edges }: ClipGrip, time: number, { pull }: Snapping): number | undefined {
  let nearest: number | undefined;
  for (const edge of edges) {
    const distance = Math.abs(edge - time);
    if (distance < pull && (nearest === undefined || distance < Math.abs(nearest - time))) nearest = edge;
  }
  return nearest;
}

const onGrid = (time: number, grid: number) => (grid > 0 ? Math.round(time / grid) * grid : time);

function edgeAt(grip: ClipGrip, time: number, snapping: Snapping): number {
  return snapping.free ? time : (nearestEdge(grip, time, snapping) ?? onGrid(time, snapping.grid));
}

function movedTo(grip: ClipGrip, offset: number, snapping: Snapping): number {
  if (snapping.free) return offset;
  const end = offset + grip.length;
  const atStart = nearestEdge(grip, offset, snapping);
  const atEnd = nearestEdge(grip, end, snapping);
  if (atStart === undefined && atEnd === undefined) return onGrid(offset, snapping.grid);
  const byStart = Math.abs((atStart ?? Number.POSITIVE_INFINITY) - offset);
  const byEnd = Math.abs((atEnd ?? Number.POSITIVE_INFINITY) - end);
  return Math.max(0, byStart <= byEnd ? atStart! : atEnd! - grip.length);
}

/** The two halves of a clip, split `at` seconds behind its start; undefined: too close to an end. */
export function splitClip(
  layer: SoundLayer,
  length: number,
  at: number,
  grid: number,
): [SoundLayer, SoundLayer] | undefined {
  const inside = (time: number) => time >= SPLIT_MARGIN && time <= length - SPLIT_MARGIN;
  const snapped = onGrid(at, grid);
  const cut = inside(snapped) ? snapped : at;
  if (!inside(cut)) return undefined;
  const { offset, start, dur } = layer;
  return [
    { ...layer, dur: round(cut), fadeOut: 0 },
    {
      ...layer,
      offset: round(offset + cut),
      start: round(start + cut),
      dur: dur > 0 ? round(length - cut) : 0,
      fadeIn: 0,
    },
  ];
}

/** Each clip begins where the one before it ends. */
export function inARow(layers: readonly SoundLayer[], durationOf: DurationOf): SoundLayer[] {
  let offset = 0;
  return layers.map((layer) => {
    const placed = { ...layer, offset: round(offset) };
    offset += clipLen(layer, durationOf);
    return placed;
  });
}

/** The files of an entry become clips that sound together. */
export function toLayers(def: SoundDef, files: readonly string[]): SoundDef {
  const { start, dur, fadeIn, fadeOut } = def;
  const layers = files
    .slice(0, MAXL)
    .map((file, i) => ({ ...newLayer(file), ...(i === 0 ? { start, dur, fadeIn, fadeOut } : {}) }));
  return { ...def, layers, start: 0, dur: 0, fadeIn: 0, fadeOut: 0 };
}

/** The first clip becomes the whole sound; without clips the entry's own file plays on. */
export function toOneFile(def: SoundDef): SoundDef {
  const first = def.layers?.[0];
  if (!first) return { ...def, layers: null };
  const { file, start, dur, fadeIn, fadeOut, volume } = first;
  return { ...def, file, start, dur, fadeIn, fadeOut, volume: round(def.volume * volume), layers: null };
}
