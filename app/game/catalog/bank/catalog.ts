import { CATALOG_BANK_HALL } from '../bankHall/catalog';
import type { CatalogEntry } from '../types';
import { atmBooth, branch, columnHall } from './buildings';
import { atmUnit, bank } from './frame';
import { bladeSign, bollard, camera, cashTruck, flagpole, pylon } from './street';

const nomap = { nomap: true };

/** Banks to walk into, what stands before them, and what furnishes them. */
export const CATALOG_BANK: readonly CatalogEntry[] = [
  bank('bk_building', 'Bank (Säulenhalle, begehbar)', 7.5, columnHall, {
    foot: [0, 0.65, 6.3, 5.85],
    roofMin: 4.1,
  }),
  bank('bk_building_s', 'Bank-Filiale modern (8x6, begehbar)', 5.5, branch, {
    foot: [0, 0.65, 4.3, 3.85],
    roofMin: 3.55,
  }),
  bank('bk_atm_booth', 'Geldautomaten-Vorraum (2 Automaten)', 2.2, atmBooth, {
    foot: [0, 0, 1.6, 1.3],
    roofMin: 2.75,
  }),
  bank('bk_atm', 'Geldautomat (frei stehend)', 0.7, (g) => atmUnit(g), nomap),
  bank('bk_pylon', 'Bank-Pylon (Außenschild)', 1.0, pylon, nomap),
  bank('bk_sign_hang', 'Auslegerschild (Wand)', 0.8, bladeSign, nomap),
  bank('bk_flagpole', 'Fahnenmast (Bank-Banner)', 0.8, flagpole, nomap),
  bank('bk_bollard', 'Rammschutz-Poller', 0.4, bollard, nomap),
  bank('bk_camera', 'Überwachungskamera (Wand, auf Höhe 2,6 m)', 0.4, camera, nomap),
  bank('bk_truck', 'Geldtransporter (gepanzert, Front +Z)', 3.4, cashTruck),
  ...CATALOG_BANK_HALL,
];
