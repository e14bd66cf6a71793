// The first thing a fresh machine runs: until the packages are there, only what Node itself brings may be used.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

process.chdir(fileURLToPath(new URL('..', import.meta.url)));
// The command finds its arguments where it would if it had been started by itself.
const [command = 'start'] = process.argv.splice(2, 1);

endWithStarter();
installPackages();
await import('tsx');
await import(`./${command}.ts`);

/** What was started here ends with this process, and this process with npm. */
function endWithStarter() {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.once(signal, () => process.exit(1));
  // The shell between npm and this process keeps a signal to itself.
  const starter = process.ppid;
  const look = () => process.ppid === starter || process.exit(1);
  if (process.env.npm_lifecycle_event) setInterval(look, 500).unref();
}

function installPackages() {
  const stamp = 'node_modules/.installed';
  const lock = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return;
  const isWindows = process.platform === 'win32';
  const npm = isWindows ? 'npm.cmd' : 'npm';
  const options = { stdio: 'inherit', shell: isWindows };
  const { status, error } = spawnSync(npm, ['ci', '--no-audit', '--no-fund'], options);
  if (error) console.error(error.message);
  if (status !== 0) process.exit(status ?? 1);
  writeFileSync(stamp, lock);
}
