/** An audio engine for tests: no sound, but a clock to move and values that follow their schedule. */

interface Step {
  kind: 'set' | 'line' | 'approach';
  value: number;
  time: number;
  constant: number;
}

export class FakeParam {
  private steps: Step[] = [];
  private readonly engine: FakeEngine;
  private readonly initial: number;

  constructor(engine: FakeEngine, initial: number) {
    this.engine = engine;
    this.initial = initial;
  }

  get value(): number {
    return this.at(this.engine.currentTime);
  }

  set value(value: number) {
    this.add('set', value, this.engine.currentTime);
  }

  setValueAtTime = (value: number, time: number) => this.add('set', value, time);
  linearRampToValueAtTime = (value: number, time: number) => this.add('line', value, time);
  setTargetAtTime = (value: number, time: number, constant: number) =>
    this.add('approach', value, time, constant);

  cancelScheduledValues(time: number): void {
    this.steps = this.steps.filter((step) => step.time < time);
  }

  at(time: number): number {
    let value = this.initial;
    let since = 0;
    for (const [i, step] of this.steps.entries()) {
      const next = this.steps[i + 1];
      if (step.kind === 'line' && time < step.time) {
        return value + ((step.value - value) * (time - since)) / (step.time - since);
      }
      if (step.time > time) break;
      const until = next && next.time <= time ? next.time : time;
      value =
        step.kind === 'approach'
          ? step.value + (value - step.value) * Math.exp(-(until - step.time) / step.constant)
          : step.value;
      since = step.time;
    }
    return value;
  }

  private add(kind: Step['kind'], value: number, time: number, constant = 0): void {
    if (![value, time, constant].every(Number.isFinite)) throw new TypeError('The value is non-finite');
    const index = this.steps.findIndex((step) => step.time > time);
    this.steps.splice(index < 0 ? this.steps.length : index, 0, { kind, value, time, constant });
  }
}

class FakeNode {
  outputs: FakeNode[] = [];
  connect(node: FakeNode): FakeNode {
    this.outputs.push(node);
    return node;
  }
  disconnect(): void {
    this.outputs = [];
  }
}

export class FakeSource extends FakeNode {
  buffer?: { name: string; duration: number };
  loop = false;
  loopStart = 0;
  loopEnd = 0;
  playbackRate: FakeParam;
  onended?: () => void;
  started: number[] = [];
  stopsAt = Number.POSITIVE_INFINITY;

  constructor(engine: FakeEngine) {
    super();
    this.playbackRate = new FakeParam(engine, 1);
  }

  start(...when: number[]): void {
    this.started = when;
    const [time, offset, length] = when;
    if (!this.loop)
      this.stopsAt = time + (length ?? this.buffer!.duration - offset) / this.playbackRate.value;
  }

  stop(time: number): void {
    this.stopsAt = time;
  }
}

export class FakeEngine {
  currentTime = 0;
  state = 'running';
  destination = new FakeNode();
  sources: FakeSource[] = [];

  createGain = () => Object.assign(new FakeNode(), { gain: new FakeParam(this, 1) });
  createStereoPanner = () => Object.assign(new FakeNode(), { pan: new FakeParam(this, 0) });
  createBufferSource(): FakeSource {
    const source = new FakeSource(this);
    this.sources.push(source);
    return source;
  }

  /** Every sound file holds its own name and length in seconds: "rain 7". */
  async decodeAudioData(data: ArrayBuffer) {
    const [name, seconds] = new TextDecoder().decode(data).split(' ');
    if (!seconds) throw new Error('not a sound');
    return { name, duration: Number(seconds), length: Number(seconds) * 100, sampleRate: 100 };
  }

  async resume(): Promise<void> {
    this.state = 'running';
  }

  /** Lets time pass and ends what is over. */
  pass(seconds: number): void {
    this.currentTime += seconds;
    for (const source of this.sources.splice(0)) {
      if (source.stopsAt <= this.currentTime) source.onended?.();
      else this.sources.push(source);
    }
  }

  /** The sources that sound or will, with their present loudness up to the group's stage. */
  playing(): { name: string; starts: number; gain: number; pan: number }[] {
    return this.sources.map((source) => {
      let gain = 1;
      let pan = 0;
      let node: FakeNode & { gain?: FakeParam; pan?: FakeParam } = source;
      while (node.outputs.length > 0 && node.outputs[0].outputs.length > 0) {
        node = node.outputs[0];
        if (node.outputs[0] === this.destination) break;
        gain *= node.gain?.value ?? 1;
        pan += node.pan?.value ?? 0;
      }
      return { name: source.buffer!.name, starts: source.started[0], gain, pan };
    });
  }
}
