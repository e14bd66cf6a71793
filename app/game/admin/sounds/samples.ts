import { clamp } from '../../sim/math';

/** Frames that share one pair of extremes. */
const BLOCK = 64;
/** How far from a time a crossing is looked for, s. */
const WINDOW = 0.03;

const extremes = new WeakMap<AudioBuffer, { low: Float32Array; high: Float32Array }>();

/** Lowest and highest sample of each block, found once for each file. */
function blocksOf(buffer: AudioBuffer) {
  const known = extremes.get(buffer);
  if (known) return known;
  const samples = buffer.getChannelData(0);
  const count = Math.ceil(samples.length / BLOCK);
  const blocks = { low: new Float32Array(count), high: new Float32Array(count) };
  for (let i = 0; i < samples.length; i++) {
    const block = Math.floor(i / BLOCK);
    blocks.low[block] = Math.min(blocks.low[block], samples[i]);
    blocks.high[block] = Math.max(blocks.high[block], samples[i]);
  }
  extremes.set(buffer, blocks);
  return blocks;
}

/** Draws the file from `from` to `to` seconds as bars, one for each column; heights by `scale` px for a full sample. */
export function drawBars(
  brush: CanvasRenderingContext2D,
  buffer: AudioBuffer,
  {
    from,
    to,
    width,
    middle,
    scale,
  }: { from: number; to: number; width: number; middle: number; scale: number },
): void {
  const { low, high } = blocksOf(buffer);
  const blocks = buffer.sampleRate / BLOCK;
  const perColumn = ((to - from) * blocks) / width;
  for (let x = 0; x < width; x++) {
    const first = Math.floor(from * blocks + x * perColumn);
    const last = Math.max(first + 1, Math.floor(from * blocks + (x + 1) * perColumn));
    let bottom = 0;
    let top = 0;
    for (let i = first; i < last && i < low.length; i++) {
      bottom = Math.min(bottom, low[i]);
      top = Math.max(top, high[i]);
    }
    brush.fillRect(x, middle - top * scale, 1, Math.max(1, (top - bottom) * scale));
  }
}

/**
 * The nearest time at which the wave rises through zero, in seconds; undefined: none within the window. A section that
 * begins and ends there doesn't click.
 */
export function zeroNear(buffer: AudioBuffer, time: number, window = WINDOW): number | undefined {
  const samples = buffer.getChannelData(0);
  const centre = Math.round(time * buffer.sampleRate);
  const reach = Math.round(window * buffer.sampleRate);
  const rises = (i: number) => i > 0 && i < samples.length && samples[i - 1] <= 0 && samples[i] > 0;
  for (let distance = 0; distance <= reach; distance++) {
    if (rises(centre - distance)) return (centre - distance) / buffer.sampleRate;
    if (rises(centre + distance)) return (centre + distance) / buffer.sampleRate;
  }
  return undefined;
}

/** A part of a file; a length of 0 goes to its end. */
export interface Section {
  start: number;
  dur: number;
}

export function sectionOf({ start, dur }: Section, duration: number): { from: number; to: number } {
  const from = clamp(start, 0, duration);
  return { from, to: dur > 0 ? Math.min(duration, from + dur) : duration };
}

/** Which ends of a section lie on crossings. */
export type CrossedEnds = 'both' | 'start' | 'end' | 'none';

const round = (value: number) => Math.round(value * 1e6) / 1e6;

/** The section with its ends on crossings, as far as there are any near them. */
export function onCrossings(buffer: AudioBuffer, section: Section): { section: Section; moved: CrossedEnds } {
  const { from, to } = sectionOf(section, buffer.duration);
  const [start, end] = [zeroNear(buffer, from), zeroNear(buffer, to)];
  if (start === undefined && end === undefined) return { section, moved: 'none' };
  const length = (end ?? to) - (start ?? from);
  return {
    section: { start: round(start ?? from), dur: length > 0.05 ? round(length) : section.dur },
    moved: end === undefined ? 'start' : start === undefined ? 'end' : 'both',
  };
}

/** The section after its start or end line was dragged to `time`; the other line stays. */
export function draggedSection(
  buffer: AudioBuffer,
  section: Section,
  line: 'start' | 'end',
  time: number,
  free: boolean,
): Section {
  const { duration } = buffer;
  const { from, to } = sectionOf(section, duration);
  const wanted = clamp(time, 0, duration);
  // As far as it goes it takes in the whole file, whatever crossing is near.
  const isWhole = wanted === 0 || wanted === duration;
  const at = free || isWhole ? wanted : (zeroNear(buffer, wanted, 0.02) ?? wanted);
  const start = line === 'start' ? clamp(at, 0, Math.max(0, to - 0.02)) : from;
  const end = line === 'end' ? clamp(at, Math.min(duration, from + 0.02), duration) : to;
  return { start: round(start), dur: end >= duration - 0.0005 ? 0 : round(end - start) };
}
