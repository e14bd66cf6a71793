/** The tabs of the moderation window, in their order. Each also grants tools of its own. */
export const MOD_ORDER = ['reports', 'graffiti', 'players', 'bans', 'perms'] as const;

export type ModTab = (typeof MOD_ORDER)[number];

/** The tabs as the window names them. */
export const MOD_LABELS: readonly (readonly [tab: ModTab, label: string])[] = [
  ['reports', 'Reports'],
  ['graffiti', 'Graffiti'],
  ['players', 'Players'],
  ['bans', 'Bans'],
  ['perms', 'Permissions'],
];

/** What the server lets this player do for the city. It decides again about every wish. */
export interface Rights {
  /** The granted tabs, in their order. */
  readonly modTabs: readonly ModTab[];
  /** Administrators have every tool. */
  isAdmin(): boolean;
  /** Moderators of graffiti have the tool at the wall. */
  canMt(): boolean;
  /** Takes the list of the welcome and of every `modinfo`. */
  setModInfo(tabs: unknown): void;
  /** Told after each new list. */
  onChange(listener: () => void): void;
}

export function createRights(): Rights {
  let modTabs: readonly ModTab[] = [];
  const listeners: (() => void)[] = [];
  return {
    get modTabs() {
      return modTabs;
    },
    isAdmin: () => modTabs.includes('perms'),
    canMt: () => modTabs.includes('graffiti'),
    setModInfo(tabs) {
      modTabs = MOD_ORDER.filter((tab) => Array.isArray(tabs) && tabs.includes(tab));
      for (const listener of listeners) listener();
    },
    onChange: (listener) => void listeners.push(listener),
  };
}
