/*
 * Whitens upward-facing surfaces by patching the shaders of Three.js materials, and fades that
 * snow in and out with a city event. snowify hooks into a material's compilation and hands it
 * uniforms that all patched materials share, so updateSnow reaches them by writing a few values.
 * While snow lies, updateSnow also picks the nearest roofed buildings at intervals and writes
 * their footprints and underside heights into fixed slots; the fragment shader leaves points
 * beneath them bare.
 */
import {
  Box3,
  type Material,
  type Mesh,
  MeshLambertMaterial,
  MeshStandardMaterial,
  Vector4,
  type WebGLProgramParametersWithUniforms,
} from 'three';
import { HIDE } from '../sim/bounds';
import { clamp } from '../sim/math';
import type { Point } from '../sim/types';
import { drawsItself } from './batchStyle';
import type { Roof } from './roofs';
import type { KindModel } from './types';

/** The event that covers the city with snow. */
const SNOW_EVENT = 'weihnachten';
/** Roofs under which no snow lies. */
const SNOW_N = 12;
const ROOFS_WITHIN = 90;
const ROOF_PERIOD_MS = 500;
const FADE_S = 4;

export interface SnowEnv {
  roofs: { readonly roofList: readonly Roof[] };
  activeEvents(): ReadonlySet<string>;
}

export interface Snow {
  /** How much snow lies, 0 .. 1. */
  readonly amount: number;
  /** Lets snow lie on whatever a material draws; once for every material of the world. */
  snowify(material: Material | null | undefined): void;
  /** Once per frame, right after the roofs. */
  updateSnow(now: number, p: Readonly<Point>): void;
}

/**
 * Repeats the batching and instancing transforms because `transformed` is still in the object's
 * own space; without them all instances would be tested for roofs at the same place.
 */
const SNOW_VERTEX = /* glsl */ `
vec4 snowPoint = vec4(transformed, 1.0);
#ifdef USE_BATCHING
  snowPoint = batchingMatrix * snowPoint;
#endif
#ifdef USE_INSTANCING
  snowPoint = instanceMatrix * snowPoint;
#endif
vSnowPoint = (modelMatrix * snowPoint).xyz;
`;

/**
 * underRoof carries a world point back into the building's own frame: subtract its place, undo its
 * turn, divide by its scale, then compare with the half sizes around the footprint's centre. With
 * cosine 0 and sine 1, an offset of (0, 3) becomes (-3, 0). Points at or above the underside do
 * not count as covered, so the roof itself can turn white.
 */
const SNOW_FRAGMENT_HEAD = /* glsl */ `
uniform float uSnow, uSnowK;
uniform int uFootN;
uniform vec4 uFootA[${SNOW_N}], uFootB[${SNOW_N}], uFootC[${SNOW_N}];
varying vec3 vSnowPoint;

bool underRoof(vec3 p) {
  // The hideout has a ceiling everywhere, but no object that is a roof.
  if (p.xz == clamp(p.xz, vec2(${HIDE.x0}, ${HIDE.z0}), vec2(${HIDE.x1}, ${HIDE.z1}))) return true;
  for (int i = 0; i < uFootN; i++) {
    vec4 scale = uFootC[i];
    if (scale.x <= 0.0 || p.y >= scale.y) continue;
    vec4 node = uFootA[i];
    vec2 d = p.xz - node.xy;
    vec2 local = vec2(d.x * node.z - d.y * node.w, d.x * node.w + d.y * node.z) / scale.xz - uFootB[i].xy;
    if (all(lessThan(abs(local), uFootB[i].zw))) return true;
  }
  return false;
}
`;

/** Before lighting: `SNOW_STRENGTH` is the material's own. */
const SNOW_FRAGMENT = /* glsl */ `
if (uSnow > 0.001) {
  vec3 snowNormal = inverseTransformDirection(normal, viewMatrix);
  vec2 snowCell = floor(vSnowPoint.xz * 2.5);
  // Cells of 0.4 m break up the edge of the snow.
  float snowNoise = fract(52.9829189 * fract(dot(snowCell, vec2(0.06711056, 0.00583715))));
  float cover = smoothstep(0.42, 0.62, snowNormal.y + (snowNoise - 0.5) * 0.22) * SNOW_STRENGTH;
  if (cover > 0.0 && !underRoof(vSnowPoint)) diffuseColor.rgb = mix(diffuseColor.rgb, vec3(0.93, 0.96, 1.0), cover * uSnow);
}
`;

export function createSnow({ roofs, activeEvents }: SnowEnv): Snow {
  const slots = () => ({ value: Array.from({ length: SNOW_N }, () => new Vector4()) });
  // Patched shaders hold these same value objects. They must be changed in place; a replaced entry
  // would no longer reach shaders already compiled.
  const snowU = {
    uSnow: { value: 0 },
    uFootN: { value: 0 },
    /** Place of the roofed building and its turn: x, z, cosine, sine. */
    uFootA: slots(),
    /** Its footprint at scale 1: centre x and z, half width and depth. */
    uFootB: slots(),
    /** Scale along x, height of the roof's underside, scale along z. */
    uFootC: slots(),
  };
  const patched = new WeakSet<Material>();
  const undersides = new WeakMap<KindModel, number>();
  const nearest: Roof[] = [];
  const distances: number[] = [];
  // The first call may see a huge gap from 0; the cap on the step in updateSnow absorbs it.
  let last = 0;
  let roofsAt = Number.NEGATIVE_INFINITY;

  function snowify(material: Material | null | undefined): void {
    // A refused material is not remembered, so it can be offered again once it qualifies.
    if (!material || patched.has(material) || material.userData.fakeGlass || material.transparent) return;
    if (!(material instanceof MeshStandardMaterial || material instanceof MeshLambertMaterial)) return;
    patched.add(material);
    // The batches tell materials with a shader of their own apart before they are patched here.
    drawsItself(material);
    // Strength comes either from the alpha of the vertex colour or from one number per material, 1
    // unless set; a snowK of 0 is kept and means no snow.
    const inColour = Boolean(material.userData.snowInColour);
    const uSnowK = { value: material.userData.snowK ?? 1 };
    // By default Three.js tells programs apart by the source text of onBeforeCompile, which is the
    // same for both variants. Without separate keys one could get the other's shader. uSnowK needs
    // no key, being a uniform.
    material.customProgramCacheKey = () => (inColour ? 'snow in colour' : 'snow');
    material.onBeforeCompile = (shader) => {
      Object.assign(shader.uniforms, snowU, { uSnowK });
      patch(shader, inColour ? 'vColor.a' : 'uSnowK');
    };
  }

  /** Lowest point of a model's roof at scale 1: a stretched building keeps its height. */
  function underside(model: KindModel): number {
    // Measured once per model and kept, so later changes to its roof meshes go unnoticed.
    let known = undersides.get(model);
    if (known === undefined) {
      known = Math.min(...model.roofs.map(lowest));
      undersides.set(model, known);
    }
    return known;
  }

  /** Keeps the nearest roofs, nearest first. */
  function chooseRoofs(p: Readonly<Point>) {
    nearest.length = 0;
    distances.length = 0;
    for (const roof of roofs.roofList) {
      const { x, z } = roof.node.position;
      const distance = (x - p.x) ** 2 + (z - p.z) ** 2;
      // Distances stay squared: 89 gives 7921 and passes, 91 gives 8281 against 8100 and does not.
      if (distance >= ROOFS_WITHIN * ROOFS_WITHIN) continue;
      let at = nearest.length;
      // Insertion into a sorted list; both arrays must change together, as they share their
      // indices. At equal distance the roof listed first stays ahead.
      while (at > 0 && distances[at - 1] > distance) at--;
      if (at >= SNOW_N) continue;
      nearest.splice(at, 0, roof);
      distances.splice(at, 0, distance);
      if (nearest.length > SNOW_N) {
        nearest.pop();
        distances.pop();
      }
    }
  }

  function fillSlots() {
    // Slots past this count keep old values, which the shader's loop does not reach.
    snowU.uFootN.value = nearest.length;
    for (const [i, { node, cat }] of nearest.entries()) {
      const { position, rotation, scale } = node;
      const [cx, cz, hw, hd] = cat.foot!;
      // The height already contains the y scale, so the shader needs only those along x and z. An
      // underside of 3 at scale 1 on the ground gives 2.98; the small drop keeps the roof's lowest
      // edge from counting as covered by itself.
      const under = position.y + underside(node.model) * scale.y - 0.02;
      snowU.uFootA.value[i].set(position.x, position.z, Math.cos(rotation.y), Math.sin(rotation.y));
      snowU.uFootB.value[i].set(cx, cz, hw, hd);
      snowU.uFootC.value[i].set(scale.x, under, scale.z, 0);
    }
  }

  return {
    get amount() {
      return snowU.uSnow.value;
    },
    snowify,
    updateSnow(now, p) {
      // A frame of 50 ms moves the snow by 0.0125. After a long pause it moves by 0.025 at most,
      // and a clock running backwards counts as no time.
      const step = clamp((now - last) / 1000, 0, 0.1) / FADE_S;
      last = now;
      const { uSnow } = snowU;
      uSnow.value = clamp(uSnow.value + (activeEvents().has(SNOW_EVENT) ? step : -step), 0, 1);
      // Without snow the shader skips the roof test, so the slots may go stale until it falls
      // again.
      if (uSnow.value === 0 || now - roofsAt < ROOF_PERIOD_MS) return;
      roofsAt = now;
      chooseRoofs(p);
      fillSlots();
    },
  };
}

/**
 * `strength` is a GLSL expression. The fragment part goes in where the normal is final but
 * lighting has not yet used diffuseColor, so snow is shaded like the surface.
 */
function patch(shader: WebGLProgramParametersWithUniforms, strength: string): void {
  shader.vertexShader = shader.vertexShader
    .replace('#include <common>', '#include <common>\nvarying vec3 vSnowPoint;')
    .replace('#include <project_vertex>', `#include <project_vertex>\n${SNOW_VERTEX}`);
  shader.fragmentShader = shader.fragmentShader
    .replace('#include <common>', `#include <common>\n${SNOW_FRAGMENT_HEAD}`)
    .replace(
      '#include <emissivemap_fragment>',
      `#include <emissivemap_fragment>\n${SNOW_FRAGMENT.replace('SNOW_STRENGTH', strength)}`,
    );
}

/**
 * Scratch box, overwritten by each call of lowest; copying into it keeps the geometry's own box
 * unchanged.
 */
const box = new Box3();

function lowest(roof: Mesh): number {
  if (!roof.geometry.boundingBox) roof.geometry.computeBoundingBox();
  return box.copy(roof.geometry.boundingBox!).applyMatrix4(roof.matrixWorld).min.y;
}
