import type { TargetedEvent } from 'preact';
import { useReducer, useRef } from 'preact/hooks';
import controls from './controls.module.css';
import styles from './valueRow.module.css';

interface CommitFieldProps {
  value: string;
  /** Enter, or leaving the field after a change. */
  onCommit(text: string): void;
  type?: 'text' | 'number';
  class?: string;
  placeholder?: string;
  title?: string;
  disabled?: boolean;
  min?: number;
  max?: number;
  step?: number;
  'aria-label'?: string;
}

type FieldEvent<Type extends Event = Event> = TargetedEvent<HTMLInputElement, Type>;

/** A field that keeps what is being written in it, however often its window is drawn meanwhile. */
export function CommitField({
  value,
  onCommit,
  type = 'text',
  class: extra = '',
  ...rest
}: CommitFieldProps) {
  const field = useRef<HTMLInputElement>(null);
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const own = field.current;
  const attributes = {
    ...rest,
    ref: field,
    class: `${controls.field} ${extra}`,
    autocomplete: 'off',
    spellcheck: false,
    value: own && own === document.activeElement ? own.value : value,
    onChange: ({ currentTarget }: FieldEvent) => onCommit(currentTarget.value),
    onKeyDown: ({ key, currentTarget }: FieldEvent<KeyboardEvent>) => key === 'Enter' && currentTarget.blur(),
    onBlur: () => redraw(undefined),
  };
  return type === 'number' ? <input {...attributes} type="number" /> : <input {...attributes} type="text" />;
}

interface ValueRowProps {
  label: string;
  value: number;
  min: number;
  max: number;
  step: number;
  unit?: string;
  /** The number field takes more than the slider. */
  fieldMax?: number;
  disabled?: boolean;
  /** Every movement of the slider, and each number that was written. */
  onInput(value: number): void;
  /** The slider was let go, or a number was written: one step for an undo. */
  onEnd?(): void;
}

/** A label with the exact number beside it, and a slider below. */
export function ValueRow(props: ValueRowProps) {
  const { label, value, min, max, step, unit, fieldMax = max, disabled, onInput, onEnd } = props;
  const shown = Math.round(value * 1000) / 1000;
  const take = (next: number) => {
    if (Number.isFinite(next)) onInput(next);
  };
  return (
    <div class={styles.row} data-off={disabled}>
      <span class={styles.label}>{label}</span>
      <CommitField
        type="number"
        class={styles.number}
        aria-label={label}
        disabled={disabled}
        {...{ min, step }}
        max={fieldMax}
        value={String(shown)}
        onCommit={(text) => {
          take(text.trim() === '' ? Number.NaN : Number(text));
          onEnd?.();
        }}
      />
      <span class={styles.unit}>{unit}</span>
      <input
        type="range"
        class={styles.slider}
        aria-label={label}
        disabled={disabled}
        {...{ min, max, step }}
        value={shown}
        onInput={(event) => take(event.currentTarget.valueAsNumber)}
        onChange={onEnd}
      />
    </div>
  );
}
