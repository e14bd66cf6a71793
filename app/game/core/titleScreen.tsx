import type { ComponentChildren } from 'preact';
import { Button, Panel } from '../ui/controls';
import styles from './titleScreen.module.css';

interface TitleScreenProps {
  heading: string;
  /** Stands at the right end of the box's bar. */
  aside?: string;
  /** Ends the game; none outside the shell. */
  quit: (() => void) | null;
  children: ComponentChildren;
}

/** What fills the page before the game: a box under the game's name. */
export function TitleScreen({ heading, aside, quit, children }: TitleScreenProps) {
  return (
    <div class={styles.screen}>
      <div class={styles.word}>MURALYX</div>
      <Panel class={styles.box} title="MURALYX" aside={aside}>
        <div class={styles.content}>
          <h1 class={styles.title}>{heading}</h1>
          {children}
        </div>
      </Panel>
      {quit && (
        <Button class={styles.quit} onClick={quit}>
          Quit
        </Button>
      )}
    </div>
  );
}
