import { PRESENCE_LINE } from './bridges';
import { connectDiscord, type DiscordClient } from './discordClient';
import type { HostWindow } from './host/host';

export interface Presence {
  details?: string;
  state?: string;
}

export interface PresenceOptions {
  /** Discord application that the activity belongs to; empty: the relay stays off. */
  applicationId: string;
}

/** Wait before another try after Discord was unreachable or went away, ms. */
const RETRY_MS = 15_000;
/** Least time between two updates; Discord accepts only about five in 20 s. */
const MIN_GAP_MS = 15_000;
const MOST_CHARACTERS = 128;

/** Shows in Discord what the player is doing, as long as a Discord client runs on this computer. */
export function createPresence({ applicationId }: PresenceOptions) {
  const startTime = Date.now();
  let wanted: Presence = { state: 'In the launcher' };
  let client: DiscordClient | undefined;
  let ready = false;
  let stopped = true;
  let lastSent = Number.NEGATIVE_INFINITY;
  let retryTimer: NodeJS.Timeout | undefined;
  let sendTimer: NodeJS.Timeout | undefined;

  function connect() {
    retryTimer = undefined;
    client = connectDiscord(applicationId, {
      onReady() {
        ready = true;
        lastSent = Number.NEGATIVE_INFINITY;
        scheduleSend();
      },
      onGone() {
        ready = false;
        retryTimer ??= setTimeout(connect, RETRY_MS);
      },
    });
  }

  function scheduleSend(wait = 0) {
    sendTimer ??= setTimeout(sendNow, wait);
  }

  function sendNow() {
    sendTimer = undefined;
    if (!ready) return;
    const wait = lastSent + MIN_GAP_MS - performance.now();
    if (wait > 0) return scheduleSend(wait);
    lastSent = performance.now();
    client?.setActivity({
      timestamps: { start: startTime },
      instance: false,
      ...(wanted.details && { details: wanted.details.slice(0, MOST_CHARACTERS) }),
      ...(wanted.state && { state: wanted.state.slice(0, MOST_CHARACTERS) }),
    });
  }

  function setPresence(presence: unknown) {
    if (typeof presence !== 'object' || presence === null) return;
    const { details, state } = presence as Record<string, unknown>;
    wanted = { details: toText(details), state: toText(state) };
    scheduleSend();
  }

  function attach(page: Pick<HostWindow, 'onConsoleLine'>) {
    page.onConsoleLine((line) => {
      if (!line.startsWith(PRESENCE_LINE)) return;
      try {
        setPresence(JSON.parse(line.slice(PRESENCE_LINE.length)));
      } catch {
        // not a state
      }
    });
  }

  return {
    start(page?: Pick<HostWindow, 'onConsoleLine'>) {
      if (page) attach(page);
      if (!stopped || !applicationId) return;
      stopped = false;
      connect();
    },
    attach,
    setPresence,
    stop() {
      stopped = true;
      clearTimeout(retryTimer);
      clearTimeout(sendTimer);
      retryTimer = undefined;
      sendTimer = undefined;
      if (ready) client?.setActivity(null);
      client?.close();
      ready = false;
    },
  };
}

function toText(value: unknown): string | undefined {
  return value === undefined || value === null ? undefined : String(value);
}
