/*
 * Keeps the installed game folder up to date, first from the folder shipped with the application,
 * then from signed archives on the update server. update reads the installed version, fetches the
 * server's list and takes the newer versions in ascending order: download, check the signature,
 * read the archive, then build a new folder that replaces the old one. Each archive is finished
 * before the next is fetched, so a failure keeps the versions already applied. The version.json
 * inside the folder is the sole record of where to go on.
 */
import { readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { isSigned, type Patch, readPatch } from './archive';
import type { Progress } from './bridges';
import { download } from './download';
import { copyFolder, putFile, replaceFolder, settleFolder } from './gameFolder';
import { parseJson } from './json';

export interface UpdateOptions {
  /** PEM text of the key that the maker's archives are signed for. */
  publicKey: string;
  /** Longest wait for a first and for a further byte of a transfer, ms. */
  silence?: number;
}

/**
 * Longest waits for an answer to begin, ms; a shorter silence lowers them too.
 */
const INDEX_WAIT = 8_000;
const ARCHIVE_WAIT = 15_000;
const SILENCE = 60_000;
/** Largest files that an update server may send, bytes. */
const MOST_LIST = 1e6;
const MOST_ARCHIVE = 1e9;
const MOST_SIGNATURE = 1e4;

/** Players get only versions of this form. */
export function isVersion(text: string): boolean {
  // Turns away "1.1" and "latest", for example.
  return /^\d+\.\d+\.\d+$/.test(text);
}

/** Compares two versions by their first three numbers: negative, 0 or positive. */
export function cmp(a: string, b: string): number {
  const [left, right] = [a, b].map((version) => version.split('.').map(Number));
  for (let i = 0; i < 3; i++) {
    // A missing or non-numeric part counts as 0, so 1.x.3 is compared as 1.0.3 and comes before
    // 1.0.4.
    const difference = (left[i] || 0) - (right[i] || 0);
    if (difference !== 0) return difference;
  }
  return 0;
}

/**
 * Null stands for a missing folder, unreadable JSON and a version that isn't text alike.
 */
export async function readVersion(folder: string): Promise<string | null> {
  try {
    const { version } = parseJson(await readFile(join(folder, 'version.json')));
    return typeof version === 'string' ? version : null;
  } catch {
    return null;
  }
}

/** Installs the shipped game folder when nothing is installed or the installed one is older. */
export async function ensureInstalled(shippedFolder: string, folder: string): Promise<string | null> {
  // Must come before the versions are read, as a crash may have left the folder half replaced.
  await settleFolder(folder);
  const [shipped, installed] = [await readVersion(shippedFolder), await readVersion(folder)];
  // An unreadable shipped version never replaces an installed game that has a readable one.
  if (installed === null || (shipped !== null && cmp(shipped, installed) > 0)) {
    await replaceFolder(folder, (fresh) => copyFolder(shippedFolder, fresh));
  }
  return readVersion(folder);
}

/** Brings the installed folder to the server's newest version, one archive after another. */
export async function update(
  base: string,
  folder: string,
  onProgress: (progress: Progress) => void,
  { publicKey, silence = SILENCE }: UpdateOptions,
): Promise<{ version: string; applied: number }> {
  let current = await readVersion(folder);
  if (current === null) throw new Error('The installed game has no readable version');

  const todo = newerVersions(await fetchVersions(base, silence), current);
  for (const [i, version] of todo.entries()) {
    const url = `${base}/patches/${version}.zip`;
    const text = `Downloading update ${version} (${i + 1}/${todo.length}) ...`;
    // Spreads the bar evenly over the archives: half of the second of two gives (1 + 0.5) / 2, so
    // 75.
    const archive = await fetchPatchFile(url, MOST_ARCHIVE, silence, (share) =>
      onProgress({ text, pct: ((i + share) / todo.length) * 100 }),
    );
    const signature = await fetchPatchFile(`${url}.sig`, MOST_SIGNATURE, silence);
    // The version is part of what was signed, so an old archive offered under a newer number fails
    // here, before its content is read.
    if (!isSigned(version, archive, signature.toString('utf8'), publicKey)) {
      throw new Error(`Update ${version} is not signed by the maker`);
    }
    onProgress({ text: `Installing ${version} ...`, pct: ((i + 1) / todo.length) * 100 });
    // Read in full before anything is replaced, so a bad path or damaged archive leaves the game
    // as it was.
    const patch = await readPatch(archive, folder);
    await replaceFolder(folder, (fresh) => applyPatch(folder, fresh, patch, version));
    current = version;
  }
  return { version: current, applied: todo.length };
}

async function fetchVersions(base: string, silence: number): Promise<unknown[]> {
  const limits = { begin: Math.min(INDEX_WAIT, silence), silence, most: MOST_LIST };
  const answer = await download(`${base}/patches/index.json`, limits);
  if (!answer.ok) throw new Error(`Update server responded with ${answer.status}`);
  let versions: unknown;
  try {
    // An object without versions means nothing to offer; unreadable JSON becomes null and so fails
    // the check below.
    ({ versions = [] } = parseJson(answer.body));
  } catch {
    versions = null;
  }
  if (!Array.isArray(versions)) throw new Error('Update server sent an unreadable list of versions');
  return versions;
}

function newerVersions(versions: unknown[], current: string): string[] {
  const wellFormed = versions.filter(
    (version): version is string => typeof version === 'string' && isVersion(version),
  );
  // Drops duplicates and sorts by number, so that 1.0.9 is applied before 1.0.10.
  return [...new Set(wellFormed)].filter((version) => cmp(version, current) > 0).sort(cmp);
}

async function fetchPatchFile(
  url: string,
  most: number,
  silence: number,
  onShare?: (share: number) => void,
): Promise<Buffer> {
  const limits = { begin: Math.min(ARCHIVE_WAIT, silence), silence, most };
  const answer = await download(url, limits, onShare);
  if (!answer.ok) throw new Error(`Download failed (${answer.status})`);
  return answer.body;
}

/**
 * Works on the fresh copy and merely reads the installed folder. Removing comes before writing, so
 * a patch can clear models and still put a new models/car.json there. The version is written last
 * and so wins over a version.json from the patch.
 */
async function applyPatch(folder: string, fresh: string, patch: Patch, version: string): Promise<void> {
  await copyFolder(folder, fresh);
  for (const path of patch.remove) await rm(join(fresh, path), { recursive: true, force: true });
  for (const { path, content } of patch.write) await putFile(join(fresh, path), content);
  await putFile(join(fresh, 'version.json'), JSON.stringify({ version }));
}
