/** What has not answered within this time may be asked again, ms. */
export const PATIENCE = 4000;

/** Questions that open a window. However often the key is pressed, each is asked once for an answer. */
export interface Asking<Id> {
  /** Whose window opens with the answer. */
  readonly awaited: Id | undefined;
  /** `patience`: how long for, ms. */
  ask(id: Id, patience?: number): void;
  /** It may be asked again. */
  answered(): void;
  /** No window opens any more. */
  forget(): void;
}

/** `send` tells whether the question went out. */
export function createAsking<Id>(send: (id: Id) => boolean): Asking<Id> {
  let awaited: Id | undefined;
  /** On the page's clock, ms. */
  let silentUntil = 0;
  return {
    get awaited() {
      return awaited;
    },
    ask(id, patience = PATIENCE) {
      const now = performance.now();
      if ((id === awaited && now < silentUntil) || !send(id)) return;
      awaited = id;
      silentUntil = now + patience;
    },
    answered() {
      silentUntil = 0;
    },
    forget() {
      awaited = undefined;
    },
  };
}
