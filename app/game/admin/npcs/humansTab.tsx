/*
 * Builds the cards for spawning test humans, placing a single soldier and creating a squad. What
 * is chosen in them sits in three objects in the closure of createHumanCards; the cards draw from
 * these and the place and spawn functions read them on a click. Commands go out through the desk,
 * and the counts at the top come from its news. A lone soldier is sent as a squad of one, so both
 * placing cards end in the same squad_add command.
 */
import { Button, Select } from '../../ui/controls';
import { Buttons, Hint } from '../panelPieces';
import type { NpcDesk } from './desk';
import {
  Card,
  ChoiceLine,
  intOf,
  Line,
  type Respawn,
  RespawnLine,
  respawnOf,
  Stats,
  WholeLine,
  whole,
} from './fields';
import styles from './npcPanel.module.css';
import { BEHAVIORS, FACTIONS, hintOf, MEMBER_BEHAVIORS, type NpcSquad, TIERS } from './records';

/**
 * The part that all three cards have in common, which lets KindLine work on any of them. The
 * strings are the option values that go into the commands.
 */
interface Kind {
  faction: string;
  tier: string;
  behavior: string;
}

/**
 * The keys must stay those of Kind, since KindLine uses one name both to look up the row here and
 * to pick the property to change.
 */
const KIND_FIELDS = {
  faction: { label: 'Fraktion', options: FACTIONS },
  tier: { label: 'Stufe', options: TIERS },
  behavior: { label: 'Verhalten', options: BEHAVIORS },
};

const newKind = (behavior: string): Kind => ({ faction: 'hostile', tier: 'soldier', behavior });
/**
 * A function, not a constant, so that the soldier and the squad hold separate fields and typing in
 * one card doesn't alter the other.
 */
const newRespawn = (): Respawn => ({
  from: whole(300, 30, 7200, 30),
  to: whole(600, 30, 7200, 30),
});

/**
 * Counts the living, not the planned size: squads with 3, 0 and 2 alive give 5. The starting 0
 * matters, as reduce without it throws on an empty list.
 */
export const livingOf = (squads: readonly NpcSquad[]): number =>
  squads.reduce((sum, { alive }) => sum + alive, 0);

/** Single humans for testing, single soldiers with a task of their own, and new squads. */
export function createHumanCards(desk: NpcDesk) {
  // These three objects outlive a redraw because they are made once per createHumanCards call, not
  // in the components. The behaviour here is empty just to fill out a Kind; spawn doesn't send it.
  const test = { ...newKind(''), count: whole(1, 1, 5) };
  const soldier = { ...newKind('guard'), respawn: newRespawn() };
  const squad = {
    ...newKind('patrol'),
    count: whole(3, 1, 8),
    radius: whole(40, 10, 150, 5),
    respawn: newRespawn(),
    /** Own behaviour of each member; empty: the squad's. */
    members: [] as string[],
  };

  // The redraw after a choice keeps the hints in step, since they are worked out from the chosen
  // faction and behaviour while drawing. Declared out here and not inside HumanCards, because a
  // component created anew on each render would be remounted and its inputs would lose their
  // focus.
  const KindLine = ({ of, field }: { of: Kind; field: keyof Kind }) => (
    <ChoiceLine {...KIND_FIELDS[field]} of={of} field={field} onChange={desk.redraw} />
  );

  function spawn(): void {
    const { tier, faction } = test;
    // One command per human: a count of 3 sends human_spawn three times. The field is read once,
    // at the start of the loop.
    for (let i = intOf(test.count); i > 0; i--) desk.command('human_spawn', { tier, faction });
  }

  function placeSoldier(): void {
    const { faction, tier, behavior, respawn } = soldier;
    // Count and radius are fixed, as this card has no fields for them, and no members are sent
    // because one soldier has the behaviour of his squad.
    desk.once('squad_add', { faction, tier, count: 1, r: 10, behavior, ...respawnOf(respawn) });
  }

  /** Nobody can differ from a squad of one. */
  function membersOf(count: number): string[] {
    // Fits the stored choices to the count without touching them: ['guard'] with a count of 3
    // gives ['guard', '', '']. Going from 5 down to 3 and up again therefore brings back the last
    // two, unless a member was changed in between, which stores the shorter list.
    return count < 2 ? [] : Array.from({ length: count }, (_, i) => squad.members[i] ?? '');
  }

  function placeSquad(): void {
    const { faction, tier, behavior, respawn } = squad;
    // Read before the members are worked out, so that the list sent has exactly as many places as
    // the count sent with it, or is empty for a squad of one.
    const size = { count: intOf(squad.count), r: intOf(squad.radius) };
    const members = membersOf(size.count);
    desk.once('squad_add', { faction, members, behavior, tier, ...size, ...respawnOf(respawn) });
  }

  function MemberLines() {
    // Uses the same intOf and membersOf as placeSquad, so the rows shown match what would be sent.
    // The count field redraws on input to keep them so.
    const members = membersOf(intOf(squad.count));
    if (members.length === 0) return null;
    return (
      <>
        <Hint>
          Plätze im Trupp: Jedes Mitglied kann ein eigenes Verhalten haben ("Wie Trupp" = Verhalten oben).
          Eigene Punkte und eigene Plätze stellst du nach dem Anlegen in der Trupp-Tabelle unter "Bearbeiten"
          ein.
        </Hint>
        {members.map((behavior, i) => (
          <Line key={i} label={`Mitglied ${i + 1}`}>
            <Select
              label={`Mitglied ${i + 1}`}
              options={MEMBER_BEHAVIORS}
              value={behavior}
              onChange={(value) => {
                // Stores a changed copy of the padded list. The index must lie inside it, as
                // "with" throws a RangeError otherwise; it does, because the rows come from that
                // same list.
                squad.members = members.with(i, value);
                desk.redraw();
              }}
            />
          </Line>
        ))}
      </>
    );
  }

  // The answer box stays out until the desk's news holds some equipment, so it can show up long
  // after the button was pressed.
  const TestCard = () => (
    <Card
      title="Einzelne Menschen testen"
      subtitle="Erscheinen 4 m vor dir, mit voller Ausrüstung aus dem Item-Katalog, und gehören zu keinem Trupp."
    >
      <KindLine of={test} field="faction" />
      <KindLine of={test} field="tier" />
      <WholeLine label="Anzahl" of={test.count} />
      <Buttons>
        <Button kind="main" onClick={spawn}>
          Spawnen
        </Button>
        <Button onClick={() => desk.command('human_inv')}>Ausrüstung des nächsten</Button>
        <Button kind="danger" onClick={() => desk.command('human_clear')}>
          Alle Einzel-Menschen entfernen
        </Button>
        <Button onClick={() => desk.command('human_info')}>Server-Info</Button>
      </Buttons>
      {desk.news.equipment && (
        <div class={styles.answer}>
          <b>{desk.news.equipment.title}</b>
          {desk.news.equipment.lines.map((line, i) => (
            <p key={i}>{line}</p>
          ))}
        </div>
      )}
      <Hint>
        Stufen: Söldner = schlecht ausgerüstet und ungenau, Soldat = Standard, Elite = beste Weste/Waffe,
        Nachtsicht, trifft deutlich besser. Mit "Ausrüstung des nächsten" prüfst du Waffen, Munition, Weste
        und Zustand. Menschen bemerken Schritte, Sprint, Fahrzeuge und Schüsse; nachts sehen sie ohne
        Nachtsicht deutlich weniger. In der Safezone werden Spieler ignoriert.
      </Hint>
    </Card>
  );

  const SoldierCard = () => (
    <Card
      title="Soldaten setzen"
      subtitle="Ein einzelner Soldat mit eigenem Verhalten an deiner Position, Blick in deine Blickrichtung. Wird gespeichert und kommt nach dem Tod wieder."
    >
      <KindLine of={soldier} field="faction" />
      <Hint>{hintOf(FACTIONS, soldier.faction)}</Hint>
      <KindLine of={soldier} field="tier" />
      <KindLine of={soldier} field="behavior" />
      <Hint>{hintOf(BEHAVIORS, soldier.behavior)}</Hint>
      <RespawnLine of={soldier.respawn} />
      <Buttons>
        <Button kind="main" onClick={placeSoldier}>
          Hier setzen
        </Button>
      </Buttons>
      <Hint>
        Der Soldat erscheint in der Trupp-Tabelle unten (1 / 1). Dort kannst du Verhalten, Platz und
        Blickrichtung später ändern. Tipp: Stell dich genau hin und schau in die gewünschte Richtung, bevor du
        klickst.
      </Hint>
    </Card>
  );

  // The count redraws while it is typed because member rows depend on it. The radius needs no
  // redraw, being read when the squad is placed.
  const SquadCard = () => (
    <Card
      title="Neuer Trupp"
      subtitle="Wird an deiner aktuellen Position angelegt und in der Datenbank gespeichert (Tabelle npc_squads)."
    >
      <KindLine of={squad} field="faction" />
      <Hint>{hintOf(FACTIONS, squad.faction)}</Hint>
      <KindLine of={squad} field="tier" />
      <KindLine of={squad} field="behavior" />
      <WholeLine label="Anzahl Menschen" of={squad.count} onInput={desk.redraw} />
      <MemberLines />
      <WholeLine label="Radius (m, nur Patrouille)" of={squad.radius} />
      <RespawnLine of={squad.respawn} />
      <Buttons>
        <Button kind="main" onClick={placeSquad}>
          Trupp hier anlegen
        </Button>
      </Buttons>
      <Hint>
        Ein Trupp ist nur "wach", solange ein Spieler in der Nähe ist. Ohne Patrouillenpunkte laufen die
        Mitglieder zufällig im Radius; Patrouillenpunkte siehst und bearbeitest du in der Trupp-Tabelle unten
        ("Bearbeiten"), sie werden auch in der Spielwelt angezeigt (bis 12 pro Trupp). Getötete Mitglieder
        kommen nach der Respawn-Zeit mit frisch gewürfelter Ausrüstung wieder.
      </Hint>
    </Card>
  );

  return function HumanCards() {
    // Taken from the desk on each render, so a redraw is enough to show newer squads. Four squads
    // with one active read "4 (1)".
    const { squads } = desk.news;
    const awake = squads.filter(({ active }) => active).length;
    return (
      <>
        <Stats
          of={[
            ['Trupps (wach)', `${squads.length} (${awake})`],
            ['Menschen in Trupps', livingOf(squads)],
          ]}
        />
        <div class={styles.pair}>
          <div>
            <SoldierCard />
            <TestCard />
          </div>
          <SquadCard />
        </div>
      </>
    );
  };
}
