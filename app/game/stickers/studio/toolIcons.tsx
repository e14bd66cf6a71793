import type { JSX } from 'preact';
import type { Tool } from './tools';

/** Paint that leaves the can: a wider cap has more and larger drops. */
const DROPS: Partial<Record<Tool['id'], readonly (readonly [x: number, y: number, radius: number])[]>> = {
  fine: [[24, 8, 1.4]],
  medium: [
    [23.5, 8, 1.4],
    [27.2, 5, 1.7],
    [27.2, 11, 1.7],
  ],
  fat: [
    [23, 8, 1.4],
    [26, 3.8, 1.8],
    [26.4, 12.2, 2],
    [29.6, 7.8, 2.3],
  ],
};

export function ToolIcon({ id }: { id: Tool['id'] }): JSX.Element {
  const drops = DROPS[id];
  return (
    <svg
      viewBox="0 0 32 32"
      fill="none"
      stroke="currentColor"
      stroke-width="1.7"
      stroke-linejoin="round"
      stroke-linecap="round"
      aria-hidden="true"
    >
      {drops && (
        <>
          <path d="M7 29V15.5c0-2 1.5-3.5 3.5-3.5h4c2 0 3.5 1.5 3.5 3.5V29z" />
          <path d="M10 12V9.5h5V12M11 9.5V6.5h3.5v3M7 18.5h11M7 25h11" />
          {drops.map(([x, y, radius]) => (
            <circle key={`${x} ${y}`} cx={x} cy={y} r={radius} fill="currentColor" stroke="none" />
          ))}
        </>
      )}
      {id === 'marker' && (
        <>
          <path d="M20.5 4.5l7 7L13 26l-7-7z" />
          <path d="M6 19l-2.5 9.5L13 26M15.5 9.5l7 7" />
        </>
      )}
      {id === 'calli' && (
        <>
          <path d="M16 3l8 13-8 13-8-13z" />
          <path d="M16 29V17" />
          <circle cx="16" cy="15" r="1.7" />
        </>
      )}
    </svg>
  );
}

export const UndoIcon = ({ mirrored = false }: { mirrored?: boolean }) => (
  <svg
    viewBox="0 0 24 24"
    width="20"
    fill="none"
    stroke="currentColor"
    stroke-width="2"
    stroke-linecap="round"
    stroke-linejoin="round"
    transform={mirrored ? 'scale(-1 1)' : undefined}
    aria-hidden="true"
  >
    <path d="M8 5L3.5 9.5 8 14M4 9.5h10a5.5 5.5 0 010 11H9" />
  </svg>
);
