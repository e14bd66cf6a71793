/** So often, and so far apart, a blob is tried that found no room, ms. */
const TRIES = 20;
const RETRY_MS = 500;

/**
 * A compressed picture in the page's own memory. Browsers keep some hundred megabytes of blobs for a page, and what comes
 * then can never be read: a blob is made only while its picture is unpacked.
 */
export class StoredPicture {
  readonly bytes: Uint8Array;

  constructor(bytes: Uint8Array) {
    this.bytes = bytes;
  }

  async unpack(): Promise<ImageBitmap> {
    const type = this.bytes[0] === 0x89 ? 'image/png' : 'image/webp';
    for (let left = TRIES; ; left--) {
      const blob = new Blob([this.bytes as Uint8Array<ArrayBuffer>], { type });
      // Older ones take up the room until their garbage is collected.
      if (left === 0 || (await isReadable(blob))) return createImageBitmap(blob);
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
}

const isReadable = (blob: Blob): Promise<boolean> =>
  blob
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    );
