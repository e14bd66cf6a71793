/*
 * Puts a set of shorthand functions on the window, each of which sends one 'mob' message with an
 * action name and its fields. Replies come back apart from the calls, through the mob handler,
 * which prints them to the console.
 */
import type { Message, Send } from '../../wire';
import type { AdminTool } from '../admin';

/**
 * The type is taken from commandsOf, so a command added there is known here too.
 */
declare global {
  interface Window {
    zqNpc: ReturnType<typeof commandsOf>;
  }
}

/** The NPC commands for the developer console, as `zqNpc`. What is left out the server decides. */
export function createNpcConsole(send: Send): AdminTool {
  window.zqNpc = commandsOf(send);
  return {
    messages: {
      mob({ err, msg, regions, peds }: Message) {
        // Missing parts are dropped so that no "undefined" is printed, and a message with neither
        // text nor list prints nothing. If both lists came, regions would win.
        const told = [msg, regions ?? peds].filter((part) => part !== undefined);
        if (told.length > 0) (err ? console.warn : console.info)('[NPC]', ...told);
      },
    },
  };
}

function commandsOf(send: Send) {
  // void discards what send returns, so a call typed in the console doesn't echo it.
  const mob = (a: string, fields: Record<string, unknown> = {}) => void send({ t: 'mob', a, ...fields });
  return {
    spawn: (species = 'wolf') => mob('spawn', { species }),
    // Arguments go by position: regionAdd('wolf', 5) changes the count and keeps radius 50 and
    // respawn 180 to 420.
    regionAdd: (species = 'wolf', count = 3, r = 50, respMin = 180, respMax = 420) =>
      mob('region_add', { species, count, r, respMin, respMax }),
    regionDel: (id: number) => mob('region_del', { id }),
    regions: () => mob('region_list'),
    clear: () => mob('clear'),
    info: () => mob('info'),
    humanSpawn: (tier = 'soldier') => mob('human_spawn', { tier }),
    humanInv: () => mob('human_inv'),
    humanClear: () => mob('human_clear'),
    squadAdd: (tier = 'soldier', count = 3, r = 40, respMin = 300, respMax = 600) =>
      mob('squad_add', { tier, count, r, respMin, respMax }),
    squadWp: (id: number) => mob('squad_wp', { id }),
    squadDel: (id: number) => mob('squad_del', { id }),
    squads: () => mob('squad_list'),
    cityAreaAdd: (r = 40, count = 6, hostile = 0.35, faction?: string) =>
      mob('city_area_add', { r, count, hostile, faction }),
    cityPedAdd: (faction = 'friendly', mode = 'loop') => mob('city_ped_add', { faction, mode }),
    cityPedWp: (id: number) => mob('city_ped_wp', { id }),
    cityPedWpUndo: (id: number) => mob('city_ped_wp_undo', { id }),
    cityPedWpClear: (id: number) => mob('city_ped_wp_clear', { id }),
    cityPedSet: (id: number, faction?: string, mode?: string) => mob('city_ped_set', { id, faction, mode }),
    cityPedDel: (id: number) => mob('city_ped_del', { id }),
    cityPeds: () => mob('city_ped_list'),
    cityAreaDel: (id: number) => mob('city_area_del', { id }),
    // Hours are decimal, as in the hours editor: cityAreaHours(3, 22, 4.25) means 22:00 to 04:15.
    cityAreaHours: (id: number, from?: number, to?: number) => mob('city_area_hours', { id, from, to }),
    cityPedHours: (id: number, from?: number, to?: number) => mob('city_ped_hours', { id, from, to }),
    cityAreas: () => mob('city_area_list'),
    cityPolice: () => mob('city_police'),
    cityClear: () => mob('city_clear'),
    cityInfo: () => mob('city_info'),
  };
}
