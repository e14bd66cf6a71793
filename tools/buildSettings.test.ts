import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { buildSettings, serverSetting } from './buildSettings';
import { ROOT } from './steps';

afterEach(() => void vi.unstubAllEnvs());

test.each([
  ['', 'http://localhost:8080'],
  [' https://play.example.org/ ', 'https://play.example.org'],
  ['http://[::1]:18210', 'http://[::1]:18210'],
  ['HTTPS://Play.Example.org', 'HTTPS://Play.Example.org'],
  ['https://example.org/muralyx', 'https://example.org/muralyx'],
])('the address "%s" serves', (setting, server) => {
  vi.stubEnv('MURALYX_SERVER', setting);
  expect(serverSetting()).toBe(server);
});

test.each([
  'play.example.org',
  'localhost:18210',
  'wss://play.example.org',
  'https//play.example.org',
  'https://',
  'https://https://play.example.org',
  'https://play.example.org:84430',
  'https://kite:secret@play.example.org',
  'https://play.example.org?v=1',
  '"https://play.example.org"',
])('the address %s is refused', (setting) => {
  vi.stubEnv('MURALYX_SERVER', setting);
  expect(serverSetting).toThrow('MURALYX_SERVER holds no server address');
});

test('a Discord application is given by its number', async () => {
  vi.stubEnv('MURALYX_DISCORD_ID', '1160000000000000000 ');
  expect((await buildSettings()).discordId).toBe('1160000000000000000');
  vi.stubEnv('MURALYX_DISCORD_ID', 'MURALYX');
  await expect(buildSettings()).rejects.toThrow('MURALYX_DISCORD_ID holds no application');
});

test('a version that no launcher would install is refused', async () => {
  expect((await buildSettings('0.1.268')).version).toBe('0.1.268');
  for (const version of ['0.1.268-0', '0.1', 'v0.1.268']) {
    await expect(buildSettings(version)).rejects.toThrow(`The version ${version} in package.json`);
  }
});

test.each([
  ['build', 'MURALYX_PUBLIC_KEY', ''],
  ['start', 'MURALYX_SERVER', 'play.example.org'],
])('%s with a useless %s ends with one sentence before it has made anything', (command, name, value) => {
  const { status, stdout, stderr } = spawnSync(
    process.execPath,
    ['--import', 'tsx', join(ROOT, `tools/${command}.ts`)],
    {
      cwd: ROOT,
      env: { ...process.env, MURALYX_DATA: join(ROOT, 'none'), [name]: value },
      encoding: 'utf8',
      timeout: 50_000,
    },
  );
  expect(status).toBe(1);
  expect(stdout).toBe('');
  expect(stderr.trim()).toMatch(new RegExp(`^${name} holds .*\\.$`));
});
