import type { WebGLRenderer } from 'three';

/**
 * Drops every draw call, for measurements: without a graphics card the drawing itself blocks the main thread,
 * which on a player's machine it does not. What is left of a render call is the work of the main thread.
 */
export function skipDrawing(renderer: WebGLRenderer): void {
  const gl = renderer.getContext();
  for (const owner of [gl, gl.getExtension('WEBGL_multi_draw')]) {
    if (!owner) continue;
    const calls = owner as unknown as Record<string, () => void>;
    for (const name in calls) if (/^(multiD|d)raw(Arrays|Elements)/.test(name)) calls[name] = () => {};
  }
}
