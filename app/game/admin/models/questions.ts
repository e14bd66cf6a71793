import type { Send } from '../../wire';
import type { ItemRow } from './data';

/** What a request was about when it was sent: its answer touches only that. */
export interface Question {
  /** A model with its entry, or the values of an item beside it. */
  about: 'entry' | 'values';
  /** Which opening of an entry it was, and how far its changes had come. */
  opening: number;
  changes: number;
  item?: ItemRow;
}

export interface Questions {
  /** An answer about an entry is awaited. */
  readonly busy: boolean;
  /** False: not sent. */
  ask(message: Record<string, unknown>, question: Question): boolean;
  /** Takes the oldest open question, of one kind or of any. */
  answered(about?: Question['about']): Question | undefined;
}

/** An answer that takes longer does not come any more, ms. */
const PATIENCE = 12_000;

/** The server answers in order and names no request: here it is kept which one is next. */
export function createQuestions(send: Send, onSilence: () => void): Questions {
  const open: { question: Question; timer: ReturnType<typeof setTimeout> }[] = [];
  const busy = () => open.some(({ question }) => question.about === 'entry');

  function take(index: number): Question | undefined {
    const [taken] = index < 0 ? [] : open.splice(index, 1);
    clearTimeout(taken?.timer);
    return taken?.question;
  }

  return {
    get busy() {
      return busy();
    },
    ask(message, question) {
      if (question.about === 'entry' && busy()) return false;
      if (!send({ t: 'md', ...message })) return false;
      const timer = setTimeout(() => {
        take(open.findIndex((other) => other.question === question));
        onSilence();
      }, PATIENCE);
      open.push({ question, timer });
      return true;
    },
    answered: (about) =>
      take(open.findIndex(({ question }) => about === undefined || question.about === about)),
  };
}
