/** A turn of the wheel scrolls the panel: browsers would change the number that was written last. */
export function keepNumbers(root: HTMLElement): void {
  const letGo = ({ target }: Event) => {
    const isInUse = target === document.activeElement && target instanceof HTMLInputElement;
    if (isInUse && target.type === 'number') target.blur();
  };
  root.addEventListener('wheel', letGo, { passive: true });
}
