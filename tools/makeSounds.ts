/**
 * Synthesises the shipped sounds and writes them as Ogg Vorbis:
 *   npx tsx tools/makeSounds.ts [name …]
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createOggEncoder } from 'wasm-media-encoders';
import { SOUNDS } from './sounds';
import { RATE, type Samples } from './sounds/dsp';

const folder = join(import.meta.dirname, '../app/game/public/sounds');
const names = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(SOUNDS);
const encoder = await createOggEncoder();
mkdirSync(folder, { recursive: true });
for (const name of names) {
  const recipe = SOUNDS[name];
  if (!recipe) throw new Error(`No sound is called ${name}`);
  const path = join(folder, `${name}.ogg`);
  const file = encode(recipe(), existsSync(path) ? streamNumber(readFileSync(path)) : undefined);
  writeFileSync(path, file);
  console.log(`${name}.ogg ${Math.ceil(file.length / 1024)} KB`);
}

/** An Ogg stream has a random number: a file that keeps its own changes only with its sound. */
function streamNumber(file: Buffer): number {
  return file.readInt32LE(14);
}

function encode(channels: Samples[], oggSerialNo?: number): Buffer {
  encoder.configure({
    sampleRate: RATE,
    channels: channels.length === 2 ? 2 : 1,
    vbrQuality: 4,
    oggSerialNo,
  });
  // The encoder hands out its own memory, which the next call overwrites.
  const start = Buffer.from(encoder.encode(channels as [Samples] | [Samples, Samples]));
  return Buffer.concat([start, Buffer.from(encoder.finalize())]);
}
