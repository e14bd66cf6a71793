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
  /** Large phone: px, positive turns down. */
  wheel?(dy: number, event: WheelEvent): void;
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
