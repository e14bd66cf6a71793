import './ui/page.css';
import type { CredStore, GameApp } from '../bridges';
import { createBullets } from './actors/bullets';
import { createFigures } from './actors/figures';
import { createModelRegistry } from './actors/modelRegistry';
import { createRopeView } from './actors/ropeView';
import { createVehicles } from './actors/vehicles';
import { createViewmodel } from './actors/viewmodel';
import { createViewmodelModels } from './actors/viewmodelModels';
import { createAdmin } from './admin/admin';
import { createReports } from './admin/reports/reports';
import { SoundManager } from './audio/SoundManager';
import { createServerSounds } from './audio/serverSounds';
import { CATALOG_BY_KIND } from './catalog/registry';
import { setTerrainFootprints } from './catalog/terrainPreview';
import type { Aim } from './core/aim';
import { createBindings } from './core/bindings';
import { createCameraRig } from './core/camera';
import { createConnection, NO_ANSWER } from './core/connection';
import { createEscMenu } from './core/escMenu';
import { createFaults } from './core/faults';
import { createHeartbeat } from './core/heartbeat';
import { createHud } from './core/hud';
import { createInput } from './core/input';
import { createLoading } from './core/loading';
import { createLogin, keepNotice } from './core/login';
import { createLook } from './core/look';
import { createPredictor } from './core/predict';
import { createPresence } from './core/presence';
import { createPrewarm } from './core/prewarm';
import { createRemotePlayers } from './core/remote';
import { createRopeHint } from './core/ropeHint';
import { createSession } from './core/session';
import { loadSettings, saveSettings } from './core/settings';
import { createSettingsWindow } from './core/settingsWindow';
import { createSnapshotBuffer } from './core/snapshots';
import { createView3d } from './core/view3d';
import { createVolume } from './core/volume';
import { createWindows } from './core/windows';
import { createWorldLabel } from './core/worldLabel';
import { createGraffiti } from './graffiti/graffiti';
import { createBelongings } from './items/belongings';
import { createDeviceSlot } from './items/deviceSlot';
import { createHudSigns } from './items/hudSigns';
import { createLootTypes } from './items/itemTypes';
import { createWithinReach } from './items/withinReach';
import { createIconUpload } from './models/iconUpload';
import { createItemIcons } from './models/itemIcons';
import { createNpcClient } from './npc/client';
import { paintLatency, serverHad } from './paint/wall/arrivals';
import { PaintSurface } from './paint/wall/PaintSurface';
import { createPhoneWithApps } from './phone/phoneWithApps';
import { forSale } from './phone/tagfeed/trade/offers';
import { isAircraft } from './sim/vehicle';
import { createSimWorld } from './sim/world';
import { createFuelPump } from './stations/fuelPump';
import { createFuelSearch } from './stations/fuelTarget';
import { createStations } from './stations/stations';
import { createStickerIcons } from './stickers/stickerIcons';
import { touchWrapper } from './touch';
import { watchFit } from './ui/fit';
import { createToast } from './ui/toast';
import { createDispatcher } from './wiring/dispatch';
import type { Game } from './wiring/game';
import { shownRank } from './wiring/inventoryMessages';
import { createLoop } from './wiring/loop';
import { readyAhead } from './wiring/readyAhead';
import { createAtmosphere } from './world/atmosphere';
import { createCity } from './world/city';
import { createCrosshair } from './world/crosshair';
import { createCustomProps } from './world/customProps';
import { createFlashlights } from './world/flashlights';
import { createMaps } from './world/maps';
import { createPerf } from './world/perf';
import { createRoofs } from './world/roofs';
import { WX_SWAY } from './world/sway';
import { createTerrain } from './world/terrain';

declare global {
  interface Window {
    credStore?: CredStore;
    gameApp?: GameApp;
    /** A touch wrapper may name another server. */
    muralyxServerUrl?: () => string | undefined;
    zqPerf: ReturnType<typeof createPerf>;
  }
}

watchFit();
const parameters = new URLSearchParams(location.search);
const clock = () => performance.now();
const settings = loadSettings();
const bindings = createBindings(settings, () => saveSettings(settings));

const quit = window.gameApp ? () => window.gameApp?.quit() : null;
const canvas = document.querySelector<HTMLCanvasElement>('#view')!;
const { scene, camera, renderer } = createView3d({
  canvas,
  quit,
  // Unsaved work is kept over a lost connection.
  onLost: () => (session.playing ? connection.drop() : location.reload()),
});

const terrain = createTerrain();
setTerrainFootprints(terrain.DEFS);
const sim = createSimWorld(terrain, () => atmosphere.weather.wxGripNow());
const session = createSession(sim);
const playing = () => session.playing;
const isLoading = () => loading.zqLoading;

const connection = createConnection({
  address: () => window.muralyxServerUrl?.() || parameters.get('server'),
  onText: (text) => dispatcher.onText(text),
  onBytes: (frame) => dispatcher.onBytes(frame),
  onFailure: (text) => login.fail(text),
  onLost() {
    if (session.playing) location.reload();
    return session.playing;
  },
});
const { send } = connection;

const graffiti = createGraffiti({
  camera,
  scene,
  send,
  sendBytes: connection.sendBytes,
  isLoading,
  onSpraying: (spraying) => presence.zqPresenceSpray(spraying),
  inventoryKey: () => bindings.inventoryKey().label,
  keyLabel: bindings.codeLabel,
});
bindings.onChange(graffiti.refreshHud);
graffiti.setMinDist(settings.sprayDist);
graffiti.setArmReach(settings.sprayArm);
PaintSurface.setRenderer(renderer);

const toast = createToast({ id: 'toast', ms: 2200, place: 'low', isCovered: isLoading });
const hint = createToast({ id: 'hint', ms: 1400, place: 'lower' });
const hud = createHud({ settings, renderer, playing, toast });
const heartbeat = createHeartbeat({
  clock,
  connection,
  showPing(ms) {
    hud.showPing(ms);
    paintLatency.ms = ms;
  },
  onSilence: () => keepNotice(NO_ANSWER),
});
const presence = createPresence({ playing, builderOpen: () => windows.isOpen('builder') });
presence.setPresence('login');
// The drawing buffers are made while the player logs in.
hud.applyDisplay();

const sound = new SoundManager({ silent: () => settings.volume <= 0 });
const volume = createVolume({ settings, sound });
volume.syncMute();
const sounds = createServerSounds({
  applyOverrides: (entries) => sound.applyOverrides(entries),
});

const windows = createWindows((keepWalking) => input.releaseInput(keepWalking));
const openMenu = () => menu.setMenu(true);
const input = createInput({ settings, bindings, windows, playing, isLoading, openMenu });

const models = createModelRegistry();
const lootTypes = createLootTypes();
/** The own skins: what they are on, and the skin item's code. */
const skins = new Map<string, string>();
const icons = createItemIcons({
  itemType: (code) => lootTypes.lootTypesAll.get(code),
  modelOf: models.modelOf,
  skinOn: (target) => skins.get(target),
  *ahead() {
    yield* belongings.inventory.items.map(({ key }) => key);
    yield* lootTypes.lootTypesAll.keys();
  },
});
models.onModels(icons.refreshIcons);
graffiti.setIconProvider(icons.itemIcon);
icons.onPictures(graffiti.refreshHud);
const belongings = createBelongings({
  input: windows,
  keys: input,
  send,
  toast,
  playing,
  gear: graffiti,
  icons,
  pickWall: (reach) => graffiti.pick(camera, { x: 0, y: 0 }, reach),
  player: () => ({ name: session.myName, rank: shownRank(session.myRank) }),
});
const tellFault = createFaults();
const admin = createAdmin({
  tellFault,
  load: () => import('./wiring/adminTools').then(({ createAdminTools }) => createAdminTools(game)),
});
// A sticker in the hand takes every press.
input.onPress(belongings.stick.takePress);
input.onPress(graffiti.takePress);
const look = createLook({
  canvas,
  settings,
  windows,
  keys: input,
  hand: graffiti,
  playing,
  own: () => predictor.state,
  escapeHeld: () => input.escapeHeld,
  lockEnded: input.lockEnded,
});
const settingsWindow = createSettingsWindow({
  settings,
  bindings,
  input: windows,
  shell: window.gameApp ?? null,
  hand: graffiti,
  volume,
  rights: admin.rights,
  applyDisplay: hud.applyDisplay,
  clearCrouch() {
    input.crouchLatch = false;
  },
  viewMax: () => session.viewMax,
  sendView: () => send({ t: 'view', v: settings.camDist }),
});
const menu = createEscMenu({
  version: parameters.get('v') ?? '',
  input: windows,
  openSettings: () => settingsWindow.setSettings(true),
  openReport: () => reports.setReport(true),
  reportGraffiti: () => reports.reportGraffiti(),
  logout() {
    session.leave();
    connection.close();
    location.reload();
  },
  quit,
});

const reports = createReports({
  camera,
  graffiti,
  send,
  input: windows,
  isOnline: () => connection.open,
  players: () => session.lastBoard,
  ownName: () => session.myName,
  say: menu.say,
});

const aim: Aim = { angle: 0, dist: 0, pitch: 0 };
const buffer = createSnapshotBuffer();
const figures = createFigures({
  scene,
  ground: terrain.height,
  registry: models,
  itemType: (code) => lootTypes.lootTypesAll.get(code),
  ownDevice: () => deviceSlot,
  clock,
});
const predictor = createPredictor({
  sim,
  settings,
  input,
  send,
  aim,
  serverHad,
  takeRope: () => rope.takeRope(),
  limitActive: graffiti.limitActive,
  limitMove: graffiti.limitMove,
  drawnPilot(id) {
    const figure = figures.meshes.get(id);
    if (!figure) return null;
    const { position, rotation } = figure.group;
    return { x: position.x, z: position.z, y: position.y - figure.gy, yaw: rotation.y };
  },
});
const remote = createRemotePlayers({
  buffer,
  figures,
  ownId: () => session.myId,
  own: predictor.state,
  held: graffiti.held,
  onSnapshot({ ts, veh = [], mv = [], mobs }) {
    sim.vehData = veh;
    maps.minimap.setMyVehicles(mv);
    creatures.onSnapshot(ts, mobs);
  },
  onOwnRow(row) {
    session.setSelf(row);
    menu.setPlayer(session.myName, session.myRank);
    predictor.reconcile(row);
  },
});
const creatures = createNpcClient({ scene, ground: terrain.height, sound });
const rig = createCameraRig({
  camera,
  sim,
  session,
  settings,
  look,
  predictor,
  zoom: () => phone.phone.getZoom(),
});

const roofs = createRoofs({
  sim,
  terrain,
  rescanLights: () => atmosphere.lights.rescan(),
  cutAway: (entry, part, away) => city.cutAway(entry, part, away),
});
const atmosphere = createAtmosphere({
  scene,
  camera,
  clock,
  settings,
  terrain,
  roofs,
  sound,
  audioCtx: volume.audioCtx,
  activeEvents: () => city.activeEvents,
  groundY: () => rig.groundY,
});
const prewarm = createPrewarm({ renderer, scene, camera, lights: atmosphere.lights });
const bullets = createBullets({
  scene,
  buffer,
  figures: figures.meshes,
  ownId: () => session.myId,
  sound,
  shotSound: volume.shotSound,
  dayElev: () => atmosphere.day.dayElev,
});
const phone = createPhoneWithApps({
  input: windows,
  send,
  toast,
  playing,
  openKey: () => bindings.phoneKey().code,
  capturing: () => bindings.capturing !== null,
  flying: () => isAircraft(sim, predictor.state.vh),
  dayPhase: () => atmosphere.day.dayPhaseNow(clock()),
  own: predictor.state,
  aim,
  cash: () => belongings.inventory.cash,
  name: () => session.myName,
  volume: () => settings.volume,
  tagfeed: {
    imgBase: () => connection.httpBase,
    getItems: () => forSale(belongings.inventory.items, lootTypes.lootTypesAll),
    getIcon: icons.itemIcon,
    stickers: (tx) => createStickerIcons({ tx }),
  },
});
const iconUpload = createIconUpload({
  send,
  drawItemIcon: icons.drawItemIcon,
  codes: () => lootTypes.lootTypesAll.keys(),
  ready: () => playing() && admin.rights.isAdmin() && connection.open,
});
icons.onRefresh(iconUpload.iconSyncSoon);
// The viewfinder takes the left button for itself, whatever is in the hand.
input.onPress((button, target) => button === 'left' && phone.phone.takePress(target), 'first');
const deviceSlot = createDeviceSlot({ setPhone: phone.phone.setEquipped });
const flashlights = createFlashlights({
  camera,
  sim,
  look,
  figures,
  day: atmosphere.day,
  lights: atmosphere.lights,
  ownId: () => session.myId,
  playing,
  phoneLight: () => phone.phone.isLight,
  send,
});

const labelsCovered = () => windows.keysTaken;
const vehicleLabel = createWorldLabel({ id: 'vehlabel', camera, covered: labelsCovered });
const vehicles = createVehicles({
  scene,
  sim,
  figures,
  registry: models,
  sound,
  day: atmosphere.day,
  lights: atmosphere.lights,
  touch: () => touchWrapper() !== undefined,
  ownId: () => session.myId,
  own: predictor.state,
  keys: input,
  label: vehicleLabel,
  phone: phone.phone,
  send,
  say: hint,
});
const rope = createRopeHint({
  sim,
  settings,
  keys: input,
  own: predictor.state,
  aim,
  limitActive: graffiti.limitActive,
  isOnline: () => connection.open,
  say: hint,
});

/** Neither a window nor a vehicle, a camera or a single sticker has the hand. */
const handPaints = () =>
  session.playing &&
  !windows.pointerTaken &&
  !predictor.state.vh &&
  !phone.phone.isCamera &&
  belongings.stick.stickHold === null;

const viewmodel = createViewmodel({
  camera,
  renderer,
  isActive: () => rig.fps && handPaints(),
  held: graffiti.held,
  aimHit: graffiti.aimHit,
  toolInfo: graffiti.toolInfo,
  heldSpec: createViewmodelModels({ itemIconSpec: icons.itemIconSpec, tools: figures.tools }),
  iconRev: () => icons.iconRev,
  dayElev: () => atmosphere.day.dayElev,
});

const maps = createMaps({
  catalog: CATALOG_BY_KIND,
  settings,
  session,
  sim,
  terrain,
  keys: input,
  own: predictor.state,
  aim,
  clock,
  ownId: () => session.myId,
  people: () => buffer.newest?.players.values() ?? [],
  figureAt: (id) => figures.meshes.get(id)?.group.position,
  eachCreature: creatures.eachCreature,
});
maps.index.join(atmosphere.lights);
maps.index.join({ add: ({ k }) => city.prepareKinds([k]) });
const signs = createHudSigns({ box: hud.box, toast, icons, keys: input });
const stations = createStations({
  send,
  toast,
  playing,
  windows,
  keys: input,
  belongings,
  player: () => session.myName,
  map: {
    own: predictor.state,
    aim,
    worldHalf: () => sim.MAP_HALF,
    ...maps,
  },
});
maps.minimap.join(stations.delivery.drawPizzaTarget);
const crosshair = createCrosshair({
  playing,
  pointerTaken: () => windows.pointerTaken,
  riding: () => predictor.state.vh !== null,
});

const city = createCity({
  scene,
  send,
  clock,
  catalog: CATALOG_BY_KIND,
  terrain,
  sim,
  paint: graffiti,
  loading: isLoading,
  loadTouch() {
    PaintSurface.allCame();
    loading.loadTouch();
  },
  builderOpen: () => windows.isOpen('builder'),
  changes: { added: maps.index.mapAdd, deleted: maps.index.mapDel },
  terrainChanged: () => maps.minimap.terrainChanged(),
  sways: (kind) => WX_SWAY.has(kind),
  prepareMaterial: atmosphere.snow.snowify,
  prepareBatch: prewarm.know,
  maxAnisotropy: renderer.capabilities.getMaxAnisotropy(),
});
const customProps = createCustomProps({ models: () => models.customModels.prop, sim, city });
models.onModels(customProps.propApply);
customProps.onChange(maps.forgetStyles);
city.addListener(roofs.listener);
city.addListener(atmosphere.listener);
const fuelPump = createFuelPump({
  send,
  toast,
  keys: input,
  windows,
  own: predictor.state,
  sim,
  types: lootTypes,
  icons,
  playing,
  findFuel: createFuelSearch(city.eachAround),
});
const reach = createWithinReach({
  scene,
  camera,
  sim,
  own: predictor.state,
  playing,
  keys: input,
  send,
  toast,
  types: lootTypes,
  icons,
  windows,
  covered: labelsCovered,
  invWindows: belongings.invWindows,
  counters: stations,
  makeModel: city.makeModel,
  eachAround: city.eachAround,
  objectOf: (id) => city.objectOf(id)?.o,
  stash: stations.stash,
  pump: fuelPump,
  isDelivery: stations.delivery.isTarget,
});
const loading = createLoading({
  clock,
  work: () => ({
    worldStarted: city.world !== null && !city.world.first,
    worldMissing: city.worldMissing,
    sinceLook: clock() - city.lookedAt,
    openRequests: city.loadOpen.size,
    queued: city.streamLength,
    paintActive: PaintSurface.owedCount(),
  }),
  compile: prewarm.compile,
  prewarm() {
    creatures.prewarm();
    prewarm.all();
  },
});

window.zqPerf = createPerf({ renderer, city, roofs, paintActive: PaintSurface.activeCount });

const login = createLogin({
  version: parameters.get('v') ?? '',
  store: window.credStore ?? null,
  quit,
  connect: connection.connect,
});

const game: Game = {
  scene,
  camera,
  renderer,
  settings,
  sim,
  session,
  tellFault,
  connection,
  heartbeat,
  login,
  loading,
  prewarm,
  hud,
  toast,
  menu,
  windows,
  input,
  look,
  aim,
  buffer,
  figures,
  viewmodel,
  vehicles,
  vehicleLabel,
  rope,
  drawRopes: createRopeView(figures.meshes),
  remote,
  creatures,
  bullets,
  predictor,
  rig,
  terrain,
  city,
  customProps,
  maps,
  crosshair,
  roofs,
  atmosphere,
  deviceSlot,
  flashlights,
  graffiti,
  handPaints,
  presence,
  sound,
  sounds,
  volume,
  models,
  lootTypes,
  skins,
  icons,
  belongings,
  signs,
  stations,
  fuelPump,
  phone,
  iconUpload,
  reach,
  admin,
  reports,
  startLoop: () => startLoop(),
};
const dispatcher = createDispatcher(game);
const startLoop = createLoop(game);
// The shaders of what is always there and the renderer of item pictures get ready while the player logs in.
prewarm.compile();
icons.drawAhead();
readyAhead(game);
