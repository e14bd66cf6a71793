import type { ButtonHTMLAttributes, ComponentChildren, PartialInputHTMLAttributes } from 'preact';
import { useRef } from 'preact/hooks';
import styles from './controls.module.css';
import { isMac } from './keys';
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
  /** The choice changes the game for others, unasked: keys choose in the open list alone. */
  atOnce?: boolean;
  class?: string;
  onChange(value: T): void;
}

/** Keys that open a list, or would choose without opening it. */
const LIST_KEY = /^(Arrow.+|Page.+|Home|End|Enter|.)$/;

/**
 * A list that the mouse has opened gives the keys back to the game when it closes; who chooses with the keys goes on
 * from entry to entry.
 */
export function Select<T extends string>(props: SelectProps<T>) {
  const { label, options, value, disabled, atOnce, class: extra, onChange } = props;
  const openedBy = useRef<'mouse' | 'keys' | null>(null);

  /** Not every way to close a list is told. */
  function follow(select: HTMLSelectElement, by: 'mouse' | 'keys') {
    openedBy.current = by;
    const look = () => {
      if (isOpen(select)) requestAnimationFrame(look);
      else {
        if (by === 'mouse') select.blur();
        openedBy.current = null;
      }
    };
    requestAnimationFrame(look);
  }

  function choose(select: HTMLSelectElement, chosen: T) {
    if (openedBy.current === 'mouse') select.blur();
    onChange(chosen);
  }

  return (
    <select
      class={names(styles.field, styles.select, extra)}
      aria-label={label}
      disabled={disabled}
      value={value}
      onMouseDown={({ currentTarget }) => follow(currentTarget, 'mouse')}
      onKeyDown={(event) => {
        if (!atOnce || event.ctrlKey || event.metaKey || !LIST_KEY.test(event.key)) return;
        event.preventDefault();
        event.currentTarget.showPicker();
        follow(event.currentTarget, 'keys');
      }}
      onChange={({ currentTarget }) => {
        const chosen = currentTarget.value as T;
        if (!atOnce || !openedBy.current || isMac()) {
          choose(currentTarget, chosen);
          return;
        }
        // The entry that the arrows have come to also changes the list when Escape closes it; only where it is taken
        // a click follows.
        currentTarget.value = value;
        const take = () => choose(currentTarget, chosen);
        currentTarget.addEventListener('click', take, { once: true });
        setTimeout(() => currentTarget.removeEventListener('click', take));
      }}
    >
      {[...options].map(([option, text, off]) => (
        <option key={option} value={option} disabled={off}>
          {text}
        </option>
      ))}
    </select>
  );
}

/** Browsers from before 2025 don't tell: there it counts as open for as long as it has the focus. */
const isOpen = (select: HTMLSelectElement) =>
  select === document.activeElement && (!CSS.supports('selector(:open)') || select.matches(':open'));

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
