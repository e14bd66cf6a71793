import { type PerspectiveCamera, Raycaster, type Scene, Vector2 } from 'three';
import { NPC_KINDS } from '../../catalog/npcStations';
import { BUILD_CATALOG, CATALOG_BY_KIND, setRunTimeEntries } from '../../catalog/registry';
import type { CameraRig } from '../../core/camera';
import type { Input } from '../../core/input';
import type { Look } from '../../core/look';
import type { Presence } from '../../core/presence';
import type { Windows } from '../../core/windows';
import type { Graffiti } from '../../graffiti/graffiti';
import type { SurfaceHit } from '../../graffiti/picking';
import type { ItemType } from '../../items/itemTypes';
import { toNumber } from '../../sim/math';
import type { MoveState, PlacedObject, SimWorld } from '../../sim/types';
import { isAircraft } from '../../sim/vehicle';
import { createNotice } from '../../ui/notice';
import { isDoubleClick, isInSeries } from '../../ui/secondClick';
import { mountView } from '../../ui/view';
import type { Send } from '../../wire';
import type { City } from '../../world/city';
import type { CustomProps } from '../../world/customProps';
import type { MapIndex } from '../../world/mapIndex';
import type { Roofs } from '../../world/roofs';
import type { Terrain, TerrainPiece } from '../../world/terrain';
import type { AdminTool } from '../admin';
import { uiConfirm } from '../dialog';
import { createLootLists } from '../lootLists';
import type { Rights } from '../rights';
import styles from './builder.module.css';
import { listenToBuilder } from './builderInput';
import { createBuilderCamera } from './camera';
import { catalogGroups, propGroup, tileGroup } from './catalogue';
import { createDesk } from './desk';
import { createHover, pickRadius } from './hover';
import { createLootEditor } from './lootEditor';
import { LootPanel } from './lootPanel';
import { createCaptureMarks, createRing, createSquares } from './marks';
import type { LiveLines } from './panelParts';
import { createPhantom } from './phantom';
import { createPlacing } from './placing';
import { createRays } from './rays';
import { createRoadBrush } from './roadBrush';
import { rnScan, rnStanding } from './roadPlan';
import { type BuilderMode, bLenFor, type KindRules, newState } from './state';
import { createTileTools, PF_CAP_HINT, readTiles, type TileDef, tileEntries, tileKind } from './tiles';
import { createBuilderTip, deleteTip, type TipContent } from './tip';
import { createWorldChanges, pieceFrom } from './worldChanges';
import { type CatalogueView, WorldPanel } from './worldPanel';

/** Largest ring around a piece of terrain, m. */
const WIDEST_RING = 60;
/** From the highest view of the street, m. */
const WIPE_REACH = 120;
/** Who moves less between two clicks stands still, m. */
const STANDING = 0.1;
const VAULT_KIND = 'bank_vault';

export interface BuilderEnv {
  windows: Windows;
  input: Input;
  rights: Rights;
  playing(): boolean;
  isOnline(): boolean;
  send: Send;
  canvas: HTMLCanvasElement;
  scene: Scene;
  camera: PerspectiveCamera;
  rig: CameraRig;
  pointer: Look['pointer'];
  sim: SimWorld;
  terrain: Terrain;
  own: Readonly<MoveState>;
  city: City;
  mapIndex: MapIndex;
  roofs: Pick<Roofs, 'isOverhead'>;
  customProps: CustomProps;
  graffiti: Pick<Graffiti, 'pick' | 'setHover'>;
  presence: Presence;
  itemTypes(): ReadonlyMap<string, ItemType>;
  /** Name of the storage for a loot list that a lost connection cuts off; the NPC panel goes on with it. */
  lootDraft(): string;
}

/** The world builder (F2) and the loot builder (F3): the city is made from inside it, while one walks on. */
export function createBuilder(env: BuilderEnv): AdminTool {
  const { windows, rights, send, scene, camera, pointer, sim, terrain, own, city, mapIndex, graffiti } = env;
  const state = newState();
  const rules: KindRules = { catalog: CATALOG_BY_KIND, isTerrain: terrain.isKind };
  const claim = windows.window('builder', 'pointer', () => setBuilder(false));
  const panels = { world: mountView('wbPanel'), loot: mountView('lbPanel') };
  for (const { root } of Object.values(panels)) root.classList.add(styles.place);
  const lines: Record<BuilderMode, LiveLines> = {
    world: { count: null, info: null },
    loot: { count: null, info: null },
  };
  const notice = createNotice(draw);
  const bNote = (text: string, ok: boolean) => notice.say(text, ok);

  const raycaster = new Raycaster();
  const screen = new Vector2();
  const pfTop = () => claim.held && state.bMode === 'world' && state.bTool === 'pfcap';
  const bFloor = () => toNumber(own.y);
  const bCamera = createBuilderCamera({
    camera,
    ground: terrain.height,
    storey: () => (isAircraft(sim, own.vh) ? 0 : bFloor()),
    pfTop,
  });
  const { isOverhead } = env.roofs;
  const rays = createRays({ sim, ray: raycaster.ray, groundY: () => env.rig.groundY, isOverhead });
  const placing = createPlacing({ state, rules, rays, sim, city, bFloor, isEgo: bCamera.isEgo });
  const { bPos } = placing;
  let widestRadius = 0;
  const measure = ({ o }: { o: PlacedObject }) => {
    widestRadius = Math.max(widestRadius, pickRadius(rules, o));
  };
  for (const { objs } of city.world?.chunks.values() ?? []) objs.forEach(measure);
  city.addListener({ built: measure });
  const hover = createHover({ rules, rays, city, isOverhead, widestRadius: () => widestRadius });
  const phantom = createPhantom({ scene, state, rules, city, ground: terrain.height });
  const ring = createRing(scene);
  const squares = createSquares(scene, terrain.height);
  const captureMarks = createCaptureMarks(scene, terrain.height);
  const tip = createBuilderTip();

  let bPfList: readonly TileDef[] = [];
  let bHover: PlacedObject | undefined;
  let bHoverT: TerrainPiece | undefined;
  let bWipeHit: SurfaceHit | undefined;
  let bWipeBusy = false;
  /** What was meant last, and where the player stood at the last click. */
  let clicked = { target: '', x: 0, z: 0 };

  const changes = createWorldChanges({
    send,
    clock: () => performance.now(),
    pieceOf,
    mapIndex,
    standing: () => rnStanding(rnScan(mapIndex.mapObjs.values())),
    isGone: (kind) => /^(mp|pf)_/.test(kind) && !CATALOG_BY_KIND.has(kind),
    bNote,
    pfRegister,
  });

  const desk = createDesk({
    state,
    rules,
    notice,
    terrain: (kind) => terrain.DEFS.get(kind),
    draw,
    undo: changes.undo,
    redo: changes.redo,
  });
  const road = createRoadBrush({
    changes,
    isOnline: env.isOnline,
    objects: () => mapIndex.mapObjs.values(),
    mapHalf: () => sim.MAP_HALF,
    show: squares.show,
    bNote,
  });
  const tiles = createTileTools({
    changes,
    mapHalf: () => sim.MAP_HALF,
    tiles: () => bPfList,
    hasGround: (kind) => CATALOG_BY_KIND.has(kind),
    bNote,
    done: () => desk.set({ bTool: 'place' }),
  });
  const lists = createLootLists({
    send,
    changed() {
      if (!lists.lbLists.some(({ id }) => id === state.lbSel)) state.lbSel = 0;
      editor.listsChanged();
      draw();
    },
    say: (text, ok) => (editor.isOpen ? editor.lbEdNote : bNote)(text, ok),
    simulated: (result) => editor.lbEdShowSim(result),
  });
  const editor = createLootEditor({
    windows,
    types: env.itemTypes,
    lists,
    key: env.lootDraft,
    online: env.isOnline,
    chosen(id) {
      state.lbSel = id;
    },
  });

  const fixedGroups = catalogGroups(BUILD_CATALOG);
  const containers = fixedGroups.find(({ title }) => title === 'LOOT')?.buttons ?? [];
  const grounds = BUILD_CATALOG.filter(({ k }) => k.startsWith('ground_')).map(
    ({ k, name }) => [k, name] as const,
  );
  const catalogue: CatalogueView = { search: '', open: new Set() };
  let groups = [tileGroup([]), ...fixedGroups, propGroup(BUILD_CATALOG)];
  env.customProps.onChange(() => {
    // Own objects stand in the previews of tiles as well.
    rebuildTiles(bPfList);
    kindsChanged();
  });

  /** Kinds came, went or look different. */
  function kindsChanged(): void {
    groups = [tileGroup(bPfList), ...fixedGroups, propGroup(BUILD_CATALOG)];
    phantom.drop();
    if (state.bKind && !CATALOG_BY_KIND.has(state.bKind)) state.bKind = BUILD_CATALOG[0].k;
    desk.sync();
  }

  function pfRegister(list: unknown): void {
    const before = bPfList;
    bPfList = readTiles(list);
    setRunTimeEntries('pf', tileEntries(bPfList, CATALOG_BY_KIND, city.makeModel));
    rebuildTiles(before);
    kindsChanged();
  }

  function rebuildTiles(tiles: readonly TileDef[]): void {
    for (const tile of tiles) city.rebuildKind(tileKind(tile));
  }

  function pieceOf(id: number) {
    const piece = terrain.get(id);
    if (piece) {
      const { kind, x, z, rot, s, H } = piece;
      return { kind, x, z, rot, scale: s, hgt: H };
    }
    const object = city.objectOf(id);
    return object && pieceFrom(object.o);
  }

  function setBuilder(open: boolean, mode = state.bMode): void {
    const { bTool, bKind } = state;
    state.bMode = mode;
    state.bOverPanel = false;
    bCamera.letGo();
    if (open) {
      windows.close('modTool');
      claim.take();
      if (mode === 'loot') {
        if (!isLootKind(bKind)) state.bKind = '';
        if (bTool !== 'delete' && bTool !== 'lassign') state.bTool = 'place';
        lists.lbRequest();
      } else {
        if (isLootKind(bKind)) state.bKind = '';
        if (bTool === 'lassign') state.bTool = 'place';
        changes.ask('pf_list');
      }
    } else {
      claim.release();
      clearMarks();
    }
    env.rig.view = open ? bCamera.view : null;
    env.presence.setPresence(open && mode === 'world' ? 'build' : 'explore');
    city.syncMarkers();
    for (const [name, view] of Object.entries(panels)) {
      if (open && name === mode) view.show();
      else view.hide();
    }
    desk.sync();
  }

  function clearMarks(): void {
    graffiti.setHover(null);
    bWipeHit = undefined;
    bHover = undefined;
    bHoverT = undefined;
    tiles.dropCorner();
    captureMarks.hide();
    road.roadUpdate(undefined);
    ring.hide();
    phantom.show(undefined);
    tip.bTipUpdate(undefined, 0, 0);
  }

  function toggle(mode: BuilderMode): void {
    if (windows.menuOpen || !env.playing() || !rights.isAdmin()) return;
    setBuilder(!(claim.held && state.bMode === mode), mode);
  }

  const nameOf = ({ k }: PlacedObject) => desk.nameOf(String(k));

  function updateBuilder(): void {
    if (!claim.held) return;
    if (!rights.isAdmin()) {
      setBuilder(false);
      return;
    }
    aim();
    updateCapture();
    phantom.show(state.bTool === 'place' && bPos.ok && state.bKind ? bPos : undefined);
    graffiti.setHover(bWipeHit, state.bTool === 'wipeobj');
    placeRing();
    tip.bTipUpdate(tipContent(), pointer.px, pointer.py);
    writeLines();
  }

  /** Finds what is under the pointer: in every frame, and again when it clicks. */
  function aim(): void {
    const { bTool, bOverPanel } = state;
    raycaster.setFromCamera(screen.set(pointer.x, pointer.y), camera);
    placing.aimPoint(windows.menuOpen);
    road.setShift(env.input.held('ShiftLeft') || env.input.held('ShiftRight'));
    road.roadUpdate(bTool === 'road' ? bPos : undefined);
    const isWiping = bTool === 'wipe' || bTool === 'wipeobj';
    bWipeHit = isWiping && !bOverPanel ? graffiti.pick(camera, pointer, WIPE_REACH) : undefined;
    bHoverT = bTool === 'delterr' && bPos.ok ? terrain.pick(bPos.x, bPos.z) : undefined;
    const isChoosing = bTool === 'delete' || bTool === 'lassign';
    bHover = hover.choose(isChoosing ? bPos : undefined, bTool === 'delete' ? () => true : lbCanHold);
  }

  function updateCapture(): void {
    const line = lines.world.info;
    if (!pfTop()) {
      captureMarks.hide();
      bCamera.centreTop();
      write(line, PF_CAP_HINT);
      return;
    }
    if (!bPos.ok) {
      captureMarks.hide();
      return;
    }
    const { area, step, text } = tiles.pfCapUpdate(bPos);
    captureMarks.show(area, step, bPos.x, bPos.z);
    write(line, text);
  }

  function placeRing(): void {
    if (bHover) {
      const [x, z] = [toNumber(bHover.x), toNumber(bHover.z)];
      ring.show(x, terrain.height(x, z) + toNumber(bHover.y) + 0.05, z, pickRadius(rules, bHover));
    } else if (bHoverT) {
      const { x, z, reach } = bHoverT;
      ring.show(x, terrain.height(x, z) + 0.3, z, Math.min(reach, WIDEST_RING));
    } else ring.hide();
  }

  function tipContent(): TipContent | undefined {
    if (bWipeHit) {
      const isWhole = state.bTool === 'wipeobj';
      const which = isWhole ? 'alle Seiten' : 'diese Seite';
      const text = `Farbe zurücksetzen: ${nameOfId(bWipeHit.oid)} (${which})`;
      return { key: `${state.bTool} ${bWipeHit.key}`, lines: <b>{text}</b> };
    }
    if (bHoverT) {
      const text = `Löschen: Gelände (${desk.nameOf(bHoverT.kind) || 'Teil'})`;
      return { key: `t${bHoverT.id}`, lines: <b>{text}</b> };
    }
    return bHover && state.bTool === 'delete'
      ? deleteTip({ chosen: bHover, pile: hover.bSame, nameOf })
      : undefined;
  }

  function nameOfId(id: number): string {
    const object = city.objectOf(id)?.o;
    return object ? nameOf(object) : `#${id}`;
  }

  function writeLines(): void {
    const { bMode, bTool, bKind } = state;
    const isPart = bTool === 'delete' && bHover?.p;
    const isEmpty = bTool === 'place' && !bKind && bMode === 'world';
    const count = `Geladene Objekte: ${city.loaded} · Gelände: ${terrain.count()}`;
    const more = isPart
      ? ' · Teil eines Tiles: Klick löscht das ganze Tile'
      : isEmpty
        ? ' · Kein Objekt gewählt'
        : '';
    write(lines[bMode].count, count + more);
    if (bMode !== 'loot') return;
    write(
      lines.loot.info,
      bHover && lbCanHold(bHover) ? `${nameOf(bHover)}: ${lists.lbListName(bHover.l)}` : '',
    );
  }

  function builderClick(): void {
    const { bTool, bKind } = state;
    if (!env.isOnline()) return;
    aim();
    if (bTool === 'wipe' || bTool === 'wipeobj') {
      if (bWipeBusy) return;
      if (!bWipeHit) bNote('Keine bemalbare Fläche unter dem Zeiger', false);
      else if (isMeant(bWipeHit.key)) bWipeSend(bWipeHit, bTool === 'wipeobj');
      return;
    }
    if (!bPos.ok && !bHover) return;
    if (bTool === 'pfcap') {
      // The first corner is not the second as well.
      if (!isDoubleClick()) tiles.pfCapClick(bPos);
    } else if (bTool === 'road') road.roadClick();
    else if (bTool === 'place') {
      if (!bKind) bNote('Erst ein Objekt im Katalog wählen', false);
      else if (isMeant([bPos.x, bPos.y, bPos.z].join())) place(bKind);
    } else if (bTool === 'delterr') {
      if (bHoverT && isMeant(`${bHoverT.id}`)) changes.bSendDelete(bHoverT.id);
    } else if (!bHover || !isMeant(`${bHover.id}`)) return;
    else if (bTool === 'lassign') changes.ask('assign', { id: bHover.id, loot: state.lbSel });
    else changes.bSendDelete(bHover.id);
  }

  /**
   * A double click is one wish: its second click would be for what the first one has left there, or for the same once
   * more. Who walks on meanwhile clicks on one spot of the screen, but means another one of the city each time.
   */
  function isMeant(target: string): boolean {
    const { x, z } = own;
    const stands = Math.hypot(x - clicked.x, z - clicked.z) < STANDING;
    const isAgain = isInSeries() && target === clicked.target;
    const isMeant = !isAgain && !(isDoubleClick() && stands);
    clicked = { target: isMeant ? target : clicked.target, x, z };
    return isMeant;
  }

  function place(kind: string): void {
    const { bRot, bScale, bHgt, lbSel } = state;
    const height = terrain.isKind(kind) ? { hgt: bHgt } : { y: bPos.y };
    const loot = isLootKind(kind) ? { loot: lbSel } : {};
    const spot = { x: bPos.x, z: bPos.z, rot: bPos.rot ?? bRot, scale: bScale };
    changes.place({ kind, ...spot, len: bLenFor(rules, state, kind), ...height, ...loot });
  }

  async function bWipeSend({ oid, mi }: SurfaceHit, isWhole: boolean): Promise<void> {
    if (isWhole) {
      const name = nameOfId(oid);
      const question = `Graffiti auf ALLEN Seiten von "${name}" zurücksetzen? Das lässt sich nicht rückgängig machen.`;
      const options = { title: 'Farbe zurücksetzen', okText: 'Zurücksetzen', danger: true };
      bWipeBusy = true;
      const agreed = await uiConfirm(question, options);
      bWipeBusy = false;
      if (!agreed) return;
    }
    changes.ask('wipe_paint', { oid, mi: isWhole ? -1 : mi });
  }

  function draw(): void {
    if (!claim.held) return;
    if (state.bMode === 'world') {
      const props = { desk, lines: lines.world, road, tiles, groups, grounds, view: catalogue };
      panels.world.draw(<WorldPanel {...props} />);
    } else {
      const props = { desk, lines: lines.loot, containers, lists, editor };
      panels.loot.draw(<LootPanel {...props} />);
    }
  }

  listenToBuilder({
    ...{ windows, input: env.input, canvas: env.canvas, state, rules, camera: bCamera, road, hover, changes },
    isOpen: () => claim.held,
    toggle,
    builderClick,
    pfTop,
    bNote,
    sync: desk.sync,
  });

  const { onWb, onWorldChanged } = changes;
  const world = { objadd: onWorldChanged, objdel: onWorldChanged, objbatch: onWorldChanged };
  return { messages: { ...world, wb: onWb, lb: lists.onLb }, update: updateBuilder };
}

/** Loot containers. */
function isLootKind(kind: string): boolean {
  return kind.startsWith('loot_');
}

/** Whether a loot list can be given to an object; the server decides again. */
function lbCanHold({ k }: Pick<PlacedObject, 'k'>): boolean {
  const kind = String(k);
  if (isLootKind(kind)) return true;
  const entry = CATALOG_BY_KIND.get(kind);
  if (!entry || entry.marker || entry.grid || entry.pf || kind.startsWith('pf_')) return false;
  return !NPC_KINDS.has(kind) && kind !== VAULT_KIND;
}

function write(line: HTMLElement | null, text: string): void {
  if (line && line.textContent !== text) line.textContent = text;
}
