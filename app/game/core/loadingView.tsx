import { mountView } from '../ui/view';
import styles from './loading.module.css';

/** Pictures beside the game page, by occasion. */
const LOAD_IMGS = { default: 'loading.jpg', busted: 'busted.jpg' };
/** How long the screen fades, ms. */
const FADE_MS = 450;

export interface LoadingView {
  show(occasion: keyof typeof LOAD_IMGS, text: string): void;
  /** `share` of the bar from 0 to 1. */
  progress(share: number, text: string): void;
  /** Fades out. */
  hide(): void;
  /** Fetches the pictures, so that each shows at once when its time comes. */
  warmImages(): void;
}

export function createLoadingView(): LoadingView {
  const view = mountView('loading', 'loading');
  const state = { image: LOAD_IMGS.default, share: 0, text: 'Loading world…', gone: false };

  function draw() {
    view.draw(
      <div class={`${styles.screen} ${state.gone ? styles.gone : ''}`}>
        <img class={styles.picture} src={state.image} alt="" />
        <div class={styles.box}>
          <span class={styles.badge}>MURALYX</span>
          <span class={styles.text}>{state.text}</span>
          <div class={styles.bar}>
            <div class={styles.fill} style={{ width: `${state.share * 100}%` }} />
          </div>
        </div>
      </div>,
    );
  }

  draw();

  return {
    show(occasion, text) {
      Object.assign(state, { image: LOAD_IMGS[occasion], share: 0, text, gone: false });
      draw();
      view.show();
    },
    progress(share, text) {
      Object.assign(state, { share, text });
      draw();
    },
    hide() {
      state.gone = true;
      draw();
      // Not at the end of the transition: a page too busy to draw the screen has none, and the screen would stay
      // over every window, unseen.
      setTimeout(() => state.gone && view.hide(), FADE_MS);
    },
    warmImages() {
      for (const source of Object.values(LOAD_IMGS)) new Image().src = source;
    },
  };
}
