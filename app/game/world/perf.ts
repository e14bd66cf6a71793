import type { WebGLRenderer } from 'three';
import type { City } from './city';
import type { Roofs } from './roofs';

export interface PerfEnv {
  renderer: WebGLRenderer;
  city: City;
  roofs: Roofs;
  /** Paint surfaces with drawing or upload work. */
  paintActive: () => number;
}

/** What the developer console's `zqPerf()` prints: the load of the last frame and what it comes from. */
export function createPerf({ renderer, city, roofs, paintActive }: PerfEnv) {
  return function zqPerf() {
    const { render, memory, programs } = renderer.info;
    const record = {
      drawCalls: render.calls,
      triangles: render.triangles,
      geometries: memory.geometries,
      textures: memory.textures,
      shaderPrograms: programs?.length ?? '?',
      ...city.stats(),
      roofs: roofs.roofList.length,
      paintActive: paintActive(),
    };
    console.log(record);
    return record;
  };
}
