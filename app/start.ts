/*
 * Checks that the data folder can be written to, claims the single running instance for it, then
 * opens the window and waits until the shell has ended. Problems go through fail, which sets the
 * exit code and shows the text on a page in the system browser.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { readConfig } from './config';
import { createBrowserHost } from './host/browserHost';
import { findBrowser } from './host/findBrowser';
import { claimInstance } from './host/singleInstance';
import { openInSystemBrowser } from './host/systemBrowser';
import { type Shell, startShell } from './main';

const NO_BROWSER =
  'It needs Google Chrome, Chromium or Microsoft Edge: get one at https://www.google.com/chrome/ and start again.';

const config = readConfig(import.meta.dirname);
/**
 * Undefined until startShell is done, so a call for focus that comes earlier does nothing.
 */
let shell: Shell | undefined;
if (!isWritable(config.dataFolder)) {
  fail(
    `MURALYX cannot write to its folder ${config.dataFolder}: change the folder’s rights or free some space, then start again.`,
  );
} else if (await claimInstance(config.dataFolder, () => shell?.focus())) {
  await run().catch((error) => fail(`MURALYX could not open its window. ${error.message}`));
}
// Without an argument it exits with process.exitCode: 1 after fail, otherwise 0, also when the
// instance could not be claimed.
process.exit();

function isWritable(folder: string): boolean {
  try {
    mkdirSync(folder, { recursive: true });
    // Really makes a folder and removes it again, because rights alone do not show a full disk.
    rmSync(mkdtempSync(join(folder, 'try-')), { recursive: true });
    return true;
  } catch (error) {
    console.error(error);
    return false;
  }
}

async function run() {
  const program = findBrowser();
  if (!program) throw new Error(NO_BROWSER);
  const host = createBrowserHost({ program, profileFolder: join(config.dataFolder, 'windows') });
  shell = await startShell({ config, host, openInSystemBrowser });
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, shell.quit);
  await shell.ended;
}

/** Who started MURALYX by a double click sees no console. Any other browser can show a page. */
function fail(text: string): void {
  process.exitCode = 1;
  console.error(text);
  const escaped = text.replace(/[&<]/g, (character) => `&#${character.charCodeAt(0)};`);
  // Has to follow the escaping, which would turn the tag's own < into &#60;. The address ends at
  // the first white space.
  const linked = escaped.replace(/https:\S+/, (url) => `<a href="${url}">${url}</a>`);
  const page = `<!doctype html><meta charset="utf-8"><title>MURALYX</title><body style="font:20px sans-serif;margin:15vh 15vw">${linked}`;
  const file = join(mkdtempSync(join(tmpdir(), 'muralyx-')), 'notice.html');
  writeFileSync(file, page);
  void openInSystemBrowser(file);
}
