import type { TellFault } from '../core/faults';
import type { Point } from '../sim/types';
import type { Message } from '../wire';
import { createRights, type Rights } from './rights';

/** A tool for those who look after the city. Ordinary players never load one. */
export interface AdminTool {
  /** By message type; also of messages that others handle, right after them. */
  messages?: Readonly<Record<string, (message: Message) => void>>;
  /** Every frame, after the aim is taken; `now` in ms. */
  update?(now: number): void;
  /** At the end of every frame. */
  afterFrame?(): void;
  /** A second place around which the world has to be loaded. */
  center?(): Point | null;
}

export interface AdminEnv {
  /** Fetches the tools and makes them once. */
  load(): Promise<readonly AdminTool[]>;
  tellFault: TellFault;
}

/** What every player has of administration: his rights, and the tools as soon as he has one. */
export interface Admin {
  readonly rights: Rights;
  /** Hands a message to the tools that wait for its type. */
  hear(message: Message): void;
  update(now: number): void;
  afterFrame(): void;
  center(): Point | null;
}

export function createAdmin({ load, tellFault }: AdminEnv): Admin {
  const rights = createRights();
  const handlers = new Map<string, ((message: Message) => void)[]>();
  let tools: readonly AdminTool[] = [];
  let loading = false;
  /** What came for the tools while they were on their way. */
  let waiting: Message[] = [];

  rights.onChange(() => {
    if (loading || rights.modTabs.length === 0) return;
    loading = true;
    load().then(
      (loaded) => {
        tools = loaded;
        for (const { messages } of loaded)
          for (const [type, handler] of Object.entries(messages ?? {}))
            handlers.set(type, [...(handlers.get(type) ?? []), handler]);
        waiting.forEach(hear);
        waiting = [];
      },
      (error) => {
        // The next list of rights tries again.
        loading = false;
        waiting = [];
        tellFault('Loading the admin tools', error);
      },
    );
  });

  function hear(message: Message) {
    if (loading && tools.length === 0) waiting.push(message);
    else for (const handler of handlers.get(message.t) ?? []) handler(message);
  }

  return {
    rights,
    hear,
    update(now) {
      for (const tool of tools) tool.update?.(now);
    },
    afterFrame() {
      for (const tool of tools) tool.afterFrame?.();
    },
    center() {
      for (const tool of tools) {
        const center = tool.center?.();
        if (center) return center;
      }
      return null;
    },
  };
}
