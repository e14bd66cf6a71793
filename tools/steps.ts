import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';

export const ROOT = resolve(import.meta.dirname, '..');

/** Whether a file was started itself, not imported. By its name: the way to it may be a link, or lack the `.ts`. */
export function isCommand(file: string): boolean {
  return basename(process.argv[1] ?? '', '.ts') === basename(file, '.ts');
}

/** Ends the command with what went wrong, in one sentence. */
export function giveUp({ message }: Error): never {
  console.error(`\n${message}`);
  process.exit(1);
}

/** Each tool by the package that brings it. */
const TOOLS = { biome: '@biomejs/biome', tsc: 'typescript', vite: 'vite', vitest: 'vitest' };

/** Runs a tool of the project's packages; ends the whole command when it fails. */
export async function step(title: string, tool: keyof typeof TOOLS, ...args: string[]): Promise<void> {
  console.log(`\n» ${title}`);
  // Its own script instead of the one in `.bin`: on Windows that needs a shell, which stumbles over blanks in paths.
  const folder = join(ROOT, 'node_modules', TOOLS[tool]);
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
  const child = spawn(process.execPath, [join(folder, bin[tool]), ...args], { cwd: ROOT, stdio: 'inherit' });
  process.once('exit', () => child.kill());
  const code = await new Promise((done) => child.on('close', done));
  if (code !== 0) process.exit(typeof code === 'number' ? code : 1);
}
