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
  const text = useComposed(value === null ? '' : fmtWhole(value), (field, change) => {
    const { text, caret } = regroup(field.value, field.selectionStart ?? 0, change);
    field.value = text;
    field.setSelectionRange(caret, caret);
    onInput(text ? Number(digitsOf(text)) : null);
  });
  return <Field {...rest} {...text} inputMode="numeric" onBeforeInput={refuseSurplus} />;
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
  const text = useComposed(value, (field) => {
    field.value = digitsOf(field.value, most);
    onInput(field.value);
  });
  return <input {...rest} {...text} type="text" inputMode="numeric" />;
}

/** Text that is put right while one types: what an input method still composes is left alone, and taken at its end. */
function useComposed(value: string, take: (field: HTMLInputElement, change?: string) => void) {
  const composed = useRef<string | null>(null);
  return {
    value: composed.current ?? value,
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

/** A digit too many would push out the last one when it is typed in the middle. */
function refuseSurplus(event: InputEvent) {
  const { value, selectionStart, selectionEnd } = event.currentTarget as HTMLInputElement;
  if (event.inputType !== 'insertText' || digitsOf(event.data ?? '').length !== 1) return;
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
