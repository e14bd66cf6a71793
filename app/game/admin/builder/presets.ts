import { isRecord } from '../../reading';
import type { Preset } from './state';

const B_PRESET_KEY = 'muralyx.builderPresets';

/** How each kind is placed on this machine; without storage, until the page goes. */
export function loadPresets(): Map<string, Preset> {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(B_PRESET_KEY) ?? '');
    const presets = Object.entries(isRecord(stored) ? stored : {});
    return new Map(presets.flatMap(([kind, preset]) => (isRecord(preset) ? [[kind, preset]] : [])));
  } catch {
    return new Map();
  }
}

export function bPresetPersist(presets: ReadonlyMap<string, Preset>): void {
  try {
    localStorage.setItem(B_PRESET_KEY, JSON.stringify(Object.fromEntries(presets)));
  } catch {
    // Full or forbidden: they last for this visit.
  }
}
