import { spawn } from 'node:child_process';

const OPENERS = new Map<string, [program: string, ...args: string[]]>([
  ['win32', ['rundll32', 'url.dll,FileProtocolHandler']],
  ['darwin', ['open']],
]);

/** Opens an address or a file in the browser that the player uses for everything else. */
export function openInSystemBrowser(address: string): void {
  const [program, ...args] = OPENERS.get(process.platform) ?? ['xdg-open'];
  const child = spawn(program, [...args, address], { stdio: 'ignore', detached: true });
  child.on('error', () => console.error(`Open in a browser: ${address}`));
  child.unref();
}
