/** Which parts of the open model are chosen, by their place in its list. */
export interface Selection {
  /** The part that was chosen last; −1: none. */
  readonly active: number;
  /** All chosen parts in ascending order, the active one among them. */
  readonly parts: readonly number[];
  /** Where a range begins; −1: nowhere yet. */
  readonly anchor: number;
}

export const NOTHING: Selection = { active: -1, parts: [], anchor: -1 };

export type PickStyle = 'one' | 'toggle' | 'range';

export function only(index: number): Selection {
  return index < 0 ? NOTHING : { active: index, parts: [index], anchor: index };
}

export function several(parts: readonly number[], active: number): Selection {
  return { active, parts: [...parts].sort((a, b) => a - b), anchor: active };
}

/** What a click on a part makes of the selection. */
export function picked(selection: Selection, index: number, style: PickStyle): Selection {
  const { parts, anchor } = selection;
  if (style === 'toggle') {
    if (!parts.includes(index)) return several([...parts, index], index);
    const left = parts.filter((part) => part !== index);
    // The last one stays: there is nothing to work on without it.
    return left.length > 0 ? several(left, left[left.length - 1]) : selection;
  }
  if (style === 'range' && anchor >= 0) {
    const [from, to] = [Math.min(anchor, index), Math.max(anchor, index)];
    const range = Array.from({ length: to - from + 1 }, (_, place) => from + place);
    return { active: index, parts: range, anchor };
  }
  return only(index);
}

/** What is left of a selection in a list of another length. */
export function clipped({ active }: Selection, count: number): Selection {
  return only(Math.min(active, count - 1));
}
