/*
 * Lets the editor take an object from the built-in catalog and add its parts, and if wanted its
 * collision bodies, to the open model. The form writes search text, choice, scale, offsets and the
 * tick straight into the insert plan in desk memory and asks for a redraw after each change. A
 * double click or the button runs the insertion, which reads that plan, builds the object, scales
 * and shifts its parts, checks the part limit and only then changes the model. Every way out of
 * the insertion leaves a note for the user.
 */
import { rounded } from '../../models/partMath';
import { MAX_PARTS, type ModelKinds } from '../../models/types';
import { clamp } from '../../sim/math';
import { Button, Field } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import { isSecondClick } from '../../ui/secondClick';
import type { BuiltIn, Desk } from './desk';
import type { Entry } from './entries';
import { Check, Fold, Hint, NumberField } from './fields';
import styles from './modelEditor.module.css';
import { appended } from './partOps';
import { insertedBodies } from './propBodies';

/**
 * Told when the catalog builds nothing for a kind, or builds it without a single part.
 */
export const NOT_CONVERTIBLE = 'Dieses Objekt lässt sich nicht in Teile umwandeln';

/** Objects of the builder's catalog, category by category. */
export function CatalogOptions({ found, prefix = '' }: { found: readonly BuiltIn[]; prefix?: string }) {
  // A Map keeps the order of insertion, so categories appear in the order in which the list first
  // names them, and entries keep their order within one. An empty list gives no groups.
  const groups = new Map<string, BuiltIn[]>();
  for (const entry of found) groups.set(entry.cat, [...(groups.get(entry.cat) ?? []), entry]);
  return (
    <>
      {[...groups].map(([cat, entries]) => (
        <optgroup key={cat} label={`${prefix}${cat}`}>
          {entries.map(({ k, name }) => (
            <option key={k} value={k}>
              {prefix ? name : `${name}  ·  ${k}`}
            </option>
          ))}
        </optgroup>
      ))}
    </>
  );
}

/** Adds a built-in object to the open one, as parts and with what players bump into. */
function insert(desk: Desk) {
  // The checks come first and return early, so a refused insertion leaves model and selection as
  // they were.
  const { insert: plan } = desk.memory;
  const entry = desk.work.entry as Entry;
  if (!plan.kind) return desk.note('Erst ein Objekt in der Liste wählen', false);
  const built = desk.catalog.build(plan.kind);
  if (!built?.parts.length) return desk.note(NOT_CONVERTIBLE, false);
  // An emptied or zero scale counts as 1 before the clamp. Other values are held to the range:
  // 0.05 becomes 0.1 and 20 becomes 10.
  const scale = clamp(plan.scale || 1, 0.1, 10);
  const parts = built.parts.map((part) => {
    // Missing numbers count as 0, since the sums below would otherwise give NaN.
    const { x = 0, y = 0, z = 0, sx = 0, sy = 0, sz = 0 } = part;
    // Positions scale about the object's own origin and the offset is added unscaled: at scale 2
    // and offset 3, a part at x 0.5 lands at 4. Height gets no offset, so y 0 stays at 0.
    const at = { x: x * scale + plan.x, y: y * scale, z: z * scale + plan.z };
    return rounded({ ...part, ...at, sx: sx * scale, sy: sy * scale, sz: sz * scale });
  });
  // A falsy result means that the parts don't fit under the limit. Then nothing is added, not even
  // the first few.
  const added = appended(entry.model.parts, parts);
  if (!added) {
    const text = `Zu viele Teile (höchstens ${MAX_PARTS} pro Modell): dieses Objekt hat ${parts.length} Teile`;
    return desk.note(text, false);
  }
  const { col = [] } = entry.model as ModelKinds['prop'];
  // The bodies get the same scale and offset as the parts, or players would bump into something
  // other than what they see. The count of bodies already there goes along too.
  const bodies = plan.bodies ? insertedBodies(built.col, col.length, scale, plan.x, plan.z) : [];
  // Parts and bodies go in with a single change, so one undo takes both out again.
  desk.work.setModel({
    ...entry.model,
    col: [...col, ...bodies],
    parts: [...added.parts],
  } as ModelKinds['prop']);
  // The selection refers to the new parts, so the model has to hold them first.
  desk.work.select(added.selection);
  // Conditions that don't hold leave false in the list, which the filter drops before joining.
  const told = [
    `${parts.length} Teil(e)${bodies.length > 0 ? ` + ${bodies.length} Kollisionskörper` : ''} eingefügt`,
    built.approx > 0 && `${built.approx} Teil(e) nur als Quader angenähert`,
    built.cut > 0 && `${built.cut} Teile über dem Limit weggelassen`,
  ].filter(Boolean);
  desk.note(`${told.join(' · ')} – mit „Speichern“ übernehmen (Strg+Z macht es rückgängig)`);
}

/**
 * Each first value is also the key under which the plan keeps the number; "as const" keeps these
 * keys exact for the type check.
 */
const PLACES = [
  ['scale', 'Größe', 'Skalierung (1 = Originalgröße)', { min: 0.1, max: 10, step: 0.1 }],
  ['x', 'X', 'Versatz X in Metern', { min: -40, max: 40, step: 0.5 }],
  ['z', 'Z', 'Versatz Z in Metern', { min: -40, max: 40, step: 0.5 }],
] as const;

export function InsertBuiltIn({ desk }: { desk: Desk }) {
  const { insert: plan, open } = desk.memory;
  return (
    <Fold title="EINGEBAUTES OBJEKT EINFÜGEN (World Builder → Teile)" {...{ open, redraw: desk.redraw }}>
      {() => {
        // An empty search is contained in every text, so it lists the whole catalog. Otherwise a
        // hit in key, name or category is enough, whatever the case.
        const search = plan.search.trim().toLowerCase();
        const found = desk.catalog
          .list()
          .filter(({ k, name, cat }) => [k, name, cat].some((text) => text.toLowerCase().includes(search)));
        return (
          <>
            <Field
              placeholder="Suchen, z. B. Laterne, Mauer, Haus …"
              value={plan.search}
              onInput={(event) => {
                // The plan is changed in place, which no component notices by itself, hence the
                // redraw.
                plan.search = event.currentTarget.value;
                desk.redraw();
              }}
            />
            <select
              class={`${controls.field} ${styles.choices}`}
              size={9}
              value={plan.kind}
              onChange={(event) => {
                plan.kind = event.currentTarget.value;
                desk.redraw();
              }}
              onDblClick={() => insert(desk)}
            >
              <CatalogOptions found={found} />
            </select>
            <div class={styles.triple}>
              {PLACES.map(([field, label, title, limits]) => (
                <label key={field} class={styles.captioned}>
                  <span>{label}</span>
                  <NumberField
                    {...{ title, ...limits }}
                    value={plan[field]}
                    onInput={(value) => {
                      plan[field] = value;
                      desk.redraw();
                    }}
                  />
                </label>
              ))}
            </div>
            <Check
              checked={plan.bodies}
              onChange={(bodies) => {
                plan.bodies = bodies;
                desk.redraw();
              }}
            >
              Kollision mit übernehmen
            </Check>
            <Button
              title="Fügt die Teile (und optional die Kollision) zum aktuellen Objekt HINZU. Die neuen Teile sind danach gemeinsam ausgewählt und als Gruppe verschiebbar."
              // A second one would stand in the first.
              onClick={() => isSecondClick() || insert(desk)}
            >
              Einfügen
            </Button>
            <Hint>
              Bäume, Mauern, Straßenmöbel, Gehwege … aus dem World Builder werden zu normalen Teilen:
              umfärben, umbauen, mit anderen mischen. Texturen werden zu Einzelfarben, Kurven/Sonderformen zu
              Quadern angenähert.
            </Hint>
          </>
        );
      }}
    </Fold>
  );
}
