import { mkdirSync, writeFileSync } from 'node:fs';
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
mkdirSync(config.dataFolder, { recursive: true });

let shell: Shell | undefined;
if (await claimInstance(config.dataFolder, () => shell?.focus())) {
  try {
    await run();
  } catch (error) {
    showNotice(`MURALYX could not open its window. ${(error as Error).message}`);
    process.exitCode = 1;
  }
}
process.exit();

async function run() {
  const program = findBrowser();
  if (!program) throw new Error(NO_BROWSER);
  const host = createBrowserHost({ program, profileFolder: join(config.dataFolder, 'windows') });
  shell = await startShell({ config, host, openInSystemBrowser });
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, shell.quit);
  await shell.ended;
}

/** Who started MURALYX by a double click sees no console. Any other browser can show a page. */
function showNotice(text: string): void {
  console.error(text);
  const file = join(config.dataFolder, 'notice.html');
  const escaped = text.replace(/[&<]/g, (character) => `&#${character.charCodeAt(0)};`);
  const linked = escaped.replace(/https:\S+/, (url) => `<a href="${url}">${url}</a>`);
  writeFileSync(
    file,
    `<!doctype html><meta charset="utf-8"><title>MURALYX</title><body style="font:20px sans-serif;margin:15vh 15vw">${linked}`,
  );
  openInSystemBrowser(file);
}
