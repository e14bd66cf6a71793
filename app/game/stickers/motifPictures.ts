import { createMotifPainter } from '../graffiti/motifPainter';

/** Edge of a picture, px. */
export const MOTIF_PX = 512;

/** Draws a motif from its packed strokes and the edge that it was drawn on; fails for damaged data. */
export type DrawMotif = (data: unknown, edge: unknown) => Promise<HTMLCanvasElement>;

/** Draws pictures of motifs one after another, in slices of `slice` ms; `pause` calls for the next one. */
export function createMotifPictures(slice: number, pause: (goOn: () => void) => void): DrawMotif {
  const painter = createMotifPainter(slice);
  let open = 0;

  function goOn() {
    painter.tick();
    if (open > 0) pause(goOn);
  }

  return (data, srcM) =>
    new Promise((resolve, reject) => {
      painter.paint({
        ...{ data: String(data), srcM, size: MOTIF_PX },
        done(picture) {
          open--;
          resolve(picture);
        },
        failed(error) {
          open--;
          reject(error);
        },
      });
      if (open++ === 0) pause(goOn);
    });
}

/** For a window whose player waits for the picture: as fast as the page stays alive. */
export const createPromptPictures = (): DrawMotif => createMotifPictures(12, setTimeout);
