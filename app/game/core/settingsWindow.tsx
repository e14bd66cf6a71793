import type { ComponentChildren } from 'preact';
import type { GameApp, WindowMode } from '../../bridges';
import { clamp } from '../sim/math';
import type { InputClaims } from '../ui/claims';
import { Button, Select, type SelectProps, Slider, Switch } from '../ui/controls';
import { type Action, REACH_KEY, USED_ACTIONS } from '../ui/keys';
import { SideTabs } from '../ui/sideTabs';
import { mountView } from '../ui/view';
import { WindowFrame } from '../ui/windowFrame';
import { type Bindings, INVENTORY_KEY, isBound, movedKey, PHONE_KEY } from './bindings';
import { defaultSettings, FOV_MAX, FOV_MIN, type Settings, SPRAY_DIST_MAX, saveSettings } from './settings';
import styles from './settingsWindow.module.css';

export interface SettingsWindowEnv {
  settings: Settings;
  bindings: Bindings;
  input: InputClaims;
  /** The shell's window; none outside the shell. */
  shell: Pick<GameApp, 'getWindow' | 'setWindow' | 'onWindow'> | null;
  /** The hand that paints. */
  hand: { setArmReach(on: boolean): void; setMinDist(metres: number): void };
  volume: { syncMute(): void; shotSound(): void };
  rights: { isAdmin(): boolean; canMt(): boolean; onChange(listener: () => void): void };
  applyDisplay(): void;
  clearCrouch(): void;
  /** The largest view factor the server allows. */
  viewMax(): number;
  sendView(): void;
}

export interface SettingsWindow {
  setSettings(open: boolean): void;
}

type Tab = 'General' | 'Display' | 'Controls' | 'Audio';
type SwitchName = { [Name in keyof Settings]: Settings[Name] extends boolean ? Name : never }[keyof Settings];

const TABS: readonly Tab[] = ['General', 'Display', 'Controls', 'Audio'];
const WIN_DEFAULT: WindowMode = { mode: 'windowed', width: 1280, height: 720 };
const WINDOW_MODES = [
  ['windowed', 'Windowed'],
  ['maximized', 'Maximized'],
  ['fullscreen', 'Fullscreen'],
] as const;
/** A size that is not among them leaves the list without a selection. */
const WINDOW_SIZES: readonly (readonly [string, string])[] = [
  ['1280x720', '1280 × 720'],
  ['1600x900', '1600 × 900'],
  ['1920x1080', '1920 × 1080'],
  ['2560x1440', '2560 × 1440'],
];
const WEATHER_DETAILS = [
  ['low', 'Low'],
  ['mid', 'Medium'],
  ['high', 'High'],
] as const;

type Key = { action: Action } | { fixed: string } | string;

/** The Controls tab from top to bottom; what isn't the key of an action can't be changed. */
const KEYS: readonly (readonly [string, Key])[] = [
  ['Forward / Up', { action: 'up' }],
  ['Backward / Down', { action: 'down' }],
  ['Left', { action: 'left' }],
  ['Right', { action: 'right' }],
  ['Sprint', { action: 'sprint' }],
  ['Jump', { action: 'jump' }],
  ['Crouch', { action: 'crouch' }],
  ['Switch cap', { fixed: 'KeyC' }],
  ['Roller', { fixed: 'KeyR' }],
  ['Marker', { fixed: 'KeyM' }],
  ['Loot: Take all', { action: 'lootAll' }],
  ['Climbing rope: rappel', { action: 'rope' }],
  ['Vehicle: Mount / dismount', { action: 'vehicle' }],
  ['Vehicle: Lights', { action: 'light' }],
  ['Field of view: narrower (zoom)', { action: 'zoomIn' }],
  ['Field of view: wider', { action: 'zoomOut' }],
];
const FIXED_KEYS: typeof KEYS = [
  ['Spray target', 'Mouse pointer'],
  ['Spray', 'Left click (hold)'],
  ['Select color', '1–8'],
  ['Menu', 'Esc'],
];

/** Keys of the painting hand, which go on acting when an action has them. */
const HAND_KEY = /^(Digit\d|Key[CRM]|Tab|AltLeft)$/;
const MAP_KEYS = ['NumpadAdd', 'NumpadSubtract'];
/** Each opens one of the administrators' tools. */
const ADMIN_KEY = /^F[1-6]$/;
/** Opens the moderators' tool at the wall. */
const WALL_KEY = 'KeyP';
/** They fly the helicopter. */
const ARROWS = ['ArrowUp', 'ArrowLeft', 'ArrowDown', 'ArrowRight'];

/** Every control takes effect and is saved at once. */
export function createSettingsWindow(env: SettingsWindowEnv): SettingsWindow {
  const { settings, bindings, shell, hand, volume } = env;
  const view = mountView('settings', 'over');
  const claim = env.input.window('settings', 'all', () => setSettings(false));
  let tab: Tab = 'General';
  let winCfg = WIN_DEFAULT;

  bindings.onChange(syncSettingsUi);
  env.rights.onChange(syncSettingsUi);
  shell?.getWindow().then(showMode).catch(ignore);
  shell?.onWindow?.(showMode);

  function showMode(mode: WindowMode | null) {
    winCfg = mode ?? winCfg;
    syncSettingsUi();
  }

  function setSettings(open: boolean) {
    if (open) {
      claim.take();
      view.show();
      syncSettingsUi();
    } else {
      view.hide();
      bindings.endCapture();
      claim.release();
    }
  }

  /** Changes a field, lets `apply` carry it into the game, and saves. */
  function set<Name extends keyof Settings>(name: Name, value: Settings[Name], apply?: () => void) {
    settings[name] = value;
    saveSettings(settings);
    apply?.();
    syncSettingsUi();
  }

  function setWindow(change: Partial<WindowMode>) {
    winCfg = { ...winCfg, ...change };
    shell?.setWindow(winCfg).catch(ignore);
    syncSettingsUi();
  }

  function resetAll() {
    Object.assign(settings, defaultSettings(navigator.userAgent), { camDist: env.viewMax() });
    saveSettings(settings);
    env.sendView();
    bindings.endCapture();
    env.applyDisplay();
    applyHand();
    setWindow(WIN_DEFAULT);
  }

  function applyHand() {
    hand.setArmReach(settings.sprayArm);
    hand.setMinDist(settings.sprayDist);
  }

  const toggle = (name: SwitchName, label: string, hint: string, apply?: () => void) => (
    <Switch label={label} hint={hint} checked={settings[name]} onChange={(on) => set(name, on, apply)} />
  );

  const pages: Record<Tab, () => ComponentChildren> = {
    General: () => (
      <>
        {shell && (
          <>
            <Choice
              label="Window mode"
              hint="Fullscreen is borderless and covers the whole screen"
              options={WINDOW_MODES}
              value={winCfg.mode}
              onChange={(mode) => setWindow({ mode })}
            />
            <Choice
              label="Window size"
              hint="Only in “Windowed” mode"
              options={WINDOW_SIZES}
              value={`${winCfg.width}x${winCfg.height}`}
              disabled={winCfg.mode !== 'windowed'}
              onChange={(size) => {
                const [width, height] = size.split('x').map(Number);
                setWindow({ width, height });
              }}
            />
          </>
        )}
        <Slider
          label="Field of view (FOV)"
          hint={`Smaller = closer / tunnel vision, larger = more of the surroundings visible (also via ${bindings.label('zoomIn')} / ${bindings.label('zoomOut')}, keys under Controls)`}
          text={`${settings.fov}°`}
          value={settings.fov}
          min={FOV_MIN}
          max={FOV_MAX}
          step={1}
          onInput={(fov) => set('fov', clamp(Math.round(fov), FOV_MIN, FOV_MAX))}
        />
        {toggle(
          'crouchToggle',
          'Toggle crouch',
          'Press the crouch key once to crouch and again to stand up, instead of holding it. Sprinting also stands you up.',
          env.clearCrouch,
        )}
        {toggle(
          'smoothMove',
          'Smooth movement',
          'Walking accelerates and brakes smoothly. A short key press only moves you a little instead of several meters.',
        )}
        {toggle(
          'sprayArm',
          'Spray arm',
          'While spraying, your hand moves freely around the crosshair and the camera only follows near the edge of its reach. Off = the spray always comes from the center of the screen.',
          applyHand,
        )}
        <Slider
          label="Spray distance"
          hint="Minimum distance to the wall while you hold a spray can: you cannot get closer, but you can still walk along the wall. Off = no limit"
          text={settings.sprayDist > 0 ? `${Math.round(settings.sprayDist * 100)} cm` : 'Off'}
          value={Math.round(settings.sprayDist * 100)}
          min={0}
          max={SPRAY_DIST_MAX * 100}
          step={5}
          onInput={(cm) => set('sprayDist', clamp(cm / 100, 0, SPRAY_DIST_MAX), applyHand)}
        />
      </>
    ),

    Display: () => (
      <>
        {toggle('showFps', 'Show FPS', 'Frames per second, top right', env.applyDisplay)}
        {toggle('showPing', 'Show ping', 'Response time to the server in milliseconds', env.applyDisplay)}
        {toggle(
          'hideHud',
          'Hide HUD',
          'Hides the spray can / cap / slot bar with key hints, FPS/ping and pop-up hints. Controls stay visible.',
          env.applyDisplay,
        )}
        {toggle(
          'showKeyHints',
          'Key hints',
          `The list of keys (1-0 can, ${bindings.codeLabel('KeyC')} caps, ${bindings.codeLabel('KeyR')} roller, Tab empty hand ...) above the spray can bar, bottom left.`,
          env.applyDisplay,
        )}
        {toggle(
          'showMinimap',
          'Minimap & vitals',
          `Map with health and stamina bars, bottom right.${mapKeysHint()}`,
          env.applyDisplay,
        )}
        {toggle(
          'hiRes',
          'Sharp rendering',
          'Full resolution on high-resolution screens. Turning it off gives more FPS on weaker PCs.',
          env.applyDisplay,
        )}
        <p class={styles.group}>
          Weather (visibility, light, fog, lightning and sounds are part of the game and cannot be turned off)
        </p>
        <Choice
          label="Rain & snow"
          hint="Amount of drops and flakes (weather is always on). The weather itself (visibility, light, vehicle grip) stays the same."
          options={WEATHER_DETAILS}
          value={settings.wxQual}
          onChange={(detail) => set('wxQual', detail)}
        />
        {toggle('wxSway', 'Trees in the wind', 'Nearby trees and bushes sway')}
      </>
    ),

    Controls: () => (
      <>
        <p class={styles.lead}>Click a key, then press the new one. Esc cancels.</p>
        {takenKeys().map((text) => (
          <p class={styles.warning} key={text} role="status">
            {text}
          </p>
        ))}
        <div class={styles.keys}>{KEYS.map(keyRow)}</div>
        <p class={styles.group}>Fixed keys</p>
        <div class={styles.keys}>{FIXED_KEYS.map(keyRow)}</div>
      </>
    ),

    Audio: () => (
      // The range tells of its release by a change event, which the slider itself does not pass on.
      <div onChange={() => volume.shotSound()}>
        <Slider
          label="Master volume"
          hint="Applies to all game sounds"
          text={`${Math.round(settings.volume * 100)}%`}
          value={Math.round(settings.volume * 100)}
          min={0}
          max={100}
          step={5}
          onInput={(percent) => set('volume', percent / 100, volume.syncMute)}
        />
      </div>
    ),
  };

  /** Keys that mean something already: told while one is chosen, and as long as an action has them. */
  function takenKeys(): string[] {
    if (bindings.capturing) {
      const near = isBound(settings.binds, REACH_KEY)
        ? ''
        : `${bindings.codeLabel(REACH_KEY)} uses what is near, `;
      return [
        `${bindings.inventoryKey().label} opens the inventory, ${near}${bindings.phoneKey().label} takes out the phone: better take another key.`,
      ];
    }
    const told = USED_ACTIONS.flatMap((action) => {
      const change = changeOf(settings.binds[action]);
      return change ? [`${bindings.label(action)} has an action now. ${change}`] : [];
    });
    if (ARROWS.some((code) => isBound(settings.binds, code))) {
      const keys = ARROWS.map((code) => bindings.codeLabel(movedKey(settings.binds, code)));
      told.push(`The helicopter flies with ${keys.join(' ')}.`);
    }
    return told;
  }

  const mapKeysHint = () =>
    MAP_KEYS.some((code) => isBound(settings.binds, code)) ? '' : ' Numpad + / - changes the zoom.';

  /** What becomes of the fixed meaning of an action's key; nothing: it has none. */
  function changeOf(code: string): string | undefined {
    if (code === INVENTORY_KEY) return `The inventory opens with ${bindings.inventoryKey().label}.`;
    if (code === PHONE_KEY) return `The phone comes out with ${bindings.phoneKey().label}.`;
    if (code === REACH_KEY) return 'It no longer searches, talks or fuels.';
    if (MAP_KEYS.includes(code)) return 'It no longer zooms the minimap.';
    if (ADMIN_KEY.test(code) && env.rights.isAdmin()) return 'It no longer opens its admin tool.';
    if (code === WALL_KEY && env.rights.canMt()) return 'It no longer opens the Mod Tool.';
    return HAND_KEY.test(code) ? 'It still changes what you hold, too.' : undefined;
  }

  function keyRow([title, key]: (typeof KEYS)[number]) {
    if (typeof key === 'string' || 'fixed' in key) {
      return (
        <div class={styles.key} key={title}>
          {title}
          <span class={styles.fixed}>{typeof key === 'string' ? key : bindings.codeLabel(key.fixed)}</span>
        </div>
      );
    }
    const waits = bindings.capturing === key.action;
    return (
      <div class={styles.key} key={title}>
        {title}
        <button type="button" data-waits={waits} onClick={() => bindings.start(key.action)}>
          {waits ? 'Press a key…' : bindings.label(key.action)}
        </button>
      </div>
    );
  }

  function showTab(next: Tab) {
    tab = next;
    bindings.endCapture();
  }

  function syncSettingsUi() {
    if (!view.shown) return;
    view.draw(
      <WindowFrame title="Settings" width={820} height={664} onClose={() => setSettings(false)}>
        <SideTabs tabs={TABS.map((name) => [name, name] as const)} open={tab} onOpen={showTab}>
          {pages[tab]()}
        </SideTabs>
        <footer class={styles.footer}>
          <Button onClick={resetAll}>Reset to defaults</Button>
          <Button kind="main" onClick={() => setSettings(false)}>
            Done
          </Button>
        </footer>
      </WindowFrame>,
    );
  }

  return { setSettings };
}

function Choice<Value extends string>({ hint, ...select }: SelectProps<Value> & { hint: string }) {
  return (
    <label class={styles.choice}>
      <span class={styles.label}>{select.label}</span>
      <Select {...select} />
      <span class={styles.hint}>{hint}</span>
    </label>
  );
}

/** The window mode is the shell's: what it refuses stays as it is. */
function ignore() {}
