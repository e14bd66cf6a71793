import { type Texture, Vector4, type WebGLRenderer } from 'three';
import type { Bounds } from '../paintBounds';

export type MipmapRenderer = Pick<
  WebGLRenderer,
  'getContext' | 'getRenderTarget' | 'properties' | 'setRenderTarget' | 'state'
>;

const area = new Vector4();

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
  state.setScissorTest(true);
  let { width, height } = texture;
  for (let level = 1; width > 1 || height > 1; level++) {
    const nextWidth = Math.max(1, width >> 1);
    const nextHeight = Math.max(1, height >> 1);
    gl.framebufferTexture2D(READ_FRAMEBUFFER, COLOR_ATTACHMENT0, TEXTURE_2D, handle, level - 1);
    gl.framebufferTexture2D(DRAW_FRAMEBUFFER, COLOR_ATTACHMENT0, TEXTURE_2D, handle, level);
    for (const place of changed) {
      place.x0 = Math.floor((place.x0 * nextWidth) / width);
      place.y0 = Math.floor((place.y0 * nextHeight) / height);
      place.x1 = Math.ceil((place.x1 * nextWidth) / width);
      place.y1 = Math.ceil((place.y1 * nextHeight) / height);
      // Pixels of odd sides lie between those of the next picture: only whole pictures fit onto each other.
      state.scissor(area.set(place.x0, place.y0, place.x1 - place.x0, place.y1 - place.y0));
      gl.blitFramebuffer(0, 0, width, height, 0, 0, nextWidth, nextHeight, gl.COLOR_BUFFER_BIT, gl.LINEAR);
    }
    width = nextWidth;
    height = nextHeight;
  }
  state.bindFramebuffer(READ_FRAMEBUFFER, null);
  // Puts back what the renderer draws into, and how much of it.
  renderer.setRenderTarget(renderer.getRenderTarget());
  gl.deleteFramebuffer(larger);
  gl.deleteFramebuffer(smaller);
}
