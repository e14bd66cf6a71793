import type { ComponentChildren } from 'preact';
import type { InputClaims } from '../ui/claims';
import { Button, NoticeLine } from '../ui/controls';
import { createNotice } from '../ui/notice';
import { mountView } from '../ui/view';
import styles from './escMenu.module.css';
import type { Rank } from './session';

export interface EscMenuEnv {
  version: string;
  input: InputClaims;
  openSettings(): void;
  /** Opens the window for reporting a player. */
  openReport(): void;
  /** Reports the graffiti at the centre of the screen. */
  reportGraffiti(): void;
  logout(): void;
  /** Ends the game; none outside the shell. */
  quit: (() => void) | null;
}

export interface EscMenu {
  setMenu(open: boolean): void;
  /** The own player as the newest snapshot names him. */
  setPlayer(name: string, rank: Rank | null): void;
  /** Tells in the menu what became of a graffiti report. */
  say(text: string, ok: boolean, ms: number): void;
  /** What the moderation window's button does, and whether there is news for moderators; none: no button. */
  setModeration(open: (() => void) | null, news: boolean): void;
}

export function createEscMenu(env: EscMenuEnv): EscMenu {
  const view = mountView('menu', 'menu');
  const claim = env.input.window('menu', 'all', () => setMenu(false));
  const notice = createNotice(redraw);
  const state = { name: '', rank: null as Rank | null, moderation: null as (() => void) | null, news: false };

  function setMenu(open: boolean) {
    if (open) {
      claim.take();
      draw();
      view.show();
    } else {
      view.hide();
      claim.release();
    }
  }

  function draw() {
    const { name, rank, moderation, news } = state;
    const ranked = rank && rank.code !== 'user' ? rank : null;
    view.draw(
      <div
        class={styles.backdrop}
        onMouseDown={(event) => {
          if (event.target === event.currentTarget) setMenu(false);
        }}
      >
        <nav class={styles.menu}>
          <h1 class={styles.title}>Menu</h1>
          <p class={styles.hint}>The game keeps running for everyone else while the menu is open.</p>

          <div class={styles.player}>
            <span class={styles.initial}>{[...name][0]?.toUpperCase() ?? '?'}</span>
            <span class={styles.name} style={{ color: ranked?.color ?? undefined }}>
              <bdi>{name || '-'}</bdi>
            </span>
            <span class={styles.rank}>{ranked?.name || 'Player'}</span>
          </div>

          <Button class={styles.resume} kind="main" onClick={() => setMenu(false)}>
            Resume <kbd>Esc</kbd>
          </Button>
          <Item onClick={env.openSettings}>Settings</Item>
          <Item onClick={env.openReport}>Report player</Item>
          <Item onClick={env.reportGraffiti}>Report graffiti</Item>
          {notice.text && (
            <div class={styles.notice}>
              <NoticeLine notice={notice} />
            </div>
          )}
          {moderation && (
            <Item onClick={moderation} news={news}>
              Moderation
            </Item>
          )}

          <div class={styles.leave}>
            <Button kind="danger" onClick={env.logout}>
              Log out
            </Button>
            {env.quit && (
              <Button kind="danger" onClick={env.quit}>
                Quit game
              </Button>
            )}
          </div>
          <footer class={styles.version}>{env.version && `Version ${env.version}`}</footer>
        </nav>
      </div>,
    );
  }

  /** The menu is drawn anew when it opens. */
  function redraw() {
    if (view.shown) draw();
  }

  return {
    setMenu,
    setPlayer(name, rank) {
      if (name === state.name && rank === state.rank) return;
      state.name = name;
      state.rank = rank;
      redraw();
    },
    say: notice.say,
    setModeration(moderation, news) {
      state.moderation = moderation;
      state.news = news;
      redraw();
    },
  };
}

interface ItemProps {
  onClick(): void;
  news?: boolean;
  children: ComponentChildren;
}

function Item({ onClick, news, children }: ItemProps) {
  return (
    <button type="button" class={styles.item} onClick={onClick}>
      {children}
      {news && <i class={styles.news} title="News" />}
      <span class={styles.chevron}>›</span>
    </button>
  );
}
