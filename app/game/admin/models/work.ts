import type { ModelKinds, Part, PartModel } from '../../models/types';
import type { Entry } from './entries';
import { createHistory } from './history';
import type { Arranged } from './partOps';
import { clipped, NOTHING, type Selection } from './selection';

/** The entry that is open, with its selection and its history. Everything the editor does to it goes through here. */
export interface Work {
  readonly entry: Entry | undefined;
  readonly selection: Selection;
  /** The chosen parts. */
  readonly chosen: readonly Part[];
  /** Some of it is not saved. */
  readonly dirty: boolean;
  /** Raised by every change of the entry. */
  readonly changes: number;
  /** Tells openings apart: an answer that belongs to an earlier one is not for this entry. */
  readonly opening: number;
  readonly canUndo: boolean;
  readonly canRedo: boolean;
  open(entry: Entry, options?: { unsaved?: boolean; selection?: Selection }): void;
  close(): void;
  /** One step for undo; the changes of a gesture are one together. */
  setModel(model: PartModel, gesture?: string): void;
  setParts(parts: readonly Part[], gesture?: string): void;
  arrange(arranged: Arranged, gesture?: string): void;
  /** Changes beside the model, which undo does not know. */
  set(fields: Partial<Entry>, options?: { unsaved?: boolean }): void;
  endGesture(): void;
  select(selection: Selection): void;
  undo(): void;
  redo(): void;
  /** Everything up to this count of changes is the server's as well. */
  settle(changes: number): void;
}

/** Name and category are written beside the steps: undo leaves them as they are. */
function titlesOf(model: PartModel): Partial<ModelKinds['prop']> {
  const { name, cat } = model as ModelKinds['prop'];
  return { ...(name !== undefined && { name }), ...(cat !== undefined && { cat }) };
}

/** `onStep`: undo or redo has brought another state. */
export function createWork(redraw: () => void, onStep = () => {}): Work {
  const history = createHistory<PartModel>();
  let entry: Entry | undefined;
  let selection: Selection = NOTHING;
  let changes = 0;
  let clean = 0;
  let opening = 0;

  function become(next: Entry | undefined, chosen: Selection, unsaved: boolean) {
    entry = next;
    selection = chosen;
    opening++;
    changes++;
    clean = unsaved ? changes - 1 : changes;
    history.clear();
    redraw();
  }

  function put(model: PartModel) {
    if (!entry) return;
    const count = entry.model.parts.length;
    entry = { ...entry, model };
    changes++;
    if (model.parts.length !== count) selection = clipped(selection, model.parts.length);
    redraw();
  }

  function setModel(model: PartModel, gesture?: string) {
    if (!entry) return;
    history.keep(entry.model, gesture);
    put(model);
  }

  const step = (go: (now: PartModel) => PartModel) => {
    if (!entry) return;
    const model = go(entry.model);
    if (model === entry.model) return;
    put({ ...model, ...titlesOf(entry.model) });
    onStep();
  };

  return {
    get entry() {
      return entry;
    },
    get selection() {
      return selection;
    },
    get chosen() {
      return entry ? selection.parts.map((index) => entry!.model.parts[index]) : [];
    },
    get dirty() {
      return changes !== clean;
    },
    get changes() {
      return changes;
    },
    get opening() {
      return opening;
    },
    get canUndo() {
      return history.canUndo;
    },
    get canRedo() {
      return history.canRedo;
    },
    open: (next, { unsaved = false, selection: chosen = NOTHING } = {}) => become(next, chosen, unsaved),
    close: () => become(undefined, NOTHING, false),
    setModel,
    setParts(parts, gesture) {
      if (entry) setModel({ ...entry.model, parts: parts as Part[] }, gesture);
    },
    arrange({ parts, selection: chosen }, gesture) {
      if (!entry) return;
      setModel({ ...entry.model, parts: parts as Part[] }, gesture);
      selection = chosen;
    },
    set(fields, { unsaved = true } = {}) {
      if (!entry) return;
      entry = { ...entry, ...fields };
      if (unsaved) changes++;
      redraw();
    },
    endGesture: history.endGesture,
    select(chosen) {
      selection = entry?.lockedParts ? NOTHING : chosen;
      redraw();
    },
    undo: () => step(history.undo),
    redo: () => step(history.redo),
    settle(upTo) {
      clean = Math.max(clean, upTo);
      redraw();
    },
  };
}
