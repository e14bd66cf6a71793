import { spawnSync } from 'node:child_process';
import { chmodSync, copyFileSync, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { build } from 'vite';
import { copyFolder } from '../app/gameFolder';
import type { BuildSettings } from './buildSettings';
import { ROOT } from './steps';

const SHELL = 'muralyx.mjs';

export interface PackOptions extends BuildSettings {
  /** The built game page. */
  gameFolder?: string;
  outFolder?: string;
}

/**
 * Makes the folder that players get: the shell, the Node.js that runs it, the launcher and the game. It runs on
 * the kind of system that it was packed on. Returns the program to start.
 */
export async function pack(options: PackOptions): Promise<string> {
  const { outFolder = join(ROOT, 'dist/MURALYX') } = options;
  await packShell({ ...options, outFolder });
  addRuntime(outFolder);
  return addProgram(outFolder);
}

/** The same folder for a Node.js that is there already. Returns the script that it runs. */
export async function packShell({
  gameFolder = join(ROOT, 'dist/game'),
  outFolder,
  ...settings
}: PackOptions & { outFolder: string }): Promise<string> {
  rmSync(outFolder, { recursive: true, force: true });
  await bundleShell(outFolder, settings);
  await build({
    configFile: join(ROOT, 'app/launcher/vite.config.ts'),
    logLevel: 'warn',
    build: { outDir: join(outFolder, 'launcher') },
  });
  await copyFolder(gameFolder, join(outFolder, 'game'));
  writeFileSync(join(outFolder, 'game/version.json'), JSON.stringify({ version: settings.version }));
  copyFileSync(join(ROOT, 'app/icon.ico'), join(outFolder, 'icon.ico'));
  await copyVault(outFolder);
  return join(outFolder, SHELL);
}

async function bundleShell(outFolder: string, settings: BuildSettings): Promise<void> {
  const fixed = {
    MURALYX_SERVER: settings.server,
    MURALYX_DISCORD_ID: settings.discordId,
    MURALYX_PUBLIC_KEY: settings.publicKey,
  };
  await build({
    root: ROOT,
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    define: Object.fromEntries(
      Object.entries(fixed).map(([name, value]) => [`process.env.${name}`, JSON.stringify(value)]),
    ),
    ssr: { noExternal: true, external: ['@napi-rs/keyring'] },
    build: {
      ssr: 'app/start.ts',
      target: 'node20',
      outDir: outFolder,
      emptyOutDir: false,
      rollupOptions: { output: { entryFileNames: SHELL, chunkFileNames: 'lib/[name].mjs' } },
    },
  });
}

/** The access to the system's vault is a native module and can't be bundled. */
async function copyVault(outFolder: string): Promise<void> {
  const packages = join(ROOT, 'node_modules/@napi-rs');
  for (const name of readdirSync(packages).filter((name) => name.startsWith('keyring'))) {
    await copyFolder(join(packages, name), join(outFolder, 'node_modules/@napi-rs', name));
  }
}

function addRuntime(outFolder: string): void {
  const runtime = join(outFolder, 'runtime', process.platform === 'win32' ? 'node.exe' : 'node');
  mkdirSync(join(outFolder, 'runtime'));
  copyFileSync(process.execPath, runtime);
  if (spawnSync(runtime, ['-v']).status !== 0) {
    throw new Error(
      'Packing needs the Node.js from https://nodejs.org: the one in use runs only where it is installed.',
    );
  }
}

/** Whether the Node.js in use brings all its parts; those of package managers often need libraries of their system. */
export function runsElsewhere(): boolean {
  const settings = Object.entries(process.config.variables);
  return !settings.some(([name, value]) => name.startsWith('node_shared') && value === true);
}

function addProgram(outFolder: string): string {
  const [name, text] = PROGRAMS.get(process.platform) ?? ['MURALYX', LINUX_PROGRAM];
  const program = join(outFolder, name);
  writeFileSync(program, text);
  chmodSync(program, 0o755);
  return program;
}

const LINUX_PROGRAM = `#!/bin/sh
folder=$(dirname "$(readlink -f "$0")")
exec "$folder/runtime/node" "$folder/${SHELL}" "$@"
`;

/**
 * What was downloaded is kept from running, each file by itself; who opened this one has agreed to all of them.
 * Old systems don't follow links.
 */
const MAC_PROGRAM = `#!/bin/sh
folder=$(dirname "$(readlink -f "$0" 2>/dev/null || echo "$0")")
xattr -dr com.apple.quarantine "$folder" 2>/dev/null
exec "$folder/runtime/node" "$folder/${SHELL}" "$@"
`;

const WINDOWS_PROGRAM = `@start "MURALYX" /min "%~dp0runtime\\node.exe" "%~dp0${SHELL}"\r\n`;

const PROGRAMS = new Map([
  ['darwin', ['MURALYX.command', MAC_PROGRAM]],
  ['win32', ['MURALYX.cmd', WINDOWS_PROGRAM]],
]);
