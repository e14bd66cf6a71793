import { useEffect, useMemo, useRef } from 'preact/hooks';
import { Button, Field } from '../../ui/controls';
import type { EditKind, EditorData } from './data';
import { type Entry, foundRows, KINDS, type ListRow, listRows } from './entries';
import { Hint } from './fields';
import styles from './modelEditor.module.css';

interface EntryListProps {
  data: EditorData | undefined;
  kind: EditKind;
  entry: Entry | undefined;
  search: string;
  /** The form of a new entry, while it is open. */
  form: preact.ComponentChildren;
  onKind(kind: EditKind): void;
  onSearch(text: string): void;
  onOpen(code: string): void;
  onNew(): void;
}

const TOOL_HINT =
  'Neues Tool: Vorlage wählen (Spraydose, Marker, Roller), Modell umbauen, Items zuordnen, Speichern. Die Figur hält das Tool dann in der Hand, sobald ein zugeordnetes Item (z. B. eine Dose) gewählt ist.';
/** Kinds whose entries come in groups. */
const GROUPED: readonly EditKind[] = ['item', 'prop', 'character'];

/** The left column: what there is, by tab and search. */
export function EntryList(props: EntryListProps) {
  const { data, kind, search, form, onKind, onSearch, onOpen, onNew } = props;
  const all = useMemo(() => (data ? listRows(data, kind) : []), [data, kind]);
  const found = useMemo(() => foundRows(all, search), [all, search]);
  const count = search.trim()
    ? `${found.length} von ${all.length} Treffern`
    : `${all.length} ${all.length === 1 ? 'Eintrag' : 'Einträge'}`;
  return (
    <>
      <h2>MODELLE</h2>
      <nav class={styles.tabs}>
        {KINDS.map(([tab, label]) => (
          <button type="button" key={tab} aria-pressed={tab === kind} onClick={() => onKind(tab)}>
            {label}
          </button>
        ))}
      </nav>
      <div class={styles.search}>
        <Field
          data-search
          placeholder="Suchen …  (Strg+F)"
          value={search}
          onInput={(event) => onSearch(event.currentTarget.value)}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || !found[0]) return;
            // The question about unsaved work must not take the same press as its answer.
            event.preventDefault();
            onOpen(found[0].code);
          }}
        />
        {search && (
          <button
            type="button"
            title="Suche leeren (Esc)"
            onClick={(event) => {
              onSearch('');
              event.currentTarget.parentElement?.querySelector('input')?.focus();
            }}
          >
            ✕
          </button>
        )}
      </div>
      <small class={styles.count}>{data && count}</small>
      {form}
      <Rows {...props} rows={found} />
      {kind !== 'vehicle' && (
        <Button disabled={!data} onClick={onNew}>
          + Neu
        </Button>
      )}
      {kind === 'tool' && <Hint>{TOOL_HINT}</Hint>}
    </>
  );
}

function Rows({ data, kind, entry, search, rows, onOpen }: EntryListProps & { rows: readonly ListRow[] }) {
  const open = entry?.kind === kind ? entry : undefined;
  const box = useRef<HTMLDivElement>(null);
  // A new entry stands at the end, one that was searched for anywhere.
  useEffect(() => {
    box.current?.querySelector('[aria-current=true]')?.scrollIntoView({ block: 'nearest' });
  }, [open === undefined, open?.code, search === '']);
  const list = useMemo(() => {
    const groupAt = (index: number) => (GROUPED.includes(kind) ? rows[index]?.group : undefined);
    return rows.flatMap((row, index) => {
      const { code, group, badge, saved } = row;
      const isOpen = code === open?.code;
      const name = isOpen && kind === 'item' ? open.name : row.name;
      return [
        groupAt(index) && groupAt(index) !== groupAt(index - 1) && <h5 key={`group ${index}`}>{group}</h5>,
        <button
          type="button"
          key={code}
          class={styles.entry}
          title={group ? `${name} (${group})` : name}
          aria-current={isOpen}
          onClick={() => onOpen(code)}
        >
          <span>{name}</span>
          <small data-saved={saved}>{badge}</small>
        </button>,
      ];
    });
  }, [rows, kind, open?.code, open?.name]);
  return (
    <div ref={box} class={styles.entries}>
      {list}
      {open && open.code === undefined && (
        <div class={styles.entry} aria-current>
          <span>{open.name || '(neu)'}</span>
          <small data-saved>neu · nicht gespeichert</small>
        </div>
      )}
      {data && rows.length === 0 && (
        <Hint>{search.trim() ? `Nichts gefunden für „${search.trim()}“` : 'Keine Einträge'}</Hint>
      )}
    </div>
  );
}
