/*
 * Builds the editor form that sets where the riders of a vehicle hold on and how their bodies sit.
 * The seats are read from the open model by seatsOf, and one SeatForm shows each of them. What is
 * typed or dragged there comes back as a new grip or a whole pose, which `set` merges into the
 * model held by work. A gesture name travels with it, so that one drag becomes one undo step,
 * which onEnd closes. An entry with the code 'heli' gets other texts, wider ranges and a button
 * that adds lights.
 */
import { HELI_LIGHTS } from '../../models/defaultVehicles';
import type { ModelKinds, RidePose } from '../../models/types';
import { Button } from '../../ui/controls';
import type { Desk } from './desk';
import { type Entry, type Seat, seatsOf } from './entries';
import { Axis, CM, Fold, Hint, Label, PointRows } from './fields';
import { appended, TOO_MANY } from './partOps';

const HELI_HINT =
  'Jedes Teil bekommt im Teile-Editor eine Gruppe: Hauptrotor (dreht sich um die Hochachse, Mitte = Mitte der Rotorteile) und Heckrotor (dreht sich um die Querachse). Das Teil mit dem Namen „Scheinwerfer“ ist die Lampe. Teile mit der Gruppe Positionslicht leuchten nachts in ihrer Teile-Farbe, Teile mit der Gruppe Blinklicht blinken nachts (Vorschau: Knopf „Nacht-Lichter“ oben). Die Fahrzeugfarbe (acc) folgt dem Quadrat in den Teile-Farben. Speichern ersetzt das Modell für alle Spieler.';
const PASSENGER_HINT =
  'Beifahrer: Der Besitzer fliegt als Pilot, ein zweiter Spieler kann im Spiel auf Sitz 2 mitfliegen (V neben dem gelandeten Hubschrauber, solange der Pilot sitzt). Der Beifahrer steuert nicht.';
const STICK_HINT =
  'Gelbe Kugel = rechte Hand am Steuerknüppel (links wird gespiegelt). Der Körper ist im Spiel starr mit dem Rumpf verbunden und neigt sich mit dem Hubschrauber.';
const BAR_HINT =
  'Gelbe Kugel = rechte Hand am Lenker (links wird gespiegelt). Der Lenkdrehpunkt liegt 8 cm darunter/dahinter. Radmitte und Radius ergeben sich aus den Teilen der Gruppen „Hinterrad“ / „Vorderrad“. Jedes Teil bekommt seine Gruppe im Teile-Editor.';

/** Where the riders of a vehicle sit and hold on. */
export function VehicleForm({ desk, entry }: { desk: Desk; entry: Entry }) {
  const { work, memory } = desk;
  const heli = entry.code === 'heli';
  const model = entry.model as ModelKinds['vehicle'];
  const seats = seatsOf(entry.code, model);
  // Merges into the model that work holds at the moment of the call, not the one of this render,
  // so an earlier change is not written over. The merge is shallow: a grip or pose replaces the
  // old one as a whole and has to be complete. An entry must be open.
  const set = (fields: Partial<typeof model>, gesture?: string) =>
    work.setModel({ ...work.entry!.model, ...fields } as typeof model, gesture);

  function addLights() {
    const { parts } = work.entry!.model;
    // One part of either light group is enough to refuse, so a second click does not stack the
    // same lamps.
    if (parts.some(({ g }) => g === 'nl' || g === 'bl')) {
      return desk.note('Das Modell hat schon Lichter (Gruppe Positions- oder Blinklicht).', false);
    }
    // The clone keeps later edits of this model away from the shared HELI_LIGHTS.
    const lit = appended(parts, structuredClone(HELI_LIGHTS));
    // Without a gesture name the lights are an undo step of their own. If appended gives no
    // result, the model stays as it is and only the note appears.
    if (lit) work.setParts(lit.parts);
    else desk.note(TOO_MANY, false);
  }

  // The second seat appears only if seatsOf gives a grip2. Its form also speaks of grip and pose,
  // so the answer is renamed to grip2 or pose2. The prefix keeps the undo steps of the two riders
  // apart: moving sx is 'sx' for the pilot and 'second sx' for the passenger.
  return (
    <Fold
      title={heli ? 'HUBSCHRAUBER · GRIFFPUNKTE & SITZ' : 'FAHRER · GRIFFPUNKT & SITZ'}
      open={memory.open}
      redraw={desk.redraw}
    >
      {() => (
        <>
          {heli && (
            <>
              <Label>HUBSCHRAUBER</Label>
              <Hint>{HELI_HINT}</Hint>
              <Button onClick={addLights}>Heli-Lichter einfügen</Button>
            </>
          )}
          <SeatForm
            {...{ heli, seat: seats, onEnd: work.endGesture }}
            title={heli ? 'PILOT (Sitz 1)' : 'FAHRER'}
            onInput={set}
          />
          {'grip2' in seats && (
            <>
              <Hint>{PASSENGER_HINT}</Hint>
              <SeatForm
                {...{ heli, seat: { grip: seats.grip2, pose: seats.pose2 }, onEnd: work.endGesture }}
                title="BEIFAHRER (Sitz 2)"
                onInput={({ grip, pose }, gesture) =>
                  set(grip ? { grip2: grip } : { pose2: pose }, `second ${gesture}`)
                }
              />
            </>
          )}
        </>
      )}
    </Fold>
  );
}

interface SeatFormProps {
  heli: boolean;
  title: string;
  seat: Seat;
  /**
   * Carries either the grip or the pose, not both: the passenger's handler would drop the pose.
   * The gesture is the axis or the pose field being moved.
   */
  onInput(fields: Partial<Seat>, gesture: string): void;
  onEnd(): void;
}

function SeatForm({ heli, title, seat: { grip, pose }, onInput, onEnd }: SeatFormProps) {
  // `wide` limits both sideways and height, `far` only forward and back.
  const [wide, far] = heli ? [1.5, 1.5] : [0.5, 0.6];
  // The field name serves as list key, as the place in the pose and as gesture name. CM brings the
  // step for the lengths; the angles are degrees with uneven limits, since a knee bends one way
  // only (0 to 150).
  const rows: readonly (readonly [
    keyof RidePose,
    string,
    { min: number; max: number; scale?: number; step: number },
  ])[] = [
    ['sx', 'Körper links/rechts (cm)', { min: -wide, max: wide, ...CM }],
    ['sy', 'Hüfte Höhe (cm)', { min: -wide, max: wide, ...CM }],
    ['sz', 'Hüfte vor/zurück (cm)', { min: -far, max: far, ...CM }],
    ['tilt', 'Oberkörper-Neigung (°)', { min: -30, max: 80, step: 1 }],
    ['thigh', 'Oberschenkel (°)', { min: -120, max: 30, step: 1 }],
    ['knee', 'Knie (°)', { min: 0, max: 150, step: 1 }],
  ];
  // Each axis sends the old pose with one field replaced. Setting knee to 90 therefore keeps sx,
  // tilt and the others, which would be lost if the field were sent alone.
  return (
    <>
      <Label>{title} · GRIFFPUNKT DER HÄNDE (cm)</Label>
      <Hint>{heli ? STICK_HINT : BAR_HINT}</Hint>
      <PointRows
        {...{ point: grip, reach: 1.5, onEnd }}
        onInput={(point, axis) => onInput({ grip: point }, axis)}
      />
      <Label>{title} · SITZ & KÖRPER</Label>
      <Hint>
        Verschiebt den ganzen Körper und stellt Beine und Oberkörper ein. Standard: Hüfte{' '}
        {heli ? '96 cm über dem Nullpunkt (Boden unter den Kufen)' : '76 cm über dem Nullpunkt'}. Links/rechts
        (+ = rechts), Höhe und Vor/Zurück in cm (der Griffpunkt wandert mit dem Körper mit), Winkel in Grad
        (Oberkörper: + = nach vorn gelehnt, Oberschenkel: − = nach vorn). Die halbtransparente Figur zeigt das
        Ergebnis.
        {!heli && ' Größe der Kollisionsbox: siehe Server (VEH_BOX).'}
      </Hint>
      {rows.map(([field, text, range]) => (
        <div key={field}>
          <Label>{text}</Label>
          <Axis
            label="·"
            {...range}
            value={pose[field]}
            onInput={(value) => onInput({ pose: { ...pose, [field]: value } }, field)}
            onEnd={onEnd}
          />
        </div>
      ))}
    </>
  );
}
