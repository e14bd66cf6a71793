/*
 * Edits an object's name, category and collision bodies. Nothing is kept in local state: each
 * input builds a new model from the present one and hands it to `desk.work`, and the fields show
 * what the entry then holds. BodyForm knows one body and reports a changed copy, which PropForm
 * puts back at the same index. Typed numbers carry a gesture name and report their end, while
 * buttons and the checkbox change the model without one.
 */
import { useMemo } from 'preact/hooks';
import type { ModelKinds, PropBody } from '../../models/types';
import { clamp } from '../../sim/math';
import { Button, Field } from '../../ui/controls';
import { isDoubleClick } from '../../ui/secondClick';
import type { Desk } from './desk';
import { type Entry, OWN_CATEGORY } from './entries';
import { Captioned, Check, Fold, Hint, NumberField, Row } from './fields';
import styles from './modelEditor.module.css';
import { bodyAround } from './propBodies';

/**
 * Both the title of the fold and its key in the set of open folds, so the two have to stay equal.
 */
const COLLISION = 'KOLLISION (m)';
const REACH = 60;
/**
 * Keeps sizes above zero, so that no body typed here can become flat.
 */
const LEAST = 0.05;
const PLACE = { min: -REACH, max: REACH };
const SIZE = { min: LEAST, max: REACH };

const RECTANGLE = ['x', 'z', 'halbe Breite', 'halbe Tiefe'];
const CIRCLE = ['x', 'z', 'Radius'];

/** Name and category of an object, and what players bump into. */
export function PropForm({ desk, entry }: { desk: Desk; entry: Entry }) {
  const { work } = desk;
  // Open whenever an object is.
  const open = useMemo(() => new Set([COLLISION]), []);
  const model = entry.model as ModelKinds['prop'];
  const { col = [] } = model;
  // Read when an event arrives, not at rendering, so a change made in between is not overwritten
  // with older fields. An entry has to be open at that moment.
  const now = () => work.entry!.model as ModelKinds['prop'];
  // Replaces the whole list of bodies and keeps the model's other fields.
  const setBodies = (bodies: PropBody[], gesture?: string) =>
    work.setModel({ ...now(), col: bodies } as typeof model, gesture);
  const add = (body: PropBody) => setBodies([...col, body]);
  const name = (fields: Partial<typeof model>) => ({ ...now(), ...fields });
  // An empty model name falls back to the entry's name, whereas an empty category stays empty, and
  // the field then shows its placeholder.
  return (
    <>
      <Captioned text="NAME DES OBJEKTS">
        <Field
          maxLength={40}
          value={model.name || entry.name}
          onInput={(event) => {
            const text = event.currentTarget.value;
            // The name is held twice, by the entry and in its model, and both are set in one call
            // so that they agree.
            work.set({ name: text, model: name({ name: text }) });
          }}
        />
      </Captioned>
      <Captioned text="KATEGORIE (Gruppe in der World-Builder-Palette)">
        <Field
          maxLength={24}
          placeholder={OWN_CATEGORY}
          value={model.cat ?? OWN_CATEGORY}
          onInput={(event) => work.set({ model: name({ cat: event.currentTarget.value }) })}
        />
      </Captioned>
      <Hint>
        Boden = y 0, Mitte des Objekts = x 0 / z 0 (um diesen Punkt wird es im Spiel gedreht). Die graue Figur
        ist 1,8 m groß. Im World Builder lässt sich das Objekt frei drehen, skalieren und stapeln; bemalbar
        ist es wie alles andere.
      </Hint>
      <Fold title={COLLISION} {...{ open, redraw: desk.redraw }}>
        {() => (
          <>
            <Hint>
              Rahmen in der Vorschau (grün; gelb = Kugeln fliegen hindurch). Ohne Körper ist das Objekt
              begehbar. Körper unter ca. 0,5 m Höhe blockieren nicht, Kugeln stoppen nur an höheren.
            </Hint>
            {col.map((body, index) => (
              <BodyForm
                key={index}
                {...{ body, index }}
                onChange={(next, gesture) => setBodies((now().col ?? []).with(index, next), gesture)}
                onEnd={work.endGesture}
                // The next body has moved up.
                onRemove={() => isDoubleClick() || setBodies(col.filter((_, place) => place !== index))}
              />
            ))}
            {col.length === 0 && <Hint>Keine Kollision: Spieler laufen durch das Objekt.</Hint>}
            <Row>
              <Button onClick={() => add({ b: [0, 0, 1, 1], h: 2 })}>+ Rechteck</Button>
              <Button onClick={() => add({ c: [0, 0, 0.5], h: 2 })}>+ Kreis</Button>
              <Button
                onClick={() => {
                  // The derived rectangle replaces all bodies there are. Without parts there is
                  // nothing to derive, and the click leaves the list as it is.
                  const around = bodyAround(model.parts);
                  if (around) setBodies([around]);
                }}
              >
                Aus Teilen ableiten
              </Button>
              {col.length > 0 && (
                <Button kind="danger" onClick={() => setBodies([])}>
                  Alle entfernen
                </Button>
              )}
            </Row>
          </>
        )}
      </Fold>
    </>
  );
}

interface BodyFormProps {
  body: PropBody;
  /**
   * Counts from 0; the heading shows one more.
   */
  index: number;
  /**
   * `gesture` is given for typed numbers and left out for the checkbox.
   */
  onChange(body: PropBody, gesture?: string): void;
  onEnd(): void;
  onRemove(): void;
}

function BodyForm({ body, index, onChange, onEnd, onRemove }: BodyFormProps) {
  // The circle is looked at first, as in `put` and the heading, so that the three agree on the
  // shape.
  const values: readonly number[] = body.c ?? body.b ?? [];
  // Works on a copy, so the body in the model stays untouched: for b [0, 0, 1, 1], put(2, 1.5)
  // gives [0, 0, 1.5, 1]. The length does not change, which is what the casts rely on.
  const put = (place: number, value: number): PropBody => {
    const next = values.with(place, value);
    return body.c ? { ...body, c: next as PropBody['c'] } : { ...body, b: next as PropBody['b'] };
  };
  // Input is clamped before it is stored: 100 becomes 60, and a size of 0 becomes 0.05. Index and
  // label form the gesture name, "body 1 x" for the x of the second body, so different fields have
  // different names.
  const field = (label: string, value: number, limits: typeof PLACE, set: (value: number) => PropBody) => (
    <Captioned key={label} text={label}>
      <NumberField
        {...limits}
        step={0.05}
        required
        value={value}
        onInput={(typed) => onChange(set(clamp(typed, limits.min, limits.max)), `body ${index} ${label}`)}
        onEnd={onEnd}
      />
    </Captioned>
  );
  return (
    <div class={styles.body}>
      <header>
        <b>
          {body.c ? 'KREIS' : 'RECHTECK'} {index + 1}
        </b>
        <Button kind="danger" title="Körper entfernen" onClick={onRemove}>
          ✕
        </Button>
      </header>
      <div class={styles.triple}>
        {values.map((value, place) =>
          field((body.c ? CIRCLE : RECTANGLE)[place], value, place < 2 ? PLACE : SIZE, (next) =>
            put(place, next),
          ),
        )}
        {field('Höhe', body.h, SIZE, (h) => ({ ...body, h }))}
      </div>
      <Check
        checked={body.shoot === 0}
        onChange={(open) => {
          // `shoot` is removed, not set to undefined, so a solid body has no such key: { b, h,
          // shoot: 0 } becomes { b, h }.
          const { shoot, ...solid } = body;
          onChange(open ? { ...solid, shoot: 0 } : solid);
        }}
      >
        Kugeln fliegen hindurch (wie bei einem Zaun)
      </Check>
    </div>
  );
}
