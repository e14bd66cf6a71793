let isHeard = false;

/**
 * Half of Europe writes 1,7: browsers in English leave the comma out of a number and take 17. Fields for whole numbers
 * stay as they are.
 */
export function hearDecimalCommas(): void {
  if (isHeard) return;
  isHeard = true;
  addEventListener('beforeinput', (event) => {
    const { target, data } = event;
    if (!(target instanceof HTMLInputElement) || target.type !== 'number' || !data?.includes(',')) return;
    if (Number.isInteger(Number(target.step))) return;
    event.preventDefault();
    document.execCommand('insertText', false, data.replace(',', '.'));
  });
}
