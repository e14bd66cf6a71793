import type { Family, Game } from '../family';

/** Who is online. */
export function boardFamily(game: Game): Family {
  const tell = () => {
    const list = [...game.players.values()].map(({ id, name, rank }) => ({ id, name, rank: rank.code }));
    game.broadcast({ t: 'board', list });
  };
  return { onWelcome: tell, onLeave: tell };
}
