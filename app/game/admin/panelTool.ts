import type { Windows } from '../core/windows';
import type { WindowName } from '../ui/claims';
import { hasDraft, takeDraft } from '../ui/draft';
import { hearKeys } from '../ui/keyOrder';
import { type ActionKeys, letGo } from '../ui/keys';
import type { Message } from '../wire';
import type { AdminTool } from './admin';
import { uiConfirm } from './dialog';
import type { Rights } from './rights';

/** What the host of an editor needs of it. */
export interface EditorPanel {
  isOpen(): boolean;
  /** The open entry has changes that the server does not have. */
  isDirty(): boolean;
  setOpen(open: boolean): void;
  onMessage(message: Message): void;
  /** Goes on with work that a lost connection had cut off. */
  resume(work: unknown): void;
}

export interface PanelHost {
  draft(): string;
  /** What the panel's closing button does. */
  requestClose(): void;
}

export interface PanelToolEnv {
  windows: Windows;
  keys: ActionKeys;
  rights: Rights;
  playing(): boolean;
  /** The loading screen is up. */
  loading(): boolean;
}

export interface PanelToolOptions {
  name: WindowName;
  /** Opens and closes the panel. */
  key: string;
  /** Type of its messages. */
  message: string;
  /** Types of messages to others that it hears as well. */
  follows?: readonly string[];
  /** Where the player's work lies that a lost connection had cut off; none: it keeps no work. */
  draft?(): string;
  /** Where another window keeps work that this panel goes on with. */
  adopts?(): string;
  /** Fetches and makes the panel, at its first opening. */
  load(host: PanelHost): Promise<EditorPanel>;
}

/** Nobody has read a question sooner: such a press was meant for the game. */
const READING_MS = 700;

/** An editor that covers the game: its key, its hold on the input, and the question about unsaved work. */
export function createPanelTool(env: PanelToolEnv, options: PanelToolOptions): AdminTool {
  const { windows, rights } = env;
  const { name, key, message, follows = [], draft = () => '', adopts } = options;
  const claim = windows.window(name, 'all', tryClose);
  let loading: Promise<EditorPanel> | undefined;
  let panel: EditorPanel | undefined;
  let asking = false;
  let offered = false;
  /** Where the work lies that the player goes on with as soon as the panel can open. */
  let wanted: string | undefined;

  async function open(): Promise<void> {
    loading ??= options.load({ draft, requestClose: tryClose });
    // A failed download can be tried again.
    loading.catch(() => {
      loading = undefined;
    });
    panel = await loading;
    if (panel.isOpen() || !env.playing() || !rights.isAdmin() || (windows.menuOpen && !claim.held)) return;
    windows.close('builder');
    claim.take();
    panel.setOpen(true);
    if (wanted) panel.resume(takeDraft(wanted));
    wanted = undefined;
  }

  async function tryClose() {
    if (!panel?.isOpen() || asking) return;
    // What is being written counts.
    letGo();
    if (panel.isDirty()) {
      asking = true;
      const discard = { title: 'Änderungen verwerfen', okText: 'Verwerfen', danger: true };
      const agreed = await uiConfirm('Ungespeicherte Änderungen verwerfen?', discard);
      asking = false;
      if (!agreed) return;
    }
    panel.setOpen(false);
    claim.release();
  }

  async function offerDraft(kept: string) {
    const question = 'Deine letzten Änderungen sind noch nicht gespeichert. Weiterarbeiten?';
    const answers = { title: 'Ungespeicherte Arbeit', okText: 'Weiterarbeiten', cancelText: 'Verwerfen' };
    // The mouse may already belong to the game.
    claim.take();
    let agreed: boolean;
    let asked: number;
    do {
      asked = performance.now();
      agreed = await uiConfirm(question, { ...answers, mustAnswer: true });
    } while (!agreed && performance.now() - asked < READING_MS);
    if (agreed) wanted = kept;
    else takeDraft(kept);
    try {
      if (agreed) await open();
    } finally {
      // Until now nothing else could open. Where the panel could not, the work waits for its next opening.
      if (!panel?.isOpen()) claim.release();
    }
  }

  env.keys.onKey(
    key,
    () => {
      if (!claim.held && !windows.menuOpen && rights.isAdmin()) open();
    },
    { inWindows: true },
  );
  // Also while the administrator is writing into one of its fields.
  hearKeys('window', (event) => {
    if (event.type !== 'keydown' || event.code !== key || !claim.held) return false;
    event.preventDefault();
    if (!event.repeat) tryClose();
    return true;
  });

  return {
    messages: Object.fromEntries(
      [message, ...follows].map((type) => [type, (heard: Message) => panel?.onMessage(heard)]),
    ),
    update() {
      if (offered || env.loading() || windows.menuOpen || !rights.isAdmin()) return;
      offered = true;
      // A second one waits for the next login. The own one comes first: what is unsaved then takes its place.
      const kept = [draft(), adopts?.()].find((place) => place && hasDraft(place));
      if (kept) offerDraft(kept);
    },
  };
}
