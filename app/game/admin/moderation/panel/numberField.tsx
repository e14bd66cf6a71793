import controls from '../../../ui/controls.module.css';
import styles from './modPanel.module.css';

interface NumberFieldProps {
  value: string;
  onText(text: string): void;
  onEnter?(): void;
  label?: string;
  name?: string;
  /** Differs from what the server has. */
  changed?: boolean;
  placeholder?: string;
  title?: string;
  min?: number;
  max?: number;
  step?: number;
}

/** Its limits are a hint: the server decides. */
export const NumberField = ({ onText, onEnter, label, changed, step, ...rest }: NumberFieldProps) => (
  <input
    {...rest}
    type="number"
    class={`${controls.field} ${styles.number}`}
    aria-label={label}
    data-changed={changed}
    step={step ?? 'any'}
    autocomplete="off"
    onInput={(event) => onText(event.currentTarget.value)}
    onKeyDown={(event) => {
      if (event.key === 'Enter' && !event.repeat) onEnter?.();
    }}
  />
);
