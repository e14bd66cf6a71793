import type { LootEntry, LootList } from '../../app/game/admin/lootLists';
import { isRecord } from '../../app/game/reading';
import type { Message } from '../../app/game/wire';
import { Nonsense, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { ITEM_TYPES } from '../itemTypes';
import { rollList } from '../lootLists';
import { Refusal } from './counters';
import { lootFamily } from './loot';

/** Containers that a test fills. */
const ROLLED = 2000;
const MAX_NAME = 40;
const MAX_ENTRIES = 200;
/** Shortest and longest refill time, s. */
const RESPAWN = [12, 7 * 24 * 3600] as const;

/** Lists of what containers hold, as administrators write and test them. */
export function lootListsFamily(game: Game): Family {
  const loot = game.use(lootFamily);

  /** The one who changed something hears what became of it; everybody else who edits lists gets the new ones. */
  function tell(player: Player, more: Record<string, unknown>): void {
    const lists = [...loot.lists.values()];
    for (const other of game.players.values())
      if (other.admin) other.send({ t: 'lb', a: 'lists', lists, ...(other === player && more) });
  }

  function save(player: Player, given: unknown): void {
    const list = readList(given);
    if (list.id > 0 && !loot.lists.has(list.id)) throw new Refusal('Diese Liste gibt es nicht mehr');
    const saved = list.id || Math.max(0, ...loot.lists.keys()) + 1;
    loot.setList(saved, { ...list, id: saved });
    tell(player, { saved, msg: `Gespeichert: ${list.name}` });
  }

  function simulate(id: number): Record<string, unknown> {
    const list = loot.lists.get(id);
    if (!list) throw new Refusal('Diese Liste gibt es nicht mehr');
    const found = new Map(list.entries.map(({ code }) => [code, { times: 0, pieces: 0 }]));
    let [items, empty] = [0, 0];
    for (let i = 0; i < ROLLED; i++) {
      const rolled = rollList(list);
      items += rolled.length;
      if (rolled.length === 0) empty++;
      for (const { code, qty } of rolled) {
        const item = found.get(code)!;
        item.times++;
        item.pieces += qty;
      }
    }
    const rows = [...found].map(([code, { times, pieces }]) => ({
      ...{ code, pct: (100 * times) / ROLLED, avgQty: times ? pieces / times : 0 },
    }));
    rows.sort((a, b) => b.pct - a.pct);
    return { id, n: ROLLED, avg: items / ROLLED, empty: empty / ROLLED, items: rows };
  }

  function act(player: Player, message: Message): void {
    const id = () => wholeIn(message, 'id', 1, Number.MAX_SAFE_INTEGER);
    switch (message.a) {
      case 'get':
        player.send({ t: 'lb', a: 'lists', lists: [...loot.lists.values()] });
        return;
      case 'save':
        save(player, message.list);
        return;
      case 'sim':
        player.send({ t: 'lb', a: 'sim', ...simulate(id()) });
        return;
      case 'delete': {
        const list = loot.lists.get(id());
        if (!list) throw new Refusal('Diese Liste gibt es nicht mehr');
        loot.setList(list.id);
        tell(player, { msg: `Gelöscht: ${list.name}` });
        return;
      }
      default:
        throw new Nonsense('lb.a');
    }
  }

  return {
    messages: {
      lb(player, message) {
        try {
          if (!player.admin) throw new Refusal('Dafür fehlt dir das Recht');
          act(player, message);
        } catch (error) {
          if (!(error instanceof Refusal)) throw error;
          player.send({ t: 'lb', a: 'err', msg: error.message });
        }
      },
    },
  };
}

/** A list as its editor sends it: typed by hand, so every mistake has its answer. */
function readList(given: unknown): LootList {
  if (!isRecord(given) || !Array.isArray(given.entries)) throw new Nonsense('lb.list');
  const name = String(given.name ?? '').trim();
  if (!name || name.length > MAX_NAME) throw new Refusal('Bitte einen Namen eingeben');
  if (given.entries.length > MAX_ENTRIES) throw new Refusal(`Höchstens ${MAX_ENTRIES} Items`);
  const [respawn, respawnMax, max] = [given.respawn, given.respawnMax, given.max].map(Number);
  if (!(respawn >= RESPAWN[0] && respawn <= RESPAWN[1])) throw new Refusal('Bitte die Minuten prüfen');
  if (!(respawnMax === 0 || (respawnMax >= respawn && respawnMax <= RESPAWN[1])))
    throw new Refusal('„bis“ muss größer sein als „von“');
  if (!(max >= 0 && max <= 50)) throw new Refusal('Höchstens 50 Items pro Behälter');
  return { id: Number(given.id) || 0, name, respawn, respawnMax, max, entries: given.entries.map(readEntry) };
}

function readEntry(given: unknown): LootEntry {
  const { code, chance, min, max } = isRecord(given) ? given : {};
  const type = ITEM_TYPES.find((item) => item.code === code);
  if (!type) throw new Refusal('Ein Item gibt es nicht mehr');
  const entry = { code: type.code, chance: Number(chance), min: Number(min), max: Number(max) };
  if (!(entry.chance > 0 && entry.chance <= 100))
    throw new Refusal(`${type.name}: Chance von 0,01 bis 100 %`);
  if (!(entry.min >= 1 && entry.max >= entry.min)) throw new Refusal(`${type.name}: bitte die Menge prüfen`);
  return entry;
}
