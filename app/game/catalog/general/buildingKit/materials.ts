import { palette } from '../../kitFrame';
import { flush, om } from '../../primitives';

/** Materials of the building kit. */
export const K = palette(om, {
  /** Concrete panels; darker ones for canopies, sills, parapets and corner posts; their joints. */
  pan: 0xb2b0a6,
  panD: 0x97958b,
  fuge: 0x6c6a63,
  /** Window mullions. */
  rahmen: 0xe9e7e1,
  sockel: 0x7c8190,
  /** Roofing felt and ridge caps. */
  pappe: 0x45484e,
  /** Trapezoid sheet, its ribs and edge profiles; sheet-metal roofing. */
  trapez: 0x9aa1ab,
  trapezD: 0x6f7682,
  blechG: 0x7d8591,
  holz: 0x8a5a33,
  holzD: 0x5f3f25,
  /** Balcony parapets. */
  balkon: 0x7d97a6,
});

flush(K.fuge, K.blechG, K.holzD, K.balkon);

/** Thickness of the kit's walls, m. */
export const T = 0.3;
