import type { PhonePhoto } from './photoStore';

/** What an app may know of the game at this moment. */
export interface PhoneContext {
  /** The city's clock, "HH:MM"; empty before it is known. */
  time: string;
  /** m */
  x: number;
  z: number;
  /** Degrees, clockwise; 0: north, towards −z. */
  heading: number;
  /** Dollars in the pocket. */
  money: number;
  name: string;
}

/** What the phone does for its apps. */
export interface AppApi {
  /** Newest first. */
  photos(): readonly PhonePhoto[];
  readonly maxPhotos: number;
  delPhoto(id: string): void;
  /** Raises the viewfinder, or puts it down. */
  camera(on: boolean): void;
  toggleLight(): void;
  /** The line under the screen of the small phone. */
  setHint(text: string): void;
  /** The phone lies large before the game. */
  readonly isBig: boolean;
  /** The phone is in the hand: what an app says is seen. */
  readonly isOpen: boolean;
}

/** An app on the screen. */
export interface AppInstance {
  /** Every 400 ms while it is seen. */
  update?(context: PhoneContext): void;
  /** One of the phone's keys; true: it was used. */
  key?(event: KeyboardEvent): boolean;
  /** Large phone: a click within the app. */
  click?(target: Element, event: MouseEvent): void;
  /** Large phone: positive turns down. */
  wheel?(dy: number): void;
}

export interface PhoneApp {
  id: string;
  name: string;
  /** Drawn on the tile's colour. */
  icon: preact.ComponentChild;
  color: string;
  /** The app writes the hint line itself, from its opening on. */
  keepHint?: boolean;
  /** Opening the app does this and shows no screen. */
  start?(api: AppApi): void;
  /** Draws the app into an empty area. */
  render?(area: HTMLElement, context: PhoneContext, api: AppApi): AppInstance | undefined;
}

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

/** Degrees on a map with north at the top, from the game's aim: 0 towards +z, turning to +x. */
export function headingOf(aim: number): number {
  return ((Math.atan2(Math.sin(aim), -Math.cos(aim)) * 180) / Math.PI + 360) % 360;
}
