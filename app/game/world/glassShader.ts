// Additions to the standard material that make a dark pane a window: reflections by day, lit rooms by night.

/** Flat: blended from corner to corner an origin on the edge of a cell would fall now into one, now into the next. */
const PANE = `
flat varying vec3 vPaneOrigin, vPaneAxis;
varying vec3 vPanePoint;
varying vec2 vPaneUv;
`;

export const GLASS_VERTEX_HEAD = PANE;

export const GLASS_VERTEX = /* glsl */ `
mat4 paneMatrix = modelMatrix;
#ifdef USE_BATCHING
  paneMatrix = modelMatrix * batchingMatrix;
#endif
vPaneOrigin = paneMatrix[3].xyz;
vPaneAxis = paneMatrix[0].xyz;
vPanePoint = (paneMatrix * vec4(transformed, 1.0)).xyz;
vPaneUv = uv;
`;

export const GLASS_FRAGMENT_HEAD = /* glsl */ `
uniform float uWinNight, uWinIn, uWinHour, uWinT, uWinMin, uWinSec;
uniform vec3 uWinP;
${PANE}
float paneHash(vec3 p) {
  return fract(sin(dot(p, vec3(12.9898, 78.233, 37.719))) * 43758.5453);
}

#ifdef STAIRWELL
/** Now and then a whole stairwell lights up for a minute of real time. */
vec3 paneLight(vec3 cell, float storey, float side, float hour) {
  float chance = hour <= 23.0 ? 0.5 : hour <= 28.0 ? 0.12 : 0.4;
  float slot = floor(uWinMin / 4.0);
  float minute = floor(4.0 * paneHash(vec3(cell.x, slot, cell.z + 9.7)));
  bool on = paneHash(vec3(cell.x + 5.5, slot, cell.z)) <= chance && abs(mod(uWinMin, 4.0) - minute) < 0.5;
  if (!on) return vec3(0.0);
  float level = smoothstep(0.0, 1.5, uWinSec) * (1.0 - smoothstep(58.5, 60.0, uWinSec));
  level *= smoothstep(0.0, 0.3, uWinNight);
  bool tube = paneHash(vec3(cell.x, 3.3, cell.z)) < 0.5;
  return 0.8 * level * (tube ? vec3(0.85, 1.0, 0.9) : vec3(1.0, 0.86, 0.55));
}
#else
/** An apartment is one wall piece on one storey: its people come home, go to bed and get up. */
vec3 paneLight(vec3 cell, float storey, float side, float hour) {
  float f = 1.7 * storey;
  if (paneHash(cell + vec3(3.1, f + 5.3, 1.9)) < 0.28) return vec3(0.0);
  float home = 0.85 * paneHash(cell + vec3(7.7, f + 2.1, 8.3));
  float late = paneHash(cell + vec3(1.3, f + 9.4, 4.7));
  float early = paneHash(cell + vec3(6.2, f + 1.1, 3.3));
  float rises = 28.5 + 2.0 * paneHash(cell + vec3(4.9, f + 6.6, 7.2));
  if (hour >= 21.0 + 8.0 * late * late && !(early > 0.72 && hour > rises)) return vec3(0.0);
  float curtain = paneHash(cell + vec3(5.1 * side + 2.2, f, 6.6));
  float awake = paneHash(cell + vec3(2.2, f + 3.8, 7.1)) >= 0.5 ? 1.0 : 0.0;
  if (hour < 24.0 ? curtain < 0.12 : side != awake) return vec3(0.0);
  float lamp = paneHash(cell + vec3(storey, 4.4, 1.2));
  vec3 colour = lamp < 0.62 ? vec3(1.0, 0.72, 0.4)
    : lamp < 0.80 ? vec3(1.0, 0.9, 0.75)
    : lamp < 0.92 ? vec3(0.9, 0.95, 1.0)
    : vec3(0.5, 0.7, 1.0) * (0.8 + 0.2 * sin(7.0 * uWinT + 90.0 * lamp) * sin(3.1 * uWinT + 40.0 * lamp));
  return colour * smoothstep(home, home + 0.12, uWinNight) * (0.6 + 0.6 * curtain);
}
#endif
`;

export const GLASS_FRAGMENT = /* glsl */ `
{
  // From inside one looks out as through clear glass.
  float gone = uWinIn * (1.0 - smoothstep(10.0, 16.0, distance(vPaneOrigin.xz, uWinP.xz)));
  float grain = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
  if (gone > 0.0 && grain < gone) discard;

  vec3 paneCell = floor(2.0 * vPaneOrigin + 0.5);
  vec3 fromOrigin = vPanePoint - vPaneOrigin;
  float storey = floor(fromOrigin.y / 2.8 + 0.02);
  float side = dot(fromOrigin, normalize(vPaneAxis)) >= 0.0 ? 1.0 : 0.0;
  float paneTop = vPaneUv.y;
  float daylight = 1.0 - uWinNight;
  float seed = paneHash(paneCell + vec3(0.0, 1.7 * storey, 0.0));
  diffuseColor.rgb *= 0.8 + 0.5 * fract(7.13 * seed);
  diffuseColor.rgb = mix(diffuseColor.rgb, vec3(0.42, 0.56, 0.7), paneTop * paneTop * 0.32 * daylight);
  float streak = 1.0 - abs(2.0 * fract(0.6 * vPaneUv.x + 0.9 * vPaneUv.y + seed) - 1.0);
  diffuseColor.rgb += vec3(0.5, 0.6, 0.7) * smoothstep(0.82, 0.95, streak) * 0.10 * daylight;
  float hour = uWinHour < 12.0 ? uWinHour + 24.0 : uWinHour;
  if (uWinNight > 0.0)
    totalEmissiveRadiance += paneLight(paneCell, storey, side, hour) * (0.75 + 0.25 * paneTop);
}
`;
