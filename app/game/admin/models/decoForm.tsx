/*
 * Renders the fold-out section that sets up the stamp, brush and pattern tools. All it edits lives
 * in desk.memory.deco, so the settings outlast the component, and other code holding the same
 * object reads them directly. Controls write through one set function that changes this object and
 * asks the desk to redraw; there is no component state. The mode decides which controls appear,
 * but the modes share values: one deco.size serves stamp, blobs and pattern cells. Switching the
 * tool on only sets a flag, and the model's parts are not touched from here.
 */
import type { CamoPattern } from '../../models/types';
import { Button } from '../../ui/controls';
import { ColorChips } from './colors';
import { BRUSH_FORMS, DECO_FORMS } from './decals';
import { type Decoration, PALETTES } from './decoSettings';
import { type Desk, rememberColor } from './desk';
import { Axis, Choice, ColorField, Fold, Hint, Label, Row } from './fields';
import styles from './modelEditor.module.css';

/**
 * The key order is also the order of the mode buttons, which are built from Object.keys.
 */
const MODES = { stamp: 'Einzeln', brush: 'Pinsel', pattern: 'Muster' } as const;

/**
 * The Record type makes a new CamoPattern without a label here a compile error. 'none' is not a
 * pattern but the choice that takes an existing one off a part.
 */
const PATTERNS: Readonly<Record<CamoPattern | 'none', string>> = {
  none: 'Muster entfernen',
  blob: 'Camo-Flecken',
  digital: 'Digital (Pixel)',
  splinter: 'Splitter',
  tiger: 'Tigerstreifen',
  dots: 'Punkte',
  checker: 'Schachbrett',
  stripes: 'Streifen',
};

const MODE_HINTS = {
  stamp: '',
  brush:
    'Pinsel: mit gedrückter linker Taste (bzw. einem Finger) über das Modell malen. Rechte Taste / zwei Finger drehen weiter.',
  pattern: 'Muster: ein Teil antippen, es bekommt das Muster als Textur.',
};
/**
 * Each pair is the button text for off, then on; the button picks it with deco.on ? 1 : 0, so the
 * order matters.
 */
const SWITCH = {
  stamp: ['🖌 Aufkleber setzen', '🖌 AN – auf das Modell tippen'],
  brush: ['🖌 Pinsel einschalten', '🖌 Pinsel AN – ziehen zum Malen'],
  pattern: ['▦ Muster auf Teile', '▦ AN – Teil antippen = Muster'],
} as const;

/**
 * In metres, so 0.005 shows as 0.5 on the centimetre sliders. The slider helper clamps to it
 * whatever Axis reports, which keeps a zero or negative size out of the settings.
 */
const LEAST_SIZE = 0.005;
const MOST_COLORS = 6;

/** Settings of stamp, brush and pattern: they belong to the tool, not to the model. */
export function DecoForm({ desk }: { desk: Desk }) {
  const { deco, open } = desk.memory;
  // Changes the shared object in place instead of replacing memory.deco, because the decorator
  // keeps a reference to that same object. Nothing observes the object, so without the redraw the
  // controls would go on showing old values.
  const set = (fields: Partial<Decoration>) => {
    Object.assign(deco, fields);
    desk.redraw();
  };

  function setMode(mode: Decoration['mode']) {
    set({ mode });
    // set has already run, but it changed only the mode, so deco.on still tells whether the tool
    // is active. With the tool off, a hint about painting would be misleading.
    if (deco.on) desk.note(MODE_HINTS[mode]);
  }

  const title = 'AUFKLEBER / BEMALEN';
  // Passed to Fold in place of desk.redraw. Once the title is gone from the open set, the tool is
  // switched off too, so clicks cannot go on decorating while its switch is folded away. This
  // relies on the set being updated before the call.
  const redraw = () => {
    if (!open.has(title)) deco.on = false;
    desk.redraw();
  };
  // Builds a labelled Axis for one numeric field. Limits are in stored units and scale converts
  // for display: density at most 2 with scale 100 reads as 200 %. Only size gets the extra lower
  // clamp.
  const slider = (
    field: 'size' | 'roll' | 'vary' | 'gap' | 'density',
    label: string,
    range: { min: number; max: number; scale?: number; step: number },
  ) => (
    <>
      <Label>{label}</Label>
      <Axis
        label="·"
        value={deco[field]}
        {...range}
        onInput={(value) => set({ [field]: field === 'size' ? Math.max(LEAST_SIZE, value) : value })}
      />
    </>
  );
  // Shared by the size sliders of stamp and brush: 0.005 to 0.3 m, shown as 0.5 to 30 cm. The
  // pattern mode spreads it and raises the maximum to 0.4, that is 40 cm.
  const cm = { min: 0.005, max: 0.3, scale: 100, step: 0.5 };
  const oneColor = (
    <ColorField
      label="Farbe"
      value={deco.color}
      onInput={(color) => set({ color })}
      onEnd={(color) => {
        // Done when the input ends, not in onInput: remembering each shade passed while dragging
        // would push the useful ones out of the list, which holds twelve.
        rememberColor(desk.memory, color);
        desk.redraw();
      }}
    />
  );
  const chips = <ColorChips desk={desk} active={[deco.color]} onPick={(color) => set({ color })} />;

  return (
    <Fold title={title} {...{ open, redraw }}>
      {() => (
        <>
          <div class={styles.triple}>
            {(Object.keys(MODES) as Decoration['mode'][]).map((mode) => (
              <Button key={mode} aria-pressed={mode === deco.mode} onClick={() => setMode(mode)}>
                {MODES[mode]}
              </Button>
            ))}
          </div>
          <Row>
            <Button
              aria-pressed={deco.on}
              onClick={() => {
                set({ on: !deco.on });
                // Reads deco.on after set has flipped it, so the text describes the new state.
                desk.note(deco.on ? 'Modus an: Zum Auswählen von Teilen wieder ausschalten.' : '');
              }}
            >
              {SWITCH[deco.mode][deco.on ? 1 : 0]}
            </Button>
          </Row>
          {deco.mode === 'stamp' && (
            <>
              <div class={styles.line}>
                <Choice
                  label="Form"
                  options={DECO_FORMS}
                  value={deco.form}
                  onChange={(form) => set({ form })}
                />
                {oneColor}
              </div>
              {slider('size', 'GRÖSSE (cm)', cm)}
              {slider('roll', 'DREHUNG auf der Fläche (Grad)', { min: -180, max: 180, step: 5 })}
              {chips}
            </>
          )}
          {deco.mode === 'brush' && (
            <>
              <Choice
                label="Form"
                options={BRUSH_FORMS}
                value={deco.brush}
                onChange={(brush) => set({ brush })}
              />
              <div class={styles.line}>
                <Choice
                  label="Farben"
                  options={{ pal: 'Zufällig aus Palette', single: 'Eine Farbe' }}
                  value={deco.oneColor ? 'single' : 'pal'}
                  onChange={(mode) => set({ oneColor: mode === 'single' })}
                />
                {deco.oneColor && oneColor}
              </div>
              {slider('size', 'PINSELGRÖSSE (cm)', cm)}
              {slider('vary', 'ZUFALL in Größe / Form (%)', { min: 0, max: 0.8, scale: 100, step: 5 })}
              {slider('gap', 'ABSTAND zwischen den Klecksen (% der Größe)', {
                ...{ min: 0.2, max: 2, scale: 100, step: 5 },
              })}
              {deco.oneColor ? chips : <PaletteForm {...{ deco, set }} />}
            </>
          )}
          {deco.mode === 'pattern' && (
            <>
              <Choice
                label="Muster"
                options={PATTERNS}
                value={deco.pattern}
                onChange={(pattern) => set({ pattern })}
              />
              {slider('size', 'FLECK- / ZELLGRÖSSE (cm)', { ...cm, max: 0.4 })}
              {slider('density', 'DICHTE (%)', { min: 0.3, max: 2, scale: 100, step: 5 })}
              <PaletteForm {...{ deco, set }} />
              <Hint>
                Hinweis: färbt das angeklickte Teil (jede Form) komplett mit dem Muster – kostet KEIN
                zusätzliches Teil. Mehrere Teile vorher auswählen = alle auf einmal. "Muster entfernen" im
                Menü setzt die normale Farbe zurück.
              </Hint>
            </>
          )}
        </>
      )}
    </Fold>
  );
}

/**
 * Each edit puts a new array into the settings and leaves the old one untouched. That is
 * essential, because palette may be one of the shared PALETTES arrays, as it is at the start with
 * Woodland. The buttons keep the length between two and MOST_COLORS, so there is a last colour for
 * plus to copy.
 */
function PaletteForm({ deco, set }: { deco: Decoration; set(fields: Partial<Decoration>): void }) {
  const { palette } = deco;
  return (
    <>
      <Label>PALETTE (1. Farbe = Grundfarbe)</Label>
      <div class={styles.palette}>
        {palette.map((color, index) => (
          <ColorField
            key={index}
            label={index === 0 ? 'Grundfarbe' : `Farbe ${index + 1}`}
            value={color}
            onInput={(next) => set({ palette: palette.with(index, next) })}
          />
        ))}
        <Button
          disabled={palette.length >= MOST_COLORS}
          onClick={() => set({ palette: [...palette, palette[palette.length - 1]] })}
        >
          +
        </Button>
        <Button disabled={palette.length <= 2} onClick={() => set({ palette: palette.slice(0, -1) })}>
          −
        </Button>
      </div>
      <Choice
        label="Palette"
        options={{
          '': 'Vorlage wählen …',
          ...Object.fromEntries(Object.keys(PALETTES).map((name) => [name, name])),
        }}
        value=""
        onChange={(name) => name && set({ palette: PALETTES[name] })}
      />
    </>
  );
}
