import { Button, Panel } from '../ui/controls';
import { mountView } from '../ui/view';
import styles from './login.module.css';

/** How often is looked whether there is 3D again, ms. */
const LOOK_MS = 3000;

/** Says in place of the game that there is no 3D, and begins anew as soon as there is. `quit`: only in the shell. */
export function waitForGraphics(quit: (() => void) | null): void {
  const view = mountView('noGraphics', 'over');
  view.draw(
    <div class={styles.screen}>
      <div class={styles.word}>MURALYX</div>
      <Panel class={styles.box} title="MURALYX">
        <div class={styles.form} role="alert">
          <h1 class={styles.title}>No 3D graphics</h1>
          <div>After a fault of the graphics card the game goes on by itself within two minutes.</div>
          <div>
            Otherwise start it anew. If that doesn’t help, update the graphics driver or turn on hardware
            acceleration.
          </div>
        </div>
      </Panel>
      {quit && (
        <Button class={styles.quit} onClick={quit}>
          Quit
        </Button>
      )}
    </div>,
  );
  view.show();
  setInterval(() => {
    // In the page: a canvas outside it gets a context also while the browser refuses the game one.
    if (document.createElement('canvas').getContext('webgl2')) location.reload();
  }, LOOK_MS);
}
