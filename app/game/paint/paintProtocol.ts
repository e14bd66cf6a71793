/** Frame kinds: a stroke to the server, strokes from the server, a picture of a surface's older strokes. */
export const MSG_STROKE = 3;
export const MSG_PAINT = 4;
export const MSG_SURFACE_IMG = 0x53;
/** Bytes in front of the stroke in a stroke frame. */
export const STROKE_HEAD = 5;
/** Bytes in front of the picture in a surface image frame. */
export const IMG_HEAD = 10;
const PAINT_HEAD = 7;
const IMAGE_FORMAT = 1;

const FACES_PER_OBJECT = 2048;
/** Largest face index within an object. */
export const MAX_MI = FACES_PER_OBJECT - 1;
/** Largest object id that can carry paint; the server keeps the last possible one free. */
export const MAX_OID = 2097150;

export type FrameData = ArrayBuffer | ArrayBufferView;

export function surfaceIdOf(oid: number, mi: number): number {
  return oid * FACES_PER_OBJECT + mi;
}

export function splitSurfaceId(sid: number): { oid: number; mi: number } {
  return { oid: Math.floor(sid / FACES_PER_OBJECT), mi: sid % FACES_PER_OBJECT };
}

export function encodeStrokeMsg(surfaceId: number, strokeBytes: Uint8Array): Uint8Array {
  const { frame } = createFrame(MSG_STROKE, surfaceId, STROKE_HEAD + strokeBytes.length);
  frame.set(strokeBytes, STROKE_HEAD);
  return frame;
}

export function decodeStrokeMsg(data: FrameData): { surfaceId: number; strokeBytes: Uint8Array } | null {
  const frame = asBytes(data);
  if (frame.length <= STROKE_HEAD || frame[0] !== MSG_STROKE) return null;
  return { surfaceId: viewOf(frame).getUint32(1, true), strokeBytes: frame.subarray(STROKE_HEAD) };
}

export function encodePaintBatch(surfaceId: number, strokes: readonly Uint8Array[]): Uint8Array {
  const length = strokes.reduce((sum, bytes) => sum + 2 + bytes.length, PAINT_HEAD);
  const { frame, view } = createFrame(MSG_PAINT, surfaceId, length);
  view.setUint16(5, strokes.length, true);
  let position = PAINT_HEAD;
  for (const bytes of strokes) {
    view.setUint16(position, bytes.length, true);
    frame.set(bytes, position + 2);
    position += 2 + bytes.length;
  }
  return frame;
}

/** The strokes are views into the frame. */
export function decodePaintBatch(data: FrameData): { surfaceId: number; strokes: Uint8Array[] } | null {
  const frame = asBytes(data);
  if (frame.length < PAINT_HEAD || frame[0] !== MSG_PAINT) return null;
  const view = viewOf(frame);
  const strokes: Uint8Array[] = [];
  let position = PAINT_HEAD;
  for (let left = view.getUint16(5, true); left > 0; left--) {
    if (position + 2 > frame.length) return null;
    const start = position + 2;
    const end = start + view.getUint16(position, true);
    if (end === start || end > frame.length) return null;
    strokes.push(frame.subarray(start, end));
    position = end;
  }
  return position === frame.length ? { surfaceId: view.getUint32(1, true), strokes } : null;
}

export function encodeSurfaceImage(surfaceId: number, version: number, picture: Uint8Array): Uint8Array {
  const { frame, view } = createFrame(MSG_SURFACE_IMG, surfaceId, IMG_HEAD + picture.length);
  view.setUint32(5, version, true);
  frame[9] = IMAGE_FORMAT;
  frame.set(picture, IMG_HEAD);
  return frame;
}

/** The picture is a view into the frame. */
export function decodeSurfaceImage(
  data: FrameData,
): { surfaceId: number; version: number; picture: Uint8Array } | null {
  const frame = asBytes(data);
  if (frame.length <= IMG_HEAD || frame[0] !== MSG_SURFACE_IMG || frame[9] !== IMAGE_FORMAT) return null;
  const view = viewOf(frame);
  return {
    surfaceId: view.getUint32(1, true),
    version: view.getUint32(5, true),
    picture: frame.subarray(IMG_HEAD),
  };
}

function createFrame(kind: number, surfaceId: number, length: number) {
  const frame = new Uint8Array(length);
  const view = viewOf(frame);
  frame[0] = kind;
  view.setUint32(1, surfaceId, true);
  return { frame, view };
}

function asBytes(data: FrameData): Uint8Array {
  return ArrayBuffer.isView(data)
    ? new Uint8Array(data.buffer, data.byteOffset, data.byteLength)
    : new Uint8Array(data);
}

function viewOf(frame: Uint8Array): DataView {
  return new DataView(frame.buffer, frame.byteOffset, frame.byteLength);
}
