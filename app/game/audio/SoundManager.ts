import { clamp } from '../sim/math';
import {
  CATALOG,
  completeDef,
  type SoundDef,
  type SoundEntries,
  type SoundEntry,
  soundFiles,
} from './catalog';
import { crossfadeLoop, distanceGain, loopSection, soundUrl } from './soundMath';
import {
  LayerVoice,
  type Listener,
  type LoopPlan,
  NOOP,
  type PlayableLayer,
  type RunningVoice,
  type SoundHandle,
  Voice,
  type VoiceHost,
} from './voices';

export type VolumeGroup = 'master' | 'sfx' | 'ui' | 'ambient' | 'music';

/** Everything is optional and overrides the entry for this one play. Lengths in metres and seconds. */
export interface PlayOptions {
  /** A play counts as positioned when `x` is given. */
  x?: number;
  y?: number;
  z?: number;
  /** Factors on the volume and the playback rate of the entry. */
  volume?: number;
  rate?: number;
  loop?: boolean;
  /** Section of the file; not for layered sounds. */
  start?: number;
  dur?: number;
  /** Delay of the start. */
  at?: number;
  noFade?: boolean;
  /**
   * For a loop that is asked for until it plays: beyond the limit it is refused, unless one that sounds is much
   * fainter. Otherwise loops would cut each other without end.
   */
  waits?: boolean;
  /** Not for layered sounds. */
  fadeIn?: number;
  /** Where a loop begins; a negative value counts back from its end. */
  seek?: number;
}

export interface SoundManagerEnv {
  /** While true every play is refused. */
  silent?: () => boolean;
}

const GROUPS = ['sfx', 'ui', 'ambient', 'music'] as const;
const MAX_WAITING = 50;
const MAX_LOOP_PLANS = 12;
/** A waiting loop takes the place of one that it drowns by this factor. */
const MUCH_LOUDER = 2;

/** Plays the sounds of the catalog. The game has one instance, `Sound`. */
export class SoundManager implements VoiceHost {
  /** The audio engine; absent before `init` and where the platform has none. */
  ctx?: AudioContext;
  /** Decoded files by path; null: failed, absent: still loading or never asked for. */
  readonly buffers = new Map<string, AudioBuffer | null>();
  readonly listener: Listener = { x: 0, y: 0, z: 0, yaw: 0 };

  private catalog = new Map<string, SoundDef>();
  private readonly silent: () => boolean;
  private initialised = false;
  private readonly volumes = new Map<string, number>([
    ['master', 1],
    ...GROUPS.map((group) => [group, 1] as const),
  ]);
  private readonly stages = new Map<string, GainNode>();
  private readonly loading = new Map<string, Promise<AudioBuffer | null>>();
  /** Running voices by id, oldest first. */
  private readonly voices = new Map<string, RunningVoice[]>();
  private readonly lastStart = new Map<string, number>();
  private waiting: { id: string; options: PlayOptions }[] = [];
  private readonly unknown = new Set<string>();
  private readonly loopPlans = new WeakMap<AudioBuffer, Map<string, LoopPlan>>();

  constructor({ silent = () => false }: SoundManagerEnv = {}) {
    this.silent = silent;
    this.setCatalog(CATALOG);
  }

  /** Creates the engine, once. It may stay suspended until the first press in the page. */
  init(): void {
    if (this.initialised) return;
    this.initialised = true;
    try {
      // The rate of the shipped files: decoding to another one would open the seams of their loops.
      this.ctx = new AudioContext({ sampleRate: 48000 });
    } catch (error) {
      console.warn('[Sound] no audio engine:', error);
      return;
    }
    const master = this.ctx.createGain();
    master.connect(this.ctx.destination);
    this.stages.set('master', master);
    for (const group of GROUPS) {
      const stage = this.ctx.createGain();
      stage.connect(master);
      this.stages.set(group, stage);
    }
    for (const [group, stage] of this.stages) stage.gain.value = this.getVolume(group);
    this.armUnlock(this.ctx);
    this.preload();
  }

  setVolume(group: VolumeGroup, value: number): void {
    this.volumes.set(group, clamp(value, 0, 1));
    if (this.ctx)
      this.stages.get(group)?.gain.setTargetAtTime(this.getVolume(group), this.ctx.currentTime, 0.02);
  }

  getVolume(group: string): number {
    return this.volumes.get(group) ?? 1;
  }

  // The catalog

  setCatalog(entries: SoundEntries = new Map()): void {
    this.catalog = new Map([...entries].map(([id, entry]) => [id, completeDef(entry)]));
  }

  getCatalog(): ReadonlyMap<string, Readonly<SoundDef>> {
    return this.catalog;
  }

  getDef(id: string): Readonly<SoundDef> | undefined {
    return this.catalog.get(id);
  }

  /** Creates or changes an entry on this client only; fields that the patch does not name are kept. */
  setDef(id: string, patch: SoundEntry): void {
    const def = completeDef({ ...this.catalog.get(id), ...patch });
    this.catalog.set(id, def);
    for (const file of soundFiles(def)) this._load(file);
  }

  deleteDef(id: string): void {
    this.stopAll(id, 0.1);
    this.catalog.delete(id);
  }

  /** The built-in catalog under the stored entries, each of which replaces a built-in one whole. */
  applyOverrides(stored: SoundEntries = new Map()): void {
    this.setCatalog(new Map([...CATALOG, ...stored]));
    if (this.ctx) this.preload();
  }

  _files(def: SoundEntry): string[] {
    return soundFiles(def);
  }

  // Files

  preload(): void {
    for (const def of this.catalog.values()) for (const file of soundFiles(def)) this._load(file);
  }

  /** The decoded file, or null when it cannot be had. */
  _load(path: string): Promise<AudioBuffer | null> {
    return this.load(path, 'default');
  }

  /** True when at least one file of the sound is decoded. */
  ready(id: string): boolean {
    const def = this.catalog.get(id);
    return def !== undefined && soundFiles(def).some((file) => this.buffers.get(file));
  }

  /** Loads a file again that was replaced or had failed. */
  reload(path: string): Promise<AudioBuffer | null> {
    this.buffers.delete(path);
    return this.load(path, 'reload');
  }

  // Playing

  setListener(x: number, y: number, z: number, yaw = 0): void {
    const { listener } = this;
    listener.x = x;
    listener.y = y;
    listener.z = z;
    listener.yaw = yaw;
    for (const voices of this.voices.values()) for (const voice of voices) voice.place();
  }

  play(id: string, options: PlayOptions = {}): SoundHandle {
    if (this.silent()) return NOOP;
    const def = this.catalog.get(id);
    if (!def) {
      if (!this.unknown.has(id)) console.warn('[Sound] unbekannt:', id);
      this.unknown.add(id);
      return NOOP;
    }
    this.init();
    const { ctx } = this;
    if (!ctx) return NOOP;
    if (ctx.state === 'suspended') {
      this.waiting.push({ id, options });
      if (this.waiting.length > MAX_WAITING) this.waiting.shift();
      return NOOP;
    }
    const now = performance.now();
    if (def.cooldown > 0 && now - (this.lastStart.get(id) ?? Number.NEGATIVE_INFINITY) < def.cooldown)
      return NOOP;

    const layers = def.layers?.length ? this.decodedLayers(def) : undefined;
    const buffer = layers ? undefined : this.decodedVariant(def);
    if (!layers?.length && !buffer) return NOOP;

    const position =
      options.x === undefined ? undefined : { x: options.x, y: options.y ?? 0, z: options.z ?? 0 };
    if (def.spatial && position && this.distanceTo(position) > def.maxDist) return NOOP;

    const voices = this.voices.get(id) ?? [];
    const most = Math.max(1, def.maxVoices);
    if (options.waits && voices.length >= most) {
      const heard =
        def.spatial && position ? distanceGain(this.distanceTo(position), def.refDist, def.maxDist) : 1;
      const faintest = voices.reduce((least, voice) => (voice.heard < least.heard ? voice : least));
      if (heard <= MUCH_LOUDER * faintest.heard) return NOOP;
      faintest.stop();
    }
    this.lastStart.set(id, now);
    this.voices.set(id, voices);
    while (voices.length >= most) voices.shift()?.stop(0.03);

    const shared = {
      loop: options.loop ?? def.loop,
      volume: (options.volume ?? 1) * def.volume * (1 + randomSign() * def.volVar),
      rate: (options.rate ?? 1) * (1 + randomSign() * def.pitchVar),
      position,
      delay: Math.max(0, options.at ?? 0),
      noFade: options.noFade ?? false,
      seek: options.seek ?? 0,
    };
    const forget = (gone: RunningVoice) => {
      const index = voices.indexOf(gone);
      if (index >= 0) voices.splice(index, 1);
    };
    const voice = buffer
      ? new Voice(
          ctx,
          this,
          def,
          buffer,
          {
            ...shared,
            start: Math.max(0, options.start ?? def.start),
            length: options.dur ?? def.dur,
            fadeIn: options.fadeIn,
          },
          forget,
        )
      : new LayerVoice(ctx, this, def, layers ?? [], shared, forget);
    voices.push(voice);
    return voice;
  }

  /** Starts a sound sample-exactly where another one ends, as its entry says; without one, at once. */
  playAfter(previous: SoundHandle | undefined, id: string, options: PlayOptions = {}): SoundHandle {
    const def = this.catalog.get(id);
    if (
      !def ||
      !this.ctx ||
      !previous ||
      previous.ended ||
      previous.t0 === undefined ||
      previous.len === undefined
    ) {
      return this.play(id, options);
    }
    const rest = previous.t0 + previous.len - this.ctx.currentTime;
    return this.play(id, { ...options, at: Math.max(0, rest + def.joinOffset), fadeIn: def.joinFade });
  }

  stopAll(id?: string, fade = 0.1): void {
    const lists = id === undefined ? [...this.voices.values()] : [this.voices.get(id) ?? []];
    for (const voice of lists.flat()) voice.stop(fade);
  }

  // What the voices use

  output(group: string): AudioNode {
    return this.stages.get(group) ?? this.stages.get('master')!;
  }

  /** The repeating part of a buffer, with the crossfaded seam made on first use. */
  _loopBuf(buffer: AudioBuffer, start: number, length: number, crossfade: number): LoopPlan {
    const rate = buffer.sampleRate;
    const section = loopSection(buffer.length, rate, start, length, crossfade);
    if (section.fade === 0) return { buffer, start: section.start / rate, end: section.end / rate };
    const plans = this.loopPlans.get(buffer) ?? new Map<string, LoopPlan>();
    this.loopPlans.set(buffer, plans);
    const key = `${section.start} ${section.end} ${section.fade}`;
    let plan = plans.get(key);
    if (!plan) {
      const frames = section.end - section.start - section.fade;
      const loop = this.ctx!.createBuffer(buffer.numberOfChannels, frames, rate);
      for (let channel = 0; channel < buffer.numberOfChannels; channel++) {
        loop.copyToChannel(crossfadeLoop(buffer.getChannelData(channel), section), channel);
      }
      plan = { buffer: loop, start: 0, end: frames / rate };
      if (plans.size >= MAX_LOOP_PLANS) plans.delete(plans.keys().next().value!);
      plans.set(key, plan);
    }
    return plan;
  }

  // Inside

  /** Browsers start the engine only on a press. Loops asked for before it then begin; a single sound would come too late. */
  private armUnlock(ctx: AudioContext): void {
    const presses = ['pointerdown', 'keydown'] as const;
    const unlock = async () => {
      if (this.silent()) return;
      // Stays pending after a press that the browser does not count, such as Escape.
      if (ctx.state === 'suspended') await ctx.resume().catch(() => {});
      if (ctx.state !== 'running') return;
      for (const press of presses) window.removeEventListener(press, unlock, true);
      const waiting = this.waiting;
      this.waiting = [];
      for (const { id, options } of waiting) if (this.catalog.get(id)?.loop) this.play(id, options);
    };
    for (const press of presses) window.addEventListener(press, unlock, true);
  }

  private load(path: string, cache: RequestCache): Promise<AudioBuffer | null> {
    const { ctx } = this;
    if (!ctx) return Promise.resolve(null);
    const known = this.buffers.get(path);
    if (known !== undefined) return Promise.resolve(known);
    let running = this.loading.get(path);
    if (!running) {
      running = readSound(ctx, path, cache)
        .catch((error) => {
          console.warn('[Sound] konnte nicht laden:', path, error);
          return null;
        })
        .then((buffer) => {
          this.buffers.set(path, buffer);
          this.loading.delete(path);
          return buffer;
        });
      this.loading.set(path, running);
    }
    return running;
  }

  /** One of the variants at random; nothing while it is not decoded. */
  private decodedVariant(def: SoundDef): AudioBuffer | undefined {
    const files = soundFiles(def);
    if (files.length === 0) return undefined;
    const file = files[Math.floor(Math.random() * files.length)];
    const buffer = this.buffers.get(file);
    if (buffer === undefined) this._load(file);
    return buffer ?? undefined;
  }

  /** The layers that can sound; none at all while one of them is still loading. */
  private decodedLayers(def: SoundDef): PlayableLayer[] {
    const playable: PlayableLayer[] = [];
    let loading = false;
    for (const layer of def.layers ?? []) {
      if (!layer?.file || layer.mute) continue;
      const buffer = this.buffers.get(layer.file);
      if (buffer === undefined) {
        loading = true;
        this._load(layer.file);
      } else if (buffer) {
        playable.push({ layer, buffer });
      }
    }
    return loading ? [] : playable;
  }

  private distanceTo({ x, y, z }: { x: number; y: number; z: number }): number {
    return Math.hypot(x - this.listener.x, y - this.listener.y, z - this.listener.z);
  }
}

async function readSound(ctx: AudioContext, path: string, cache: RequestCache): Promise<AudioBuffer> {
  const url = soundUrl(path, document.baseURI);
  if (!url) throw new Error('outside the game folder');
  const response = await fetch(url, { cache });
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return ctx.decodeAudioData(await response.arrayBuffer());
}

function randomSign(): number {
  return Math.random() * 2 - 1;
}
