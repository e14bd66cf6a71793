import type { Fog } from 'three';
import { createPointerAim } from '../core/aim';
import type { DrawnSelf } from '../core/predict';
import type { FrameInput } from '../graffiti/graffiti';
import { inHide } from '../sim/bounds';
import { floorUnder } from '../sim/collision';
import { clamp, smooth } from '../sim/math';
import { isAircraft } from '../sim/vehicle';
import type { Game } from './game';

/** The longest step a frame takes over from a pause, s. */
const DT_MAX = 0.1;
/** In first person the aim point lies this far ahead, m. */
const AIM_AHEAD = 10;
/** Seen from above, paint leaves the hand at this height above the feet, m. */
const HAND_HEIGHT = 1.35;

/** What happens in a frame, in this order. Returns the function that starts it. */
export function createLoop(game: Game): () => void {
  const { aim, camera, city, crosshair, figures, hud, input, loading, look, minimap, predictor } = game;
  const { remote, renderer, rig, roofs } = game;
  const { graffiti, presence, rope, scene, session, sim, sound, vehicleLabel, vehicles, viewmodel } = game;
  const { volume, windows } = game;
  const { day, lights, sky, snow, weather } = game.atmosphere;
  const aimAtPointer = createPointerAim(sim);
  const origin = { x: 0, y: 0, z: 0 };
  const painting: FrameInput = {
    look: false,
    fire: false,
    now: 0,
    origin: null,
    angle: 0,
    pitch: 0,
    active: false,
  };
  let last: number | null = null;
  let dayPhase: number | null = null;
  /** Main-thread work of the frame before, ms. */
  let busy = 0;

  function frame(now: number) {
    requestAnimationFrame(frame);
    const started = performance.now();
    const dt = last === null ? 0.016 : Math.min(DT_MAX, (now - last) / 1000);
    last = now;

    hud.countFrame(now, dayPhase);
    if (predictor.ready) predictor.stepCommands(dt);
    remote.updateRemote(now);
    volume.syncMute();
    const self = drawOwnFigure(dt);
    figures.animateHolds(dt);
    figures.animateWalk(dt);
    vehicles.updateVehicles(now, dt);
    game.drawRopes();
    hideOwnFigure();
    hud.showFuel(predictor.state.vh, sim.VEH);
    rope.updateRopeHint();

    if (self) {
      rig.place(self, dt);
      const fog = scene.fog as Fog;
      fog.near = rig.fogNear;
      fog.far = rig.fogFar;
      const hidden = inHide(self.x, self.z);
      if (day.dayCfg) {
        dayPhase = day.updateDayNight(now, self, rig.viewFactor);
        if (hidden) game.atmosphere.hideoutLight();
        else weather.updateWeather(now, dt, self, rig.viewFactor);
      }
      presence.followRoom(hidden);
      liftFog(fog, self.y);
      sky.updateSkyBodies(now);
      // Sound looks along −z at yaw 0, the view along +z.
      sound.setListener(self.x, feetY(self), self.z, rig.fps ? look.yaw + Math.PI : 0);
      roofs.updateRoofs(now, self, self.y);
      snow.updateSnow(now, self);
      city.updateWorld(self.x, self.z, rig.viewFactor * rig.altKs, rig.fps ? rig.fogFar : 0);
      city.pumpStream(busy);
      takeAim(self);
    }
    vehicleLabel.place();
    look.stepLock(now);
    paint(now, self);
    if (rig.fps) crosshair.updateCrosshair(innerWidth / 2, innerHeight / 2);
    else crosshair.updateCrosshair(look.pointer.px, look.pointer.py);
    // Behind the loading screen nobody sees the city: the time goes into building it.
    const drawn = !loading.waiting;
    if (self && drawn) minimap.drawMaps(self, now);

    game.flashlights.updateFlashlights(dt, self !== null && rig.fps);
    lights.syncLightVis();
    city.followColours();
    viewmodel.updateViewmodel(dt, now);
    if (drawn) {
      renderer.render(scene, camera);
      viewmodel.renderViewmodel();
    }
    busy = performance.now() - started;
  }

  function drawOwnFigure(dt: number): DrawnSelf | null {
    const figure = figures.meshes.get(session.myId ?? Number.NaN);
    const self = figure ? predictor.drawn(dt) : null;
    if (!figure || !self) return null;
    figure.group.position.x = self.x;
    figure.group.position.z = self.z;
    figure.group.rotation.y = self.yaw;
    figures.setHeight(figure, self.y);
    return self;
  }

  function feetY({ x, y, z }: DrawnSelf): number {
    return sim.terrain.height(x, z) + y;
  }

  /** Nobody sees himself from inside. */
  function hideOwnFigure() {
    const figure = figures.meshes.get(session.myId ?? Number.NaN);
    if (figure) figure.group.visible = !look.isEgo();
  }

  /** From a helicopter one sees farther on a clear day. */
  function liftFog(fog: Fog, height: number) {
    if (height <= 0 || !isAircraft(sim, predictor.state.vh)) return;
    const clear = clamp((weather.wxCur.fog - 0.8) / 0.2, 0, 1) * smooth(0, 0.3, day.dayElev);
    const lift = Math.min(height, 60) * clear;
    fog.near += 1.2 * lift;
    fog.far += 2.5 * lift;
  }

  function takeAim(self: DrawnSelf) {
    if (windows.menuOpen) return;
    if (rig.fps) {
      aim.angle = look.yaw;
      aim.dist = AIM_AHEAD;
      aim.pitch = input.rightDown ? look.pitch : 0;
      return;
    }
    const { x, y, z } = predictor.state;
    aimAtPointer(aim, camera, look.pointer, self, rig.groundY, floorUnder(sim, x, z, y), input.rightDown);
  }

  function paint(now: number, self: DrawnSelf | null) {
    if (self) {
      origin.x = self.x;
      origin.z = self.z;
      origin.y = rig.fps ? camera.position.y : feetY(self) + HAND_HEIGHT;
    }
    painting.look = rig.fps && look.locked;
    painting.fire = input.mouseDown;
    painting.now = now;
    painting.origin = self ? origin : null;
    painting.angle = aim.angle;
    painting.pitch = rig.fps ? look.pitch : aim.pitch;
    painting.active = session.playing && !windows.pointerTaken && !predictor.state.vh;
    graffiti.update(painting);
  }

  return () => requestAnimationFrame(frame);
}
