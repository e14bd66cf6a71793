import type { Object3D } from 'three';
import type { AdminTool } from '../admin/admin';
import { createBuilder } from '../admin/builder/builder';
import type { Cctv } from '../admin/moderation/cctv/cctvClient';
import { createModeration } from '../admin/moderation/moderation';
import { startPerfProbe } from '../admin/moderation/perfProbe';
import { createNpcConsole } from '../admin/npcs/npcConsole';
import { createPanelTool } from '../admin/panelTool';
import { CATALOG } from '../audio/catalog';
import { RIGS } from '../npc/rigs';
import { PaintSurface } from '../paint/wall/PaintSurface';
import type { Game } from './game';

const SPECIES_NAMES = new Map([
  ['wolf', 'Wolf'],
  ['bear', 'Bär'],
]);

/** Every tool of moderators and administrators, fetched with the first right. A new one is one entry here. */
export function createAdminTools(game: Game): readonly AdminTool[] {
  const { connection, input, loading, session, sound, sounds, windows } = game;
  /** Another player may log in next in this window. */
  const ownDraft = (name: string) => () => `${name}.${session.myName}`;
  const lootDraft = ownDraft('muralyx.draft.lootBuilder');
  const panelEnv = {
    windows,
    keys: input,
    rights: game.admin.rights,
    playing: () => session.playing,
    loading: () => loading.waiting,
  };

  const soundPanel = createPanelTool(panelEnv, {
    name: 'soundPanel',
    key: 'F5',
    message: 'snd',
    draft: ownDraft('muralyx.draft.sound'),
    async load(host) {
      const { createSoundEditor } = await import('../admin/sounds/soundPanel');
      const panel = createSoundEditor({
        Sound: sound,
        builtin: CATALOG,
        send: connection.send,
        online: () => connection.open,
        getServerSounds: sounds.getServerSounds,
        ...host,
      });
      sounds.onSoundsChanged(panel.onSoundsChanged);
      return panel;
    },
  });

  /** Where the NPC panel draws into the world, once it was opened. */
  let aids: readonly Object3D[] = [];
  const npcPanel = createPanelTool(panelEnv, {
    name: 'npcPanel',
    key: 'F6',
    message: 'mob',
    follows: ['lb'],
    draft: ownDraft('muralyx.draft.loot'),
    adopts: lootDraft,
    async load(host) {
      const [{ createNpcPanel }, { createSquadViz }] = await Promise.all([
        import('../admin/npcs/npcPanel'),
        import('../admin/npcs/squadViz'),
      ]);
      const world = { scene: game.scene, terrainH: game.terrain.height };
      const [squadViz, pedViz] = [createSquadViz(world), createSquadViz(world)];
      aids = [squadViz.root, pedViz.root];
      const { rights } = game.admin;
      rights.onChange(() => {
        if (rights.isAdmin()) return;
        squadViz.clear();
        pedViz.clear();
      });
      return createNpcPanel({
        squadViz,
        pedViz,
        send: connection.send,
        online: () => connection.open,
        species: [...RIGS.keys()].map((key) => ({ key, name: SPECIES_NAMES.get(key) ?? key })),
        itemTypes: () => game.lootTypes.lootTypesAll,
        pictureOf: game.icons.itemIcon,
        onPictures: game.icons.onPictures,
        npcSkins: () =>
          [...game.models.customModels.character]
            .filter(([code]) => code !== 'default')
            .map(([code, { name }]) => ({ code, name: name || code }))
            .sort((a, b) => a.name.localeCompare(b.name)),
        visibleCount: game.creatures.count,
        ...host,
      });
    },
  });

  const moderation = createModeration({
    windows,
    keys: input,
    rights: game.admin.rights,
    camera: game.camera,
    graffiti: game.graffiti,
    toast: game.toast,
    send: connection.send,
    playing: () => session.playing,
    setButton: game.menu.setModeration,
  });

  const builder = createBuilder({
    ...game,
    rights: game.admin.rights,
    playing: () => session.playing,
    lootDraft,
    isOnline: () => connection.open,
    send: connection.send,
    canvas: game.renderer.domElement,
    mapIndex: game.maps.index,
    pointer: game.look.pointer,
    own: game.predictor.state,
    itemTypes: () => game.lootTypes.lootTypesAll,
  });

  const modelEditor = createPanelTool(panelEnv, {
    name: 'modelEditor',
    key: 'F4',
    message: 'md',
    follows: ['models', 'itemtypes'],
    draft: ownDraft('muralyx.draft.model'),
    async load(host) {
      const [{ createModelEditor }, { createBuiltIns }] = await Promise.all([
        import('../admin/models/modelEditor'),
        import('../admin/models/builtIns'),
      ]);
      return createModelEditor({
        send: connection.send,
        isPlaced: (kind) => [...game.maps.index.mapObjs.values()].some(({ k }) => k === kind),
        online: () => connection.open,
        catalog: createBuiltIns(() => game.sim.COL),
        ...host,
      });
    },
  });

  let cctv: Cctv | undefined;
  const modPanel = createPanelTool(panelEnv, {
    name: 'modPanel',
    key: 'F1',
    message: 'pp',
    follows: ['cctv', 'day', 'weather', 'events', 'itemtypes'],
    async load({ requestClose }) {
      const { createModPanel, createCctvPage } = await import('../admin/moderation/panel');
      return createModPanel({
        requestClose,
        send: connection.send,
        rights: game.admin.rights,
        ownId: () => session.myId ?? 0,
        types: game.lootTypes,
        icons: game.icons,
        day: game.atmosphere.day,
        weather: game.atmosphere.weather,
        cctv(desk) {
          const page = createCctvPage(desk, {
            renderer: game.renderer,
            scene: game.scene,
            camera: game.camera,
            skyObjs: () => game.atmosphere.sky.bodies,
            aids: () => aids,
            self: () => game.figures.meshes.get(session.myId ?? 0)?.group,
            send: connection.send,
            sendBin: connection.sendBytes,
            serverHttp: () => connection.httpBase,
          });
          cctv = page.cctv;
          return page.tab;
        },
      });
    },
  });
  const monitor: AdminTool = { center: () => cctv?.center() ?? null, afterFrame: () => cctv?.tick() };

  startPerfProbe({
    renderer: game.renderer,
    scene: game.scene,
    PaintSurface,
    getWorld: () => game.city.world,
    canUse: game.admin.rights.isAdmin,
    capturing: () => input.capturing,
  });

  const npcConsole = createNpcConsole(connection.send);
  // The console hears the answers to NPC commands first, the builder those about loot lists.
  return [npcConsole, builder, soundPanel, npcPanel, modelEditor, moderation, modPanel, monitor];
}
