/*
 * Lists the props of the banking hall as catalogue entries, pairing a key and a German label with
 * the function that builds the model. The list only refers to the build functions; none of them
 * runs while the module loads. Geometry lives in the furniture, money and vault modules, so a
 * change of shape is made there, while a new prop needs both its function and a row here. The bank
 * helper, shared with the bank's own frame module, turns a row into an entry.
 */
import { bank } from '../bank/frame';
import type { CatalogEntry } from '../types';
import {
  adviserDesk,
  bankerLamp,
  carpet,
  counter,
  grandfatherClock,
  logoCoin,
  officeChair,
  pottedPlant,
  ropeBarrier,
  securityGate,
  stockBoard,
  ticketMachine,
  waitingBench,
} from './hallFurniture';
import { cashCase, cashPallet, goldPallet, moneyBags, moneyCart } from './money';
import { depositWall, safe, vaultDoor, vaultDoorOpen } from './vault';

/**
 * Shared by the rows that pass it, so treat it as a constant. The counter, both vault doors and
 * the deposit wall leave it out; the free-standing safe does pass it.
 */
const nomap = { nomap: true };

/** Furniture of the banking hall, the vault and its money. */
export const CATALOG_BANK_HALL: readonly CatalogEntry[] = [
  bank('bk_counter', 'Bankschalter (4 m, Panzerglas)', 2.3, counter),
  bank('bk_desk', 'Beraterschreibtisch (mit 2 Kundenstühlen)', 1.4, adviserDesk, nomap),
  bank('bk_chair_office', 'Bürostuhl (Leder)', 0.5, officeChair, nomap),
  bank('bk_waitbench', 'Wartebank (3er-Sitzreihe)', 1.1, waitingBench, nomap),
  bank('bk_stanchion', 'Absperrpfosten mit Kordel (4 m)', 2.1, ropeBarrier, nomap),
  bank('bk_ticket', 'Nummernautomat', 0.5, ticketMachine, nomap),
  bank('bk_carpet', 'Teppich 4x2 (Rot-Gold)', 2.2, carpet, nomap),
  bank('bk_plant', 'Zimmerpflanze (Topf)', 0.5, pottedPlant, nomap),
  bank('bk_clock', 'Standuhr', 0.5, grandfatherClock, nomap),
  bank('bk_banker_lamp', 'Bankerlampe (Schreibtisch)', 0.3, bankerLamp, nomap),
  bank('bk_stockboard', 'Börsentafel (LED)', 1.3, stockBoard, nomap),
  bank('bk_logo_coin', 'Bank-Logo (Wandmünze)', 0.9, logoCoin, nomap),
  bank('bk_secgate', 'Sicherheitsschleuse (Metalldetektor)', 0.9, securityGate, nomap),
  bank('bk_vault_door', 'Tresortür (geschlossen, mit Wand)', 2.4, vaultDoor),
  bank('bk_vault_door_open', 'Tresortür (offen, begehbar)', 2.6, vaultDoorOpen),
  bank('bk_deposit_wall', 'Schließfachwand (3 m)', 1.8, depositWall),
  bank('bk_safe', 'Safe (Standtresor)', 0.8, safe, nomap),
  bank('bk_gold_pallet', 'Goldbarren auf Palette', 0.9, goldPallet, nomap),
  bank('bk_cash_pallet', 'Geldpalette (foliert)', 0.9, cashPallet, nomap),
  bank('bk_money_cart', 'Geldwagen (mit Säcken)', 0.9, moneyCart, nomap),
  bank('bk_money_bags', 'Geldsäcke (3er-Gruppe)', 0.8, moneyBags, nomap),
  bank('bk_cash_case', 'Geldkoffer (offen)', 0.5, cashCase, nomap),
];
