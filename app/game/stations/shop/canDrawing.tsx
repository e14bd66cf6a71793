/** A spray can in its colour, for as long as there is no picture of it. */
export const CanDrawing = ({ color }: { color: string }) => (
  <svg viewBox="0 0 50 100" aria-hidden="true">
    <rect x="20" y="2" width="10" height="9" rx="2" fill="#d6deea" />
    <rect x="15" y="11" width="20" height="5" rx="2" fill="#8a96a8" />
    <path d="M8 30c0-9 7-14 17-14s17 5 17 14z" fill={color} />
    <rect x="7" y="30" width="36" height="68" rx="5" fill="#232a36" />
    <path d="M7 84h36v6H7z" fill={color} />
    <rect x="11" y="34" width="4" height="46" rx="2" fill="#fff" opacity=".16" />
    <text
      x="0"
      y="0"
      transform="translate(31 79) rotate(-90)"
      fill="#eef1f6"
      font-family="var(--display)"
      font-weight="700"
      font-size="12.5"
      letter-spacing=".6"
    >
      MURALYX
    </text>
  </svg>
);
