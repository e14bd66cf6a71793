import { chmodSync, copyFileSync, cpSync, mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { build } from 'vite';
import { keyPair } from './sign';
import { ROOT } from './steps';

/** The version of the shipped game folder; patches count on from it. */
const GAME_VERSION = '0.1.267';

export interface PackOptions {
  /** The built game page. */
  gameFolder?: string;
  outFolder?: string;
  /** Base URL of the game server. */
  server?: string;
}

/**
 * Makes the folder that players get: the shell, the Node.js that runs it, the launcher and the game. It runs on
 * the kind of system that it was packed on. Returns the program to start.
 */
export async function pack({
  gameFolder = join(ROOT, 'dist/game'),
  outFolder = join(ROOT, 'dist/MURALYX'),
  server = process.env.MURALYX_SERVER || '',
}: PackOptions = {}): Promise<string> {
  rmSync(outFolder, { recursive: true, force: true });
  await bundleShell(outFolder, server);
  await build({
    configFile: join(ROOT, 'app/launcher/vite.config.ts'),
    logLevel: 'warn',
    build: { outDir: join(outFolder, 'launcher') },
  });
  cpSync(gameFolder, join(outFolder, 'game'), { recursive: true });
  writeFileSync(join(outFolder, 'game/version.json'), JSON.stringify({ version: GAME_VERSION }));
  copyFileSync(join(ROOT, 'app/icon.ico'), join(outFolder, 'icon.ico'));
  copyVault(outFolder);
  return addProgram(outFolder);
}

async function bundleShell(outFolder: string, server: string): Promise<void> {
  const { MURALYX_DISCORD_ID = '', MURALYX_PUBLIC_KEY = keyPair().publicKey } = process.env;
  const settings = { MURALYX_SERVER: server, MURALYX_DISCORD_ID, MURALYX_PUBLIC_KEY };
  await build({
    root: ROOT,
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    define: Object.fromEntries(
      Object.entries(settings).map(([name, value]) => [`process.env.${name}`, JSON.stringify(value)]),
    ),
    ssr: { noExternal: true, external: ['@napi-rs/keyring'] },
    build: {
      ssr: 'app/start.ts',
      target: 'node20',
      outDir: outFolder,
      emptyOutDir: false,
      rollupOptions: { output: { entryFileNames: 'muralyx.mjs', chunkFileNames: 'lib/[name].mjs' } },
    },
  });
}

/** The access to the system's vault is a native module and can't be bundled. */
function copyVault(outFolder: string): void {
  const packages = dirname(dirname(createRequire(import.meta.url).resolve('@napi-rs/keyring/package.json')));
  cpSync(packages, join(outFolder, 'node_modules/@napi-rs'), {
    recursive: true,
    filter: (path) => path === packages || path.slice(packages.length).includes('keyring'),
  });
}

function addProgram(outFolder: string): string {
  const isWindows = process.platform === 'win32';
  const runtime = isWindows ? 'node.exe' : 'node';
  mkdirSync(join(outFolder, 'runtime'));
  copyFileSync(process.execPath, join(outFolder, 'runtime', runtime));

  const program = join(
    outFolder,
    isWindows ? 'MURALYX.vbs' : process.platform === 'darwin' ? 'MURALYX.command' : 'MURALYX',
  );
  writeFileSync(program, isWindows ? WINDOWS_PROGRAM : UNIX_PROGRAM);
  chmodSync(program, 0o755);
  return program;
}

const UNIX_PROGRAM = `#!/bin/sh
folder=$(dirname "$(readlink -f "$0")")
exec "$folder/runtime/node" "$folder/muralyx.mjs" "$@"
`;

/** A script of this kind starts a program without a console window. */
const WINDOWS_PROGRAM = `folder = CreateObject("Scripting.FileSystemObject").GetParentFolderName(WScript.ScriptFullName)
command = """" & folder & "\\runtime\\node.exe"" """ & folder & "\\muralyx.mjs"""
CreateObject("WScript.Shell").Run command, 0
`;
