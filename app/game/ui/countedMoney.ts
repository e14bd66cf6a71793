import { play } from './motion';

export interface CountedMoney {
  /** For the element that shows the amount, and nothing else. */
  readonly element: (element: HTMLElement | null) => void;
  /** Counts from the amount before to this one. */
  show(dollars: number): void;
  /** The next amount is there at once. */
  forget(): void;
}

interface CountedMoneyOptions {
  text(dollars: number): string;
  /** How long it counts over a difference, ms. */
  ms(difference: number): number;
  /** The element lights up in this way. */
  flash(rise: boolean): Keyframe[];
  flashMs: number;
}

/** An amount of money that counts up and down. It changes with each frame, so it writes its text itself. */
export function createCountedMoney({ text, ms, flash, flashMs }: CountedMoneyOptions): CountedMoney {
  let element: HTMLElement | null = null;
  let shown: number | null = null;
  let frame = 0;

  function write(dollars: number) {
    if (element) element.textContent = text(Math.round(dollars));
  }

  function count(from: number, to: number) {
    const start = performance.now();
    const time = ms(Math.abs(to - from));
    const step = () => {
      const share = Math.min(1, (performance.now() - start) / time);
      write(to - (to - from) * (1 - share) ** 3);
      if (share < 1) frame = requestAnimationFrame(step);
    };
    step();
  }

  return {
    element(next) {
      element = next;
      if (shown !== null) write(shown);
    },
    show(dollars) {
      if (dollars === shown) return;
      const before = shown;
      shown = dollars;
      cancelAnimationFrame(frame);
      if (before === null) return write(dollars);
      count(before, dollars);
      play(element, flash(dollars > before), flashMs);
    },
    forget() {
      cancelAnimationFrame(frame);
      shown = null;
    },
  };
}
