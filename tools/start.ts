/*
 * Builds the game and starts it for a player, in the launcher where there is a display and
 * otherwise as a page served for a browser. A running instance on the same data folder ends the
 * command before anything is built. Settings come first, then the page and the server, whose
 * address goes into the packed program.
 */
import { spawn } from 'node:child_process';
import { join, resolve } from 'node:path';
import { preview } from 'vite';
import { dropFolder } from '../app/gameFolder';
import { callInstance } from '../app/host/singleInstance';
import { readyBrowser } from './browser';
import { buildSettings } from './buildSettings';
import { closeWhenLeft, reachServer } from './localServer';
import { packShell } from './pack';
import { giveUp, ROOT, step } from './steps';

const data = resolve(process.env.MURALYX_DATA || join(ROOT, '.cache/player'));
if (await callInstance(data)) {
  console.log('MURALYX runs already; its window is in front. A second player needs another MURALYX_DATA.');
  process.exit();
}
const settings = await buildSettings().catch(giveUp);
if (hasDisplay()) readyBrowser();
await step('Game page', 'vite', 'build', '--logLevel', 'warn');
const { base, wsUrl, server } = await reachServer(settings.server).catch(giveUp);

if (hasDisplay()) {
  const outFolder = join(data, 'program');
  const program = await packShell({ ...settings, server: base, outFolder }).catch(giveUp);
  // Most builds here ship the same version number, and an installed game of that version would stay.
  await dropFolder(join(data, 'game'));
  const shell = spawn(process.execPath, [program], {
    stdio: 'inherit',
    env: { ...process.env, MURALYX_DATA: data },
  });
  // Without this the launcher would outlive a command that ends first.
  process.once('exit', () => shell.kill());
  shell.on('close', (code) => {
    // A launcher ended by a signal reports null, which counts as failure. Setting the code instead
    // of exiting leaves time for the server to be closed.
    process.exitCode = code ?? 1;
    if (server) closeWhenLeft(server);
  });
} else {
  const { resolvedUrls } = await preview({ logLevel: 'error', preview: { host: '127.0.0.1' } });
  const address = `${resolvedUrls?.local[0]}?server=${encodeURIComponent(wsUrl)}`;
  console.log(`\nThere is no display here for the launcher. Any browser opens the game under\n${address}`);
}

function hasDisplay(): boolean {
  // Only Linux is asked for an X11 or Wayland session; other platforms count as having a display.
  return process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY);
}
