/** A window's notice line: one text in good or bad style that goes away by itself. */
export interface Notice {
  readonly text: string;
  readonly ok: boolean;
  /** The latest text, which stays while a line fades away. */
  readonly last: string;
  /** `ms` 0: stays until the next text. */
  say(text: string, ok?: boolean, ms?: number): void;
  clear(): void;
}

export function createNotice(redraw: () => void): Notice {
  let text = '';
  let last = '';
  let ok = true;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function write(next: string, good: boolean) {
    clearTimeout(timer);
    text = next;
    if (text) {
      last = text;
      ok = good;
    }
    redraw();
  }

  return {
    get text() {
      return text;
    },
    get ok() {
      return ok;
    },
    get last() {
      return last;
    },
    say(next, good = true, ms = 3500) {
      write(next, good);
      if (ms > 0 && next) timer = setTimeout(() => write('', ok), ms);
    },
    clear: () => write('', ok),
  };
}
