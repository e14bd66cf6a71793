/**
 * Half of Europe writes 1,7: browsers in English leave the comma out of a number and take 17. Those that write numbers
 * with a comma themselves need no help.
 */
export function hearDecimalCommas(): void {
  if ((0.5).toLocaleString().includes(',')) return;
  addEventListener('beforeinput', (event) => {
    const { target, data, isComposing } = event;
    // What an input method composes can't be replaced.
    if (isComposing || !(target instanceof HTMLInputElement) || target.type !== 'number') return;
    // A comma before a point, or one of several, groups thousands.
    const [, whole, decimals] = /^([^,]*),([^,.]*)$/.exec(data ?? '') ?? [];
    if (decimals === undefined) return;
    event.preventDefault();
    document.execCommand('insertText', false, `${whole.replaceAll('.', '')}.${decimals}`);
  });
}
