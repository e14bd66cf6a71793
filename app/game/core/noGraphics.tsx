import { mountView } from '../ui/view';
import { TitleScreen } from './titleScreen';

/** How often is looked whether there is 3D again, ms. */
const LOOK_MS = 3000;

/** Says in place of the game that there is no 3D, and begins anew as soon as there is. `quit`: only in the shell. */
export function waitForGraphics(quit: (() => void) | null): void {
  const view = mountView('noGraphics', 'over');
  view.draw(
    <TitleScreen heading="No 3D graphics" quit={quit}>
      <div>After a fault of the graphics card the game goes on by itself within two minutes.</div>
      <div>
        Otherwise start it anew. If that doesn’t help, update the graphics driver or turn on hardware
        acceleration.
      </div>
    </TitleScreen>,
  );
  view.show();
  setInterval(() => {
    // In the page: a canvas outside it gets a context also while the browser refuses the game one.
    if (document.createElement('canvas').getContext('webgl2')) location.reload();
  }, LOOK_MS);
}
