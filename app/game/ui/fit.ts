/** Windows are laid out for this size in pixels and scaled to the page as a whole. */
export const STAGE_WIDTH = 1500;
export const STAGE_HEIGHT = 900;

function scalePage(): void {
  const factor = Math.min(innerWidth / STAGE_WIDTH, innerHeight / STAGE_HEIGHT);
  const { style } = document.documentElement;
  style.setProperty('--fit', String(factor));
  // Small boxes and texts grow on large displays and never shrink below what can be read.
  style.setProperty('--grow', String(Math.max(1, factor)));
}

/** Keeps the scale factors `--fit` and `--grow` of the styles in step with the page's size. */
export function watchFit(): void {
  addEventListener('resize', scalePage);
  scalePage();
}
