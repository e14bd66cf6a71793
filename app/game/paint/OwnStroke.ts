import type { LiveRun } from './LiveRun';
import { OwnLook } from './OwnLook';
import type { PaintSurface } from './PaintSurface';
import type { Bounds } from './paintBounds';
import type { Target } from './paintWork';
import { StrokeRun } from './StrokeRun';

/**
 * What a stroke of the player's own leaves on one surface. As paint work it draws the stroke once more, in its turn among
 * others' paint.
 */
export class OwnStroke extends StrokeRun {
  readonly live: LiveRun;
  readonly look: OwnLook;
  /** What lies under it, by tile. */
  readonly covered = new Map<number, ImageData>();
  /** What lay there when its turn came: until it is drawn, its look stays over that. */
  readonly before = new Map<number, ImageData>();
  /** It stands in the queue of its surface. */
  isQueued = false;
  /** It was taken off somewhere, where only its look is seen now: its turn is still to come. */
  isLifted = false;

  constructor(live: LiveRun, target: Target, from = live.from) {
    super(live.stroke, from, [target]);
    this.live = live;
    this.look = new OwnLook(live, from, target);
  }

  /** The same on the surface that takes the place of this one. */
  on(surface: PaintSurface): OwnStroke {
    const [target] = this.targets;
    const from = this.from === target.surface ? surface : this.from;
    const stroke = new OwnStroke(this.live, { ...target, surface }, from);
    stroke.isQueued = this.isQueued;
    stroke.isLifted = true;
    return stroke;
  }

  protected override canvasFor(target: Target, place: Readonly<Bounds>) {
    const context = super.canvasFor(target, place);
    target.surface.own.read(place, this.before);
    return context;
  }
}
