import {
  copyFile,
  link,
  lstat,
  mkdir,
  open,
  readdir,
  readFile,
  rename,
  rm,
  writeFile,
} from 'node:fs/promises';
import { dirname, join } from 'node:path';

/**
 * The installed game folder is never changed in place. A complete new one is made beside it and takes its place by
 * renaming, so whatever stops the shell, the next start finds either the old folder or the new one.
 */
export async function replaceFolder(folder: string, build: (fresh: string) => Promise<void>): Promise<void> {
  const { fresh, old } = besides(folder);
  await settleFolder(folder);
  try {
    await mkdir(dirname(folder), { recursive: true });
    await build(fresh);
    await flush(fresh);
    const replaces = await exists(folder);
    if (replaces) await rename(folder, old);
    try {
      await rename(fresh, folder);
    } catch (error) {
      if (replaces) await rename(old, folder);
      throw error;
    }
  } finally {
    await rm(fresh, { recursive: true, force: true });
  }
  // The new folder stands already; what is left of the old one goes at the next start at the latest.
  await rm(old, { recursive: true, force: true }).catch(() => {});
}

/** Finishes a replacement that was cut off between its two renames, and clears what an earlier cut left. */
export async function settleFolder(folder: string): Promise<void> {
  const { fresh, old } = besides(folder);
  if (!(await exists(folder)) && (await exists(old))) {
    await rename((await exists(fresh)) ? fresh : old, folder);
  }
  await rm(fresh, { recursive: true, force: true });
  await rm(old, { recursive: true, force: true });
}

/** A copy with the rights of new files: what was shipped may be read-only, and patches have to change it. */
export async function copyFolder(from: string, to: string): Promise<void> {
  await eachFile(from, to, async (source, target) => writeFile(target, await readFile(source)));
}

/** A copy that shares the files' contents where the disk can: never write into its files, replace them. */
export async function shareFolder(from: string, to: string): Promise<void> {
  await eachFile(from, to, (source, target) => link(source, target).catch(() => copyFile(source, target)));
}

async function eachFile(
  from: string,
  to: string,
  copy: (source: string, target: string) => Promise<void>,
): Promise<void> {
  await mkdir(to, { recursive: true });
  for (const entry of await readdir(from, { withFileTypes: true })) {
    const [source, target] = [join(from, entry.name), join(to, entry.name)];
    await (entry.isDirectory() ? eachFile(source, target, copy) : copy(source, target));
  }
}

/** Writes a new file in the place of an old one. */
export async function replaceFile(path: string, content: string | Uint8Array): Promise<void> {
  await mkdir(dirname(path), { recursive: true });
  await rm(path, { force: true });
  await writeFile(path, content);
}

export async function readText(path: string): Promise<string | null> {
  return readFile(path, 'utf8').catch(() => null);
}

function besides(folder: string) {
  return { fresh: `${folder}.new`, old: `${folder}.old` };
}

async function exists(path: string): Promise<boolean> {
  return lstat(path).then(
    () => true,
    () => false,
  );
}

/** Without this a power cut after the renaming could leave empty files in the new folder. */
async function flush(folder: string): Promise<void> {
  // Only Windows asks for the right to write; elsewhere read-only files are flushed too.
  const flags = process.platform === 'win32' ? 'r+' : 'r';
  for (const entry of await readdir(folder, { withFileTypes: true, recursive: true })) {
    if (!entry.isFile()) continue;
    const file = await open(join(entry.parentPath, entry.name), flags);
    await file.sync().finally(() => file.close());
  }
}
