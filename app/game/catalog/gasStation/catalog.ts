/*
 * Gathers the builders of the neighbouring modules into one list of catalog entries, each made by
 * `station` from a kind, a German label, a number, a builder and, for some, options. Builders are
 * handed over without being called, so this list makes no meshes itself. `tanker` is the
 * exception: it is called here with a flag, and what it returns serves as the builder, which gives
 * two entries from one function. The oil stain is simple enough to have its builder written in
 * place.
 */
import { oDisc } from '../primitives';
import type { CatalogEntry } from '../types';
import { canopy, canopyRuin, carWash, lift, shop, yardTank } from './buildings';
import { airPump, cooler, counter, parkingLines, pumpIsland, salesShelf, tankLids } from './fittings';
import { station, T } from './frame';
import {
  barricade,
  barrierTape,
  bloodPool,
  bodyBag,
  jerryCans,
  pumpWreck,
  rubbish,
  survivorCamp,
  trolley,
} from './remains';
import { hazardSign, pricePylon, pricePylonFallen, scrawledWall } from './signs';
import { tanker } from './tanker';

/**
 * Several entries pass this same object, so it must not be altered for one of them; an entry that
 * needs more options should get an object of its own, as the canopy does.
 */
const nomap = { nomap: true };

/** An abandoned filling station. */
export const CATALOG_TANKSTELLE: readonly CatalogEntry[] = [
  station('gs_canopy', 'Tankstellen-Dach 10x6', 5.5, canopy, {
    foot: [0, 0, 5.2, 3.2],
    roofMin: 3.0,
    open: true,
  }),
  station('gs_canopy_ruin', 'Tankstellen-Dach (eingestürzt)', 6, canopyRuin),
  station('gs_shop', 'Tankstellen-Shop (offen)', 4.8, shop),
  station('gs_carwash', 'Waschstraße', 5, carWash),
  station('gs_lift', 'Hebebühne', 2.4, lift),
  station('gs_tank_small', 'Dieseltank (Hoftank)', 2.2, yardTank),
  station('gs_sign', 'Preisschild-Pylon', 1.4, pricePylon),
  station('gs_sign_fallen', 'Preisschild (umgestürzt)', 5, pricePylonFallen),
  station('gs_hazard_sign', 'Warnschild Biogefahr', 0.6, hazardSign, nomap),
  station('gs_wall_scrawl', 'Mauer mit Warnschrift', 2.2, scrawledWall),
  station('gs_tanker', 'Tanklaster-Wrack', 4.8, tanker(false)),
  station('gs_tanker_burnt', 'Tanklaster (ausgebrannt)', 4.8, tanker(true)),
  station('gs_pump_wreck', 'Zapfsäule (zerstört)', 1.2, pumpWreck),
  station('gs_blood', 'Blutlache', 1.2, bloodPool, nomap),
  station(
    'gs_oil',
    'Ölfleck',
    1.4,
    (g) => {
      // They must not overlap: two transparent layers would be darker than one.
      oDisc(g, 1.1, T.oil, 0, 0.03, 0);
      // The centre lies about 1.63 from the middle of the big stain, more than the two radii
      // together, 1.1 + 0.32 = 1.42, so a gap of about 0.2 remains. A larger radius or a nearer
      // place has to pass the same sum.
      oDisc(g, 0.32, T.oil, 1.55, 0.03, 0.5);
      oDisc(g, 0.2, T.oil, -1.45, 0.03, -0.5);
      oDisc(g, 0.12, T.oil, 0.9, 0.03, -1.4);
    },
    nomap,
  ),
  station('gs_bodybag', 'Leichensack', 1.0, bodyBag, nomap),
  station('gs_island', 'Zapfinsel 1,2x4,6', 2.5, pumpIsland, { grid: 1 }),
  station('gs_airpump', 'Luftdruck-Säule', 0.7, airPump, nomap),
  station('gs_tank_lids', 'Erdtank-Deckel (3er)', 2.2, tankLids, nomap),
  station('gs_parking', 'Parkmarkierung 8 m', 4, parkingLines, nomap),
  station('gs_jerrycans', 'Kanister-Stapel', 0.9, jerryCans),
  station('gs_trolley', 'Einkaufswagen', 0.7, trolley, nomap),
  station('gs_junk', 'Müllhaufen', 1.3, rubbish, nomap),
  station('gs_barricade', 'Notbarrikade (Blech & Reifen)', 2.2, barricade),
  station('gs_camp', 'Überlebenden-Lager', 2.8, survivorCamp),
  station('gs_tape', 'Absperrband 4 m', 2.0, barrierTape, nomap),
  station('gs_shelf_store', 'Verkaufsregal (geplündert)', 1.4, salesShelf),
  station('gs_fridge', 'Kühlregal (zersplittert)', 1.4, cooler),
  station('gs_counter', 'Kassentresen', 1.5, counter),
];
