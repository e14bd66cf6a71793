/*
 * Collects the colours and glass that garages, shops and the university share in one object, so
 * that their builders pick materials by name.
 */
import { bas, palette, tr } from '../kitFrame';
import { flush, om } from '../primitives';

/** Materials of the European city. */
export const M = {
  ...palette(om, {
    plaster: 0xd9d1bf,
    plasterD: 0xb3aa94,
    trim: 0xece8de,
    concrete: 0xb4b2ab,
    concreteD: 0x8d8c86,
    steel: 0x7b8088,
    steelD: 0x3c4250,
    anthr: 0x363b40,
    green: 0x2d5a3a,
    greenL: 0x3f7a4a,
    hedge: 0x2f6a35,
    black: 0x15161a,
    white: 0xf2f2f2,
    red: 0xc23b32,
    yellow: 0xe2b72f,
    blueU: 0x1d4f9e,
    grey: 0x8a8f98,
    greyL: 0xb8bec8,
    greyD: 0x5d6168,
    wood: 0x7a4b2a,
    woodD: 0x5a3d26,
    plank: 0x9a6a3a,
    brick: 0x9a4a3a,
    roofD: 0x4a4d55,
    chrome: 0xc6ccd4,
    orange: 0xe06a1a,
    post: 0xf2c500,
  }),
  glass: tr(0x7fb4d8, 0.4),
  glassD: tr(0x24323f, 0.7),
  ...palette(bas, { lampW: 0xfff2b0, lampR: 0xff2a2a, lampA: 0xffa020, lampOff: 0x2a2a2a }),
};

// Has to come after `M`, since it reads two finished materials from it: those of the garage doors'
// ribs and handles.
flush(M.greyD, M.chrome);
