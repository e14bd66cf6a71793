/*
 * Draws what surrounds every page, the line of news above and the tabs with their counts below,
 * and supplies the key hints and the logo. `Frame` keeps no state: it reads the app's state and
 * reports taps through `onTab` and touches through `onTouch`.
 */
import type { ComponentChildren } from 'preact';
import { Icon, type IconName } from './pieces';
import { litTab, type Page, TABS } from './places';
import type { TagfeedState } from './state';
import styles from './tagfeed.module.css';

/**
 * Keyed by the entries of TABS, so a tab added there without an icon and title here fails to
 * compile.
 */
const TAB_ICONS: Readonly<Record<(typeof TABS)[number], [icon: IconName, title: string]>> = {
  feed: ['house', 'Feed'],
  find: ['lens', 'Search'],
  notif: ['bell', 'Notifications'],
  msgs: ['plane', 'Messages'],
  me: ['person', 'Profile'],
};

/** The app's own line of news. */
export interface Toast {
  text: string;
  bad: boolean;
}

interface FrameProps {
  state: TagfeedState;
  toast: Toast | null;
  /**
   * Gets the tab's name even when that tab is already lit.
   */
  onTab(tab: Page): void;
  /**
   * Called when a touch starts on the page's content, not on the tabs or the toast.
   */
  onTouch(): void;
  /** The page. */
  children: ComponentChildren;
}

/** What stands around every page. */
export function Frame({ state, toast, onTab, onTouch, children }: FrameProps) {
  const lit = litTab(state);
  // Only these two tabs carry a count. The others fall back to 0 and show none; 9 is still written
  // out, 10 becomes '9+'.
  const badge: Partial<Record<Page, number>> = { notif: state.unread, msgs: state.dmUnread };
  return (
    <div class={styles.tagfeed}>
      {toast && (
        <p class={styles.toast} data-bad={toast.bad} role="status">
          {toast.text}
        </p>
      )}
      <div class={styles.content} onTouchStart={onTouch}>
        {children}
      </div>
      <nav class={styles.tabs}>
        {TABS.map((name) => {
          const [icon, title] = TAB_ICONS[name];
          const count = badge[name] ?? 0;
          return (
            <button
              type="button"
              key={name}
              title={title}
              aria-pressed={name === lit}
              onClick={() => onTab(name)}
            >
              <Icon name={icon} />
              {count > 0 && <em>{count > 9 ? '9+' : count}</em>}
            </button>
          );
        })}
      </nav>
    </div>
  );
}

/** What the keys of the small phone do. */
export function hintOf({ tab, profile }: TagfeedState): string {
  if (tab === 'avpick') return '←→ Tab · ↑↓ Photo · ↵ Save · ⌫ Back';
  // Only on the player's own profile does Enter start a post. Somebody else's, or one still
  // loading, gets the general line at the end.
  if (tab === 'me' && profile?.me) return '←→ Tab · ↑↓ Scroll · ↵ New post · ⌫ Back';
  if (tab === 'feed') return '←→ Tab · ↑↓ Post · ↵ ♥ · ⌫';
  return '←→ Tab · ↑↓ Scroll · ⌫ Back';
}

/** A spray can's ring with a lens, in the city's lime. */
export const Logo = () => (
  <svg viewBox="0 0 48 48" class={styles.logo} aria-hidden="true">
    <rect width="48" height="48" fill="#0b1a1f" />
    <path d="M14 18h20M24 18v18" stroke="#c6ff3d" stroke-width="6" stroke-linecap="round" />
    <circle cx="35" cy="34" r="3" fill="#c6ff3d" />
    <path d="M13 27v5M35 25v3" stroke="#c6ff3d" stroke-width="2" stroke-linecap="round" />
  </svg>
);
