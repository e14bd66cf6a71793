import { type ComponentChildren, Fragment } from 'preact';
import { useRef } from 'preact/hooks';
import { clamp } from '../../sim/math';
import { Button, NoticeLine, Panel, Select, Slider } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import { isTyping, letGo } from '../../ui/keys';
import { notchesOf } from '../../ui/wheel';
import styles from './builder.module.css';
import type { Desk } from './desk';
import { degreesOf, inHundredths, LIFTS, SCALES } from './state';

/** Lines of a panel that are rewritten while the pointer moves. */
export interface LiveLines {
  count: HTMLElement | null;
  info: HTMLElement | null;
}

const PASSED = /^F\d+$/;

interface PanelBoxProps {
  title: string;
  desk: Desk;
  lines: LiveLines;
  children: ComponentChildren;
}

/** The column at the right edge, with what both builders have at its foot. */
export function PanelBox({ title, desk, lines, children }: PanelBoxProps) {
  return (
    <div
      class={styles.box}
      onMouseEnter={() => desk.set({ bOverPanel: true })}
      onMouseLeave={() => desk.set({ bOverPanel: false })}
      onKeyDown={(event) => {
        // What is written into a field is for the field, and arrows move a slider; F2 and F3 still close the builder.
        const isWritten = isTyping(event) && !PASSED.test(event.code);
        if (isWritten || event.code.startsWith('Arrow')) event.stopPropagation();
        if (isWritten && event.code === 'Escape') letGo();
      }}
    >
      <Panel class={styles.panel} title={title}>
        <div class={styles.scroll}>
          {children}
          <div class={styles.pair}>
            <Tool hint="Strg+Z (Platzieren und Löschen, nur diese Sitzung)" onClick={desk.undo}>
              ↶ Rückgängig
            </Tool>
            <Tool hint="Strg+Y oder Strg+Umschalt+Z" onClick={desk.redo}>
              ↷ Wiederholen
            </Tool>
          </div>
        </div>
        <footer class={styles.foot}>
          <NoticeLine notice={desk.notice} />
          <p
            ref={(line) => {
              lines.count = line;
            }}
          />
        </footer>
      </Panel>
    </div>
  );
}

export const Hint = ({ children }: { children: ComponentChildren }) => <p class={styles.hint}>{children}</p>;

/** The camera's keys, for both builders. */
export const CameraHint = () => (
  <Hint>
    Kamera: Rechtsklick ziehen = drehen · Strg + Mausrad = Zoom · G = Ego-Ansicht (Objekt landet dort, wohin
    der Zeiger zeigt: Boden, Wand, Decke) · Platziert wird auf deiner Etage · Pos1 = zurücksetzen
  </Hint>
);

interface ToolProps {
  on?: boolean;
  hint?: string;
  disabled?: boolean;
  danger?: boolean;
  onClick(): void;
  children: ComponentChildren;
}

/** A small button that gives the keys back at once. */
export function Tool({ on, hint, disabled, danger, onClick, children }: ToolProps) {
  return (
    <Button
      class={styles.tool}
      kind={danger ? 'danger' : undefined}
      aria-pressed={on}
      title={hint}
      disabled={disabled}
      onClick={() => {
        // Before a question that the click asks takes the keys.
        letGo();
        onClick();
      }}
    >
      {children}
    </Button>
  );
}

export const MainTools = ({ desk }: { desk: Desk }) => (
  <div class={styles.pair}>
    <Tool on={desk.state.bTool === 'place'} onClick={() => desk.use('place')}>
      Platzieren
    </Tool>
    <Tool on={desk.state.bTool === 'delete'} onClick={() => desk.use('delete')}>
      Löschen
    </Tool>
  </div>
);

/** After the mouse has used a control the keys are the game's again; who came by the keys stays where he is. */
function letGoOfMouse(): void {
  if (!document.activeElement?.matches(':focus-visible')) letGo();
}

interface CheckProps {
  label: string;
  checked: boolean;
  onChange(checked: boolean): void;
  children?: ComponentChildren;
}

export function Check({ label, checked, onChange, children }: CheckProps) {
  return (
    <div class={styles.check}>
      <label>
        <input
          type="checkbox"
          checked={checked}
          onChange={({ currentTarget }) => {
            onChange(currentTarget.checked);
            letGoOfMouse();
          }}
          // Space, which usually does it, makes the player jump.
          onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.click()}
        />
        {label}
      </label>
      {children}
    </div>
  );
}

interface RangeProps {
  label: string;
  text: string;
  value: number;
  min: number;
  max: number;
  step: number;
  disabled?: boolean;
  onInput(value: number): void;
}

export function Range({ disabled, ...slider }: RangeProps) {
  return (
    <fieldset class={styles.range} disabled={disabled} onChange={letGoOfMouse}>
      <Slider {...slider} />
    </fieldset>
  );
}

export const RotationRange = ({ desk }: { desk: Desk }) => {
  const degrees = Math.round(degreesOf(desk.state.bRot) / 15) * 15;
  return (
    <Range
      {...{ label: 'Drehung', min: 0, max: 345, step: 15, value: Math.min(345, degrees) }}
      text={`${degreesOf(desk.state.bRot)}°`}
      onInput={(value) => desk.set({ bRot: (value * Math.PI) / 180 })}
    />
  );
};

export const ScaleRange = ({ desk }: { desk: Desk }) => (
  <Range
    {...{ label: 'Größe', min: SCALES[0], max: SCALES[1], step: 0.01, value: desk.state.bScale }}
    text={`× ${desk.state.bScale.toFixed(2)}`}
    onInput={(bScale) => desk.set({ bScale })}
  />
);

/** Height above the ground: roughly by the slider, to the centimetre in the field. */
export function LiftRange({ desk }: { desk: Desk }) {
  const { bLift } = desk.state;
  return (
    <>
      <Range
        {...{ label: 'Höhe über Grund', min: LIFTS[0], max: LIFTS[1], step: 0.01, value: bLift }}
        text={`${bLift.toFixed(2)} m`}
        onInput={(value) => desk.set({ bLift: inHundredths(value) })}
      />
      <LiftNumber value={bLift} onInput={(value) => desk.set({ bLift: value })} />
    </>
  );
}

function LiftNumber({ value, onInput }: { value: number; onInput(value: number): void }) {
  const field = useRef<HTMLInputElement>(null);
  /** Who steps with the arrows goes on with the next one. */
  const byArrow = useRef(false);
  const own = field.current;
  const take = (wanted: number) => {
    const next = inHundredths(clamp(wanted, ...LIFTS));
    if (Number.isFinite(wanted)) onInput(next);
    return next;
  };
  return (
    <input
      ref={field}
      type="number"
      class={`${controls.field} ${styles.number}`}
      aria-label="Höhe über Grund in Metern"
      title="Höhe über Grund in Metern (genau auf 1 cm)"
      {...{ min: LIFTS[0], max: LIFTS[1], step: 0.01 }}
      value={own && own === document.activeElement ? own.value : value.toFixed(2)}
      onInput={({ currentTarget }) => take(currentTarget.valueAsNumber)}
      onChange={() => byArrow.current || letGo()}
      onBlur={({ currentTarget }) => {
        currentTarget.value = value.toFixed(2);
      }}
      onPointerDown={() => {
        byArrow.current = false;
      }}
      onKeyDown={({ key }) => {
        byArrow.current = key.startsWith('Arrow');
        if (key === 'Enter') letGo();
      }}
      onWheel={(event) => {
        event.preventDefault();
        const notches = notchesOf(event);
        if (notches === 0) return;
        const next = take(value - notches * (event.shiftKey ? 0.1 : 0.01));
        event.currentTarget.value = next.toFixed(2);
      }}
    />
  );
}

export function PresetRow({ desk }: { desk: Desk }) {
  const has = desk.hasPreset();
  return (
    <div class={styles.row}>
      <Tool
        hint="Drehung, Größe, Länge und Höhe zurücksetzen: auf das Preset der gewählten Art, sonst auf den Standard"
        onClick={desk.bResetVals}
      >
        ↺ Zurücksetzen
      </Tool>
      <Tool
        on={has}
        disabled={!desk.state.bKind}
        hint="Aktuelle Werte für diese Objektart merken – sie werden beim Wählen der Art automatisch übernommen"
        onClick={desk.bPresetSaveCur}
      >
        ★ Als Preset
      </Tool>
      {has && (
        <Tool hint="Preset dieser Objektart löschen" onClick={desk.bPresetDelete}>
          ✕ Preset
        </Tool>
      )}
    </div>
  );
}

const STEPS = [4, 2, 1, 0.5, 0.25, 0.1] as const;

/** `tiles`: the grid may also follow the tile in hand. */
export function SnapRow({ desk, tiles }: { desk: Desk; tiles?: boolean }) {
  const { bSnap, bSnapStep } = desk.state;
  return (
    <Check label="Am Raster einrasten" checked={bSnap} onChange={(on) => desk.set({ bSnap: on })}>
      <Select
        label="Raster"
        value={String(bSnapStep)}
        options={[
          ...(tiles ? ([['0', 'Kachel']] as const) : []),
          ...STEPS.map((step) => [String(step), `${String(step).replace('.', ',')} m`] as const),
        ]}
        onChange={(step) => desk.set({ bSnapStep: Number(step) })}
      />
    </Check>
  );
}

export const StackCheck = ({ desk }: { desk: Desk }) => (
  <Check
    label="Auf Objekten stapeln (zielen)"
    checked={desk.state.bStack}
    onChange={(on) => desk.set({ bStack: on })}
  />
);

interface KindGridProps {
  buttons: readonly { kind: string; label: string; hint?: string; heading?: string }[];
  desk: Desk;
}

/** One button for each kind; the one in hand is marked. */
export function KindGrid({ buttons, desk }: KindGridProps) {
  const { bTool, bKind } = desk.state;
  return (
    <div class={styles.kinds}>
      {buttons.map(({ kind, label, hint, heading }) => (
        <Fragment key={kind}>
          {heading && <h4>{heading}</h4>}
          <button
            type="button"
            data-kind={kind}
            title={hint}
            aria-pressed={bTool === 'place' && bKind === kind}
            onClick={() => {
              letGo();
              desk.take(kind);
            }}
          >
            {label}
          </button>
        </Fragment>
      ))}
    </div>
  );
}
