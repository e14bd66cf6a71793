import type { Random } from '../../sim/random';
import type { Bounds } from '../paintBounds';
import { UNHURRIED } from '../paintPace';
import type { PaintSurface } from './PaintSurface';
import type { Sheet, Target } from './paintWork';
import { StrokeRun } from './StrokeRun';

/** A stroke that the player makes here, drawn as it grows over all that is there. */
export class OwnStroke extends StrokeRun {
  /** When it was handed to the server, ms; infinite while it is being made. */
  sentAt = Number.POSITIVE_INFINITY;

  get isFinished(): boolean {
    return this.sentAt < Number.POSITIVE_INFINITY;
  }

  /** Draws point i at once; `rng` is the generator for the stroke's own surface. */
  drawPoint(i: number, rng: Random): void {
    this.generators.set(this.from, rng);
    for (const target of this.targets) this.drawOn(target, i, UNHURRIED);
  }

  /** A surface is built anew: the stroke goes on where it was. */
  move(before: PaintSurface, after: PaintSurface): void {
    if (this.from === before) this.from = after;
    const rng = this.generators.get(before);
    if (rng) this.generators.set(after, rng);
    for (const target of this.targets) {
      if (target.surface === before) Object.assign(target, { surface: after, isGone: false });
    }
  }

  protected override sheetFor({ surface }: Target, place: Readonly<Bounds>): Sheet {
    return surface.own.sheetForHand(this, place);
  }
}
