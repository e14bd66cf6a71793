import { clamp } from '../sim/math';
import type { InputClaims } from '../ui/claims';
import { fmtPhase } from '../ui/format';
import type { Toast } from '../ui/toast';
import type { Send } from '../wire';
import type { Grab } from './camera';
import { createPhone, type Phone } from './phone';
import { browserDisk } from './photoStore';
import { createTagfeed, type Tagfeed, type TagfeedEnv } from './tagfeed/tagfeed';
import { createVault, type Vault } from './vaultApp';

export interface PhoneWithAppsEnv {
  input: InputClaims & { readonly pointerTaken: boolean };
  send: Send;
  toast: Toast;
  playing(): boolean;
  /** The code of the key that takes the phone out. */
  openKey(): string;
  /** A key is being chosen for an action. */
  capturing(): boolean;
  /** The arrow keys steer what the player sits in. */
  flying(): boolean;
  /** Phase of the day; none before the server has told it. */
  dayPhase(): number | null;
  own: Readonly<{ x: number; z: number }>;
  aim: Readonly<{ angle: number }>;
  /** Dollars in the pocket. */
  cash(): number;
  name(): string;
  /** Master volume, 0 .. 1. */
  volume(): number;
  /** What the social network needs besides. */
  tagfeed: Omit<TagfeedEnv, 'send' | 'onNote'>;
}

export interface PhoneWithApps {
  phone: Phone;
  vault: Vault;
  tagfeed: Tagfeed;
  /** In every frame, when the picture is drawn and the hand isn't yet. */
  takePicture(surface: HTMLCanvasElement): void;
}

/** The phone in the pocket with everything that runs on it. */
export function createPhoneWithApps(env: PhoneWithAppsEnv): PhoneWithApps {
  const { input, own, aim } = env;
  let taker: Parameters<Grab>[0] | undefined;

  const phone = createPhone({
    input,
    disk: browserDisk(),
    openKey: env.openKey,
    canOpen: () => env.playing() && !env.capturing() && !input.pointerTaken && !env.flying(),
    getContext: () => ({
      time: fmtPhase(env.dayPhase() ?? 0.5),
      x: own.x,
      z: own.z,
      heading: headingOf(aim.angle),
      money: env.cash(),
      name: env.name() || 'Player',
    }),
    grab(take) {
      taker = take;
    },
    volume: () => clamp(env.volume(), 0, 1) ** 2,
  });
  const vault = createVault({ send: env.send, onNote: env.toast });
  const tagfeed = createTagfeed({ ...env.tagfeed, send: env.send, onNote: env.toast });
  phone.registerApp(tagfeed.app);
  phone.registerApp(vault.app);

  return {
    phone,
    vault,
    tagfeed,
    takePicture(surface) {
      if (!taker) return;
      const take = taker;
      taker = undefined;
      take(surface);
    },
  };
}

/** Degrees on a map with north at the top, from the game's aim: 0 towards +z, turning to +x. */
export function headingOf(aim: number): number {
  return ((Math.atan2(Math.sin(aim), -Math.cos(aim)) * 180) / Math.PI + 360) % 360;
}
