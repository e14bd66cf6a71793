import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { pictureSize } from './pictureSize';

const canvas = createCanvas(700, 3000);
const webp = canvas.toBuffer('image/webp', 80);
const lossless = canvas.toBuffer('image/webp', 100);

/** The picture without colour profile and transparency, as short as its format can be. */
function bare(picture: Buffer, chunk: string): Buffer {
  return Buffer.concat([picture.subarray(0, 12), picture.subarray(picture.indexOf(chunk))]);
}

test.each([
  ['PNG', canvas.toBuffer('image/png'), [700, 3000]],
  ['WebP', webp, [700, 3000]],
  ['WebP without extras', bare(webp, 'VP8 '), [700, 3000]],
  ['lossless WebP', bare(lossless, 'VP8L'), [700, 3000]],
  ['JPEG', canvas.toBuffer('image/jpeg'), undefined],
  ['nothing', Buffer.alloc(0), undefined],
])('the size that a picture tells: %s', (_, picture, size) => {
  expect(pictureSize(picture)).toEqual(size);
});
