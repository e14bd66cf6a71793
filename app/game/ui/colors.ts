/** Whether dark text reads better on a colour "#rrggbb". */
export function isLight(color: string): boolean {
  const value = Number.parseInt(color.slice(1), 16);
  return 0.299 * (value >> 16) + 0.587 * ((value >> 8) & 255) + 0.114 * (value & 255) > 150;
}

/** The least strong channel of what shows on dark panels, 0 to 255. */
const SHOWS = 0x68;

/** Paint "#rrggbb" as a dark panel shows it: a full level of black would look like an empty one. */
export function onPanel(color: string): string {
  const value = Number.parseInt(color.slice(1), 16);
  const channels = [value >> 16, (value >> 8) & 255, value & 255];
  const lift = SHOWS - Math.max(...channels);
  if (!(lift > 0)) return color;
  return `#${channels.map((channel) => (channel + lift).toString(16).padStart(2, '0')).join('')}`;
}
