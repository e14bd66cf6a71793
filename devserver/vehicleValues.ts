import type { VehicleTable } from '../app/game/sim/types';
import { MOTORBIKE } from '../app/game/sim/vehicle';

/** How each vehicle kind drives; speeds in m/s, turn rates in rad/s, fuel in litres and litres per km. */
export const VEHICLES: VehicleTable = {
  bike: {
    ...MOTORBIKE,
    name: 'Motorbike',
    vrev: 4,
    burn: 2.5,
    tank: 12,
    mountR: 3.2,
  },
  scooter: {
    name: 'E-Scooter',
    vmax: 9,
    vrev: 1.5,
    acc: 5,
    brake: 12,
    drag: 2.5,
    turn: 2.4,
    rear: 0.45,
    hbrake: 8,
    grip: 14,
    gripHb: 5,
    hbTurn: 1.1,
    hp: 60,
    slowAt: 0.2,
    slowMin: 0.45,
    mountR: 3.2,
  },
  pizza_scooter: {
    name: 'Pizza Scooter',
    vmax: 13,
    vrev: 2,
    acc: 6,
    brake: 14,
    drag: 3,
    turn: 2.3,
    rear: 0.5,
    hbrake: 9,
    grip: 13,
    gripHb: 4,
    hbTurn: 1.1,
    hp: 80,
    slowAt: 0.2,
    slowMin: 0.45,
    mountR: 3.2,
  },
  heli: {
    name: 'Helicopter',
    air: true,
    vmax: 32,
    vrev: 12,
    acc: 8,
    brake: 2.2,
    drag: 1.6,
    coast: 3,
    turn: 1.4,
    yacc: 3.5,
    yrel: 5,
    yrev: 7,
    vacc: 7,
    // Less than 6: whoever sinks more than `standTol` in a step falls through the roof he lands on.
    climb: 5.5,
    ceil: 80,
    // Above every roof: nobody is to fly into a house and get off in it.
    clear: 15.5,
    hp: 200,
    slowAt: 0.25,
    slowMin: 0.5,
    burn: 12,
    hover: 8,
    tank: 120,
    mountR: 4.4,
  },
};

/** Vehicles near the players' start: how far off, in which direction first, and the space each needs, m. */
export const AT_START = [
  { kind: 'bike', from: 5, heading: -Math.PI / 2, radius: 1.5 },
  { kind: 'heli', from: 12, heading: 0, radius: 5 },
];

/** Speed lost in one step from which a crash does damage, m/s, and the hit points for each m/s beyond. */
export const CRASH = { speed: 1.5, damage: 1.5 };

/** A public vehicle that was left somewhere returns after this time, s. */
export const IDLE_TIME = 180;
