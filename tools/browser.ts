import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { type Browser, type LaunchOptions, launch } from 'puppeteer-core';
import { findBrowser, isProgram, ONE_PROCESS } from '../app/host/findBrowser';

/**
 * The program of the installed browser. On Debian an administrator gets one from the system's packages; else the
 * command ends here with what to do.
 */
export function readyBrowser(): string {
  const program = findBrowser() ?? installBrowser();
  if (program && isProgram(program)) return program;
  console.error(
    program
      ? `There is no browser at ${program}, where MURALYX_BROWSER says one is.`
      : 'MURALYX needs Chromium, Chrome or Edge. Install one from your system’s packages or from its maker’s site.',
  );
  process.exit(1);
}

function installBrowser(): string | undefined {
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return undefined;
  console.log('\n» Chromium');
  const apt = (...args: string[]) =>
    spawnSync('apt-get', ['-y', '-qq', ...args], {
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      stdio: ['ignore', 'ignore', 'inherit'],
    });
  apt('update');
  apt('install', '--no-install-recommends', 'chromium');
  return findBrowser();
}

/** A headless browser that draws 3D without a GPU. */
export function openBrowser(options: LaunchOptions = {}): Promise<Browser> {
  const args = [
    '--no-first-run',
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    ...ONE_PROCESS,
    '--use-angle=swiftshader',
    '--enable-unsafe-swiftshader',
    '--ignore-gpu-blocklist',
    '--autoplay-policy=user-gesture-required',
    // Browsers refuse to start as root with their sandbox on.
    ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
  ];
  return launch({
    executablePath: readyBrowser(),
    headless: true,
    protocolTimeout: 300_000,
    ...options,
    args: [...args, ...(options.args ?? [])],
  });
}
