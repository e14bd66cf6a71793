/** The optional wrapper for touch devices: it shows buttons of its own and aims with a pen. */
export interface TouchWrapper {
  enabled?: boolean;
  /** Where the pen aims, in screen coordinates from −1 to 1. */
  aimNdc?: { x: number; y: number } | null;
  holster?(): void;
  holstered?(): boolean;
  hasRoller?(): boolean;
  rollerOn?(): boolean;
  hasMarker?(): boolean;
  markerOn?(): boolean;
  hasSticker?(): boolean;
  stickerOn?(): boolean;
  stickerRot?(dir: number): void;
  stickerNext?(): void;
  /** Share of the weather's particles: 0.25 when the device is hot. */
  wxScale?: number;
}

export function touchWrapper(): TouchWrapper | undefined {
  const { zqTouch } = globalThis as { zqTouch?: TouchWrapper };
  return zqTouch?.enabled ? zqTouch : undefined;
}
