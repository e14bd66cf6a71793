import type { Toast } from '../ui/toast';
import { createMedicineBar } from './medicineBar';
import { createOverloadLine } from './overloadLine';
import { createQuickSlot, type QuickSlotEnv } from './quickSlot';

export interface HudSignsEnv extends QuickSlotEnv {
  /** The box in the top left corner. */
  box: HTMLElement;
  toast: Toast;
}

export type HudSigns = ReturnType<typeof createHudSigns>;

/** What the server tells about load and healing, in the corners of the game. */
export function createHudSigns({ box, toast, ...env }: HudSignsEnv) {
  return { ...createOverloadLine(box), ...createQuickSlot(env), ...createMedicineBar(toast) };
}
