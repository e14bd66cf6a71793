import type { PaintContext } from './paintContext';

/** A call with the state it depends on, as one line of text. */
export interface RecordingContext extends PaintContext {
  calls: string[];
}

/** Stands in for a canvas where the drawing commands themselves are of interest. */
export function recordContext(): RecordingContext {
  const calls: string[] = [];
  const note =
    (name: string, paint: () => unknown[]) =>
    (...given: unknown[]) => {
      calls.push(
        [name, ...given.map((value) => (typeof value === 'object' ? 'sprite' : value)), ...paint()].join(' '),
      );
    };
  const filled = () => [context.globalAlpha, context.fillStyle];
  const nothing = () => [];
  const context: RecordingContext = {
    calls,
    ...{ globalAlpha: 1, fillStyle: '', strokeStyle: '', lineWidth: 1, lineCap: '' },
    beginPath: note('beginPath', nothing),
    closePath: note('closePath', nothing),
    moveTo: note('moveTo', nothing),
    lineTo: note('lineTo', nothing),
    arc: note('arc', nothing),
    ellipse: note('ellipse', nothing),
    fill: note('fill', filled),
    stroke: note('stroke', () => [
      context.globalAlpha,
      context.strokeStyle,
      context.lineWidth,
      context.lineCap,
    ]),
    fillRect: note('fillRect', filled),
    drawImage: note('drawImage', () => [context.globalAlpha]),
    setTransform: note('setTransform', nothing),
  };
  return context;
}
