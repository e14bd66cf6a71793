import { expect, test, vi } from 'vitest';
import type { Claim, Hold, WindowName } from '../ui/claims';
import { createWindows } from './windows';

vi.stubGlobal('document', { activeElement: null });
vi.stubGlobal('HTMLElement', class {});

function openWindow(windows: ReturnType<typeof createWindows>, name: WindowName, hold: Hold): Claim {
  const claim: Claim = windows.window(name, hold, () => claim.release());
  claim.take();
  return claim;
}

test('closing one window leaves the input with the others', () => {
  const windows = createWindows(vi.fn());
  const menu = openWindow(windows, 'menu', 'all');
  const inventory = openWindow(windows, 'inventory', 'walking');
  menu.release();
  expect(windows.menuOpen).toBe(true);
  expect(windows.mayWalk).toBe(true);
  inventory.release();
  expect(windows.pointerTaken).toBe(false);
});

test('Escape closes one window at a time, topmost first', () => {
  const windows = createWindows(vi.fn());
  const menu = openWindow(windows, 'menu', 'all');
  const settings = openWindow(windows, 'settings', 'all');
  expect(windows.closeTopmost()).toBe(true);
  expect([settings.held, menu.held]).toEqual([false, true]);
  windows.closeTopmost();
  expect(menu.held).toBe(false);
  expect(windows.closeTopmost()).toBe(false);
});

test('sticker and small phone leave the hand when a window opens, so that its keys and Escape are its own', () => {
  const windows = createWindows(vi.fn());
  const sticker = openWindow(windows, 'sticker', 'nothing');
  const phone = openWindow(windows, 'phone', 'nothing');
  expect([sticker.held, phone.held]).toEqual([true, true]);
  const shop = openWindow(windows, 'inventory', 'walking');
  expect([sticker.held, phone.held]).toEqual([false, false]);
  windows.closeTopmost();
  expect(shop.held).toBe(false);
  phone.take('all');
  expect(phone.held).toBe(true);
});
