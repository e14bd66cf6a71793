import { type Canvas, createCanvas, loadImage } from '@napi-rs/canvas';

/** Lets surfaces paint without a page: gives Node the browser's off-screen canvas and picture decoder. */
export function installNodeCanvas(): void {
  Object.assign(globalThis, {
    // biome-ignore lint/complexity/useArrowFunction: called with `new`
    OffscreenCanvas: function (width: number, height: number) {
      const canvas = createCanvas(width, height);
      return Object.assign(canvas, {
        convertToBlob: async () => new Blob([new Uint8Array(await canvas.encode('png'))]),
        transferToImageBitmap: () => Object.assign(canvas, { close() {} }),
      });
    },
    async createImageBitmap(blob: Blob) {
      const image = await loadImage(Buffer.from(await blob.arrayBuffer()));
      return Object.assign(image, { close() {} });
    },
  });
}

export function pixelsOf(canvas: unknown): Uint8ClampedArray {
  const { width, height } = canvas as Canvas;
  return (canvas as Canvas).getContext('2d').getImageData(0, 0, width, height).data;
}
