/** Beat of all helipad and helicopter lights, rad/ms. */
export const HELI_BLINK_RATE = 0.003;

/** How a lamp's brightness moves; none: steady. */
export type Beat = 'tube' | 'pulse' | 'fault' | 'flicker';

/** The light an object kind casts by night. */
export interface LightKind {
  /** Positions in the object's own frame at scale 1, m; each is a light of its own. */
  readonly offs: readonly (readonly [x: number, y: number, z: number])[];
  /** Intensity. */
  readonly I: number;
  readonly col: number;
  /** Range, m. */
  readonly dist: number;
  /** `tube` follows the flickering tubes, `pulse` is hard on and off, `fault` a broken lamp, `flicker` a fire. */
  readonly beat?: Beat;
  /** Speed of a pulse, rad/ms. */
  readonly rate?: number;
  /** All lights of the kind pulse together. */
  readonly sync?: boolean;
  /** An outdoor light that hardly reaches into buildings. */
  readonly dimmed?: boolean;
}

export const LIGHT_KINDS: ReadonlyMap<string, LightKind> = new Map<string, LightKind>([
  ['mp_pol_schild_wand', { offs: [[0, 2.5, 0.9]], I: 18, col: 0xcfe0ff, dist: 13, dimmed: true }],
  ['mp_pol_schild_arm', { offs: [[0, 2.3, 0.7]], I: 14, col: 0xcfe0ff, dist: 11, dimmed: true }],
  ['mp_pol_schild_mast', { offs: [[0, 2.6, 0.9]], I: 16, col: 0xcfe0ff, dist: 12, dimmed: true }],
  ['mp_pol_blaulampe', { offs: [[0, 2.5, 0.6]], I: 14, col: 0x3d6bff, dist: 10, dimmed: true }],
  ['lamp', { offs: [[0.8, 4.1, 0]], I: 45, col: 0xffe2a0, dist: 38, dimmed: true }],
  ['streetlight', { offs: [[1.35, 6.1, 0]], I: 70, col: 0xffe2a0, dist: 44, dimmed: true }],
  ['campfire', { offs: [[0, 0.7, 0]], I: 22, col: 0xff9a40, dist: 30, beat: 'flicker', dimmed: true }],
  ['brazier', { offs: [[0, 1.3, 0]], I: 20, col: 0xff9a40, dist: 28, beat: 'flicker', dimmed: true }],
  ['fire_barrel', { offs: [[0, 1.3, 0]], I: 18, col: 0xff9a40, dist: 26, beat: 'flicker', dimmed: true }],
  ['torch_post', { offs: [[0, 2.4, 0]], I: 12, col: 0xff9a40, dist: 20, beat: 'flicker', dimmed: true }],
  ['floodlight', { offs: [[0, 8, 0.8]], I: 95, col: 0xfff0d0, dist: 55, dimmed: true }],
  ['gs_canopy', { offs: [[0, 4.2, 0]], I: 50, col: 0xfff0d0, dist: 40, beat: 'flicker', dimmed: true }],
  ['npc_trader', { offs: [[0, 2.3, 0.7]], I: 16, col: 0xff4fb0, dist: 11 }],
  ['trade_station', { offs: [[0, 1.3, 1.1]], I: 30, col: 0x4dff9a, dist: 18, dimmed: true }],
  ['bk_building', { offs: [[0, 3.4, 5]], I: 30, col: 0xffe2a0, dist: 16, dimmed: true }],
  ['bk_building_s', { offs: [[0, 3.2, 4.2]], I: 26, col: 0xdfeaff, dist: 14, dimmed: true }],
  ['bk_atm_booth', { offs: [[0, 2.6, 0.2]], I: 22, col: 0xdfeaff, dist: 10 }],
  ['bk_atm', { offs: [[0, 1.5, 0.8]], I: 10, col: 0x9ad0ff, dist: 6, dimmed: true }],
  ['bk_pylon', { offs: [[0, 3.6, 0.7]], I: 22, col: 0xffe2a0, dist: 12, dimmed: true }],
  ['bk_sign_hang', { offs: [[0, 2.1, 0.9]], I: 10, col: 0xffe2a0, dist: 6, dimmed: true }],
  ['bk_stockboard', { offs: [[0, 1.8, 0.8]], I: 10, col: 0x7dffa0, dist: 7 }],
  ['bk_logo_coin', { offs: [[0, 2.5, 0.7]], I: 10, col: 0xffd27a, dist: 6 }],
  ['pizza_logo', { offs: [[0, 2.6, 0.9]], I: 20, col: 0xff7a40, dist: 13 }],
  ['pizza_neon_text', { offs: [[0, 2.5, 0.9]], I: 20, col: 0xff6a3a, dist: 14 }],
  ['pizza_sign_board', { offs: [[0, 2.6, 0.9]], I: 18, col: 0xffd27a, dist: 12 }],
  ['pizza_slice_neon', { offs: [[0, 2.6, 0.9]], I: 18, col: 0xffc050, dist: 12 }],
  ['pizza_blade_sign', { offs: [[0, 2.5, 1.3]], I: 16, col: 0xff7a40, dist: 12 }],
  ['pizza_oven', { offs: [[0, 1, 0.9]], I: 14, col: 0xff9a40, dist: 16, beat: 'flicker' }],
  ['gs_shop', { offs: [[0, 2.6, 0]], I: 30, col: 0xdfeaff, dist: 18, beat: 'flicker' }],
  ['gs_sign', { offs: [[0, 6.8, 1.2]], I: 28, col: 0xff4a30, dist: 24, beat: 'flicker', dimmed: true }],
  ['gs_camp', { offs: [[1.8, 0.8, 0.8]], I: 18, col: 0xff9a40, dist: 26, beat: 'flicker', dimmed: true }],
  ['gs_fridge', { offs: [[0, 1.3, 1.3]], I: 3.5, col: 0xa8d8ff, dist: 6, beat: 'fault' }],
  ['ev_halloween_kessel', { offs: [[0, 1.4, 0]], I: 14, col: 0x6dff4a, dist: 18, beat: 'flicker' }],
  ['ev_halloween_fackel', { offs: [[0, 2.8, 0]], I: 12, col: 0xff9a40, dist: 20, beat: 'flicker' }],
  ['ev_halloween_spukhaus', { offs: [[0, 1.8, 3]], I: 10, col: 0xffb040, dist: 14, beat: 'flicker' }],
  ['ev_halloween_kerzen', { offs: [[0, 0.6, 0]], I: 5, col: 0xffc060, dist: 9, beat: 'flicker' }],
  ['ev_weihnachten_laterne', { offs: [[0, 3.4, 0]], I: 40, col: 0xffd89a, dist: 34 }],
  ['ev_weihnachten_kamin', { offs: [[0, 0.7, 0.8]], I: 12, col: 0xff9a40, dist: 14, beat: 'flicker' }],
  ['ev_weihnachten_tonne', { offs: [[0, 1.3, 0]], I: 18, col: 0xff9a40, dist: 26, beat: 'flicker' }],
  ['ev_weihnachten_markt', { offs: [[0, 2, 0.6]], I: 14, col: 0xffd89a, dist: 16 }],
  ['int_wall_lamp', { offs: [[0, 1.9, 0.7]], I: 7, col: 0xffd9a0, dist: 9 }],
  ['int_ceiling_lamp', { offs: [[0, 1.75, 0]], I: 10, col: 0xffe6b8, dist: 12 }],
  ['int_tube_light', { offs: [[0, 1.7, 0]], I: 9, col: 0xdfeaff, dist: 12, beat: 'fault' }],
  ['int_tube_ok', { offs: [[0, 1.9, 0]], I: 11, col: 0xeaf2ff, dist: 13 }],
  ['int_hang_bulb', { offs: [[0, 1.6, 0]], I: 8, col: 0xffc870, dist: 11, beat: 'flicker' }],
  ['int_floor_lamp', { offs: [[0, 1.45, 0.4]], I: 8, col: 0xffd9a0, dist: 10 }],
  ['int_desk_lamp', { offs: [[0, 0.5, 0.45]], I: 4, col: 0xffe2a0, dist: 6 }],
  ['int_emergency', { offs: [[0, 2, 0.8]], I: 8, col: 0xff2a2a, dist: 10, beat: 'pulse' }],
  ['ind_tube2', { offs: [[0, 3.65, 0]], I: 14, col: 0xeaf2ff, dist: 18 }],
  ['ind_tube2_fl', { offs: [[0, 3.65, 0]], I: 14, col: 0xeaf2ff, dist: 18, beat: 'tube' }],
  ['ind_highbay', { offs: [[0, 3.6, 0]], I: 22, col: 0xf2f6ff, dist: 24 }],
  ['camp_vending', { offs: [[0, 1.2, 0.9]], I: 10, col: 0xbfe8ff, dist: 10, beat: 'flicker' }],
  ['camp_radio', { offs: [[-0.2, 1.1, 0.4]], I: 5, col: 0x4dff9a, dist: 6 }],
  ['lamp_park', { offs: [[0, 3.8, 0]], I: 40, col: 0xffe8b0, dist: 32, dimmed: true }],
  ['lamp_garden', { offs: [[0, 1, 0]], I: 9, col: 0xffe2a0, dist: 14, dimmed: true }],
  ['lamp_ground', { offs: [[0, 0.25, 0]], I: 8, col: 0xffb860, dist: 14, beat: 'flicker', dimmed: true }],
  ['lamp_hang', { offs: [[0.8, 2.5, 0]], I: 32, col: 0xffc070, dist: 28, beat: 'flicker', dimmed: true }],
  ['lamp_led', { offs: [[1.35, 6.2, 0]], I: 75, col: 0xdfeaff, dist: 46, dimmed: true }],
  ['wall_lamp', { offs: [[0, 2.3, 0.5]], I: 26, col: 0xffe2a0, dist: 22 }],
  ['wall_lamp_soft', { offs: [[0, 2.3, 0.5]], I: 10, col: 0xffd9a0, dist: 14, dimmed: true }],
  ['window_glow', { offs: [[0, 1.5, 0.8]], I: 16, col: 0xffc870, dist: 16, beat: 'flicker' }],
  ['string_lights', { offs: [[0, 2.5, 0]], I: 18, col: 0xffd890, dist: 22, dimmed: true }],
  ['neon_pink', { offs: [[0, 2.5, 0.9]], I: 22, col: 0xff3fa8, dist: 20, beat: 'flicker' }],
  ['neon_blue', { offs: [[0, 2.5, 0.9]], I: 22, col: 0x3f9fff, dist: 20, beat: 'flicker' }],
  ['neon_green', { offs: [[0, 2.5, 0.9]], I: 22, col: 0x4dff9a, dist: 20, beat: 'flicker' }],
  ['neon_purple', { offs: [[0, 2.5, 0.9]], I: 22, col: 0xb05aff, dist: 20, beat: 'flicker' }],
  ['neon_shop', { offs: [[0, 2.5, 0.9]], I: 24, col: 0xff3fa8, dist: 22, beat: 'flicker' }],
  ['neon_open', { offs: [[0, 2.5, 0.9]], I: 24, col: 0x4dff9a, dist: 22, beat: 'flicker' }],
  ['neon_repair', { offs: [[0, 2.5, 0.9]], I: 24, col: 0xff8a1f, dist: 22, beat: 'flicker' }],
  ['neon_open_red', { offs: [[0, 2.5, 0.9]], I: 24, col: 0xff2a2a, dist: 22, beat: 'flicker' }],
  ['neon_crafting', { offs: [[0, 2.5, 0.9]], I: 24, col: 0x3f9fff, dist: 22, beat: 'flicker' }],
  ['beacon_amber', { offs: [[0, 2.7, 0]], I: 28, col: 0xffa020, dist: 26, beat: 'pulse' }],
  ['beacon_red', { offs: [[0, 4.1, 0]], I: 26, col: 0xff2a2a, dist: 26, beat: 'pulse' }],
  ['beacon_blue', { offs: [[0, 1.9, 0]], I: 30, col: 0x4a78ff, dist: 28, beat: 'pulse' }],
  [
    'heli_light',
    { offs: [[0, 0.4, 0]], I: 9, col: 0xff2a2a, dist: 12, beat: 'pulse', sync: true, rate: HELI_BLINK_RATE },
  ],
  [
    'heli_lights_4',
    {
      offs: [
        [-5.2, 0.4, -5.2],
        [5.2, 0.4, -5.2],
        [-5.2, 0.4, 5.2],
        [5.2, 0.4, 5.2],
      ],
      I: 9,
      col: 0xff2a2a,
      dist: 12,
      beat: 'pulse',
      sync: true,
      rate: HELI_BLINK_RATE,
    },
  ],
  ['work_light', { offs: [[0, 1.9, 0.5]], I: 45, col: 0xeaf4ff, dist: 32 }],
  ['glowsticks', { offs: [[0, 0.15, 0]], I: 5, col: 0x7dff6a, dist: 9 }],
  ['candles', { offs: [[0, 0.3, 0]], I: 5, col: 0xffb050, dist: 9, beat: 'flicker' }],
  ['bonfire', { offs: [[0, 1.4, 0]], I: 45, col: 0xff9a40, dist: 42, beat: 'flicker' }],
  ['firestation', { offs: [[0, 0.8, 0]], I: 38, col: 0xff9a40, dist: 26, beat: 'flicker', dimmed: true }],
  ['wall_torch', { offs: [[0, 2.5, 0.35]], I: 12, col: 0xff9a40, dist: 18, beat: 'flicker' }],
]);

/** Lamps of interiors: they shine only while the player is inside. */
export function lightIndoor(kind: string): boolean {
  return kind.startsWith('int_') || kind.startsWith('ind_');
}
