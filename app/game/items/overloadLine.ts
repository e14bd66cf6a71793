import styles from './hudSigns.module.css';
import { overloadOf, overloadTexts } from './overload';

/** Tells in the corner box by how much the player carries too much, and what it costs him. */
export function createOverloadLine(box: HTMLElement) {
  const line = document.createElement('div');
  line.id = 'overload';
  line.className = styles.overload;
  line.hidden = true;
  box.append(line);

  function addRow(text: string) {
    const row = document.createElement('div');
    row.textContent = text;
    line.append(row);
  }

  return {
    /** The `weight` record of an `inv` message. */
    setOverload(weight: unknown): void {
      const overload = overloadOf(weight);
      line.hidden = !overload;
      line.replaceChildren();
      if (overload) overloadTexts(overload).forEach(addRow);
    },
  };
}
