import { spawn } from 'node:child_process';
import { resolve } from 'node:path';

export const ROOT = resolve(import.meta.dirname, '..');

/** Ends the command with what went wrong, in one sentence. */
export function giveUp({ message }: Error): never {
  console.error(`\n${message}`);
  process.exit(1);
}

/** Runs a tool of the project's packages; ends the whole command when it fails. */
export async function step(title: string, tool: string, ...args: string[]): Promise<void> {
  console.log(`\n» ${title}`);
  const program = resolve(ROOT, 'node_modules/.bin', process.platform === 'win32' ? `${tool}.cmd` : tool);
  const child = spawn(program, args, { cwd: ROOT, stdio: 'inherit', shell: process.platform === 'win32' });
  process.once('exit', () => child.kill());
  const code = await new Promise((done) => child.on('close', done));
  if (code !== 0) process.exit(typeof code === 'number' ? code : 1);
}
