import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { ROOT, step } from '../tools/steps';

/** The tests play the built page: it is built anew when its code has changed since. */
export default async function freshPage(): Promise<void> {
  const changed = (path: string) => statSync(join(ROOT, path), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  const built = changed('dist/game/index.html');
  const sources = readdirSync(join(ROOT, 'app'), { recursive: true }).map((file) =>
    join('app', String(file)),
  );
  if (!sources.some((file) => changed(file) > built)) return;
  const { NODE_ENV } = process.env;
  // In that of the tests the page would be another than players get.
  process.env.NODE_ENV = 'production';
  await step('Game page', 'vite', 'build', '--logLevel', 'warn');
  process.env.NODE_ENV = NODE_ENV;
}
