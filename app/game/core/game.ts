import type { PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import type { SoundManager } from '../audio/SoundManager';
import type { ServerSounds } from '../audio/serverSounds';
import type { Graffiti } from '../graffiti/graffiti';
import type { Belongings } from '../items/belongings';
import type { LootTypes } from '../items/itemTypes';
import type { ItemIcons } from '../models/itemIcons';
import type { SimWorld } from '../sim/types';
import type { City } from '../world/city';
import type { Roofs } from '../world/roofs';
import type { Aim } from './aim';
import type { CameraRig } from './camera';
import type { Connection } from './connection';
import type { EscMenu } from './escMenu';
import type { Hud } from './hud';
import type { Input } from './input';
import type { LoadingScreen } from './loading';
import type { LoginScreen } from './login';
import type { Look } from './look';
import type { Predictor } from './predict';
import type { Presence } from './presence';
import type { FigureStage, RemotePlayers } from './remote';
import type { SessionWriter } from './session';
import type { Settings } from './settings';
import type { SnapshotBuffer } from './snapshots';
import type { Volume } from './volume';
import type { Windows } from './windows';

/** Every feature of the game view, made once by the composition root; the loop and the dispatcher read it. */
export interface Game {
  scene: Scene;
  camera: PerspectiveCamera;
  renderer: WebGLRenderer;
  settings: Settings;
  sim: SimWorld;
  session: SessionWriter;
  connection: Connection;
  login: LoginScreen;
  loading: LoadingScreen;
  hud: Hud;
  menu: EscMenu;
  windows: Windows;
  input: Input;
  look: Look;
  aim: Aim;
  buffer: SnapshotBuffer;
  figures: FigureStage;
  remote: RemotePlayers;
  predictor: Predictor;
  rig: CameraRig;
  city: City;
  roofs: Roofs;
  graffiti: Graffiti;
  presence: Presence;
  sound: SoundManager;
  sounds: ServerSounds;
  volume: Volume;
  lootTypes: LootTypes;
  /** The own skins: what they are on, and the skin item's code. */
  skins: Map<string, string>;
  icons: ItemIcons;
  belongings: Belongings;
  /** Starts the frames; they never stop while the page lives. */
  startLoop(): void;
}
