import { clamp } from '../sim/math';

/** Volume of a source at a distance: full up to `refDist`, silent from `maxDist` on (metres). */
export function distanceGain(distance: number, refDist: number, maxDist: number): number {
  const gain = distance <= refDist ? 1 : refDist / (refDist + 1.2 * (distance - refDist));
  if (distance <= 0.8 * maxDist) return gain;
  return gain * Math.max(0, (maxDist - distance) / (0.2 * maxDist));
}

/**
 * Stereo place of a source at (dx, dz) from the listener, −0.9 left to 0.9 right: nearly central close by and
 * never in one ear alone. At yaw 0 the listener looks towards −z and has +x at the right.
 */
export function stereoPan(dx: number, dz: number, yaw: number, panNear: number): number {
  const distance = Math.hypot(dx, dz);
  if (distance <= 0.001) return 0;
  const side = (dx * Math.cos(yaw) - dz * Math.sin(yaw)) / distance;
  const width = 0.2 + (0.8 * distance) / (distance + panNear);
  return clamp(0.9 * side * width, -1, 1);
}

/** The part of a buffer that repeats, in frames: from `start` up to `end`, its last `fade` frames crossfaded. */
export interface LoopSection {
  start: number;
  end: number;
  fade: number;
}

/** Times in seconds; a length of 0 goes to the end. A fade of 0 frames is a hard jump from end to start. */
export function loopSection(
  frames: number,
  sampleRate: number,
  start: number,
  length: number,
  crossfade: number,
): LoopSection {
  const first = clamp(Math.round(start * sampleRate), 0, Math.max(0, frames - 2));
  const end = length > 0 ? Math.min(frames, first + Math.round(length * sampleRate)) : frames;
  const fade = Math.min(Math.round(crossfade * sampleRate), Math.floor((end - first) / 2));
  return { start: first, end, fade: fade < 2 || end - first < 4 ? 0 : fade };
}

/**
 * One channel of a loop without a seam: the section's last frames fade out over its first ones with constant
 * power, so the last frame of the result is followed by the frame that stood behind it in the source.
 */
export function crossfadeLoop(
  source: Float32Array,
  { start, end, fade }: LoopSection,
): Float32Array<ArrayBuffer> {
  const length = end - start - fade;
  const loop = new Float32Array(source.subarray(start, start + length));
  for (let i = 0; i < fade; i++) {
    const phase = (((i + 0.5) / fade) * Math.PI) / 2;
    loop[i] = loop[i] * Math.sin(phase) + source[start + length + i] * Math.cos(phase);
  }
  return loop;
}

/** Where in a loop of `length` seconds playback begins; a negative `seek` counts back from its end. */
export function seekInLoop(length: number, seek: number): number {
  return seek < 0 ? Math.max(0, length + seek) : Math.min(seek, Math.max(0, length - 0.01));
}

/** Address of a sound file named by an entry; nothing when the path leaves the game folder. */
export function soundUrl(path: string, page: string): string | undefined {
  const folder = new URL('.', page);
  let file: URL;
  let steps: string[];
  try {
    file = new URL(path, folder);
    // An encoded separator hides a step upwards from the address, but not from whoever opens the file.
    steps = decodeURIComponent(file.pathname).split(/[/\\]/);
  } catch {
    return undefined;
  }
  const inside =
    file.protocol === folder.protocol &&
    file.host === folder.host &&
    file.pathname.startsWith(folder.pathname);
  return inside && !steps.includes('..') ? file.href : undefined;
}
