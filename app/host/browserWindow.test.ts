import type { Browser, CDPSession, Page } from 'puppeteer-core';
import { expect, test } from 'vitest';
import { browserWindow } from './browserWindow';
import type { WindowOptions } from './host';

test('a window in the background takes no mouse, and no key press makes it believe that it has the focus', async () => {
  const sent: string[] = [];
  const session = {
    async send(command: string) {
      sent.push(command);
      return { windowId: 1, result: { value: true } };
    },
  } as unknown as CDPSession;
  const other = { once() {} };
  const { controls, onFocus } = await browserWindow(
    other as unknown as Browser,
    other as unknown as Page,
    session,
    {} as WindowOptions,
  );
  for (const [hasFocus, expected] of [
    [false, []],
    [true, ['Input.dispatchKeyEvent', 'Runtime.evaluate']],
  ] as const) {
    onFocus(hasFocus);
    sent.length = 0;
    await controls.lockPointer('view');
    expect(sent).toEqual(expected);
  }
});
