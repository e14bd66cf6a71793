/*
 * Shows a table with a row for each place in a squad, where its behaviour and either its route
 * points or its own post can be changed. Behaviour and points are changed through editMember and
 * also sent as squad_member, addressed by squad id and place. A post is just requested: the row
 * shows the new one when the squad that is passed in has it.
 */
import { Button, Select } from '../../ui/controls';
import { Hint } from '../panelPieces';
import { editMember, type NpcDesk } from './desk';
import styles from './npcPanel.module.css';
import { MEMBER_BEHAVIORS, type NpcSquad, type SquadMember } from './records';

interface MemberEditorProps {
  desk: NpcDesk;
  squad: NpcSquad;
}

/** What each member of a squad does, and where. */
export function MemberEditor({ desk, squad }: MemberEditorProps) {
  const { id, members } = squad;

  return (
    <>
      <Hint>
        Plätze im Trupp: "Wie Trupp" übernimmt das Verhalten des Trupps. Patrouille: ohne Haken läuft das
        Mitglied alle Punkte des Trupps, mit Haken nur die gewählten. Wache/Posten/Hinterhalt: ohne eigenen
        Platz steht es dort, wo es erscheint; "Platz + Blick hierher" setzt Platz und Blickrichtung (Tipp:
        Hinstellen, in die gewünschte Richtung schauen, dann klicken).
      </Hint>
      <table class={styles.compact}>
        <thead>
          <tr>
            <th>Platz</th>
            <th>Verhalten</th>
            <th>Punkte (Patrouille)</th>
            <th>Eigener Platz (sonst)</th>
          </tr>
        </thead>
        <tbody>
          {members.map((member, i) => {
            // An empty behaviour means the squad's own. In a patrol squad '' gets the point boxes,
            // while 'guard' gets the post buttons.
            const walks = (member.beh || squad.behavior) === 'patrol';
            return (
              <tr key={i}>
                <td>
                  <b>{i + 1}</b>
                </td>
                <td>
                  <Select
                    label={`Verhalten von Platz ${i + 1}`}
                    options={MEMBER_BEHAVIORS}
                    value={member.beh}
                    onChange={(beh) => {
                      // The change is a function of the current member, so its other values are
                      // kept. Places count from 0 here and in the command, but from 1 on screen.
                      editMember(desk, id, i, (now) => ({ ...now, beh }));
                      desk.command('squad_member', { id, i, behavior: beh });
                    }}
                  />
                </td>
                <td>{walks ? <PointTicks {...{ desk, squad, member, i }} /> : '–'}</td>
                <td>{walks ? '–' : <Post {...{ desk, squad, member, i }} />}</td>
              </tr>
            );
          })}
        </tbody>
      </table>
    </>
  );
}

interface MemberProps extends MemberEditorProps {
  member: SquadMember;
  i: number;
}

/** Which points of the squad's route he walks. */
function PointTicks({ desk, squad: { id, pts }, member: { wp }, i }: MemberProps) {
  // Without a route there is nothing to tick.
  if (pts.length === 0) return <>zufällig im Radius</>;
  return (
    <>
      {pts.map((_, at) => (
        <label key={at} class={styles.tick}>
          <input
            type="checkbox"
            checked={wp.includes(at)}
            onChange={({ currentTarget }) => {
              const { checked } = currentTarget;
              const ticked = editMember(desk, id, i, (now) => {
                // Taking the point out first keeps it from standing twice. Ticking 1 in [0, 2]
                // gives [0, 2, 1], then sorted [0, 1, 2]; unticking 2 leaves [0, 1]. The
                // comparison is needed because a plain sort would put 10 before 2, and it sorts a
                // new array, not the member's own.
                const others = now.wp.filter((other) => other !== at);
                return { ...now, wp: checked ? [...others, at].sort((a, b) => a - b) : others };
              });
              // Sends the points as they are after the edit, not as drawn, and nothing if
              // editMember returned no member.
              if (ticked) desk.command('squad_member', { id, i, wp: ticked.wp });
            }}
          />
          {at + 1}
        </label>
      ))}
      <small>alle Punkte</small>
    </>
  );
}

/** Where he stands. */
function Post({ desk, squad: { id }, member: { post }, i }: MemberProps) {
  // Returns a handler: send('set') runs while drawing, but the command waits for the click. No
  // coordinates go along, just the wish to set or clear.
  const send = (value: 'set' | 'clear') => () => desk.command('squad_member', { id, i, post: value });
  return post ? (
    <>
      {Math.round(post.x)} / {Math.round(post.z)} <Button onClick={send('set')}>Hierher</Button>
      <Button kind="danger" title="Eigenen Platz entfernen" onClick={send('clear')}>
        ✕
      </Button>
    </>
  ) : (
    <>
      Standard <Button onClick={send('set')}>Platz + Blick hierher</Button>
    </>
  );
}
