import type { AdminTool } from '../admin/admin';
import { createBuilder } from '../admin/builder/builder';
import { createModeration } from '../admin/moderation/moderation';
import { createPanelTool } from '../admin/panelTool';
import { CATALOG } from '../audio/catalog';
import type { Game } from './game';

/** Every tool of moderators and administrators, fetched with the first right. A new one is one entry here. */
export function createAdminTools(game: Game): readonly AdminTool[] {
  const { connection, input, loading, session, sound, sounds, windows } = game;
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
    draft: 'muralyx.draft.sound',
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
    isOnline: () => connection.open,
    send: connection.send,
    canvas: game.renderer.domElement,
    pointer: game.look.pointer,
    own: game.predictor.state,
    itemTypes: () => game.lootTypes.lootTypesAll,
  });

  const modelEditor = createPanelTool(panelEnv, {
    name: 'modelEditor',
    key: 'F4',
    message: 'md',
    draft: 'muralyx.draft.model',
    async load(host) {
      const [{ createModelEditor }, { createBuiltIns }] = await Promise.all([
        import('../admin/models/modelEditor'),
        import('../admin/models/builtIns'),
      ]);
      return createModelEditor({
        send: connection.send,
        online: () => connection.open,
        catalog: createBuiltIns(() => game.sim.COL),
        ...host,
      });
    },
  });

  return [soundPanel, modelEditor, moderation, builder];
}
