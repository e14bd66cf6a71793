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

/** The answers that the server owes. A refusal names no wish: it is ours while one of them is due. */
export function createOwed(now = () => performance.now()) {
  /** Answer to the time it was asked for, the oldest first. */
  const due = new Map<string, number>();
  return {
    asked(a: unknown) {
      const answer = ANSWERS.get(a);
      if (!answer) return;
      due.delete(answer);
      due.set(answer, now());
    },
    heard(a: unknown) {
      const [oldest] = due.keys();
      due.delete(a === 'err' ? oldest : String(a));
    },
    isDue: () => [...due.values()].some((time) => now() - time < PATIENCE),
  };
}
