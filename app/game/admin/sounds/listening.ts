import { type SoundDef, soundFiles } from '../../audio/catalog';
import type { PlayOptions, SoundManager } from '../../audio/SoundManager';
import type { Listener, SoundHandle } from '../../audio/voices';
import { CHAINED } from './soundFields';

export interface Test {
  handle: SoundHandle;
  /** ms */
  startedAt: number;
}

interface ListeningEnv {
  Sound: SoundManager;
  redraw(): void;
  note(text: string, ok: boolean): void;
}

/** What administrators hear of the sounds that they tune. */
export interface Listening {
  /** The test of the open sound that sounds now. */
  readonly playing: Test | null;
  /** Another sound is open, or none: what was heard ends. */
  turnTo(id: string | null): void;
  /** Answers once every file of a sound is decoded or has failed. */
  prime(id: string): Promise<void>;
  testPlay(id: string, options?: PlayOptions): Promise<void>;
  /** Plays the open sound behind another one, as the game does. */
  testBehind(before: string): Promise<void>;
  stopTest(): void;
  /** After files were replaced. */
  reload(def: SoundDef): Promise<void>;
}

/** The place so many metres to the right of a listener, who looks towards −z at yaw 0. */
export const rightOf = ({ x, y, z, yaw }: Readonly<Listener>, far: number) => ({
  x: x + far * Math.cos(yaw),
  y,
  z: z - far * Math.sin(yaw),
});

export function createListening({ Sound, redraw, note }: ListeningEnv): Listening {
  let open: string | null = null;
  let playing: Test | null = null;
  /** Whatever was started for listening: a loop would never end by itself. */
  let heard: SoundHandle[] = [];
  /** Counts tests and stops: a test whose files come later than a stop stays silent. */
  let tests = 0;

  async function prime(id: string): Promise<void> {
    Sound.init();
    const entry = Sound.getDef(id);
    if (!entry) return;
    if (Sound.ctx?.state === 'suspended') await Sound.ctx.resume().catch(() => {});
    await Promise.all(soundFiles(entry).map((file) => Sound._load(file)));
    redraw();
  }

  /** Answers whether the test is still wanted when all files of its sounds have been looked for. */
  async function primeTest(...ids: string[]): Promise<boolean> {
    const test = ++tests;
    for (const id of ids) await prime(id);
    return test === tests;
  }

  function follow(handle: SoundHandle): void {
    playing = handle.ended ? null : { handle, startedAt: performance.now() };
    redraw();
  }

  function stopTest(): void {
    tests++;
    playing = null;
    for (const id of [open, CHAINED.get(open ?? '')]) if (id) Sound.stopAll(id, 0.05);
    for (const handle of heard) handle.stop(0.05);
    heard = [];
    redraw();
  }

  return {
    get playing() {
      return playing;
    },
    turnTo(id) {
      stopTest();
      open = id;
      if (id !== null) prime(id);
    },
    prime,
    async testPlay(id, options = {}) {
      const isWanted = await primeTest(id);
      const entry = Sound.getDef(id);
      if (!entry || !isWanted) return;
      if (!Sound.ready(id)) {
        const [file = '(keine eingetragen)'] = soundFiles(entry);
        note(`Datei nicht gefunden: ${file}. Liegt sie im Ordner sounds/?`, false);
        return;
      }
      Sound.stopAll(id, 0.03);
      const handle = Sound.play(id, options);
      heard = [...heard.filter(({ ended }) => !ended), handle];
      if (id === open && options.seek === undefined) follow(handle);
    },
    async testBehind(before) {
      const id = open;
      if (id === null || !(await primeTest(before, id))) return;
      if (!Sound.ready(before) || !Sound.ready(id)) {
        note(`Dateien von „${before}“ oder „${id}“ nicht gefunden.`, false);
        return;
      }
      stopTest();
      follow(Sound.playAfter(Sound.play(before), id));
    },
    stopTest,
    async reload(def) {
      for (const file of soundFiles(def)) await Sound.reload(file);
      note('Dateien neu geladen', true);
    },
  };
}
