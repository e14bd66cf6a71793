/** What the shell asks of whatever shows its windows. */
export interface Host {
  openWindow(options: WindowOptions): Promise<HostWindow>;
}

export interface WindowOptions {
  /** Names the window's own storage; it outlives the window. */
  name: string;
  width: number;
  height: number;
  /** Smaller sizes are set right after the player let go. */
  minWidth?: number;
  minHeight?: number;
  /** The window keeps its size and is never maximised. */
  fixedSize?: boolean;
  icon: string;
  /** Extra rule for what the page may load, as a Content-Security-Policy. */
  contentPolicy: string;
  bridge: Bridge;
}

/** The objects a page finds in its `window`, each method with the name of the request it sends. */
export interface Bridge {
  objects: Record<string, Record<string, string>>;
  /** `on…` methods that hand each event of a name to the page's callback. */
  events?: Record<string, Record<string, string>>;
  answer(request: string, args: unknown[]): Promise<unknown>;
}

export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen';

export interface Area {
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface HostWindow {
  readonly closed: boolean;
  /**
   * Shows a page file of the folder; the page can load what lies in that folder. Answers when the page shows
   * something: until then the window is next to nothing, and waits for its size.
   */
  load(folder: string, file: string, parameters?: Record<string, string>): Promise<void>;
  send(event: string, value: unknown): void;
  onClosed(listener: () => void): void;
  /** Whole console lines that consist of text. */
  onConsoleLine(listener: (line: string) => void): void;
  close(): Promise<void>;
  focus(): Promise<void>;

  state(): Promise<WindowState>;
  /** Answers when the window has reached the state. */
  setState(state: WindowState): Promise<void>;
  bounds(): Promise<Area>;
  setBounds(bounds: Area): Promise<void>;
  /** The display that holds the window, without the system's bars. */
  workArea(): Promise<Area>;

  /** Locks the pointer on an element as if the player had clicked; nothing while the window lacks the focus. */
  lockPointer(elementId: string): Promise<void>;
}
