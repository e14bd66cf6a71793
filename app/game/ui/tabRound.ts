const CONTROLS = 'button:enabled, input:enabled, select:enabled, textarea:enabled, a[href]';

let isKept = false;

/** Past the last control Tab would leave the page, and no key would reach the game: it goes on with the first one. */
export function keepTabInPage(): void {
  if (isKept) return;
  isKept = true;
  // Who comes back from outside has left no control.
  document.body.prepend(edge(({ relatedTarget }) => focus(relatedTarget ? -1 : 0)));
  // Behind the body, since that still grows.
  document.documentElement.append(edge(() => focus(0)));
}

/** A window that the menu has opened covers it: Tab passes over what the mouse can't press. */
export function coverMenu(): void {
  const menu = document.querySelector<HTMLElement>('[data-layer=menu]');
  if (menu) menu.inert = document.querySelector('[data-layer=over]:not([hidden])') !== null;
}

function edge(reached: (event: FocusEvent) => void): HTMLElement {
  const element = document.createElement('i');
  element.tabIndex = 0;
  element.ariaHidden = 'true';
  element.style.cssText = 'position: fixed; outline: none';
  element.addEventListener('focus', reached);
  return element;
}

function focus(place: 0 | -1) {
  const controls = [...document.querySelectorAll<HTMLElement>(CONTROLS)];
  controls
    .filter((control) => control.checkVisibility({ visibilityProperty: true }) && !control.closest('[inert]'))
    .at(place)
    ?.focus();
}
