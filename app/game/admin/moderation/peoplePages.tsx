/*
 * Draws three pages of the moderation window: the player search with its actions, the bans with a
 * form for a new one, and the table of which rank sees which tab. The components keep no state of
 * their own: lists, field texts and permissions come in as props, and whatever the moderator does
 * goes out through a callback or through the desk. A list that is undefined is not treated as
 * empty, so the "nothing found" texts wait for a list of length 0. Both forms send through the
 * same small submit helper.
 */
import { Button, Field, Select } from '../../ui/controls';
import { apart } from '../../ui/format';
import { MOD_LABELS } from '../rights';
import { EmptyList, ListRow, LongRows, MiniButton } from './listRow';
import type { Desk } from './moderationWindow';
import styles from './moderationWindow.module.css';
import type { BanRow, PlayerRow, RankRow } from './reading';
import { fmtTime } from './times';

/**
 * Limits the search text as well as the name in the ban form.
 */
const MAX_NAME = 24;
const MAX_REASON = 200;

interface PlayersPageProps {
  desk: Desk;
  query: string;
  list: readonly PlayerRow[] | undefined;
  /** Ranks that the moderator may give. */
  assign: readonly RankRow[];
  onQuery(query: string): void;
  onSearch(): void;
  onRank(id: number, code: string): void;
}

/**
 * `acting` gathers the props that are not taken out by name (desk, query, assign and onRank) and
 * hands them on to PlayerActions in one go; the search field reads its text from there too. Rows
 * whose `act` flag is false get no actions.
 */
export const PlayersPage = ({ list, onQuery, onSearch, ...acting }: PlayersPageProps) => (
  <>
    <form class={styles.form} onSubmit={onSubmit(onSearch)}>
      <Field
        placeholder="Search players …"
        maxLength={MAX_NAME}
        value={acting.query}
        onInput={(event) => onQuery(event.currentTarget.value)}
      />
      <Button type="submit">Search</Button>
    </form>
    {list?.length === 0 && <EmptyList>No player found.</EmptyList>}
    <LongRows items={list}>
      {(player) => (
        <ListRow
          key={player.id}
          title={apart(player.name) + (player.online ? '  · online' : '')}
          color={player.rank.color}
          actions={player.act && <PlayerActions {...acting} player={player} />}
        >
          <small>{`${player.rank.name} · last seen ${fmtTime(player.last)}`}</small>
        </ListRow>
      )}
    </LongRows>
  </>
);

type PlayerActionsProps = Pick<PlayersPageProps, 'desk' | 'query' | 'assign' | 'onRank'> & {
  player: PlayerRow;
};

/**
 * Each control has its own condition: the rank choice needs at least one rank to give, Kick a
 * player who is online, Ban the right to 'bans'. With none of them met the row's actions stay
 * empty. Kick sends the current query along with the id.
 */
function PlayerActions({ desk, player, assign, query: q, onRank }: PlayerActionsProps) {
  const { id, name, online, rank } = player;
  // A player may hold a rank that this moderator cannot give. It is then put in front of the
  // others, because the select's value needs a matching option: with a and b to give and a player
  // of rank c, the options are c, a, b.
  const isOffered = assign.some(({ code }) => code === rank.code);
  const ranks = assign.map((other) => [other.code, other.name] as const);
  return (
    <>
      {assign.length > 0 && (
        <Select
          class={styles.rank}
          label={`Rank of ${name}`}
          options={isOffered ? ranks : [[rank.code, rank.name, true], ...ranks]}
          value={rank.code}
          atOnce
          onChange={(code) => onRank(id, code)}
        />
      )}
      {online && (
        <MiniButton warn onClick={() => desk.wish('kick', { id, q })}>
          Kick
        </MiniButton>
      )}
      {desk.may('bans') && (
        <MiniButton warn onClick={() => desk.prefillBan(name)}>
          Ban …
        </MiniButton>
      )}
    </>
  );
}

export interface BanForm {
  name: string;
  reason: string;
}

interface BansPageProps {
  desk: Desk;
  form: BanForm;
  list: readonly BanRow[] | undefined;
  /**
   * Brings only the field that was edited, so the receiver has to merge it into the form;
   * replacing the form would lose the other field.
   */
  onForm(change: Partial<BanForm>): void;
  onBan(): void;
}

/**
 * Unban goes by the ban's id, not by the name. An empty `by` selects the text about the database,
 * and an empty reason leaves out its paragraph. The name stands in a bdi element so that a name
 * written from right to left cannot reorder the text around it.
 */
export const BansPage = ({ desk, form, list, onForm, onBan }: BansPageProps) => (
  <>
    <form class={styles.form} onSubmit={onSubmit(onBan)}>
      <Field
        class={styles.short}
        placeholder="Player name"
        maxLength={MAX_NAME}
        value={form.name}
        onInput={(event) => onForm({ name: event.currentTarget.value })}
      />
      <Field
        name="reason"
        placeholder="Reason"
        maxLength={MAX_REASON}
        value={form.reason}
        onInput={(event) => onForm({ reason: event.currentTarget.value })}
      />
      <Button type="submit" kind="danger">
        Ban
      </Button>
    </form>
    {list?.length === 0 && <EmptyList>Nobody is banned.</EmptyList>}
    <LongRows items={list}>
      {({ id, name, by, at, reason }) => (
        <ListRow
          key={id}
          title={<bdi>{name}</bdi>}
          actions={<MiniButton onClick={() => desk.wish('unban', { id })}>Unban</MiniButton>}
        >
          <small>{by ? `banned by ${apart(by)} · ${fmtTime(at)}` : 'banned directly in the database'}</small>
          {reason && <p dir="auto">{reason}</p>}
        </ListRow>
      )}
    </LongRows>
  </>
);

/** Which rank sees which tab. */
export interface Permissions {
  tabs: readonly string[];
  ranks: readonly RankRow[];
  /**
   * Rank code to the tabs ticked for it. A rank without an entry shows all its boxes empty.
   */
  on: ReadonlyMap<string, readonly string[]>;
}

interface PermsPageProps {
  perms: Permissions | undefined;
  /**
   * `on` is the state of the box after the click, not before it.
   */
  onChange(rank: string, tab: string, on: boolean): void;
}

/**
 * Until `perms` is there, only the hint shows. Ranks make the rows and tabs the columns; head and
 * body both run through `perms.tabs`, which keeps the boxes under their headings.
 */
export const PermsPage = ({ perms, onChange }: PermsPageProps) => (
  <>
    <p class={styles.hint}>
      Which ranks can see which tabs? Changes apply immediately. Admins always see everything.
    </p>
    {perms?.ranks.length === 0 && <EmptyList>There are no ranks between Supporter and Admin.</EmptyList>}
    {perms && perms.ranks.length > 0 && (
      <table class={styles.perms}>
        <thead>
          <tr>
            <th>Rank</th>
            {perms.tabs.map((tab) => (
              <th key={tab}>{labelOf(tab)}</th>
            ))}
          </tr>
        </thead>
        <tbody>
          {perms.ranks.map(({ code, name, color }) => (
            <tr key={code}>
              <th style={{ color }}>{name}</th>
              {perms.tabs.map((tab) => (
                <td key={tab}>
                  <input
                    type="checkbox"
                    aria-label={`${name}: ${labelOf(tab)}`}
                    checked={perms.on.get(code)?.includes(tab) ?? false}
                    onChange={({ currentTarget }) => onChange(code, tab, currentTarget.checked)}
                  />
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    )}
  </>
);

/**
 * A tab without a label shows its own code.
 */
const labelOf = (tab: string) => new Map<string, string>(MOD_LABELS).get(tab) ?? tab;

/**
 * Wraps an action as a submit handler. Without preventDefault the browser would send the form
 * itself and load the page anew.
 */
function onSubmit(action: () => void) {
  return (event: Event) => {
    event.preventDefault();
    action();
  };
}
