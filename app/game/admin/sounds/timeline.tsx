import type { ComponentChild } from 'preact';
import { useEffect, useRef } from 'preact/hooks';
import { newLayer, type SoundLayer } from '../../audio/catalog';
import { clamp } from '../../sim/math';
import { Button, Select } from '../../ui/controls';
import { isSecondClick } from '../../ui/secondClick';
import { notchesOf } from '../../ui/wheel';
import { Hint } from '../panelPieces';
import {
  type ClipDrag,
  clipLen,
  type DurationOf,
  draggedClip,
  gripOf,
  inARow,
  MAXL,
  splitClip,
  totalLen,
} from './clips';
import { FilePicker } from './filePicker';
import { drawBars } from './samples';
import type { SoundWork } from './soundPanel';
import styles from './soundPanel.module.css';
import { drawEnvelope, followPointer, loadText } from './waveform';

/** Width of the label column, px. */
const LBL = 142;
const LCOL = ['#5eead4', '#f5b84b', '#7aa2ff', '#c792ea', '#f0645a', '#56d88c', '#ff8fd0', '#b8e65c'];
const GRIDS = [
  ['0', 'Frei'],
  ['0.01', '0,01 s'],
  ['0.05', '0,05 s'],
  ['0.1', '0,1 s'],
  ['0.25', '0,25 s'],
] as const;
const STEPS = [0.01, 0.02, 0.05, 0.1, 0.2, 0.5, 1, 2, 5, 10, 30];
/** Labels of the ruler keep this distance, px. */
const LABEL_GAP = 70;
/** Edges draw a clip from this far, px. */
const PULL = 8;
/** A press becomes a drag here, px. */
const THRESHOLD = 3;
const ZOOM = { min: 40, max: 800, notch: 1.15 };
const FULL = `Maximal ${MAXL} Ebenen`;

/** The layers of a sound as clips on a time axis. Its view stays from sound to sound. */
export interface Timeline {
  /** Index of the marked layer; −1: none. */
  readonly selected: number;
  select(layer: number): void;
  /** Another sound, or none, is shown: its first layer is marked. */
  turnTo(sound: string | undefined): void;
  draw(work: SoundWork): ComponentChild;
  /** Takes the marked layer away. */
  removeSel(work: SoundWork): void;
  addLayers(work: SoundWork, files: readonly string[]): void;
}

export function createTimeline(): Timeline {
  let selected = -1;
  /** Pixels for a second. */
  let pps = 160;
  let grid: (typeof GRIDS)[number][0] = '0.01';
  let cutting = false;
  let picking = false;
  let shown: string | undefined;

  function setLayers({ change }: SoundWork, layers: SoundLayer[], next = selected) {
    selected = next;
    change({ layers });
  }

  function removeSel(work: SoundWork) {
    // The next layer has moved up, and nothing brings a layer back.
    if (isSecondClick()) return;
    const layers = work.def.layers!.filter((_, i) => i !== selected);
    setLayers(work, layers, Math.min(selected, layers.length - 1));
  }

  function addLayers(work: SoundWork, files: readonly string[]) {
    const { layers } = work.def;
    if (!layers) return;
    const added = files.slice(0, MAXL - layers.length).map(newLayer);
    if (added.length < files.length) work.note(FULL, false);
    if (added.length === 0) return;
    setLayers(work, [...layers, ...added], layers.length + added.length - 1);
    work.prime(work.id);
  }

  function split(work: SoundWork, at: number, time: number) {
    const layers = work.def.layers!;
    if (layers.length >= MAXL) return work.note(FULL, false);
    const halves = splitClip(layers[at], clipLen(layers[at], durationIn(work)), time, Number(grid));
    if (!halves) return work.note('Zu nah am Rand zum Teilen', false);
    setLayers(work, layers.toSpliced(at, 1, ...halves), at + 1);
  }

  function press(work: SoundWork, at: number, drag: ClipDrag, event: PointerEvent) {
    if (event.button !== 0) return;
    event.preventDefault();
    event.stopPropagation();
    const target = event.currentTarget as HTMLElement;
    target.closest<HTMLElement>(`.${styles.lanes}`)?.focus({ preventScroll: true });
    selected = at;
    if (drag === 'move' && cutting) {
      split(work, at, (event.clientX - target.getBoundingClientRect().left) / pps);
      return;
    }
    work.redraw();
    const { layers } = work.def;
    const grip = gripOf(layers!, at, durationIn(work));
    let moved = false;
    followPointer((pointer) => {
      const way = pointer.clientX - event.clientX;
      moved ||= Math.abs(way) >= THRESHOLD;
      if (!moved) return;
      const snapping = { grid: Number(grid), pull: PULL / pps, free: pointer.altKey };
      work.change({ layers: layers!.with(at, draggedClip(grip, drag, way / pps, snapping)) });
    });
  }

  function zoom(next: number, work: SoundWork) {
    pps = clamp(next, ZOOM.min, ZOOM.max);
    work.redraw();
  }

  function draw(work: SoundWork) {
    const layers = work.def.layers ?? [];
    selected = layers.length === 0 ? -1 : clamp(selected, 0, layers.length - 1);
    const durationOf = durationIn(work);
    const length = totalLen(layers, durationOf) + 1.5;
    const step = STEPS.find((seconds) => seconds * pps >= LABEL_GAP) ?? STEPS[STEPS.length - 1];
    // A short sound leaves room behind it.
    const end = Math.max(length, innerWidth / pps);
    const marks = Array.from({ length: Math.floor(end / step) + 1 }, (_, i) => i * step);
    const pointer = (at: number, drag: ClipDrag) => (event: PointerEvent) => press(work, at, drag, event);
    const redrawn = (run: () => void) => () => {
      run();
      work.redraw();
    };
    return (
      <div class={styles.timeline}>
        <div class={styles.tools}>
          <Button
            kind="main"
            title="Eine oder mehrere Dateien als neue Ebenen einfügen"
            onClick={redrawn(() => {
              if (layers.length < MAXL) picking = true;
              else work.note(FULL, false);
            })}
          >
            + Dateien hinzufügen
          </Button>
          <Button
            aria-pressed={cutting}
            title="Schneide-Werkzeug: auf einen Clip klicken, um ihn an dieser Stelle zu teilen"
            onClick={redrawn(() => {
              cutting = !cutting;
            })}
          >
            ✂ Teilen
          </Button>
          <Button
            title="Alle Ebenen nacheinander legen"
            onClick={() => setLayers(work, inARow(layers, durationOf))}
          >
            Aneinanderreihen
          </Button>
          <span>
            Raster{' '}
            <Select
              label="Raster"
              options={GRIDS}
              value={grid}
              onChange={(next) => {
                grid = next;
              }}
            />
          </span>
          <label>
            Zoom{' '}
            <input
              type="range"
              min={ZOOM.min}
              max={ZOOM.max}
              step={5}
              value={pps}
              onInput={(event) => zoom(event.currentTarget.valueAsNumber, work)}
            />
          </label>
        </div>
        <div
          class={styles.lanes}
          role="listbox"
          tabIndex={0}
          data-cutting={cutting}
          style={{ '--label': `${LBL}px`, '--step': `${step * pps}px` }}
          onKeyDown={(event) => {
            if (event.target !== event.currentTarget || event.repeat || selected < 0) return;
            if (event.code === 'Delete' || event.code === 'Backspace') removeSel(work);
          }}
          onWheel={(event) => {
            if (!event.ctrlKey) return;
            event.preventDefault();
            zoom(pps * ZOOM.notch ** -notchesOf(event), work);
          }}
        >
          <div class={styles.tracks} style={{ width: `${LBL + length * pps}px` }}>
            <div class={styles.ruler}>
              {marks.map((time) => (
                <span key={time} style={{ left: `${LBL + time * pps}px` }}>
                  {Number(time.toFixed(2))} s
                </span>
              ))}
            </div>
            {layers.map((layer, at) => {
              const width = Math.max(8, clipLen(layer, durationOf) * pps);
              const fade = (seconds: number) => `${clamp(seconds * pps, 6, Math.max(6, width - 6))}px`;
              return (
                <div
                  key={at}
                  class={styles.lane}
                  style={{ '--lane': LCOL[at % LCOL.length] }}
                  data-selected={at === selected}
                  data-mute={layer.mute}
                >
                  <div
                    class={styles.laneLabel}
                    title={layer.file}
                    onClick={redrawn(() => {
                      selected = at;
                    })}
                  >
                    <b>{baseName(layer.file)}</b>
                    <button
                      type="button"
                      title="Stumm schalten"
                      aria-pressed={layer.mute}
                      onClick={(event) => {
                        event.stopPropagation();
                        setLayers(work, layers.with(at, { ...layer, mute: !layer.mute }));
                      }}
                    >
                      M
                    </button>
                    <button
                      type="button"
                      title="Ebene entfernen"
                      onClick={(event) => {
                        event.stopPropagation();
                        selected = at;
                        removeSel(work);
                      }}
                    >
                      ✕
                    </button>
                  </div>
                  <div
                    class={styles.clip}
                    style={{ left: `${LBL + layer.offset * pps}px`, width: `${width}px` }}
                    onPointerDown={pointer(at, 'move')}
                  >
                    <ClipPicture
                      work={work}
                      layer={layer}
                      width={width}
                      pps={pps}
                      color={LCOL[at % LCOL.length]}
                    />
                    <b>{baseName(layer.file)}</b>
                    <i class={styles.leftEdge} onPointerDown={pointer(at, 'left')} />
                    <i class={styles.rightEdge} onPointerDown={pointer(at, 'right')} />
                    <i
                      class={styles.fadeDot}
                      title="Einblenden: ziehen"
                      style={{ left: fade(layer.fadeIn) }}
                      onPointerDown={pointer(at, 'fadeIn')}
                    />
                    <i
                      class={styles.fadeDot}
                      title="Ausblenden: ziehen"
                      style={{ right: fade(layer.fadeOut) }}
                      onPointerDown={pointer(at, 'fadeOut')}
                    />
                  </div>
                </div>
              );
            })}
            {layers.length === 0 && (
              <Hint>
                Noch keine Ebenen. Mit „Dateien hinzufügen“ eine oder mehrere Dateien einfügen, dann
                verschieben, kürzen und überlagern.
              </Hint>
            )}
            <Playhead work={work} total={totalLen(layers, durationOf)} pps={pps} />
          </div>
        </div>
        <Hint>
          Clip ziehen: verschieben. Ränder ziehen: kürzen bzw. schneiden. Gelbe Punkte: ein- und ausblenden.
          Alt gedrückt: ohne Einrasten. Strg + Mausrad: Zoom. Entf: Ebene löschen.
        </Hint>
        {picking && (
          <FilePicker
            work={work}
            onClose={(files) => {
              picking = false;
              addLayers(work, files);
              work.redraw();
            }}
          />
        )}
      </div>
    );
  }

  return {
    get selected() {
      return selected;
    },
    select(layer) {
      selected = layer;
    },
    turnTo(sound) {
      if (sound === shown) return;
      shown = sound;
      selected = 0;
      picking = false;
    },
    draw,
    removeSel,
    addLayers,
  };
}

const durationIn =
  ({ durationOf }: SoundWork): DurationOf =>
  (file) =>
    durationOf(file) ?? undefined;

const baseName = (file: string) => file.split('/').pop() || '(leer)';

interface ClipPictureProps {
  work: SoundWork;
  layer: SoundLayer;
  /** px */
  width: number;
  pps: number;
  color: string;
}

/** The wave of the part of the file that a clip plays, as high as it is loud. */
function ClipPicture({ work, layer, width, pps, color }: ClipPictureProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const drawn = useRef('');
  const read = useRef<AudioBuffer | null | undefined>(undefined);
  const buffer = work.Sound.buffers.get(layer.file);
  useEffect(() => {
    const { file, start, dur, volume, fadeIn, fadeOut } = layer;
    const density = Math.min(2, devicePixelRatio);
    const key = [
      file,
      buffer ? buffer.duration : String(buffer),
      start,
      dur,
      volume,
      fadeIn,
      fadeOut,
      width,
      density,
      color,
    ].join('|');
    if (key === drawn.current && buffer === read.current) return;
    drawn.current = key;
    read.current = buffer;
    const surface = canvas.current!;
    surface.width = clamp(Math.round(width * density), 2, 4096);
    surface.height = 60 * density;
    const brush = surface.getContext('2d')!;
    brush.scale(surface.width / width, density);
    if (!buffer) {
      brush.fillStyle = '#a8b2c2';
      brush.textBaseline = 'middle';
      brush.fillText(loadText(buffer), 8, 30);
      return;
    }
    brush.fillStyle = `${color}b3`;
    const scale = 26 * Math.max(0.06, volume);
    drawBars(brush, buffer, { from: start, to: start + width / pps, width, middle: 30, scale });
    if (fadeIn > 0 || fadeOut > 0) {
      const into = Math.min(fadeIn * pps, width);
      drawEnvelope(brush, 0, width, into, Math.min(fadeOut * pps, width - into), 60);
    }
  });
  return <canvas ref={canvas} />;
}

/** Runs with the test that sounds, in real time. */
function Playhead({ work, total, pps }: { work: SoundWork; total: number; pps: number }) {
  const line = useRef<HTMLDivElement>(null);
  const { playing } = work;
  const { loop } = work.def;
  useEffect(() => {
    const { style } = line.current!;
    let frame = 0;
    function step() {
      const runs = playing !== null && !playing.handle.ended;
      style.visibility = runs ? 'visible' : 'hidden';
      if (!runs) return;
      const time = (performance.now() - playing.startedAt) / 1000;
      style.transform = `translateX(${LBL + (loop ? time % total : time) * pps}px)`;
      frame = requestAnimationFrame(step);
    }
    step();
    return () => cancelAnimationFrame(frame);
  }, [playing, loop, total, pps]);
  return <div ref={line} class={styles.playhead} />;
}
