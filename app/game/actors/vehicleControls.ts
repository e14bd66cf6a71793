import type { WorldLabel } from '../core/worldLabel';
import type { MoveState, VehicleRow } from '../sim/types';
import { type ActionKeys, isHeldBeside } from '../ui/keys';
import type { Send } from '../wire';
import { createMountSearch, type MountEnv } from './mountTarget';

export interface VehicleControlsEnv extends MountEnv {
  keys: ActionKeys;
  own: Readonly<Pick<MoveState, 'vh'>>;
  label: Pick<WorldLabel, 'show' | 'hide'>;
  /** The flashlight in the pocket. */
  phone: { readonly isEquipped: boolean; readonly isLight: boolean; toggleLight(): void };
  send: Send;
  /** Shows a short hint in the middle of the screen. */
  say(text: string): void;
}

export interface VehicleControls {
  /** The vehicle that the vehicle key gets on. */
  readonly vehNear: VehicleRow | null;
  /** Once per frame: looks for a vehicle in reach and shows what the key does. */
  updateMount(): void;
}

/** The keys that get on and off and switch lights, and the hint over the vehicle in reach. */
export function createVehicleControls(env: VehicleControlsEnv): VehicleControls {
  const { sim, figures, keys, own, label, phone, send, say } = env;
  const findMount = createMountSearch(env);
  let vehNear: VehicleRow | null = null;

  keys.onAction('vehicle', (event) => {
    if (isHeldBeside(event, 'Shift')) return;
    if (own.vh) send({ t: 'veh', a: 'dismount' });
    else if (vehNear) send({ t: 'veh', a: 'mount', id: vehNear.id });
  });

  keys.onAction('light', () => {
    if (own.vh) {
      send({ t: 'veh', a: 'light' });
      return;
    }
    if (!phone.isEquipped) {
      say('No phone equipped');
      return;
    }
    phone.toggleLight();
    say(phone.isLight ? 'Flashlight on' : 'Flashlight off');
  });

  function hintFor({ h, d }: VehicleRow): string {
    if (h != null && h <= 0) return 'Broken – repair kit needed';
    return `${keys.label('vehicle')} · ${d ? 'Ride along' : 'Enter'}`;
  }

  return {
    get vehNear() {
      return vehNear;
    },
    updateMount() {
      const me = figures.get(env.ownId() ?? Number.NaN)?.group.position;
      vehNear = me && !own.vh ? findMount(me) : null;
      if (!vehNear) {
        label.hide();
        return;
      }
      const { k, x, z, d } = vehNear;
      const ground = figures.get(d ?? Number.NaN)?.group.position.y ?? sim.terrain.height(x, z);
      label.show(hintFor(vehNear), x, ground + (k === 'heli' ? 3.2 : 1.3), z);
    },
  };
}
