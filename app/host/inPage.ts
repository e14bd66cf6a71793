/**
 * Runs in every page before the page's own scripts. It is handed over as text, so it uses nothing from outside.
 * The page reaches the shell only through the methods made here.
 */
export function prepareWindow(
  objects: Record<string, Record<string, string>>,
  events: Record<string, Record<string, string>>,
): void {
  const page = window as unknown as Record<string, unknown>;
  const post = page.muralyxPost as ((text: string) => void) | undefined;
  if (!post) return;
  delete page.muralyxPost;

  const waiting = new Map<number, (answer: unknown) => void>();
  const listeners = new Map<string, ((value: unknown) => void)[]>();
  let last = 0;

  const request =
    (name: string) =>
    (...args: unknown[]) =>
      new Promise((resolve) => {
        waiting.set(++last, resolve);
        post(JSON.stringify({ id: last, name, args }));
      });
  for (const [name, methods] of Object.entries(objects)) {
    const bridge: Record<string, unknown> = {};
    for (const [method, requestName] of Object.entries(methods)) bridge[method] = request(requestName);
    for (const [method, event] of Object.entries(events[name] ?? {})) {
      bridge[method] = (listener: (value: unknown) => void) =>
        void listeners.set(event, [...(listeners.get(event) ?? []), listener]);
    }
    page[name] = Object.freeze(bridge);
  }
  page.muralyxAnswer = (id: number, answer: unknown) => {
    waiting.get(id)?.(answer);
    waiting.delete(id);
  };
  page.muralyxEvent = (event: string, value: unknown) => {
    for (const listener of listeners.get(event) ?? []) listener(value);
  };

  // Nothing the browser does by itself may interrupt the game: Ctrl is a key like any other.
  const editingKeys = /^(arrow|backspace|delete|home|end|insert|control|shift|meta)/;
  const isMac = /Mac OS/.test(navigator.userAgent);
  const isEditing = ({ key, code, altKey, shiftKey }: KeyboardEvent) => {
    const name = key.toLowerCase();
    // Keyboards that write no Latin letters take these shortcuts by the place of the key.
    const letter = /^[a-z]$/.test(name) ? name : code.replace('Key', '').toLowerCase();
    // With Shift these open a window in which the browser deletes its data.
    if (shiftKey && /^(backspace|delete)$/.test(name)) return false;
    return editingKeys.test(name) || (altKey || shiftKey ? /^[vz]$/ : /^[acvxyz]$/).test(letter);
  };
  const cancel = (event: Event) => event.preventDefault();
  window.addEventListener(
    'keydown',
    (event) => {
      // Ctrl and Alt together are AltGr, which writes characters.
      const isCommand = event.metaKey || (event.ctrlKey && !event.altKey);
      const shortcut = isCommand && !isEditing(event);
      const browserKey = /^(F\d+|Browser\w+)$/.test(event.code) && !event.altKey;
      // A Mac steps from word to word with it.
      const history = event.altKey && !isMac && /^(ArrowLeft|ArrowRight|Home)$/.test(event.code);
      const taskManager = event.shiftKey && event.code === 'Escape';
      if (shortcut || browserKey || history || taskManager) event.preventDefault();
    },
    true,
  );
  const zoom = (event: WheelEvent) => event.ctrlKey && event.preventDefault();
  window.addEventListener('wheel', zoom, { capture: true, passive: false });
  window.addEventListener('contextmenu', cancel);
  // A file let go over the window would replace the page.
  window.addEventListener(
    'dragover',
    (event) => event.dataTransfer?.types.includes('Files') && cancel(event),
  );
  window.addEventListener('drop', cancel);
  window.addEventListener('resize', () => post('{"name":"resized"}'));
  const tellFocus = () => post(JSON.stringify({ name: 'focus', args: [document.hasFocus()] }));
  for (const type of ['focus', 'blur']) window.addEventListener(type, tellFocus);
  tellFocus();
  window.open = () => null;

  // The window's picture is the page's.
  window.addEventListener('DOMContentLoaded', () => {
    for (const link of document.querySelectorAll('link[rel~=icon]')) link.remove();
    document.head.append(
      Object.assign(document.createElement('link'), { rel: 'icon', href: '/favicon.ico' }),
    );
  });
}
