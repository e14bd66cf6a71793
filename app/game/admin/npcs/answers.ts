import type { Message } from '../../wire';
import type { NpcLists } from './desk';

/** The lists that are asked for again and again, by their questions. */
export const LISTS: ReadonlyMap<string, keyof NpcLists> = new Map([
  ['region_list', 'regions'],
  ['squad_list', 'squads'],
  ['city_area_list', 'areas'],
  ['city_ped_list', 'peds'],
]);
/** Longest wait for the answer to a command, ms. */
const PATIENCE = 2000;

/**
 * What the server's answers are about: they don't name their question. `old`: a list that left before the last command
 * arrived there would take it back for a moment; `done`: a command was answered, and the lists may be others now.
 */
export function createAnswers() {
  /** Commands that were not answered yet, and when the last one left, ms. */
  let waiting = 0;
  let commandedAt = 0;
  /** Lists that have come since the last look, and how many answers had nothing in them. */
  const told = new Set<keyof NpcLists>();
  let blanks = 0;
  const isWaiting = () => waiting > 0 && performance.now() - commandedAt < PATIENCE;

  return {
    /** An answer is awaited that comes after the command. */
    get isWaiting() {
      return isWaiting();
    },
    commanded(): void {
      waiting = isWaiting() ? waiting + 1 : 1;
      commandedAt = performance.now();
    },
    /** Questions alone have left until now. */
    begin(): void {
      waiting = 0;
      blanks = 0;
      told.clear();
    },
    sort(message: Message): 'old' | 'done' | undefined {
      const { msg, err, ignore, skinCfg, items } = message;
      if (msg || err || items || ignore !== undefined || skinCfg !== undefined) {
        const wasAwaited = waiting > 0;
        waiting = Math.max(0, waiting - 1);
        return wasAwaited ? 'done' : undefined;
      }
      const rows = [...LISTS.values()].filter((list) => message[list] !== undefined);
      for (const list of rows) told.add(list);
      if (isWaiting()) return 'old';
      if (rows.length === 0) blanks++;
      return undefined;
    },
    /** The lists without rows since the last look: some servers leave out what is empty. */
    emptied(): (keyof NpcLists)[] {
      const missing = [...LISTS.values()].filter((list) => !told.has(list));
      const isEmpty = blanks >= missing.length;
      blanks = 0;
      told.clear();
      return isEmpty ? missing : [];
    },
  };
}
