import type { ComponentChildren } from 'preact';
import { clamp } from '../../sim/math';
import { Panel, Select } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import styles from './npcPanel.module.css';

interface CardProps {
  title: string;
  subtitle: string;
  /** Beside the title. */
  aside?: ComponentChildren;
  children: ComponentChildren;
}

export const Card = ({ title, subtitle, aside, children }: CardProps) => (
  <Panel class={styles.card} title={title} aside={aside}>
    <div class={styles.body}>
      <p class={styles.subtitle}>{subtitle}</p>
      {children}
    </div>
  </Panel>
);

/** A label at the left and its field at the right. */
export const Line = ({ label, children }: { label: string; children: ComponentChildren }) => (
  <div class={styles.line}>
    <span>{label}</span>
    <span class={styles.value}>{children}</span>
  </div>
);

interface ChoiceLineProps<Field extends string> {
  label: string;
  options: readonly (readonly [value: string, text: string, ...more: unknown[]])[];
  /** The record whose field takes the choice. */
  of: Record<Field, string>;
  field: Field;
  onChange?(): void;
}

export function ChoiceLine<Field extends string>(props: ChoiceLineProps<Field>) {
  const { label, options, of, field, onChange } = props;
  return (
    <Line label={label}>
      <Select
        label={label}
        options={options.map(([value, text]) => [value, text] as const)}
        value={of[field]}
        onChange={(value) => {
          of[field] = value;
          onChange?.();
        }}
      />
    </Line>
  );
}

/** Large numbers over their labels. */
export const Stats = ({ of }: { of: readonly (readonly [label: string, value: string | number])[] }) => (
  <div class={styles.stats}>
    {of.map(([label, value]) => (
      <p key={label}>
        <b>{value}</b>
        {label}
      </p>
    ))}
  </div>
);

export const Tag = ({ on, children }: { on?: boolean; children: ComponentChildren }) => (
  <span class={styles.tag} data-on={on}>
    {children}
  </span>
);

/** A field for a whole number, with what is typed in it. */
export interface Whole {
  text: string;
  readonly usual: number;
  readonly min: number;
  readonly max: number;
  readonly step: number;
}

export const whole = (usual: number, min: number, max: number, step = 1): Whole => ({
  ...{ text: String(usual), usual, min, max, step },
});

/** The nearest whole number inside the limits of the field. */
export function intOf({ text, usual, min, max }: Omit<Whole, 'step'>): number {
  const value = Number(text);
  return Number.isFinite(value) ? clamp(Math.round(value), min, max) : usual;
}

interface WholeFieldProps {
  label: string;
  of: Whole;
  disabled?: boolean;
  onInput?(): void;
}

export function WholeField({ label, of, disabled, onInput }: WholeFieldProps) {
  const { text, min, max, step } = of;
  return (
    <input
      type="number"
      class={controls.field}
      aria-label={label}
      {...{ min, max, step, disabled }}
      value={text}
      onInput={({ currentTarget }) => {
        of.text = currentTarget.value;
        onInput?.();
      }}
    />
  );
}

export const WholeLine = (props: WholeFieldProps) => (
  <Line label={props.label}>
    <WholeField {...props} />
  </Line>
);

/** Shortest and longest time until the dead come back, s. */
export interface Respawn {
  from: Whole;
  to: Whole;
}

export const RespawnLine = ({ of }: { of: Respawn }) => (
  <Line label="Respawn von - bis (s)">
    <WholeField label="Respawn von (s)" of={of.from} />
    <WholeField label="Respawn bis (s)" of={of.to} />
  </Line>
);

export const respawnOf = ({ from, to }: Respawn) => ({ respMin: intOf(from), respMax: intOf(to) });
