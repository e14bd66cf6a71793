import type { SoundDef, SoundLayer } from './catalog';
import { distanceGain, seekInLoop, stereoPan } from './soundMath';

/** What a play answers. A refused play answers `NOOP`, so callers never test for refusal. */
export interface SoundHandle {
  /** True once the sound has finished. */
  readonly ended: boolean;
  /** Engine time in seconds at which it starts. */
  readonly t0?: number;
  /** Length of one pass in seconds. */
  readonly len?: number;
  /** Moves a positioned sound (metres). */
  setPosition(x: number, y: number, z: number): void;
  setRate(rate: number): void;
  /** Factor on the volume of the entry; replaces the volume given at the start. */
  setVolume(factor: number): void;
  /** Fades out over `fade` seconds and stops. */
  stop(fade?: number): void;
}

export const NOOP: SoundHandle = Object.freeze({
  ended: true,
  setPosition() {},
  setRate() {},
  setVolume() {},
  stop() {},
});

export interface Listener {
  x: number;
  y: number;
  z: number;
  yaw: number;
}

/** A buffer with the part of it that repeats, in seconds. */
export interface LoopPlan {
  buffer: AudioBuffer;
  start: number;
  end: number;
}

/** What a voice uses of the manager. */
export interface VoiceHost {
  readonly listener: Readonly<Listener>;
  /** Gain stage of a volume group. */
  output(group: string): AudioNode;
  _loopBuf(buffer: AudioBuffer, start: number, length: number, crossfade: number): LoopPlan;
}

export interface VoiceOptions {
  loop: boolean;
  volume: number;
  rate: number;
  position?: { x: number; y: number; z: number };
  /** Seconds until the start. */
  delay: number;
  noFade: boolean;
  seek: number;
  /** Section of the file in seconds; a length of 0 goes to the end. */
  start: number;
  length: number;
  /** In place of the fade-in of the entry. */
  fadeIn?: number;
}

/** A voice that the manager keeps in its lists. */
export interface RunningVoice extends SoundHandle {
  readonly t0: number;
  readonly len: number;
  /** What its distance leaves of it, 0 to 1. */
  readonly heard: number;
  /** Follows a moved listener. */
  place(): void;
}

/** One file that sounds: source, volume and fades, and in space also distance and stereo place. */
export class Voice implements RunningVoice {
  ended = false;
  readonly t0: number;
  readonly len: number;
  private readonly source: AudioBufferSourceNode;
  private readonly gain: GainNode;
  private distance?: GainNode;
  private panner?: StereoPannerNode;
  private readonly position?: { x: number; y: number; z: number };
  private readonly fadeIn: number;
  /** Engine time at which a one-shot begins to fade out. */
  private readonly fadeOutAt: number;
  private stopping = false;
  private level: number;
  private rate: number;
  private placedGain = 1;
  private placedPan = 0;
  private readonly ctx: BaseAudioContext;
  private readonly host: VoiceHost;
  private readonly def: SoundDef;
  private readonly onGone: (voice: Voice) => void;

  /** `onGone` runs when the voice is stopped or ends by itself, possibly twice. */
  constructor(
    ctx: BaseAudioContext,
    host: VoiceHost,
    def: SoundDef,
    buffer: AudioBuffer,
    options: VoiceOptions,
    onGone: (voice: Voice) => void,
  ) {
    this.ctx = ctx;
    this.host = host;
    this.def = def;
    this.onGone = onGone;
    this.level = options.volume;
    this.rate = options.rate;
    const { start, length } = options;

    const plan = options.loop ? host._loopBuf(buffer, start, length, def.loopFade) : undefined;
    this.source = ctx.createBufferSource();
    this.source.buffer = plan?.buffer ?? buffer;
    this.source.playbackRate.value = options.rate;
    this.gain = ctx.createGain();
    let last: AudioNode = this.source.connect(this.gain);
    if (def.spatial && options.position) {
      this.position = { ...options.position };
      this.distance = ctx.createGain();
      last = last.connect(this.distance);
      if (ctx.createStereoPanner) {
        this.panner = ctx.createStereoPanner();
        last = last.connect(this.panner);
      }
      this._spatial(true);
    }
    last.connect(host.output(def.group));

    this.t0 = ctx.currentTime + options.delay;
    const available = Math.max(0.01, buffer.duration - start);
    const section = length > 0 ? Math.min(length, available) : available;
    this.len = section / options.rate;
    const fadeIn = options.noFade ? 0 : Math.max(0, options.fadeIn ?? def.fadeIn);
    this.fadeIn = options.loop ? fadeIn : Math.min(fadeIn, this.len);
    const fadesOut = !options.loop && def.fadeOut > 0;
    this.fadeOutAt = fadesOut
      ? this.t0 + Math.max(this.fadeIn, this.len - def.fadeOut)
      : Number.POSITIVE_INFINITY;
    this.planGain();

    this.source.onended = () => this.cleanUp();
    if (plan) {
      this.source.loop = true;
      this.source.loopStart = plan.start;
      this.source.loopEnd = plan.end;
      this.source.start(this.t0, plan.start + seekInLoop(plan.end - plan.start, options.seek));
    } else if (length > 0) {
      this.source.start(this.t0, start, section);
    } else {
      this.source.start(this.t0, start);
    }
  }

  get heard(): number {
    return this.placedGain;
  }

  setPosition(x: number, y: number, z: number): void {
    if (!this.position) return;
    this.position.x = x;
    this.position.y = y;
    this.position.z = z;
    this._spatial(false);
  }

  setRate(rate: number): void {
    if (this.ended || !noticeable(rate, this.rate)) return;
    this.rate = rate;
    this.source.playbackRate.setTargetAtTime(rate, this.ctx.currentTime, 0.05);
  }

  setVolume(factor: number): void {
    const level = factor * this.def.volume;
    const now = this.ctx.currentTime;
    const fadingOut = this.stopping || now >= this.fadeOutAt;
    if (this.ended || fadingOut || !noticeable(level, this.level)) return;
    this.level = level;
    if (now <= this.t0) {
      this.planGain();
      return;
    }
    holdValue(this.gain.gain, now);
    this.gain.gain.setTargetAtTime(level, now, 0.05);
    this.planFadeOut();
  }

  stop(fade?: number): void {
    if (this.ended) return;
    const now = this.ctx.currentTime;
    const end = now + Math.max(0.01, fade ?? (this.def.fadeOut || 0.05));
    this.stopping = true;
    holdValue(this.gain.gain, now);
    this.gain.gain.linearRampToValueAtTime(0, end);
    this.source.stop(end);
    this.onGone(this);
  }

  place(): void {
    if (this.position) this._spatial(false);
  }

  /** Distance gain and stereo place: at once for a new voice, else smoothly and only on a change one can hear. */
  private _spatial(atOnce: boolean): void {
    if (!this.position || !this.distance) return;
    const { listener } = this.host;
    const dx = this.position.x - listener.x;
    const dy = this.position.y - listener.y;
    const dz = this.position.z - listener.z;
    const gain = distanceGain(Math.hypot(dx, dy, dz), this.def.refDist, this.def.maxDist);
    const pan = stereoPan(dx, dz, listener.yaw, this.def.panNear);
    if (atOnce || noticeable(gain, this.placedGain)) {
      this.placedGain = gain;
      this.approach(this.distance.gain, gain, atOnce);
    }
    if (this.panner && (atOnce || noticeable(pan, this.placedPan))) {
      this.placedPan = pan;
      this.approach(this.panner.pan, pan, atOnce);
    }
  }

  private approach(param: AudioParam, value: number, atOnce: boolean): void {
    if (atOnce) param.value = value;
    else param.setTargetAtTime(value, this.ctx.currentTime, 0.03);
  }

  /** The whole course of the volume, as long as the voice has not started. */
  private planGain(): void {
    const { gain } = this.gain;
    const first = this.fadeIn > 0 ? 0 : this.level;
    gain.cancelScheduledValues(0);
    // Without this a change right after the start would hold the stage's initial full volume.
    gain.value = first;
    gain.setValueAtTime(first, this.t0);
    if (this.fadeIn > 0) gain.linearRampToValueAtTime(this.level, this.t0 + this.fadeIn);
    this.planFadeOut();
  }

  private planFadeOut(): void {
    if (this.fadeOutAt === Number.POSITIVE_INFINITY) return;
    this.gain.gain.setValueAtTime(this.level, this.fadeOutAt);
    this.gain.gain.linearRampToValueAtTime(0, this.t0 + this.len);
  }

  private cleanUp(): void {
    if (this.ended) return;
    this.ended = true;
    this.source.disconnect();
    this.gain.disconnect();
    this.distance?.disconnect();
    this.panner?.disconnect();
    this.onGone(this);
  }
}

export interface PlayableLayer {
  layer: SoundLayer;
  buffer: AudioBuffer;
}

/** Several files that sound as one. In a loop every layer repeats its own section. */
export class LayerVoice implements RunningVoice {
  readonly t0: number;
  readonly len: number;
  private readonly parts: { voice: Voice; volume: number }[];
  private readonly onGone: (voice: LayerVoice) => void;

  constructor(
    ctx: BaseAudioContext,
    host: VoiceHost,
    def: SoundDef,
    layers: PlayableLayer[],
    options: Omit<VoiceOptions, 'start' | 'length' | 'fadeIn'>,
    onGone: (voice: LayerVoice) => void,
  ) {
    this.onGone = onGone;
    let len = 0.01;
    this.parts = layers.map(({ layer, buffer }) => {
      const { volume, start, dur, fadeIn, fadeOut } = layer;
      // Offsets scale with the rate like the sound itself.
      const offset = layer.offset / options.rate;
      const voice = new Voice(
        ctx,
        host,
        { ...def, fadeIn, fadeOut },
        buffer,
        {
          ...options,
          volume: options.volume * volume,
          start,
          length: dur,
          delay: options.delay + offset,
        },
        () => {
          if (this.ended) onGone(this);
        },
      );
      len = Math.max(len, offset + voice.len);
      return { voice, volume };
    });
    this.len = len;
    this.t0 = Math.min(...this.parts.map(({ voice }) => voice.t0));
  }

  get ended(): boolean {
    return this.parts.every(({ voice }) => voice.ended);
  }

  get heard(): number {
    return this.parts[0].voice.heard;
  }

  setPosition(x: number, y: number, z: number): void {
    for (const { voice } of this.parts) voice.setPosition(x, y, z);
  }

  setRate(rate: number): void {
    for (const { voice } of this.parts) voice.setRate(rate);
  }

  setVolume(factor: number): void {
    for (const { voice, volume } of this.parts) voice.setVolume(factor * volume);
  }

  stop(fade?: number): void {
    if (this.ended) return;
    for (const { voice } of this.parts) voice.stop(fade);
    this.onGone(this);
  }

  place(): void {
    for (const { voice } of this.parts) voice.place();
  }
}

/** Whether a change is worth a write to the engine; reaching silence or the middle always is. */
function noticeable(next: number, last: number): boolean {
  return Math.abs(next - last) > 0.002 || (next === 0 && last !== 0);
}

/** Drops the planned course of a value and keeps what it is now. */
function holdValue(param: AudioParam, now: number): void {
  const { value } = param;
  param.cancelScheduledValues(now);
  param.setValueAtTime(value, now);
}
