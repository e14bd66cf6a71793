import {
  type Material,
  MeshBasicMaterial,
  MeshLambertMaterial,
  MeshPhongMaterial,
  MeshStandardMaterial,
} from 'three';

/** How a batch is drawn. Materials that differ only in colour, opacity or snow strength share a style. */
export interface BatchStyle {
  key: string;
  /** Colour, opacity and snow strength come from the vertices. */
  tinted: boolean;
  textured: boolean;
  renderOrder: number;
  /** The material that draws the batch. */
  material(): Material;
}

type Simple = MeshStandardMaterial | MeshLambertMaterial | MeshPhongMaterial | MeshBasicMaterial;

const NO_HOOK = new MeshBasicMaterial().onBeforeCompile;
/** Pictures a shared batch cannot carry. */
const RARE_MAPS = [
  ...['alphaMap', 'aoMap', 'bumpMap', 'displacementMap', 'emissiveMap', 'envMap', 'lightMap'],
  ...['metalnessMap', 'normalMap', 'roughnessMap', 'specularMap'],
];

const own = new WeakMap<Material, boolean>();

/**
 * True for materials with a shader or pictures of their own (window glass): they draw a batch themselves.
 * Asked once, before anybody patches the material's shader.
 */
export function drawsItself(material: Material): boolean {
  let answer = own.get(material);
  if (answer === undefined) {
    const fields = material as unknown as Record<string, unknown>;
    answer =
      !isSimple(material) ||
      Boolean(material.userData.fakeGlass) ||
      material.onBeforeCompile !== NO_HOOK ||
      material.vertexColors ||
      RARE_MAPS.some((name) => fields[name]);
    own.set(material, answer);
  }
  return answer;
}

export function styleOf(material: Material, renderOrder = 0): BatchStyle {
  if (drawsItself(material)) {
    return {
      key: `${material.uuid} ${renderOrder}`,
      tinted: false,
      textured: true,
      renderOrder,
      material: () => material,
    };
  }
  const simple = material as Simple;
  const { map } = simple;
  return {
    key: [...looks(simple), map?.uuid ?? '-', renderOrder].join(' '),
    tinted: true,
    textured: Boolean(map),
    renderOrder,
    material: () => sharedMaterial(simple),
  };
}

function isSimple(material: Material): material is Simple {
  const made = material.constructor;
  return (
    made === MeshStandardMaterial ||
    made === MeshBasicMaterial ||
    made === MeshLambertMaterial ||
    made === MeshPhongMaterial
  );
}

/** Everything that one material of a batch fixes for all. */
function looks(material: Simple): (string | number | boolean)[] {
  const common = [
    material.type,
    material.side,
    material.transparent,
    material.blending,
    material.depthTest,
    material.depthWrite,
    material.alphaTest,
    material.fog,
    material.toneMapped,
    material.wireframe,
    material.polygonOffset ? `${material.polygonOffsetFactor}/${material.polygonOffsetUnits}` : '-',
  ];
  if (material instanceof MeshBasicMaterial) return common;
  const lit = [
    ...common,
    material.flatShading,
    material.emissive.getHex() === 0 ? 0 : `${material.emissive.getHex()}*${material.emissiveIntensity}`,
  ];
  if (material instanceof MeshStandardMaterial) lit.push(material.roughness, material.metalness);
  if (material instanceof MeshPhongMaterial) lit.push(material.shininess, material.specular.getHex());
  return lit;
}

function sharedMaterial(model: Simple): Material {
  const material = model.clone();
  material.color.set(0xffffff);
  material.vertexColors = true;
  material.userData = { snowInColour: !model.transparent };
  // Opacity is the vertex alpha, and 0 while the model's material is hidden.
  material.opacity = 1;
  material.visible = true;
  // Both sides in one pass: two passes compile the shader again in every frame.
  material.forceSinglePass = true;
  return material;
}
