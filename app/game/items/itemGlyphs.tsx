/*
 * Draws simple SVG pictures for items and empty slots. Glyph looks up a drawing by its icon key
 * and passes it the colour, fill and size it was given; a drawing takes what it needs and falls
 * back to its own defaults. The drawings are plain functions without state that share a few
 * colours and the Drawing frame. Their shapes are painted in source order, so later ones cover
 * earlier ones, and reordering them changes the picture.
 */
import type { ComponentChildren, JSX } from 'preact';
import { clamp } from '../sim/math';

/** What a drawing is told about the item; each uses what it needs. */
export interface GlyphLook {
  /**
   * Undefined selects the drawing's default colour. Drawings with fixed colours, such as the
   * roller and the phone, ignore it.
   */
  color?: string;
  /** Share of paint in a can. */
  fill?: number;
  /** Nozzle radius of a cap in mm. */
  size?: number;
}

/**
 * Stands in for the paint or ink colour where none is given, and serves as an accent in drawings
 * with fixed colours.
 */
const LIME = '#c6ff3d';
/**
 * Default of the hoodie, hat and backpack.
 */
const CLOTH = '#3a4356';
const DARK = '#232a36';
const STEEL = '#8a96a8';
const LIGHT = '#d6deea';
const ORANGE = '#f58214';

/**
 * Coordinates in the drawings are units of this view box, 64×64 or 40×64 when narrow. Shapes
 * inherit fill "none", which keeps outlines hollow; one with neither a fill nor a stroke of its
 * own would not be seen. No width or height is set, so the size has to come from the styles around
 * it.
 */
const Drawing = ({ narrow, children }: { narrow?: boolean; children: ComponentChildren }) => (
  <svg viewBox={narrow ? '0 0 40 64' : '0 0 64 64'} fill="none" aria-hidden="true">
    {children}
  </svg>
);

/**
 * The sheet's outline cuts off the lower right corner from (54, 40) to (40, 56), and the second
 * path fills in the fold along that same edge.
 */
const Sticker = () => (
  <Drawing>
    <path d="M10 12a4 4 0 0 1 4-4h36a4 4 0 0 1 4 4v28L40 56H14a4 4 0 0 1-4-4z" fill={LIGHT} />
    <path d="M54 40 40 56V44a4 4 0 0 1 4-4z" fill={STEEL} />
    <path d="m17 40 9-13 7 9 5-6 8 10z" fill="#b06bff" />
    <circle cx="43" cy="20" r="5" fill={LIME} />
  </Drawing>
);

const Can = ({ color = LIME, fill = 1 }: GlyphLook) => {
  // The inner svg is a window as high as the paint, standing on the can's floor at y 60. At a fill
  // of 0.5 it is 17 high and starts at y 43. The coloured body inside is shifted by height − 34,
  // here −17, which puts it back at y 26, so the rounded bottom stays in place and just the top is
  // cropped. At 0 the window has no height and nothing is drawn.
  const height = 34 * clamp(fill, 0, 1);
  // The shine and the outline come after the paint, or a full can would hide them.
  return (
    <Drawing narrow>
      <rect x="15" y="4" width="10" height="8" rx="2" fill={LIGHT} />
      <path d="M9 26c0-8 5-13 11-13s11 5 11 13z" fill={STEEL} />
      <rect x="7" y="26" width="26" height="34" rx="5" fill={DARK} />
      <svg x="7" y={60 - height} width="26" height={height} aria-hidden="true">
        <rect y={height - 34} width="26" height="34" rx="5" fill={color} />
      </svg>
      <rect x="11" y="30" width="4" height="26" rx="2" fill="#fff" opacity=".28" />
      <rect x="7.5" y="26.5" width="25" height="33" rx="4.5" stroke="#fff" stroke-opacity=".22" />
    </Drawing>
  );
};

/**
 * The hole grows with the size: 8 mm gives a radius of 9. From 20 mm on it stays at 18, just
 * inside the dashed ring's radius of 19, and it does not shrink below 4.
 */
const Nozzle = ({ size = 8 }: GlyphLook) => (
  <Drawing>
    <circle cx="32" cy="32" r="25" fill={DARK} stroke={STEEL} stroke-width="3" />
    <circle cx="32" cy="32" r="19" stroke={STEEL} stroke-width="1.5" stroke-dasharray="3 4" />
    <circle
      cx="32"
      cy="32"
      r={clamp(3 + 0.75 * size, 4, 18)}
      fill="#0d0f14"
      stroke={LIME}
      stroke-width="2.5"
    />
  </Drawing>
);

/**
 * Drawn upright and then turned by 40 degrees around the centre, so the coordinates are those of a
 * standing marker. The colour goes to the upper end.
 */
const Marker = ({ color = LIME }: GlyphLook) => (
  <Drawing>
    <g transform="rotate(40 32 32)">
      <rect x="25" y="24" width="14" height="34" rx="4" fill={LIGHT} />
      <rect x="25" y="36" width="14" height="10" fill={DARK} />
      <path d="M25 24V11a4 4 0 0 1 4-4h6a4 4 0 0 1 4 4v13z" fill={color} />
      <rect x="28" y="11" width="3" height="10" rx="1.5" fill="#fff" opacity=".4" />
    </g>
  </Drawing>
);

/**
 * The wire ends at y 40, one unit below the grip's upper edge, so the grip painted after it hides
 * the open end.
 */
const Roller = () => (
  <Drawing>
    <rect x="8" y="10" width="42" height="16" rx="5" fill={LIME} />
    <rect x="8" y="10" width="6" height="16" rx="3" fill="#fff" opacity=".35" />
    <path d="M50 18h6v14H32v8" stroke={STEEL} stroke-width="3.5" stroke-linejoin="round" />
    <rect x="27" y="39" width="10" height="19" rx="4" fill={ORANGE} />
  </Drawing>
);

const Cutter = () => (
  <Drawing>
    <g transform="rotate(45 32 32)">
      <path d="M27 4h10v18H27z" fill={LIGHT} />
      <path d="M27 4h10l-10 8z" fill="#0d0f14" />
      <rect x="24" y="20" width="16" height="40" rx="4" fill={CLOTH} />
      <rect x="28" y="26" width="8" height="12" rx="2" fill={ORANGE} />
    </g>
  </Drawing>
);

const Phone = () => (
  <Drawing>
    <rect x="17" y="5" width="30" height="54" rx="6" fill={DARK} stroke={STEEL} stroke-width="2.5" />
    <path d="M24 18h16M24 26h16M24 34h9" stroke={LIME} stroke-width="3" stroke-linecap="round" />
    <path d="M28 52h8" stroke={STEEL} stroke-width="2.5" stroke-linecap="round" />
  </Drawing>
);

/**
 * Pocket and hood opening are translucent black over the fabric, so they darken whatever colour is
 * given instead of needing a second one.
 */
const Hoodie = ({ color = CLOTH }: GlyphLook) => (
  <Drawing>
    <path d="M22 13 8 22 5 52h10l3-17v22h28V35l3 17h10l-3-30-14-9z" fill={color} />
    <path d="M20 15c0-14 24-14 24 0 0 6-6 12-12 12s-12-6-12-12z" fill={color} />
    <path d="M24 16c0-8 16-8 16 0 0 4-4 8-8 8s-8-4-8-8z" fill="#0d0f14" opacity=".6" />
    <path d="M24 45h16l3 8H21z" fill="#000" opacity=".25" />
    <path d="M28 25v10M36 25v10" stroke={LIGHT} stroke-width="2" stroke-linecap="round" />
  </Drawing>
);

/**
 * The brim is painted twice with the same path, first in the colour and then in black at 0.3,
 * which gives a darker shade of it. Change both paths together.
 */
const Hat = ({ color = CLOTH }: GlyphLook) => (
  <Drawing>
    <path d="M9 40C7 22 19 13 31 13s22 9 21 24z" fill={color} />
    <path d="M31 13c-6 6-8 15-8 26M31 13c6 6 9 14 9 25" stroke="#000" stroke-opacity=".3" stroke-width="2" />
    <path d="M9 40c15-5 30-6 43-3 6 2 9 6 7 10-14-5-34-6-50-7z" fill={color} />
    <path d="M9 40c15-5 30-6 43-3 6 2 9 6 7 10-14-5-34-6-50-7z" fill="#000" opacity=".3" />
    <circle cx="31" cy="13" r="2.5" fill={LIGHT} />
  </Drawing>
);

const Backpack = ({ color = CLOTH }: GlyphLook) => (
  <Drawing>
    <path d="M24 14V9a4 4 0 0 1 4-4h8a4 4 0 0 1 4 4v5" stroke={STEEL} stroke-width="3" />
    <path d="M13 28c0-10 7-16 19-16s19 6 19 16v26a5 5 0 0 1-5 5H18a5 5 0 0 1-5-5z" fill={color} />
    <path d="M13 30h38" stroke="#000" stroke-opacity=".35" stroke-width="2.5" />
    <rect x="20" y="37" width="24" height="16" rx="4" fill="#000" opacity=".25" />
    <path d="M28 37v5M36 37v5" stroke={LIGHT} stroke-width="2" stroke-linecap="round" />
  </Drawing>
);

const Tool = () => (
  <Drawing>
    <path
      d="M33 8C17 8 6 19 6 33s11 23 23 23c5 0 6-4 4-8s0-8 6-8h9c6 0 10-4 10-10C58 17 47 8 33 8z"
      fill={LIGHT}
    />
    <circle cx="20" cy="25" r="4.5" fill="#e5484d" />
    <circle cx="32" cy="18" r="4.5" fill="#fbbf24" />
    <circle cx="45" cy="24" r="4.5" fill="#3dd6ff" />
    <circle cx="17" cy="38" r="4.5" fill={LIME} />
  </Drawing>
);

const Drink = ({ color = '#3dd6ff' }: GlyphLook) => (
  <Drawing narrow>
    <path d="M10 8h20l3 6v42l-3 4H10l-3-4V14z" fill={color} />
    <path d="M10 8h20l3 6H7zM7 56h26l-3 4H10z" fill={LIGHT} />
    <path d="M23 20 12 38h7l-3 14 12-19h-7z" fill="#fff" />
  </Drawing>
);

/**
 * The curve on the white disc repeats the wrapper's colour.
 */
const Snack = ({ color = '#ffb020' }: GlyphLook) => (
  <Drawing>
    <path d="M14 8h36l-2 8 2 32-1 8H15l-1-8 2-32z" fill={color} />
    <path d="M14 8h36l-2 6H16zM15 56h34l1-6H14z" fill="#000" opacity=".25" />
    <circle cx="32" cy="32" r="10" fill="#fff" opacity=".85" />
    <path d="M27 34c2-6 8-6 10-1" stroke={color} stroke-width="3" stroke-linecap="round" />
  </Drawing>
);

/**
 * The leg loops are bare strokes and rely on the inherited fill "none". The buckle comes last to
 * lie over the belt.
 */
const Harness = () => (
  <Drawing>
    <rect x="8" y="14" width="48" height="9" rx="4" fill={ORANGE} />
    <ellipse cx="20" cy="42" rx="11" ry="13" stroke={ORANGE} stroke-width="6" />
    <ellipse cx="44" cy="42" rx="11" ry="13" stroke={ORANGE} stroke-width="6" />
    <path d="M20 23v7M44 23v7" stroke={STEEL} stroke-width="4" />
    <rect x="27" y="11" width="10" height="15" rx="3" fill={DARK} stroke={LIGHT} stroke-width="2.5" />
  </Drawing>
);

/**
 * The two coils have horizontal radii of 20 and 13 with strokes 5 wide, so they reach in to 17.5
 * and out to 15.5 and leave a gap of 2 between them.
 */
const Rope = () => (
  <Drawing>
    <ellipse cx="30" cy="30" rx="20" ry="21" stroke="#d9c48a" stroke-width="5" />
    <ellipse cx="30" cy="30" rx="13" ry="14" stroke="#b79c5c" stroke-width="5" />
    <path d="M20 8h20v9H20z" fill={ORANGE} />
    <path d="M46 42v14M39 50c0 9 14 9 14 0" stroke={LIGHT} stroke-width="3.5" stroke-linecap="round" />
    <circle cx="46" cy="40" r="3" stroke={LIGHT} stroke-width="2.5" />
  </Drawing>
);

/**
 * The label covers the middle of the bottle, and the drop on it repeats the ink's colour.
 */
const Ink = ({ color = LIME }: GlyphLook) => (
  <Drawing>
    <rect x="24" y="5" width="16" height="12" rx="3" fill={LIGHT} />
    <path d="M26 17h12v5l10 8v25a4 4 0 0 1-4 4H20a4 4 0 0 1-4-4V30l10-8z" fill={color} />
    <rect x="16" y="35" width="32" height="14" fill="#fff" opacity=".85" />
    <path d="M32 37c-3 4-4 5-4 7a4 4 0 0 0 8 0c0-2-1-3-4-7z" fill={color} />
  </Drawing>
);

/**
 * The handle comes first and the paint's surface last, so that the ellipse covers the handle's
 * ends and the upper edge of the bucket.
 */
const Bucket = ({ color = LIME }: GlyphLook) => (
  <Drawing>
    <path d="M11 22C11 0 53 0 53 22" stroke={STEEL} stroke-width="3" />
    <path d="M10 22h44l-5 34a4 4 0 0 1-4 3H19a4 4 0 0 1-4-3z" fill={LIGHT} />
    <path d="M12 33c10 6 12-3 20 2s12 2 20-2l-3 17c-12 5-22 5-34 0z" fill={color} />
    <ellipse cx="32" cy="22" rx="22" ry="6" fill={color} stroke={STEEL} stroke-width="2.5" />
  </Drawing>
);

/**
 * Three shades of brown, darkest on the right, make the faces of a solid. It also stands in for
 * unknown keys, so it uses nothing of the look.
 */
const Box = () => (
  <Drawing>
    <path d="M32 8 56 19 32 30 8 19z" fill="#c99a5b" />
    <path d="M8 19l24 11v27L8 45z" fill="#a87a40" />
    <path d="M56 19 32 30v27l24-12z" fill="#8c6432" />
    <path d="m18 14 25 11v10l5-2V22L23 12z" fill="#e9d3a8" opacity=".8" />
  </Drawing>
);

/** Built-in drawings for items without a picture, by icon key. */
const ICONS: ReadonlyMap<string, (look: GlyphLook) => JSX.Element> = new Map(
  Object.entries({
    sticker: Sticker,
    can: Can,
    nozzle: Nozzle,
    marker: Marker,
    roller: Roller,
    cutter: Cutter,
    phone: Phone,
    hoodie: Hoodie,
    hat: Hat,
    backpack: Backpack,
    tool: Tool,
    drink: Drink,
    snack: Snack,
    harness: Harness,
    rope: Rope,
    ink: Ink,
    bucket: Bucket,
    box: Box,
  }),
);

/** An unknown key shows the box. */
export function Glyph({ icon, ...look }: GlyphLook & { icon: string }) {
  // ICONS is a Map, so a key such as "constructor" finds nothing and ends at the box, where a
  // plain object would return an inherited member.
  const Icon = ICONS.get(icon) ?? Box;
  return <Icon {...look} />;
}
