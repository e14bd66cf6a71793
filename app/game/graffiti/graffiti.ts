import { type Mesh, type Object3D, PerspectiveCamera, Raycaster } from 'three';
import { ARM, ARM_KEY } from '../paint/hand/armReach';
import { MAX_DIST_M, SprayTool } from '../paint/hand/SprayTool';
import { ROLLER_REACH } from '../paint/itemDefs';
import {
  decodePaintBatch,
  decodeSurfaceImage,
  encodeStrokeMsg,
  MSG_PAINT,
  MSG_SURFACE_IMG,
  splitSurfaceId,
  surfaceIdOf,
} from '../paint/paintProtocol';
import {
  decodeStrokeStandalone,
  encodeStrokeStandalone,
  type Stroke,
  validateStroke,
} from '../paint/StrokeCodec';
import { PaintSurface } from '../paint/wall/PaintSurface';
import { clamp, toNumber } from '../sim/math';
import { touchWrapper } from '../touch';
import type { Message, Send, SendBytes } from '../wire';
import { createGear, type HeldTool } from './gear';
import { createGearInput } from './gearInput';
import type { CanSlot, CapEntry, MarkerEntry, RollerEntry } from './gearItems';
import { createHandSticker } from './handSticker';
import { createHud } from './hud';
import { createMotifPainter } from './motifPainter';
import { createPicking } from './picking';
import { createSurfaces, type SurfaceEntry } from './surfaces';
import { createWallStickers } from './wallStickers';

/** Reach of a sticker in hand, m. */
const STICK_REACH = 2.5;
/** How fast a roller follows the pen, per second. */
const PEN_EASE = 26;

/** Time for drawing paint in each frame, ms. */
const PAINT_MS = 4;
const PAINT_LOADING_MS = 14;

/** One frame of the game as painting sees it. */
export interface FrameInput {
  /** First person with the pointer locked: the mouse turns the view. */
  look: boolean;
  /** Fire button held. */
  fire: boolean;
  /** ms */
  now: number;
  /** Where the paint leaves the hand; none while there is no own position. */
  origin: { x: number; y: number; z: number } | null | undefined;
  /** Aim, rad: the horizontal direction is (sin angle, cos angle) on x and z; positive pitch looks up. */
  angle: number;
  pitch: number;
  /** No window, menu or vehicle keeps the player from painting. */
  active: boolean;
}

export interface GraffitiEnv {
  camera: PerspectiveCamera;
  scene: Object3D;
  send: Send;
  sendBytes: SendBytes;
  /** The loading screen shows: more time for paint. */
  isLoading(): boolean;
  /** Told every frame whether the player paints. */
  onSpraying(spraying: boolean): void;
  /** The text on the key that opens the inventory. */
  inventoryKey(): string;
  /** The text on a fixed key. */
  keyLabel(code: string): string;
}

export type Graffiti = ReturnType<typeof createGraffiti>;

/** Everything painted in the world and the hand that paints it. One for the game view; it is never torn down. */
export function createGraffiti(env: GraffitiEnv) {
  const { camera, scene, send, sendBytes, isLoading, onSpraying } = env;
  const touch = touchWrapper();
  const now = () => performance.now();
  const sprayCamera = new PerspectiveCamera();
  const meshes: Mesh[] = [];
  const aim = new Raycaster();
  const tool = new SprayTool<CanSlot, CapEntry, RollerEntry | MarkerEntry>(sprayCamera, meshes, () =>
    hud?.updateHud(),
  );
  scene.add(tool.ring);

  const surfaces = createSurfaces({
    endStroke(oid) {
      if (tool.live && splitSurfaceId(tool.live.surface.id).oid === oid) tool.endStroke();
    },
    isAwaited: (oid) => stickers.hasStickers(oid),
    added: (entry) => stickers.stkAttachSurface(entry),
    removed(entry) {
      stickers.stkDetachSurface(entry);
      picking.forget(entry);
    },
  });
  const picking = createPicking(surfaces);
  const stickers = createWallStickers({
    send,
    surfaces,
    painter: createMotifPainter(),
    touch: touch !== undefined,
  });
  const gear = createGear({ tool, send, changed: () => hud?.updateHud() });
  const { state } = gear;
  const hand = createHandSticker({
    send,
    camera,
    // Its own: a quarter full of stickers must not keep the one in the hand waiting.
    painter: createMotifPainter(),
    now,
    online: () => state.online,
    sticker: gear.sticker,
    redraw: () => hud?.updateHud(),
  });
  // Made last: what it shows must exist.
  let hud: ReturnType<typeof createHud> | undefined;
  const card = createHud({
    gear,
    hand,
    rollerVertical: () => tool.rollerVertical,
    inventoryKey: env.inventoryKey,
    keyLabel: env.keyLabel,
    touch: touch !== undefined,
  });
  hud = card;
  const input = createGearInput({
    gear,
    hand,
    touch,
    now,
    shown: () => card.shown,
    isPainting: () => tool.live !== null,
  });

  tool.getSlot = () => {
    const can = state.holstered ? undefined : gear.can();
    return can && !can.lock ? can : null;
  };
  tool.getCap = () => state.caps[state.capSel] ?? null;
  tool.getRoller = () => gear.roller() ?? null;
  tool.getMarker = () => gear.marker() ?? null;
  tool.onCapDead = (cap) => gear.onCapDead(cap, now());
  tool.onCommit = commit;
  card.updateHud();

  let lastUpdate: number | undefined;
  let toolReady = false;
  let armFiring = false;
  let wasFiring = false;
  let pen: { x: number; y: number } | undefined;

  function commit(surface: PaintSurface, stroke: Stroke) {
    const entry = surfaces.get(surface.id);
    if (!entry) return;
    reportSize(surface.id);
    if (sendBytes(encodeStrokeMsg(surface.id, encodeStrokeStandalone(stroke)))) card.strokeSent();
  }

  /** The server needs the size of a surface before its first stroke, and for a picture of it. */
  function reportSize(sid: number) {
    const entry = surfaces.get(sid);
    if (entry && !entry.sizeSent) reportDims([entry]);
  }

  function reportDims(entries: SurfaceEntry[]) {
    if (entries.length === 0) return;
    for (const entry of entries) entry.sizeSent = true;
    send({
      t: 'paint_dims',
      list: entries.map(({ ref, face }) => [ref.oid, ref.mi, face.widthM, face.heightM]),
    });
  }

  function wipeLocal(oid: number, mi: number): number {
    const painted = tool.live && splitSurfaceId(tool.live.surface.id);
    if (painted?.oid === oid && (mi < 0 || painted.mi === mi)) tool.live = null;
    return surfaces.wipe(oid, mi);
  }

  function aimFrom({ origin, angle, pitch }: FrameInput) {
    if (!origin) return;
    const { fov, aspect, near, far } = camera;
    if (
      fov !== sprayCamera.fov ||
      aspect !== sprayCamera.aspect ||
      near !== sprayCamera.near ||
      far !== sprayCamera.far
    ) {
      Object.assign(sprayCamera, { fov, aspect, near, far });
      sprayCamera.updateProjectionMatrix();
    }
    const { x, y, z } = origin;
    const level = Math.cos(pitch) * 10;
    sprayCamera.position.set(x, y, z);
    sprayCamera.lookAt(x + Math.sin(angle) * level, y + Math.sin(pitch) * 10, z + Math.cos(angle) * level);
    sprayCamera.updateMatrixWorld();

    // A roller on a long bar reaches farther than a can.
    const reach = Math.max(MAX_DIST_M, ROLLER_REACH + state.barExt) + 1;
    meshes.length = 0;
    aim.setFromCamera(tool.center, sprayCamera);
    // Keeping a distance from walls looks at everything around, painting only ahead.
    const ray = tool.minDist > 0 ? undefined : aim.ray;
    surfaces.near([x - reach, z - reach, x + reach, z + reach], meshes, ray, ARM.radius);
  }

  /** With a pen the roller follows a little behind, as it would on a wall. */
  function aimPoint(dt: number) {
    const aim = touch?.aimNdc;
    if (!aim) {
      pen = undefined;
      tool.center.x = 0;
      tool.center.y = 0;
      return;
    }
    const share = pen && tool.live && (gear.roller()?.ml ?? 0) > 0 ? 1 - Math.exp(-PEN_EASE * dt) : 1;
    pen ??= { x: aim.x, y: aim.y };
    pen.x += (aim.x - pen.x) * share;
    pen.y += (aim.y - pen.y) * share;
    tool.center.x = pen.x;
    tool.center.y = pen.y;
  }

  function update(frame: FrameInput) {
    const enabled = frame.active && Boolean(frame.origin);
    const fire = frame.fire && !card.isPressed;
    const inHand = isToolInHand();
    const dt = lastUpdate === undefined ? 0 : Math.min(0.1, (frame.now - lastUpdate) / 1000);
    lastUpdate = frame.now;
    toolReady = enabled && inHand;
    tool.previewOn = toolReady;
    if (enabled) {
      aimPoint(dt);
      aimFrom(frame);
    }
    const mayUseArm = ARM.enabled && frame.look && !pen && toolReady;
    armFiring = mayUseArm && fire;
    if (!mayUseArm) tool.armClear();

    if (enabled && gear.sticker()) {
      const hit = picking.pick(sprayCamera, tool.center, STICK_REACH);
      hand.showPreview(hit);
      if (fire && !wasFiring) hand.tryStick(hit);
    } else hand.hidePreview();
    wasFiring = fire;

    tool.update(toolReady && fire, frame.now);
    tool.armFollow(dt, armFiring);

    const spraying = toolReady && fire && hasContent();
    gear.setSpraying(spraying);
    card.show(enabled, spraying);
    onSpraying(spraying);
    gear.flushMl(frame.now, enabled && fire ? 1500 : 300);
    stickers.stkTick(frame.now, state.online);
    PaintSurface.updateActive(isLoading() ? PAINT_LOADING_MS : PAINT_MS);
  }

  function isToolInHand(): boolean {
    if (state.stickerMode) return false;
    if (state.markerMode || state.rollerMode) return (gear.marker() ?? gear.roller()) !== undefined;
    return state.cans.length > 0 && !state.holstered;
  }

  function hasContent(): boolean {
    const wet = gear.marker() ?? gear.roller();
    if (wet) return wet.ml > 0;
    const can = gear.can();
    return can !== undefined && can.ml > 0 && !can.lock;
  }

  function onMessage(message: Message): boolean {
    switch (message.t) {
      case 'sticker':
        hand.onMessage(message);
        return false;
      case 'stk':
        stickers.onMessage(message);
        return true;
      case 'graffiti_error': {
        const text = String(message.msg || 'Graffiti could not be saved').slice(0, 160);
        console.error(text);
        card.setError(text);
        return true;
      }
      case 'paint_clear': {
        const mi = toNumber(message.mi, -1);
        wipeLocal(toNumber(message.oid), Number.isInteger(mi) ? mi : -1);
        return true;
      }
      case 'paint_need': {
        const rows = Array.isArray(message.list) ? message.list.filter(Array.isArray) : [];
        const asked = rows.map(([oid, mi]) => surfaces.get(surfaceIdOf(toNumber(oid), toNumber(mi))));
        reportDims(asked.filter((entry) => entry !== undefined));
        return true;
      }
      default:
        return false;
    }
  }

  function onBinary(frame: Uint8Array): boolean {
    if (frame[0] === MSG_PAINT) {
      const batch = decodePaintBatch(frame);
      const strokes = batch?.strokes.flatMap(readStroke) ?? [];
      if (batch && strokes.length > 0) surfaces.get(batch.surfaceId)?.surface.addStrokes(strokes);
      return true;
    }
    if (frame[0] === MSG_SURFACE_IMG) {
      const image = decodeSurfaceImage(frame);
      if (image) surfaces.get(image.surfaceId)?.surface.addBaseImage(image.picture.slice(), image.version);
      return true;
    }
    return false;
  }

  return {
    registerNode: surfaces.registerNode,
    unregisterNode: surfaces.unregisterNode,
    moveNode: surfaces.moveNode,
    keepPaint: surfaces.keepPaint,
    update,
    onMessage,
    onBinary,
    wipeLocal,
    pick: picking.pick,
    reportSize,
    setHover: picking.setHover,

    setCatalog: gear.setCatalog,
    setInventory: gear.setInventory,
    setRack: gear.setRack,
    held: (): HeldTool => gear.held(),
    levels: gear.levels,
    capInUse: () => tool.capIndex,
    stickerIcon: hand.stickerIcon,
    setStickerArtHook: hand.setArtHook,
    setIconProvider: card.setIconProvider,
    refreshHud: card.updateHud,

    /** What the tool points at; older than 150 ms it means nothing. */
    aimHit: () => tool.aimHit,
    toolInfo: () => ({ vertical: tool.rollerVertical, barExt: state.barExt }),
    dragFactor: input.dragFactor,
    toggleRoller: input.toggleRoller,
    /** A mouse press that belongs to painting alone: on the card, or the right button with a roller. */
    takePress: (button: 'left' | 'right') => card.isPressed || (button === 'right' && input.toggleRoller()),
    /** Mouse movement moves the painting hand first; the answer is the rest for the camera, or none: all of it. */
    armLook: (mx: number, my: number, sens: number) => (armFiring ? tool.armLook(mx, my, sens) : null),
    setArmReach(on: boolean) {
      ARM.enabled = on;
      try {
        localStorage.setItem(ARM_KEY, on ? '1' : '0');
      } catch {
        // Without storage the setting lasts for this visit.
      }
      if (!on) tool.armClear();
    },
    /** Least distance that the player keeps from a wall with a tool in hand, m; 0: none. */
    setMinDist(metres: unknown) {
      tool.minDist = clamp(toNumber(metres), 0, 1.5);
    },
    limitActive: () => toolReady && tool.minDist > 0,
    limitMove(px: number, py: number, pz: number, dx: number, dz: number, step: number) {
      return toolReady && tool.minDist > 0 ? tool.limitMove(px, py, pz, dx, dz, step) : null;
    },
  };
}

function readStroke(bytes: Uint8Array): Stroke[] {
  try {
    const stroke = decodeStrokeStandalone(bytes);
    return validateStroke(stroke) ? [stroke] : [];
  } catch {
    return [];
  }
}
