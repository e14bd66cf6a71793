/** How long a finger or pen rests, ms, and how far it may tremble, px. */
const TIME = 480;
const SLACK = 8;

export interface LongPress {
  /** For the element that holds what can be pressed. */
  readonly handlers: {
    onPointerDown(event: PointerEvent): void;
    onPointerMove(event: PointerEvent): void;
    onPointerUp(): void;
    onPointerCancel(): void;
    onClickCapture(event: MouseEvent): void;
  };
  cancel(): void;
}

/** A finger or pen that rests on something; the click that ends the press is taken. A mouse has its right button. */
export function createLongPress(run: (target: Element) => void): LongPress {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let from = { x: 0, y: 0 };
  let done = false;
  const cancel = () => clearTimeout(timer);

  return {
    cancel,
    handlers: {
      onPointerDown({ pointerType, target, clientX: x, clientY: y }) {
        cancel();
        done = false;
        if (pointerType === 'mouse' || !(target instanceof Element)) return;
        from = { x, y };
        timer = setTimeout(() => {
          done = true;
          navigator.vibrate?.(15);
          run(target);
        }, TIME);
      },
      onPointerMove({ clientX, clientY }) {
        if (Math.hypot(clientX - from.x, clientY - from.y) > SLACK) cancel();
      },
      onPointerUp: cancel,
      onPointerCancel: cancel,
      onClickCapture(event) {
        if (done) event.stopPropagation();
        done = false;
      },
    },
  };
}
