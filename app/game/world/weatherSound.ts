import type { SoundManager } from '../audio/SoundManager';
import type { SoundHandle } from '../audio/voices';
import type { WeatherFrame } from './weather';

export interface WeatherSoundEnv {
  settings: Readonly<{ volume: number }>;
  sound: Pick<SoundManager, 'ctx' | 'getDef' | 'ready' | 'play' | 'init'>;
  /** The game view's own engine, for sounds without a file. */
  audioCtx(): AudioContext | null;
}

export interface WeatherSound {
  update(frame: Readonly<WeatherFrame>): void;
  thunder(): void;
}

interface Noise {
  ctx: AudioContext;
  buffer: AudioBuffer;
  rain: GainNode;
  wind: GainNode;
}

const NOISE_S = 2;

/** Rain, wind and thunder: from files where there are any, else made of noise. */
export function createWeatherSound({ settings, sound, audioCtx }: WeatherSoundEnv): WeatherSound {
  const voices = new Map<string, SoundHandle>();
  /** Undefined until first needed, null where there is no audio. */
  let noise: Noise | null | undefined;

  /** Plays the loop at a level; true when the file takes care of this sound. */
  function fileLoop(id: string, level: number): boolean {
    if (settings.volume <= 0) {
      voices.get(id)?.stop();
      voices.delete(id);
      return false;
    }
    if (voices.get(id)?.ended) voices.delete(id);
    if (!sound.getDef(id)) return false;
    if (level > 0.02 && !sound.ctx) sound.init();
    if (!sound.ready(id)) return false;
    if (level <= 0.02) {
      voices.get(id)?.stop();
      voices.delete(id);
      return true;
    }
    if (!voices.has(id) && sound.ctx?.state === 'running') voices.set(id, sound.play(id, { waits: true }));
    voices.get(id)?.setVolume(level);
    return true;
  }

  function makeNoise(): Noise | null {
    if (noise !== undefined) return noise;
    noise = null;
    try {
      const ctx = audioCtx();
      if (!ctx) return null;
      const buffer = ctx.createBuffer(1, NOISE_S * ctx.sampleRate, ctx.sampleRate);
      const samples = buffer.getChannelData(0);
      for (let i = 0; i < samples.length; i++) samples[i] = 2 * Math.random() - 1;
      noise = {
        ctx,
        buffer,
        rain: filteredLoop(ctx, buffer, 'bandpass', 3200, 0.5),
        wind: filteredLoop(ctx, buffer, 'lowpass', 420, 0.8),
      };
    } catch {
      // Sound is optional: the weather stays silent.
    }
    return noise;
  }

  function update({ weather, now }: Readonly<WeatherFrame>) {
    const { rain, snow, wind } = weather;
    const blow = Math.max(0, wind - 0.15);
    const gust = 1 + 0.35 * Math.sin(0.0009 * now);
    const rainFile = fileLoop('rain', Math.sqrt(Math.max(0, rain)));
    const windFile = fileLoop('wind', Math.min(1, (blow / 0.85) * gust));
    if (settings.volume <= 0) return;
    const need = rain > 0.02 || snow > 0.5 || wind > 0.2;
    const set = need && !(rainFile && windFile) ? makeNoise() : noise;
    if (!set) return;
    if (set.ctx.state === 'suspended') set.ctx.resume().catch(() => {});
    const volume = settings.volume ** 2;
    set.rain.gain.value = need && !rainFile ? 0.09 * rain * volume : 0;
    set.wind.gain.value = need && !windFile ? 0.14 * blow * volume * gust : 0;
  }

  function thunder() {
    if (settings.volume <= 0) return;
    const delay = 0.3 + 2.2 * Math.random();
    if (sound.getDef('thunder') && sound.ready('thunder')) {
      setTimeout(() => sound.play('thunder'), delay * 1000);
      return;
    }
    const set = makeNoise();
    if (!set) return;
    try {
      roll(set, set.ctx.currentTime + delay, settings.volume ** 2);
    } catch {
      // Sound is optional.
    }
  }

  return { update, thunder };
}

function filteredLoop(
  ctx: AudioContext,
  buffer: AudioBuffer,
  type: BiquadFilterType,
  frequency: number,
  q: number,
): GainNode {
  const source = ctx.createBufferSource();
  source.buffer = buffer;
  source.loop = true;
  const filter = ctx.createBiquadFilter();
  filter.type = type;
  filter.frequency.value = frequency;
  filter.Q.value = q;
  const gain = ctx.createGain();
  gain.gain.value = 0;
  source.connect(filter).connect(gain).connect(ctx.destination);
  source.start();
  return gain;
}

/** One roll of thunder: noise that sinks from a crack to a rumble. */
function roll({ ctx, buffer }: Noise, start: number, volume: number) {
  const end = start + 2.2 + 1.5 * Math.random();
  const source = ctx.createBufferSource();
  source.buffer = buffer;
  source.loop = true;
  const filter = ctx.createBiquadFilter();
  filter.type = 'lowpass';
  filter.frequency.setValueAtTime(700, start);
  filter.frequency.exponentialRampToValueAtTime(70, end);
  const gain = ctx.createGain();
  gain.gain.setValueAtTime(0.0001, start);
  gain.gain.exponentialRampToValueAtTime(Math.max(0.5 * volume, 0.0002), start + 0.05);
  gain.gain.exponentialRampToValueAtTime(0.0001, end);
  source.connect(filter).connect(gain).connect(ctx.destination);
  source.start(start);
  source.stop(end + 0.1);
}
