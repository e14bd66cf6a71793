/*
 * Turns the address a page asks for into a path below one folder and reads that file whole, with a
 * content type chosen by its extension.
 */
import { readFile } from 'node:fs/promises';
import { extname, join, normalize, sep } from 'node:path';

const TYPES = new Map([
  ['.html', 'text/html; charset=utf-8'],
  ['.js', 'text/javascript; charset=utf-8'],
  ['.mjs', 'text/javascript; charset=utf-8'],
  ['.css', 'text/css; charset=utf-8'],
  ['.json', 'application/json'],
  ['.svg', 'image/svg+xml'],
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.webp', 'image/webp'],
  ['.ico', 'image/x-icon'],
  ['.woff2', 'font/woff2'],
  ['.ogg', 'audio/ogg'],
  ['.mp3', 'audio/mpeg'],
  ['.wav', 'audio/wav'],
  ['.wasm', 'application/wasm'],
]);

export interface PageFile {
  type: string;
  body: Buffer;
}

/** The file of the folder that a page's address names; null when there is none. */
export async function readPageFile(folder: string, address: string): Promise<PageFile | null> {
  try {
    // Decoding comes before normalize so that encoded steps upwards are resolved too: with the
    // folder /app/page, `/..%2Fkey.txt` becomes /app/key.txt and gives null below.
    const path = normalize(join(folder, decodeURIComponent(new URL(address).pathname)));
    // The separator keeps a neighbour such as /app/page2 out. The folder must come normalised and
    // without one at its end, or no path matches.
    if (!path.startsWith(folder + sep)) return null;
    return { type: TYPES.get(extname(path)) ?? 'application/octet-stream', body: await readFile(path) };
  } catch {
    return null;
  }
}
