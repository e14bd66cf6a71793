/**
 * For a panel that is drawn once a frame: what is pressed or reached next counts on what was written before, however
 * long a frame takes.
 */
export function beforeInput(root: HTMLElement, drawDue: () => void): void {
  for (const type of ['pointerdown', 'keydown', 'focusin'])
    root.addEventListener(type, drawDue, { capture: true });
}
