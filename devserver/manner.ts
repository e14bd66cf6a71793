import type { Message } from '../app/game/wire';
import type { Player } from './family';

/**
 * How administrators' tools are answered as another server may do it: names are tidied, the answer comes before what
 * everybody hears, an `ok` comes alone, and in the rows of a list `null` stands for what is missing or empty. What else
 * was to say with an `ok` comes a while later (`late`) or only when it is asked for (`bare`).
 */
export type Manner = 'late' | 'bare';

const TOOLS: ReadonlySet<string> = new Set(['cctv', 'lb', 'md', 'mob', 'mod', 'mt', 'pp', 'snd', 'wb']);
/** ms */
const LATE = 1000;

export function answerIn(
  manner: Manner,
  player: Player,
  message: Message,
  handle: (message: Message) => void,
): void {
  if (!TOOLS.has(message.t)) {
    handle(message);
    return;
  }
  const told: Message[] = [];
  const { send } = player;
  player.send = (one) => void told.push(one);
  try {
    handle(tidied(message));
  } finally {
    player.send = send;
    const isAnswer = ({ t }: Message) => t === message.t;
    // The one order that is promised: what was placed is known before its answer.
    const isFirst = (one: Message) => isAnswer(one) && (one.a !== 'placed' || one.pf !== undefined);
    const isOk = told.some((one) => isAnswer(one) && one.a === 'ok');
    for (const one of [...told.filter(isFirst), ...told.filter((other) => !isFirst(other))]) {
      if (!isAnswer(one)) send(one);
      else {
        // As things are now, whatever happens until it is sent.
        const answer = withNulls(one);
        if (!isOk || one.a === 'ok') send(answer);
        else if (manner === 'late') setTimeout(() => send(answer), LATE);
      }
    }
  }
}

function tidied(message: Message): Message {
  return JSON.parse(JSON.stringify(message), (field, value) =>
    field === 'name' && typeof value === 'string' ? value.trim().replace(/\s+/g, ' ') : value,
  );
}

function withNulls(message: Message): Message {
  const text = JSON.stringify(message, function (this: unknown, _, value: unknown) {
    const isEmpty = Array.isArray(value) && value.length === 0 && this !== message;
    return value === undefined || isEmpty ? null : value;
  });
  return JSON.parse(text);
}
