import { useLayoutEffect, useReducer, useRef } from 'preact/hooks';
import { drawingOf, Picture } from '../../items/itemPicture';
import type { ItemType } from '../../items/itemTypes';
import { Button, Field } from '../../ui/controls';
import { uiConfirm } from '../dialog';
import { Chip, Chips, Hint } from '../panelPieces';
import { editMember, type NpcDesk } from './desk';
import {
  changedLook,
  everySlot,
  fixedCount,
  GEAR_SLOTS,
  itemName,
  itemsOf,
  type LookEdit,
  skinsOf,
  statLine,
} from './gear';
import styles from './gearEditor.module.css';
import type { NpcSquad, SquadMember } from './records';

/** Drawn, since not every system has the sign. */
const DIE = (
  <svg viewBox="0 0 16 16" fill="currentColor" aria-hidden="true">
    <path
      fill-rule="evenodd"
      d="M3 0h10a3 3 0 0 1 3 3v10a3 3 0 0 1-3 3H3a3 3 0 0 1-3-3V3a3 3 0 0 1 3-3zm1.5 3a1.5 1.5 0 1 0 0 3 1.5 1.5 0 0 0 0-3zm7 0a1.5 1.5 0 1 0 0 3 1.5 1.5 0 0 0 0-3zm-7 7a1.5 1.5 0 1 0 0 3 1.5 1.5 0 0 0 0-3zm7 0a1.5 1.5 0 1 0 0 3 1.5 1.5 0 0 0 0-3zM8 6.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 0 0 0-3z"
    />
  </svg>
);
const RANDOM = { sign: DIE, name: 'Zufällig', stat: 'nach Stufe' };
const NONE = { sign: '✕', name: 'Keine', stat: 'weglassen' };

/** Name, gear and skins of each member of a squad. */
export function createGearEditor(desk: NpcDesk) {
  /** What outlives closing a squad: member and slot by the squad's number, the search and how far it is scrolled. */
  const gx = {
    member: new Map<number, number>(),
    slot: new Map<number, string>(),
    search: '',
    scroll: 0,
  };

  function look({ id }: NpcSquad, i: number, edit: LookEdit): void {
    editMember(desk, id, i, (member) => changedLook(member, edit));
    desk.command('squad_member', { id, i, ...edit });
  }

  /** Another member or slot starts with all its items. */
  function choose(change: () => void): void {
    change();
    gx.search = '';
    gx.scroll = 0;
    desk.redraw();
  }

  async function takeOver({ id }: NpcSquad, from: number): Promise<void> {
    const text = `Ausrüstung und Skins von Mitglied ${from + 1} auf alle anderen Mitglieder von Trupp #${id} übernehmen? Sie werden neu erzeugt.`;
    if (!(await uiConfirm(text, { title: 'Auf alle übernehmen', okText: 'Übernehmen' }))) return;
    const members = desk.row('squads', id)?.members ?? [];
    if (!members[from]) return;
    const edit = { gear: everySlot(members[from].gear), skins: everySlot(members[from].skins) };
    desk.edit('squads', id, { members: members.map((member) => changedLook(member, edit)) });
    for (const i of members.keys()) if (i !== from) desk.command('squad_member', { id, i, ...edit });
  }

  const pictureOf = (type: ItemType | undefined, place: string) => (
    <i class={place} style={{ color: type?.color }}>
      <Picture src={type && desk.pictureOf(type.code)}>
        {(type && drawingOf(type)) ?? (type?.glyph || '▰')}
      </Picture>
    </i>
  );

  /** What a slot holds, as its tile shows it. */
  function shownOf(value: string, types: ReadonlyMap<string, ItemType>) {
    const type = types.get(value);
    const given = value === '' ? RANDOM : value === 'none' ? NONE : undefined;
    return {
      picture: given ? <i class={styles.sign}>{given.sign}</i> : pictureOf(type, styles.picture),
      name: given?.name ?? (type ? itemName(type) : `${value} (unbekannt)`),
      stat: given?.stat ?? (type ? statLine(type) : ''),
    };
  }

  interface PartProps {
    squad: NpcSquad;
    i: number;
    member: SquadMember;
    /** Key of the slot that is being filled. */
    chosen: string;
  }

  function Tiles({ squad, member, chosen }: PartProps) {
    const types = desk.itemTypes();
    return (
      <div class={styles.tiles}>
        {GEAR_SLOTS.map(({ key, label }) => {
          const value = member.gear[key] ?? '';
          const skin = member.skins[key];
          const skinType = types.get(skin ?? '');
          const skinText = skinType ? itemName(skinType) : skin;
          const { picture, name, stat } = shownOf(value, types);
          return (
            <button
              key={key}
              type="button"
              aria-pressed={key === chosen}
              data-value={value}
              onClick={() => choose(() => gx.slot.set(squad.id, key))}
            >
              {picture}
              <small>{label}</small>
              <b>{name}</b>
              <span>{value !== 'none' && stat}</span>
              {skin && <em title={`Skin: ${skinText}`}>✦ {skinText}</em>}
            </button>
          );
        })}
      </div>
    );
  }

  function Picker({ squad, i, member, chosen }: PartProps) {
    const [, refill] = useReducer((count: number) => count + 1, 0);
    const grid = useRef<HTMLDivElement>(null);
    const slot = GEAR_SLOTS.find(({ key }) => key === chosen)!;
    const types = desk.itemTypes();
    const value = member.gear[chosen] ?? '';
    const skin = member.skins[chosen] ?? '';
    const search = gx.search.trim().toLowerCase();
    const found = itemsOf(slot, types.values()).filter(({ code, name = '' }) =>
      [code, name].some((text) => text.toLowerCase().includes(search)),
    );
    const skins = skinsOf(slot, value, types);
    useLayoutEffect(() => {
      grid.current!.scrollTop = gx.scroll;
    });

    function take(next: string): void {
      if (next === value) return;
      // The old skin need not fit the new item.
      const skinless = slot.skinTarget && { skins: { [chosen]: '' } };
      look(squad, i, { gear: { [chosen]: next }, ...skinless });
    }

    return (
      <div class={styles.picker}>
        <header>
          <h4>{slot.label} wählen</h4>
          <Field
            placeholder="Suchen …"
            value={gx.search}
            onInput={({ currentTarget }) => {
              gx.search = currentTarget.value;
              gx.scroll = 0;
              refill(undefined);
            }}
          />
        </header>
        <div
          ref={grid}
          class={styles.grid}
          onScroll={({ currentTarget }) => {
            gx.scroll = currentTarget.scrollTop;
          }}
        >
          {[...(search ? [] : ['', 'none']), ...found.map(({ code }) => code)].map((code) => {
            const { picture, name, stat } = shownOf(code, types);
            return (
              <button
                key={code}
                type="button"
                title={name}
                aria-pressed={code === value}
                onClick={() => take(code)}
              >
                {picture}
                <b>{name}</b>
                <span>{stat}</span>
              </button>
            );
          })}
          {found.length === 0 && <p>{search ? 'Nichts gefunden.' : 'Keine passenden Items im Katalog.'}</p>}
        </div>
        {slot.skinTarget && value !== 'none' && (skins.length > 0 || skin) && (
          <>
            <h4>Skin{!value && ' · gilt nur, wenn die gewürfelte Ausrüstung dazu passt'}</h4>
            <Chips>
              {[undefined, ...skins].map((type) => {
                const code = type?.code ?? '';
                return (
                  <Chip
                    key={code}
                    on={code === skin}
                    onClick={() => code !== skin && look(squad, i, { skins: { [chosen]: code } })}
                  >
                    {type && pictureOf(type, styles.skin)}
                    {type ? itemName(type) : 'Kein Skin'}
                  </Chip>
                );
              })}
            </Chips>
          </>
        )}
      </div>
    );
  }

  return function GearEditor({ squad }: { squad: NpcSquad }) {
    const { id, members } = squad;
    const i = Math.min(gx.member.get(id) ?? 0, members.length - 1);
    const member = members[i];
    const parts = { squad, i, member, chosen: gx.slot.get(id) ?? 'weapon' };
    const isAlone = members.length === 1;
    return (
      <div class={styles.editor}>
        <Chips>
          {members.map((one, at) => {
            const fixed = fixedCount(one);
            return (
              <Chip
                key={at}
                on={at === i}
                title={fixed > 0 ? `${fixed} feste Vorgabe(n)` : 'alles zufällig'}
                onClick={() => choose(() => gx.member.set(id, at))}
              >
                {one.name || `Mitglied ${at + 1}`}
                {fixed > 0 && <small class={styles.count}>{fixed}</small>}
              </Chip>
            );
          })}
        </Chips>
        <div class={styles.name}>
          <b>{isAlone ? 'Mitglied' : `Mitglied ${i + 1}`}</b>
          <Field
            key={i}
            maxLength={24}
            placeholder="Name (leer = zufällig)"
            value={member.name}
            onChange={({ currentTarget }) => {
              // Else the list would not be drawn: he may still be writing.
              currentTarget.blur();
              look(squad, i, { name: currentTarget.value });
            }}
          />
          <Button onClick={() => look(squad, i, { gear: everySlot(), skins: everySlot(), name: '' })}>
            Alles zufällig
          </Button>
          {!isAlone && <Button onClick={() => takeOver(squad, i)}>Auf alle übernehmen</Button>}
        </div>
        <div class={styles.body}>
          <Tiles {...parts} />
          <Picker key={`${i} ${parts.chosen}`} {...parts} />
        </div>
        <Hint>
          Jede Änderung erzeugt das Mitglied neu (neuer Startpunkt). Zufällig bleibt bei jedem Respawn
          zufällig, feste Items und Skins bleiben.
        </Hint>
      </div>
    );
  };
}
