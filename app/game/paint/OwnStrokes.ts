import type { LiveRun } from './LiveRun';
import type { PaintWork } from './paintWork';
import type { Stroke } from './StrokeCodec';

/** How long the server takes to answer, ms. */
export const paintLatency = { ms: 0 };
/** Longer answers come from a stall, ms. */
const LONGEST_MS = 500;
/** Strokes that cover more pixels stay where they are: drawing them anew would hold up the frame. About 2.5 ms. */
const MOST_PX = 1_000_000;

const waiting = new Set<OwnStrokes>();

/**
 * The own strokes on a surface that the server has not had yet when it sends what now arrives from others: the one that
 * is being made, and those on their way. Others' paint comes under them, as everybody else sees it.
 */
export class OwnStrokes {
  private runs: LiveRun[] = [];
  private isLifted = false;
  /** Paint that passes them by: it comes in many steps, and they stay as they are until `lay`. */
  private passing: PaintWork | null = null;

  add(run: LiveRun): void {
    this.runs.push(run);
    waiting.add(this);
  }

  /** Takes them off the surface, until `lay`, when the paint comes where they lie. */
  lift(work: PaintWork): void {
    if (this.isLifted || this.runs.length === 0 || work === this.passing) return;
    this.forget(performance.now());
    if (!this.runs.some((run) => run.meets(work))) {
      this.passing = work;
      return;
    }
    const effort = this.runs.reduce((sum, run) => sum + run.effort, 0);
    this.isLifted = effort < MOST_PX && this.runs.every(({ canLift }) => canLift);
    if (this.isLifted) for (let i = this.runs.length - 1; i >= 0; i--) this.runs[i].lift();
    else this.spoil();
  }

  /** Draws them anew over what came under them; false: they weren't lifted. */
  lay(): boolean {
    this.passing = null;
    if (!this.isLifted) return false;
    this.isLifted = false;
    for (const run of this.runs) run.lay();
    return true;
  }

  /** Something was drawn over them: they stay under it. */
  spoil(): void {
    for (const run of this.runs) run.spoil();
  }

  clear(): void {
    this.runs = [];
    this.isLifted = false;
    waiting.delete(this);
  }

  /** Finished strokes that the server has not had yet. */
  onTheirWay(): Stroke[] {
    this.forget(performance.now());
    return this.runs.filter(({ sentAt }) => Number.isFinite(sentAt)).map(({ stroke }) => stroke);
  }

  /** Lets go of what the server has had by now. */
  forget(now: number): void {
    const since = now - Math.min(paintLatency.ms, LONGEST_MS);
    while (this.runs[0]?.sentAt <= since) this.runs.shift();
    if (this.runs.length === 0) waiting.delete(this);
  }
}

/** Runs once per frame: what strokes cover takes memory. */
export function forgetSentStrokes(now: number): void {
  for (const strokes of waiting) strokes.forget(now);
}
