import { randomUUID } from 'node:crypto';
import { lstat, mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';

/** What is left beside the installed folder: unfinished new ones and old ones that have been replaced. */
const LEFTOVER = /^\.(new|old)-[\da-f-]{36}$/;
/** How long a folder may be held before it can't be renamed, ms. */
const HELD_TIME = 5000;
const HELD = new Set(['EPERM', 'EACCES', 'EBUSY']);

/**
 * The installed game folder is never changed in place. A complete new one is made beside it and takes its place by
 * renaming, so whatever stops the shell, the next start finds either the old folder or the new one.
 */
export async function replaceFolder(folder: string, build: (fresh: string) => Promise<void>): Promise<void> {
  await settleFolder(folder);
  const fresh = besides(folder, 'new');
  try {
    await mkdir(dirname(folder), { recursive: true });
    await build(fresh);
    await move(fresh, readyFor(folder));
  } finally {
    await discard(fresh);
  }
  await settleFolder(folder);
}

/** Puts a complete new folder in its place, also one that an earlier start didn't get to, and clears what is left. */
export async function settleFolder(folder: string): Promise<void> {
  if (await exists(readyFor(folder))) {
    await setAside(folder);
    await move(readyFor(folder), folder);
  }
  const neighbours = await readdir(dirname(folder)).catch(() => []);
  const name = basename(folder);
  for (const entry of neighbours) {
    const isOurs = entry.startsWith(name) && LEFTOVER.test(entry.slice(name.length));
    if (isOurs) await discard(join(dirname(folder), entry));
  }
}

/** Removes the folder, and what would take its place. */
export async function dropFolder(folder: string): Promise<void> {
  await setAside(folder, readyFor(folder));
  await setAside(folder);
  await settleFolder(folder);
}

/**
 * A copy with the rights of new files: what was shipped may be read-only, and patches have to change it. Links would
 * tie the folders together: Windows neither deletes nor changes a file that somebody holds under another name.
 */
export async function copyFolder(from: string, to: string): Promise<void> {
  for (const entry of await readdir(from, { withFileTypes: true })) {
    const [source, target] = [join(from, entry.name), join(to, entry.name)];
    await (entry.isDirectory() ? copyFolder(source, target) : putFile(target, await readFile(source)));
  }
}

/** Writes a file, and the folders on the way to it. */
export async function putFile(path: string, content: string | Uint8Array): Promise<void> {
  await mkdir(dirname(path), { recursive: true });
  // Otherwise a power cut after the renaming could leave an empty file in the new folder.
  await writeFile(path, content, { flush: true });
}

/** Only a complete folder ever has this name. */
function readyFor(folder: string): string {
  return `${folder}.ready`;
}

/** A name that is free, even where an earlier folder can't be deleted. */
function besides(folder: string, kind: 'new' | 'old'): string {
  return `${folder}.${kind}-${randomUUID()}`;
}

/** In one step, because a folder that is being deleted is no longer whole. */
async function setAside(folder: string, path = folder): Promise<void> {
  if (await exists(path)) await move(path, besides(folder, 'old'));
}

/** What can't be deleted, because it is in use or somebody else's, is in nobody's way and waits for the next start. */
async function discard(folder: string): Promise<void> {
  await rm(folder, { recursive: true, force: true }).catch(() => {});
}

/** Virus scanners read new files, and Windows doesn't rename a folder while somebody does. */
async function move(from: string, to: string): Promise<void> {
  const end = performance.now() + HELD_TIME;
  for (;;) {
    try {
      return await rename(from, to);
    } catch (error) {
      if (!HELD.has((error as NodeJS.ErrnoException).code ?? '') || performance.now() > end) throw error;
      await wait(100);
    }
  }
}

async function exists(path: string): Promise<boolean> {
  return lstat(path).then(
    () => true,
    () => false,
  );
}
