import { Button } from '../../ui/controls';
import { OpenRows } from '../../ui/openRows';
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
  Tag,
  WholeLine,
  whole,
} from './fields';
import { LootSelect } from './lootSelect';
import styles from './npcPanel.module.css';
import type { LootValue, NpcRegion } from './records';

/** Where the server keeps what each species drops. */
const SPECIES_TABLE = 'npc_species';
const REGION_HEADS = ['#', 'Art', 'Position (x / z)', 'Radius', 'Tiere', 'Beute', 'Status', ''];

export const livingIn = (regions: readonly NpcRegion[]): number =>
  regions.reduce((sum, { alive }) => sum + alive, 0);

/** Single animals for testing, the regions where animals live, and what they drop. */
export function createAnimalsTab(desk: NpcDesk) {
  const first = desk.species[0]?.key ?? '';
  const test = { species: first, count: whole(1, 1, 10) };
  const region = {
    species: first,
    count: whole(3, 1, 20),
    radius: whole(50, 10, 200, 5),
    respawn: { from: whole(180, 10, 3600, 10), to: whole(420, 10, 3600, 10) } satisfies Respawn,
    loot: 0 as LootValue,
  };
  const speciesName = (species: string) => desk.species.find(({ key }) => key === species)?.name ?? species;

  const SpeciesLine = ({ of }: { of: { species: string } }) => (
    <ChoiceLine
      label="Art"
      options={desk.species.map(({ key, name }) => [key, name] as const)}
      of={of}
      field="species"
    />
  );

  function spawn(): void {
    for (let i = intOf(test.count); i > 0; i--) desk.command('spawn', { species: test.species });
  }

  function addRegion(): void {
    const { species, count, radius, respawn, loot } = region;
    const size = { count: intOf(count), r: intOf(radius) };
    desk.once('region_add', { species, ...size, ...respawnOf(respawn), loot });
  }

  const cellsOf = (row: NpcRegion) => [
    row.id,
    speciesName(row.species),
    `${row.x} / ${row.z}`,
    `${row.r} m`,
    `${row.alive} / ${row.count}`,
    <LootSelect
      key="loot"
      label="Beute"
      value={row.loot}
      usual="Art-Standard"
      lists={desk.news.lootLists}
      onChange={(loot) => {
        desk.edit('regions', row.id, { loot });
        desk.command('region_loot', { id: row.id, list: loot });
      }}
    />,
    <Tag key="status" on={row.active}>
      {row.active ? 'wach' : 'schläft'}
    </Tag>,
    <Button key="delete" kind="danger" onClick={() => desk.once('region_del', { id: row.id })}>
      Löschen
    </Button>,
  ];

  return function AnimalsTab() {
    const { regions, lootLists, speciesLoot } = desk.news;
    return (
      <>
        <Stats
          of={[
            ['im Sichtbereich (Client)', desk.visibleCount()],
            ['Regionen', regions.length],
            ['Regionen wach', regions.filter(({ active }) => active).length],
            ['Tiere in Regionen', livingIn(regions)],
          ]}
        />
        <div class={styles.pair}>
          <div>
            <Card
              title="Einzelne Tiere testen"
              subtitle="Erscheinen 4 m vor dir und gehören zu keiner Region."
            >
              <SpeciesLine of={test} />
              <WholeLine label="Anzahl" of={test.count} />
              <Buttons>
                <Button kind="main" onClick={spawn}>
                  Spawnen
                </Button>
                <Button kind="danger" onClick={() => desk.command('clear')}>
                  Alle Einzel-Tiere entfernen
                </Button>
                <Button onClick={() => desk.command('info')}>Server-Info</Button>
              </Buttons>
              <Hint>
                Tipp: In der Safezone werden Spieler ignoriert - zum Testen von Wahrnehmung und Angriff also
                außerhalb stehen. Schleichen (geduckt) wird schlechter gesehen und gehört, Sprinten und
                Schüsse locken Tiere an.
              </Hint>
            </Card>
            <Card
              title="Beute (Loot-Listen)"
              subtitle="Was ein getötetes Tier fallen lässt. Listen legst du im Loot Builder (F3) an."
            >
              {desk.species.map(({ key, name }) => (
                <Line key={key} label={name}>
                  <LootSelect
                    label={`Beute: ${name}`}
                    value={speciesLoot.get(key) ?? 0}
                    usual={`Standard (${SPECIES_TABLE})`}
                    lists={lootLists}
                    onChange={(list) => {
                      desk.keep({ speciesLoot: new Map(speciesLoot).set(key, list) });
                      desk.command('species_loot', { species: key, list });
                    }}
                  />
                </Line>
              ))}
              <Hint>
                Reihenfolge: Beute der Region (falls gesetzt) → Beute der Art → Standard aus {SPECIES_TABLE}.
                Jeder Eintrag der Liste wird beim Tod einzeln ausgewürfelt und liegt als Tasche am Boden.
              </Hint>
            </Card>
          </div>
          <Card
            title="Neue Region"
            subtitle="Wird an deiner aktuellen Position angelegt und in der Datenbank gespeichert."
          >
            <SpeciesLine of={region} />
            <WholeLine label="Anzahl Tiere" of={region.count} />
            <WholeLine label="Radius (m)" of={region.radius} />
            <RespawnLine of={region.respawn} />
            <Line label="Beute">
              <LootSelect
                label="Beute"
                value={region.loot}
                usual="Art-Standard"
                lists={lootLists}
                onChange={(loot) => {
                  region.loot = loot;
                }}
              />
            </Line>
            <Buttons>
              <Button kind="main" onClick={addRegion}>
                Region hier anlegen
              </Button>
            </Buttons>
            <Hint>
              Eine Region ist nur "wach", solange ein Spieler in der Nähe ist. Getötete Tiere kommen nach der
              Respawn-Zeit wieder, auch wenn niemand hinschaut.
            </Hint>
          </Card>
        </div>
        <Card
          title="Regionen"
          subtitle="Aktualisiert sich automatisch, solange das Panel offen ist."
          aside={<Button onClick={() => desk.command('region_list')}>Aktualisieren</Button>}
        >
          <OpenRows
            heads={REGION_HEADS}
            rows={regions}
            empty="Noch keine Regionen. Lege oben eine an."
            cells={cellsOf}
          />
        </Card>
      </>
    );
  };
}
