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
/** An answer that is later than this doesn't come, ms. */
const PATIENCE = 15_000;

/** The answers that the server owes, the oldest first. A refusal names no wish: it stands for the oldest of them. */
export function createOwed(now = () => performance.now()) {
  let due: readonly { answer: string; time: number }[] = [];

  function awaited() {
    due = due.filter(({ time }) => now() - time < PATIENCE);
    return due;
  }

  return {
    asked(a: unknown) {
      const answer = ANSWERS.get(a);
      if (answer) due = [...awaited(), { answer, time: now() }];
    },
    /** Settles a wish. Tells the answer that has come, or that an `err` stands for; undefined: nobody waited for it. */
    heard(a: unknown): string | undefined {
      const settled = awaited().find(({ answer }) => a === 'err' || answer === a);
      due = due.filter((wish) => wish !== settled);
      return settled?.answer;
    },
    isDue: () => awaited().length > 0,
    awaits: (answer: string) => awaited().some((wish) => wish.answer === answer),
  };
}
