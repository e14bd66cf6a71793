import type { Site } from './site';

// What the two events bring. It stands in the city all year and shows only while its event runs.

/** Around the monument of the market square: a market under a tall tree, and pumpkins. */
export function seasonsOnSquare(site: Site): void {
  site.lay(`
    ev_weihnachten_baum_xl    0,-8.5
    ev_weihnachten_geschenke  3,-6.6 -3,-6.6
    ev_weihnachten_santa      4.2,-9
    ev_weihnachten_schlitten  -5,-10.4                turn 1
    ev_weihnachten_markt      -17.5,-6 -17.5,-1.5     turn 1
    ev_weihnachten_markt      17.5,-6                 turn 3
    ev_weihnachten_laterne    -14,-8.5 14,-8.5 -14,8.5 14,8.5
    ev_weihnachten_bogen      0,23.5
    ev_weihnachten_nussknack  -2.6,23.5 2.6,23.5
    ev_halloween_kuerbis_big  -7.5,1
    ev_halloween_kuerbis_3er  7.5,1 3.6,10.5
    ev_halloween_suessstand   -17.5,4.5               turn 1
    ev_halloween_geist        6.5,-6
    ev_halloween_fackel       -3.2,19 3.2,19
    ev_halloween_kessel       -7.5,10
    ev_halloween_kuerbis      -2.6,-2.6 2.6,-2.6 -2.6,2.6 2.6,2.6
  `);
}

/** A graveyard at the edge of the village, and a winter garden. */
export function seasonsInVillage(site: Site): void {
  site.lay(`
    ev_halloween_zaun         26,-25.6 30,-25.6 34,-25.6
    ev_halloween_zaun         24,-23.6 24,-19.6 36,-23.6 36,-19.6   turn 1
    ev_halloween_gruft        30,-22.4
    ev_halloween_grab         26.4,-20 33.6,-20
    ev_halloween_grabstein    26.4,-23.4 33.6,-23.4
    ev_halloween_spukbaum     35,-16.5
    ev_halloween_tor          30,-16.6
    ev_halloween_scheuche     -12,5.6
    ev_halloween_kuerbis      -21.4,10.8 0.6,10.8 22.6,10.8
    ev_weihnachten_snowman    -17,2
    ev_weihnachten_iglu       -27,1
    ev_weihnachten_tanne      -31,10 16,2
    ev_weihnachten_lebkuchen  24,-1
    ev_weihnachten_rentier    14,-3
    ev_weihnachten_zaun       -25,10.6 5.2,10.6 9.2,10.6
  `);
}
