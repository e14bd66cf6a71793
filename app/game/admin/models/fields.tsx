import type { ComponentChildren } from 'preact';
import { useId, useRef } from 'preact/hooks';
import type { Point } from '../../models/types';
import { Select } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import styles from './modelEditor.module.css';
import { startScrub } from './scrub';

/** The pieces that every form of the editor is made of. */

export const Label = ({ children }: { children: ComponentChildren }) => (
  <h4 class={styles.label}>{children}</h4>
);
export const Hint = ({ children }: { children: ComponentChildren }) => <p class={styles.hint}>{children}</p>;
export const Row = ({ children }: { children: ComponentChildren }) => (
  <div class={styles.buttons}>{children}</div>
);

interface FoldProps {
  title: string;
  /** Where it is kept that this section is open. */
  open: Set<string>;
  redraw(): void;
  children(): ComponentChildren;
}

/** A section that is made only while it is unfolded. */
export function Fold({ title, open, redraw, children }: FoldProps) {
  const isOpen = open.has(title);
  return (
    <section class={styles.fold}>
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => {
          if (isOpen) open.delete(title);
          else open.add(title);
          redraw();
        }}
      >
        <i>{isOpen ? '▾' : '▸'}</i> {title}
      </button>
      {isOpen && <div>{children()}</div>}
    </section>
  );
}

interface NumberFieldProps {
  value: number | undefined;
  /** Every number while it is being written. */
  onInput(value: number): void;
  /** A step, Enter, or leaving the field. */
  onEnd?(): void;
  /** Shown again after each of them, where the value is how far something is moved. */
  neutral?: number;
  /** An empty field changes nothing; else it counts as 0. */
  required?: boolean;
  label?: string;
  min?: number;
  max?: number;
  step?: number;
  title?: string;
}

const hundredths = (value: number) => Math.round(value * 100) / 100 + 0;
const shown = (value: number) => String(hundredths(value));

export function NumberField({ value, onInput, onEnd, neutral, label, ...rest }: NumberFieldProps) {
  const field = useRef<HTMLInputElement>(null);
  /** What is being written stays as it is, however often the editor is drawn meanwhile. */
  const writing = useRef(false);
  const text = value === undefined ? '' : shown(value);
  function end({ currentTarget }: { currentTarget: HTMLInputElement }) {
    writing.current = false;
    currentTarget.value = neutral === undefined ? text : shown(neutral);
    onEnd?.();
  }
  return (
    <input
      {...rest}
      ref={field}
      type="number"
      class={`${controls.field} ${styles.number}`}
      aria-label={label}
      autocomplete="off"
      value={writing.current && field.current ? field.current.value : text}
      onInput={(event) => {
        const { value: written, required, validity } = event.currentTarget;
        writing.current = true;
        if (validity.badInput || (required && !written) || !Number.isFinite(Number(written))) return;
        onInput(Number(written));
      }}
      onChange={(event) => {
        // The next step may come before the next frame: it starts from what the field shows.
        if (neutral !== undefined) event.currentTarget.value = shown(neutral);
        writing.current = false;
        onEnd?.();
      }}
      // The browser tells of no change when the first value is written again.
      onKeyDown={(event) => event.key === 'Enter' && end(event)}
      onBlur={end}
    />
  );
}

const AXIS_OF = new Map([
  ...['X', 'Breite', 'Ø X'].map((label) => [label, 'x'] as const),
  ...['Y', 'Höhe', 'Ø Y'].map((label) => [label, 'y'] as const),
  ...['Z', 'Länge'].map((label) => [label, 'z'] as const),
]);

interface AxisProps {
  label: string;
  /** As stored; it is shown times `scale`. */
  value: number;
  min: number;
  max: number;
  scale?: number;
  /** As shown. */
  step: number;
  unit?: string;
  onInput(value: number): void;
  /** The end of a drag or of writing: one step for undo. */
  onEnd?(): void;
  /** Where it goes back to then, if the value is how far something is moved. */
  neutral?: number;
}

/** Label, slider and exact number. The label is a handle too: drag it sideways. */
export function Axis(props: AxisProps) {
  const { label, value, min, max, scale = 1, step, unit, onInput, onEnd } = props;
  const take = (display: number) => onInput(display / scale);
  // Sliders count their steps from the lower end.
  const range = { min: hundredths(min * scale), max: hundredths(max * scale) };
  const neutral = props.neutral === undefined ? undefined : props.neutral * scale;
  return (
    <div class={styles.axis} data-row>
      <span
        data-axis={AXIS_OF.get(label)}
        onPointerDown={(event) => startScrub(event, { value: value * scale, ...range, onInput: take, onEnd })}
      >
        {label}
      </span>
      <input
        type="range"
        aria-label={label}
        {...range}
        step={step}
        value={value * scale}
        onInput={(event) => take(event.currentTarget.valueAsNumber)}
        onChange={({ currentTarget }) => {
          if (neutral !== undefined) currentTarget.valueAsNumber = neutral;
          onEnd?.();
        }}
      />
      <NumberField
        value={value * scale}
        step={step < 1 ? 0.5 : step}
        title={unit}
        {...{ label, neutral, onEnd }}
        onInput={take}
      />
    </div>
  );
}

type PercentProps = Pick<AxisProps, 'value' | 'onInput' | 'onEnd' | 'neutral'> & Partial<AxisProps>;

export const Percent = ({ min = 0, max = 1, ...rest }: PercentProps) => (
  <Axis label="%" {...{ min, max, scale: 100, step: 1 }} {...rest} />
);

/** How lengths are shown. */
export const CM = { scale: 100, step: 0.5, unit: 'cm' };

interface PointRowsProps {
  point: Point;
  reach: number;
  onInput(point: Point, gesture: string): void;
  onEnd(): void;
}

/** Three sliders for a point, in cm. */
export const PointRows = ({ point, reach, onInput, onEnd }: PointRowsProps) => (
  <>
    {['X', 'Y', 'Z'].map((label, axis) => (
      <Axis
        key={label}
        {...{ label, min: -reach, max: reach, ...CM, onEnd }}
        value={point[axis]}
        onInput={(value) => onInput(point.with(axis, value) as Point, label)}
      />
    ))}
  </>
);

interface ChoiceProps<T extends string> {
  label: string;
  options: Partial<Readonly<Record<T, string>>>;
  value: T;
  onChange(value: T): void;
}

export const Choice = <T extends string>({ options, ...rest }: ChoiceProps<T>) => (
  <Select class={styles.select} options={Object.entries(options) as [T, string][]} {...rest} />
);

interface ColorFieldProps {
  value: string;
  onInput(color: string): void;
  /** The last colour that was picked. */
  onEnd?(color: string): void;
  label?: string;
}

export const ColorField = ({ value, onInput, onEnd, label }: ColorFieldProps) => (
  <input
    type="color"
    class={styles.color}
    title={label}
    aria-label={label}
    value={value}
    onInput={(event) => onInput(event.currentTarget.value)}
    onChange={({ currentTarget }) => {
      // The next keys, such as those for undo, are no longer for this field.
      currentTarget.blur();
      onEnd?.(currentTarget.value);
    }}
  />
);

interface CheckProps {
  checked: boolean;
  onChange(checked: boolean): void;
  children: ComponentChildren;
}

export const Check = ({ checked, onChange, children }: CheckProps) => (
  <label class={styles.check}>
    <input type="checkbox" checked={checked} onChange={(event) => onChange(event.currentTarget.checked)} />
    <span>{children}</span>
  </label>
);

/** A caption above its field. */
export const Captioned = ({ text, children }: { text: string; children: ComponentChildren }) => (
  <label class={styles.captioned}>
    <span>{text}</span>
    {children}
  </label>
);

interface CategoriesProps {
  names: readonly string[];
  value: string;
  placeholder?: string;
  maxLength?: number;
  onInput(name: string): void;
}

/** A field that offers the names in use. */
export function Categories({ names, value, placeholder, maxLength, onInput }: CategoriesProps) {
  const id = useId();
  return (
    <>
      <input
        type="text"
        class={controls.field}
        list={id}
        {...{ value, placeholder, maxLength }}
        autocomplete="off"
        onInput={(event) => onInput(event.currentTarget.value)}
      />
      <datalist id={id}>
        {[...new Set(names)].filter(Boolean).map((name) => (
          <option key={name} value={name} />
        ))}
      </datalist>
    </>
  );
}
