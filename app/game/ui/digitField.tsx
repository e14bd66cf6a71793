import type { ComponentProps, PartialInputHTMLAttributes, TargetedInputEvent } from 'preact';
import { useRef } from 'preact/hooks';
import { Field } from './controls';
import { digitsOf } from './digits';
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
  const text = useDigits(value === null ? '' : fmtWhole(value), MAX_DIGITS, regroup, (grouped) =>
    onInput(grouped ? Number(digitsOf(grouped)) : null),
  );
  return <Field {...rest} {...text} inputMode="numeric" />;
}

interface DigitInputProps
  extends Omit<PartialInputHTMLAttributes<HTMLInputElement>, 'value' | 'onInput' | 'type' | 'role' | 'list'> {
  value: string;
  /** More digits than this are cut off. */
  most: number;
  onInput(digits: string): void;
}

/** The bare field, without groups. */
export function DigitInput({ value, most, onInput, ...rest }: DigitInputProps) {
  const bare = (changed: string, at: number) => ({
    text: digitsOf(changed, most),
    caret: digitsOf(changed.slice(0, at)).length,
  });
  return <input {...rest} {...useDigits(value, most, bare, onInput)} type="text" inputMode="numeric" />;
}

interface Written {
  text: string;
  caret: number;
}

/** Text that is put right while one types: what an input method still composes is left alone, and taken at its end. */
function useDigits(
  value: string,
  most: number,
  putRight: (changed: string, at: number, change?: string) => Written,
  onText: (text: string) => void,
) {
  const composed = useRef<string | null>(null);
  function take(field: HTMLInputElement, change?: string) {
    const { text, caret } = putRight(field.value, field.selectionStart ?? 0, change);
    field.value = text;
    field.setSelectionRange(caret, caret);
    onText(text);
  }
  return {
    value: composed.current ?? value,
    /** A digit too many would push out the last one when it is typed in the middle. */
    onBeforeInput(event: TargetedInputEvent<HTMLInputElement>) {
      const { value, selectionStart, selectionEnd } = event.currentTarget;
      if (event.inputType !== 'insertText' || digitsOf(event.data ?? '').length !== 1) return;
      const kept = digitsOf(value.slice(0, selectionStart ?? 0) + value.slice(selectionEnd ?? 0));
      if (kept.length >= most) event.preventDefault();
    },
    onInput({ currentTarget: field, inputType, isComposing }: TargetedInputEvent<HTMLInputElement>) {
      composed.current = isComposing ? field.value : null;
      if (!isComposing) take(field, inputType);
    },
    onCompositionEnd({ currentTarget: field }: { currentTarget: HTMLInputElement }) {
      composed.current = null;
      take(field);
    },
  };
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
