import type { PlayerSnap } from '../core/snapshots';
import { DEFAULT_PACK, defaultHelmetModel } from '../models/defaultOutfit';
import { harnessWorn, nvgParts } from '../models/gear';
import { isHeavy } from '../models/itemKind';
import type { ItemLook, ModelKind, ModelLookup, Part } from '../models/types';
import { type FigureBuilder, HIP_X, HIP_Y, type PlayerMesh } from './figure';
import type { Palettes } from './palettes';

const NVG_SCALE = 0.62;
/** Night vision up on the forehead and down before the eyes: height, distance ahead (m), turn (rad). */
const NVG_UP = { y: 1.69, z: 0.12, turn: -1.35 };
const NVG_DOWN = { y: 1.48, z: 0.2 };

export interface EquipmentEnv {
  modelOf: ModelLookup;
  /** The item catalogue. */
  itemType(code: string): ItemLook | undefined;
  palettes: Palettes;
  builder: Pick<FigureBuilder, 'fillBody' | 'paintLimbs'>;
  /** The own night vision, which answers at once. */
  ownDevice(): Readonly<{ nvgCode: string; nvgOn: boolean }>;
}

/**
 * Dresses figures. Every function may be called in every frame: it returns at once while nothing changed.
 * An empty code means nothing is worn.
 */
export interface Equipment {
  setNpcSkin(figure: PlayerMesh, code: string): void;
  setHelmetModel(figure: PlayerMesh, code: string, skin: string): void;
  setArmorModel(figure: PlayerMesh, code: string, skin: string): void;
  /** `k`: share by which a switched device folds in this frame. */
  setNvgModel(figure: PlayerMesh, code: string, on: boolean, k: number): void;
  setPackModel(figure: PlayerMesh, code: string, skin: string): void;
  setHarnessModel(figure: PlayerMesh, code: string): void;
  /** All of it, in the order in which one thing hides another. */
  wear(figure: PlayerMesh, row: PlayerSnap, k: number): void;
  /** After new models: everything is filled again, night vision excepted. */
  forget(figure: PlayerMesh): void;
}

export function createEquipment({
  modelOf,
  itemType,
  palettes,
  builder,
  ownDevice,
}: EquipmentEnv): Equipment {
  const partsOf = (kind: ModelKind, code: string): readonly Part[] | undefined => {
    const parts = code ? modelOf(kind, code)?.parts : undefined;
    return parts?.length ? parts : undefined;
  };

  function setNpcSkin(figure: PlayerMesh, code: string) {
    const model = (partsOf('character', code) && modelOf('character', code)) || null;
    if (figure.npcSkin === (model ?? 'none')) return;
    figure.npcSkin = model ?? 'none';
    figure.npcModel = model;
    figure.npcPal = model && palettes.npcSkinPalette(model);
    builder.paintLimbs(figure);
    builder.fillBody(figure);
  }

  function setHelmetModel(figure: PlayerMesh, code: string, skin: string) {
    if (figure.helmetCode === code && figure.helmetSkin === skin) return;
    figure.helmetCode = code;
    figure.helmetSkin = skin;
    const model = code
      ? (modelOf('helmet', code) ?? defaultHelmetModel(isHeavy(code, itemType(code)?.name)))
      : undefined;
    figure.helmetG.fill(model && (partsOf('skin', skin) ?? model.parts), palettes.packPalette(code));
    figure.helmetHide = model !== undefined && (model.hide ? Boolean(model.hide.helmet) : true);
    applyBodyVis(figure);
  }

  function setArmorModel(figure: PlayerMesh, code: string, skin: string) {
    if (figure.armorCode === code && figure.armorSkin === skin) return;
    figure.armorCode = code;
    figure.armorSkin = skin;
    // There is no built-in vest.
    const model = code ? modelOf('armor', code) : undefined;
    const parts = (code && partsOf('skin', skin)) || model?.parts;
    figure.armorG.fill(parts, palettes.bodyPalette());
    figure.armorHide = model?.hide ?? {};
    applyBodyVis(figure);
  }

  /** Worn things cover parts of the body. */
  function applyBodyVis({ body, armorHide, helmetHide }: PlayerMesh) {
    body.hideRole('helmet', helmetHide || Boolean(armorHide.helmet));
    body.hideRole('vest', Boolean(armorHide.vest));
  }

  function setNvgModel(figure: PlayerMesh, code: string, on: boolean, k: number) {
    const { nvg, nvgG } = figure;
    const target = on ? 1 : 0;
    if (figure.nvgCode !== code) {
      figure.nvgCode = code;
      nvgG.fill(code ? (partsOf('item', code) ?? nvgParts()) : null, palettes.packPalette(code));
      nvg.scale.setScalar(NVG_SCALE);
      figure.nvgK = target;
      place();
    }
    if (!code || figure.nvgK === target) return;
    figure.nvgK += (target - figure.nvgK) * k;
    if (Math.abs(target - figure.nvgK) < 1e-4) figure.nvgK = target;
    place();

    function place() {
      const down = figure.nvgK;
      const { y, z, turn } = NVG_UP;
      nvg.position.set(0, y + (NVG_DOWN.y - y) * down, z + (NVG_DOWN.z - z) * down);
      nvg.rotation.x = turn * (1 - down);
    }
  }

  function setPackModel(figure: PlayerMesh, code: string, skin: string) {
    figure.pack.visible = code !== '';
    // A pack taken off keeps its shape for the next time.
    if (!code || (figure.packCode === code && figure.packSkin === skin)) return;
    figure.packCode = code;
    figure.packSkin = skin;
    const parts = partsOf('skin', skin) ?? (modelOf('backpack', code) ?? DEFAULT_PACK).parts;
    figure.pack.fill(parts, palettes.packPalette(code));
  }

  function setHarnessModel(figure: PlayerMesh, code: string) {
    if (figure.harnessCode === code) return;
    figure.harnessCode = code;
    const palette = palettes.packPalette(code);
    const { body, leg } = harnessWorn();
    // Given in the figure's frame, they swing with the legs.
    const loop = (side: -1 | 1) =>
      leg(side).map((part) => ({ ...part, x: part.x - side * HIP_X, y: part.y - HIP_Y }));
    figure.harnessG.fill(code ? body : null, palette);
    figure.hnL.fill(code ? loop(-1) : null, palette);
    figure.hnR.fill(code ? loop(1) : null, palette);
  }

  return {
    setNpcSkin,
    setHelmetModel,
    setArmorModel,
    setNvgModel,
    setPackModel,
    setHarnessModel,
    wear(figure, row, k) {
      const skin = textOf(row.sn);
      if (!figure.isMe && (skin || figure.npcModel)) setNpcSkin(figure, skin);
      setHelmetModel(figure, textOf(row.he), textOf(row.hs));
      setArmorModel(figure, textOf(row.ar), textOf(row.as));
      if (figure.isMe) {
        const { nvgCode, nvgOn } = ownDevice();
        setNvgModel(figure, nvgCode, nvgOn, k);
      } else setNvgModel(figure, textOf(row.nd), Boolean(row.nv), k);
      setPackModel(figure, textOf(row.bp), textOf(row.bs));
      setHarnessModel(figure, textOf(row.hn));
    },
    forget(figure) {
      figure.npcSkin = null;
      figure.packCode = null;
      figure.harnessCode = null;
      builder.paintLimbs(figure);
      builder.fillBody(figure);
    },
  };
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
