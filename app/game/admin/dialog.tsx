import { render } from 'preact';
import { Button, Field, Panel } from '../ui/controls';
import panel from '../ui/controls.module.css';
import { hearKeys } from '../ui/keyOrder';
import { moveFocus } from '../ui/keys';
import { mountView, type View } from '../ui/view';
import styles from './dialog.module.css';

export interface DialogOptions {
  title?: string;
  okText?: string;
  cancelText?: string;
  /** Warns: the accepting button is red and Cancel has the focus. */
  danger?: boolean;
  showCancel?: boolean;
  /** Only its buttons answer: neither Esc nor a press beside it. */
  mustAnswer?: boolean;
  /** Initial text of a text field; without it there is no field. */
  input?: string;
}

/** A question: true when accepted. */
export function uiConfirm(message: string, options: DialogOptions = {}): Promise<boolean> {
  return ask(message, { showCancel: true, ...options }).then((answer) => answer !== null);
}

/** A message with one button. */
export function uiAlert(message: string, options: DialogOptions = {}): Promise<boolean> {
  return ask(message, { showCancel: false, ...options }).then(() => true);
}

/** A question with a text field: its text, or null when cancelled. */
export function uiPrompt(message: string, initial = '', options: DialogOptions = {}): Promise<string | null> {
  return ask(message, { showCancel: true, input: initial, ...options });
}

interface OpenDialog {
  view: View;
  accept(): void;
  cancel(): void;
  /** Esc, or a press beside it. */
  leave(): void;
}

/** Open dialogs, the newest last: only that one reacts to keys. */
const open: OpenDialog[] = [];
/** Keys that were pressed while a dialog was open. */
const pressed = new Set<string>();
let stopHearing: (() => void) | undefined;

function ask(message: string, options: DialogOptions): Promise<string | null> {
  const { title, okText = 'OK', cancelText = 'Abbrechen', danger = false, showCancel = true } = options;
  const before = document.activeElement;
  const view = mountView('', 'dialog');
  let text = options.input ?? '';

  return new Promise((resolve) => {
    function end(answer: string | null) {
      open.splice(open.indexOf(dialog), 1);
      if (open.length === 0) stopHearing?.();
      render(null, view.root);
      view.root.remove();
      if (before instanceof HTMLElement) before.focus();
      resolve(answer);
    }
    const dialog: OpenDialog = {
      view,
      accept: () => end(text),
      cancel: () => end(showCancel ? null : text),
      leave: () => options.mustAnswer || dialog.cancel(),
    };

    const body = (
      <div class={styles.body}>
        <p class={styles.message}>{message}</p>
        {options.input !== undefined && (
          <Field
            value={text}
            onInput={(event) => {
              text = event.currentTarget.value;
            }}
          />
        )}
        <div class={styles.buttons}>
          {showCancel && (
            <Button name="cancel" onClick={dialog.cancel}>
              {cancelText}
            </Button>
          )}
          <Button name="ok" kind={danger ? 'danger' : 'main'} onClick={dialog.accept}>
            {okText}
          </Button>
        </div>
      </div>
    );
    view.draw(
      <div
        class={styles.backdrop}
        role="dialog"
        aria-modal="true"
        onMouseDown={(event) => {
          if (showCancel && event.target === event.currentTarget) dialog.leave();
        }}
      >
        {title ? (
          <Panel class={styles.box} title={title}>
            {body}
          </Panel>
        ) : (
          <section class={`${panel.panel} ${styles.box}`}>{body}</section>
        )}
      </div>,
    );
    view.show();
    if (open.length === 0) {
      pressed.clear();
      stopHearing = hearKeys('question', onKey);
    }
    open.push(dialog);
    focusFirst(view, danger && showCancel);
  });
}

function focusFirst({ root }: View, cancelFirst: boolean) {
  const field = root.querySelector('input');
  if (field) {
    field.focus();
    field.select();
  } else root.querySelector<HTMLElement>(cancelFirst ? '[name=cancel]' : '[name=ok]')?.focus();
}

/** Keys reach the newest dialog alone: neither the game nor a window below sees them. */
function onKey(event: KeyboardEvent): boolean {
  // The game hears that a key held since before is let go; else it would stay held there.
  if (event.type === 'keyup') return pressed.delete(event.code);
  if (!event.repeat) pressed.add(event.code);
  const dialog = open[open.length - 1];
  if (event.code === 'Enter' || event.code === 'NumpadEnter' || event.code === 'Escape') {
    event.preventDefault();
    if (event.repeat) return true;
    if (event.code === 'Escape') dialog.leave();
    else dialog.accept();
  } else if (event.code === 'Tab') {
    event.preventDefault();
    moveFocus(dialog.view.root, event.shiftKey ? -1 : 1);
  } else if (!dialog.view.root.contains(event.target as Node)) event.preventDefault();
  return true;
}
