import type { HoldPose, Part, PartGroup } from '../../models/types';
import type { BodyDefinition } from '../../sim/types';
import type { EditKind, EditorData } from './data';
import { type Decoration, FIRST_DECORATION } from './decoSettings';
import type { Entry } from './entries';
import type { Work } from './work';

export interface Clip {
  kind: EditKind;
  name: string;
  parts: readonly Part[];
  accent?: string;
}

/** What the editor remembers from entry to entry, as long as the page lives. */
export interface Memory {
  /** Sections that are unfolded. */
  readonly open: Set<string>;
  /** The colours picked last, the newest first. */
  recentColors: readonly string[];
  modelClip?: Clip;
  partsClip?: Clip;
  poseClip?: { name: string; carry: HoldPose };
  /** Which pose of a tool a figure shows. */
  poseShown?: 'carry' | 'aim';
  /** Clicks choose several parts. */
  multiple: boolean;
  wheel: { diameter: number; width: number; spokes: number; group: PartGroup | '' };
  insert: { search: string; kind: string; scale: number; x: number; z: number; bodies: boolean };
  skinName: string;
  /** Raised when the picture of a maker's logo has arrived. */
  logos: number;
  deco: Decoration;
}

export function createMemory(): Memory {
  return {
    ...{
      open: new Set(['ITEMS MIT DIESEM TOOL']),
      recentColors: [],
      multiple: false,
      skinName: '',
      logos: 0,
    },
    wheel: { diameter: 60, width: 12, spokes: 4, group: '' },
    insert: { search: '', kind: '', scale: 1, x: 0, z: 0, bodies: true },
    deco: { ...FIRST_DECORATION },
  };
}

/** A kind of the builder's catalog. */
export interface BuiltIn {
  k: string;
  name: string;
  cat: string;
}

export interface BuiltInParts {
  parts: Part[];
  approx: number;
  cut: number;
  col: readonly BodyDefinition[];
}

export interface Catalog {
  list(): readonly BuiltIn[];
  /** Nothing: it cannot be built of parts. */
  build(kind: string): BuiltInParts | undefined;
}

/** What the pieces of the editor share. */
export interface Desk {
  readonly data: EditorData;
  readonly work: Work;
  readonly memory: Memory;
  readonly catalog: Catalog;
  /** Fingers are used. */
  readonly touch: boolean;
  /** A request about an entry is on its way. */
  readonly busy: boolean;
  /** The values of the open item differ from the server's. */
  readonly valuesChanged: boolean;
  /** What a part's colour looks like; palette names follow the entry and the character. */
  swatch(color: string | undefined): string;
  redraw(): void;
  note(text: string, ok?: boolean): void;
  /** Asks about unsaved work; false: the player stays. */
  mayLeave(): Promise<boolean>;
  /** Opens an entry that the server does not have yet. */
  start(entry: Entry): void;
  /** Sends a request about the open entry; false: it was not sent. */
  ask(message: Record<string, unknown>): boolean;
  /** Turns the preview as the picture of the item shows it. */
  faceView(): void;
  /** Sets the preview up for the open model, as when it is opened. */
  resetView(): void;
  /** The picture's angles for what the preview shows. */
  viewNow(): { yaw: number; pitch: number };
}

/** The colour goes to the front of those picked last. */
export function rememberColor(memory: Memory, color: string): void {
  const picked = color.toLowerCase();
  if (!/^#[0-9a-f]{6}$/.test(picked)) return;
  memory.recentColors = [picked, ...memory.recentColors.filter((other) => other !== picked)].slice(0, 12);
}
