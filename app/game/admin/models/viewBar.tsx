/*
 * Draws the controls of the preview: fixed viewing directions, switches for what is shown,
 * brightness, undo and redo. It keeps no state, so a click only reports the wanted change through
 * onChange, and the button looks different once new settings come back in. Undo and redo go
 * directly to work, whose canUndo and canRedo decide whether they can be pressed.
 */
import { Button } from '../../ui/controls';
import styles from './modelEditor.module.css';
import { BRIGHTNESS, type ViewSettings } from './preview/viewSettings';
import type { Work } from './work';

interface ViewBarProps {
  work: Work;
  settings: Readonly<ViewSettings>;
  /**
   * Both angles are in radians.
   */
  onView(yaw: number, pitch: number): void;
  /**
   * Gets only the field that changed, so the receiver has to merge it into the rest.
   */
  onChange(settings: Partial<ViewSettings>): void;
  /** Shows and hides the hint line; only where fingers are used. */
  help?: { shown: boolean; toggle(): void };
}

/**
 * Name, yaw and pitch. The view from above stops at 1.5, just short of a right angle (about
 * 1.571).
 */
const VIEWS = [
  ['Seite', Math.PI / 2, 0.02],
  ['Vorne', 0, 0.02],
  ['Oben', 0.001, 1.5],
  ['Schräg', 0.9, 0.35],
] as const;

/**
 * For each state the text of the button and the state that the next click sets: all, corner, none,
 * then all again.
 */
const AXES = {
  all: ['Achsen', 'corner'],
  corner: ['Achsen: nur Eck', 'none'],
  none: ['Achsen: aus', 'all'],
} as const;

/**
 * Each first item must be a boolean field of the settings, because a click inverts it. gameLight
 * also locks the brightness slider.
 */
const SWITCHES = [
  [
    'marks',
    'Hand/Mündung',
    'Hand-/Mündungs-/Griffpunkte (farbige Kugeln) ein- oder ausblenden. Nur Ansicht im Editor.',
  ],
  [
    'gameLight',
    'Spiel-Licht',
    'An: Beleuchtung wie im Spiel bei Tag (Farben wirken wie im Spiel). Aus: Editor-Licht mit Helligkeitsregler.',
  ],
  [
    'phantom',
    'Geist',
    'Modell halbdurchsichtig anzeigen, damit man die Figur (Pilot/Fahrer) im Inneren sieht. Nur Ansicht im Editor, am Modell ändert sich nichts.',
  ],
  ['night', 'Nacht-Lichter', 'Heli: Positionslichter leuchten, Blinklichter blinken (wie nachts im Spiel)'],
] as const;

/** How the preview shows the model, and the way back. */
export function ViewBar({ work, settings, onView, onChange, help }: ViewBarProps) {
  const [axesText, nextAxes] = AXES[settings.axes];
  // The axes button counts as pressed only for 'all', so its text alone tells 'corner' from
  // 'none'. A double click on the slider sets the brightness back to 1.
  return (
    <div class={styles.viewBar}>
      {VIEWS.map(([name, yaw, pitch]) => (
        <Button key={name} onClick={() => onView(yaw, pitch)}>
          {name}
        </Button>
      ))}
      <Button aria-pressed={settings.grid} onClick={() => onChange({ grid: !settings.grid })}>
        Raster
      </Button>
      <Button
        aria-pressed={settings.axes === 'all'}
        title="Klick 1: Achsen im Objekt ausblenden · Klick 2: auch die Achsen oben links ausblenden · Klick 3: wieder alle an"
        onClick={() => onChange({ axes: nextAxes })}
      >
        {axesText}
      </Button>
      {SWITCHES.map(([field, name, title]) => (
        <Button
          key={field}
          title={title}
          aria-pressed={settings[field]}
          onClick={() => onChange({ [field]: !settings[field] })}
        >
          {name}
        </Button>
      ))}
      <label title="Helligkeit der Vorschau (Doppelklick = zurücksetzen)">
        ☀
        <input
          type="range"
          {...BRIGHTNESS}
          disabled={settings.gameLight}
          value={settings.bright}
          onInput={(event) => onChange({ bright: event.currentTarget.valueAsNumber })}
          onDblClick={() => onChange({ bright: 1 })}
        />
      </label>
      <Button disabled={!work.canUndo} onClick={work.undo}>
        ↶ Zurück
      </Button>
      <Button disabled={!work.canRedo} onClick={work.redo}>
        ↷ Vor
      </Button>
      {help && (
        <Button title="Bedienungshilfe ein-/ausblenden" aria-pressed={help.shown} onClick={help.toggle}>
          ?
        </Button>
      )}
    </div>
  );
}
