import type { SoundManager } from '../audio/SoundManager';
import type { Settings } from './settings';

export interface VolumeEnv {
  settings: Readonly<Pick<Settings, 'volume'>>;
  sound: Pick<SoundManager, 'ctx' | 'init' | 'getVolume' | 'setVolume'>;
}

/** The master volume. At 0 no audio work is done at all: nothing is loaded, and what runs is suspended. */
export interface Volume {
  /** Starts, suspends or resumes the sound to fit the setting; at page start and once per frame. */
  syncMute(): void;
  /** The game view's own engine for sounds without a file; null where the platform has none. */
  audioCtx(): AudioContext | null;
  /** The shot tone of weapons without a sound; also a sample of the volume. */
  shotSound(gain?: number): void;
}

export function createVolume({ settings, sound }: VolumeEnv): Volume {
  let ownCtx: AudioContext | null | undefined;
  const mutedCtx = new Set<AudioContext>();

  function mute(ctx: AudioContext | null | undefined) {
    if (ctx?.state !== 'running' || mutedCtx.has(ctx)) return;
    mutedCtx.add(ctx);
    ctx.suspend().catch(ignore);
  }

  function audioCtx(): AudioContext | null {
    if (ownCtx === undefined) {
      try {
        ownCtx = new AudioContext();
      } catch {
        ownCtx = null;
      }
    }
    return ownCtx;
  }

  return {
    audioCtx,
    syncMute() {
      if (settings.volume <= 0) {
        mute(sound.ctx);
        mute(ownCtx);
        return;
      }
      sound.init();
      for (const ctx of mutedCtx) ctx.resume().catch(ignore);
      mutedCtx.clear();
      // Loudness is heard in steps of power, so the square makes the slider even.
      const master = settings.volume ** 2;
      if (sound.getVolume('master') !== master) sound.setVolume('master', master);
    },
    shotSound(gain = 1) {
      const ctx = settings.volume > 0 ? audioCtx() : null;
      if (!ctx) return;
      if (ctx.state === 'suspended') ctx.resume().catch(ignore);
      const start = ctx.currentTime;
      const tone = ctx.createOscillator();
      tone.type = 'square';
      tone.frequency.setValueAtTime(420, start);
      tone.frequency.exponentialRampToValueAtTime(70, start + 0.09);
      const level = ctx.createGain();
      level.gain.setValueAtTime(0.12 * settings.volume ** 2 * gain, start);
      level.gain.exponentialRampToValueAtTime(0.0001, start + 0.1);
      tone.connect(level).connect(ctx.destination);
      tone.start(start);
      tone.stop(start + 0.1);
    },
  };
}

/** Sound is optional: the game goes on without it. */
function ignore() {}
