import { viewFor } from '../../models/itemViews';
import { fitLogoToPart } from '../../models/logoPlacement';
import { withMakerLogo } from '../../models/logos';
import type { ModelKinds, Part, Shape } from '../../models/types';
import { MAX_PARTS } from '../../models/types';
import { isDoubleClick, isSecondClick } from '../../ui/secondClick';
import { uiConfirm } from '../dialog';
import type { Clip, Desk } from './desk';
import type { Entry } from './entries';
import { itemKindOf } from './itemModels';
import {
  appended,
  copyOf,
  mirrored,
  newPart,
  TOO_MANY,
  wheelParts,
  withoutChosen,
  withoutPart,
} from './partOps';
import { only, several } from './selection';
import { convertParts, fitsKind } from './worn';

/** What buttons and keys do to the open model. Where nothing can be done they do nothing. */

/** The open entry, if its parts can be changed. */
export function editable({ work }: Desk): Entry | undefined {
  return work.entry?.lockedParts ? undefined : work.entry;
}

/** Adds parts and chooses them; false: there are too many. */
export function append(desk: Desk, entry: Entry, more: readonly Part[]): boolean {
  const added = appended(entry.model.parts, more);
  if (added) desk.work.arrange(added);
  else desk.note(TOO_MANY, false);
  return added !== undefined;
}

export function addPart(desk: Desk, shape: Shape, fields: Partial<Part> = {}): void {
  const entry = editable(desk);
  if (!entry) return;
  const { active } = desk.work.selection;
  append(desk, entry, [{ ...newPart(entry.kind, shape, entry.model.parts[active]), ...fields }]);
}

export function addLogo(desk: Desk): void {
  const entry = editable(desk);
  if (!entry || isSecondClick()) return;
  const { parts } = entry.model;
  const host = parts[desk.work.selection.active];
  const logo: Part = { n: 'Hersteller-Logo', s: 'box', c: '#ffffff', lg: '*' };
  const fit = fitLogoToPart(host);
  if (fit) {
    const done = `Logo an „${host.n || 'Teil'}“ angelegt. Seite wählen: Logo mit den Drehknöpfen unten um das Teil schieben.`;
    if (append(desk, entry, [{ ...logo, ...fit }])) desk.note(done);
    return;
  }
  if (parts.some((part) => part.lg)) {
    const refusal =
      'Dieses Modell hat schon ein Hersteller-Logo: in der Teileliste anklicken und anpassen. Oder erst ein Teil auswählen, dann legt sich ein weiteres Logo daran an.';
    desk.note(refusal, false);
    return;
  }
  const standard = entry.item ? withMakerLogo(parts, itemKindOf(desk.data, entry.item), '*') : parts;
  if (standard === parts) addPart(desk, 'box', { ...logo, sx: 0.03, sy: 0.03, sz: 0.001 });
  else if (standard.length > MAX_PARTS) desk.note(TOO_MANY, false);
  else desk.work.arrange({ parts: standard, selection: only(standard.findIndex((part) => part.lg)) });
}

/** The tyre is what the rest of the wheel follows. */
export function addWheel(desk: Desk): void {
  const entry = editable(desk);
  const { group, ...plan } = desk.memory.wheel;
  // A second one would stand in the first.
  if (!entry || isSecondClick() || !append(desk, entry, wheelParts({ ...plan, group: group || undefined })))
    return;
  const { parts } = desk.work.selection;
  desk.work.select(several(parts, parts[0]));
}

export function removePart(desk: Desk, part: Part): void {
  const { parts } = editable(desk)?.model ?? { parts: [] };
  const index = parts.indexOf(part);
  if (index >= 0) desk.work.arrange(withoutPart(parts, index, desk.work.selection));
}

export function removeChosen(desk: Desk): void {
  // After a double click the part that has moved up would be gone as well.
  if (isDoubleClick()) return;
  const entry = editable(desk);
  const chosen = desk.work.selection.parts;
  if (entry && chosen.length > 0) desk.work.arrange(withoutChosen(entry.model.parts, chosen));
}

export function duplicate(desk: Desk, mirror = false): void {
  const entry = editable(desk);
  const { chosen } = desk.work;
  if (entry && chosen.length > 0) append(desk, entry, chosen.map(mirror ? mirrored : copyOf));
}

export function selectAll(desk: Desk): void {
  const count = editable(desk)?.model.parts.length ?? 0;
  if (count > 0) desk.work.select(several([...Array(count).keys()], count - 1));
}

const clipOf = ({ kind, name, accent }: Entry, parts: readonly Part[]): Clip => ({
  ...{ kind, name, accent },
  parts: structuredClone(parts) as Part[],
});

/** Characters have colours and roles of their own, which nothing else can wear. */
export const canCopy = (desk: Desk) => {
  const entry = editable(desk);
  return entry !== undefined && entry.kind !== 'character' && entry.model.parts.length > 0;
};

export const canPaste = (desk: Desk, clip: Clip | undefined): boolean => {
  const entry = editable(desk);
  return entry !== undefined && clip !== undefined && fitsKind(clip.kind, entry.kind);
};

const FITS = '(möglich: gleiche Kategorie sowie Item-Icon ⇄ Hoodie / Cap / Rucksack)';

export function pasteModelTitle(desk: Desk): string {
  const clip = desk.memory.modelClip;
  if (!clip) return 'Erst bei einem Modell „Modell kopieren“ klicken';
  if (canPaste(desk, clip)) return `Fügt „${clip.name}“ hier ein`;
  return `Kopiert wurde „${clip.name}“ – das passt hier nicht ${FITS}`;
}

export function pastePartsTitle(desk: Desk): string {
  const clip = desk.memory.partsClip;
  if (!clip) return 'Erst Teile auswählen und „Auswahl kopieren“ klicken';
  if (canPaste(desk, clip))
    return `${clip.parts.length} Teil(e) aus „${clip.name}“ zum aktuellen Modell hinzufügen (Strg+V)`;
  return `Kopiert wurde eine Auswahl aus „${clip.name}“ – das passt hier nicht ${FITS}`;
}

export function copyModel(desk: Desk): void {
  const { entry } = desk.work;
  if (!entry || !canCopy(desk)) return;
  desk.memory.modelClip = clipOf(entry, entry.model.parts);
  const count = entry.model.parts.length;
  desk.note(
    `„${entry.name}“ kopiert (${count} Teile) – jetzt anderen Eintrag wählen und „Modell einfügen“ klicken`,
  );
}

export function copyParts(desk: Desk): void {
  const { entry, chosen } = desk.work;
  if (!entry || !canCopy(desk) || chosen.length === 0) return;
  desk.memory.partsClip = clipOf(entry, chosen);
  desk.note(
    `${chosen.length} Teil(e) aus „${entry.name}“ kopiert – anderen Eintrag wählen und „Auswahl einfügen“ klicken (Strg+V)`,
  );
}

function pastedNote(clip: Clip, entry: Entry): string {
  const moved =
    clip.kind === entry.kind ? '' : ' (Position/Größe automatisch angepasst – ggf. nachjustieren)';
  return `${moved} – mit „Speichern“ übernehmen (Strg+Z macht es rückgängig)`;
}

export function pasteParts(desk: Desk): void {
  const entry = editable(desk);
  const clip = desk.memory.partsClip;
  // Parts keep their places: after a double click they would lie there twice.
  if (!entry || !clip || !canPaste(desk, clip) || isSecondClick()) return;
  const parts = convertParts(clip.parts, clip.kind, entry.kind, clip.accent);
  if (append(desk, entry, parts)) desk.note(`${parts.length} Teil(e) eingefügt${pastedNote(clip, entry)}`);
}

export async function pasteModel(desk: Desk): Promise<void> {
  const { work, memory } = desk;
  const clip = memory.modelClip;
  if (!clip) return;
  if (
    !canPaste(desk, clip) ||
    !(await mayReplace(desk, 0, `das kopierte Modell „${clip.name}“`, 'Modell einfügen'))
  )
    return;
  const entry = work.entry!;
  const parts = convertParts(clip.parts, clip.kind, entry.kind, clip.accent);
  const view = clip.kind === 'vehicle' && entry.kind === 'item' ? { view: viewFor('vehicle') } : {};
  work.setModel({ ...entry.model, ...view, parts } as ModelKinds['item']);
  work.select(only(0));
  if (clip.kind !== entry.kind) desk.resetView();
  desk.note(`Modell eingefügt${pastedNote(clip, entry)}`);
}

/**
 * Asks before the parts of the open entry are replaced, if it has more than `free`. False as well when another entry
 * is open by then: the question was about this one.
 */
export async function mayReplace(desk: Desk, free: number, by: string, title: string): Promise<boolean> {
  const { work } = desk;
  const { opening } = work;
  const count = editable(desk)?.model.parts.length;
  if (count === undefined) return false;
  if (count <= free) return true;
  const agreed = await uiConfirm(`Die aktuellen Teile durch ${by} ersetzen?`, { title, okText: 'Ersetzen' });
  return agreed && work.opening === opening;
}
