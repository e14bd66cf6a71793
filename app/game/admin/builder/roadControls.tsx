import { Select } from '../../ui/controls';
import styles from './builder.module.css';
import type { Desk } from './desk';
import { Check, Hint, Tool } from './panelParts';
import type { RoadBrush } from './roadBrush';
import { RN_FAM, type RoadFamily } from './roadPlan';

const CORNERS = [
  ['sw_corner_r2', 'Ecken gerundet (R2)'],
  ['sw_corner_r4', 'Ecken gerundet (R4)'],
  ['sw_corner', 'Ecken eckig'],
] as const;

const HINTS = {
  walk:
    'Bürgersteig: Klick = Start, weiterklicken = Strecke setzen. Neben Straßen bekommt er Bordstein, Ecken und ' +
    'Anschlüsse automatisch, sonst Gehwegplatten. ',
  road: 'Straße: Klick = Start, weiterklicken = Strecke setzen (Linienzug). ',
};

/** What the road brush draws, and how. */
export function RoadControls({ desk, road }: { desk: Desk; road: RoadBrush }) {
  const { bRoad } = road;
  const isOn = desk.state.bTool === 'road';
  const isDrawing = isOn && !bRoad.erase;
  const change = (values: Partial<typeof bRoad>) => {
    Object.assign(bRoad, values);
    desk.sync();
  };
  const begin = (values: Partial<typeof bRoad>) => {
    road.endLine();
    Object.assign(bRoad, values);
    desk.use('road');
  };
  return (
    <>
      <div class={styles.pair}>
        <Tool
          on={isOn && bRoad.layer === 'road'}
          hint="Straßen (und schmale Gehweg-Pfade) zeichnen: Kacheln werden automatisch gewählt und verbunden"
          onClick={() => begin({ layer: 'road' })}
        >
          Straße zeichnen
        </Tool>
        <Tool
          on={isOn && bRoad.layer === 'walk'}
          hint="Bürgersteig zeichnen: Strecke ziehen, Bordstein zur Straße, Ecken und Verbindungen setzt der Pinsel selbst"
          onClick={() => begin({ layer: 'walk' })}
        >
          Bürgersteig zeichnen
        </Tool>
      </div>
      {isOn && (
        <div class={styles.sub}>
          <div class={styles.pair}>
            <Tool on={!bRoad.erase} onClick={() => begin({ erase: false })}>
              Zeichnen
            </Tool>
            <Tool on={bRoad.erase} onClick={() => begin({ erase: true })}>
              Entfernen
            </Tool>
          </div>
          {isDrawing && bRoad.layer === 'road' && (
            <>
              <Select
                label="Straßenart"
                value={bRoad.fam}
                options={Object.entries(RN_FAM).map(([family, { label }]) => [family, label])}
                onChange={(fam) => change({ fam: fam as RoadFamily })}
              />
              <Check
                label="Bürgersteig automatisch neben 6-m-Straßen"
                checked={bRoad.walk}
                onChange={(walk) => change({ walk })}
              />
            </>
          )}
          {isDrawing && bRoad.layer === 'walk' && (
            <>
              <Select
                label="Ecken"
                value={bRoad.corner}
                options={CORNERS}
                onChange={(corner) => change({ corner })}
              />
              <Check
                label="Bäume am Bürgersteig (Allee)"
                checked={bRoad.trees}
                onChange={(trees) => change({ trees })}
              />
            </>
          )}
          <Hint>
            {HINTS[bRoad.layer]}Shift = Winkel (erst X, dann Z) · Esc = Linie beenden · Strg+Z nimmt die ganze
            Strecke zurück. Gesetzt wird auf dem 8-m-Raster; Straßen- und Bürgersteig-Kacheln in der Umgebung
            werden angepasst, alles andere bleibt.
          </Hint>
        </div>
      )}
    </>
  );
}
