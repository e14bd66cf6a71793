import type { WebGLRenderer } from 'three';
import { clamp } from '../sim/math';
import type { VehicleState, VehicleTable } from '../sim/types';
import { entryOf } from '../sim/world';
import { fmt2, fmtPhase } from '../ui/format';
import type { Toast } from '../ui/toast';
import { mountView } from '../ui/view';
import styles from './hud.module.css';
import type { Settings } from './settings';

type Grade = 'good' | 'middling' | 'bad';

export interface HudEnv {
  settings: Settings;
  renderer: WebGLRenderer;
  playing(): boolean;
  toast: Toast;
}

/** The core's own signs over the game: safe zone, frame rate and ping, fuel. */
export interface Hud {
  /** The box in the top left corner, shown from the welcome on. */
  readonly box: HTMLElement;
  /** Applies the display switches of the settings. */
  applyDisplay(): void;
  showZone(text: string | null): void;
  showPing(ms: number): void;
  /** Counts a frame, and follows the window to another display; `dayPhase`: the clock beside the frame rate. */
  countFrame(now: number, dayPhase: number | null): void;
  showFuel(vehicle: VehicleState | null, kinds: VehicleTable | null): void;
}

export function createHud({ settings, renderer, playing, toast }: HudEnv): Hud {
  const badge = mountView('zone', 'hud');
  badge.root.classList.add(styles.badge);

  const line = mountView('performance', 'hud');
  line.root.classList.add(styles.performance);
  const fps = addValue(line.root, 'FPS -');
  const ping = addValue(line.root, 'Ping -');

  const box = mountView('hudbox', 'hud');
  box.root.classList.add(styles.box);
  const fuel = document.createElement('div');
  const fuelLevel = document.createElement('b');
  fuel.className = styles.fuel;
  fuel.hidden = true;
  fuel.append(fuelLevel);
  box.root.append(fuel);

  let pixelRatio = devicePixelRatio;
  let frames = 0;
  let countedSince = 0;
  let fuelWarning = 0;
  /** Hundredths of a litre. */
  let fuelShown = -1;

  function applyDisplay() {
    document.body.classList.toggle('hidehud', settings.hideHud);
    document.body.classList.toggle('nokeyhints', !settings.showKeyHints);
    fps.hidden = !settings.showFps;
    ping.hidden = !settings.showPing;
    if (playing()) box.show();
    if (playing() && (settings.showFps || settings.showPing)) line.show();
    else line.hide();
    renderer.setPixelRatio(settings.hiRes ? devicePixelRatio : 1);
    renderer.setSize(innerWidth, innerHeight);
  }

  /** The window may move to another display, and the page be zoomed: the browser doesn't tell of every change. */
  function followDisplay() {
    if (devicePixelRatio === pixelRatio) return;
    pixelRatio = devicePixelRatio;
    applyDisplay();
    // Whatever else is drawn in the display's own pixels is drawn anew, as for another size.
    dispatchEvent(new Event('resize'));
  }

  function countFrame(now: number, dayPhase: number | null) {
    frames++;
    const elapsed = now - countedSince;
    if (elapsed < 500) return;
    if (countedSince) {
      const rate = Math.round((frames * 1000) / elapsed);
      const clock = dayPhase === null ? '' : ` · ${fmtPhase(dayPhase)}`;
      write(fps, `FPS ${rate}${clock}`, rate >= 55 ? 'good' : rate >= 30 ? 'middling' : 'bad');
    }
    countedSince = now;
    frames = 0;
    followDisplay();
  }

  function showFuel(vehicle: VehicleState | null, kinds: VehicleTable | null) {
    const entry = vehicle && (entryOf(kinds, vehicle.kind) ?? entryOf(kinds, 'bike'));
    const tank = entry?.tank ?? 0;
    const litres = vehicle?.fuel;
    if (!(tank > 0) || typeof litres !== 'number') {
      if (!fuel.hidden) fuel.hidden = true;
      fuelWarning = 0;
      fuelShown = -1;
      return;
    }
    const share = clamp(litres / tank, 0, 1);
    const hundredths = Math.round(litres * 100);
    if (hundredths !== fuelShown) {
      fuelShown = hundredths;
      fuel.hidden = false;
      fuel.title = `Tank ${fmt2(litres)} / ${tank} L`;
      fuelLevel.style.width = `${share * 100}%`;
      fuelLevel.style.background = share <= 0.15 ? '#e5484d' : '#f2c14e';
    }
    if (litres <= 0 && fuelWarning < 2) {
      fuelWarning = 2;
      toast('Tank leer – du brauchst eine Zapfsäule');
    } else if (share <= 0.15 && fuelWarning < 1) {
      fuelWarning = 1;
      toast('Tank fast leer');
    } else if (share > 0.2) fuelWarning = 0;
  }

  return {
    box: box.root,
    applyDisplay,
    countFrame,
    showFuel,
    showZone(text) {
      badge.root.textContent = text;
      if (text) badge.show();
      else badge.hide();
    },
    showPing: (ms) => write(ping, `Ping ${ms} ms`, ms < 60 ? 'good' : ms < 120 ? 'middling' : 'bad'),
  };
}

function addValue(parent: HTMLElement, text: string): HTMLElement {
  const value = document.createElement('span');
  value.textContent = text;
  parent.append(value);
  return value;
}

function write(element: HTMLElement, text: string, grade: Grade) {
  element.textContent = text;
  element.dataset.grade = grade;
}
