/*
 * Checks the phone's parts without drawing the phone: pure helpers by fixed numbers, the photo
 * store against a disk held in a variable. That variable, `stored`, is what a next start would
 * read, so the tests compare it as well as the store's own list. The order of the awaits matters
 * there, since reading and writing queue up behind one another.
 */
import { expect, test } from 'vitest';
import { fmtPhase } from '../ui/format';
import type { PhoneApp } from './appTypes';
import { photoFrame, photoSize, zoomed } from './camera';
import { cellBeside, withApp } from './homeGrid';
import { headingOf } from './phoneWithApps';
import { createPhotoStore, MAX_PHOTOS, type PhonePhoto, readPhotos } from './photoStore';

const photo = (id: string): PhonePhoto => ({ id, data: 'data:image/jpeg;base64,AAAA', land: false, t: 1 });
/**
 * `withApp` ignores an app without `render`, so even this stub needs one.
 */
const app = (id: string): PhoneApp => ({ id, name: id, icon: '', color: '', render: () => undefined });

test('the frame of a photo fits every window, and its picture is never enlarged', () => {
  const frame = (land: boolean) => {
    const { width, height } = photoFrame(1920, 1080, land);
    return `${width.toFixed(1)} x ${height.toFixed(1)}`;
  };
  expect([frame(false), frame(true)]).toEqual(['680.4 x 907.2', '1209.6 x 907.2']);
  expect(photoSize(2419.2, 1814.4)).toEqual([1400, 1050]);
  expect(photoSize(680.4, 907.2)).toEqual([680, 907]);
  let zoom = 1;
  // `toBe` wants exactly 3.2, so no floating-point remainder may pile up over the steps.
  for (let i = 0; i < 11; i++) zoom = zoomed(zoom, 0.2);
  expect(zoom).toBe(3.2);
});

test('an app keeps its cell when it is replaced, and a tenth finds none', () => {
  const nine = Array.from({ length: 9 }, (_, i) => app(String(i))).reduce(withApp, [] as readonly PhoneApp[]);
  // A full grid returns the very same array, hence `toBe`.
  expect(withApp(nine, app('ten'))).toBe(nine);
  const newer = app('4');
  expect(withApp(nine, newer)[4]).toBe(newer);
  expect(['ArrowLeft', 'ArrowUp', 'ArrowRight', 'ArrowDown'].map((code) => cellBeside(0, code))).toEqual([
    2, 6, 1, 3,
  ]);
});

test('clock and compass', () => {
  // 0.999 of 1440 minutes is 1438.56; the fraction is cut off, not rounded up to 23:59.
  expect([0, 0.25, 0.999].map(fmtPhase)).toEqual(['00:00', '06:00', '23:58']);
  expect([Math.PI, Math.PI / 2, 0, -Math.PI / 2].map((aim) => Math.round(headingOf(aim)) % 360)).toEqual([
    0, 90, 180, 270,
  ]);
});

test('a photo that can not be written is refused and takes no other with it', async () => {
  let stored: unknown = [photo('old'), { id: 'OLD', data: 'data:image/png;base64,AAAA' }, null];
  let room = true;
  const disk = {
    read: async () => stored,
    async write(photos: readonly PhonePhoto[]) {
      if (!room) throw new Error('full');
      stored = photos;
    },
  };
  const store = createPhotoStore(disk, () => {});
  // The list stays empty until the callback of the read has run as a microtask.
  await Promise.resolve();
  await Promise.resolve();
  expect(store.photos.map(({ id }) => id)).toEqual(['old']);
  expect(await store.add(photo('new'))).toBe(true);
  room = false;
  expect(await store.add(photo('newer'))).toBe(false);
  expect(readPhotos(stored).map(({ id }) => id)).toEqual(['new', 'old']);
  room = true;
  // Two are there already, so ten more fill the twelve places.
  for (let i = 2; i < MAX_PHOTOS; i++) await store.add(photo(`p${i}`));
  expect(await store.add(photo('thirteenth'))).toBe(false);
  expect(store.photos).toHaveLength(MAX_PHOTOS);
});

test('a photo deleted while the next is being written stays deleted, and the next is kept', async () => {
  let stored: unknown = [photo('old')];
  const disk = {
    read: async () => stored,
    async write(photos: readonly PhonePhoto[]) {
      // The timer keeps the write open, so that `remove` falls in its middle.
      await new Promise((done) => setTimeout(done));
      stored = photos;
    },
  };
  const store = createPhotoStore(disk, () => {});
  // Before the stored ones are read.
  const adding = store.add(photo('new'));
  await Promise.resolve();
  await Promise.resolve();
  // The open write still holds 'old'; `add` then builds its list from the current photos, so 'old'
  // doesn't return.
  store.remove('old');
  await adding;
  // Queued behind the write of `remove`, which gives no promise to wait for.
  await store.add(photo('newer'));
  expect(readPhotos(stored).map(({ id }) => id)).toEqual(['newer', 'new']);
});
