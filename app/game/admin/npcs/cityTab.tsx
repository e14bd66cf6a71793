import { Button } from '../../ui/controls';
import { fmtHour } from '../../ui/format';
import { OpenRows } from '../../ui/openRows';
import { Buttons, Hint } from '../panelPieces';
import { hourOf, TimeField } from '../timeField';
import { type NpcDesk, SKIN_GROUPS, type SkinGroup } from './desk';
import { Card, ChoiceLine, intOf, Line, Tag, WholeField, WholeLine, whole } from './fields';
import { type HourTexts, hoursText } from './hours';
import { BOTH_TIMES, HoursEditor } from './hoursEditor';
import styles from './npcPanel.module.css';
import type { CrowdArea } from './records';
import { SkinPicker, skinName } from './skinPicker';

const AREA_TYPES = [
  ['', 'Mixed (use Hostile %)'],
  ['friendly', 'Friendly only'],
  ['hostile', 'Hostile only'],
] as const;
const AREA_HEADS = [
  ...['#', 'Position (x / z)', 'Radius', 'Pedestrians', 'Hostile', 'Hours', 'Skins', 'Status', ''],
];

/** A state of the street: closed, or with somebody near or not. */
export const StreetTag = ({ on, active }: { on?: boolean; active?: boolean }) => (
  <Tag on={on !== false && active}>{on === false ? 'off hours' : active ? 'awake' : 'asleep'}</Tag>
);

/** Crowds in the streets, and how the people of the city look. */
export function createCrowds(desk: NpcDesk) {
  const crowd = {
    radius: whole(40, 10, 200),
    count: whole(6, 1, 30),
    type: '',
    hostile: whole(35, 0, 100),
    out: { from: '', to: '' } as HourTexts,
  };
  const drafts = new Map<number, HourTexts>();
  /** Choices that were not applied yet. */
  let groupSkins = new Map<SkinGroup, Set<string>>();
  let openHours: number | undefined;
  let openSkins: { area: number; chosen: Set<string> } | undefined;

  function place(): void {
    const { radius, count, type, hostile, out } = crowd;
    const [from, to] = [hourOf(out.from), hourOf(out.to)];
    if ((out.from && from === undefined) || (out.to && to === undefined)) {
      desk.note(BOTH_TIMES, false);
      return;
    }
    desk.once('city_area_add', {
      r: intOf(radius),
      count: intOf(count),
      hostile: intOf(hostile) / 100,
      ...(type && { faction: type }),
      ...(from !== undefined && to !== undefined && { from, to }),
    });
  }

  function PlaceCard() {
    const { hour } = desk.news;
    const time = (field: keyof HourTexts, label: string) => (
      <TimeField
        label={label}
        value={crowd.out[field]}
        onInput={(text) => {
          crowd.out[field] = text;
        }}
      />
    );
    return (
      <Card
        title="Pedestrians"
        subtitle="Places a crowd area at your position. Friendly ones only add atmosphere, hostile ones follow you and call the police when they see you spraying."
      >
        <WholeLine label="Radius (m)" of={crowd.radius} />
        <WholeLine label="Pedestrians" of={crowd.count} />
        <ChoiceLine label="Type" options={AREA_TYPES} of={crowd} field="type" onChange={desk.redraw} />
        <Line label="Hostile (%)">
          <WholeField label="Hostile (%)" of={crowd.hostile} disabled={crowd.type !== ''} />
        </Line>
        <Line label="Out between (game time)">
          {time('from', 'Out from')}
          {time('to', 'Out until')}
        </Line>
        <Hint>{hour === undefined ? '' : `Game time now: ${fmtHour(hour)}`}</Hint>
        <Buttons>
          <Button kind="main" onClick={place}>
            Place crowd area here
          </Button>
          <Button onClick={() => desk.command('city_police')}>Call police on me</Button>
          <Button kind="danger" onClick={() => desk.command('city_clear')}>
            Remove all city NPCs
          </Button>
          <Button onClick={() => desk.command('city_info')}>Server info</Button>
        </Buttons>
        <Hint>
          Tip: "Call police on me" sends 2 officers to your position. Safezones protect you: police and
          hostile pedestrians never enter them.
        </Hint>
      </Card>
    );
  }

  function SkinsCard() {
    const { skinCfg } = desk.news;
    const skins = desk.npcSkins();
    const save = (grp: SkinGroup, codes: readonly string[]) => {
      groupSkins.set(grp, new Set(codes));
      desk.command('city_skins_set', { grp, skins: codes });
      desk.redraw();
    };
    return (
      <Card
        title="NPC skins"
        subtitle={
          'Skins made in the model editor (F4, tab "Charakter / NPC"). Every new NPC of a group gets a random skin of its list. Nothing selected = default look. Changes apply to NPCs that are already out there, too.'
        }
      >
        {SKIN_GROUPS.map(([grp, label]) => {
          const saved = skinCfg[grp];
          const chosen = groupSkins.get(grp) ?? new Set(saved);
          groupSkins.set(grp, chosen);
          return (
            <div key={grp} class={styles.group}>
              <h3>
                {label} - {saved.length > 0 ? `${saved.length} active` : 'default look'}
              </h3>
              <SkinPicker skins={skins} chosen={chosen} onChange={desk.redraw} />
              <Buttons>
                <Button kind="main" onClick={() => save(grp, [...chosen])}>
                  Apply
                </Button>
                <Button onClick={() => save(grp, [])}>Default look</Button>
              </Buttons>
            </div>
          );
        })}
      </Card>
    );
  }

  function cellsOf(area: CrowdArea) {
    const { id, skins } = area;
    const isHours = openHours === id;
    const isSkins = openSkins?.area === id;
    return [
      id,
      `${area.x} / ${area.z}`,
      `${area.r} m`,
      area.count,
      `${Math.round(area.hostile * 100)} %`,
      hoursText(area),
      skins.length > 0 ? skins.map((code) => skinName(desk.npcSkins(), code)).join(', ') : 'global lists',
      <StreetTag key="status" {...area} />,
      <>
        <Button
          kind={isHours ? 'main' : undefined}
          onClick={() => {
            openHours = isHours ? undefined : id;
            desk.redraw();
          }}
        >
          {isHours ? 'Hours ▾' : 'Hours'}
        </Button>
        <Button
          kind={isSkins ? 'main' : undefined}
          onClick={() => {
            openSkins = isSkins ? undefined : { area: id, chosen: new Set(skins) };
            desk.redraw();
          }}
        >
          {isSkins ? 'Skins ▾' : 'Skins'}
        </Button>
        <Button kind="danger" onClick={() => desk.once('city_area_del', { id })}>
          Delete
        </Button>
      </>,
    ];
  }

  function detailOf(area: CrowdArea) {
    const isSkins = openSkins?.area === area.id;
    if (openHours !== area.id && !isSkins) return null;
    return (
      <div class={styles.detail}>
        {openHours === area.id && (
          <HoursEditor
            desk={desk}
            list="areas"
            of={area}
            drafts={drafts}
            onApplied={() => {
              openHours = undefined;
            }}
          />
        )}
        {isSkins && openSkins && <AreaSkins area={area} chosen={openSkins.chosen} />}
      </div>
    );
  }

  function AreaSkins({ area, chosen }: { area: CrowdArea; chosen: Set<string> }) {
    function apply(skins: readonly string[]): void {
      openSkins = undefined;
      desk.edit('areas', area.id, { skins });
      desk.command('city_area_skins', { id: area.id, skins });
    }
    return (
      <>
        <Hint>
          Pedestrians of this area only get skins from this list. Nothing selected = the global lists above.
        </Hint>
        <SkinPicker skins={desk.npcSkins()} chosen={chosen} onChange={desk.redraw} />
        <Buttons>
          <Button kind="main" onClick={() => apply([...chosen])}>
            Apply
          </Button>
          <Button onClick={() => apply([])}>Use global lists</Button>
        </Buttons>
      </>
    );
  }

  const AreasCard = () => (
    <Card title="Crowd areas" subtitle="Updates automatically while the panel is open.">
      <OpenRows
        heads={AREA_HEADS}
        rows={desk.news.areas}
        empty="No crowd areas yet. Place one above."
        cells={cellsOf}
        detail={detailOf}
      />
    </Card>
  );

  return {
    PlaceCard,
    SkinsCard,
    AreasCard,
    /** The lists of the server count again. */
    dropSkinChoices() {
      groupSkins = new Map();
    },
  };
}
