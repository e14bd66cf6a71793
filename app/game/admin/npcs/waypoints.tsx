import { useRef } from 'preact/hooks';
import type { Point } from '../../sim/types';
import { Button } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import { uiConfirm } from '../dialog';
import { createOnce } from '../once';
import type { NpcDesk } from './desk';
import styles from './npcPanel.module.css';
import type { SquadMember } from './records';

/** What the editor says, and what it sends. */
export interface WaypointWords {
  /** Adds a point; moving, removing and clearing follow from it. */
  command: string;
  /** Most points of a route. */
  most: number;
  point: string;
  here: string;
  hereTitle: string;
  removeTitle: string;
  addHere: string;
  addAt: string;
  clear: string;
  missing: string;
  question(id: number): string;
  questionTitle: string;
  clearIt: string;
}

interface WaypointsProps {
  desk: NpcDesk;
  words: WaypointWords;
  /** Where the owner of the route stands. */
  list: 'squads' | 'peds';
  of: { id: number; pts: readonly Point[] };
}

/** A number that was really typed: an emptied field is none. */
const typed = (text: string) => (text.trim() === '' ? Number.NaN : Number(text));

/** Who walks chosen points of a route goes on with the others. */
const withoutPoint = (member: SquadMember, i: number): SquadMember => ({
  ...member,
  wp: member.wp.filter((at) => at !== i).map((at) => (at > i ? at - 1 : at)),
});

/** The route of a squad or a pedestrian, point by point. */
export function Waypoints({ desk, words, list, of: { id, pts } }: WaypointsProps) {
  const { command, most } = words;
  const added = useRef({ x: '', z: '' }).current;
  const isFirst = useRef(createOnce()).current;
  const isFull = pts.length >= most;

  const route = () => desk.row(list, id)?.pts ?? [];

  function move(i: number, row: HTMLTableRowElement): void {
    const [xField, zField] = row.querySelectorAll('input');
    const [x, z] = [typed(xField.value), typed(zField.value)];
    const before = route()[i];
    if (!before) return;
    if (!Number.isFinite(x) || !Number.isFinite(z)) {
      [xField.value, zField.value] = [String(before.x), String(before.z)];
      desk.note(words.missing, false);
    } else if (x !== before.x || z !== before.z) {
      desk.edit(list, id, { pts: route().with(i, { x, z }) });
      desk.command(`${command}_move`, { id, i, x, z });
    }
  }

  /** The points behind it move up at once: the next press must mean what is seen. */
  function remove(i: number): void {
    if (!desk.once(`${command}_del`, { id, i })) return;
    const members = desk.row('squads', id)?.members.map((member) => withoutPoint(member, i));
    desk.edit(list, id, { pts: route().toSpliced(i, 1), ...(list === 'squads' && { members }) });
  }

  function addAt(): void {
    // The fields are empty by the second press.
    if (!isFirst(command)) return;
    const [x, z] = [typed(added.x), typed(added.z)];
    if (!Number.isFinite(x) || !Number.isFinite(z)) {
      desk.note(words.missing, false);
      return;
    }
    desk.command(command, { id, x, z });
    Object.assign(added, { x: '', z: '' });
    desk.redraw();
  }

  async function clear(): Promise<void> {
    const options = { title: words.questionTitle, okText: words.clearIt, danger: true };
    if (await uiConfirm(words.question(id), options)) desk.command(`${command}_clear`, { id });
  }

  return (
    <>
      {pts.length > 0 && (
        <table class={styles.compact}>
          <thead>
            <tr>
              <th>{words.point}</th>
              <th>x</th>
              <th>z</th>
              <th />
            </tr>
          </thead>
          <tbody>
            {pts.map((point, i) => (
              <tr key={i}>
                <td>
                  <b>{i + 1}</b>
                </td>
                {(['x', 'z'] as const).map((axis) => (
                  <td key={axis}>
                    <input
                      type="number"
                      step="any"
                      class={controls.field}
                      aria-label={`${words.point} ${i + 1} ${axis}`}
                      value={point[axis]}
                      onChange={({ currentTarget }) => move(i, currentTarget.closest('tr')!)}
                    />
                  </td>
                ))}
                <td>
                  <Button title={words.hereTitle} onClick={() => desk.command(`${command}_move`, { id, i })}>
                    {words.here}
                  </Button>
                  <Button kind="danger" title={words.removeTitle} onClick={() => remove(i)}>
                    ✕
                  </Button>
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      )}
      <div class={styles.controls}>
        <Button kind="main" disabled={isFull} onClick={() => desk.once(command, { id })}>
          {words.addHere}
        </Button>
        {(['x', 'z'] as const).map((axis) => (
          <input
            key={axis}
            type="number"
            step="any"
            class={controls.field}
            placeholder={axis}
            aria-label={axis}
            value={added[axis]}
            onInput={({ currentTarget }) => {
              added[axis] = currentTarget.value;
            }}
          />
        ))}
        <Button disabled={isFull} onClick={addAt}>
          {words.addAt}
        </Button>
        <Button kind="danger" class={styles.last} disabled={pts.length === 0} onClick={clear}>
          {words.clear}
        </Button>
      </div>
    </>
  );
}
