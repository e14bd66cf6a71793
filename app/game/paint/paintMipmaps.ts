import type { Texture, WebGLRenderer } from 'three';
import type { Bounds } from './paintBounds';

export type MipmapRenderer = Pick<WebGLRenderer, 'getContext' | 'properties' | 'state'>;

/** Sides of an odd length have no pixels that lie exactly over others; up to this one they are made whole, px. */
const SHORT_SIDE = 512;

/**
 * Makes the smaller pictures of a texture anew where its rectangles have changed, and uses these up. Without a graphics
 * card whole ones would take longer than all the rest of painting.
 */
export function refreshMipmaps(renderer: MipmapRenderer, texture: Texture, changed: Iterable<Bounds>): void {
  const gl = renderer.getContext() as WebGL2RenderingContext;
  const { READ_FRAMEBUFFER, DRAW_FRAMEBUFFER, COLOR_ATTACHMENT0, TEXTURE_2D } = gl;
  const { state, properties } = renderer;
  const { __webglTexture: handle } = properties.get(texture) as { __webglTexture: WebGLTexture };
  const larger = gl.createFramebuffer();
  const smaller = gl.createFramebuffer();
  state.bindFramebuffer(READ_FRAMEBUFFER, larger);
  state.bindFramebuffer(DRAW_FRAMEBUFFER, smaller);
  let { width, height } = texture;
  for (let level = 1; width > 1 || height > 1; level++) {
    const nextWidth = Math.max(1, width >> 1);
    const nextHeight = Math.max(1, height >> 1);
    gl.framebufferTexture2D(READ_FRAMEBUFFER, COLOR_ATTACHMENT0, TEXTURE_2D, handle, level - 1);
    gl.framebufferTexture2D(DRAW_FRAMEBUFFER, COLOR_ATTACHMENT0, TEXTURE_2D, handle, level);
    for (const place of changed) {
      const [x0, x1] = halve(place.x0, place.x1, width, nextWidth);
      const [y0, y1] = halve(place.y0, place.y1, height, nextHeight);
      const left = Math.round((x0 * width) / nextWidth);
      const right = Math.round((x1 * width) / nextWidth);
      const top = Math.round((y0 * height) / nextHeight);
      const bottom = Math.round((y1 * height) / nextHeight);
      gl.blitFramebuffer(left, top, right, bottom, x0, y0, x1, y1, gl.COLOR_BUFFER_BIT, gl.LINEAR);
      Object.assign(place, { x0, y0, x1, y1 });
    }
    width = nextWidth;
    height = nextHeight;
  }
  state.bindFramebuffer(READ_FRAMEBUFFER, null);
  state.bindFramebuffer(DRAW_FRAMEBUFFER, null);
  gl.deleteFramebuffer(larger);
  gl.deleteFramebuffer(smaller);
}

/** The pixels of the next smaller picture that show some of a stretch. */
function halve(from: number, to: number, side: number, next: number): [number, number] {
  if (side % 2 === 1 && side < SHORT_SIDE) return [0, next];
  return [Math.floor((from * next) / side), Math.ceil((to * next) / side)];
}
