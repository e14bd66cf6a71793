import type { Send } from '../../wire';
import type { ItemRow } from './data';

/** What a request was about when it was sent: its answer touches only that. */
export interface Question {
  /** What the server was asked for, such as "save". */
  action: string;
  /** Which opening of an entry it was, and how far its changes had come. */
  opening: number;
  changes: number;
  /** The values of the item once the server agrees. */
  item?: ItemRow;
}

/** A model with its entry, or the values of an item beside it. */
export type Matter = 'entry' | 'values';
export const matterOf = ({ action }: Question): Matter =>
  action === 'itemstats' || action === 'itembound' ? 'values' : 'entry';

export interface Questions {
  /** An answer about an entry is awaited. Values hold nothing back. */
  readonly busy: boolean;
  /** False: not sent. */
  ask(message: Record<string, unknown>, question: Question): boolean;
  /** Takes the oldest open question about this. */
  answered(matter: Matter): Question | undefined;
  /** The server has refused one of them; nothing: it is open which. */
  refused(): Question | undefined;
  /** The server has spoken without an answer: values may have had no other. */
  heard(): void;
}

/** An answer that takes longer does not come any more, ms. */
const PATIENCE = 12_000;

interface Waiting {
  question: Question;
  timer: ReturnType<typeof setTimeout>;
  /** Nobody waits for the answer any more. Should it come after all, it is known what it is about. */
  lapsed: boolean;
}

/** The server names no request in its answers: here it is kept what they can be about. */
export function createQuestions(send: Send, onSilence: () => void): Questions {
  let open: readonly Waiting[] = [];
  const firstAbout = (matter: Matter) => open.find(({ question }) => matterOf(question) === matter);
  const isBusy = () => firstAbout('entry')?.lapsed === false;

  function take(one: Waiting | undefined): Question | undefined {
    clearTimeout(one?.timer);
    open = open.filter((other) => other !== one);
    return one?.question;
  }

  function giveUp(one: Waiting) {
    if (one.lapsed || matterOf(one.question) === 'values') take(one);
    if (!one.lapsed) onSilence();
    one.lapsed = true;
  }

  return {
    get busy() {
      return isBusy();
    },
    ask(message, question) {
      const isEntry = matterOf(question) === 'entry';
      if (isEntry && isBusy()) return false;
      if (!send({ t: 'md', ...message })) return false;
      if (isEntry) take(firstAbout('entry'));
      const one: Waiting = { question, lapsed: false, timer: setTimeout(() => giveUp(one), PATIENCE) };
      open = [...open, one];
      return true;
    },
    answered: (matter) => take(firstAbout(matter)),
    refused() {
      if (!firstAbout('entry') || open.length === 1) return take(open[0]);
      for (const one of open) one.lapsed = true;
      return undefined;
    },
    heard() {
      for (const one of open) if (matterOf(one.question) === 'values') one.lapsed = true;
    },
  };
}
