import { ShaderChunk, ShaderLib } from 'three';
import { SKY_COLOUR, skyLook } from './skyShader';

/**
 * Fog through which one sees the sky, so that nothing is seen to end in it: neither where the city is no longer
 * drawn nor at the sides of a wide picture, where fog by depth is thin. To be called before the first shader is
 * compiled. `octaves`: detail of the clouds.
 */
export function layFog(octaves: number): void {
  const point = 'varying vec3 vFogPoint';
  ShaderChunk.fog_pars_vertex = ShaderChunk.fog_pars_vertex.replace('varying float vFogDepth', point);
  ShaderChunk.fog_vertex = ShaderChunk.fog_vertex.replace(
    'vFogDepth = - mvPosition.z',
    'vFogPoint = mvPosition.xyz',
  );
  ShaderChunk.fog_pars_fragment = `
#ifdef USE_FOG
  uniform vec3 fogColor;
  uniform float fogNear, fogFar;
  ${point};
  ${SKY_COLOUR(octaves)}
#endif`;
  // For each pixel: the corners of a long road lie too far apart to blend what they see.
  ShaderChunk.fog_fragment = `
#ifdef USE_FOG
  float fogDistance = skyFog.x > 0.5 ? length(vFogPoint) : -vFogPoint.z;
  float fogFactor = smoothstep(fogNear, fogFar, fogDistance);
  if (fogFactor > 0.0) {
    vec3 behind = fogColor;
    if (skyFog.y > 0.5) {
      // A house must not look as if it were glass: clouds take shape where it is all but gone.
      float detail = smoothstep(0.7, 1.0, fogFactor);
      vec3 direction = normalize(vFogPoint) * mat3(viewMatrix);
      behind = linearToOutputTexel(vec4(skyColour(direction, detail).rgb, 1.0)).rgb;
    }
    gl_FragColor.rgb = mix(gl_FragColor.rgb, behind, fogFactor);
  }
#endif`;
  for (const { uniforms } of Object.values(ShaderLib))
    if (uniforms.fogColor) uniforms.skyLook = { value: skyLook };
}
