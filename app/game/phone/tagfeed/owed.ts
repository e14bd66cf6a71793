import { isRecord } from '../../reading';
import type { Message } from '../../wire';
import { tidied } from './letters';

type Fields = Readonly<Record<string, unknown>>;

/** Which answer each wish gets. */
const ANSWERS: ReadonlyMap<unknown, string> = new Map([
  ['feed', 'feed'],
  ['profile', 'profile'],
  ['find', 'found'],
  ['notifs', 'notifs'],
  ['badges', 'badges'],
  ['dms', 'dms'],
  ['dm', 'dm'],
  ['dmsend', 'dmsent'],
  ['blocks', 'blocks'],
  ['view', 'view'],
  ['like', 'liked'],
  ['follow', 'followed'],
  ['block', 'blocked'],
  ['verify', 'verified'],
  ['privacy', 'privacy'],
  ['avatar', 'avatar'],
  ['avatarimg', 'avatar'],
  ['comment', 'commented'],
  ['del', 'deleted'],
  ['bio', 'bio'],
  ['postimg', 'imgok'],
  ['post', 'posted'],
  ['tpview', 'tpview'],
  ['tpbuy', 'tpbought'],
  ['tpcancel', 'tpcancelled'],
  ['tpclaims', 'tpclaims'],
  ['tpclaim', 'tpclaimed'],
]);
/** Lists that nobody refuses, and the player's own profile. */
const GRANTED: ReadonlySet<unknown> = new Set([
  'feed',
  'find',
  'notifs',
  'badges',
  'dms',
  'blocks',
  'tpclaims',
]);
const mayBeRefused = ({ fields: { a, uid } }: Wish) =>
  !GRANTED.has(a) && (a !== 'profile' || uid !== undefined);

/** An answer that is later than this may not come at all, ms. */
const PATIENCE = 15_000;
/** The same for the pictures of a post. */
const UPLOAD_PATIENCE = 40_000;
/** Answers that are known again if they come twice; what is late and was overtaken by more of them is given up. */
const KNOWN = 50;

export interface Wish {
  fields: Fields;
  answer: string;
  /** What has come since it was asked for and answers nothing older: its own answer may tell of the time before. */
  since: Message[];
  timer: ReturnType<typeof setTimeout> | undefined;
  /** Nobody waits for its answer any more. */
  isLate: boolean;
  /** A refusal was taken for its answer. */
  isRefused: boolean;
}

/** Pictures, and the post that they become. */
export const isUpload = ({ answer }: Wish): boolean => answer === 'imgok' || answer === 'posted';

export interface OwedEnv {
  refused(wish: Wish): void;
  /** No answer has come in time. */
  late(wish: Wish): void;
}

/** The answers that the server owes. They may come in any order, late or twice. */
export function createOwed(env: OwedEnv) {
  /** The oldest first. */
  let due: readonly Wish[] = [];
  let known: readonly string[] = [];
  const refusable = () => due.filter((wish) => !wish.isLate && mayBeRefused(wish));

  function settle(wish: Wish) {
    clearTimeout(wish.timer);
    due = due.filter((other) => other !== wish);
  }

  /** No answer has come in time. */
  function giveUp(wish: Wish) {
    wish.isLate = true;
    env.late(wish);
  }

  /**
   * A refusal names no wish: most likely it stands for the oldest. Uploads take long, and are hardly ever refused.
   * False: no wish is out that can be.
   */
  function refuse(): boolean {
    const suspects = refusable();
    const refused = suspects.find((wish) => !isUpload(wish)) ?? suspects[0];
    if (!refused) return false;
    clearTimeout(refused.timer);
    refused.isLate = refused.isRefused = true;
    env.refused(refused);
    return true;
  }

  return {
    asked(fields: Fields) {
      const answer = ANSWERS.get(fields.a);
      if (!answer) return;
      const wish: Wish = { fields, answer, since: [], timer: undefined, isLate: false, isRefused: false };
      wish.timer = setTimeout(() => giveUp(wish), isUpload(wish) ? UPLOAD_PATIENCE : PATIENCE);
      due = [...due, wish];
    },
    /** The wish that an answer settles. Undefined: nobody asked for it; null: it has come before. */
    heard(message: Message): Wish | null | undefined {
      const text = JSON.stringify(message);
      const fitting = due.filter((wish) => wish.answer === message.a && isAbout(wish.fields, message));
      const said = textIn(message.m) ?? textIn(message.c);
      // Of equal questions the newest, which least has overtaken: the last answer to come is then looked at best.
      const wish = fitting.findLast(({ fields }) => tidied(fields.text) === tidied(said)) ?? fitting.at(-1);
      if (!wish && known.includes(text)) return null;
      for (const older of wish ? due.slice(0, due.indexOf(wish)) : due) {
        older.since.push(message);
        if (older.isLate && older.since.length > KNOWN) settle(older);
      }
      if (!wish) return undefined;
      known = [text, ...known].slice(0, KNOWN);
      settle(wish);
      // It was granted after all: the refusal stood for the next one.
      if (wish.isRefused) refuse();
      return wish;
    },
    heardRefusal: refuse,
    /** A refusal that comes now may be for one of the wishes. */
    isDue: () => refusable().length > 0,
    isOut: (fields: Fields) =>
      due.some(
        ({ isLate, fields: asked }) =>
          !isLate && asked.a === fields.a && subjectOf(asked) === subjectOf(fields),
      ),
  };
}

/** Whether an answer is about the same as a wish, as far as both name it. */
function isAbout(wish: Fields, message: Message): boolean {
  const [wanted, told] = [subjectOf(wish), subjectOf(message)];
  // Who asks for his own profile doesn't name himself.
  if (wish.a === 'profile' && wanted === undefined)
    return isRecord(message.profile) && Boolean(message.profile.me);
  return wanted === undefined || told === undefined || wanted === told;
}

function subjectOf({ a, mode, before, uid, pid, id, i, post, profile }: Fields): string | undefined {
  if (a === 'feed') return `${mode} ${before || 0}`;
  // Its answer names the player, the wish names a post.
  if (a === 'avatar') return undefined;
  const [shownPost, shownProfile] = [post, profile].map((record) => (isRecord(record) ? record : {}));
  const subject = uid ?? pid ?? id ?? i ?? shownPost.id ?? shownProfile.uid;
  return subject === undefined ? undefined : String(subject);
}

const textIn = (value: unknown) => (isRecord(value) ? value.text : undefined);
