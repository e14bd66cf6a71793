import type { Notice } from '../../ui/notice';
import { bPresetPersist, loadPresets } from './presets';
import {
  B_DEFAULT,
  type BuilderState,
  type BuilderTool,
  bApplyVals,
  type KindRules,
  type Preset,
  presetOf,
} from './state';

export interface DeskEnv {
  state: BuilderState;
  rules: KindRules;
  notice: Notice;
  /** Height that a kind of terrain begins with, and its limits, m. */
  terrain(kind: string): { h: number; min: number; max: number } | undefined;
  /** Draws the open panel. */
  draw(): void;
  undo(): void;
  redo(): void;
}

export type Desk = ReturnType<typeof createDesk>;

/** What the panels do with the builder: choose a tool and an object, and set how it is placed. */
export function createDesk({ state, rules, notice, terrain, draw, undo, redo }: DeskEnv) {
  const bPresets: Map<string, Preset> = loadPresets();
  const nameOf = (kind: string) => rules.catalog.get(kind)?.name ?? kind;
  const bNote = (text: string, ok: boolean) => notice.say(text, ok);

  function sync(): void {
    const limits = terrain(state.bKind);
    if (limits) state.bHgt = Math.min(limits.max, Math.max(limits.min, state.bHgt));
    draw();
  }

  /** Sets values of the builder. */
  function set(values: Partial<BuilderState>): void {
    Object.assign(state, values);
    sync();
  }

  return {
    state: state as Readonly<BuilderState>,
    rules,
    notice,
    bNote,
    nameOf,
    terrain,
    sync,
    set,
    undo,
    redo,
    use(bTool: BuilderTool): void {
      // The next object is chosen in the catalogue.
      set(bTool === 'place' ? { bTool, bKind: '' } : { bTool });
    },
    /** Takes a kind in hand, the way it was placed last time. */
    take(kind: string): void {
      state.bKind = kind;
      state.bTool = 'place';
      state.bHgt = terrain(kind)?.h ?? state.bHgt;
      const preset = bPresets.get(kind);
      if (preset) bApplyVals(state, preset, rules.isTerrain(kind));
      sync();
    },
    hasPreset: () => bPresets.has(state.bKind),
    bPresetSaveCur(): void {
      const { bKind } = state;
      if (!bKind) return;
      bPresets.set(bKind, presetOf(state, rules.isTerrain(bKind)));
      bPresetPersist(bPresets);
      bNote(`Preset gespeichert: ${nameOf(bKind)}`, true);
    },
    bPresetDelete(): void {
      if (!bPresets.delete(state.bKind)) return;
      bPresetPersist(bPresets);
      bNote(`Preset gelöscht: ${nameOf(state.bKind)}`, true);
    },
    bResetVals(): void {
      const { bKind } = state;
      const preset = bPresets.get(bKind);
      bApplyVals(state, preset ?? B_DEFAULT, rules.isTerrain(bKind));
      if (!preset) state.bHgt = terrain(bKind)?.h ?? state.bHgt;
      sync();
      bNote(preset ? `Zurückgesetzt auf Preset: ${nameOf(bKind)}` : 'Zurückgesetzt auf Standard', true);
    },
  };
}
