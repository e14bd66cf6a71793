/*
 * Answers the `md` messages of the administrators' model editor. A message goes from the md
 * handler to answer, which picks a function from wishes by its action; that function checks the
 * input, changes state and returns the one reply. Models change through put, which tells onChange
 * and then every player, while item fields go into the imported item table and are followed by
 * tellTypes. Tool names, item flags, models and the code counter live in the closure of
 * modelsFamily. A Refusal becomes an error reply to the sender; other errors pass on to the
 * caller.
 */
import type { ItemType } from '../../app/game/items/itemTypes';
import { TOOL_NAMES } from '../../app/game/models/toolModels';
import { MAX_PARTS } from '../../app/game/models/types';
import type { Message } from '../../app/game/wire';
import { listOf, Nonsense, textOf } from '../checks';
import type { Family, Game, Player } from '../family';
import { itemRow, itemValues } from '../itemRows';
import { ITEM_TYPES, isBuiltInItem, itemTypeOf, resetItemTypes, setItemType } from '../itemTypes';
import { START_MODELS } from '../startModels';
import { Refusal } from './counters';
import { inventoryFamily } from './inventory';

const MAX_CODE = 64;
const MAX_NAME = 200;
const MAX_ITEMS = 5000;

export interface ModelsFamily extends Family {
  saved(kind: string): ReadonlyMap<string, unknown>;
  /** Told before everybody hears of a change. */
  onChange: ((kind: string, code: string) => void) | undefined;
}

/** Which slot an item of a worn kind goes into. */
const WORN = new Map([
  ['backpack', 'backpack'],
  ['armor', 'armor'],
  ['helmet', 'helmet'],
]);
/**
 * Codes that delete refuses and save accepts without a further look. Worn kinds are absent because
 * builtIn reads theirs from the item table.
 */
const BUILT_IN = new Map([
  ['tool', Object.keys(TOOL_NAMES)],
  ['character', ['default']],
  ['vehicle', ['bike', 'scooter', 'pizza_scooter', 'heli']],
]);

/** The part models that administrators build, and the items that come with them; everybody sees a change at once. */
export function modelsFamily(game: Game): ModelsFamily {
  // The item table belongs to an imported module and outlives this call, so it is reset before
  // this game adds its own items.
  resetItemTypes();
  const inventory = game.use(inventoryFamily);
  const tools = new Map(Object.entries(TOOL_NAMES));
  // New maps for each kind, so adding or deleting a model leaves START_MODELS as it was; the model
  // objects themselves are shared with it.
  const saved = new Map(
    Object.entries(START_MODELS).map(([kind, models]) => [
      kind,
      new Map<string, unknown>(Object.entries(models)),
    ]),
  );
  let lastCode = 0;

  const told = () =>
    Object.fromEntries([...saved].map(([kind, models]) => [kind, Object.fromEntries(models)]));

  // Without a model the entry is deleted, which is what reset and the delete actions rely on. The
  // broadcast carries all models, not just the changed one.
  function put(kind: string, code: string, model?: unknown): void {
    const models = saved.get(kind) ?? new Map<string, unknown>();
    saved.set(kind, models);
    if (model === undefined) models.delete(code);
    else models.set(code, model);
    family.onChange?.(kind, code);
    game.broadcast({ t: 'models', models: told() });
  }

  /** Adds or changes an item for everybody. */
  function putItem(code: string, fields: Partial<ItemType>): void {
    // The order matters: given fields replace old ones, even with an explicit undefined, and code
    // comes last so that no field can rename the item. A new code starts from the fields alone.
    setItemType(code, { ...itemTypeOf(code), ...fields, code });
    inventory.tellTypes();
  }

  /** Players keep what they own: such an item only leaves the shops. False: it is still there. */
  function dropItem(code: string): boolean {
    const owned = inventory.isOwned(code);
    if (owned) putItem(code, { buy: 0 });
    else setItemType(code);
    inventory.tellTypes();
    return !owned;
  }

  // Example: prefix "tool" and name "Big Red Hammer!" give "big_red_hammer_", cut to
  // "big_red_hamm", so the first code is "tool_big_red_hamm_1". The counter runs across all
  // prefixes, so equal names still get different codes. A name without Latin letters or digits
  // shrinks to "tool_2".
  const newCode = (prefix: string, name: string) => {
    const word = name.toLowerCase().replace(/[^a-z0-9]+/g, '_');
    return `${prefix}_${word.slice(0, 12)}_${++lastCode}`.replace(/_+/g, '_');
  };

  const rowsOf = (slot: string) => ITEM_TYPES.filter((type) => type.slot === slot);
  // Reads builtIn, bound and tracers, which are declared further down. That works because it runs
  // only for a get, after modelsFamily has finished.
  const data = () => ({
    models: told(),
    tools: [...tools].map(([code, name]) => ({ code, name })),
    weapons: [],
    packs: rowsOf('backpack').map(({ code, name, color, carry, slots }) => ({
      code,
      name,
      color,
      carry,
      slots,
    })),
    armors: rowsOf('armor').map(({ code, name, weight }) => ({ code, name, weight })),
    helmets: rowsOf('helmet').map(({ code, name, armor, weight, color }) => ({
      code,
      name,
      armor,
      weight,
      color,
    })),
    ammoTypes: ITEM_TYPES.filter(({ cat }) => cat === 'Munition').map(({ code, name }) => ({ code, name })),
    items: ITEM_TYPES.map((type) => ({
      ...itemRow(type),
      bound: bound.has(type.code),
      tracer: tracers.has(type.code),
    })),
    builtin: Object.fromEntries([...BUILT_IN.keys(), ...WORN.keys()].map((kind) => [kind, builtIn(kind)])),
    skins: ITEM_TYPES.filter(({ skin }) => skin).map(({ code, name, skin }) => ({
      code,
      name,
      weapon: skin,
    })),
  });
  // Fixed lists come first. For a worn kind the built-in items of its slot are collected, so
  // things made in the editor are left out.
  const builtIn = (kind: string) =>
    BUILT_IN.get(kind) ??
    rowsOf(WORN.get(kind) ?? '').flatMap(({ code }) => (isBuiltInItem(code) ? [code] : []));
  /** Items that stay with the dead, and those that leave a trace at night. */
  const bound = new Set<string>();
  const tracers = new Set<string>();

  // Sets both flags from one form, so a missing flag is switched off, not left alone. Object()
  // turns null or undefined into an empty object, which keeps the destructuring from throwing.
  function putFlags(code: string, values: unknown): void {
    const { bound: stays, tracer } = Object(values);
    for (const [codes, isOn] of [
      [bound, stays],
      [tracers, tracer],
    ]) {
      if (isOn) codes.add(code);
      else codes.delete(code);
    }
  }

  /** What another administrator has deleted meanwhile is not made again by saving it. */
  function stillThere(kind: string, code: string): boolean {
    // A vehicle passes with any code. Tools are looked up in tools and not in saved, because reset
    // removes the saved model while the tool goes on existing. Skins, items and worn things exist
    // as long as their item type does.
    if (kind === 'vehicle' || builtIn(kind).includes(code)) return true;
    if (kind === 'tool') return tools.has(code);
    return kind === 'prop' || kind === 'character'
      ? Boolean(saved.get(kind)?.has(code))
      : Boolean(itemTypeOf(code));
  }

  const code = (message: Message) => textOf(message, 'code', MAX_CODE);
  function nameOf(message: Message): string {
    const name = textOf(message, 'name', MAX_NAME).trim();
    if (!name) throw new Refusal('Bitte einen Namen eingeben');
    return name;
  }
  // Returns the same object, and the content of the parts is not looked at. A missing list is
  // Nonsense, which the md handler passes on; too many parts is a Refusal that the administrator
  // gets to read.
  function modelOf({ model }: Message): object {
    const parts = typeof model === 'object' && model !== null && 'parts' in model && model.parts;
    if (!Array.isArray(parts)) throw new Nonsense('md.model');
    if (parts.length > MAX_PARTS) throw new Refusal(`Zu viele Teile (höchstens ${MAX_PARTS})`);
    return model as object;
  }

  /** Exactly these items are held with a tool. */
  function assignTool(tool: string, message: Message): void {
    // The loop runs over a copy because setItemType changes the table meanwhile. Example: B and C
    // had the tool and the message lists A and B; A and B get it, C loses it, other items keep
    // theirs. A listed item with another tool moves to this one.
    const items = new Set(listOf(message, 'items', MAX_ITEMS));
    for (const type of [...ITEM_TYPES]) {
      if (items.has(type.code)) setItemType(type.code, { ...type, toolCode: tool });
      else if (type.toolCode === tool) setItemType(type.code, { ...type, toolCode: undefined });
    }
    inventory.tellTypes();
  }

  /** A number that somebody has typed: a slip gets an answer. */
  function typed(message: Message, field: string, most: number, name: string): number {
    // The range is negated as a whole because NaN fails both comparisons: "abc" or a missing field
    // is refused just like -1, while the text "12" gives 12.
    const value = Number(message[field]);
    if (!(value >= 0 && value <= most)) throw new Refusal(`${name}: 0 bis ${most}`);
    return value;
  }

  /** A new worn thing, like the one it was copied from. */
  function newWorn(kind: string, message: Message, fields: Partial<ItemType>): Message {
    const name = nameOf(message);
    const made = newCode(kind, name);
    // A base that is not found falls back to the first item of the slot. The typed fields win over
    // its values, and its description is not copied.
    const base = itemTypeOf(String(message.base)) ?? rowsOf(WORN.get(kind)!)[0];
    putItem(made, { ...base, name, desc: '', ...fields });
    put(kind, made, modelOf(message));
    return { t: 'md', a: 'created', kind, code: made, item: made };
  }

  // Protection is typed in percent and kept as a fraction, so 35 becomes 0.35. The armor of
  // newarmor is entered as a fraction already.
  const capFields = (value: unknown): Partial<ItemType> => {
    const stats: Message = { ...(value as object), t: 'md.helm' };
    return {
      ...{ name: textOf(stats, 'name', MAX_NAME), color: textOf(stats, 'color', 7) },
      ...{
        weight: typed(stats, 'weight', 50, 'Gewicht (kg)'),
        armor: typed(stats, 'prot', 100, 'Schutz') / 100,
      },
    };
  };

  /** Each answers with one message. */
  const wishes: Record<string, (message: Message) => Message> = {
    get: () => ({ t: 'md', a: 'data', ...data() }),
    // The model is put last, so onChange and the broadcast come after the tool's name and items or
    // the helmet's values have changed.
    save(message) {
      const kind = textOf(message, 'kind', MAX_CODE);
      const model = modelOf(message);
      if (!stillThere(kind, code(message))) throw new Refusal('Dieses Modell gibt es nicht mehr');
      if (kind === 'tool') {
        tools.set(code(message), String((model as { name?: unknown }).name ?? code(message)));
        assignTool(code(message), message);
      }
      if (kind === 'helmet' && message.stats) putItem(code(message), capFields(message.stats));
      put(kind, code(message), model);
      return { t: 'md', a: 'saved' };
    },
    reset(message) {
      put(textOf(message, 'kind', MAX_CODE), code(message));
      return { t: 'md', a: 'saved', reset: true };
    },
    newtool(message) {
      const name = nameOf(message);
      const made = newCode('tool', name);
      tools.set(made, name);
      put('tool', made, modelOf(message));
      assignTool(made, message);
      return { t: 'md', a: 'created', kind: 'tool', code: made };
    },
    newprop(message) {
      // Kinds of the catalog have at most 24 characters.
      const made = newCode('mp', nameOf(message));
      put('prop', made, modelOf(message));
      return { t: 'md', a: 'created', kind: 'prop', code: made };
    },
    newnpc(message) {
      const made = newCode('npc', nameOf(message));
      put('character', made, modelOf(message));
      return { t: 'md', a: 'created', kind: 'character', code: made };
    },
    newitem(message) {
      const values = itemValues(message.item);
      if (!values.name) throw new Refusal('Bitte einen Namen eingeben');
      const made = newCode('item', values.name);
      putFlags(made, message.item);
      putItem(made, values);
      put('item', made, modelOf(message));
      return { t: 'md', a: 'created', kind: 'item', code: made, item: made };
    },
    newhelmet: (message) => newWorn('helmet', message, capFields(message.helm)),
    newarmor: (message) => newWorn('armor', message, { armor: typed(message, 'armor', 1, 'Schutz') }),
    newpack: (message) =>
      newWorn('backpack', message, {
        carry: typed(message, 'carry', 200, 'Tragkraft (kg)'),
        slots: typed(message, 'slots', 96, 'Inventarplätze'),
      }),
    newskin(message) {
      const name = nameOf(message);
      const made = newCode('skin', name);
      const color = message.color === undefined ? undefined : textOf(message, 'color', 7);
      const skin = textOf(message, 'weapon', MAX_CODE);
      putItem(made, { name, color, skin, cat: 'Skin', rarity: 'rare', usable: true, max: 1, weight: 0.1 });
      put('skin', made, modelOf(message));
      return { t: 'md', a: 'skincreated', name, code: made };
    },
    saveskin(message) {
      if (!itemTypeOf(code(message))) throw new Refusal('Diesen Skin gibt es nicht mehr');
      putItem(code(message), { name: nameOf(message) });
      put('skin', code(message), modelOf(message));
      return { t: 'md', a: 'skinsaved' };
    },
    // The model goes either way; hard is false when somebody owns the skin and its item type
    // therefore stays.
    delskin(message) {
      const hard = dropItem(code(message));
      put('skin', code(message));
      return { t: 'md', a: 'skindeleted', code: code(message), hard };
    },
    delete(message) {
      const kind = textOf(message, 'kind', MAX_CODE);
      if (!stillThere(kind, code(message)) || builtIn(kind).includes(code(message)))
        throw new Refusal('Das lässt sich nicht löschen');
      // Worn things have an item that somebody may own; other kinds report true without asking.
      const hard = WORN.has(kind) ? dropItem(code(message)) : true;
      if (kind === 'tool') {
        // The empty list makes assignTool take the tool away from each item held with it.
        tools.delete(code(message));
        assignTool(code(message), { t: 'md', items: [] });
      }
      put(kind, code(message));
      return { t: 'md', a: 'deleted', hard };
    },
    delitem(message) {
      if (isBuiltInItem(code(message))) throw new Refusal('Das lässt sich nicht löschen');
      const hard = dropItem(code(message));
      put('item', code(message));
      return { t: 'md', a: 'deleted', hard };
    },
    // Works on built-in items too, since it asks just for an existing type and a name. A flag
    // missing in vals is switched off by putFlags.
    itemstats(message) {
      const values = itemValues(message.vals);
      if (!itemTypeOf(code(message)) || !values.name) throw new Refusal('Das Item gibt es nicht');
      putFlags(code(message), message.vals);
      putItem(code(message), values);
      return { t: 'md', a: 'ok', text: 'Werte gespeichert' };
    },
    // Changes one flag and leaves tracer alone, unlike putFlags. No item type changes, so there is
    // no tellTypes; other administrators get the refresh from answer.
    itembound(message) {
      if (message.bound === true) bound.add(code(message));
      else bound.delete(code(message));
      return { t: 'md', a: 'ok', text: message.bound === true ? 'Bleibt beim Tod' : 'Fällt beim Tod' };
    },
  };

  function answer(player: Player, message: Message): void {
    const action = String(message.a);
    if (!player.admin) throw new Refusal('Keine Berechtigung');
    // hasOwn keeps inherited names such as toString from being taken for an action.
    if (!Object.hasOwn(wishes, action)) throw new Nonsense('md.a');
    player.send(wishes[action](message));
    // A get changes nothing. Without this return, editors that reload with get on a refresh would
    // set each other off without end.
    if (action === 'get') return;
    // Other administrators may have their editor open.
    for (const other of game.players.values())
      if (other.admin && other !== player) other.send({ t: 'md', a: 'refresh' });
  }

  // put reads onChange from this object at call time, so a listener set later is still told.
  const family: ModelsFamily = {
    onChange: undefined,
    saved: (kind) => saved.get(kind) ?? new Map(),
    welcome: () => ({ models: told() }),
    messages: {
      md(player, message) {
        try {
          answer(player, message);
        } catch (error) {
          if (!(error instanceof Refusal)) throw error;
          player.send({ t: 'md', a: 'error', msg: error.message });
        }
      },
    },
  };
  return family;
}
