import { spawn } from 'node:child_process';

const OPENERS = new Map<string, [program: string, ...args: string[]]>([
  ['win32', ['rundll32', 'url.dll,FileProtocolHandler']],
  ['darwin', ['open']],
]);

/**
 * Opens an address or a file in the browser that the player uses for everything else. Answers whether the system has
 * a program for that.
 */
export function openInSystemBrowser(address: string): Promise<boolean> {
  const [program, ...args] = OPENERS.get(process.platform) ?? ['xdg-open'];
  const child = spawn(program, [...args, address], { stdio: 'ignore', detached: true });
  child.unref();
  return new Promise((resolve) => {
    child.on('spawn', () => resolve(true));
    child.on('error', () => {
      console.error(`Open in a browser: ${address}`);
      resolve(false);
    });
  });
}
