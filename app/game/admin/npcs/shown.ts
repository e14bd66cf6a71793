import type { ShowMode, SquadMark, SquadViz } from './squadViz';

/** Which rows of a list one sees in the world: its open row and the chosen mode say so. */
export interface ShownChoice {
  /** Number of the open row; 0: none. */
  readonly selected: number;
  readonly mode: ShowMode;
  select(id: number): void;
  show(mode: ShowMode): void;
  /** Takes a new list; an open row that is gone closes. */
  follow(marks: readonly SquadMark[]): void;
}

export function createShownChoice(viz: SquadViz): ShownChoice {
  let marks: readonly SquadMark[] = [];
  let selected = 0;
  let mode: ShowMode = 'all';
  const set = () => viz.set(marks, selected, mode);

  return {
    get selected() {
      return selected;
    },
    get mode() {
      return mode;
    },
    select(id) {
      selected = id;
      set();
    },
    show(next) {
      mode = next;
      set();
    },
    follow(next) {
      marks = next;
      if (!marks.some(({ id }) => id === selected)) selected = 0;
      set();
    },
  };
}
