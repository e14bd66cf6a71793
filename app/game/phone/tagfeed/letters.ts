import type { DmMessage } from './records';
import type { Patch, TagfeedState } from './state';

/** With a message in its place: answers may overtake each other. */
export const withMessage = (held: readonly DmMessage[], message: DmMessage) =>
  [...held.filter(({ id }) => id !== message.id), message].sort((one, other) => one.id - other.id);

/** What was written after a message that has left. */
export function writtenSince(written: string, sent: string): string {
  const text = written.trimStart();
  return text.startsWith(sent) ? text.slice(sent.length).trimStart() : written;
}

/** The field once it is known what became of a message that has left: refused, it stays behind those still out. */
export function settledText({ dmUnsent, dmSending }: TagfeedState, sent: string, isRefused: boolean): Patch {
  const others = dmSending.toSpliced(dmSending.indexOf(sent), 1);
  if (others.length === 0 && isRefused) return { dmSending: others };
  const rest = dmSending.reduce(writtenSince, dmUnsent);
  const texts = [...others, isRefused ? sent : '', rest];
  return {
    dmSending: others,
    dmUnsent: others.length > 0 ? texts.filter(Boolean).join(' ') : rest,
  };
}

/** What is the same of a text when a server has tidied it. */
export const tidied = (text: unknown): string =>
  String(text ?? '')
    .trim()
    .replace(/\s+/g, ' ')
    .toLowerCase();
