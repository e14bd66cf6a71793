import { readModels } from '../../models/readModels';
import type { EditorData, ItemRow, SkinRow } from './data';
import { type Entry, loadedEntry, type Start } from './entries';
import { saveRequest } from './requests';

/** What the server has of an entry now: work on it starts from this. */
export function startOf(data: EditorData, { kind, code = '', skin }: Entry): Start {
  if (skin) {
    const row = data.skins.find((other) => other.code === skin.code);
    return { saved: JSON.stringify([data.models.skin.get(skin.code), row?.name]) };
  }
  const { helm, toolItems, item } = loadedEntry(data, kind, code);
  return { saved: JSON.stringify([data.models[kind].get(code), helm, toolItems]), item };
}

/** What `saved` will be once the server has an entry as it is open here. */
export function savedAs(entry: Entry): string {
  const { kind, skin, helm, toolItems } = entry;
  const model = readModels(skin ? 'skin' : kind, { it: saveRequest(entry).model }).get('it');
  return JSON.stringify(skin ? [model, skin.name] : [model, helm, toolItems]);
}

/** Where the server has an entry with the name and all else of a new one. */
export function codeOfSame(data: EditorData, entry: Entry): string | undefined {
  return [...data.models[entry.kind].keys()].find((code) => {
    const same = { ...entry, code };
    const isNamesake = loadedEntry(data, entry.kind, code).name === entry.name;
    return isNamesake && startOf(data, same).saved === savedAs(same);
  });
}

/** A thing with the parts of one of its skins, which is edited in its place. Nothing: the skin has none. */
export function wearing(data: EditorData, entry: Entry, { code, name = code }: SkinRow): Entry | undefined {
  const parts = data.models.skin.get(code)?.parts;
  if (!parts?.length) return undefined;
  const edited = {
    ...entry,
    model: { ...entry.model, parts: structuredClone(parts) },
    skin: { code, name },
  } as Entry;
  return { ...edited, start: startOf(data, edited) };
}

/** The newest values of an item; what was changed here since the work started is put over them. */
export function rebased(newest?: ItemRow, own = newest, start = own): ItemRow | undefined {
  if (!newest || !own || !start) return newest;
  const fields = Object.keys({ ...start, ...own }) as (keyof ItemRow)[];
  const changed = fields.filter((field) => own[field] !== start[field]);
  return { ...newest, ...Object.fromEntries(changed.map((field) => [field, own[field]])) };
}
