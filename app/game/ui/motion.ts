/** A short movement that draws the eye; players who asked their system for less motion are spared it. */
export function play(element: Element | null | undefined, frames: Keyframe[], ms: number): void {
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  element?.animate(frames, { duration: ms, easing: 'ease-out' });
}
