import { expect, test } from 'vitest';
import { newLayer } from './catalog';
import { readSounds } from './serverSounds';

test('a stored entry is read with all it says', () => {
  const layer = { ...newLayer('sounds/rain.ogg'), offset: 0.5, volume: 0, mute: true };
  const storm = {
    ...{ file: ['sounds/a.ogg', 'sounds/b.ogg'], group: 'ambient', volume: 0, loop: false, spatial: true },
    ...{ pitchVar: 0, volVar: 0.1, maxVoices: 0, cooldown: 250, refDist: 0, maxDist: 400, panNear: 6 },
    ...{ start: 0, dur: 0, fadeIn: 2, fadeOut: 0, joinOffset: -0.5, joinFade: 0, loopFade: 1 },
    layers: [layer],
  };
  const empty = { layers: [] };
  expect(Object.fromEntries(readSounds({ storm, empty }))).toEqual({ storm, empty });
});

test('a stored layer without numbers has the usual ones', () => {
  const layers = [{ file: 'sounds/rain.ogg' }, { file: 'sounds/heli.ogg', volume: null, offset: 'soon' }];
  expect(readSounds({ storm: { layers } }).get('storm')?.layers).toEqual([
    newLayer('sounds/rain.ogg'),
    newLayer('sounds/heli.ogg'),
  ]);
});

test('what was stored as 1 is switched on', () => {
  const storm = { loop: 1, spatial: 1, layers: [{ file: 'sounds/rain.ogg', mute: 1 }] };
  const read = readSounds({ storm }).get('storm');
  expect([read?.loop, read?.spatial, read?.layers?.[0].mute]).toEqual([true, true, true]);
});
