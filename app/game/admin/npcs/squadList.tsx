import { Button, Select } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import { OpenRows } from '../../ui/openRows';
import { uiConfirm } from '../dialog';
import { Hint } from '../panelPieces';
import type { NpcDesk } from './desk';
import { Card, intOf, Tag } from './fields';
import { createGearEditor } from './gearEditor';
import { MemberEditor } from './memberEditor';
import styles from './npcPanel.module.css';
import { BEHAVIORS, FACTIONS, hintOf, isMixed, labelOf, type NpcSquad, patrols, TIERS } from './records';
import type { ShownChoice } from './shown';
import { Waypoints, type WaypointWords } from './waypoints';

const HEADS = [
  ...['#', 'Fraktion', 'Stufe', 'Verhalten', 'Position (x / z)'],
  ...['Radius', 'Menschen', 'Punkte', 'Status', ''],
];
const SHOWN = [
  ['all', 'In der Welt: alle Trupps'],
  ['sel', 'In der Welt: nur gewählter'],
  ['off', 'In der Welt: aus'],
] as const;
const RADIUS = { min: 10, max: 150 };
const WORDS: WaypointWords = {
  command: 'squad_wp',
  most: 12,
  point: 'Punkt',
  here: 'Hierher',
  hereTitle: 'Punkt an deine aktuelle Position verschieben',
  removeTitle: 'Punkt entfernen',
  addHere: '+ Punkt an meiner Position',
  addAt: '+ Punkt bei x / z',
  clear: 'Alle Punkte löschen',
  missing: 'Bitte x und z eingeben',
  question: (id) => `Alle Punkte von Trupp #${id} löschen?`,
  questionTitle: 'Punkte löschen',
  clearIt: 'Löschen',
};

/** The squads, and everything that can be changed about them. */
export function createSquadList(desk: NpcDesk, shown: ShownChoice) {
  const GearEditor = createGearEditor(desk);

  function toggle({ id }: NpcSquad): void {
    shown.select(shown.selected === id ? 0 : id);
    desk.redraw();
  }

  /** A new side or tier makes the members anew: that is asked first. */
  async function ask(id: number, change: Partial<NpcSquad>, text: string, title: string): Promise<void> {
    if (await uiConfirm(text, { title, okText: 'Ändern' })) set(id, change);
    else desk.redraw();
  }

  function set(id: number, change: Partial<NpcSquad>): void {
    desk.edit('squads', id, change);
    desk.command('squad_set', { id, ...change });
  }

  function BehaviorBox({ squad }: { squad: NpcSquad }) {
    const { id, r, tier, faction, behavior } = squad;
    const isPatrol = behavior === 'patrol';

    function setRadius(field: HTMLInputElement): void {
      const text = field.value.trim();
      const usual = desk.row('squads', id)?.r ?? r;
      const next = text ? intOf({ text, usual, ...RADIUS }) : usual;
      field.value = String(next);
      if (next !== usual) set(id, { r: next });
    }

    return (
      <>
        <div class={styles.controls}>
          Verhalten
          <Select
            label="Verhalten"
            options={BEHAVIORS.map(([value, label]) => [value, label] as const)}
            value={behavior}
            onChange={(next) => set(id, { behavior: next })}
          />
          <Button
            title={
              isPatrol
                ? 'Mittelpunkt des Patrouillengebiets an deine Position'
                : 'Soldat(en) an deinen Platz setzen, Blick in deine Blickrichtung'
            }
            onClick={() => desk.command('squad_move', { id })}
          >
            {isPatrol ? 'Mittelpunkt hierher' : 'Platz + Blickrichtung hierher'}
          </Button>
        </div>
        <div class={styles.controls}>
          Fraktion
          <Select
            label="Fraktion"
            options={FACTIONS.map(([value, label]) => [value, label] as const)}
            value={faction}
            onChange={(next) => {
              const text = `Trupp #${id} auf "${labelOf(FACTIONS, next)}" umstellen? Die Mitglieder werden neu erzeugt.`;
              if (next !== faction) ask(id, { faction: next }, text, 'Fraktion ändern');
            }}
          />
          Stufe
          <Select
            label="Stufe"
            options={TIERS}
            value={tier}
            onChange={(next) => {
              const text = `Stufe von Trupp #${id} auf "${labelOf(TIERS, next)}" ändern? Die Mitglieder werden mit neuer Ausrüstung neu erzeugt.`;
              if (next !== tier) ask(id, { tier: next }, text, 'Stufe ändern');
            }}
          />
          Radius (m)
          <input
            type="number"
            class={controls.field}
            aria-label="Radius (m)"
            {...RADIUS}
            step={5}
            value={r}
            onChange={({ currentTarget }) => setRadius(currentTarget)}
          />
        </div>
        <Hint>{hintOf(FACTIONS, faction)}</Hint>
        <Hint>
          {hintOf(BEHAVIORS, behavior)}
          {!isPatrol && ' Patrouillenpunkte gelten nur bei Patrouille.'}
          {!patrols(squad) && ' Der Radius gilt nur für Patrouille.'}
        </Hint>
      </>
    );
  }

  const cellsOf = (squad: NpcSquad) => {
    const { id, faction, tier, behavior, x, z, r, alive, count, wps, active } = squad;
    const isOpen = shown.selected === id;
    const walks = patrols(squad);
    return [
      id,
      faction === 'friendly' ? <span class={styles.friendly}>Freundlich</span> : 'Feindlich',
      labelOf(TIERS, tier),
      `${labelOf(BEHAVIORS, behavior)}${isMixed(squad) ? ' + eigene' : ''}`,
      `${x} / ${z}`,
      walks ? `${r} m` : '–',
      `${alive} / ${count}`,
      walks ? wps || 'zufällig' : '–',
      <Tag key="status" on={active}>
        {active ? 'wach' : 'schläft'}
      </Tag>,
      <>
        <Button kind={isOpen ? 'main' : undefined} onClick={() => toggle(squad)}>
          {isOpen ? 'Bearbeiten ▾' : 'Bearbeiten'}
        </Button>
        <Button kind="danger" onClick={() => desk.once('squad_del', { id })}>
          Löschen
        </Button>
      </>,
    ];
  };

  function detailOf(squad: NpcSquad) {
    if (shown.selected !== squad.id) return null;
    const { pts, members } = squad;
    return (
      <div class={styles.detail}>
        <BehaviorBox squad={squad} />
        {patrols(squad) && (
          <>
            <Hint>
              {pts.length > 0
                ? `Der Trupp läuft die Punkte der Reihe nach ab und beginnt danach wieder bei Punkt 1 (Route in der Welt als Linie). ${pts.length} / ${WORDS.most} Punkte.`
                : 'Noch keine eigenen Punkte: Die Mitglieder laufen zufällig innerhalb des Radius (Ring in der Welt). Sobald du einen Punkt setzt, patrouillieren sie nur noch deine Punkte.'}
            </Hint>
            <Waypoints desk={desk} words={WORDS} list="squads" of={squad} />
          </>
        )}
        {members.length > 1 && <MemberEditor desk={desk} squad={squad} />}
        {members.length > 0 && <GearEditor squad={squad} />}
      </div>
    );
  }

  return function SquadList() {
    return (
      <Card
        title="Trupps und Soldaten"
        subtitle="Aktualisiert sich automatisch, solange das Panel offen ist."
        aside={
          <>
            <Select
              label="In der Welt"
              options={SHOWN}
              value={shown.mode}
              onChange={(mode) => {
                shown.show(mode);
                desk.redraw();
              }}
            />
            <Button onClick={() => desk.command('squad_list')}>Aktualisieren</Button>
          </>
        }
      >
        <OpenRows
          heads={HEADS}
          rows={desk.news.squads}
          empty="Noch keine Trupps oder Soldaten. Lege oben einen an."
          cells={cellsOf}
          detail={detailOf}
          onToggle={toggle}
        />
      </Card>
    );
  };
}
