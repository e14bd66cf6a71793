import type { Camera } from 'three';
import type { Graffiti } from '../graffiti/graffiti';
import type { Send } from '../wire';

/** How far away graffiti can be reported, m. */
const REACH = 30;

export interface ReportGraffitiEnv {
  camera: Camera;
  graffiti: Pick<Graffiti, 'pick'>;
  send: Send;
  isOnline(): boolean;
  say(text: string, ok: boolean): void;
}

/** Reports what is painted on the wall at the centre of the screen. */
export function reportGraffiti({ camera, graffiti, send, isOnline, say }: ReportGraffitiEnv): void {
  if (!isOnline()) {
    say('Not connected to the server', false);
    return;
  }
  const hit = graffiti.pick(camera, { x: 0, y: 0 }, REACH);
  if (hit) send({ t: 'gfx_report', sid: hit.sid, u: hit.u, v: hit.v });
  else say('Aim at the graffiti with your crosshair before opening the menu, then try again.', false);
}
