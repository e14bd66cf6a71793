import { Field } from '../ui/controls';
import { fmtHour } from '../ui/format';

interface TimeFieldProps {
  label: string;
  /** "HH:MM" */
  value: string;
  class?: string;
  onInput(text: string): void;
  onEnter?(): void;
}

/** A time of the game day. The browser's own field would follow its language and may show 22:00 as 10 in the evening. */
export const TimeField = ({ label, onInput, onEnter, ...rest }: TimeFieldProps) => (
  <Field
    {...rest}
    aria-label={label}
    placeholder="HH:MM"
    maxLength={5}
    onInput={({ currentTarget }) => onInput(currentTarget.value)}
    onChange={({ currentTarget }) => {
      const hour = hourOf(currentTarget.value);
      if (hour === undefined) return;
      currentTarget.value = fmtHour(hour);
      onInput(currentTarget.value);
    }}
    onKeyDown={({ key, repeat }) => {
      if (key === 'Enter' && !repeat) onEnter?.();
    }}
  />
);

/** "22:00", "7:05" or "2200" as an hour of the game day; nothing for any other text. */
export function hourOf(text: string): number | undefined {
  const [, hours, minutes] = /^(\d{1,2}):?(\d{2})$/.exec(text.trim()) ?? [];
  const isTime = Number(hours) < 24 && Number(minutes) < 60;
  return isTime ? Number(hours) + Number(minutes) / 60 : undefined;
}
