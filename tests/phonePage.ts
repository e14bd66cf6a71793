/*
 * Puts the phone with its apps into an empty page and connects it to the server by a socket, with
 * fixed answers for what the rest of the game would supply. Messages are handed out by their type:
 * inventory and money update two variables that the phone reads through callbacks, while bank and
 * network messages go straight to their apps.
 */
import '../app/game/ui/page.css';
import { createWindows } from '../app/game/core/windows';
import { createPhoneWithApps } from '../app/game/phone/phoneWithApps';
import { createToast } from '../app/game/ui/toast';
import type { Message } from '../app/game/wire';

/** The phone against a real server, over a white surface in place of the city. Answers when it can be taken out. */
export async function login(url: string, name: string): Promise<void> {
  const city = document.createElement('canvas');
  const brush = city.getContext('2d')!;
  brush.fillStyle = '#fff';
  brush.fillRect(0, 0, city.width, city.height);
  city.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%';
  document.body.append(city);

  const socket = new WebSocket(url);
  // A socket that is still connecting throws when something is sent.
  await new Promise((open) => socket.addEventListener('open', open));
  const send = (message: Message) => {
    socket.send(JSON.stringify(message));
    return true;
  };
  let items: { id: number; code: string; qty: number; slot: string | null }[] = [];
  let cash = 0;
  const { phone, vault, tagfeed, takePicture } = createPhoneWithApps({
    input: createWindows(() => {}),
    send,
    toast: createToast({ id: 'toast', ms: 2200, place: 'low' }),
    playing: () => true,
    openKey: () => 'ArrowUp',
    capturing: () => false,
    flying: () => false,
    dayPhase: () => null,
    own: { x: 0, z: 0 },
    aim: { angle: 0 },
    cash: () => cash,
    name: () => name,
    volume: () => 0,
    tagfeed: {
      // Only the first match is replaced, so ws becomes http and wss becomes https.
      imgBase: () => url.replace('ws', 'http'),
      getItems: () =>
        items
          .filter(({ code, slot }) => !slot && code !== 'cash')
          .map((item) => ({ ...item, name: item.code })),
      getIcon: () => 'data:,',
      stickers: () => ({ icon: () => null, onMsg: async () => 0, err: () => '' }),
    },
  });
  const routes: Record<string, (message: Message) => void> = {
    inv(message) {
      items = message.items as typeof items;
      phone.setEquipped(items.some(({ slot }) => slot === 'device'));
    },
    money(message) {
      cash = Number(message.money);
    },
    bank: vault.onMsg,
    tf: tagfeed.onMsg,
  };
  socket.addEventListener('message', ({ data }) => {
    // Binary frames are no JSON and are passed over.
    if (typeof data !== 'string') return;
    const message = JSON.parse(data) as Message;
    // Types without a route are ignored, and names that every object inherits don't count as
    // routes.
    if (Object.hasOwn(routes, message.t)) routes[message.t](message);
  });
  const frame = () => {
    takePicture(city);
    requestAnimationFrame(frame);
  };
  frame();
  // Sent after the listener is in place, so the inventory that equips the phone can't be missed.
  send({ t: 'auth', mode: 'login', name, pass: 'test' });
  while (!phone.isEquipped) await new Promise(requestAnimationFrame);
}
