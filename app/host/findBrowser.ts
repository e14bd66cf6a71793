import { accessSync, constants, statSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const LINUX_NAMES = [
  'google-chrome',
  'google-chrome-stable',
  'chromium',
  'chromium-browser',
  'microsoft-edge',
  'microsoft-edge-stable',
];
const WINDOWS_PROGRAMS = [
  'Google\\Chrome\\Application\\chrome.exe',
  'Microsoft\\Edge\\Application\\msedge.exe',
];
const MAC_PROGRAMS = ['Google Chrome', 'Chromium', 'Microsoft Edge'];

/**
 * Arguments for every start: on Windows, a browser that was started by an administrator, or by a program that counts
 * as old, would start itself anew and leave the pipe through which it is steered.
 */
export const ONE_PROCESS = ['--do-not-de-elevate', '--edge-skip-compat-layer-relaunch'];

/** The installed Chromium-family browser; `MURALYX_BROWSER` names another one. */
export function findBrowser(): string | undefined {
  return process.env.MURALYX_BROWSER || candidates().find(isProgram);
}

function candidates(): string[] {
  const { PATH = '', PROGRAMFILES, LOCALAPPDATA, 'PROGRAMFILES(X86)': oldPrograms } = process.env;
  if (process.platform === 'win32') {
    const folders = [PROGRAMFILES, oldPrograms, LOCALAPPDATA].filter((folder) => folder !== undefined);
    return WINDOWS_PROGRAMS.flatMap((program) => folders.map((folder) => join(folder, program)));
  }
  if (process.platform === 'darwin') {
    return MAC_PROGRAMS.map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`);
  }
  return LINUX_NAMES.flatMap((name) => PATH.split(delimiter).map((folder) => join(folder, name)));
}

export function isProgram(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return statSync(path).isFile();
  } catch {
    return false;
  }
}
