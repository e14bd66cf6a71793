/** The size stands within these first bytes. */
const HEAD_BYTES = 30;

/** Width and height of a PNG or WebP picture, px, without unpacking it; undefined: it is neither. */
export function pictureSize(picture: Uint8Array): [width: number, height: number] | undefined {
  const bytes = new Uint8Array(HEAD_BYTES);
  bytes.set(picture.subarray(0, HEAD_BYTES));
  const head = new DataView(bytes.buffer);
  const name = (at: number) => String.fromCharCode(...bytes.subarray(at, at + 4));
  const bits = (at: number, from: number, count: number) =>
    (head.getUint32(at, true) >>> from) & (2 ** count - 1);
  if (name(12) === 'IHDR') return [head.getUint32(16), head.getUint32(20)];
  if (name(8) !== 'WEBP') return undefined;
  switch (name(12)) {
    case 'VP8 ':
      return [bits(26, 0, 14), bits(26, 16, 14)];
    case 'VP8L':
      return [bits(21, 0, 14) + 1, bits(21, 14, 14) + 1];
    case 'VP8X':
      return [bits(24, 0, 24) + 1, bits(26, 8, 24) + 1];
  }
}
