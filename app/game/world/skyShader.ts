/** The dome: horizon and zenith, sun glow, dusk, clouds and stars. Inputs are described in `sky.ts`. */
export const SKY_VERTEX = /* glsl */ `
varying vec3 vDirection;
void main() {
  vDirection = position;
  // On the far plane: behind everything, hiding nothing.
  gl_Position = (projectionMatrix * modelViewMatrix * vec4(position, 1.0)).xyww;
}`;

export const SKY_FRAGMENT = /* glsl */ `
#include <common>
#include <dithering_pars_fragment>
uniform vec3 horizon, zenith, sunDirection, sunColour, cloudLit, cloudShade, duskColour, purple;
uniform float sunGlow, dusk, night, haze, cover, time, cloudScale, cloudSpeed, starThreshold;
varying vec3 vDirection;

float ramp(float a, float b, float x) {
  float t = clamp((x - a) / (b - a), 0.0, 1.0);
  return t * t * (3.0 - 2.0 * t);
}
float hash2(vec2 p) {
  p = fract(p * vec2(123.34, 456.21));
  p += dot(p, p + 45.32);
  return fract(p.x * p.y);
}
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
float noise(vec2 p) {
  vec2 i = floor(p);
  vec2 f = fract(p);
  f *= f * (3.0 - 2.0 * f);
  return mix(
    mix(hash2(i), hash2(i + vec2(1.0, 0.0)), f.x),
    mix(hash2(i + vec2(0.0, 1.0)), hash2(i + vec2(1.0, 1.0)), f.x),
    f.y
  );
}
float fbm(vec2 p) {
  float sum = 0.0;
  float amplitude = 0.5;
  for (int i = 0; i < OCTAVES; i++) {
    sum += amplitude * noise(p);
    amplitude *= 0.5;
    p = 2.03 * p + 17.1;
  }
  return sum;
}
/** Two octaves are enough to tell the lit side of a cloud. */
float fbm2(vec2 p) {
  return 0.5 * noise(p) + 0.25 * noise(2.03 * p + 17.1);
}

vec3 stars(vec3 d, float h) {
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
  if (hash13(vec3(cell, face)) < 1.0 - (1.0 - starThreshold) * 3.0 * weight) return vec3(0.0);
  vec3 g1 = hash33(vec3(cell, face));
  vec3 g2 = hash33(vec3(cell, face) + 17.0);
  float brightness = 0.12 + 0.88 * g1.z * g1.z * g1.z;
  float radius = 0.14 + 0.16 * brightness;
  float shape = ramp(radius, 0.02, distance(fract(q), 0.3 + 0.4 * g1.xy)) * ramp(0.03, 0.25, h);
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
  float h = d.y;
  float up = clamp(h, 0.0, 1.0);
  vec3 colour = mix(horizon, zenith, pow(up, 0.55));
  float sd = max(dot(d, sunDirection), 0.0);
  colour = mix(colour, vec3(1.0), haze * exp(-9.0 * up));
  colour += sunColour * (0.22 * pow(sd, 6.0) + 0.5 * pow(sd, 48.0) + 1.2 * pow(sd, 700.0)) * sunGlow;
  colour += duskColour * dusk * exp(-5.0 * max(h, 0.0)) * (0.14 + 1.15 * pow(sd, 2.5));
  float belt = ramp(0.06, 0.45, h) * (1.0 - ramp(0.45, 0.95, h));
  colour = mix(colour, purple, dusk * 0.45 * belt * (1.0 - 0.7 * sd));

  float cl = 0.0;
  if (h > 0.0) {
    vec2 uv = d.xz / (h + 0.13) * cloudScale * 0.5 + time * cloudSpeed * vec2(1.0, 0.4);
    float n = fbm(uv);
    cl = ramp(1.0 - cover, 1.26 - cover, n) * ramp(0.0, 0.18, h);
    float lit = 0.62;
    if (cl > 0.003) lit = clamp(0.62 + (fbm2(uv) - fbm2(uv + 0.35 * sunDirection.xz)) * 3.4, 0.0, 1.0);
    vec3 cloud = mix(cloudShade, cloudLit, lit);
    cloud += sunColour * pow(sd, 5.0) * 0.28 * sunGlow * (1.0 - 0.5 * n);
    colour = mix(colour, cloud, cl);
  }
  if (night > 0.01) {
    colour += stars(d, h) * night * (1.0 - cl);
    colour += vec3(0.45, 0.55, 0.85) * pow(max(dot(d, -sunDirection), 0.0), 40.0) * 0.22 * night;
  }
  gl_FragColor = vec4(colour, 1.0);
  #include <tonemapping_fragment>
  #include <colorspace_fragment>
  #include <dithering_fragment>
}`;
