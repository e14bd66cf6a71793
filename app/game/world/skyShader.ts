import { Color } from 'three';

/**
 * What the dome and the fog know of the sky, four numbers each; `sky.ts` fills them in every frame. There is one
 * record for the page, since fog belongs to the shader of every material.
 */
const SLOTS = [
  /** Colour, and the glow around the sun. */
  'skyHorizon',
  /** Colour, and how much it is dusk. */
  'skyZenith',
  /** Direction of the sun, and how much it is night. */
  'skySun',
  /** Colour, and the white haze above the horizon: bad weather must not let it glow by night. */
  'skySunlight',
  /** Colour of their lit side, and how much of the sky they cover. */
  'skyClouds',
  /** Colour of their dark side, and the time in s. */
  'skyCloudShade',
  /** 1: fog lies by distance, else by depth. 1: it has the sky's colour, else the one colour of the scene's fog. */
  'skyFog',
] as const;
export const skyLook = new Float32Array(4 * SLOTS.length);

export function setSky(
  slot: (typeof SLOTS)[number],
  three: { toArray(to: Float32Array, at: number): unknown },
  fourth: number,
): void {
  const at = 4 * SLOTS.indexOf(slot);
  three.toArray(skyLook, at);
  skyLook[at + 3] = fourth;
}

const colour = (hex: number) => `vec3(${new Color(hex).toArray().join()})`;

/** `skyColour`: everything of the sky but its stars, and in its alpha how much of it is cloud. */
export const SKY_COLOUR = (octaves: number) => /* glsl */ `
uniform vec4 skyLook[${SLOTS.length}];
${SLOTS.map((slot, i) => `#define ${slot} skyLook[${i}]`).join('\n')}

float skyRamp(float a, float b, float x) {
  float t = clamp((x - a) / (b - a), 0.0, 1.0);
  return t * t * (3.0 - 2.0 * t);
}
float skyHash(vec2 p) {
  p = fract(p * vec2(123.34, 456.21));
  p += dot(p, p + 45.32);
  return fract(p.x * p.y);
}
float skyNoise(vec2 p) {
  vec2 i = floor(p);
  vec2 f = fract(p);
  f *= f * (3.0 - 2.0 * f);
  return mix(
    mix(skyHash(i), skyHash(i + vec2(1.0, 0.0)), f.x),
    mix(skyHash(i + vec2(0.0, 1.0)), skyHash(i + vec2(1.0, 1.0)), f.x),
    f.y
  );
}
float skyCloudShape(vec2 p) {
  float sum = 0.0;
  float amplitude = 0.5;
  for (int i = 0; i < ${octaves}; i++) {
    sum += amplitude * skyNoise(p);
    amplitude *= 0.5;
    p = 2.03 * p + 17.1;
  }
  return sum;
}
/** Two octaves are enough to tell the lit side of a cloud. */
float skyCloudSide(vec2 p) {
  return 0.5 * skyNoise(p) + 0.25 * skyNoise(2.03 * p + 17.1);
}

/** With \`detail\` 0 the clouds are spread evenly, with 1 they have their shapes. */
vec4 skyColour(vec3 d, float detail) {
  vec3 sunlight = skySunlight.rgb;
  float sunGlow = skyHorizon.a;
  float dusk = skyZenith.a;
  float night = skySun.a;
  float cover = skyClouds.a;
  float h = d.y;
  float up = clamp(h, 0.0, 1.0);
  float sd = max(dot(d, skySun.xyz), 0.0);
  vec3 colour = mix(skyHorizon.rgb, skyZenith.rgb, pow(up, 0.55));
  colour = mix(colour, vec3(1.0), skySunlight.a * exp(-9.0 * up));
  colour += sunlight * (0.22 * pow(sd, 6.0) + 0.5 * pow(sd, 48.0) + 1.2 * pow(sd, 700.0)) * sunGlow;
  colour += ${colour(0xff6428)} * dusk * exp(-5.0 * up) * (0.14 + 1.15 * pow(sd, 2.5));
  float belt = skyRamp(0.06, 0.45, h) * (1.0 - skyRamp(0.45, 0.95, h));
  colour = mix(colour, ${colour(0x5a3a7a)}, dusk * 0.45 * belt * (1.0 - 0.7 * sd));

  float cloudy = 0.0;
  if (h > 0.0) {
    float n = 0.48;
    float lit = 0.62;
    vec2 uv = d.xz / (h + 0.13) * 1.1 + skyCloudShade.a * vec2(0.012, 0.0048);
    if (detail > 0.0) n = mix(n, skyCloudShape(uv), detail);
    cloudy = skyRamp(1.0 - cover, 1.26 - cover, n) * skyRamp(0.0, 0.18, h);
    if (cloudy > 0.003 && detail > 0.0) {
      float side = skyCloudSide(uv) - skyCloudSide(uv + 0.35 * skySun.xz);
      lit = clamp(0.62 + side * 3.4 * detail, 0.0, 1.0);
    }
    vec3 cloud = mix(skyCloudShade.rgb, skyClouds.rgb, lit);
    cloud += sunlight * pow(sd, 5.0) * 0.28 * sunGlow * (1.0 - 0.5 * n);
    colour = mix(colour, cloud, cloudy);
  }
  if (night > 0.01)
    colour += vec3(0.45, 0.55, 0.85) * pow(max(dot(d, -skySun.xyz), 0.0), 40.0) * 0.22 * night;
  return vec4(colour, cloudy);
}
`;

export const SKY_VERTEX = /* glsl */ `
varying vec3 vDirection;
void main() {
  vDirection = position;
  // On the far plane: behind everything, hiding nothing.
  gl_Position = (projectionMatrix * modelViewMatrix * vec4(position, 1.0)).xyww;
}`;

/** The dome; the colour of the sky has to stand before it. */
export const SKY_FRAGMENT = /* glsl */ `
#include <common>
#include <dithering_pars_fragment>
varying vec3 vDirection;
/** Closer to 1: fewer stars. */
const float STAR_THRESHOLD = 0.9975;

float hash13(vec3 p) {
  p = fract(p * 0.1031);
  p += dot(p, p.zyx + 31.32);
  return fract((p.x + p.y) * p.z);
}
vec3 hash33(vec3 p) {
  p = fract(p * vec3(0.1031, 0.1030, 0.0973));
  p += dot(p, p.yxz + 33.33);
  return fract((p.xxy + p.yxx) * p.zyx);
}

vec3 stars(vec3 d, float time) {
  vec3 size = abs(d);
  vec2 uv;
  float face;
  if (size.x >= size.y && size.x >= size.z) {
    uv = d.yz / size.x;
    face = d.x > 0.0 ? 0.0 : 1.0;
  } else if (size.y >= size.z) {
    uv = d.xz / size.y;
    face = d.y > 0.0 ? 2.0 : 3.0;
  } else {
    uv = d.xy / size.z;
    face = d.z > 0.0 ? 4.0 : 5.0;
  }
  vec2 q = atan(uv) * 95.0;
  vec2 cell = floor(q);
  // Cells near a cube's corner cover less sky.
  vec2 c = tan((cell + 0.5) / 95.0);
  float weight = (1.0 + c.x * c.x) * (1.0 + c.y * c.y) / pow(1.0 + dot(c, c), 1.5);
  if (hash13(vec3(cell, face)) < 1.0 - (1.0 - STAR_THRESHOLD) * 3.0 * weight) return vec3(0.0);
  vec3 g1 = hash33(vec3(cell, face));
  vec3 g2 = hash33(vec3(cell, face) + 17.0);
  float brightness = 0.12 + 0.88 * g1.z * g1.z * g1.z;
  float radius = 0.14 + 0.16 * brightness;
  float shape = skyRamp(radius, 0.02, distance(fract(q), 0.3 + 0.4 * g1.xy)) * skyRamp(0.03, 0.25, d.y);
  float twinkle = 1.0;
  if (g2.x > 0.85) {
    float speed = 1.2 + 2.8 * g2.y;
    float phase = 6.2831 * g2.y;
    float wave = sin(time * speed + phase) * sin(0.61 * time * speed + 2.3 * phase);
    twinkle = 1.0 - 0.75 * (0.5 + 0.5 * wave);
  }
  return mix(vec3(0.75, 0.85, 1.0), vec3(1.0, 0.92, 0.78), g2.z) * shape * brightness * twinkle;
}

void main() {
  vec3 d = normalize(vDirection);
  vec4 sky = skyColour(d, 1.0);
  float night = skySun.a;
  if (night > 0.01) sky.rgb += stars(d, skyCloudShade.a) * night * (1.0 - sky.a);
  gl_FragColor = vec4(sky.rgb, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  #include <dithering_fragment>
}`;
