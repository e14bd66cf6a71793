import { Field } from '../../ui/controls';
import { letGo } from '../../ui/keys';
import styles from './builder.module.css';
import type { KindGroup } from './catalogue';
import { wbFilter } from './catalogue';
import type { Desk } from './desk';
import {
  CameraHint,
  Check,
  Hint,
  KindGrid,
  LiftRange,
  type LiveLines,
  MainTools,
  PanelBox,
  PresetRow,
  Range,
  RotationRange,
  ScaleRange,
  SnapRow,
  StackCheck,
  Tool,
} from './panelParts';
import type { RoadBrush } from './roadBrush';
import { RoadControls } from './roadControls';
import { bLenFor, bLenOk, LENGTHS } from './state';
import { TileControls } from './tileControls';
import type { TileTools } from './tiles';

/** Height of stairs at size 1, m. */
const STAIRS_HEIGHT = 2.6;

/** Left above the search field when the panel scrolls to it, px. */
const SEARCH_MARGIN = 8;

/** The search, and the groups that are open without one. */
export interface CatalogueView {
  search: string;
  open: Set<string>;
}

interface WorldPanelProps {
  desk: Desk;
  lines: LiveLines;
  road: RoadBrush;
  tiles: TileTools;
  /** In the order of the search: tiles first, own objects last. */
  groups: readonly KindGroup[];
  /** Ground kinds that a generated tile may have. */
  grounds: readonly (readonly [kind: string, name: string])[];
  view: CatalogueView;
}

export function WorldPanel({ desk, lines, road, tiles, groups, grounds, view }: WorldPanelProps) {
  const { bTool, bKind, bAdj } = desk.state;
  const terrain = desk.terrain(bKind);
  const [tileGroup, ...others] = groups;
  const found = wbFilter(groups, view.search);
  const isSearching = view.search.trim() !== '';
  const group = (one: KindGroup) => {
    const shown = isSearching ? found.find(({ title }) => title === one.title) : one;
    return shown && <Group key={one.title} group={shown} desk={desk} view={view} isFound={isSearching} />;
  };

  return (
    <PanelBox title="World Builder" desk={desk} lines={lines}>
      <Hint>
        F2 schließen · Linksklick setzt bzw. löscht (mehrere Objekte an einer Stelle: Tab wählt das nächste) ·
        Mausrad dreht · Shift + Mausrad skaliert · Stapeln: auf ein Objekt zielen (Container auf Container
        rastet ein), "Höhe über Grund" hebt zusätzlich an · Gelände: Größe + Höhe per Regler · Schießen ist
        aus
      </Hint>
      <MainTools desk={desk} />
      <Tool on={bTool === 'delterr'} onClick={() => desk.use('delterr')}>
        Gelände löschen
      </Tool>
      <div class={styles.pair}>
        <Tool
          on={bTool === 'wipe'}
          hint="Zielt auf eine Seite eines Objekts: Klick entfernt das Graffiti dieser Seite (Standardfarbe)"
          onClick={() => desk.use('wipe')}
        >
          Farbe zurücksetzen: Seite
        </Tool>
        <Tool
          on={bTool === 'wipeobj'}
          hint="Klick entfernt das Graffiti von ALLEN Seiten des Objekts unter dem Zeiger (mit Rückfrage)"
          onClick={() => desk.use('wipeobj')}
        >
          Farbe zurücksetzen: Objekt
        </Tool>
      </div>
      <RoadControls desk={desk} road={road} />
      <Search
        desk={desk}
        view={view}
        first={found.find(({ buttons }) => buttons.length > 0)?.buttons[0]?.kind}
      />
      {group(tileGroup)}
      <TileControls desk={desk} tiles={tiles} grounds={grounds} lines={lines} />
      {others.map(group)}
      <RotationRange desk={desk} />
      <ScaleRange desk={desk} />
      <LengthRange desk={desk} />
      {bTool === 'place' && terrain && (
        <Range
          {...{ label: 'Höhe', min: terrain.min, max: terrain.max, step: 0.5, value: desk.state.bHgt }}
          text={`${desk.state.bHgt.toFixed(1)} m ${bKind === 'ter_pit' ? 'tief' : 'hoch'}`}
          onInput={(bHgt) => desk.set({ bHgt })}
        />
      )}
      {bTool === 'place' && !terrain && <LiftRange desk={desk} />}
      <PresetRow desk={desk} />
      <SnapRow desk={desk} tiles />
      <StackCheck desk={desk} />
      <Check label="An Nachbar-Kacheln andocken" checked={bAdj} onChange={(on) => desk.set({ bAdj: on })} />
      <CameraHint />
    </PanelBox>
  );
}

function LengthRange({ desk }: { desk: Desk }) {
  const { state, rules } = desk;
  const { bKind, bLen, bScale } = state;
  const { lenBase, hl } = rules.catalog.get(bKind) ?? {};
  const isFree = bLenOk(rules, bKind);
  const length = lenBase ? `${(lenBase * bLen * bScale).toFixed(1)} m lang` : `× ${bLen.toFixed(2)}`;
  const height = hl ? ` = ${(STAIRS_HEIGHT * bScale * bLenFor(rules, state, bKind)).toFixed(2)} m hoch` : '';
  return (
    <Range
      {...{ label: 'Länge (Alt + Mausrad)', min: LENGTHS[0], max: LENGTHS[1], step: 0.01, value: bLen }}
      text={isFree ? length + height : 'nicht für diese Art'}
      disabled={!isFree}
      onInput={(value) => desk.set({ bLen: value })}
    />
  );
}

interface SearchProps {
  desk: Desk;
  view: CatalogueView;
  /** Kind of the first result. */
  first: string | undefined;
}

function Search({ desk, view, first }: SearchProps) {
  const search = (text: string) => {
    view.search = text;
    // Without words the catalogue is closed again.
    if (text.trim() === '') view.open.clear();
    desk.sync();
  };
  return (
    <Field
      class={styles.search}
      placeholder="Modell suchen … (Enter = erstes Ergebnis wählen)"
      value={view.search}
      onInput={({ currentTarget }) => {
        search(currentTarget.value);
        showBelow(currentTarget);
      }}
      onKeyDown={({ key }) => {
        if (key === 'Escape') search('');
        if (key !== 'Enter') return;
        if (first) desk.take(first);
        letGo();
      }}
    />
  );
}

/** Scrolls the panel so far that what is found has room under the field. */
function showBelow(field: HTMLElement) {
  const list = field.parentElement!;
  list.scrollTop = field.offsetTop - list.offsetTop - SEARCH_MARGIN;
}

interface GroupProps {
  group: KindGroup;
  desk: Desk;
  view: CatalogueView;
  isFound: boolean;
}

function Group({ group: { title, buttons, empty }, desk, view, isFound }: GroupProps) {
  const isOpen = isFound || view.open.has(title);
  return (
    <section class={styles.group}>
      <button
        type="button"
        class={styles.head}
        aria-expanded={isOpen}
        onClick={() => {
          if (!view.open.delete(title)) view.open.add(title);
          desk.sync();
          letGo();
        }}
      >
        {isOpen ? '▾' : '▸'} {title}
      </button>
      {isOpen && buttons.length > 0 && <KindGrid buttons={buttons} desk={desk} />}
      {isOpen && buttons.length === 0 && <Hint>{empty}</Hint>}
    </section>
  );
}
