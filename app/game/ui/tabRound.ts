const CONTROLS = 'button:enabled, input:enabled, select:enabled, textarea:enabled, a[href]';

/** Past the last control Tab would leave the page, and no key would reach the game: it goes on with the first one. */
export function keepTabInPage(): void {
  // Who comes back from outside has left no control.
  const start = edge(({ relatedTarget }) => controlAt(relatedTarget ? -1 : 0)?.focus());
  document.body.prepend(start);
  // Behind the body, since that still grows. A loading screen has no controls.
  document.documentElement.append(edge(() => (controlAt(0) ?? start).focus()));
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

function controlAt(place: 0 | -1): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>(CONTROLS)]
    .filter((control) => control.checkVisibility({ visibilityProperty: true }) && !control.closest('[inert]'))
    .at(place);
}
