import type { PhoneApp } from './appTypes';

/** Cells of the home screen: three rows of three. */
export const APP_CELLS = 9;
const APP_COLUMNS = 3;

/** Puts an app into the grid: in the place of the one with its id, else behind the last. */
export function withApp(apps: readonly PhoneApp[], app: PhoneApp): readonly PhoneApp[] {
  if (!app.id || !app.render) return apps;
  const at = apps.findIndex(({ id }) => id === app.id);
  if (at >= 0) return apps.with(at, app);
  return apps.length < APP_CELLS ? [...apps, app] : apps;
}

/** The cell that an arrow key leads to; rows and columns close in a ring. */
export function cellBeside(cell: number, code: string): number {
  const [row, column] = [Math.floor(cell / APP_COLUMNS), cell % APP_COLUMNS];
  const turned = (at: number, by: number) => (at + by + APP_COLUMNS) % APP_COLUMNS;
  if (code === 'ArrowLeft') return row * APP_COLUMNS + turned(column, -1);
  if (code === 'ArrowRight') return row * APP_COLUMNS + turned(column, 1);
  if (code === 'ArrowUp') return turned(row, -1) * APP_COLUMNS + column;
  return turned(row, 1) * APP_COLUMNS + column;
}
