import styles from './inventoryPanels.module.css';

/** From the inner edges of the six upper slots towards the body: y at the slot, then the point on the figure. */
const LINES: readonly [left: boolean, y: number, x: number, to: number][] = [
  [true, 66, 176, 50],
  [true, 205, 166, 150],
  [true, 344, 158, 226],
  [false, 89, 250, 118],
  [false, 228, 236, 212],
  [false, 344, 262, 226],
];

/** The player between the loadout slots, in the coordinates of the panel's body. */
export const Figure = () => (
  <svg class={styles.figure} viewBox="0 0 420 410" width="420" height="410" aria-hidden="true">
    <defs>
      <linearGradient id="figure" x1="0" y1="0" x2="0" y2="1">
        <stop offset="0" stop-color="#465064" />
        <stop offset="1" stop-color="#1b202b" />
      </linearGradient>
    </defs>
    <g fill="url(#figure)">
      <path d="M186 52c-2-26 10-38 24-38s26 12 24 38c-1 14-8 26-24 26s-23-12-24-26z" />
      <path d="M181 84c8-6 14-8 18-8h22c4 0 10 2 18 8 16 5 25 12 28 28l9 70c1 18-2 34-4 46l-13-2 1-42-11-50-3 34 4 44h-80l4-44-3-34-11 50 1 42-13 2c-2-12-5-28-4-46l9-70c3-16 12-23 28-28z" />
      <path d="M171 216h78l4 66-6 96h-27l-7-112h-6l-7 112h-27l-6-96z" />
      <path d="M172 382h29v16h-40c0-8 5-13 11-16zM248 382h-29v16h40c0-8-5-13-11-16z" />
    </g>
    <path d="M184 50c12-7 40-7 52 0l12 4c0-26-14-42-38-42s-30 16-26 38z" fill="#0d0f14" opacity=".45" />
    <path d="M190 150h40l6 26h-52z" fill="#0d0f14" opacity=".25" />
    {LINES.map(([left, y, x, to]) => {
      const edge = left ? 114 : 306;
      return (
        <g key={`${left}${y}`} stroke="#c6ff3d" stroke-opacity=".45" fill="#c6ff3d">
          <path
            d={`M${edge} ${y}H${left ? edge + 18 : edge - 18}L${x} ${to}`}
            fill="none"
            stroke-dasharray="3 4"
          />
          <circle cx={edge} cy={y} r="2.5" stroke="none" />
        </g>
      );
    })}
  </svg>
);
