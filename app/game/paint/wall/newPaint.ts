/** Pictures of the same paint differ by less, as browser and server draw them; steps of 0 to 255. */
const ALIKE = 8;

/** Leaves of a picture only what has to be laid over an older one of the same place to get the same paint. */
export function keepNewPaint({ data }: ImageData, { data: older }: ImageData): void {
  for (let i = 0; i < data.length; i += 4) {
    const before = older[i + 3];
    const now = data[i + 3];
    if (now - before < ALIKE) {
      data[i + 3] = 0;
      continue;
    }
    const opacity = (now - before) / (255 - before);
    for (let channel = i; channel < i + 3; channel++) {
      const seenThrough = (1 - opacity) * older[channel] * before;
      data[channel] = (data[channel] * now - seenThrough) / (255 * opacity);
    }
    data[i + 3] = 255 * opacity;
  }
}
