import { clamp } from '../sim/math';
import { Button } from './controls';
import { hearKeys } from './keyOrder';
import { moveFocus } from './keys';
import styles from './question.module.css';

export interface Ask {
  title: string;
  text: string;
  /** Asks for a whole number as well. */
  number?: { min: number; max: number; start: number };
  /** Text of the confirming button. */
  confirm?: string;
  danger?: boolean;
}

/** The number, or true where none was asked for; nothing when cancelled. */
export type Answer = number | true | undefined;

export interface Question {
  readonly open: boolean;
  /** Asks; a question still open counts as cancelled. */
  ask(question: Ask): Promise<Answer>;
  cancel(): void;
  /** The box, for the end of its window's stage. */
  draw(): preact.ComponentChild;
}

/** Keys that the number field needs. The browser must not see others: Space would confirm, since that has the focus. */
const FIELD_KEYS = /^(Digit\d|Numpad\d|Arrow\w+|Key[ACVXZ]|Backspace|Delete|Home|End)$/;

/** A window's question box. While it is open no key press reaches the window or the game; releases do. */
export function createQuestion(redraw: () => void): Question {
  let asked: { question: Ask; text: string; resolve(answer: Answer): void; stopHearing(): void } | null =
    null;
  let box: HTMLElement | null = null;

  function settle(answer: Answer) {
    if (!asked) return;
    const { resolve, stopHearing } = asked;
    asked = null;
    stopHearing();
    redraw();
    resolve(answer);
  }

  function confirm() {
    const number = asked?.question.number;
    if (!number) return settle(true);
    const value = Number.parseInt(asked?.text ?? '', 10);
    settle(Number.isNaN(value) ? number.min : clamp(value, number.min, number.max));
  }

  function onKey(event: KeyboardEvent): boolean {
    if (event.type !== 'keydown') return false;
    const { code, target } = event;
    if (!FIELD_KEYS.test(code)) event.preventDefault();
    // The window below has controls as well.
    if (code === 'Tab' && box) moveFocus(box, event.shiftKey ? -1 : 1);
    if (event.repeat) return true;
    const isEnter = code === 'Enter' || code === 'NumpadEnter';
    const isAtCancel = target instanceof Element && target.matches('[name=cancel]');
    if (code === 'Escape' || (isAtCancel && (isEnter || code === 'Space'))) settle(undefined);
    else if (isEnter) confirm();
    return true;
  }

  function write(text: string) {
    if (asked) asked.text = text;
    redraw();
  }

  return {
    get open() {
      return asked !== null;
    },
    ask(question) {
      settle(undefined);
      return new Promise((resolve) => {
        const text = String(question.number?.start ?? '');
        asked = { question, text, resolve, stopHearing: hearKeys('question', onKey) };
        redraw();
      });
    },
    cancel: () => settle(undefined),
    draw() {
      if (!asked) return null;
      const { question, text } = asked;
      const { title, number, danger } = question;
      return (
        <div
          class={styles.backdrop}
          onMouseDown={(event) => event.target === event.currentTarget && settle(undefined)}
        >
          <div
            class={styles.box}
            role="dialog"
            aria-label={title}
            ref={(element) => {
              box = element;
            }}
          >
            <h3>{title}</h3>
            <p>{question.text}</p>
            {number && (
              <div class={styles.number}>
                <input
                  type="range"
                  min={number.min}
                  max={number.max}
                  value={Number.parseInt(text, 10) || number.min}
                  onInput={(event) => write(event.currentTarget.value)}
                />
                <input
                  type="number"
                  min={number.min}
                  max={number.max}
                  value={text}
                  ref={takeFocus}
                  onInput={(event) => write(event.currentTarget.value)}
                />
              </div>
            )}
            <footer>
              <Button name="cancel" onClick={() => settle(undefined)}>
                Cancel
              </Button>
              <Button
                kind={danger ? 'danger' : 'main'}
                onClick={confirm}
                ref={number ? undefined : takeFocus}
              >
                {question.confirm ?? 'OK'}
              </Button>
            </footer>
          </div>
        </div>
      );
    },
  };
}

function takeFocus(element: HTMLInputElement | HTMLButtonElement | null) {
  element?.focus();
  if (element instanceof HTMLInputElement) element.select();
}
