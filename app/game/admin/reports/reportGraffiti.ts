import type { Camera } from 'three';
import type { Graffiti } from '../../graffiti/graffiti';
import type { Send } from '../../wire';

/** How far away graffiti can be reported, m. */
const REACH = 30;
/** How long the menu shows why nothing was sent, ms. */
const OFFLINE_MS = 5000;
const NO_WALL_MS = 6000;

export interface ReportGraffitiEnv {
  camera: Camera;
  graffiti: Pick<Graffiti, 'pick' | 'reportSize'>;
  send: Send;
  isOnline(): boolean;
  /** Tells in the menu, under the button. */
  say(text: string, ok: boolean, ms: number): void;
}

/** Reports what is painted on the wall at the centre of the screen. */
export function reportGraffiti({ camera, graffiti, send, isOnline, say }: ReportGraffitiEnv): void {
  if (!isOnline()) {
    say('Not connected to the server', false, OFFLINE_MS);
    return;
  }
  const hit = graffiti.pick(camera, { x: 0, y: 0 }, REACH);
  if (!hit) {
    say(
      'Aim at the graffiti with your crosshair before opening the menu, then try again.',
      false,
      NO_WALL_MS,
    );
    return;
  }
  graffiti.reportSize(hit.sid);
  send({ t: 'gfx_report', sid: hit.sid, u: hit.u, v: hit.v });
}
