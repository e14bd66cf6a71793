import { palette } from '../kitFrame';
import { flush, gm, om } from '../primitives';

/**
 * Colours of what one sprays on. The material of a big body belongs to that body alone, so that each of
 * its sides is one whole face; fittings take theirs from the common set.
 */
export const CT = {
  ...palette(om, {
    conc: 0xa9a9a4,
    concL: 0xcfcdc6,
    concD: 0x84847f,
    sound: 0x76867c,
    ply: 0xb99a68,
    tarp: 0x5c7a96,
    magenta: 0xe0107a,
    kiosk: 0x3e6f8e,
    cBlue: 0x2f5f9a,
    cRed: 0xa6382e,
    cGreen: 0x3c6e4a,
    cOrange: 0xd9822b,
    freight: 0x6b3a2c,
    freightD: 0x4f2b20,
    sbG: 0xcfd2d6,
    sbR: 0xb8282e,
    bus: 0xf2c500,
    van: 0xf0f0ee,
    lkw: 0xe9e9e4,
    cab: 0x2f5f8f,
    tire: 0x1c1d21,
    vend: 0xcc2f2f,
    cabinet: 0xb9b49a,
    stone: 0xc4bfb2,
    patina: 0x55705f,
    plaster: 0xc9a78a,
    tt: 0x5f8a9a,
    office: 0xe4e2da,
    toilet: 0x4f5a66,
  }),
  court: gm(0x3f6f8a, 2),
  line: gm(0xf0f0f0, 3),
};

flush(CT.concD);
