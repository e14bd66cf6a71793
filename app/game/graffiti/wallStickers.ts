import { BufferAttribute, BufferGeometry, CanvasTexture, type Mesh, SRGBColorSpace } from 'three';
import { splitSurfaceId } from '../paint/paintProtocol';
import { toNumber } from '../sim/math';
import type { Message, Send } from '../wire';
import type { PaintFace } from './faces';
import { STICKER_M } from './motif';
import type { MotifPainter } from './motifPainter';
import { makeDecal, makePaintMaterial, type PaintMaterial } from './paintLayer';
import type { SurfaceEntry, Surfaces } from './surfaces';

/** Stickers on one object: more than find room on it. */
const MAX_STICKERS = 10_000;
const REQUEST_MS = 150;
const REQUEST_SIZE = 16;
/** A motif that did not come is asked for again after this time. */
const RETRY_MS = 15_000;
/** The picture of a motif that hangs on no loaded wall is freed after this time. */
const UNSEEN_MS = 60_000;

/** One stuck sticker, as the server sends it. */
export interface WallSticker {
  /** A higher id is a newer sticker. */
  id: number;
  sid: number;
  /** Motif id. */
  art: number;
  /** Centre on the surface, from the left and from the lower edge, 0 to 1. */
  u: number;
  v: number;
  /** Degrees, counter-clockwise seen from the front. */
  rot: number;
  /** Edge on the wall, m. */
  sizeM: number;
  /** Edge that the motif was drawn on, m. */
  srcM: number;
}

interface StuckSticker {
  record: WallSticker;
  quad: Mesh | undefined;
}

interface MotifArt {
  srcM: number;
  /** Its strokes are wanted, or have come. */
  wanted: boolean;
  /** Being drawn, or found unreadable. */
  taken: boolean;
  material: PaintMaterial | undefined;
  /** Stickers that show it, and how many of them hang on loaded walls. */
  refs: number;
  quads: number;
  askedAt: number;
  /** The last time it hung somewhere. */
  seenAt: number;
}

export interface WallStickersEnv {
  send: Send;
  surfaces: Pick<Surfaces, 'get' | 'layerOf'>;
  painter: MotifPainter;
  touch: boolean;
}

export type WallStickers = ReturnType<typeof createWallStickers>;

/** The stickers on the walls. Records are kept while their object is not loaded; quads exist only on surfaces. */
export function createWallStickers({ send, surfaces, painter, touch }: WallStickersEnv) {
  const texturePx = touch ? 384 : 512;
  const stickers = new Map<number, StuckSticker>();
  const bySid = new Map<number, Set<number>>();
  const counts = new Map<number, number>();
  const motifs = new Map<number, MotifArt>();
  const requests: number[] = [];
  const asked = new Set<number>();
  let lastRequest = Number.NEGATIVE_INFINITY;

  function stkAdd(given: unknown) {
    const record = readSticker(given);
    if (!record || stickers.has(record.id)) return;
    const { id, sid, art, srcM } = record;
    stickers.set(id, { record, quad: undefined });
    const onSurface = bySid.get(sid);
    if (onSurface) onSurface.add(id);
    else bySid.set(sid, new Set([id]));
    const { oid } = splitSurfaceId(sid);
    counts.set(oid, (counts.get(oid) ?? 0) + 1);
    let motif = motifs.get(art);
    if (!motif) {
      const unseen = { refs: 0, quads: 0, askedAt: 0, seenAt: 0 };
      motif = { srcM: 0, wanted: false, taken: false, material: undefined, ...unseen };
      motifs.set(art, motif);
    }
    want(art, motif);
    motif.refs++;
    motif.srcM ||= srcM;
    const entry = motif.material && surfaces.get(sid);
    if (entry) stkBuildMesh(id, entry);
  }

  function want(art: number, motif: MotifArt) {
    if (motif.wanted) return;
    motif.wanted = true;
    requests.push(art);
  }

  function stkRemove(id: number) {
    const sticker = stickers.get(id);
    if (!sticker) return;
    const { sid, art } = sticker.record;
    removeQuad(sticker);
    stickers.delete(id);
    const onSurface = bySid.get(sid);
    onSurface?.delete(id);
    if (onSurface?.size === 0) bySid.delete(sid);
    const { oid } = splitSurfaceId(sid);
    const left = (counts.get(oid) ?? 1) - 1;
    if (left > 0) counts.set(oid, left);
    else counts.delete(oid);
    const motif = motifs.get(art);
    if (!motif || --motif.refs > 0) return;
    motifs.delete(art);
    freePicture(motif);
  }

  function freePicture(motif: MotifArt) {
    motif.material?.map?.dispose();
    motif.material?.dispose();
    motif.material = undefined;
    motif.wanted = motif.taken = false;
  }

  function removeWhere(isGone: (record: WallSticker) => boolean) {
    for (const { record } of [...stickers.values()]) if (isGone(record)) stkRemove(record.id);
  }

  /** The stickers of an object become exactly the list. */
  function stkSyncOid(oid: number, list: unknown[]) {
    const listed = new Set<number>();
    for (const record of list) {
      listed.add(toNumber((record as WallSticker | null)?.id, Number.NaN));
      stkAdd(record);
    }
    removeWhere(({ id, sid }) => splitSurfaceId(sid).oid === oid && !listed.has(id));
  }

  function stkClear(sid: number, oid: number) {
    removeWhere((record) => (sid >= 0 ? record.sid === sid : splitSurfaceId(record.sid).oid === oid));
  }

  function stkArtIn(message: Message) {
    const id = toNumber(message.id, Number.NaN);
    const motif = motifs.get(id);
    if (!motif || motif.taken) return;
    motif.taken = true;
    asked.delete(id);
    if (toNumber(message.srcM) > 0) motif.srcM = toNumber(message.srcM);
    painter.paint({
      data: String(message.data ?? ''),
      srcM: motif.srcM,
      size: texturePx,
      done: (picture) => showMotif(id, motif, picture),
      failed: (error) => console.error('Sticker art unreadable', id, error),
    });
  }

  function showMotif(id: number, motif: MotifArt, picture: HTMLCanvasElement) {
    if (motifs.get(id) !== motif) return;
    const texture = new CanvasTexture(picture);
    texture.colorSpace = SRGBColorSpace;
    texture.anisotropy = touch ? 4 : 8;
    motif.material = makePaintMaterial();
    motif.material.map = texture;
    motif.material.visible = true;
    for (const { record } of stickers.values()) {
      const entry = record.art === id ? surfaces.get(record.sid) : undefined;
      if (entry) stkBuildMesh(record.id, entry);
    }
  }

  function stkBuildMesh(id: number, entry: SurfaceEntry) {
    const sticker = stickers.get(id);
    const motif = sticker && motifs.get(sticker.record.art);
    if (!motif || sticker.quad) return;
    if (!motif.material) {
      want(sticker.record.art, motif);
      return;
    }
    sticker.quad = makeDecal(stickerGeometry(sticker.record, entry.face), motif.material, entry.face, id);
    motif.quads++;
    const layer = surfaces.layerOf(entry);
    layer.add(sticker.quad);
    sticker.quad.updateMatrixWorld(true);
  }

  function removeQuad(sticker: StuckSticker) {
    if (!sticker.quad) return;
    sticker.quad.removeFromParent();
    sticker.quad.geometry.dispose();
    sticker.quad = undefined;
    motifs.get(sticker.record.art)!.quads--;
  }

  function stkTick(now: number, online: boolean) {
    for (const motif of motifs.values()) {
      if (motif.quads > 0 || !motif.material) motif.seenAt = now;
      else if (now - motif.seenAt > UNSEEN_MS) freePicture(motif);
    }
    if (!online || now - lastRequest < REQUEST_MS) return;
    for (const id of asked) {
      const motif = motifs.get(id);
      if (motif && !motif.taken && now - motif.askedAt < RETRY_MS) continue;
      asked.delete(id);
      if (motif && !motif.taken) requests.push(id);
    }
    const ids = requests.splice(0, REQUEST_SIZE).filter((id) => motifs.has(id));
    if (ids.length === 0) return;
    lastRequest = now;
    send({ t: 'stk', a: 'art', ids });
    for (const id of ids) {
      motifs.get(id)!.askedAt = now;
      asked.add(id);
    }
  }

  return {
    stkAdd,
    stkRemove,
    stkSyncOid,
    stkClear,
    stkArtIn,
    /** Once per frame: asks for motifs, and lets go of those long out of sight. */
    stkTick,
    stkAttachSurface(entry: SurfaceEntry) {
      for (const id of bySid.get(entry.sid) ?? []) stkBuildMesh(id, entry);
    },
    stkDetachSurface(entry: SurfaceEntry) {
      for (const id of bySid.get(entry.sid) ?? []) removeQuad(stickers.get(id)!);
    },
    /** Whether an object carries stickers. */
    hasStickers: (oid: number) => counts.has(oid),
    onMessage(message: Message) {
      const [sid, oid] = [toNumber(message.sid, -1), toNumber(message.oid, -1)];
      if (message.a === 'list')
        stkSyncOid(oid, Array.isArray(message.list) ? message.list.slice(0, MAX_STICKERS) : []);
      else if (message.a === 'add') stkAdd(message.s);
      else if (message.a === 'del') stkRemove(toNumber(message.id, -1));
      else if (message.a === 'clear') stkClear(sid, oid);
      else if (message.a === 'art') stkArtIn(message);
    },
  };
}

/** A record from the server, or nothing when a field is out of range. */
function readSticker(given: unknown): WallSticker | undefined {
  if (typeof given !== 'object' || given === null) return undefined;
  const fields = given as Record<keyof WallSticker, unknown>;
  const read = (field: keyof WallSticker) => toNumber(fields[field], Number.NaN);
  const record: WallSticker = {
    id: read('id'),
    sid: read('sid'),
    art: read('art'),
    u: read('u'),
    v: read('v'),
    rot: toNumber(fields.rot),
    // Both are missing in stickers from before sizes existed.
    sizeM: toNumber(fields.sizeM ?? STICKER_M, Number.NaN),
    srcM: toNumber(fields.srcM ?? STICKER_M, Number.NaN),
  };
  const { id, sid, art, u, v, sizeM, srcM } = record;
  const isValid =
    [id, sid, art].every(Number.isSafeInteger) &&
    u >= 0 &&
    u <= 1 &&
    v >= 0 &&
    v <= 1 &&
    sizeM >= 0.02 &&
    sizeM <= 3 &&
    srcM > 0;
  return isValid ? record : undefined;
}

/** The quad of a sticker in the frame of its face, in mesh units. */
function stickerGeometry({ u, v, rot, sizeM }: WallSticker, face: PaintFace): BufferGeometry {
  const vs = isUpsideDown(face) ? -1 : 1;
  const [x, y] = [(u - 0.5) * face.widthM, (v - 0.5) * vs * face.heightM];
  const [c, s] = [Math.cos((rot * Math.PI) / 180), Math.sin((rot * Math.PI) / 180)];
  const half = sizeM / 2;
  const corner = (right: number, up: number) => [
    (x + right * c - up * s) / Math.max(face.scaleU, 1e-6),
    (y + vs * (right * s + up * c)) / Math.max(face.scaleV, 1e-6),
    0,
  ];
  const corners = [corner(-half, half), corner(half, half), corner(-half, -half), corner(half, -half)].flat();
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(new Float32Array(corners), 3));
  geometry.setAttribute('uv', new BufferAttribute(new Float32Array([0, 1, 1, 1, 0, 0, 1, 0]), 2));
  geometry.setAttribute(
    'normal',
    new BufferAttribute(new Float32Array([0, 0, 1, 0, 0, 1, 0, 0, 1, 0, 0, 1]), 3),
  );
  geometry.setIndex([0, 2, 1, 1, 2, 3]);
  return geometry;
}

/** The v axis of an upright face points down where its model is mirrored. */
export function isUpsideDown({ worldV }: PaintFace): boolean {
  return worldV.y < -0.7;
}
