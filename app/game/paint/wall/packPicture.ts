/** A worker goes after so many pictures: only with it go the blobs that it has made, and the browser keeps few. */
const LIFE = 50;

interface Packer {
  worker: Worker;
  /** Pictures that it still takes. */
  left: number;
  failure: Promise<never>;
}

let address: string | undefined;
let packer: Packer | undefined;

/** Compresses what a canvas shows, without loss. That takes longer than a frame, so a worker does it where there is one. */
export async function packPicture(canvas: OffscreenCanvas): Promise<Uint8Array> {
  try {
    if (globalThis.Worker) return await packElsewhere(await createImageBitmap(canvas));
  } catch (error) {
    console.warn('Wall picture not packed by a worker', error);
  }
  const blob = await canvas.convertToBlob({ type: 'image/png' });
  return new Uint8Array(await blob.arrayBuffer());
}

async function packElsewhere(bitmap: ImageBitmap): Promise<Uint8Array> {
  if (!packer?.left) packer = startPacker();
  packer.left--;
  const { port1, port2 } = new MessageChannel();
  const answer = new Promise<Uint8Array>((resolve, reject) => {
    port1.onmessage = ({ data }) =>
      data instanceof ArrayBuffer ? resolve(new Uint8Array(data)) : reject(data);
  });
  packer.worker.postMessage(bitmap, [bitmap, port2]);
  return Promise.race([answer, packer.failure]);
}

function startPacker(): Packer {
  address ??= URL.createObjectURL(new Blob([`(${pack})(${LIFE})`], { type: 'text/javascript' }));
  const worker = new Worker(address);
  const failure = new Promise<never>((_, reject) => {
    worker.onerror = ({ message }) => {
      packer = undefined;
      reject(message);
    };
  });
  failure.catch(() => {});
  return { worker, left: LIFE, failure };
}

/** Runs in the worker from its text: it can use nothing from this file. */
function pack(life: number) {
  let left = life;
  self.onmessage = async ({ data: bitmap, ports: [port] }: MessageEvent<ImageBitmap>) => {
    try {
      const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
      canvas.getContext('2d', { willReadFrequently: true })!.drawImage(bitmap, 0, 0);
      bitmap.close();
      const blob = await canvas.convertToBlob({ type: 'image/png' });
      const bytes = await blob.arrayBuffer();
      port.postMessage(bytes, [bytes]);
    } catch (error) {
      port.postMessage(String(error));
    }
    if (--left === 0) self.close();
  };
}
