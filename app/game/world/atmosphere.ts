/*
 * Builds the city's light, sky, weather, snow, fog and sound from one environment and connects
 * them. The day passes its state to a list of followers and the weather drives a list of effects,
 * while the snow amount and the indoor light flow back to the day. Parts are made in the order in
 * which they need each other: snow and lights before the day, day and sound before the weather,
 * the sky last.
 */
import type { PerspectiveCamera, Scene } from 'three';
import { tsGlowUpdate } from '../catalog/tradeStation';
import { touchWrapper } from '../touch';
import { createDayNight, type DayNight } from './daylight';
import { createLightPool, type LightPool, type LightPoolEnv } from './lightPool';
import { createRainAndSnow } from './rainAndSnow';
import { createSky, type Sky } from './sky';
import { layFog } from './skyFog';
import { createSnow, type Snow } from './snow';
import { createSway } from './sway';
import type { ObjectListener } from './types';
import { createVeil } from './veil';
import { createWeather, type Weather } from './weather';
import { createWeatherSound, type WeatherSoundEnv } from './weatherSound';
import { createWindowGlass } from './windowGlass';

export interface AtmosphereEnv extends Omit<WeatherSoundEnv, 'settings'> {
  scene: Scene;
  camera: PerspectiveCamera;
  clock: () => number;
  settings: Readonly<{ volume: number; wxQual: string; wxSway: boolean }>;
  terrain: LightPoolEnv['terrain'];
  roofs: LightPoolEnv['roofs'];
  activeEvents(): ReadonlySet<string>;
  /** Smoothed ground height under the player, m. */
  groundY(): number;
}

/** Light and air of the city, made once; the frame loop calls them in its own order. */
export interface Atmosphere {
  day: DayNight;
  weather: Weather;
  sky: Sky;
  snow: Snow;
  lights: LightPool;
  /** Lights the hideout's room in place of the weather. */
  hideoutLight(): void;
  /** Follows the loaded plants. */
  listener: ObjectListener;
}

export function createAtmosphere(env: AtmosphereEnv): Atmosphere {
  const { scene, camera, clock, settings } = env;
  // A function, so that each use reads the present wxScale; it is 1 without a touch wrapper or a
  // scale.
  const heat = () => touchWrapper()?.wxScale ?? 1;
  // Chosen once, so that fog and sky get the same number: 3 with a touch wrapper, 5 without.
  const octaves = touchWrapper() ? 3 : 5;
  layFog(octaves);

  const snow = createSnow(env);
  const lights = createLightPool(env);
  const day = createDayNight({
    scene,
    // Handed over as a function, like lightInK below, so that the day can read the present value
    // and not the one at creation.
    snow: () => snow.amount,
    indoors: () => lights.lightInK,
    followers: [
      ({ night, now }) => tsGlowUpdate(night, now),
      lights.followIndoors,
      createWindowGlass({ indoors: () => lights.lightInK }),
      lights.updateLights,
    ],
  });
  const sound = createWeatherSound(env);
  const sway = createSway({ settings, heat });
  const veil = createVeil(day.horizon);
  const weather = createWeather({
    day,
    clock,
    thunder: sound.thunder,
    effects: [createRainAndSnow({ ...env, heat }), sound.update, veil.update, sway.update],
  });
  const sky = createSky({ scene, camera, day, weather, octaves });
  function hideoutLight() {
    day.hideoutLight();
    veil.lift();
  }
  return { day, weather, sky, snow, lights, hideoutLight, listener: sway.listener };
}
