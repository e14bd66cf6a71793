import type { SoundManager } from '../audio/SoundManager';
import type { SoundHandle } from '../audio/voices';
import { clamp } from '../sim/math';

/** Engine of a motorbike; rates and volumes are factors on the sound's own. */
export const BIKE_SND = {
  gears: 4,
  rateIdle: 1,
  rateLow: 1,
  rateHigh: 1.7,
  volIdle: 1,
  volMax: 1.3,
  /** Extra engine speed at full acceleration. */
  accBoost: 0.15,
};
/** Slower than this a motorbike idles, m/s. */
const STANDING = 0.3;
/** Fade of an engine that stops, or that is heard only now though it has run before, s. */
const BIKE_FADE = 0.4;

export interface RotorSound {
  snd: SoundHandle | null;
}

export interface EngineSound {
  /** The start sound and the engine loop behind it, which may still be waiting for its end. */
  sndS: SoundHandle | null;
  sndI: SoundHandle | null;
  hadRider: boolean;
  /** Smoothed acceleration (m/s²), speed of the frame before (m/s) and smoothed playback rate. */
  accS: number;
  pvS: number;
  rateS: number | null;
}

export const newEngineSound = (): EngineSound => ({
  ...{ sndS: null, sndI: null, hadRider: false, accS: 0, pvS: 0, rateS: null },
});

export type VehicleSounds = ReturnType<typeof createVehicleSounds>;

/** Engines and rotors, heard where they are: the own one always, others as far as there are voices. */
export function createVehicleSounds(
  sound: Pick<SoundManager, 'ctx' | 'getDef' | 'ready' | 'play' | 'playAfter'>,
) {
  const isRunning = () => sound.ctx?.state === 'running';
  const running = (handle: SoundHandle | null) => (handle?.ended ? null : handle);

  function heliSoundStop(m: RotorSound): void {
    m.snd?.stop(1);
    m.snd = null;
  }

  /** `level`: how fast the rotor turns, as a share of its full speed. */
  function heliSound(m: RotorSound, level: number, x: number, y: number, z: number, isOwn = false): void {
    m.snd = running(m.snd);
    if (level < 0.03) {
      heliSoundStop(m);
      return;
    }
    if (!sound.getDef('heli')) return;
    if (!m.snd && isRunning() && sound.ready('heli'))
      m.snd = running(sound.play('heli', { x, y, z, waits: !isOwn }));
    if (!m.snd) return;
    m.snd.setPosition(x, y, z);
    m.snd.setVolume(Math.min(1, 1.15 * level));
    m.snd.setRate(0.55 + 0.45 * level);
  }

  /** The start sound plays to its end. */
  function bikeSoundStop(m: EngineSound): void {
    m.sndI?.stop(BIKE_FADE);
    Object.assign(m, newEngineSound());
  }

  function getOn(m: EngineSound, v: number, x: number, y: number, z: number, isOwn: boolean): void {
    m.hadRider = true;
    m.accS = 0;
    m.pvS = v;
    if (!isRunning() || !sound.ready('bike_idle')) return;
    if (sound.ready('bike_start')) m.sndS = running(sound.play('bike_start', { x, y, z }));
    m.sndI = sound.playAfter(m.sndS ?? undefined, 'bike_idle', { x, y, z, waits: !isOwn });
  }

  function bikeSound(
    m: EngineSound,
    x: number,
    y: number,
    z: number,
    hasRider: boolean,
    v: number,
    vmax: number,
    dt: number,
    isOwn = false,
  ): void {
    if (!hasRider) {
      if (m.hadRider || m.sndI) bikeSoundStop(m);
      return;
    }
    if (!m.hadRider) getOn(m, v, x, y, z, isOwn);
    m.sndS = running(m.sndS);
    m.sndI = running(m.sndI);
    m.sndS?.setPosition(x, y, z);
    if (!m.sndI && !m.sndS && isRunning() && sound.ready('bike_idle'))
      m.sndI = running(sound.play('bike_idle', { x, y, z, waits: !isOwn, fadeIn: BIKE_FADE }));
    if (!m.sndI) return;

    const S = BIKE_SND;
    const speed = Math.abs(v);
    const t = clamp(speed / vmax, 0, 1);
    const gear = Math.min(S.gears - 1, Math.floor(t * S.gears));
    const acceleration = dt > 0 ? (speed - Math.abs(m.pvS)) / dt : 0;
    m.accS += (acceleration - m.accS) * Math.min(1, 6 * dt);
    m.pvS = v;
    const gas = clamp(m.accS / 6, -0.5, 1);
    const idles = speed < STANDING;
    // Climbs through each gear and drops back after every shift.
    const rpm = clamp(0.35 + 0.65 * (t * S.gears - gear) + S.accBoost * gas, 0, 1);
    const rate = idles ? S.rateIdle : S.rateLow + (S.rateHigh - S.rateLow) * (0.5 * rpm + 0.5 * t);
    m.rateS ??= rate;
    m.rateS += (rate - m.rateS) * Math.min(1, 12 * dt);
    m.sndI.setPosition(x, y, z);
    m.sndI.setRate(m.rateS);
    m.sndI.setVolume(S.volIdle + (S.volMax - S.volIdle) * clamp(0.6 * t + 0.4 * Math.max(0, gas), 0, 1));
  }

  return { heliSound, heliSoundStop, bikeSound, bikeSoundStop };
}
