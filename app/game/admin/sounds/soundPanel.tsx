import type { SoundEntries } from '../../audio/catalog';
import type { SoundManager } from '../../audio/SoundManager';
import { Button } from '../../ui/controls';
import { guardWork } from '../../ui/draft';
import { letGo } from '../../ui/keys';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import type { Send } from '../../wire';
import { beforeInput } from '../beforeInput';
import { keepNumbers } from '../keepNumbers';
import { PanelFrame } from '../panelFrame';
import type { EditorPanel } from '../panelTool';
import { createListening, type Listening } from './listening';
import { SoundForm } from './soundForm';
import { SoundList } from './soundList';
import { createSoundSession, type SoundSession } from './soundSession';

/** How long a notice stays, ms. */
const NOTICE_MS = 5000;
/** Loads are looked at this often, ms. */
const LOOK_MS = 700;

export interface SoundPanelEnv {
  Sound: SoundManager;
  /** The built-in catalog as written. */
  builtin: SoundEntries;
  send: Send;
  online(): boolean;
  /** Name of the storage for work that a lost connection cuts off. */
  draft(): string;
  getServerSounds(): SoundEntries;
  /** Asks the host to close the panel; it asks about unsaved work first. */
  requestClose(): void;
}

/** What the form's pieces share of the panel. The values are always the latest ones. */
export interface SoundWork
  extends Omit<Listening, 'turnTo' | 'reload'>,
    Pick<SoundSession, 'def' | 'change'> {
  readonly Sound: SoundManager;
  readonly id: string;
  /** Seconds of a decoded file; null: it failed; undefined: it is loading. */
  durationOf(file: string): number | null | undefined;
  redraw(): void;
  note(text: string, ok: boolean): void;
}

/** Where administrators hear and tune every sound. What they save is heard by everybody at once. */
export function createSoundEditor(env: SoundPanelEnv): EditorPanel & Pick<SoundSession, 'onSoundsChanged'> {
  const { Sound, builtin } = env;
  const view = mountView('sndRoot', 'over');
  const notice = createNotice(redraw);
  const note = (text: string, ok: boolean, ms = NOTICE_MS) => notice.say(text, ok, ms);
  const listening = createListening({ Sound, redraw, note });
  const session = createSoundSession({ ...env, redraw, note, onOpened: listening.turnTo });
  let looking: ReturnType<typeof setInterval> | undefined;
  let isDue = false;

  function durationOf(file: string): number | null | undefined {
    const buffer = Sound.buffers.get(file);
    return buffer ? buffer.duration : buffer;
  }

  /** However many changes a frame brings, the panel is drawn once. */
  function redraw() {
    if (isDue || !view.shown) return;
    isDue = true;
    requestAnimationFrame(drawDue);
  }

  function drawDue() {
    if (!isDue) return;
    isDue = false;
    if (view.shown) draw();
  }

  function tagOf(id: string): string {
    if (session.isNew(id)) return 'Neu';
    if (!session.isStored(id)) return '';
    return builtin.has(id) ? 'Geändert' : 'Eigen';
  }

  function subtitleOf(id: string): string {
    return [
      builtin.has(id) ? 'Eingebauter Sound' : 'Eigener Sound',
      session.isStored(id) && 'in der Datenbank geändert',
      session.isNew(id) && 'noch nicht gespeichert',
    ]
      .filter(Boolean)
      .join(', ');
  }

  function Actions({ id }: { id: string }) {
    const { dirty, busy } = session;
    const isBuiltin = builtin.has(id);
    return (
      <>
        <Button kind="danger" disabled={busy || (isBuiltin && !session.isStored(id))} onClick={session.reset}>
          {isBuiltin ? 'Auf Standard' : 'Löschen'}
        </Button>
        <Button kind="main" disabled={busy || !dirty} onClick={session.save}>
          Speichern
        </Button>
      </>
    );
  }

  function draw() {
    const { id, def, change } = session;
    const work: SoundWork | null =
      id === null
        ? null
        : {
            ...{ ...shared, ...listening, id, change },
            get def() {
              return session.def;
            },
          };
    view.draw(
      <PanelFrame
        title={id ?? 'Sound-Editor'}
        subtitle={id === null ? 'Alle Sounds des Spiels ansehen, testen und einstellen' : subtitleOf(id)}
        unsaved={session.dirty}
        notice={notice}
        closeTitle="Schließen (F5)"
        onClose={env.requestClose}
        side={
          <SoundList
            rows={session.ids().map((key) => ({ id: key, def: Sound.getDef(key) ?? builtin.get(key) ?? {} }))}
            chosen={id}
            tagOf={tagOf}
            durationOf={durationOf}
            redraw={redraw}
            onSelect={session.select}
            onTest={listening.testPlay}
            onNew={session.create}
          />
        }
        actions={id !== null && <Actions id={id} />}
      >
        <SoundForm key={id} work={work} onReload={() => listening.reload(def)} />
      </PanelFrame>,
    );
  }

  const shared = { Sound, durationOf, redraw, note };

  // What is still being written counts for the button that is pressed, which may be off without it.
  const endWriting = ({ target }: Event) => target instanceof Element && target.closest('button') && letGo();
  view.root.addEventListener('pointerdown', endWriting, { capture: true });
  beforeInput(view.root, drawDue);
  keepNumbers(view.root);

  guardWork({ key: env.draft, online: env.online, unsaved: session.unsaved });

  return {
    isOpen: () => view.shown,
    isDirty: () => session.dirty,
    setOpen(open) {
      clearInterval(looking);
      if (!open) {
        session.end();
        // An open list of files would go on hearing the keys of the game.
        draw();
        view.hide();
        return;
      }
      view.show();
      Sound.init();
      session.begin();
      notice.clear();
      looking = setInterval(redraw, LOOK_MS);
      draw();
    },
    resume: session.resume,
    onMessage: session.hear,
    onSoundsChanged: session.onSoundsChanged,
  };
}
