import type { ComponentChildren } from 'preact';
import styles from './strip.module.css';
import { inPixels } from './wheel';

interface StripProps {
  class?: string;
  children: ComponentChildren;
}

/** A row that may be wider than its place: it fades where it goes on, and the wheel moves it. */
export const Strip = ({ class: extra = '', children }: StripProps) => (
  <div class={`${styles.strip} ${extra}`} onWheel={scrollSideways}>
    {children}
  </div>
);

function scrollSideways(event: WheelEvent) {
  const strip = event.currentTarget as HTMLElement;
  if (strip.scrollWidth <= strip.clientWidth) return;
  event.preventDefault();
  event.stopPropagation();
  strip.scrollLeft += inPixels(event, event.deltaY || event.deltaX, strip.clientWidth);
}
