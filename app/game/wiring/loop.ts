import type { Fog } from 'three';
import { createPointerAim } from '../core/aim';
import type { DrawnSelf } from '../core/predict';
import type { FrameInput } from '../graffiti/graffiti';
import { inHide } from '../sim/bounds';
import { floorUnder } from '../sim/collision';
import { clamp, smooth } from '../sim/math';
import { isAircraft } from '../sim/vehicle';
import { clearFog } from '../world/daylight';
import type { SkyView } from '../world/sky';
import type { Game } from './game';

/** The longest step a frame takes over from a pause, s. */
const DT_MAX = 0.1;
/** In first person the aim point lies this far ahead, m. */
const AIM_AHEAD = 10;
/** Seen from above, paint leaves the hand at this height above the feet, m. */
const HAND_HEIGHT = 1.35;

/** From above one sees to the end, m. */
const NO_FOG = { near: 5000, far: 6000 };
/** Seen around a tool's view: at least so far, and so far for each view factor, m. */
const LOADED = 128;
const LOADED_EACH = 54;

/** What the steps of a frame hand on to each other. */
interface Frame {
  /** Monotonic clock, ms. */
  now: number;
  /** Time since the frame before, s. */
  dt: number;
  /** The own player as drawn; none before the first snapshot. */
  self: DrawnSelf | null;
}

/**
 * What happens in a frame, in this order. A step that fails costs only itself. Returns the function that starts the
 * frames.
 */
export function createLoop(game: Game): () => void {
  const { aim, camera, city, crosshair, figures, hud, input, loading, look, maps, predictor } = game;
  const { reach, remote, renderer, rig, roofs, tellFault } = game;
  const { graffiti, presence, rope, scene, session, sim, sound, vehicleLabel, vehicles, viewmodel } = game;
  const { buffer, bullets, creatures, stations, volume, windows } = game;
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
  const frameState: Frame = { now: 0, dt: 0, self: null };
  let last: number | null = null;
  let dayPhase: number | null = null;
  /** Main-thread work of the frame before, ms. */
  let busy = 0;

  const steps: readonly (readonly [name: string, run: (frame: Frame) => void])[] = [
    ['Display', ({ now }) => hud.countFrame(now, dayPhase)],
    ['Prediction', ({ dt }) => predictor.ready && predictor.stepCommands(dt)],
    ['Other players', ({ now }) => remote.updateRemote(now)],
    ['Creatures', ({ now, dt }) => creatures.update(buffer.shownTime(now) ?? 0, dt)],
    ['Shots', ({ now }) => bullets.updateBullets(now)],
    ['Volume', () => volume.syncMute()],
    ['Own figure', drawOwnFigure],
    ['Held tools', ({ dt }) => figures.animateHolds(dt)],
    ['Figures', ({ dt }) => figures.animateWalk(dt)],
    ['Vehicles', ({ now, dt }) => vehicles.updateVehicles(now, dt)],
    ['Ropes', () => game.drawRopes()],
    ['First person', hideOwnFigure],
    ['Fuel', () => hud.showFuel(predictor.state.vh, sim.VEH)],
    ['Rope hint', () => rope.updateRopeHint()],
    ['Camera', ({ self, dt }) => self && rig.place(self, dt)],
    ['Day and weather', ({ self, now, dt }) => self && lightWorld(self, now, dt)],
    [
      'Sky',
      ({ self, now }) => self && sky.updateSkyBodies(now, viewOf(self), !rig.atEyes && rig.view !== null),
    ],
    ['Hearing', ({ self }) => self && listen(self)],
    ['Roofs', ({ self, now }) => self && lookUp(self, now)],
    ['Snow', ({ self, now }) => self && snow.updateSnow(now, self)],
    ['World', ({ self }) => self && streamWorld(self)],
    ['Building', ({ self }) => self && city.pumpStream(busy)],
    ['Aim', ({ self }) => self && takeAim(self)],
    ['Admin tools', ({ now }) => game.admin.update(now)],
    ['Within reach', ({ now }) => predictor.ready && reach.update(now)],
    ['Labels', placeLabels],
    ['Pointer lock', ({ now }) => look.stepLock(now)],
    ['Painting', ({ now, self }) => paint(now, self)],
    ['Crosshair', placeCrosshair],
    // Behind the loading screen nobody sees the city: the time goes into building it.
    ['Maps', ({ self, now }) => self && !loading.waiting && maps.minimap.drawMaps(self, now)],
    ['Delivery', ({ self }) => self && game.stations.delivery.showLine(self)],
    ['Flashlights', ({ self, dt }) => game.flashlights.updateFlashlights(dt, self !== null && rig.fps)],
    ['Lamps', () => lights.syncLightVis()],
    ['Colours', () => city.followColours()],
    ['Hand', ({ dt, now }) => viewmodel.updateViewmodel(dt, now)],
    ['Picture', () => cityShows() && renderer.render(scene, camera)],
    // A picture that the graphics card has lost is black.
    ['Photo', () => !renderer.getContext().isContextLost() && game.phone.takePicture(renderer.domElement)],
    ['Picture of the hand', () => cityShows() && viewmodel.renderViewmodel()],
    ['Cameras of the city', () => game.admin.afterFrame()],
  ];

  function frame(now: number) {
    requestAnimationFrame(frame);
    const started = performance.now();
    frameState.now = now;
    frameState.dt = last === null ? 0.016 : Math.min(DT_MAX, (now - last) / 1000);
    frameState.self = null;
    last = now;
    for (const [name, run] of steps) {
      try {
        run(frameState);
      } catch (error) {
        tellFault(name, error);
      }
    }
    busy = performance.now() - started;
  }

  const cityShows = () => !loading.waiting && !stations.covering && !windows.isOpen('modelEditor');

  function drawOwnFigure(frame: Frame) {
    const figure = figures.meshes.get(session.myId ?? Number.NaN);
    const self = figure ? predictor.drawn(frame.dt) : null;
    if (!figure || !self) return;
    figure.group.position.x = self.x;
    figure.group.position.z = self.z;
    figure.group.rotation.y = self.yaw;
    figures.setHeight(figure, self.y);
    frame.self = self;
  }

  function lightWorld(self: DrawnSelf, now: number, dt: number) {
    const fog = scene.fog as Fog;
    const factor = rig.view?.factor ?? rig.viewFactor;
    const hidden = inHide(self.x, self.z);
    if (day.dayCfg) {
      dayPhase = day.updateDayNight(now, self, factor);
      if (hidden) game.atmosphere.hideoutLight();
      else weather.updateWeather(now, dt, self, factor);
    } else clearFog(fog, factor);
    presence.followRoom(hidden);
    liftFog(fog, self.y);
    if (!rig.view || rig.view.ego) return;
    fog.near = NO_FOG.near;
    fog.far = NO_FOG.far;
  }

  function streamWorld(self: DrawnSelf) {
    const { view } = rig;
    // What is loaded anyway is shown as well, since the view may be turned.
    const sight = rig.atEyes ? day.sceneFog.far : view ? Math.max(LOADED, LOADED_EACH * view.factor) : 0;
    const { x, z } = view?.centre ?? self;
    city.updateWorld(x, z, view?.factor ?? rig.viewFactor * rig.altKs, sight, game.admin.center());
  }

  function lookUp(self: DrawnSelf, now: number) {
    if (roofs.updateRoofs(now, self, self.y, !rig.atEyes)) reach.bags.dropVis(self.y, roofs.etageUnder);
  }

  function viewOf(self: DrawnSelf): SkyView {
    if (!rig.atEyes) return 'above';
    return inHide(self.x, self.z) ? 'room' : 'street';
  }

  function listen(self: DrawnSelf) {
    // Sound looks along −z at yaw 0, the view along +z.
    sound.setListener(self.x, feetY(self), self.z, rig.fps ? look.yaw + Math.PI : 0);
  }

  function placeLabels() {
    vehicleLabel.place();
    reach.label.place();
  }

  function placeCrosshair() {
    if (rig.fps) crosshair.updateCrosshair(innerWidth / 2, innerHeight / 2);
    else crosshair.updateCrosshair(look.pointer.px, look.pointer.py);
  }

  function feetY({ x, y, z }: DrawnSelf): number {
    return sim.terrain.height(x, z) + y;
  }

  /** Nobody sees himself from inside. */
  function hideOwnFigure() {
    const figure = figures.meshes.get(session.myId ?? Number.NaN);
    if (figure) figure.group.visible = rig.view ? !rig.view.ego : !look.isEgo();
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
    if (rig.view) {
      aim.angle = rig.view.heading;
      aim.dist = AIM_AHEAD;
      aim.pitch = 0;
      return;
    }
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
    painting.fire = input.takeFire();
    painting.now = now;
    painting.origin = self ? origin : null;
    painting.angle = aim.angle;
    painting.pitch = rig.fps ? look.pitch : aim.pitch;
    painting.active = game.handPaints();
    graffiti.update(painting);
  }

  return () => requestAnimationFrame(frame);
}
