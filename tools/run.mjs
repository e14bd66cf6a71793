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
  // The project's own entry changes with each version of the game.
  const { packages } = JSON.parse(readFileSync('package-lock.json', 'utf8'));
  delete packages[''];
  const wanted = createHash('sha256').update(JSON.stringify(packages)).digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return;
  // Without a shell, which on Windows stumbles over blanks in paths.
  const { npm_execpath: npm = '' } = process.env;
  const [program, ...script] = npm.endsWith('npm-cli.js') ? [process.execPath, npm] : ['npm'];
  const { status, error } = spawnSync(program, [...script, 'ci', '--no-audit', '--no-fund'], {
    stdio: 'inherit',
  });
  if (error) console.error(error.message);
  if (status !== 0) process.exit(status ?? 1);
  writeFileSync(stamp, wanted);
}
