/** The element in which another one scrolls. */
export function scrollerOf(element: Element): HTMLElement {
  const parent = element.parentElement ?? document.documentElement;
  const scrolls = /auto|scroll/.test(getComputedStyle(parent).overflowY);
  return scrolls || !parent.parentElement ? parent : scrollerOf(parent);
}

/** Looks again whenever other parts may have come into view; answers how to stop. */
export function followView(scroller: HTMLElement, look: () => void): () => void {
  const sizes = new ResizeObserver(look);
  sizes.observe(scroller);
  scroller.addEventListener('scroll', look, { passive: true });
  return () => {
    sizes.disconnect();
    scroller.removeEventListener('scroll', look);
  };
}
