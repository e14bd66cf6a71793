/** People who were here before: they make the feed live at the first start. */
export interface CastMember {
  name: string;
  bio: string;
  verified?: boolean;
  /** What they paint on the wall of each post, with its caption. */
  posts: readonly (readonly [tag: string, caption: string, hoursAgo: number])[];
  /** Hangs on the newest post: as one pack, or each line for its own price. */
  sells?: { pack?: number; items: readonly (readonly [code: string, qty: number, price?: number])[] };
}

export const CAST: readonly CastMember[] = [
  {
    name: 'NOVA',
    bio: 'chrome only',
    verified: true,
    posts: [
      ['NOVA', 'Rooftop before sunrise', 3],
      ['NV', 'quick one', 52],
    ],
  },
  {
    name: 'Kettle',
    bio: 'Line 4, every night',
    posts: [['KETL', 'whole side, two layers', 5]],
    sells: {
      pack: 60,
      items: [
        ['can_violet', 2],
        ['cap_fat', 1],
      ],
    },
  },
  {
    name: 'mira_x',
    bio: '',
    posts: [
      ['MIRA', 'who took the pink', 8],
      ['X', '', 75],
    ],
  },
  { name: 'Ozon', bio: 'letters first', verified: true, posts: [['OZON', 'Back wall of the depot', 11]] },
  { name: 'Tilt', bio: 'rollers & ladders', posts: [['TILT', '6 m, one bucket', 20]] },
  { name: 'Bo', bio: 'new here', posts: [['BO', 'first piece, be kind', 26]] },
  { name: 'Fresko', bio: 'trains are canvases that move', posts: [['FRSK', 'still wet', 30]] },
  { name: 'Lumen', bio: '', posts: [['LUME', 'under the lamp', 41]] },
  {
    name: 'R4SP',
    bio: 'caps for trade',
    posts: [['RASP', 'fat cap, no plan', 48]],
    sells: {
      items: [
        ['cap_skinny', 1, 12],
        ['cap_medium', 1, 15],
        ['can_chrome', 1, 35],
      ],
    },
  },
  { name: 'Juno', bio: 'stickers everywhere', posts: [['JUNO', 'find the other nine', 66]] },
  { name: 'Pavement', bio: '', posts: [['PVMT', 'corner of the square', 90]] },
  { name: 'Echo', bio: 'I only answer', posts: [['ECHO', 'echo echo echo', 120]] },
];

/** What they say below each other's posts. */
export const REMARKS = [
  'those fills!',
  'clean',
  'where is this?',
  'that outline',
  'up all night again?',
  '🔥',
  'love the drips',
];
