// The first thing a fresh machine runs: only what Node itself brings may be used here.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
const [command = 'start', ...rest] = process.argv.slice(2);

installPackages();
installBrowser();
process.exitCode = run(process.execPath, ['--import', 'tsx', `tools/${command}.ts`, ...rest]);

function run(program, args, options = {}) {
  const { status, error } = spawnSync(program, args, { cwd: root, stdio: 'inherit', ...options });
  if (error) console.error(error.message);
  return status ?? 1;
}

function installPackages() {
  const stamp = join(root, 'node_modules/.installed');
  const lock = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return;
  const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
  const status = run(npm, ['ci', '--no-audit', '--no-fund'], { shell: process.platform === 'win32' });
  if (status !== 0) process.exit(status);
  writeFileSync(stamp, lock);
}

/** The browser is a program of the machine; only where Debian's packages can be had it is fetched by itself. */
function installBrowser() {
  if (process.platform !== 'linux' || process.env.MURALYX_BROWSER || browserOnPath()) return;
  if (process.getuid() !== 0 || !existsSync('/usr/bin/apt-get')) {
    console.error(
      'MURALYX needs Chromium, Chrome or Edge. Install one from your system’s packages or from its maker’s site.',
    );
    process.exit(1);
  }
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const quiet = { env, stdio: ['ignore', 'ignore', 'inherit'] };
  run('apt-get', ['update', '-qq'], quiet);
  const status = run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'chromium'], quiet);
  if (status !== 0) process.exit(status);
}

function browserOnPath() {
  const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'microsoft-edge'];
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.some((file) => folders.some((folder) => existsSync(join(folder, file))));
}
