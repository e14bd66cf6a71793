/*
 * Lets an admin type the hours for one record and apply them. Typed text lives in the drafts map
 * under the record's id until it is applied; from then on the fields read the record itself again.
 */
import { Button } from '../../ui/controls';
import { Hint } from '../panelPieces';
import { TimeField } from '../timeField';
import type { NpcDesk } from './desk';
import { type HourTexts, hoursFrom, hourTexts } from './hours';
import styles from './npcPanel.module.css';
import type { Hours } from './records';

export const BOTH_TIMES = 'Please set both times (or clear both for all day)';
const COMMANDS = { areas: 'city_area_hours', peds: 'city_ped_hours' };

interface HoursEditorProps {
  desk: NpcDesk;
  /** Whose hours they are. */
  list: keyof typeof COMMANDS;
  of: Hours & { id: number };
  /** Times that were typed and not applied yet, by the number of their record. */
  drafts: Map<number, HourTexts>;
  onApplied?(): void;
}

/** When somebody is out on the street. */
export function HoursEditor({ desk, list, of, drafts, onApplied }: HoursEditorProps) {
  const texts = drafts.get(of.id) ?? hourTexts(of);

  function apply(typed: HourTexts): void {
    const hours = hoursFrom(typed);
    // Half a pair or an unreadable time ends here with the draft kept, so the admin can correct
    // it.
    if (!hours) {
      desk.note(BOTH_TIMES, false);
      return;
    }
    // A draft left in the map would go on hiding the record's own hours, as the fields prefer it.
    drafts.delete(of.id);
    onApplied?.();
    desk.edit(list, of.id, hours);
    desk.command(COMMANDS[list], { id: of.id, ...hours });
  }

  // Reads the map again because storing a draft doesn't redraw by itself: with the rendered texts
  // alone, typing "from" and then "until" could lose the first.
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
