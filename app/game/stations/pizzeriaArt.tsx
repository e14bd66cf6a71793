/** An open box with a pizza in it, seen from above the counter. */
export const PizzaBox = () => (
  <svg viewBox="8 0 112 84" preserveAspectRatio="xMinYMid" aria-hidden="true">
    <path d="M26 4h68l8 30H18z" fill="#b98a55" />
    <path d="M31 9h58l6 21H25z" fill="#d9b07a" />
    <path d="M46 14h28M42 20h36" stroke="#c2402f" stroke-width="3" stroke-linecap="round" />
    <path d="M18 34h84l8 40H10z" fill="#8f6637" />
    <path d="M22 37h76l6 31H16z" fill="#e8cfa2" />
    <ellipse cx="60" cy="52" rx="36" ry="14" fill="#c2802c" />
    <ellipse cx="60" cy="51" rx="31" ry="11" fill="#f6cf5c" />
    <path d="m60 51-31-2M60 51l22-8M60 51l-18 9M60 51l20 8" stroke="#d9a032" stroke-width="1.4" />
    {[
      [44, 47],
      [58, 44],
      [74, 50],
      [50, 55],
      [66, 57],
    ].map(([x, y]) => (
      <ellipse key={x} cx={x} cy={y} rx="4.4" ry="1.9" fill="#d6332a" />
    ))}
    <path d="M10 74h100v5a3 3 0 0 1-3 3H13a3 3 0 0 1-3-3z" fill="#a87843" />
  </svg>
);

export const Tray = () => (
  <svg
    viewBox="8 0 112 84"
    preserveAspectRatio="xMinYMid"
    fill="none"
    stroke="#46505f"
    stroke-width="2"
    aria-hidden="true"
  >
    <path d="M18 40h84l8 34H10z" />
    <ellipse cx="60" cy="57" rx="34" ry="11" stroke-dasharray="5 6" />
    <path d="M10 74v5a3 3 0 0 0 3 3h94a3 3 0 0 0 3-3v-5" />
  </svg>
);
