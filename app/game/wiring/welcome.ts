/*
 * Handles the server's welcome message: hands its fields to the game's parts, empties what an
 * earlier session left behind, rebuilds the world, asks for the map and reports the login as done.
 * It can run again while the player is already playing, and then every step but the start of the
 * frame loop is repeated.
 */
import { toNumber } from '../sim/math';
import type { Message } from '../wire';
import type { Game } from './game';

/** Turns the page into a running game. The order matters: each step builds on the ones before it. */
export function welcome(game: Game, message: Message): void {
  const { buffer, city, connection, hud, loading, login, predictor, presence, session, settings, sounds } =
    game;
  const { day, weather } = game.atmosphere;
  // Read before session.welcome and kept for the last line, where a second loop must not start.
  const again = session.playing;
  const now = performance.now();
  // Without his id nobody finds himself in the city.
  if (Number.isNaN(toNumber(message.id, Number.NaN))) {
    // Leaves before accept, so nothing of a running game has changed yet.
    connection.refuse('Invalid response from the server.');
    return;
  }
  connection.accept();
  day.setDay(message.day, now);
  weather.setWeather(message.wx, now);
  city.setEvents(message.ev);
  session.welcome(message);
  game.admin.rights.setModInfo(message.mod);
  presence.setPresence('explore');
  sounds.applySounds(message.sounds);
  game.models.applyModels(message.models);
  game.iconUpload.iconSyncSoon();

  settings.camDist = session.viewMax;
  connection.send({ t: 'view', v: settings.camDist });
  city.setViewRect(session.viewRect);

  buffer.clear();
  predictor.reset();
  game.sim.vehData = [];
  game.vehicles.clear();
  game.creatures.clear();

  city.resetRequests();
  loading.loadingStart();
  city.buildWorld(game.sim.MAP_HALF);
  game.maps.index.mapClear();
  connection.send({ t: 'mapall' });
  loading.loadTouch();

  login.succeed();
  hud.applyDisplay();
  game.heartbeat.start();
  if (!again) game.startLoop();
}
