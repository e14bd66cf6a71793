import type { Family, Game, Player, Rank } from '../family';

export interface Ban {
  readonly id: number;
  readonly name: string;
  readonly by: string;
  /** ms since the epoch */
  readonly at: number;
  readonly reason: string;
}

/** Somebody with an account, here or away. */
export interface Person {
  readonly uid: number;
  readonly name: string;
  rank: Rank;
  /** When he was last here, ms since the epoch. */
  seen: number;
  /** His connection; none while he is away. */
  player: Player | undefined;
}

export interface PeopleFamily extends Family {
  list(): readonly Person[];
  get(uid: number): Person | undefined;
  /** Upper and lower case do not differ. */
  named(name: string): Person | undefined;
  /** His name, or a number in its place. */
  nameOf(uid: number): string;
  readonly bans: readonly Ban[];
  /** Sends him away and keeps him out. */
  ban(person: Person, by: string, reason: string): void;
  unban(id: number): Ban | undefined;
}

/** Everybody who has ever been here, and who may not come back. */
export function peopleFamily(_game: Game): PeopleFamily {
  const people = new Map<number, Person>();
  let bans: readonly Ban[] = [];
  let lastBan = 0;

  const same = (a: string, b: string) => a.toLowerCase() === b.toLowerCase();
  const told = ({ reason, by }: Ban) => `You are banned by ${by}: ${reason}`;

  return {
    list: () => [...people.values()],
    get: (uid) => people.get(uid),
    named: (name) => [...people.values()].find((person) => same(person.name, name)),
    nameOf: (uid) => people.get(uid)?.name ?? `Player #${uid}`,
    get bans() {
      return bans;
    },
    ban({ name, player }, by, reason) {
      const ban = { id: ++lastBan, name, by, at: Date.now(), reason };
      bans = [ban, ...bans.filter((other) => !same(other.name, name))];
      player?.kick(told(ban));
    },
    unban(id) {
      const ban = bans.find((other) => other.id === id);
      bans = bans.filter((other) => other !== ban);
      return ban;
    },

    refusal({ name }) {
      const ban = bans.find((other) => same(other.name, name));
      return ban && told(ban);
    },
    onJoin(player) {
      const { uid, name } = player;
      const person = people.get(uid) ?? { uid, name, rank: player.rank, seen: 0, player };
      people.set(uid, Object.assign(person, { seen: Date.now(), player }));
      player.rank = person.rank;
    },
    onLeave(player) {
      const person = people.get(player.uid);
      if (person?.player === player) Object.assign(person, { seen: Date.now(), player: undefined });
    },
  };
}
