import { fitLogoToPart, nearestHostFor, spinLogoAboutAxis } from '../../models/logoPlacement';
import { LOGO_MAKERS } from '../../models/logos';
import { isHexColor } from '../../models/partMath';
import { MIN_SIZE, type Part, type PartGroup, type Shape, TH_DEF } from '../../models/types';
import { clamp } from '../../sim/math';
import { Button, Field } from '../../ui/controls';
import { ColorChips, Swatches } from './colors';
import type { EditKind } from './data';
import { type Desk, rememberColor } from './desk';
import type { Entry } from './entries';
import { Axis, Choice, CM, ColorField, Hint, Label, Percent, Row } from './fields';
import styles from './modelEditor.module.css';
import { changedParts, NICE, withField } from './partOps';

/** How far the sliders reach, m: places to both sides, sizes upward. */
export function rangeFor({ kind, code, item }: Entry): { pos: number; size: number } {
  if ((kind === 'vehicle' && code === 'heli') || item?.vehicle === 'heli') return { pos: 5, size: 7 };
  if (kind === 'prop') return { pos: 15, size: 20 };
  if (kind === 'tool') return { pos: 0.5, size: 0.6 };
  return kind === 'item' && !item?.vehicle ? { pos: 0.6, size: 0.8 } : { pos: 1.9, size: 1 };
}

const ROLES = { '': 'Normales Teil', helmet: 'Rolle: Helm', vest: 'Rolle: Weste' } as const;
const HELI_GROUPS = {
  '': 'Rumpf (fest)',
  mr: 'Hauptrotor (dreht sich)',
  tr: 'Heckrotor (dreht sich)',
  nl: 'Positionslicht (nachts an)',
  bl: 'Blinklicht (nachts blinkend)',
} as const;
const VEHICLE_GROUPS = {
  '': 'Karosserie (fest)',
  rw: 'Hinterrad (dreht sich)',
  fw: 'Vorderrad (dreht sich + lenkt)',
  fk: 'Gabel / Lenker (lenkt)',
} as const;

const SIZE_LABELS: Partial<Record<Shape, readonly string[]>> = {
  cyl: ['Ø X', 'Ø Y', 'Länge'],
  sph: ['X', 'Y', 'Z'],
  dome: ['Ø X', 'Höhe', 'Ø Z'],
  tube: ['Ø X', 'Ø Y', 'Breite'],
  torus: ['Ø X', 'Ø Y', 'Breite'],
};

function colorLabel(kind: EditKind): string {
  if (kind === 'item' || kind === 'tool') return 'FARBE (Quadrat = folgt der Item-/Dosenfarbe)';
  if (kind === 'vehicle') return 'FARBE (Quadrat = folgt der Fahrzeugfarbe)';
  return kind === 'prop' ? 'FARBE' : 'FARBE (Quadrate folgen der Farbpalette)';
}

export interface PartFormProps {
  desk: Desk;
  entry: Entry;
  part: Part;
}

/** Changes one field of the chosen part; all changes of a gesture are one step for undo. */
function changer({ desk: { work } }: PartFormProps) {
  const change = (next: (part: Part) => Part, gesture?: string) =>
    work.setParts(changedParts(work.entry?.model.parts ?? [], [work.selection.active], next), gesture);
  const set = <K extends keyof Part>(field: K, value: Part[K] | undefined, gesture?: string) =>
    change((part) => withField(part, field, value), gesture);
  return { change, set };
}

export function PartEditor(props: PartFormProps) {
  const { desk, entry, part } = props;
  const { change, set } = changer(props);
  const { pos, size } = rangeFor(entry);
  const { endGesture } = desk.work;
  const shape = part.s ?? 'box';
  const sizeLabels = SIZE_LABELS[shape] ?? ['Breite', 'Höhe', 'Länge'];
  const groups = entry.code === 'heli' ? HELI_GROUPS : VEHICLE_GROUPS;
  return (
    <>
      <div class={styles.partHead}>
        <Field
          placeholder="Name"
          value={part.n ?? ''}
          maxLength={24}
          onInput={(event) => set('n', event.currentTarget.value.slice(0, 24), 'n')}
          onChange={endGesture}
        />
        <Choice label="Form" options={NICE} value={shape} onChange={(next) => set('s', next)} />
        <ColorField
          label="Farbe"
          value={desk.swatch(part.c)}
          onInput={(color) => set('c', color, 'c')}
          onEnd={(color) => {
            rememberColor(desk.memory, color);
            endGesture();
            desk.redraw();
          }}
        />
      </div>
      {entry.kind === 'character' && (
        <Choice
          label="Rolle"
          options={ROLES}
          value={part.k ?? ''}
          onChange={(role) => set('k', role || undefined)}
        />
      )}
      {entry.kind === 'vehicle' && (
        <Choice<PartGroup | ''>
          label="Gruppe"
          options={groups}
          value={part.g ?? ''}
          onChange={(group) => set('g', group || undefined)}
        />
      )}
      <Label>{colorLabel(entry.kind)}</Label>
      <Swatches desk={desk} kind={entry.kind} active={part.c} onPick={(color) => set('c', color)} />
      <ColorChips desk={desk} active={[part.c]} onPick={(color) => set('c', color)} />
      {isHexColor(part.c) && (
        <>
          <Label>METALL (0 = matt, 100 = Metall; Gold: Farbe #d4af37 + 85)</Label>
          <Percent
            value={part.mt ?? 0}
            onInput={(value) => set('mt', clamp(value, 0, 1) || undefined, 'mt')}
            onEnd={endGesture}
          />
        </>
      )}
      <Label>POSITION (cm)</Label>
      {(['x', 'y', 'z'] as const).map((axis) => (
        <Axis
          key={axis}
          label={axis.toUpperCase()}
          value={part[axis] ?? 0}
          {...{ min: -pos, max: pos, ...CM }}
          onInput={(value) => set(axis, value, axis)}
          onEnd={endGesture}
        />
      ))}
      <Label>GRÖSSE (cm)</Label>
      {(['sx', 'sy', 'sz'] as const).map((side, index) => (
        <Axis
          key={side}
          label={sizeLabels[index]}
          value={part[side] ?? 0.1}
          {...{ min: 0.01, max: size, ...CM }}
          onInput={(value) => set(side, Math.max(value, MIN_SIZE), side)}
          onEnd={endGesture}
        />
      ))}
      <Label>DREHUNG (Grad)</Label>
      {(['rx', 'ry', 'rz'] as const).map((angle) => (
        <Axis
          key={angle}
          label={angle[1].toUpperCase()}
          value={part[angle] ?? 0}
          {...{ min: -180, max: 180, step: 1, unit: '°' }}
          onInput={(value) => set(angle, value, angle)}
          onEnd={endGesture}
        />
      ))}
      {part.lg ? <LogoForm {...props} {...{ change, set }} /> : <ShapeForm {...props} set={set} />}
    </>
  );
}

type Changer = ReturnType<typeof changer>;

/** What only some shapes have. A value that says nothing new is not stored. */
function ShapeForm({ desk, part, set }: PartFormProps & Pick<Changer, 'set'>) {
  const onEnd = desk.work.endGesture;
  const corners = (usual: number, most: number) => (
    <Axis
      label="n"
      value={part.sg ?? usual}
      {...{ min: 3, max: most, step: 1 }}
      onInput={(value) => {
        const sg = Math.round(clamp(value, 3, most));
        set('sg', sg === usual ? undefined : sg, 'sg');
      }}
      onEnd={onEnd}
    />
  );
  switch (part.s ?? 'box') {
    case 'box':
      return (
        <>
          <Label>ABRUNDUNG (0 = eckig, 100 = so rund wie möglich)</Label>
          <Percent
            value={part.bv ?? 0}
            onInput={(value) => set('bv', clamp(value, 0, 1) || undefined, 'bv')}
            onEnd={onEnd}
          />
          {part.bv && (
            <>
              <Label>STUFEN je Ecke (1 = Fase, 2 = rund, 3 = weicher)</Label>
              <Axis
                label="n"
                value={part.bq ?? 2}
                {...{ min: 1, max: 3, step: 1 }}
                onInput={(value) => {
                  const bq = Math.round(clamp(value, 1, 3));
                  set('bq', bq === 2 ? undefined : bq, 'bq');
                }}
                onEnd={onEnd}
              />
            </>
          )}
        </>
      );
    case 'cyl':
      return (
        <>
          <Label>VERJÜNGUNG am +Z-Ende (100 = Zylinder, 0 = Kegel)</Label>
          <Percent
            value={part.tp ?? 1}
            onInput={(value) => set('tp', value < 1 ? Math.max(0, value) : undefined, 'tp')}
            onEnd={onEnd}
          />
          <Label>ECKEN (3 = Dreieck, 6 = Sechseck, 16 = fast rund)</Label>
          {corners(10, 16)}
        </>
      );
    case 'tube':
    case 'torus':
      return (
        <>
          <Label>
            {part.s === 'tube'
              ? 'WANDSTÄRKE (% vom Radius: klein = dünner Ring, 95 = fast voll)'
              : 'DICKE des Rings (% vom Radius)'}
          </Label>
          <Percent
            value={part.th ?? TH_DEF[part.s as 'tube' | 'torus']}
            {...{ min: 0.02, max: 0.95 }}
            onInput={(value) => set('th', clamp(value, 0.02, 0.95), 'th')}
            onEnd={onEnd}
          />
          <Label>ECKEN rundherum (3 = Dreieck, 12 = Standard, 24 = fast rund)</Label>
          {corners(12, 24)}
          <Label>
            BOGEN (360 = ganzer Ring, kleiner = Teilstück mit Öffnung nach unten, z. B. Schutzblech)
          </Label>
          <Axis
            label="°"
            value={part.an ?? 360}
            {...{ min: 20, max: 360, step: 1 }}
            onInput={(value) => {
              const an = Math.round(clamp(value, 20, 360));
              set('an', an < 360 ? an : undefined, 'an');
            }}
            onEnd={onEnd}
          />
        </>
      );
    default:
      return null;
  }
}

const OF_ITEM = 'Hersteller des Items (beim Kopieren auf andere Dosen passend)';
const FIT_HINT =
  'Setzt Achse, Radius, Verjüngung und Abstand so, dass das Logo genau auf dem nächstgelegenen Teil liegt. Die Seite, zu der das Logo jetzt zeigt, bleibt erhalten: Logo erst grob hinschieben, dann klicken.';

function LogoForm({ desk, entry, part, change, set }: PartFormProps & Changer) {
  const { work } = desk;
  const { parts } = entry.model;
  const makers = new Map<string, string>([
    ['*', OF_ITEM],
    ...LOGO_MAKERS.map((name) => [name, name] as const),
  ]);
  if (part.lg && !makers.has(part.lg)) makers.set(part.lg, part.lg);

  function fit() {
    const nearest = nearestHostFor(parts, work.selection.active);
    const host = nearest ? parts[nearest.index] : undefined;
    const laid = fitLogoToPart(host, nearest?.facing);
    if (!laid) return desk.note('Kein Teil zum Anlegen gefunden.', false);
    change(({ lr, lt, ...rest }) => ({ ...rest, ...laid }));
    desk.note(`Logo an „${host?.n || 'Teil'}“ angelegt.`);
  }

  const spin = (degrees: number) => () =>
    change((logo) => ({ ...logo, ...spinLogoAboutAxis(logo, degrees) }));
  const spinTitle = 'Logo um das Teil herum drehen (bleibt angelegt)';
  return (
    <>
      <Label>HERSTELLER-LOGO</Label>
      <Choice
        label="Hersteller"
        options={Object.fromEntries(makers)}
        value={part.lg ?? '*'}
        onChange={(maker) => set('lg', maker)}
      />
      <Label>
        KRÜMMUNG: Radius des Zylinders, auf dem das Logo klebt (cm, 0 = flach). Dose: Radius der Dose.
      </Label>
      <Axis
        label="cm"
        value={part.lr ?? 0}
        {...{ min: 0, max: 0.15, scale: 100, step: 0.1 }}
        onInput={(value) => set('lr', value > 0.0005 ? value : undefined, 'lr')}
        onEnd={work.endGesture}
      />
      <Label>VERJÜNGUNG der Fläche (Eimer: unten schmaler = Plus, 0 = gerade)</Label>
      <Percent
        value={part.lt ?? 0}
        {...{ min: -0.3, max: 0.3 }}
        onInput={(value) => set('lt', Math.abs(value) > 0.0005 ? value : undefined, 'lt')}
        onEnd={work.endGesture}
      />
      <Row>
        <Button title={FIT_HINT} onClick={fit}>
          An nächstes Teil anlegen
        </Button>
        {(part.lr ?? 0) > 0 && (
          <>
            <Button title={spinTitle} onClick={spin(-30)}>
              ↺ 30°
            </Button>
            <Button title={spinTitle} onClick={spin(30)}>
              ↻ 30°
            </Button>
          </>
        )}
      </Row>
      <Hint>
        Position (Mitte der Achse) und Größe wie bei anderen Teilen. Drehung Y = auf welche Seite der Dose das
        Logo zeigt. Zum Übernehmen auf andere Dosen: Teil anklicken, „Auswahl kopieren“, dort „Auswahl
        einfügen“.
      </Hint>
    </>
  );
}
