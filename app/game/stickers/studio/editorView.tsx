/*
 * Draws the controls around the sticker canvas as Preact components that hold no state. Values
 * come down as props, and presses and input go back up through the `on…` callbacks, so a control
 * shows a change only once its owner renders again with new props. The owner also decides what is
 * allowed: flags such as `canSave` and `free` merely disable buttons here. Edges and sticker sizes
 * are in metres, brush sizes in millimetres.
 */
import type { ComponentChildren } from 'preact';
import { sizeLabel } from '../../graffiti/motif';
import { Bar, Button, Field, NoticeLine, Panel } from '../../ui/controls';
import type { Notice } from '../../ui/notice';
import type { DesignEntry } from '../designs';
import styles from './editor.module.css';
import { ToolIcon, UndoIcon } from './toolIcons';
import { brushMax, COLORS, isOld, TOOLS, type Tool } from './tools';

interface ToolbarProps {
  canUndo: boolean;
  canRedo: boolean;
  canSave: boolean;
  /**
   * A factor, not a percentage: 1.5 reads as 150%. The button is marked as on for anything but
   * exactly 1.
   */
  zoom: number;
  /** Layout for tablets, which have no Escape key. */
  touch: boolean;
  /**
   * Shown and switched only in the touch layout; elsewhere it has no effect on the toolbar.
   */
  fingersDraw: boolean;
  onUndo(): void;
  onRedo(): void;
  onZoom(): void;
  onFingers(): void;
  onDesigns(): void;
  onSave(): void;
  onClose(): void;
}

export function Toolbar(props: ToolbarProps) {
  const { touch, zoom, fingersDraw } = props;
  return (
    <div class={styles.toolbar}>
      <Button
        class={styles.icon}
        title="Undo"
        aria-label="Undo"
        disabled={!props.canUndo}
        onClick={props.onUndo}
      >
        <UndoIcon />
      </Button>
      <Button
        class={styles.icon}
        title="Redo"
        aria-label="Redo"
        disabled={!props.canRedo}
        onClick={props.onRedo}
      >
        <UndoIcon mirrored />
      </Button>
      <Button class={styles.zoom} title="Show the whole sticker" data-on={zoom !== 1} onClick={props.onZoom}>
        {Math.round(zoom * 100)}%
      </Button>
      {touch && (
        <Button data-on={fingersDraw} onClick={props.onFingers}>
          {fingersDraw ? '✋ Finger draws' : '✋ Finger moves'}
        </Button>
      )}
      <Button class={styles.drawerButton} onClick={props.onDesigns}>
        Designs
      </Button>
      <Button kind="main" disabled={!props.canSave} onClick={props.onSave}>
        Save
      </Button>
      <Button onClick={props.onClose}>{touch ? '✕ Close' : 'Close (Esc)'}</Button>
    </div>
  );
}

interface MeterProps {
  strokes: number;
  bytes: number;
  /**
   * Both must be above zero: 0 / 0 would give NaN, which `Math.min` and `Math.max` pass on to the
   * bar.
   */
  limits: { maxStrokes: number; maxBytes: number };
}

/**
 * Units of 1024 bytes with one decimal: dividing by 102.4 gives tenths, which are rounded before
 * the last division. 150,000 bytes become 1465 tenths, so 146.5.
 */
const kilobytes = (bytes: number) => Math.round(bytes / 102.4) / 10;

/** How much of its room a design uses. */
export function Meter({ strokes, bytes, limits: { maxStrokes, maxBytes } }: MeterProps) {
  // The bar follows the limit that is closer to being reached: 100 of 500 strokes with 75,000 of
  // 150,000 bytes fills half of it, not a fifth. A design beyond a limit still gives 1, while the
  // text shows the real numbers.
  return (
    <div class={styles.meter}>
      <Bar share={Math.min(1, Math.max(strokes / maxStrokes, bytes / maxBytes))} />
      {strokes} / {maxStrokes} strokes · {kilobytes(bytes)} / {kilobytes(maxBytes)} KB
    </div>
  );
}

interface TopBarProps {
  name: string;
  /**
   * Called at each input event with the text as typed, spaces included.
   */
  onName(name: string): void;
  children: ComponentChildren;
}

/**
 * `maxLength` holds back typing only; a longer name that comes in through `name` is shown whole.
 */
export function TopBar({ name, onName, children }: TopBarProps) {
  return (
    <header class={styles.top}>
      <Brand />
      <h1>
        RE <b>VIDAZA</b>
      </h1>
      <Field
        class={styles.name}
        maxLength={24}
        placeholder="Design name"
        aria-label="Design name"
        value={name}
        onInput={(event) => onName(event.currentTarget.value)}
      />
      {children}
    </header>
  );
}

/** A sticker whose corner comes off. */
const Brand = () => (
  <svg class={styles.brand} viewBox="0 0 36 36" aria-hidden="true">
    <path d="M4 10a6 6 0 016-6h16a6 6 0 016 6v10L20 32H10a6 6 0 01-6-6z" fill="var(--accent)" />
    <path d="M32 20L20 32v-6a6 6 0 016-6z" fill="#f4f4ef" />
    <path
      d="M10 21c3-9 5-9 5-4s2 4 4-1 4-4 6-4"
      fill="none"
      stroke="var(--on-accent)"
      stroke-width="3"
      stroke-linecap="round"
    />
  </svg>
);

/**
 * The pressed tool is found by identity, so `tool` must be an entry of `TOOLS` itself; an equal
 * copy would leave no button pressed.
 */
export function ToolRail({ tool, onTool }: { tool: Tool; onTool(tool: Tool): void }) {
  return (
    <nav class={styles.rail}>
      {TOOLS.map((other) => (
        <button
          key={other.id}
          type="button"
          title={`${other.name}: ${other.hint}`}
          aria-pressed={other === tool}
          onClick={() => onTool(other)}
        >
          <ToolIcon id={other.id} />
          <span>{other.label}</span>
        </button>
      ))}
    </nav>
  );
}

interface DockProps {
  tool: Tool;
  size: number;
  /**
   * Compared with the palette as text, so the same colour in another spelling or letter case
   * presses no button. The colour input takes and gives the `#rrggbb` form.
   */
  color: string;
  /**
   * Needed only for the upper end of the slider, which depends on the sticker's size as well as on
   * the tool.
   */
  edge: number;
  onSize(size: number): void;
  onColor(color: string): void;
}

/** Colours and brush size. */
export function Dock({ tool, size, color, edge, onSize, onColor }: DockProps) {
  // A hint of the brush size, not its scale on the canvas: 6 mm gives 13.6, so a dot of 14 px.
  // From 25 mm on it stays at 44 px.
  const dot = Math.min(44, Math.max(5, Math.round(size * 1.6 + 4)));
  return (
    <div class={styles.dock}>
      <div class={styles.colors}>
        {COLORS.map((other) => (
          <button
            key={other}
            type="button"
            style={{ '--paint': other }}
            aria-label={other}
            aria-pressed={other === color}
            onClick={() => onColor(other)}
          />
        ))}
        <label class={styles.custom} title="Custom colour">
          <input
            type="color"
            aria-label="Custom colour"
            value={color}
            onInput={(event) => onColor(event.currentTarget.value)}
          />
        </label>
      </div>
      <div class={styles.preview}>
        <i style={{ width: `${dot}px`, height: `${dot}px`, background: color }} />
      </div>
      <label class={styles.size}>
        <span>Brush size</span>
        <input
          type="range"
          min={tool.min}
          max={brushMax(tool, edge)}
          step={1}
          value={size}
          onInput={(event) => onSize(event.currentTarget.valueAsNumber)}
        />
        <output>{size} mm</output>
      </label>
    </div>
  );
}

interface SizesProps {
  edge: number;
  offered: readonly number[];
  /** Nothing is drawn or saved yet. */
  free: boolean;
  onEdge(edge: number): void;
}

/**
 * Edges are fractions of a metre, so they are compared with a tolerance of half a millimetre: 0.25
 * and 0.2503 are the same size, 0.25 and 0.251 are not.
 */
const isSame = (a: number, b: number) => Math.abs(a - b) < 0.0005;

export function Sizes({ edge, offered, free, onEdge }: SizesProps) {
  // A design may have an edge that is no longer offered. It gets a button of its own at the end,
  // so that the current size can be seen: 0.12 beside an offer of 0.1 and 0.25 makes three
  // buttons.
  const others = offered.some((size) => isSame(size, edge)) ? offered : [...offered, edge];
  // An old design shows its own size alone, since none of the offered ones applies to it.
  const shown = isOld(edge) ? [edge] : others;
  const locked = isOld(edge)
    ? 'Drawn on 1 m, sticks at 25 cm.'
    : 'Size is fixed once you draw. Start a new design for another size.';
  return (
    <Panel title="Sticker size">
      <div class={styles.pairs}>
        {shown.map((size) => (
          <Button key={size} disabled={!free} aria-pressed={isSame(size, edge)} onClick={() => onEdge(size)}>
            {sizeLabel(size)}
          </Button>
        ))}
        <p>{free ? 'The sticker is drawn at its real size.' : locked}</p>
      </div>
    </Panel>
  );
}

interface SavedProps {
  list: readonly DesignEntry[];
  /**
   * For the count in the heading only; a full list blocks nothing here.
   */
  max: number;
  /**
   * Null matches no row, so an unsaved design marks none.
   */
  current: number | null;
  /** Design whose next press on ✕ deletes it. */
  armed: number | null;
  onOpen(id: number): void;
  /**
   * Called by the first press as well as the second. The owner has to set `armed` on the first and
   * delete on the second; here only the look and the label of the button change.
   */
  onDelete(id: number): void;
}

export function Saved({ list, max, current, armed, onOpen, onDelete }: SavedProps) {
  return (
    <Panel class={styles.saved} title="Saved" aside={`${list.length} / ${max}`}>
      <ul>
        {list.map(({ id, name, strokes, sizeM }) => (
          <li key={id} data-on={id === current}>
            <div>
              <b>
                <bdi>{name}</bdi>
              </b>
              <span>
                {sizeM && `${sizeLabel(sizeM)} · `}
                {strokes} strokes
              </span>
            </div>
            <Button onClick={() => onOpen(id)}>Open</Button>
            <Button
              kind={armed === id ? 'danger' : undefined}
              aria-label="Delete"
              onClick={() => onDelete(id)}
            >
              {armed === id ? 'Sure?' : '✕'}
            </Button>
          </li>
        ))}
      </ul>
      {list.length === 0 && <p>Nothing saved yet.</p>}
    </Panel>
  );
}

/**
 * Without a text nothing is rendered, not even the box around the line.
 */
export const StageNotice = ({ notice }: { notice: Notice }) =>
  notice.text ? (
    <div class={styles.notice}>
      <NoticeLine notice={notice} />
    </div>
  ) : null;
