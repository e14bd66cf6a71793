import { Button } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import { Hint } from '../panelPieces';
import type { NpcDesk } from './desk';
import { type HourTexts, hoursFrom, hourTexts } from './hours';
import styles from './npcPanel.module.css';
import type { Hours } from './records';

interface TimeFieldProps {
  label: string;
  value: string;
  onInput(text: string): void;
}

export const TimeField = ({ label, value, onInput }: TimeFieldProps) => (
  <input
    type="time"
    class={controls.field}
    aria-label={label}
    value={value}
    onInput={({ currentTarget }) => onInput(currentTarget.value)}
  />
);

interface HoursEditorProps {
  desk: NpcDesk;
  of: Hours & { id: number };
  /** Times that were typed and not applied yet, by the number of their record. */
  drafts: Map<number, HourTexts>;
  /** What sends them. */
  command: string;
  onApplied?(): void;
}

/** When somebody is out on the street. */
export function HoursEditor({ desk, of, drafts, command, onApplied }: HoursEditorProps) {
  const texts = drafts.get(of.id) ?? hourTexts(of);

  function apply(typed: HourTexts): void {
    const hours = hoursFrom(typed);
    if (!hours) {
      desk.note('Please set both times (or clear both for all day)', false);
      return;
    }
    drafts.delete(of.id);
    Object.assign(of, hours);
    desk.command(command, { id: of.id, ...hours });
    onApplied?.();
    desk.redraw();
  }

  const type = (change: Partial<HourTexts>) =>
    drafts.set(of.id, { ...(drafts.get(of.id) ?? texts), ...change });

  return (
    <>
      <Hint>
        Game time, e.g. 06:00 - 10:00. A window may cross midnight (22:00 - 04:00). Outside it nobody new
        appears and those out there leave once nobody is nearby. Both empty = all day.
      </Hint>
      <div class={styles.controls}>
        Out from
        <TimeField label="Out from" value={texts.from} onInput={(from) => type({ from })} />
        until
        <TimeField label="until" value={texts.to} onInput={(to) => type({ to })} />
        <Button kind="main" onClick={() => apply(drafts.get(of.id) ?? texts)}>
          Apply
        </Button>
        <Button onClick={() => apply({ from: '', to: '' })}>All day</Button>
      </div>
    </>
  );
}
