import type { TellFault } from '../core/faults';
import type { Message } from '../wire';
import { createRights, type Rights } from './rights';

/** A tool for those who look after the city. Ordinary players never load one. */
export interface AdminTool {
  /** Message types that are its own. */
  messages?: Readonly<Record<string, (message: Message) => void>>;
  /** Every frame, after the aim is taken; `now` in ms. */
  update?(now: number): void;
}

export interface AdminEnv {
  /** Fetches the tools and makes them once. */
  load(): Promise<readonly AdminTool[]>;
  tellFault: TellFault;
}

/** What every player has of administration: his rights, and the tools as soon as he has one. */
export interface Admin {
  readonly rights: Rights;
  /** Hands a message to its tool; without the tools nobody waits for it. */
  hear(message: Message): void;
  update(now: number): void;
}

export function createAdmin({ load, tellFault }: AdminEnv): Admin {
  const rights = createRights();
  const handlers = new Map<string, (message: Message) => void>();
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
          for (const [type, handler] of Object.entries(messages ?? {})) handlers.set(type, handler);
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
    else handlers.get(message.t)?.(message);
  }

  return {
    rights,
    hear,
    update(now) {
      for (const tool of tools) tool.update?.(now);
    },
  };
}
