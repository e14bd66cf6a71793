import { randomBytes } from 'node:crypto';
import type { ServerResponse } from 'node:http';
import { MSG_CCTV_FRAME } from '../../app/game/admin/moderation/cctv/cameras';
import { toNumber } from '../../app/game/sim/math';
import type { Message } from '../../app/game/wire';
import { Nonsense, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';

const MAX = Number.MAX_SAFE_INTEGER;
/** Whoever has fetched a still picture counts as a viewer for this long, ms. */
const VIEWING = 10_000;
/** A first picture is waited for this long, ms. */
const PATIENCE = 4000;
const BOUNDARY = 'frame';

/** What an administrator sets of a camera, with its limits. */
const LIMITS = {
  x: [-1e4, 1e4],
  y: [-1e3, 1e4],
  z: [-1e4, 1e4],
  yaw: [-1e9, 1e9],
  pitch: [-80, 80],
  fov: [20, 110],
  sweep: [0, 360],
  speed: [1, 90],
  pub: [0, 1],
} as const;

interface Camera {
  readonly row: { id: number; name: string; token: string } & Record<keyof typeof LIMITS, number>;
  picture: Uint8Array | undefined;
  /** Pages that get every new picture. */
  readonly streams: Set<ServerResponse>;
  /** Requests for one picture that wait for it. */
  readonly waiting: Set<(picture: Uint8Array) => void>;
  /** Until when a picture is wanted, ms. */
  wantedUntil: number;
  /** What the administrators were told. */
  wanted: boolean;
}

/** Surveillance cameras: an administrator's client draws them, the website shows them. */
export function cctvFamily(game: Game): Family {
  const cameras = new Map<number, Camera>();
  const watching = new Map<Player, number>();
  let lastId = 0;

  const answer = (player: Player, a: string, fields: object) => player.send({ t: 'cctv', a, ...fields });
  const newToken = () => randomBytes(16).toString('base64url');

  function tellAll(): void {
    const cams = [...cameras.values()].map(({ row }) => row);
    for (const player of game.players.values()) if (player.admin) answer(player, 'list', { cams });
  }

  function take(camera: Camera, message: Message): void {
    if (typeof message.name === 'string') camera.row.name = message.name.slice(0, 40) || 'Camera';
    for (const [field, [min, max]] of Object.entries(LIMITS)) {
      const value = message[field];
      if (value === undefined) continue;
      if (typeof value !== 'number' || !(value >= min && value <= max)) throw new Nonsense(`cctv.${field}`);
      camera.row[field as keyof typeof LIMITS] = value;
    }
  }

  /** Whoever watches has to ask again. */
  function dismiss({ streams }: Camera): void {
    for (const stream of streams) stream.end();
    streams.clear();
  }

  const wishes: Record<string, (player: Player, message: Message) => void> = {
    list: (player) => answer(player, 'list', { cams: [...cameras.values()].map(({ row }) => row) }),
    watch(player, message) {
      const id = wholeIn(message, 'id', 0, MAX);
      if (id === 0) watching.delete(player);
      else watching.set(player, id);
      const camera = cameras.get(id);
      if (camera?.wanted) answer(player, 'want', { id, on: true });
    },
    add(player, message) {
      const id = ++lastId;
      const place = { x: 0, y: 3, z: 0, yaw: 0, pitch: 0, fov: 60, sweep: 0, speed: 20, pub: 0 };
      const camera: Camera = {
        row: { id, name: 'Camera', token: newToken(), ...place },
        ...{ picture: undefined, wantedUntil: 0, wanted: false, streams: new Set(), waiting: new Set() },
      };
      take(camera, message);
      cameras.set(id, camera);
      tellAll();
      answer(player, 'select', { id });
      answer(player, 'ok', { msg: 'Camera added' });
    },
    del(player, message) {
      const camera = cameras.get(wholeIn(message, 'id', 1, MAX));
      if (!camera) return;
      cameras.delete(camera.row.id);
      dismiss(camera);
      tellAll();
      answer(player, 'ok', { msg: 'Camera deleted' });
    },
    set(player, message) {
      const camera = cameras.get(wholeIn(message, 'id', 1, MAX));
      if (!camera) return void answer(player, 'err', { msg: 'This camera is gone' });
      take(camera, message);
      if (!camera.row.pub) dismiss(camera);
      tellAll();
      answer(player, 'ok', { msg: 'Saved' });
    },
    key(player, message) {
      const camera = cameras.get(wholeIn(message, 'id', 1, MAX));
      if (!camera) return;
      camera.row.token = newToken();
      dismiss(camera);
      tellAll();
      answer(player, 'ok', { msg: 'New key issued' });
    },
  };

  function show({ streams, waiting }: Camera, picture: Uint8Array): void {
    for (const stream of streams) sendPart(stream, picture);
    for (const done of waiting) done(picture);
    waiting.clear();
  }

  const answers: Record<string, (response: ServerResponse, camera: Camera) => void> = {
    jpg(response, camera) {
      const isFresh = camera.wanted && camera.picture;
      camera.wantedUntil = performance.now() + VIEWING;
      if (isFresh) return sendPicture(response, isFresh);
      const done = (picture: Uint8Array) => {
        clearTimeout(timer);
        sendPicture(response, picture);
      };
      const timer = setTimeout(() => {
        camera.waiting.delete(done);
        if (camera.picture) sendPicture(response, camera.picture);
        else response.writeHead(503).end('No picture yet');
      }, PATIENCE);
      camera.waiting.add(done);
    },
    mjpg(response, camera) {
      response.writeHead(200, { 'content-type': `multipart/x-mixed-replace; boundary=${BOUNDARY}` });
      if (camera.picture) sendPart(response, camera.picture);
      camera.streams.add(response);
      response.on('close', () => camera.streams.delete(response));
    },
    html(response, { row: { id, token } }) {
      const page = `<!doctype html><title>CCTV</title><style>body{margin:0;background:#000}img{width:100%}</style>
<img src="${id}.mjpg?k=${token}" alt="">`;
      response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(page);
    },
  };

  return {
    messages: {
      cctv(player, message) {
        const a = textOf(message, 'a', 16);
        if (!Object.hasOwn(wishes, a)) throw new Nonsense(`cctv.a ${a}`);
        if (player.admin) wishes[a](player, message);
        else answer(player, 'err', { msg: 'You may not do this.' });
      },
    },
    frames: {
      [MSG_CCTV_FRAME](player, frame) {
        if (!player.admin || frame.length < 7) return;
        const id = new DataView(frame.buffer, frame.byteOffset).getUint32(1, true);
        const camera = cameras.get(id);
        const isJpeg = frame[5] === 0xff && frame[6] === 0xd8;
        if (!camera || !isJpeg || watching.get(player) !== id) return;
        camera.picture = frame.slice(5);
        show(camera, camera.picture);
      },
    },
    onTick() {
      for (const camera of cameras.values()) {
        const wanted = camera.streams.size > 0 || camera.wantedUntil > performance.now();
        if (wanted === camera.wanted) continue;
        camera.wanted = wanted;
        const { id } = camera.row;
        for (const [player, watched] of watching)
          if (watched === id) answer(player, 'want', { id, on: wanted });
      }
    },
    onLeave: (player) => void watching.delete(player),
    onRequest(request, response) {
      const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
      const [, id, kind] = /^\/cctv\/(\d+)\.(jpg|mjpg|html)$/.exec(pathname) ?? [];
      if (!id) return false;
      const camera = cameras.get(toNumber(id));
      // Whether a camera exists is nobody's business without its key.
      if (!camera?.row.pub || searchParams.get('k') !== camera.row.token) response.writeHead(404).end();
      else answers[kind](response, camera);
      return true;
    },
  };
}

function sendPicture(response: ServerResponse, picture: Uint8Array): void {
  response.writeHead(200, { 'content-type': 'image/jpeg', 'cache-control': 'no-store' }).end(picture);
}

function sendPart(response: ServerResponse, picture: Uint8Array): void {
  response.write(`--${BOUNDARY}\r\ncontent-type: image/jpeg\r\ncontent-length: ${picture.length}\r\n\r\n`);
  response.write(picture);
  response.write('\r\n');
}
