/**
 * Whether the press that is being handled is the second one of a double click. What was pressed first may have changed
 * by then: the same place of the window can hold another button.
 */
export function isSecondClick(): boolean {
  const clicks = (globalThis.event as UIEvent | undefined)?.detail;
  return clicks !== undefined && clicks > 1;
}
