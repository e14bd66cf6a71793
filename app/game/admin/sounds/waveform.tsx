import { useEffect, useRef } from 'preact/hooks';
import { soundFiles } from '../../audio/catalog';
import { draggedSection, drawBars, sectionOf } from './samples';
import { seconds } from './soundFields';
import type { SoundWork } from './soundPanel';
import styles from './soundPanel.module.css';

/** How near a press must be to a line, px. */
const GRIP = 10;
const LINE = '#5eead4';

/** The first file of a sound with the section that plays; its start and end can be dragged. */
export function Waveform({ work }: { work: SoundWork }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const drawn = useRef('');
  const read = useRef<AudioBuffer | null | undefined>(undefined);
  const { def, Sound } = work;
  const files = soundFiles(def);
  const buffer = Sound.buffers.get(files[0] ?? '');

  useEffect(() => {
    const surface = canvas.current!;
    const { clientWidth: width, clientHeight: height } = surface;
    const { start, dur, fadeIn, fadeOut, loop, loopFade } = def;
    const state = buffer?.duration ?? (files.length === 0 ? 'none' : String(buffer));
    const size = [width, height, devicePixelRatio];
    const key = [files[0], state, start, dur, fadeIn, fadeOut, loop, loopFade, ...size].join('|');
    // A file that was loaded anew may be as long as before.
    if ((key === drawn.current && buffer === read.current) || width === 0) return;
    drawn.current = key;
    read.current = buffer;
    draw(surface, work, buffer);
  });

  /** The line under the pointer, the nearer one; nothing: none is near. */
  function lineAt(clientX: number): 'start' | 'end' | undefined {
    if (!buffer || !canvas.current) return undefined;
    const { left, width } = canvas.current.getBoundingClientRect();
    const { from, to } = sectionOf(def, buffer.duration);
    const distance = (time: number) => Math.abs(clientX - left - (time / buffer.duration) * width);
    const line = distance(from) <= distance(to) ? 'start' : 'end';
    return distance(line === 'start' ? from : to) <= GRIP ? line : undefined;
  }

  function drag(press: PointerEvent) {
    const line = press.button === 0 ? lineAt(press.clientX) : undefined;
    if (!line || !buffer) return;
    press.preventDefault();
    const { left, width } = canvas.current!.getBoundingClientRect();
    followPointer((event) => {
      const x = event.clientX - left;
      // At the edge of the screen the pointer gets no farther than onto the last pixel.
      const time = x < width - 1 ? (x / width) * buffer.duration : buffer.duration;
      work.change(draggedSection(buffer, work.def, line, time, event.altKey));
    });
  }

  return (
    <div
      class={styles.wave}
      onPointerDown={drag}
      onPointerMove={(event) => {
        event.currentTarget.style.cursor = lineAt(event.clientX) ? 'ew-resize' : '';
      }}
    >
      <canvas ref={canvas} />
      {buffer && <span>{waveInfo(work, buffer.duration, files.length)}</span>}
      {!buffer && <p>{files.length === 0 ? 'Noch keine Datei eingetragen' : loadText(buffer)}</p>}
    </div>
  );
}

export const loadText = (buffer: null | undefined): string =>
  buffer === null ? 'Datei nicht ladbar' : 'Lädt …';

/** Follows the pointer wherever it goes, until its button is let go. */
export function followPointer(move: (event: PointerEvent) => void): void {
  const stop = new AbortController();
  const { signal } = stop;
  addEventListener('pointermove', (event) => (event.buttons & 1 ? move(event) : stop.abort()), { signal });
  addEventListener('pointerup', () => stop.abort(), { signal });
  addEventListener('pointercancel', () => stop.abort(), { signal });
}

function waveInfo({ def }: SoundWork, duration: number, files: number): string {
  const { from, to } = sectionOf(def, duration);
  return [
    `${seconds(duration)} s, Ausschnitt ${seconds(to - from)} s`,
    def.loop && def.loopFade > 0 && `Überblendung ${seconds(def.loopFade)} s`,
    files > 1 && 'Vorschau: erste Datei',
  ]
    .filter(Boolean)
    .join(', ');
}

function draw(surface: HTMLCanvasElement, { def }: SoundWork, buffer: AudioBuffer | null | undefined) {
  const { clientWidth: width, clientHeight: height } = surface;
  surface.width = width * devicePixelRatio;
  surface.height = height * devicePixelRatio;
  const brush = surface.getContext('2d')!;
  brush.scale(devicePixelRatio, devicePixelRatio);
  const middle = height / 2;
  brush.fillStyle = '#2b323f';
  brush.fillRect(0, middle, width, 1);
  if (!buffer) return;

  const { duration } = buffer;
  const { from, to } = sectionOf(def, duration);
  brush.fillStyle = '#2dd4bf8c';
  drawBars(brush, buffer, { from: 0, to: duration, width, middle, scale: middle - 8 });

  const at = (time: number) => (time / duration) * width;
  const [left, right] = [at(from), at(to)];
  brush.fillStyle = '#0b0d12b8';
  brush.fillRect(0, 0, left, height);
  brush.fillRect(right, 0, width - right, height);

  const fade = (time: number) => Math.min(at(time), right - left);
  drawEnvelope(brush, left, right, fade(def.fadeIn), fade(def.fadeOut), height);
  if (def.loop && def.loopFade > 0) {
    const seam = at(Math.min(def.loopFade, (to - from) / 2));
    brush.fillStyle = '#f5a52433';
    brush.fillRect(left, 0, seam, height);
    brush.fillRect(right - seam, 0, seam, height);
  }
  brush.fillStyle = LINE;
  brush.fillRect(left, 0, 2, height);
  brush.fillRect(right - 2, 0, 2, height);
}

/** How the volume comes and goes. */
export function drawEnvelope(
  brush: CanvasRenderingContext2D,
  left: number,
  right: number,
  fadeIn: number,
  fadeOut: number,
  height: number,
): void {
  brush.strokeStyle = '#f5a524';
  brush.lineWidth = 1.5;
  brush.beginPath();
  brush.moveTo(left, height - 3);
  brush.lineTo(left + fadeIn, 5);
  brush.lineTo(Math.max(left + fadeIn, right - fadeOut), 5);
  brush.lineTo(right, height - 3);
  brush.stroke();
}
