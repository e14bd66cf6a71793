import type { ComponentChildren } from 'preact';
import { apart } from '../../../ui/format';
import type { Message } from '../../../wire';

/** One page of the Mod Panel. */
export interface PanelTab {
  /** It is about the player chosen above. */
  readonly ofPlayer?: boolean;
  /** The page comes into view. */
  show?(): void;
  /** It goes away again, or the panel closes. */
  hide?(): void;
  /** Another player was chosen, or his values may have changed; `wasRefused`: since a wish was refused. */
  load?(player: number, wasRefused: boolean): void;
  /** Several times a second while it is in view; `now` in ms. */
  tick?(now: number): void;
  /** A wish was granted while the page is in view. */
  granted?(): void;
  /** A wish was refused: controls show again what the server has. */
  refused?(): void;
  /** Answers to the panel, by action. */
  replies?: Readonly<Record<string, (message: Message) => void>>;
  /** What the game hears besides, by message type, while the page is in view. */
  hears?: Readonly<Record<string, (message: Message) => void>>;
  draw(): ComponentChildren;
}

export interface PanelPlayer {
  id: number;
  name: string;
}

/** What a page uses of its panel. */
export interface PanelDesk {
  /** Sends a wish; false: it was not sent. */
  send(action: string, fields?: object): boolean;
  /** The same, once however often it is pressed at once: for what nobody means twice. */
  once(action: string, fields?: object): boolean;
  /** `ms` 0: stays until the next text. */
  note(text: string, ok?: boolean, ms?: number): void;
  redraw(): void;
  /** The chosen player; 0: none yet. */
  readonly target: number;
  readonly ownId: number;
  readonly players: readonly PanelPlayer[];
}

/** The player list for a choice, the own name marked. */
export const playerOptions = ({ players, ownId }: PanelDesk) =>
  players.map(({ id, name }) => [String(id), id === ownId ? `${apart(name)} (ich)` : name] as const);

/** A number as an administrator has typed it; nothing for an empty field or any other text. */
export function typedNumber(text: string): number | undefined {
  const value = text.trim() === '' ? Number.NaN : Number(text);
  return Number.isFinite(value) ? value : undefined;
}

/** At most three decimals, as the fields show numbers. */
export const shortNumber = (value: number): string => String(Math.round(value * 1000) / 1000);
