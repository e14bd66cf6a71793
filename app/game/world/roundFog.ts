import { ShaderChunk } from 'three';

/**
 * Fog by distance, not by depth: by depth it is thin at the sides of a wide picture, where one would see the
 * city end, and it moves over things as the player turns. Seen steeply from above it stays by depth, or the
 * corners of the picture would sink in it. To be called before the first shader is compiled.
 */
export function roundFog(): void {
  const point = 'varying vec3 vFogPoint';
  for (const chunk of ['fog_pars_vertex', 'fog_pars_fragment'] as const)
    ShaderChunk[chunk] = ShaderChunk[chunk].replace('varying float vFogDepth', point);
  ShaderChunk.fog_vertex = ShaderChunk.fog_vertex.replace(
    'vFogDepth = - mvPosition.z',
    `float fogSteep = smoothstep(0.6, 0.75, abs(viewMatrix[1][2]));
    vFogPoint = vec3(mvPosition.xy * (1.0 - fogSteep), mvPosition.z)`,
  );
  // For each pixel: the corners of a long road lie too far apart to blend their distances.
  ShaderChunk.fog_fragment = ShaderChunk.fog_fragment.replaceAll('vFogDepth', 'length(vFogPoint)');
}
