import { createPublicKey, verify } from 'node:crypto';
import { isAbsolute, relative, resolve, sep } from 'node:path';
import { buffer } from 'node:stream/consumers';
import { crc32 } from 'node:zlib';
import { fromBufferPromise, getFileNameLowLevel } from 'yauzl';

export interface Patch {
  /** Paths relative to the game folder, with everything in them. */
  remove: string[];
  write: { path: string; content: Buffer }[];
}

const DELETE_LIST = '_delete.txt';

/** What a signature covers: an old archive can't be passed off as a newer version. */
export function signedBytes(version: string, archive: Uint8Array): Buffer {
  return Buffer.concat([Buffer.from(`muralyx ${version}\n`), archive]);
}

/** `signature` is Base64 text, `publicKey` a PEM text. */
export function isSigned(
  version: string,
  archive: Uint8Array,
  signature: string,
  publicKey: string,
): boolean {
  const bytes = Buffer.from(signature, 'base64');
  return verify(null, signedBytes(version, archive), createPublicKey(publicKey), bytes);
}

class BadPath extends Error {}

/** Reads the whole archive and tests every path against the game folder; changes nothing. */
export async function readPatch(archive: Buffer, folder: string): Promise<Patch> {
  try {
    return await readEntries(archive, folder);
  } catch (error) {
    if (error instanceof BadPath) throw error;
    throw new Error('The update archive is damaged', { cause: error });
  }
}

async function readEntries(archive: Buffer, folder: string): Promise<Patch> {
  const patch: Patch = { remove: [], write: [] };
  // Names are decoded here, so that a bad path is reported as it is written in the archive.
  const zip = await fromBufferPromise(archive, { lazyEntries: true, decodeStrings: false });
  for await (const entry of zip.eachEntry()) {
    const name = getFileNameLowLevel(entry.generalPurposeBitFlag, entry.fileNameRaw, entry.extraFields, true);
    if (/[/\\]$/.test(name)) continue;
    const isList = name === DELETE_LIST;
    const path = isList ? '' : pathInside(folder, name);
    const content = await buffer(await zip.openReadStreamPromise(entry));
    if (crc32(content) !== entry.crc32) throw new Error(`Wrong checksum: ${name}`);
    if (isList) patch.remove.push(...listedPaths(content.toString('utf8'), folder));
    else patch.write.push({ path, content });
  }
  return patch;
}

function listedPaths(list: string, folder: string): string[] {
  const lines = list.split('\n').map((line) => line.trim());
  return lines.filter((line) => line !== '').map((line) => pathInside(folder, line));
}

function pathInside(folder: string, written: string): string {
  // Archives packed on Windows may separate with backslashes; they mean the same everywhere.
  const path = relative(folder, resolve(folder, written.replaceAll('\\', '/')));
  const climbs = path === '' || path === '..' || path.startsWith(`..${sep}`) || isAbsolute(path);
  if (climbs) throw new BadPath(`Invalid path in patch: ${written}`);
  return path;
}
