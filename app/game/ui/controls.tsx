import type { ButtonHTMLAttributes, ComponentChildren, PartialInputHTMLAttributes } from 'preact';
import { useRef } from 'preact/hooks';
import styles from './controls.module.css';
import type { Notice } from './notice';

const names = (...parts: (string | false | undefined)[]) => parts.filter(Boolean).join(' ');

interface PanelProps {
  /** None: no heading. */
  title?: ComponentChildren;
  /** Stands at the right end of the heading. */
  aside?: ComponentChildren;
  class?: string;
  children?: ComponentChildren;
}

export function Panel({ title, aside, class: extra, children }: PanelProps) {
  return (
    <section class={names(styles.panel, extra)}>
      {title !== undefined && (
        <header class={styles.heading}>
          <h2>{title}</h2>
          {aside !== undefined && <span class={names(styles.caption, styles.aside)}>{aside}</span>}
        </header>
      )}
      {children}
    </section>
  );
}

type ButtonProps = Omit<ButtonHTMLAttributes, 'class'> & {
  /** `link`: text alone. */
  kind?: 'main' | 'danger' | 'link';
  class?: string;
};

export function Button({ kind, class: extra, type = 'button', ...rest }: ButtonProps) {
  return <button {...rest} type={type} class={names(styles.button, kind && styles[kind], extra)} />;
}

interface FieldProps
  extends Omit<PartialInputHTMLAttributes<HTMLInputElement>, 'class' | 'type' | 'role' | 'list'> {
  password?: boolean;
  class?: string;
}

export function Field({ class: extra, password, ...rest }: FieldProps) {
  const attributes = {
    autocomplete: 'off',
    spellcheck: false,
    dir: 'auto' as const,
    ...rest,
    class: names(styles.field, extra),
  };
  return password ? <input {...attributes} type="password" /> : <input {...attributes} type="text" />;
}

export interface SelectProps<T extends string> {
  label: string;
  /** `off`: shown, but not to be chosen. */
  options: Iterable<readonly [value: T, text: string, off?: boolean]>;
  value: T;
  disabled?: boolean;
  class?: string;
  onChange(value: T): void;
}

/**
 * A list that the mouse has opened gives the keys back to the game when it closes; who chooses with the keys goes on
 * from entry to entry.
 */
export function Select<T extends string>(props: SelectProps<T>) {
  const { label, options, value, disabled, class: extra, onChange } = props;
  const byKeys = useRef(false);

  const giveBack = (select: HTMLSelectElement) => byKeys.current || select.blur();

  return (
    <select
      class={names(styles.field, styles.select, extra)}
      aria-label={label}
      disabled={disabled}
      value={value}
      onPointerDown={() => {
        byKeys.current = false;
      }}
      onKeyDown={() => {
        byKeys.current = true;
      }}
      onChange={({ currentTarget }) => {
        const chosen = currentTarget.value as T;
        giveBack(currentTarget);
        onChange(chosen);
      }}
      // So an open list ends that has changed nothing: with the entry that was chosen before, or with Escape.
      onClick={({ detail, currentTarget }) => detail === 0 && giveBack(currentTarget)}
      onKeyUp={({ code, currentTarget }) => code === 'Escape' && giveBack(currentTarget)}
    >
      {[...options].map(([option, text, off]) => (
        <option key={option} value={option} disabled={off}>
          {text}
        </option>
      ))}
    </select>
  );
}

interface SwitchProps {
  label: string;
  hint?: string;
  checked: boolean;
  onChange(checked: boolean): void;
}

export function Switch({ label, hint, checked, onChange }: SwitchProps) {
  return (
    <label class={names(styles.setting, styles.switch)}>
      <span class={styles.label}>
        {label}
        <input
          type="checkbox"
          checked={checked}
          onChange={(event) => onChange(event.currentTarget.checked)}
        />
        <span class={styles.track} />
      </span>
      {hint && <span class={styles.hint}>{hint}</span>}
    </label>
  );
}

interface SliderProps {
  label: string;
  hint?: string;
  /** The value as the player reads it. */
  text: string;
  value: number;
  min: number;
  max: number;
  step: number;
  onInput(value: number): void;
}

export function Slider({ label, hint, text, value, min, max, step, onInput }: SliderProps) {
  return (
    <label class={names(styles.setting, styles.slider)}>
      <span class={styles.label}>
        {label}
        <span class={styles.value}>{text}</span>
      </span>
      <input
        type="range"
        min={min}
        max={max}
        step={step}
        value={value}
        onInput={(event) => onInput(event.currentTarget.valueAsNumber)}
      />
      {hint && <span class={styles.hint}>{hint}</span>}
    </label>
  );
}

export function Bar({ share, color }: { share: number; color?: string }) {
  return (
    <div class={styles.bar}>
      <b style={{ width: `${share * 100}%`, background: color }} />
    </div>
  );
}

export function NoticeLine({ notice }: { notice: Notice }) {
  return (
    <div class={styles.notice} data-ok={notice.ok} role="status">
      {notice.text}
    </div>
  );
}

/** In the middle of a list that has nothing to show. */
export const EmptyNote = ({ title, children }: { title: string; children: ComponentChildren }) => (
  <div class={styles.empty}>
    <b>{title}</b>
    {children}
  </div>
);
