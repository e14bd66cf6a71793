import type { Message } from '../../wire';
import type { AdminTool } from '../admin';
import { createModerationWindow } from './moderationWindow';
import { createWallTool, type WallToolEnv } from './wallTool';

export interface ModerationEnv extends WallToolEnv {
  /** The button in the menu: what it does, and whether there is news; none: no button. */
  setButton(open: (() => void) | null, news: boolean): void;
}

/** What moderators have: the window with reports and players, and the tool at the wall. */
export function createModeration(env: ModerationEnv): AdminTool {
  const { rights } = env;
  const window = createModerationWindow({ input: env.windows, rights, send: env.send });
  const wall = createWallTool(env);
  let news = false;

  function open() {
    setNews(false);
    window.setMod(true);
  }

  function setNews(next: boolean) {
    news = next && rights.modTabs.length > 0;
    env.setButton(rights.modTabs.length > 0 ? open : null, news);
  }

  function followRights() {
    if (wall.open && !rights.canMt()) wall.setMt(false);
    window.followRights();
    setNews(news);
  }
  rights.onChange(followRights);
  followRights();

  function onMod(message: Message) {
    const { a } = message;
    // Who works at the wall asks for a kick or a ban there, and reads the answer there.
    const isAtWall = wall.open && !window.open;
    if (isAtWall && (a === 'ok' || a === 'err')) wall.onAnswer(String(message.msg ?? ''), a === 'ok');
    else if (!isAtWall || (a !== 'players' && a !== 'bans')) window.onMod(message);
    if (a === 'badge' && !window.open) setNews(true);
  }

  return { messages: { mod: onMod, mt: wall.onMt }, update: wall.mtTick };
}
