import type { ComponentProps } from 'preact';
import { Field } from './controls';
import { fmtWhole } from './format';

/** More digits than this are not taken. */
const MAX_DIGITS = 10;

interface DigitFieldProps extends Omit<ComponentProps<typeof Field>, 'value' | 'onInput' | 'onBeforeInput'> {
  /** null: the field is empty. */
  value: number | null;
  onInput(value: number | null): void;
}

/** A field for whole numbers. It takes digits alone and groups them by thousands while one types. */
export function DigitField({ value, onInput, ...rest }: DigitFieldProps) {
  return (
    <Field
      {...rest}
      inputMode="numeric"
      value={value === null ? '' : fmtWhole(value)}
      onBeforeInput={refuseSurplus}
      onInput={({ currentTarget: field, inputType }) => {
        const { text, caret } = regroup(field.value, field.selectionStart ?? 0, inputType);
        field.value = text;
        field.setSelectionRange(caret, caret);
        onInput(text ? Number(digitsOf(text)) : null);
      }}
    />
  );
}

const digitsOf = (text: string) => text.replace(/\D/g, '');

/** A digit too many would push out the last one when it is typed in the middle. */
function refuseSurplus(event: InputEvent) {
  const { value, selectionStart, selectionEnd } = event.currentTarget as HTMLInputElement;
  if (event.inputType !== 'insertText' || !/^\d$/.test(event.data ?? '')) return;
  const kept = digitsOf(value.slice(0, selectionStart ?? 0) + value.slice(selectionEnd ?? 0));
  if (kept.length >= MAX_DIGITS) event.preventDefault();
}

/** The digits of a changed text in groups; the caret stays between the same two. */
export function regroup(changed: string, at: number, change = ''): { text: string; caret: number } {
  const typed = digitsOf(changed);
  const digits = typed.slice(0, MAX_DIGITS);
  const text = digits && fmtWhole(Number(digits));
  const cut = typed.length - digits.length;
  let caret = text.length;
  for (let behind = digitsOf(changed.slice(at)).length - cut; behind > 0 && caret > 0; caret--) {
    if (text[caret - 1] !== ',') behind--;
  }
  // Deleting a separator steps over it; otherwise the key would find it again and again.
  if (change === 'deleteContentBackward' && text[caret - 1] === ',') caret--;
  return { text, caret };
}
