/*
 * Checks how a maker's logo is named, placed on standard models, bent and textured, without a
 * browser or network. A stubbed `document` supplies real small canvases and a stubbed `Image`
 * answers from `existing`, while `asked` records each address. Both variables are reset before
 * each test, but the texture and material caches in the logos module live on between tests. The
 * picture test therefore uses a maker that no earlier test has drawn.
 */
import { createCanvas } from '@napi-rs/canvas';
import type { CylinderGeometry } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { partMesh } from './build';
import {
  logoGeometry,
  logoHooks,
  logoKindOf,
  logoMaterial,
  makerOfType,
  resolveLogos,
  withMakerLogo,
} from './logos';
import { bucketParts, canParts, inkIconParts, markerIconParts, rollerParts } from './paintTools';
import type { Part } from './types';

/** Addresses asked for, and which of them exist. */
let asked: string[];
let existing: string | undefined;

/**
 * Stands in for the browser's image. The size must not be zero, because `loadPicture` treats an
 * empty picture as not found.
 */
class FakeImage {
  width = 512;
  height = 256;
  onload?: () => void;
  onerror?: () => void;
  set src(address: string) {
    asked.push(address);
    // Answers later, as a real load does, so `logoMaterial` has returned its drawing before any
    // picture arrives.
    setTimeout(() => (address === existing ? this.onload : this.onerror)?.());
  }
}

beforeEach(() => {
  asked = [];
  existing = undefined;
  vi.stubGlobal('document', {
    createElement() {
      const canvas = createCanvas(1, 1);
      const context = canvas.getContext('2d');
      // The canvas cannot paint a FakeImage, so drawing a picture is reduced to a call without
      // effect.
      context.drawImage = vi.fn() as unknown as typeof context.drawImage;
      return canvas;
    },
  });
  vi.stubGlobal('Image', FakeImage);
});
afterEach(() => vi.unstubAllGlobals());

const logoOf = (parts: readonly Part[]) => parts.find((part) => part.n === 'Hersteller-Logo')!;
const names = (parts: readonly Part[]) => parts.map((part) => part.n);

// A maker set on the type wins over its name. Otherwise the name must begin with a whole known
// word, so "Ruzevsman" gives no maker.
test.each([
  ['ZORAR', { name: 'ZORAR Blue' }],
  ['Zirir & Ovover', { name: 'bm gold' }],
  ['', { name: 'Ruzevsman' }],
  ['Own', { name: 'ZORAR Blue', maker: 'Own' }],
  ['', null],
])('the maker is "%s"', (maker, type) => expect(makerOfType(type && { code: 'x', ...type })).toBe(maker));

test('caps and bars carry no logo', () => {
  // `roller: 'can'` must give null although "can" is a valid kind: only `spray` may choose it.
  const kinds = [{ spray: 'can' }, { spray: 'cap' }, { roller: 'bar' }, { roller: 'ink' }, { roller: 'can' }];
  expect(kinds.map((type) => logoKindOf({ code: 'x', ...type }))).toEqual(['can', null, null, 'ink', null]);
});

test('the logo finds its place on standard models', () => {
  const can = withMakerLogo(canParts(''), 'can', 'ZORAR');
  const onCan = logoOf(can);
  expect(onCan).toMatchObject({ x: 0, z: 0, ry: -52, lr: 0.0335, lg: 'ZORAR' });
  // The width is 0.55 of the can's diameter: 0.55 * 0.066 = 0.0363, below the limit of 0.045. The
  // radius above is half the diameter plus a gap of 0.0005.
  expect([onCan.y, onCan.sx]).toEqual([expect.closeTo(0.091995, 6), expect.closeTo(0.0363, 6)]);
  expect(names(can)).not.toContain('Logo');

  const roller = rollerParts('');
  const onRoller = withMakerLogo(roller, 'roller', 'ZORAR');
  expect(logoOf(onRoller)).toMatchObject({ y: -0.0675, sx: 0.026, lr: 0.0165 });
  expect(onRoller).toHaveLength(roller.length + 1);
  expect(names(withMakerLogo(markerIconParts(), 'marker', 'ZORAR'))).not.toContain('Schrift');
});

test('a logo lies in front of a flat label over its whole width', () => {
  for (const [kind, parts] of [
    ['bucket', bucketParts('')],
    ['ink', inkIconParts()],
  ] as const) {
    const printed = withMakerLogo(parts, kind, 'RUZEV');
    const label = parts.find((part) => part.n === 'Etikett')!;
    const logo = logoOf(printed);
    expect(logo.lr).toBeUndefined();
    // Half the plate's depth plus 0.0004 keeps the logo just outside the surface.
    expect(logo.z! - (label.z + label.sz / 2)).toBeCloseTo(0.0004, 6);
    // The trailing space matters: the plate "Etikett" itself stays, only the printed lines named
    // after it go.
    expect(names(printed).filter((name) => name?.startsWith('Etikett '))).toEqual([]);
  }
});

test('models without a standard place, and logos placed by hand, stay as they are', () => {
  // Turned by -90 instead of 90, the body does not count as standing.
  const lying = [{ n: 'Körper', s: 'cyl', rx: -90, sx: 1, sz: 1 }] as Part[];
  expect(withMakerLogo(lying, 'marker', 'ZORAR')).toBe(lying);
  // "constructor" exists on every object's prototype and must not be taken for a kind.
  expect(withMakerLogo(lying, 'constructor', 'ZORAR')).toBe(lying);
  const own = [{ lg: 'ZORAR' }];
  expect(withMakerLogo(own, 'can', 'RUZEV')).toBe(own);
  const open = [{ lg: '*' }, {}];
  // Only "*" is filled in, on a copy; the caller's list keeps its "*".
  expect(withMakerLogo(open, 'can', 'RUZEV')).toEqual([{ lg: 'RUZEV' }, {}]);
  expect(open[0].lg).toBe('*');
  expect(resolveLogos(open, '  ')).toBe(open);
});

test('a bent logo has as many segments as it needs', () => {
  const segments = (degrees: number) => {
    // With radius 1 the width equals the angle in radians. One segment covers up to 20 degrees,
    // within 2 to 6: 90 / 20 rounds up to 5, while 300 is first cut to 216.
    const { parameters } = logoGeometry((degrees * Math.PI) / 180, 0.1, 1) as CylinderGeometry;
    return [parameters.radialSegments, Math.round((parameters.thetaLength * 180) / Math.PI)];
  };
  expect([10, 90, 300].map(segments)).toEqual([
    [2, 10],
    [5, 90],
    [6, 216],
  ]);
});

test('one material per maker; a picture in a folder replaces the drawing and is told', async () => {
  const [first, second] = [' zorar ', 'ZORAR'].map((lg) => partMesh({ lg }));
  expect(first.material).toBe(second.material);
  expect(logoMaterial('   ')).toBeNull();

  const heard = vi.fn();
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {});
  // The first listener throws to show that the second is still called and the error only logged.
  logoHooks.on.push(() => {
    throw new Error('window gone');
  }, heard);
  existing = 'logos/neon-works.png';
  logoMaterial('Neon/Works!');
  await expect.poll(() => heard.mock.calls).toEqual([['Neon/Works!']]);
  // The filter leaves out searches started for other makers. The order shows that the second
  // folder is tried only after the first has failed.
  expect(asked.filter((address) => address.includes('neon'))).toEqual([
    '../logos/neon-works.png',
    'logos/neon-works.png',
  ]);
  expect(complaint).toHaveBeenCalledOnce();
  complaint.mockRestore();
  // The hook list is shared by the whole module, so the listeners must not outlive the test.
  logoHooks.on.length = 0;
});
