/** For a strip that is wider than its place: the wheel moves it. */
export function scrollSideways(event: WheelEvent): void {
  const strip = event.currentTarget as HTMLElement;
  if (strip.scrollWidth <= strip.clientWidth) return;
  event.preventDefault();
  event.stopPropagation();
  strip.scrollLeft += event.deltaY || event.deltaX;
}
