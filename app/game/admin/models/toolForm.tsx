/*
 * Edits the open tool: its name, the hand points and nozzle, one pose for carrying and one for
 * spraying, and the items that bring it to the hand. Changes to the model go through `set`, which
 * merges them into the entry held by `work`; the name and the items go through `work.set`. What is
 * not part of the tool, such as open folds, the previewed pose and a copied pose, is kept in
 * `desk.memory`, so it doesn't depend on which tool is open.
 */
import { isHexColor } from '../../models/partMath';
import { toolDefaults } from '../../models/toolModels';
import type { HoldPose, ModelKinds, Point } from '../../models/types';
import { Button, Field } from '../../ui/controls';
import type { Desk } from './desk';
import { type Entry, toolItemColor, toolNameOf } from './entries';
import { Axis, Captioned, Check, CM, Fold, Hint, Label, PointRows, Row } from './fields';
import styles from './modelEditor.module.css';

const GRIP_HINT =
  'Rote Kugel = rechte Hand (hält das Tool), blaue = linke Hand (nur bei Zweihandtools), gelbe = Düse bzw. Spitze (hier kommt die Farbe heraus). +Z zeigt in Sprührichtung.';
/**
 * `field` is both the key of the pose in the model and the key of its defaults; `as const` keeps
 * it as narrow as `PoseForm` demands.
 */
const POSES = [
  {
    field: 'carry',
    title: 'HALTUNG BEIM TRAGEN (Stehen · Gehen · Rennen)',
    hint: 'So trägt die Figur das Tool, solange nicht gesprüht wird. X/Y/Z = Lage am Oberkörper (cm), Neigung: positiv = Düse nach unten, Drehung: negativ = Düse zur Körpermitte, Kippen = um die Sprührichtung rollen. Der Arm folgt dem Handpunkt automatisch.',
  },
  {
    field: 'aim',
    title: 'HALTUNG BEIM SPRÜHEN',
    hint: 'So hält die Figur das Tool, solange der Sprühknopf gedrückt ist. Die Neigung folgt zusätzlich der Blickrichtung nach oben/unten.',
  },
] as const;

/** The ends are whole degrees, and so is all between them. */
const TURN = (183 * Math.PI) / 180;
/**
 * The model holds radians and `scale` turns them into the degrees shown: the upper end is about
 * 3.194, times 57.296 gives 183.
 */
const DEGREES = { min: -TURN, max: TURN, scale: 180 / Math.PI, step: 1, unit: '°' };
const POSE_ROWS = [
  ['x', 'X', { min: -0.6, max: 0.6, ...CM }],
  ['y', 'Y', { min: 0.4, max: 1.8, ...CM }],
  ['z', 'Z', { min: -0.4, max: 1.2, ...CM }],
  ['pitch', 'Neigung', DEGREES],
  ['yaw', 'Drehung', DEGREES],
  ['roll', 'Kippen', DEGREES],
] as const;

/** How a tool is held, and with which items. */
export function ToolForm({ desk, entry }: { desk: Desk; entry: Entry }) {
  const { work, memory } = desk;
  const fold = { open: memory.open, redraw: desk.redraw };
  const model = entry.model as ModelKinds['tool'];
  // Without a grip the right hand starts at the origin. A missing left hand may be undefined or
  // null, so `l` is only tested for truth.
  const { r = [0, 0, 0], l } = model.grip ?? {};
  // Merges into the model `work` has now, not the one from this render, so an earlier change that
  // isn't drawn yet survives. The merge is shallow: whoever changes one hand must pass the whole
  // `grip`, or the other hand is lost. `gesture` names the control being moved, for example `r0`
  // for the right hand's first axis, and `onEnd` closes it.
  const set = (fields: Partial<typeof model>, gesture?: string) =>
    work.setModel({ ...work.entry!.model, ...fields } as typeof model, gesture);
  const onEnd = work.endGesture;
  return (
    <>
      <Captioned text="NAME DES TOOLS">
        <Field
          maxLength={40}
          value={entry.name}
          onInput={(event) => {
            const name = event.currentTarget.value;
            // The name stands in the entry and in its model, so both are set in one step.
            work.set({ name, model: { ...work.entry!.model, name } as typeof model });
          }}
        />
      </Captioned>
      <Fold title="HANDPUNKTE & DÜSE (cm)" {...fold}>
        {() => (
          <>
            <Hint>{GRIP_HINT}</Hint>
            <Check
              checked={Boolean(l)}
              onChange={(both) => {
                // The left hand starts near the right one: from [0.1, 0, 0.2] it gets [0.06, 0,
                // 0.26]. Unticking stores null and drops the point, so ticking again begins from
                // this offset and not from the former place.
                const left: Point = [r[0] - 0.04, r[1], r[2] + 0.06];
                set({ grip: { r, l: both ? left : null } });
              }}
            >
              Zweihändig (die linke Hand greift mit zu)
            </Check>
            <Label>
              <i style={{ color: '#ff5555' }}>●</i> RECHTE HAND
            </Label>
            <PointRows
              {...{ point: r, reach: 1.5, onEnd }}
              onInput={(point, axis) => set({ grip: { r: point, l: l ?? null } }, `r${axis}`)}
            />
            {l && (
              <>
                <Label>
                  <i style={{ color: '#55aaff' }}>●</i> LINKE HAND
                </Label>
                <PointRows
                  {...{ point: l, reach: 1.5, onEnd }}
                  onInput={(point, axis) => set({ grip: { r, l: point } }, `l${axis}`)}
                />
              </>
            )}
            <Label>
              <i style={{ color: '#ffee55' }}>●</i> DÜSE / SPITZE
            </Label>
            <PointRows
              {...{ point: model.muzzle ?? [0, 0, 0], reach: 1.5, onEnd }}
              onInput={(muzzle, axis) => set({ muzzle }, `muzzle${axis}`)}
            />
          </>
        )}
      </Fold>
      {POSES.map(({ field, title, hint }) => (
        <Fold key={field} title={title} {...fold}>
          {() => <PoseForm {...{ desk, entry, field, hint, set }} />}
        </Fold>
      ))}
      <Fold title="ITEMS MIT DIESEM TOOL" {...fold}>
        {() => <ToolItems desk={desk} entry={entry} />}
      </Fold>
    </>
  );
}

interface PoseFormProps {
  desk: Desk;
  entry: Entry;
  field: 'carry' | 'aim';
  hint: string;
  set(fields: ModelKinds['tool'] | Partial<ModelKinds['tool']>, gesture?: string): void;
}

/**
 * Serves either pose, picked by `field`. Each slider writes the whole pose back with one value
 * replaced, because `set` doesn't merge inside a pose. Resetting takes the defaults under the
 * entry's code, without one under its `base`, and failing both under `can`.
 */
function PoseForm({ desk, entry, field, hint, set }: PoseFormProps) {
  const { memory, work } = desk;
  const pose = (entry.model as ModelKinds['tool'])[field] as HoldPose;
  const clip = memory.poseClip;
  return (
    <>
      <Hint>{hint}</Hint>
      <Check
        checked={memory.poseShown === field}
        onChange={(shown) => {
          // One value serves both forms, so ticking one pose unticks the other. The entry stays as
          // it is, hence the explicit redraw.
          memory.poseShown = shown ? field : undefined;
          desk.redraw();
        }}
      >
        Vorschau an der Figur zeigen
      </Check>
      {POSE_ROWS.map(([value, label, range]) => (
        <Axis
          key={value}
          {...{ label, ...range }}
          value={pose[value] ?? 0}
          onInput={(next) => set({ [field]: { ...pose, [value]: next } }, `${field} ${value}`)}
          onEnd={work.endGesture}
        />
      ))}
      <Row>
        <Button onClick={() => set({ [field]: toolDefaults(entry.code ?? entry.base ?? 'can')[field] })}>
          Haltung zurücksetzen
        </Button>
        {field === 'carry' && (
          <>
            <Button
              onClick={() => {
                // A snapshot of the pose as it is now, unsaved changes included; later edits to
                // this tool don't reach it.
                memory.poseClip = { name: entry.name, carry: { ...pose } };
                desk.note(
                  `Haltung von „${entry.name}“ kopiert – jetzt anderes Tool wählen und „Haltung einfügen“ klicken`,
                );
              }}
            >
              Haltung kopieren
            </Button>
            <Button
              disabled={!clip}
              title={
                clip
                  ? `Übernimmt die Haltung von „${clip.name}“`
                  : 'Erst bei einem Tool „Haltung kopieren“ klicken'
              }
              onClick={() => {
                if (!clip) return;
                // Copied again, so that the model and the clip don't share one object and the clip
                // can be pasted into several tools.
                set({ carry: { ...clip.carry } });
                desk.note(`Haltung von „${clip.name}“ eingefügt – mit „Speichern“ übernehmen`);
              }}
            >
              Haltung einfügen
            </Button>
          </>
        )}
      </Row>
    </>
  );
}

function ToolItems({ desk, entry }: { desk: Desk; entry: Entry }) {
  const { data, work } = desk;
  const chosen = entry.toolItems ?? [];
  // Builds a sort key that puts spray cans first, then goes by category and name: a can gives `0
  // Farbe Rot`, another item `1 Farbe Rot`. Missing texts count as empty.
  const order = (spray: string | undefined, ...texts: (string | undefined)[]) =>
    `${spray === 'can' ? 0 : 1} ${texts.join(' ')}`;
  // Sorts a copy, since `sort` works in place and would reorder the desk's own data.
  const items = [...data.items].sort((a, b) =>
    order(a.spray, a.category, a.name).localeCompare(order(b.spray, b.category, b.name), 'de'),
  );
  return (
    <>
      <Hint>
        Wer eines dieser Items im Inventar gewählt hat (z. B. eine Dose, Taste 1–9), hält dieses Tool in der
        Hand. Die Item-Farbe färbt alle „acc“-Teile. Items, die schon ein anderes Tool haben, wechseln beim
        Speichern hierher.
      </Hint>
      <div class={styles.items}>
        {items.map(({ code, name, color, tool }) => (
          <Check
            key={code}
            checked={chosen.includes(code)}
            onChange={(held) => {
              // Taken from `work` at the time of the click, so two quick ticks both count. A
              // ticked code goes to the end; unticking removes it wherever it stands.
              const now = work.entry?.toolItems ?? [];
              const toolItems = held ? [...now, code] : now.filter((other) => other !== code);
              // The accent is derived from the chosen items, so it has to change together with
              // them.
              work.set({ toolItems, accent: toolItemColor(data, toolItems) });
            }}
          >
            {isHexColor(color) && <i style={{ background: color }} />}
            {name || code}
            {tool && tool !== entry.code && <small> · jetzt: {toolNameOf(data, tool)}</small>}
          </Check>
        ))}
        {items.length === 0 && 'Keine Items vorhanden'}
      </div>
    </>
  );
}
