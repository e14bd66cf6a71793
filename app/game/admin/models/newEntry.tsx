import { useState } from 'preact/hooks';
import { viewFor } from '../../models/itemViews';
import type { ModelKinds } from '../../models/types';
import { clamp } from '../../sim/math';
import { Button, Field } from '../../ui/controls';
import controls from '../../ui/controls.module.css';
import type { EditKind, ItemRow } from './data';
import type { Desk } from './desk';
import { CAP_COLOR, CAP_PROTECTION, type Entry, gearIn, modelOf, OWN_CATEGORY, TOOL_ACCENT } from './entries';
import { Captioned, Categories, NumberField, Row } from './fields';
import { CatalogOptions, NOT_CONVERTIBLE } from './insertBuiltIn';
import { CUBE, ICON_TEMPLATES, itemKindOf, TEMPLATE_NAMES } from './itemModels';
import styles from './modelEditor.module.css';

interface NewEntryProps {
  desk: Desk;
  kind: EditKind;
  onClose(): void;
}

interface Draft {
  name: string;
  category: string;
  template: string;
  carry: number;
  slots: number;
  weight: number;
  w: number;
  h: number;
}

type Made = { entry: Entry; done: string } | string;

const PLACEHOLDERS: Partial<Record<EditKind, string>> = {
  tool: 'Name des neuen Tools, z. B. Neon-Roller',
  backpack: 'Name des neuen Rucksacks',
  armor: 'Name des neuen Hoodies',
  helmet: 'Name der neuen Cap',
  character: 'Name des Skins, z. B. Polizist, Rentner, Skater',
  prop: 'Name des Objekts, z. B. Ziegelmauer',
  item: 'Name des neuen Items, z. B. Verbandskasten',
};
const TEMPLATE_TITLES: Partial<Record<EditKind, string>> = {
  character: 'VORLAGE (Teile + Farben werden kopiert)',
  prop: 'VORLAGE (Teile + Kollision werden kopiert)',
  item: 'ICON-VORLAGE',
};

/** Asks for the little that a new entry needs; the server hears of it when it is saved. */
export function NewEntry({ desk, kind, onClose }: NewEntryProps) {
  const [draft, setDraft] = useState<Draft>(() => firstDraft(desk, kind));
  /** Whose changes may be lost: this was asked before the form opened. */
  const [left] = useState(desk.work.entry);
  const set = (fields: Partial<Draft>) => setDraft({ ...draft, ...fields });
  const number = (
    field: 'carry' | 'slots' | 'weight' | 'w' | 'h',
    min: number,
    max: number,
    step: number,
  ) => (
    <NumberField {...{ min, max, step }} value={draft[field]} onInput={(value) => set({ [field]: value })} />
  );

  async function create(event: SubmitEvent) {
    event.preventDefault();
    const name = draft.name.trim();
    const made = name ? make(desk, kind, { ...draft, name }) : 'Bitte einen Namen eingeben';
    if (typeof made === 'string') return desk.note(made, false);
    if (desk.work.entry !== left && !(await desk.mayLeave())) return;
    desk.start(made.entry);
    desk.note(made.done);
    onClose();
  }

  return (
    <form class={styles.newEntry} noValidate onSubmit={create}>
      <Captioned text="NAME">
        <Field
          ref={takeFocus}
          maxLength={40}
          placeholder={PLACEHOLDERS[kind]}
          value={draft.name}
          onInput={(event) => set({ name: event.currentTarget.value })}
        />
      </Captioned>
      {kind === 'prop' && (
        <Captioned text="KATEGORIE">
          <Categories
            placeholder="Kategorie, z. B. Häuser"
            names={[...desk.data.models.prop.values()].map(({ cat }) => cat || OWN_CATEGORY)}
            value={draft.category}
            maxLength={24}
            onInput={(category) => set({ category })}
          />
        </Captioned>
      )}
      {kind === 'item' && (
        <>
          <Captioned text="KATEGORIE (eigene eintippen oder wählen)">
            <Categories
              names={desk.data.items.map(({ category = '' }) => category).sort()}
              value={draft.category}
              onInput={(category) => set({ category })}
            />
          </Captioned>
          <div class={styles.pair}>
            <Captioned text="BREITE (Felder)">{number('w', 1, 8, 1)}</Captioned>
            <Captioned text="HÖHE (Felder)">{number('h', 1, 12, 1)}</Captioned>
          </div>
        </>
      )}
      <Captioned text={TEMPLATE_TITLES[kind] ?? 'VORLAGE (Modell wird kopiert)'}>
        <select
          class={`${controls.field} ${controls.select} ${styles.select}`}
          value={draft.template}
          onChange={(event) => set({ template: event.currentTarget.value })}
        >
          {templatesOf(desk, kind).map(([code, name]) => (
            <option key={code} value={code}>
              {name}
            </option>
          ))}
          {kind === 'prop' && <CatalogOptions found={desk.catalog.list()} prefix="Eingebaut · " />}
        </select>
      </Captioned>
      {kind === 'backpack' && (
        <>
          <Captioned text="TRAGKRAFT (kg)">{number('carry', 0, 200, 1)}</Captioned>
          <Captioned text="INVENTARPLÄTZE (Felder, 8 = eine Reihe)">{number('slots', 0, 96, 8)}</Captioned>
        </>
      )}
      {kind === 'helmet' && <Captioned text="GEWICHT (kg)">{number('weight', 0, 50, 0.1)}</Captioned>}
      <Row>
        <Button type="submit" kind="main">
          Anlegen
        </Button>
        <Button onClick={onClose}>Abbrechen</Button>
      </Row>
    </form>
  );
}

function takeFocus(field: HTMLInputElement | null) {
  field?.focus();
}

function firstDraft(desk: Desk, kind: EditKind): Draft {
  const open = desk.work.entry;
  const category = open?.kind === 'prop' ? (open.model as ModelKinds['prop']).cat : undefined;
  return {
    ...{
      name: '',
      template: templatesOf(desk, kind)[0]?.[0] ?? '',
      carry: 10,
      slots: 16,
      weight: 1,
      w: 1,
      h: 1,
    },
    category: kind === 'item' ? 'Sonstiges' : category || OWN_CATEGORY,
  };
}

function templatesOf({ data }: Desk, kind: EditKind): (readonly [code: string, name: string])[] {
  switch (kind) {
    case 'tool':
    case 'backpack':
    case 'armor':
    case 'helmet':
      return gearIn(data, kind).map(({ code, name }) => [code, name || code]);
    case 'character':
      return [
        ['default', 'Spieler-Charakter (aktuelles Modell)'],
        ...[...data.models.character]
          .filter(([code]) => code !== 'default')
          .map(([code, { name }]) => [code, `NPC-Skin · ${name || code}`] as const),
      ];
    case 'prop':
      return [
        ['', 'Leer (2-m-Würfel)'],
        ...[...data.models.prop].map(
          ([code, { name, cat }]) => [code, `${cat || OWN_CATEGORY} · ${name || code}`] as const,
        ),
      ];
    case 'item':
      return [['', 'Würfel (selbst bauen)'], ...TEMPLATE_NAMES];
    case 'vehicle':
      return [];
  }
}

/** The new entry, or why there is none. */
function make(desk: Desk, kind: EditKind, draft: Draft): Made {
  if (kind === 'prop') return makeProp(desk, draft);
  if (kind === 'item') return makeItem(desk, draft);
  const { data } = desk;
  const { name, template, carry, slots, weight } = draft;
  const model = modelOf(data, kind, template);
  if (kind === 'character') {
    const done = `Neuer NPC-Skin „${name}“. Teile und Farben umbauen, dann „Neu anlegen“.`;
    return { entry: { kind, name, model: { ...model, name } as ModelKinds['character'] }, done };
  }
  const from = templatesOf(desk, kind).find(([code]) => code === template)?.[1] ?? name;
  const done = `Neues Modell auf Basis von „${from}“. Umbauen und dann Speichern.`;
  const entry: Entry = { kind, name, model, base: template };
  if (kind === 'tool') {
    return {
      entry: {
        ...entry,
        model: { ...model, name } as ModelKinds['tool'],
        toolItems: [],
        accent: TOOL_ACCENT,
      },
      done,
    };
  }
  if (kind === 'backpack') {
    const accent = data.packs.find(({ code }) => code === template)?.color;
    return { entry: { ...entry, pack: { carry, slots }, accent }, done };
  }
  if (kind === 'armor') return { entry, done };
  const color = data.helmets.find(({ code }) => code === template)?.color || CAP_COLOR;
  return { entry: { ...entry, helm: { name, prot: CAP_PROTECTION, weight, color }, accent: color }, done };
}

function makeProp(desk: Desk, { name, template, category }: Draft): Made {
  const saved = template === '' || desk.data.models.prop.has(template);
  const built = saved ? undefined : desk.catalog.build(template);
  if (!saved && !built?.parts.length) return NOT_CONVERTIBLE;
  const cat = category.trim().slice(0, 24) || OWN_CATEGORY;
  const start = modelOf(desk.data, 'prop', saved ? template : '');
  const parts = built && { parts: built.parts, col: structuredClone(built.col) };
  const done = `Neues Objekt „${name}“. Teile umbauen, Kollision prüfen und dann „Neu anlegen“.`;
  const rough = built?.approx
    ? ` ${built.approx} Teil(e) nur als Quader angenähert (Kurven/Sonderformen).`
    : '';
  return {
    entry: { kind: 'prop', name, model: { ...start, ...parts, name, cat } as ModelKinds['prop'] },
    done: done + rough,
  };
}

const cells = (value: number, most: number) => clamp(Math.round(value) || 1, 1, most);

function makeItem({ data }: Desk, { name, category, template, w, h }: Draft): Made {
  const item: ItemRow = {
    ...{ code: '', name, category: category.trim() || 'Sonstiges', glyph: '▰', color: '#bbbbbb' },
    ...{ w: cells(w, 8), h: cells(h, 12), weight: 0.1, stack_max: 1, buy_price: 0, sell_price: 0 },
    ...{ bound: false, rarity: 'common', ammo_damage: 0, hp_bonus: 0, tracer: false },
  };
  const parts = ICON_TEMPLATES.get(template)?.[1](data, item) ?? [{ ...CUBE }];
  const model: ModelKinds['item'] = { parts, view: viewFor(itemKindOf(data, item)) };
  return {
    entry: { kind: 'item', name, model, item, accent: item.color },
    done: 'Neues Item: Werte rechts unter „ITEM-WERTE“, Icon bauen, dann „Neu anlegen“.',
  };
}
