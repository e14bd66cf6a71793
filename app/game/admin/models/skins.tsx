/*
 * Shows the skins that belong to the open entry, with a field for a name and buttons to create,
 * edit and delete. Creating and deleting end in a request through `desk.ask`, while editing sends
 * nothing: it opens the same entry again with the skin's parts in place of its own. The field's
 * text lives in `memory.skinName`, which serves both a skin about to be created and the one being
 * edited.
 */
import { Button, Field } from '../../ui/controls';
import { isSecondClick } from '../../ui/secondClick';
import { uiConfirm } from '../dialog';
import type { SkinRow } from './data';
import type { Desk } from './desk';
import { canSkin, type Entry, skinsOf } from './entries';
import { Label } from './fields';
import styles from './modelEditor.module.css';
import { skinModel } from './requests';
import { only } from './selection';
import { wearing } from './start';

const SAVE_HINT =
  'Legt aus dem aktuellen Modell einen Skin an (Item der Kategorie Skin). Spieler wenden ihn per Rechtsklick (Modifikation) auf die Waffe bzw. das Fahrzeug-Item an. Das Original wird nicht verändert.';

/** Other looks of a thing: items that players put on their own. */
export function Skins({ desk, entry }: { desk: Desk; entry: Entry }) {
  const { memory, busy, data, work } = desk;
  // A new skin is tied to `entry.code`, so an entry that has no code yet gets no skins either.
  if (!canSkin(entry.kind) || entry.code === undefined) return null;
  const isVehicle = entry.kind === 'vehicle';
  const skins = skinsOf(data, entry);

  function create() {
    if (isSecondClick()) return;
    const name = memory.skinName.trim();
    if (!name) return desk.note('Bitte einen Skin-Namen eingeben', false);
    if (entry.model.parts.length === 0) return desk.note('Das Modell hat keine Teile', false);
    desk.ask({ a: 'newskin', weapon: entry.code, name, model: skinModel(entry), color: entry.accent });
  }

  // The parts are looked up twice: the first time spares the user the question about leaving when
  // the skin has none, the second covers data that changed during the wait.
  async function edit(skin: SkinRow) {
    const { name = skin.code } = skin;
    const { opening } = work;
    if (!wearing(data, entry, skin)) return desk.note('Das Skin-Modell fehlt', false);
    // If `work.opening` changed during the wait, another opening came first and this click must
    // not replace it.
    if (!(await desk.mayLeave()) || work.opening !== opening) return;
    // `desk.data` is read anew, since `data` dates from before the question.
    const edited = wearing(desk.data, entry, skin);
    if (!edited) return desk.note('Das Skin-Modell fehlt', false);
    work.open(edited, { selection: only(0) });
    memory.skinName = name;
    const thing = isVehicle ? 'das Fahrzeug' : 'das Item';
    desk.note(
      `Skin „${name}“ wird bearbeitet – „Speichern“ ändert den Skin, ${thing} bleibt unberührt. Zurück: Eintrag in der Liste neu wählen.`,
    );
  }

  async function remove({ code, name = code }: SkinRow) {
    const text = `Skin „${name}“ endgültig löschen? Er verschwindet auch bei Spielern, die ihn angewendet haben.`;
    const agreed = await uiConfirm(text, { title: 'Skin löschen', okText: 'Löschen', danger: true });
    if (agreed) desk.ask({ a: 'delskin', code });
  }

  return (
    <>
      <div class={styles.line}>
        <Field
          placeholder="Skin-Name, z. B. Wald-Camo"
          maxLength={40}
          value={memory.skinName}
          onInput={(event) => {
            memory.skinName = event.currentTarget.value;
            // Typing changes only `memory`; with a skin open its name is part of what gets
            // compared as saved, so `work` is told as well.
            if (entry.skin) work.set({});
          }}
        />
        <Button title={SAVE_HINT} disabled={busy} onClick={create}>
          Als Skin speichern
        </Button>
      </div>
      {skins.length > 0 && <Label>SKINS DIESES {isVehicle ? 'FAHRZEUGS' : 'ITEMS'}</Label>}
      {skins.map((skin) => (
        <div key={skin.code} class={styles.skin}>
          <b>
            {skin.code === entry.skin?.code && '✎ '}
            {skin.name || skin.code}
          </b>
          <Button onClick={() => edit(skin)}>Bearbeiten</Button>
          <Button kind="danger" disabled={busy} onClick={() => remove(skin)}>
            Löschen
          </Button>
        </div>
      ))}
    </>
  );
}
