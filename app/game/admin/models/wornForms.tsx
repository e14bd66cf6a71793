/*
 * Draws the forms for characters, hoodies, caps and backpacks. Colours and hide marks are part of
 * the model and go through setModel, so undo knows them. The name, weight and colour of a cap go
 * through work.set, which marks the entry as unsaved but makes no undo step. Handlers take the
 * model from work when the input happens, so they build on its newest state. The backpack form
 * only shows values.
 */
import { CHAR_COLORS } from '../../models/defaultOutfit';
import type { CharacterColor, ModelKinds } from '../../models/types';
import { Field } from '../../ui/controls';
import type { Desk } from './desk';
import type { CapValues, Entry } from './entries';
import { Captioned, Check, ColorField, Hint, Label, NumberField } from './fields';
import styles from './modelEditor.module.css';
import { capValuesOf } from './requests';

interface FormProps {
  desk: Desk;
  entry: Entry;
}

/**
 * The order here is the order on the form, and the type demands a name for each CharacterColor.
 */
const COLOR_NAMES: Readonly<Record<CharacterColor, string>> = {
  uniform: 'Uniform',
  pants: 'Hose',
  boot: 'Stiefel',
  skin: 'Haut',
  visor: 'Visier',
  glove: 'Handschuhe',
  gear: 'Ausrüstung',
};

export function CharacterForm({ desk: { work }, entry }: FormProps) {
  // A model without colours is valid: each missing one is shown from CHAR_COLORS but not written.
  const { colors = {} } = entry.model as ModelKinds['character'];
  return (
    <>
      <Label>
        FARBPALETTE ({entry.code === 'default' ? 'gilt für alle Spieler' : 'nur dieser NPC-Skin'})
      </Label>
      <div class={styles.colors}>
        {(Object.entries(COLOR_NAMES) as [CharacterColor, string][]).map(([key, name]) => (
          <Captioned key={key} text={name}>
            <ColorField
              label={name}
              value={colors[key] ?? CHAR_COLORS[key]}
              onInput={(color) => {
                const model = work.entry!.model as ModelKinds['character'];
                // Only the touched colour is added. On a model without colours, changing the boots
                // stores boot alone, and the others go on following the defaults.
                const next: ModelKinds['character'] = { ...model, colors: { ...model.colors, [key]: color } };
                // The colour's key is the gesture, so dragging through the picker is one undo step
                // until onEnd.
                work.setModel(next, key);
              }}
              onEnd={work.endGesture}
            />
          </Captioned>
        ))}
      </div>
      <Hint>
        Alle Spieler und NPCs sehen aus wie dieser Charakter. Kleidung (Tabs Hoodies / Caps) kommt darüber.
        Arme und Beine laufen weiter über die Animation, Farben gelten auch für sie.
      </Hint>
    </>
  );
}

/**
 * A checkbox for one hide mark of the model. Hoodies and caps share it, although the model is read
 * as an armor: only `hide` matters here.
 */
function HideCheck({
  desk: { work },
  entry,
  part,
  children,
}: FormProps & { part: 'helmet' | 'vest'; children: string }) {
  const { hide = {} } = entry.model as ModelKinds['armor'];
  return (
    <Check
      checked={Boolean(hide[part])}
      onChange={(hidden) => {
        // The other mark is kept: with vest already true, ticking helmet gives both. Unticking
        // stores false and does not remove the key.
        const model: ModelKinds['armor'] = { ...work.entry!.model, hide: { ...hide, [part]: hidden } };
        // No gesture name, so each click can be undone by itself.
        work.setModel(model);
      }}
    >
      {children}
    </Check>
  );
}

export function HoodieForm(props: FormProps) {
  const { desk, entry } = props;
  // Stays undefined when no armor in the data has this code; the line with the weight is then left
  // out.
  const row = desk.data.armors.find(({ code }) => code === entry.code);
  return (
    <>
      <Label>HOODIE ÄNDERT DEN CHARAKTER</Label>
      <Hint>
        Die Teile kommen zusätzlich auf den Oberkörper. Kleidung hat keinen Schutz und keine Zusatz-HP. Die
        Haken blenden Teile mit Rolle Helm/Weste im Charakter aus (nur nötig, wenn dein gespeicherter
        Charakter solche Teile noch hat).
      </Hint>
      <HideCheck {...props} part="helmet">
        Standard-Helm ausblenden
      </HideCheck>
      <HideCheck {...props} part="vest">
        Standard-Weste ausblenden
      </HideCheck>
      {entry.code === undefined && <Hint>Neuer Hoodie.</Hint>}
      {row && (
        <Hint>
          {row.weight ?? 0} kg (Wert steht in item_types). Noch kein gespeichertes Modell = es wird die
          Vorlage gezeigt, bis du speicherst.
        </Hint>
      )}
    </>
  );
}

export function CapForm(props: FormProps) {
  const { desk, entry } = props;
  const helm = capValuesOf(entry);
  // Name and colour exist twice, in `helm` and on the entry itself as name and accent. `beside`
  // changes the second place in the same call, so the two cannot drift apart. The other cap values
  // are read afresh from the open entry, because `helm` is replaced as a whole.
  const set = (fields: Partial<CapValues>, beside: Partial<Entry> = {}) =>
    desk.work.set({ helm: { ...capValuesOf(desk.work.entry!), ...fields }, ...beside });
  return (
    <>
      <Label>CAP-WERTE</Label>
      <Captioned text="Name">
        <Field
          maxLength={40}
          value={helm.name}
          onInput={({ currentTarget: { value: name } }) => set({ name }, { name })}
        />
      </Captioned>
      <div class={styles.pair}>
        <Captioned text="Gewicht (kg)">
          <NumberField
            {...{ min: 0, max: 50, step: 0.1 }}
            value={helm.weight}
            onInput={(weight) => set({ weight })}
          />
        </Captioned>
        <Captioned text="Farbe">
          <ColorField value={helm.color} onInput={(color) => set({ color }, { accent: color })} />
        </Captioned>
      </div>
      <HideCheck {...props} part="helmet">
        Standard-Helm des Charakters ausblenden
      </HideCheck>
      <Hint>
        Die Cap sitzt am Kopf des Spielers, sobald sie im Cap-Slot liegt. Das Quadrat „Helmfarbe“ in den
        Teile-Farben folgt der Item-Farbe. Kein Schutz. Name, Gewicht und Modell gelten nach dem Speichern
        sofort für alle.
      </Hint>
    </>
  );
}

export function BackpackForm({ entry }: FormProps) {
  // An entry without a pack shows 0 kg and 0 slots.
  const { carry = 0, slots = 0 } = entry.pack ?? {};
  return (
    <Hint>
      {entry.code === undefined
        ? `Neuer Rucksack: ${carry} kg Tragkraft, ${slots} Felder.`
        : `Tragkraft ${carry} kg · ${slots} Felder (Werte stehen in der Tabelle item_types).`}
    </Hint>
  );
}
