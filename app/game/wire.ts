/** A JSON message of the game server: `t` names its type, many families carry a sub-action in `a`. */
export interface Message {
  t: string;
  [field: string]: unknown;
}

/** Sends a message; false: not sent, because the connection is not open. */
export type Send = (message: Message) => boolean;

/** Sends a binary frame; false: not sent, because the connection is not open. */
export type SendBytes = (frame: Uint8Array) => boolean;
