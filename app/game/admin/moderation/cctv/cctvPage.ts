import type { Send, SendBytes } from '../../../wire';
import type { PanelDesk, PanelTab } from '../panel/panelTab';
import { startTimer } from './backgroundTimer';
import { type Cctv, createCctv } from './cctvClient';
import { type CctvPictureEnv, createCctvPicture } from './cctvPicture';
import { createCctvTab } from './cctvTab';

export interface CctvPageEnv extends CctvPictureEnv {
  send: Send;
  sendBin: SendBytes;
  /** The server's address over HTTP. */
  serverHttp(): string;
}

/** The cameras of the city with their page of the Mod Panel. */
export function createCctvPage(desk: PanelDesk, env: CctvPageEnv): { cctv: Cctv; tab: PanelTab } {
  const picture = createCctvPicture(env);
  const cctv = createCctv({
    picture,
    startTimer,
    send: env.send,
    sendBin: env.sendBin,
    clock: () => performance.now(),
    note: desk.note,
    changed: desk.redraw,
  });
  return { cctv, tab: createCctvTab(desk, { ...env, cctv, canvas: picture.canvas }) };
}
