/** Drawn pictures for items whose own picture is not there yet. */

interface LevelArt {
  /** "#rrggbb" */
  color: string;
  /** Filled from the bottom, 0 to 1. */
  share: number;
}

export function CanArt({ color, share }: LevelArt) {
  const top = 18 + 42 * (1 - share);
  return (
    <svg aria-hidden="true" viewBox="0 0 40 64">
      <path d="M16 2h8v6h-8z" fill="#eef1f6" />
      <path d="M12 8h16l3 8H9z" fill="#a8b2c2" />
      <rect x="8" y="17" width="24" height="44" rx="3" fill="#2b323f" />
      <rect x="8" y={top} width="24" height={61 - top} rx="3" fill={color} />
      <path d="M12 20v38" stroke="#fff" stroke-opacity=".35" stroke-width="2" />
    </svg>
  );
}

/** The ring of a cap's nozzle; `size` is its radius in mm. */
export function NozzleArt({ size }: { size: number }) {
  return (
    <svg aria-hidden="true" viewBox="0 0 24 24">
      <circle cx="12" cy="12" r="10" fill="#2b323f" stroke="#a8b2c2" stroke-width="1.5" />
      <circle cx="12" cy="12" r={2 + (Math.min(20, size) / 20) * 6} fill="#eef1f6" />
    </svg>
  );
}

export function RollerArt({ color }: { color: string }) {
  return (
    <svg aria-hidden="true" viewBox="0 0 40 64">
      <rect x="3" y="6" width="29" height="14" rx="4" fill={color} />
      <path d="M32 13h4v15H20v9" fill="none" stroke="#a8b2c2" stroke-width="2.5" />
      <rect x="16.5" y="37" width="7" height="23" rx="3" fill="#6d7789" />
    </svg>
  );
}

export function MarkerArt({ color }: { color: string }) {
  return (
    <svg aria-hidden="true" viewBox="0 0 40 64">
      <path d="M18 3h4l2 8h-8z" fill={color} />
      <path d="M14 11h12v6H14z" fill="#a8b2c2" />
      <rect x="12" y="17" width="16" height="43" rx="3" fill="#eef1f6" />
      <rect x="12" y="27" width="16" height="20" fill={color} />
    </svg>
  );
}

export function HandArt() {
  return (
    <svg
      aria-hidden="true"
      viewBox="0 0 40 64"
      fill="none"
      stroke="#a8b2c2"
      stroke-width="2.5"
      stroke-linecap="round"
    >
      <path d="M13 36V19a2.5 2.5 0 0 1 5 0v11M18 29V14a2.5 2.5 0 0 1 5 0v15M23 29V17a2.5 2.5 0 0 1 5 0v14M28 31v-8a2.5 2.5 0 0 1 5 0v15c0 9-5 14-12 14-6 0-9-3-11-8L6 36c-1.5-3 2-5 4-2.5l3 4" />
    </svg>
  );
}

export function StickerArt() {
  return (
    <svg aria-hidden="true" viewBox="0 0 58 58">
      <path d="M8 8h42v28L36 50H8z" fill="#eef1f6" />
      <path d="M36 50V36h14z" fill="#a8b2c2" />
      <path d="m15 32 7-14 6 11 4-6 8 9z" fill="#b06bff" />
    </svg>
  );
}
