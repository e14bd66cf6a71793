import type { Random } from '../sim/random';
import type { Bounds } from './paintBounds';
import { UNHURRIED } from './paintPace';
import type { Target } from './paintWork';
import { StrokeRun } from './StrokeRun';

/** A stroke that the player makes here, drawn as it grows over all that is there. */
export class LiveRun extends StrokeRun {
  /** When it was handed to the server, ms; infinite while it is being made. */
  sentAt = Number.POSITIVE_INFINITY;

  /** Draws point i at once; `rng` is the generator for the stroke's own surface. */
  drawPoint(i: number, rng: Random): void {
    this.generators.set(this.from, rng);
    for (const target of this.targets) this.drawOn(target, i, UNHURRIED);
  }

  protected override canvasFor(target: Target, bounds: Readonly<Bounds>) {
    const { own, picture } = target.surface;
    own.keep(this, target, bounds);
    return picture.use();
  }
}
