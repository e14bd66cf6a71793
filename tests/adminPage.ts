import { PerspectiveCamera } from 'three';
import '../app/game/ui/page.css';
import { createCctv } from '../app/game/admin/moderation/cctv/cctvClient';
import { createCctvTab } from '../app/game/admin/moderation/cctv/cctvTab';
import { createModerationWindow } from '../app/game/admin/moderation/moderationWindow';
import { createModPanel } from '../app/game/admin/moderation/panel';
import { createNpcPanel } from '../app/game/admin/npcs/npcPanel';
import { createRights } from '../app/game/admin/rights';
import { createSoundEditor } from '../app/game/admin/sounds/soundPanel';
import { CATALOG } from '../app/game/audio/catalog';
import { SoundManager } from '../app/game/audio/SoundManager';
import { createServerSounds } from '../app/game/audio/serverSounds';
import { createWindows } from '../app/game/core/windows';
import { createLootTypes, readItemTypes } from '../app/game/items/itemTypes';
import { watchFit } from '../app/game/ui/fit';
import type { Message } from '../app/game/wire';
import type { DayNight } from '../app/game/world/daylight';
import type { Weather } from '../app/game/world/weather';

/** The administrators' panels against a real server, without the city. Answers when they can be opened. */
export async function login(url: string, name: string) {
  watchFit();
  const socket = new WebSocket(url);
  await new Promise((open) => socket.addEventListener('open', open));
  const send = (message: Message) => {
    socket.send(JSON.stringify(message));
    return true;
  };
  const rights = createRights();
  const overlay = { set() {}, clear() {} };
  const types = createLootTypes();
  let ownId = 0;
  const npcs = createNpcPanel({
    ...{ send, draft: () => '', squadViz: overlay, pedViz: overlay },
    species: [{ key: 'wolf', name: 'Wolf' }],
    online: () => true,
    itemTypes: () => new Map(),
    pictureOf: () => null,
    onPictures() {},
    npcSkins: () => [],
    visibleCount: () => 0,
    requestClose() {},
  });
  const world = createModPanel({
    ...{ send, rights, types },
    ownId: () => ownId,
    icons: { iconEl: () => null as never, onPictures: () => () => {} },
    day: { dayCfg: null, dayPhaseNow: () => null } as unknown as DayNight,
    weather: { wxTypes: new Map([['clear', { name: 'Clear' }]]), setWeather() {} } as unknown as Weather,
    cctv(desk) {
      const picture = { take: async () => {}, jpeg: async () => null, release() {} };
      const cctv = createCctv({
        ...{ send, picture, sendBin: () => true, startTimer: () => () => {}, clock: () => 0 },
        ...{ note: desk.note, changed: desk.redraw },
      });
      const canvas = document.createElement('canvas');
      // It looks along -z.
      return createCctvTab(desk, { cctv, canvas, camera: new PerspectiveCamera(), serverHttp: () => '' });
    },
    requestClose() {},
  });
  const Sound = new SoundManager();
  const { applySounds, getServerSounds, onSoundsChanged } = createServerSounds({
    applyOverrides: (stored) => Sound.applyOverrides(stored),
  });
  const sounds = createSoundEditor({
    ...{ Sound, builtin: CATALOG, send, draft: () => '', getServerSounds },
    online: () => true,
    requestClose() {},
  });
  onSoundsChanged(sounds.onSoundsChanged);
  const moderation = createModerationWindow({ input: createWindows(() => {}), rights, send });
  const hears: Record<string, (message: Message) => void> = {
    mob: npcs.onMessage,
    lb: npcs.onMessage,
    pp: world.onMessage,
    cctv: world.onMessage,
    mod: moderation.onMod,
    snd: sounds.onMessage,
    sounds: (message) => applySounds(message.sounds),
    itemtypes: ({ list }) => types.setLootTypes(readItemTypes(list)),
  };
  const welcome = new Promise<void>((ready) => {
    socket.addEventListener('message', ({ data }) => {
      if (typeof data !== 'string') return;
      const message = JSON.parse(data) as Message;
      hears[message.t]?.(message);
      if (message.t !== 'welcome') return;
      ownId = Number(message.id);
      rights.setModInfo(message.mod);
      ready();
    });
  });
  send({ t: 'auth', name, pass: 'test' });
  await welcome;
  return {
    ...{ npcs: npcs.setOpen, world: world.setOpen },
    ...{ sounds: sounds.setOpen, moderation: moderation.setMod },
  };
}
