import { Field, Select } from '../../ui/controls';
import { isSecondClick } from '../../ui/secondClick';
import styles from './builder.module.css';
import type { Desk } from './desk';
import { Check, Hint, type LiveLines, Tool } from './panelParts';
import { CAPTURE_STEPS, PF_CAP_HINT, PF_LAYERS, PF_PRESETS, TILE_SIZES, type TileTools } from './tiles';

const STEP_TEXTS: Readonly<Record<string, string>> = { 8: '8 m (ganze Kacheln)', 0.5: '0,5 m' };

interface TileControlsProps {
  desk: Desk;
  tiles: TileTools;
  grounds: readonly (readonly [kind: string, name: string])[];
  lines: LiveLines;
}

/** The forms that make templates, and the button that deletes one. */
export function TileControls({ desk, tiles, grounds, lines }: TileControlsProps) {
  const { capture, recipe } = tiles.forms;
  const isCapturing = desk.state.bTool === 'pfcap';
  return (
    <>
      <details class={styles.form}>
        <summary>Tile aufnehmen (Bereich markieren)</summary>
        <Field
          placeholder="Name des Tiles"
          maxLength={40}
          value={capture.name}
          onInput={({ currentTarget }) => {
            capture.name = currentTarget.value;
          }}
        />
        <Select
          label="Raster"
          value={String(capture.step)}
          options={CAPTURE_STEPS.map((step) => [String(step), `Raster: ${STEP_TEXTS[step] ?? `${step} m`}`])}
          onChange={(step) => {
            tiles.setStep(Number(step));
            desk.sync();
          }}
        />
        <Check
          label="Einzelobjekte durch das Tile ersetzen"
          checked={capture.replace}
          onChange={(replace) => {
            capture.replace = replace;
            desk.sync();
          }}
        />
        <Tool
          on={isCapturing}
          onClick={() => {
            tiles.dropCorner();
            if (isCapturing) desk.set({ bTool: 'place' });
            else desk.use('pfcap');
          }}
        >
          {isCapturing ? 'Abbrechen' : 'Bereich markieren'}
        </Tool>
        <p
          class={styles.hint}
          ref={(line) => {
            lines.info = line;
            if (line && !line.textContent) line.textContent = PF_CAP_HINT;
          }}
        />
      </details>
      <details class={styles.form}>
        <summary>Tile erzeugen (Rezept)</summary>
        <Field
          placeholder="Name des Tiles"
          maxLength={40}
          value={recipe.name}
          onInput={({ currentTarget }) => {
            recipe.name = currentTarget.value;
          }}
        />
        <Select
          label="Größe"
          value={String(recipe.size)}
          options={TILE_SIZES.map((size) => [String(size), `${size} × ${size} m`])}
          onChange={(size) => {
            recipe.size = Number(size);
            desk.sync();
          }}
        />
        <Select
          label="Boden"
          value={recipe.ground}
          options={grounds.map(([kind, name]) => [kind, `Boden: ${name}`])}
          onChange={(ground) => {
            recipe.ground = ground;
            desk.sync();
          }}
        />
        <Select
          label="Vorlage"
          value={recipe.preset}
          options={Object.keys(PF_PRESETS).map((name) => [name, `Vorlage: ${name}`])}
          onChange={(name) => {
            tiles.useRecipe(name);
            desk.sync();
          }}
        />
        <Hint>Dichte = Objekte je 100 m²</Hint>
        <div class={styles.layers}>
          {PF_LAYERS.map(([kind, label]) => (
            <label key={kind} title={`${label} je 100 m²`}>
              {label}
              <input
                type="number"
                {...{ min: 0, max: 50, step: 0.1, placeholder: '0' }}
                value={recipe.layers.get(kind)}
                onInput={({ currentTarget }) => recipe.layers.set(kind, currentTarget.value)}
                // The wheel scrolls the panel; in the field written last it would change the number.
                onWheel={({ currentTarget }) => currentTarget.blur()}
              />
            </label>
          ))}
        </div>
        <Field
          placeholder="Seed (leer = zufällig)"
          inputMode="numeric"
          value={recipe.seed}
          onInput={({ currentTarget }) => {
            recipe.seed = currentTarget.value;
          }}
        />
        <Tool
          onClick={() => {
            // By then the tile of the first click is there, and would be asked about.
            if (!isSecondClick()) tiles.generate();
          }}
        >
          Erzeugen
        </Tool>
      </details>
      <Tool
        hint="Löscht die Vorlage des im Katalog gewählten Tiles samt aller platzierten Exemplare"
        onClick={() => tiles.remove(desk.state.bKind)}
      >
        Gewähltes Tile löschen
      </Tool>
    </>
  );
}
