import { expect, test } from 'vitest';
import { viewOf } from './iconRenderer';
import {
  ammoShapeOf,
  bucketDesignOf,
  canDesignOf,
  capDesignOf,
  gearView,
  iconKind,
  iconKindOf,
  junkShapeOf,
  rollerDesignOf,
  viewFor,
} from './itemKind';
import { dripperSpecOf } from './paintTools';

test.each([
  ['shotgun', ammoShapeOf('', 'Buckshot 12 cal')],
  ['sniper', ammoShapeOf('', '7.62x39')],
  ['rifle', ammoShapeOf('', '9x39 pistol ammo')],
  ['pistol', ammoShapeOf('ammo_9mm')],
  ['pistol', ammoShapeOf('', '9 mm')],
  ['rifle', ammoShapeOf()],
  ['junk_spraycan', junkShapeOf('', 'Empty Spray Can')],
  ['junk_pet', junkShapeOf('', 'Plastic Bottle')],
  ['junk_pet', junkShapeOf('', 'PET bottle')],
  ['junk_can', junkShapeOf('', 'Petrol Can')],
  ['junk_newspaper', junkShapeOf('', 'Old Newspaper')],
  ['junk_cable', junkShapeOf('', 'Copper Wire')],
  ['junk_watch', junkShapeOf('', 'Wristwatch')],
  ['can_gold', canDesignOf('', 'Gold Series Red')],
  ['can_black', canDesignOf('can_red')],
  ['cap_skinny', capDesignOf('', 'fine fat')],
  ['cap_fat', capDesignOf('', 'Fat Cap', 3)],
  ['cap_skinny', capDesignOf('', '', 3)],
  ['cap_medium', capDesignOf('', '', 0)],
  ['cap_medium', capDesignOf('', '', 19)],
  ['cap_fat', capDesignOf('', '', 20)],
  ['roller_wide', rollerDesignOf('', '', 25)],
  ['roller_std', rollerDesignOf('', '', 24.9)],
  ['roller_wide', rollerDesignOf('', 'Breiter Roller')],
  ['bucket_closed', bucketDesignOf('', 'Farbeimer mit Deckel')],
  ['bucket_open', bucketDesignOf()],
  ['dripper_8', dripperSpecOf(0.8).tool],
  ['dripper_15', dripperSpecOf(1.15).tool],
  ['dripper_15', dripperSpecOf(2).tool],
  ['dripper_25', dripperSpecOf(2.1).tool],
  ['dripper_15', dripperSpecOf(-1).tool],
  ['dripper_15', dripperSpecOf()?.tool],
])('%s', (design, chosen) => expect(chosen).toBe(design));

test.each([
  ['can', { spray: 'can', code: 'sticker_can' }],
  ['sticker', { cat: 'Junk', code: 'my_sticker' }],
  ['sticker_paper', { code: 'Sheet_Paper_STICKER' }],
  ['sticker_sheet', { code: 'sticker_sheet' }],
  ['other', { code: 'stk_sheet' }],
  ['other', { cat: 'junk' }],
  ['rope', { cat: ' Climbing ' }],
  ['rope', { code: 'Climb_Rope_20m' }],
  ['harness', { cat: 'Klettern', slot: 'harness' }],
  ['junk', { cat: 'Junk', slot: 'harness' }],
  ['helmet', { slot: 'helmet,device' }],
  ['armor', { slot: 'device,armor' }],
  ['backpack', { cat: 'Munition', slot: 'backpack' }],
  ['ammo', { cat: 'Munition' }],
  ['vehicle', { vehicle: 'bike', spray: 'can' }],
  ['marker', { roller: 'marker' }],
  ['other', { roller: 'Marker' }],
])('an item of kind %s: %o', (kind, item) => expect(iconKindOf(item)).toBe(kind));

test('views are copies, stored ones are completed and kept in range', () => {
  expect(iconKind('', true, '', 'bike')).toBe('weapon');
  viewFor('marker').yaw = 1;
  expect(viewFor('marker')).toEqual(viewFor('cap'));
  expect(viewFor('')).toEqual({ yaw: -35, pitch: 20, roll: 0, zoom: 1, x: 0, y: 0 });
  expect(gearView({ slot: 'backpack' }).yaw).toBe(155);
  expect(viewOf({ yaw: 5 })).toEqual({ yaw: 5, pitch: 20, roll: 0, zoom: 1, x: 0, y: 0 });
  expect([9, 0.05, 0, Number.NaN].map((zoom) => viewOf({ zoom }).zoom)).toEqual([4, 0.2, 1, 1]);
});
