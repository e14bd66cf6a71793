/*
 * Runs claimInstance twice on one data folder within a single process: the first call has to win,
 * the second has to lose and be reported to the first. Real sockets in temporary folders are used,
 * once with a socket left by a killed process and once with a path too long for a socket.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { claimInstance } from './singleInstance';

test('the first shell on a data folder hears of the second, also after an earlier one crashed', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'muralyx-single-'));
  // On Windows a crash leaves nothing behind.
  if (process.platform !== 'win32') leaveSocket(join(folder, 'running.sock'));

  let starts = 0;
  // With a leftover socket the claim fails to listen, gets no answer, removes the file and listens
  // again. It then greets itself, which must not count as a second start.
  expect(await claimInstance(folder, () => starts++)).toBe(true);
  expect(starts).toBe(0);
  expect(await claimInstance(folder, () => {})).toBe(false);
  expect(starts).toBe(1);
  rmSync(folder, { recursive: true, force: true });
});

test('a long path in another script is no reason to start twice', async () => {
  const root = mkdtempSync(join(tmpdir(), 'muralyx-single-'));
  // Five Cyrillic letters take ten bytes, so this name has 50 characters but 100 bytes: only a
  // limit counted in bytes notices that the path is too long.
  const folder = join(root, 'город'.repeat(10));
  mkdirSync(folder);
  let starts = 0;
  expect(await claimInstance(folder, () => starts++)).toBe(true);
  expect(await claimInstance(folder, () => {})).toBe(false);
  expect(starts).toBe(1);
  // Some versions of Node.js cut a path that is too long, and the socket lies where nobody removes it.
  expect(readdirSync(root)).toHaveLength(1);
  rmSync(root, { recursive: true, force: true });
});

function leaveSocket(path: string) {
  // SIGKILL gives the process no chance to close its server, so the socket file stays. The killed
  // child also makes execFileSync throw, which is expected here.
  const crash = `require('net').createServer().listen(${JSON.stringify(path)}, () => process.kill(process.pid, 'SIGKILL'))`;
  expect(() => execFileSync(process.execPath, ['-e', crash], { stdio: 'ignore' })).toThrow();
  expect(existsSync(path)).toBe(true);
}
