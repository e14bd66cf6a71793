import type { IncomingMessage, ServerResponse } from 'node:http';
import type { MoveState, PlacedObject, SimWorld, VehicleRow } from '../app/game/sim/types';
import type { Message } from '../app/game/wire';
import type { Terrain } from '../app/game/world/terrain';
import type { Account } from './accounts';
import type { City } from './city/types';

/**
 * A message family: everything the server does for one feature. A new one is a file in `families/`
 * with `export function …Family(game: Game): Family` and one line in `families/index.ts`.
 */
export interface Family {
  /** Why an account may not come in; nothing: it may. */
  refusal?(account: Account): string | undefined;
  /** Handlers by message type. What they find wrong with a message they throw as `Nonsense`. */
  messages?: Record<string, (player: Player, message: Message) => void>;
  /** Handlers of binary frames by their first byte; they get the whole frame. */
  frames?: Record<number, (player: Player, frame: Uint8Array) => void>;
  /** Before the welcome: what the player starts with. What lasts over a reload is kept by his name. */
  onJoin?(player: Player): void;
  /** Fields this family adds to the welcome record. */
  welcome?(player: Player): Record<string, unknown>;
  /** The welcome was sent: the time for what the client expects right after it. */
  onWelcome?(player: Player): void;
  /** The objects of a chunk request were sent: what belongs to them follows, before `objs_done`. */
  onObjects?(player: Player, objects: readonly PlacedObject[]): void;
  /** An input command has moved the player by one step. */
  onCommand?(player: Player, command: Message): void;
  /** Before each round of snapshots, 20 times a second; dt in s. */
  onTick?(dt: number): void;
  /** Adds to the snapshot that one player gets. */
  onState?(player: Player, state: StateMessage): void;
  onLeave?(player: Player): void;
  /** Answers an HTTP request; false: it is for someone else. */
  onRequest?(request: IncomingMessage, response: ServerResponse): boolean;
}

export type FamilyMaker<F extends Family = Family> = (game: Game) => F;

/** What every family can build on. */
export interface Game {
  readonly players: ReadonlyMap<number, Player>;
  /** The ground rules and solid bodies all players share. */
  readonly world: SimWorld;
  readonly terrain: Terrain;
  readonly city: City;
  /** Commands a client may be ahead of real time. */
  readonly burst: number;
  /** Least time between two changes that one administrator makes to the city, ms. */
  readonly pause: number;
  /** Server time, ms. */
  now(): number;
  broadcast(message: Message): void;
  families(): Iterable<Family>;
  /** The one instance of another family, to call what it offers besides its messages. */
  use<F extends Family>(maker: FamilyMaker<F>): F;
}

export interface Rank {
  code: string;
  name: string;
  level: number;
  color: string;
}

export interface Player {
  readonly id: number;
  /** Number of his account; it stays the same at every login. */
  readonly uid: number;
  readonly name: string;
  rank: Rank;
  readonly admin: boolean;
  /** True on the account's first login. */
  readonly isNew: boolean;
  /** The shared world as this player's steps see it: his movement table and rope may differ. */
  readonly world: SimWorld;
  readonly move: MoveState;
  aim: number;
  /** Distance of the aim point, m. */
  ad: number;
  /** Last command applied. */
  seq: number;
  hp: number;
  maxHp: number;
  /** View factor, inside the server's limits. */
  view: number;
  /** What others see of him: further fields of his snapshot row (`he`, `tl`, `sp` …). */
  readonly look: Record<string, unknown>;
  send(message: Message): void;
  sendBytes(frame: Uint8Array): void;
  /** Ends the connection; the client shows the text on its login screen. */
  kick(text: string): void;
}

export interface StateMessage extends Message {
  ts: number;
  players: Record<string, unknown>[];
  bullets: Record<string, unknown>[];
  /** Animals in view. */
  mobs?: unknown[];
  veh: VehicleRow[];
}
