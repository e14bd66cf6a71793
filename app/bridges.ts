/**
 * What the pages reach of the shell: objects in their `window`, whose every call is answered asynchronously, and two
 * kinds of lines on their console.
 */

/** Whole line: the game wants the mouse back, which a page gets only after a click. */
export const RESUME_LOCK_LINE = '@@muralyx:resume-lock';
/** Begins a line; `{ state }` follows as JSON, what the player is doing. */
export const PRESENCE_LINE = '@@muralyx:presence';

export interface WindowMode {
  mode: 'windowed' | 'maximized' | 'fullscreen';
  /** Pixels. */
  width: number;
  height: number;
}

export interface RememberedLogin {
  name: string;
  /** Empty when only the name was kept. */
  pass: string;
}

/** `window.credStore` of the game page. */
export interface CredStore {
  load(): Promise<RememberedLogin | null>;
  save(name: string, pass: string): Promise<boolean>;
  clear(): Promise<void>;
}

/** `window.gameApp` of the game page. */
export interface GameApp {
  quit(): Promise<void>;
  getWindow(): Promise<WindowMode | null>;
  setWindow(mode: WindowMode): Promise<boolean>;
  /** The system refused the mode, and the window has this one; an older shell does not tell. */
  onWindow?(callback: (mode: WindowMode) => void): void;
}

export interface Progress {
  text: string;
  /** Width of the bar in percent; absent: the bar stays. */
  pct?: number;
}

export type UpdateAnswer = { ok: true; version: string; applied: number } | { ok: false; error: string };

/** All of it as text; empty where the server sent none. */
export interface NewsCard {
  title: string;
  date: string;
  text: string;
}

export interface NewsLink {
  label: string;
  url: string;
}

export type NewsAnswer = { ok: true; news: NewsCard[]; links: NewsLink[] } | { ok: false };

/** `window.launcher` of the launcher page. */
export interface LauncherBridge {
  getState(): Promise<{ version: string | null }>;
  update(): Promise<UpdateAnswer>;
  getNews(): Promise<NewsAnswer>;
  /** Both answer only when they failed: why, in words for players. */
  openLink(url: string): Promise<string | undefined>;
  start(): Promise<string | undefined>;
  onProgress(callback: (progress: Progress) => void): void;
}
