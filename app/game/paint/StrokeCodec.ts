/** First byte of a stroke log. */
export const FORMAT_VERSION = 1;
/** Steps per surface axis: coordinates run 0 to 16383. */
export const Q = 16384;
export const MAX_POINTS = 255;
/** Millimetres. */
export const MAX_SIZE = 255;
/** Cap index of the stock cap that sits on every can. */
export const STOCK_CAP = 5;
/** Cap field that announces one more byte; never a cap index. */
export const CAP_ESCAPE = 6;
export const ROLLER_CAP = 7;
/** First cap index that is written through the extra byte. */
export const CAP_EXT_BASE = 8;
export const MARKER_CAP = 250;
/** Number of shop caps the game knows. */
export const MAX_CAPS = 64;
/** Paint density of flow 255 on a dense stroke. */
export const DENSITY_MAX = 2;
/** Stands in front of an erase stroke; no standalone stroke can begin with it. */
export const ERASE_TAG = 0x38;

/** Largest direction pair, in steps of 1/127: a little above 1, as strokes are stored that way. */
const TILT_LIMIT = 129;

const SAME_COLOR = 8;
const SAME_SIZE = 16;
const SAME_FLOW = 32;
const HAS_TILT = 64;
const DENSE = 128;

export interface Stroke {
  /** 0 to 255, never 6: shop caps, `STOCK_CAP`, `ROLLER_CAP` or `MARKER_CAP`. */
  cap: number;
  r: number;
  g: number;
  b: number;
  /** Millimetres: nozzle or tip radius, half the width of a roller. */
  size: number;
  /** 0 to 255; density is flow / 255, twice that on a dense stroke. */
  flow: number;
  dense: boolean;
  /** Number of points. */
  n: number;
  /** Per point: u from the left edge and v from the bottom edge (0 to 16383), distance to the wall in cm. */
  pts: ArrayLike<number>;
  /** Per point: direction of the spray ray along u and upwards, 127 + 127 × component. */
  tilt: ArrayLike<number> | null;
  /** Removes the paint below it; only the server makes such strokes. */
  erase?: boolean;
}

export class ByteWriter {
  length = 0;
  private buffer: Uint8Array;

  constructor(capacity = 4096) {
    this.buffer = new Uint8Array(capacity);
  }

  u8(value: number): void {
    if (this.length === this.buffer.length) this.grow(this.length + 1);
    this.buffer[this.length++] = value;
  }

  u16(value: number): void {
    this.u8(value);
    this.u8(value >> 8);
  }

  varuint(value: number): void {
    let rest = value >>> 0;
    while (rest > 127) {
      this.u8((rest & 127) | 128);
      rest >>>= 7;
    }
    this.u8(rest);
  }

  zigzag(value: number): void {
    this.varuint((value << 1) ^ (value >> 31));
  }

  /** A copy of what was written. */
  bytes(): Uint8Array {
    return this.buffer.slice(0, this.length);
  }

  private grow(needed: number): void {
    const larger = new Uint8Array(Math.max(this.buffer.length * 2, needed));
    larger.set(this.buffer);
    this.buffer = larger;
  }
}

export class ByteReader {
  private position = 0;
  private readonly data: Uint8Array;

  constructor(data: Uint8Array) {
    this.data = data;
  }

  get eof(): boolean {
    return this.position >= this.data.length;
  }

  u8(): number {
    if (this.position >= this.data.length) throw new Error('StrokeCodec: unerwartetes Ende');
    return this.data[this.position++];
  }

  u16(): number {
    const low = this.u8();
    return low | (this.u8() << 8);
  }

  varuint(): number {
    let byte = this.u8();
    if (byte < 128) return byte;
    let value = byte & 127;
    for (let shift = 7; shift < 28; shift += 7) {
      byte = this.u8();
      value |= (byte & 127) << shift;
      if (byte < 128) return value;
    }
    byte = this.u8();
    if (byte > 15) throw new Error('StrokeCodec: ungültige Zahl');
    return (value | (byte << 28)) >>> 0;
  }

  zigzag(): number {
    const value = this.varuint();
    return (value >>> 1) ^ -(value & 1);
  }
}

/** Appends a stroke; what equals the previous stroke's is left out. Without one the result stands alone. */
export function encodeStroke(writer: ByteWriter, stroke: Stroke, previous?: Stroke | null): void {
  const { cap, r, g, b, size, flow, n, pts, tilt } = stroke;
  const sameColor = !!previous && previous.r === r && previous.g === g && previous.b === b;
  const sameSize = previous?.size === size;
  const sameFlow = previous?.flow === flow;
  const field = cap >= CAP_EXT_BASE ? CAP_ESCAPE : cap;
  writer.u8(
    field |
      (sameColor ? SAME_COLOR : 0) |
      (sameSize ? SAME_SIZE : 0) |
      (sameFlow ? SAME_FLOW : 0) |
      (tilt ? HAS_TILT : 0) |
      (stroke.dense ? DENSE : 0),
  );
  if (field === CAP_ESCAPE) writer.u8(cap - CAP_EXT_BASE);
  if (!sameColor) {
    writer.u8(r);
    writer.u8(g);
    writer.u8(b);
  }
  if (!sameSize) writer.u8(size);
  if (!sameFlow) writer.u8(flow);
  writer.varuint(n);
  for (let i = 0; i < n; i++) {
    const p = i * 3;
    const t = i * 2;
    if (i === 0) {
      writer.u16(pts[0]);
      writer.u16(pts[1]);
      writer.u8(pts[2]);
      if (tilt) {
        writer.u8(tilt[0]);
        writer.u8(tilt[1]);
      }
      continue;
    }
    writer.zigzag(pts[p] - pts[p - 3]);
    writer.zigzag(pts[p + 1] - pts[p - 2]);
    writer.zigzag(pts[p + 2] - pts[p - 1]);
    if (tilt) {
      writer.zigzag(tilt[t] - tilt[t - 2]);
      writer.zigzag(tilt[t + 1] - tilt[t - 1]);
    }
  }
}

export function decodeStroke(reader: ByteReader, previous?: Stroke | null): Stroke {
  const flags = reader.u8();
  let cap = flags & 7;
  if (cap === CAP_ESCAPE) {
    const extension = reader.u8();
    if (extension > 255 - CAP_EXT_BASE) throw new Error('StrokeCodec: ungültiger Cap-Index');
    cap = CAP_EXT_BASE + extension;
  }
  const color = flags & SAME_COLOR ? previous : { r: reader.u8(), g: reader.u8(), b: reader.u8() };
  if (!color) throw new Error('StrokeCodec: Farbreferenz ohne Vorgänger');
  const { r, g, b } = color;
  const size = flags & SAME_SIZE ? previous?.size : reader.u8();
  if (size === undefined) throw new Error('StrokeCodec: Größenreferenz ohne Vorgänger');
  const flow = flags & SAME_FLOW ? previous?.flow : reader.u8();
  if (flow === undefined) throw new Error('StrokeCodec: Flowreferenz ohne Vorgänger');
  const n = reader.varuint();
  if (n > MAX_POINTS) throw new Error('StrokeCodec: zu viele Punkte');

  const pts = new Int32Array(n * 3);
  const tilt = flags & HAS_TILT ? new Int32Array(n * 2) : null;
  for (let i = 0; i < n; i++) {
    const p = i * 3;
    const t = i * 2;
    if (i === 0) {
      pts[0] = reader.u16();
      pts[1] = reader.u16();
      pts[2] = reader.u8();
      if (tilt) {
        tilt[0] = reader.u8();
        tilt[1] = reader.u8();
      }
      continue;
    }
    pts[p] = pts[p - 3] + reader.zigzag();
    pts[p + 1] = pts[p - 2] + reader.zigzag();
    pts[p + 2] = pts[p - 1] + reader.zigzag();
    if (tilt) {
      tilt[t] = tilt[t - 2] + reader.zigzag();
      tilt[t + 1] = tilt[t - 1] + reader.zigzag();
    }
  }
  return { cap, r, g, b, size, flow, dense: (flags & DENSE) !== 0, n, pts, tilt, erase: false };
}

/** The form in which single strokes are sent and stored. */
export function encodeStrokeStandalone(stroke: Stroke): Uint8Array {
  const writer = new ByteWriter(64 + 8 * stroke.n);
  encodeStroke(writer, stroke);
  return writer.bytes();
}

export function decodeStrokeStandalone(bytes: Uint8Array): Stroke {
  const erase = isEraseBytes(bytes);
  const reader = new ByteReader(erase ? bytes.subarray(1) : bytes);
  const stroke = decodeStroke(reader);
  if (!reader.eof) throw new Error('StrokeCodec: überzählige Bytes');
  stroke.erase = erase;
  return stroke;
}

export function markErase(bytes: Uint8Array): Uint8Array {
  const marked = new Uint8Array(bytes.length + 1);
  marked[0] = ERASE_TAG;
  marked.set(bytes, 1);
  return marked;
}

export function isEraseBytes(bytes: Uint8Array): boolean {
  return bytes.length > 1 && bytes[0] === ERASE_TAG;
}

/** All strokes of one surface in drawing order, as an append-only row of bytes. */
export class StrokeLog {
  count = 0;
  private readonly writer = new ByteWriter();
  private last: Stroke | null = null;

  constructor() {
    this.writer.u8(FORMAT_VERSION);
  }

  get byteLength(): number {
    return this.writer.length;
  }

  append(stroke: Stroke): void {
    encodeStroke(this.writer, stroke, this.last);
    this.last = stroke;
    this.count++;
  }

  bytes(): Uint8Array {
    return this.writer.bytes();
  }
}

export function decodeStrokes(bytes: Uint8Array): Stroke[] {
  const reader = new ByteReader(bytes);
  const version = reader.u8();
  if (version !== FORMAT_VERSION) throw new Error(`StrokeCodec: unbekannte Version ${version}`);
  const strokes: Stroke[] = [];
  while (!reader.eof) strokes.push(decodeStroke(reader, strokes.at(-1)));
  return strokes;
}

/** Whether a stroke from outside may be drawn. */
export function validateStroke(stroke: Stroke | null | undefined): stroke is Stroke {
  if (!stroke || !within(stroke.n, 1, MAX_POINTS)) return false;
  const { cap, size, flow, n, pts, tilt } = stroke;
  if (!Number.isInteger(cap) || !within(cap, 0, 255) || cap === CAP_ESCAPE) return false;
  if (!within(size, 1, MAX_SIZE) || !within(flow, 0, 255)) return false;
  for (let p = 0; p < n * 3; p += 3) {
    if (!within(pts[p], 0, Q - 1) || !within(pts[p + 1], 0, Q - 1) || !within(pts[p + 2], 0, 255))
      return false;
  }
  if (!tilt) return true;
  for (let t = 0; t < n * 2; t += 2) {
    const a = tilt[t];
    const b = tilt[t + 1];
    if (!within(a, 0, 254) || !within(b, 0, 254)) return false;
    if ((a - 127) ** 2 + (b - 127) ** 2 > TILT_LIMIT ** 2) return false;
  }
  return true;
}

/** Surface coordinate 0 to 1 as a step 0 to 16383. */
export function quantize(t: number): number {
  return Math.max(0, Math.min(Q - 1, Math.round(t * (Q - 1))));
}

export function dequantize(q: number): number {
  return q / (Q - 1);
}

/** Cap index that the shop cap at a list position writes into its strokes; 5, 6 and 7 have other uses. */
export function capWire(slot: number): number {
  return slot < STOCK_CAP ? slot : slot + 3;
}

/** Depends only on what is fixed once the first point exists, so a stroke can be drawn while it grows. */
export function strokeSeed({ pts, r, g, b, size }: Stroke): number {
  const place = Math.imul(pts[0] + 1, 73856093) ^ Math.imul(pts[1] + 1, 19349663);
  const color = Math.imul(r * 65536 + g * 256 + b, 83492791);
  return (place ^ color ^ Math.imul(size + 1, 0x9e3779b1)) >>> 0;
}

/** False for anything that is not a number, too. */
function within(value: number, min: number, max: number): boolean {
  return value >= min && value <= max;
}
