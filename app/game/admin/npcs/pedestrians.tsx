import { Button, Select } from '../../ui/controls';
import { OpenRows } from '../../ui/openRows';
import { Buttons, Hint } from '../panelPieces';
import { StreetTag } from './cityTab';
import type { NpcDesk } from './desk';
import { Card, ChoiceLine } from './fields';
import { type HourTexts, hoursText } from './hours';
import { HoursEditor } from './hoursEditor';
import styles from './npcPanel.module.css';
import { type CityPed, PED_TYPES, ROUTE_MODES } from './records';
import type { ShownChoice } from './shown';
import { skinName } from './skinPicker';
import { Waypoints, type WaypointWords } from './waypoints';

const HEADS = ['#', 'Type', 'Route', 'Position (x / z)', 'Waypoints', 'Hours', 'Status', ''];
const SHOWN = [
  ['all', 'In world: all'],
  ['sel', 'In world: selected only'],
  ['off', 'In world: off'],
] as const;
const WORDS: WaypointWords = {
  command: 'city_ped_wp',
  most: 30,
  point: 'Point',
  here: 'Here',
  hereTitle: 'Move this point to your current position',
  removeTitle: 'Remove point',
  addHere: '+ Waypoint at my position',
  addAt: '+ Waypoint at x / z',
  clear: 'Clear all waypoints',
  missing: 'Please enter x and z',
  question: (id) => `Remove all waypoints of pedestrian #${id}?`,
  questionTitle: 'Clear waypoints',
  clearIt: 'Clear',
};

function routeHint({ mode, pts }: CityPed): string {
  if (pts.length === 0)
    return 'No waypoints yet: he idles and strolls within about 6 m of his spot. Add a waypoint to give him a route.';
  const way =
    mode === 'pingpong'
      ? `Walks the points 1 to ${pts.length} and back again.`
      : 'Walks the points in order and starts again at point 1.';
  return `${way} ${pts.length} / ${WORDS.most} waypoints (route shown in the world).`;
}

/** People of the city who walk routes of their own. `shown` says which routes one sees in the world. */
export function createPedestrians(desk: NpcDesk, shown: ShownChoice) {
  const placed = { faction: 'friendly', mode: 'loop' };
  const drafts = new Map<number, HourTexts>();
  /** Settings of the open one that were not applied yet. */
  let settings: Partial<Pick<CityPed, 'faction' | 'mode' | 'skin'>> = {};

  function toggle({ id }: CityPed): void {
    settings = {};
    shown.select(shown.selected === id ? 0 : id);
    desk.redraw();
  }

  const PlaceCard = () => (
    <Card
      title="Single pedestrian"
      subtitle="Placed at your position. Each one is friendly or hostile and walks its own route. Select it in the list below to add waypoints."
    >
      <ChoiceLine label="Type" options={PED_TYPES} of={placed} field="faction" />
      <ChoiceLine label="Route" options={ROUTE_MODES} of={placed} field="mode" />
      <Buttons>
        <Button kind="main" onClick={() => desk.once('city_ped_add', { ...placed })}>
          Place pedestrian here
        </Button>
      </Buttons>
      <Hint>
        Without waypoints a pedestrian just idles and strolls around his spot. Friendly ones may walk through
        safezones, hostile ones never.
      </Hint>
    </Card>
  );

  const cellsOf = (ped: CityPed) => {
    const isOpen = shown.selected === ped.id;
    return [
      ped.id,
      ped.faction === 'friendly' ? <span class={styles.friendly}>Friendly</span> : 'Hostile',
      ped.mode === 'pingpong' ? 'Ping-pong' : 'Loop',
      `${ped.x} / ${ped.z}`,
      ped.pts.length || 'none',
      hoursText(ped),
      <StreetTag key="status" {...ped} />,
      <>
        <Button kind={isOpen ? 'main' : undefined} onClick={() => toggle(ped)}>
          {isOpen ? 'Edit ▾' : 'Edit'}
        </Button>
        <Button kind="danger" onClick={() => desk.once('city_ped_del', { id: ped.id })}>
          Delete
        </Button>
      </>,
    ];
  };

  function Settings({ ped }: { ped: CityPed }) {
    const skins = desk.npcSkins();
    const { id, faction, mode, skin } = ped;
    const now = { faction, mode, skin, ...settings };
    const codes = new Set(skins.map(({ code }) => code));
    if (skin) codes.add(skin);
    const choose = (change: typeof settings) => {
      settings = { ...settings, ...change };
      desk.redraw();
    };
    return (
      <div class={styles.controls}>
        Type / route / skin:
        <Select
          label="Type"
          options={PED_TYPES}
          value={now.faction}
          onChange={(faction) => choose({ faction })}
        />
        <Select label="Route" options={ROUTE_MODES} value={now.mode} onChange={(mode) => choose({ mode })} />
        <Select
          label="Skin"
          options={[
            ['', 'Skin: auto'],
            ...[...codes].map((code) => [code, `Skin: ${skinName(skins, code)}`] as const),
          ]}
          value={now.skin}
          onChange={(skin) => choose({ skin })}
        />
        <Button
          onClick={() => {
            settings = {};
            desk.edit('peds', id, now);
            desk.command('city_ped_set', { id, ...now });
          }}
        >
          Apply
        </Button>
      </div>
    );
  }

  const detailOf = (ped: CityPed) =>
    shown.selected === ped.id && (
      <div class={styles.detail}>
        <Hint>{routeHint(ped)}</Hint>
        <Waypoints desk={desk} words={WORDS} list="peds" of={ped} />
        <Settings ped={ped} />
        <HoursEditor desk={desk} list="peds" of={ped} drafts={drafts} />
      </div>
    );

  const ListCard = () => (
    <Card
      title="Single pedestrians"
      subtitle="Updates automatically while the panel is open."
      aside={
        <>
          <Select
            label="In world"
            options={SHOWN}
            value={shown.mode}
            onChange={(mode) => {
              shown.show(mode);
              desk.redraw();
            }}
          />
          <Button onClick={() => desk.command('city_ped_list')}>Refresh</Button>
        </>
      }
    >
      <OpenRows
        heads={HEADS}
        rows={desk.news.peds}
        empty="No single pedestrians yet. Place one above."
        cells={cellsOf}
        detail={detailOf}
        onToggle={toggle}
      />
    </Card>
  );

  return { PlaceCard, ListCard };
}
