/*
 * Draws the launcher page from one state object and keeps it current while the shell checks for
 * updates and fetches news. Changes to the state go through change, which merges them and renders
 * the whole page again. The mode decides what the button says and does: update sets it to busy and
 * then to play or retry, while the news arrive independently of it.
 */
import { render } from 'preact';
import type { LauncherBridge, NewsAnswer, Progress } from '../bridges';
import { Bar, Button, Panel } from '../game/ui/controls';
import '../game/ui/page.css';
import styles from './launcher.module.css';
import logo from './logo.svg';

declare global {
  interface Window {
    launcher: LauncherBridge;
  }
}

const { launcher } = window;

/**
 * `news` stays null until the first answer, which the page shows as loading; an answer that isn't
 * ok is shown as unavailable instead.
 */
const state = {
  mode: 'busy' as 'busy' | 'play' | 'retry',
  status: 'Starting…',
  /** Width of the bar in percent. */
  done: 0,
  version: '',
  error: '',
  news: null as NewsAnswer | null,
};

const BUTTONS = { busy: 'Checking…', play: 'Play', retry: 'Retry' };

/**
 * Rendering into the same body again lets Preact adjust the existing elements, so the button keeps
 * its focus between changes.
 */
function draw() {
  const { mode, status, done, version, error } = state;
  render(
    <div class={styles.page}>
      <header class={styles.head}>
        <img src={logo} alt="MURALYX" />
        <h1>Launcher</h1>
      </header>
      <Panel title="News" class={styles.news}>
        <News answer={state.news} />
      </Panel>
      <section class={styles.side}>
        <p class={styles.status}>{status}</p>
        <Bar share={done / 100} />
        <p class={styles.version}>{version}</p>
        <p class={styles.error}>{error}</p>
        <Button
          kind={mode === 'play' ? 'main' : undefined}
          disabled={mode === 'busy'}
          class={styles.start}
          onClick={press}
        >
          {BUTTONS[mode]}
        </Button>
      </section>
      <footer class={styles.links}>
        <Links answer={state.news} />
      </footer>
    </div>,
    document.body,
  );
}

function News({ answer }: { answer: NewsAnswer | null }) {
  if (!answer) return <p class={styles.empty}>Loading news…</p>;
  if (!answer.ok) return <p class={styles.empty}>News currently unavailable.</p>;
  if (answer.news.length === 0) return <p class={styles.empty}>No news.</p>;
  return (
    <div class={styles.cards}>
      {answer.news.map(({ title, date, text }, i) => (
        <article key={i}>
          <h3 dir="auto">{title}</h3>
          <time>{date}</time>
          <p dir="auto">{text}</p>
        </article>
      ))}
    </div>
  );
}

function Links({ answer }: { answer: NewsAnswer | null }) {
  // Without a usable answer there are no links, and the news panel alone tells why.
  if (!answer?.ok) return null;
  return answer.links.map(({ label, url }, i) => (
    <button key={i} dir="auto" onClick={() => tellFailure(launcher.openLink(url))}>
      {label || url}
    </button>
  ));
}

function change(next: Partial<typeof state>) {
  Object.assign(state, next);
  draw();
}

async function update() {
  // A retry starts from here as well, so the error and the bar of the failed attempt are cleared
  // first.
  change({ mode: 'busy', error: '', done: 0, status: 'Checking for updates…' });
  const answer = await launcher.update();
  if (answer.ok) {
    change({
      mode: 'play',
      done: 100,
      version: `Version ${answer.version}`,
      status: answer.applied > 0 ? 'Update installed' : 'Game is up to date',
    });
  } else {
    change({ mode: 'retry', done: 0, status: 'Update failed', error: answer.error });
  }
  // While it was off, the button couldn't have the keyboard.
  if (document.activeElement === document.body)
    document.querySelector<HTMLElement>('section button')?.focus();
}

/**
 * The latest request, by which loadNews recognises an answer that has been overtaken.
 */
let newsRequest: Promise<NewsAnswer>;

/** An earlier request may still be waiting for a server that gives no answer. */
async function loadNews() {
  const request = launcher.getNews();
  newsRequest = request;
  const news = await request;
  // If the first request hangs and Retry sends a second, a late answer to the first is dropped and
  // can't replace the newer news.
  if (request === newsRequest) change({ news });
}

/**
 * The request resolves to a message on failure and to nothing on success, so an error already
 * shown stays until something clears it.
 */
async function tellFailure(request: Promise<string | undefined>) {
  const error = await request;
  if (error) change({ error });
}

function press() {
  if (state.mode === 'play') {
    change({ error: '' });
    void tellFailure(launcher.start());
  }
  // Starting the game leaves the mode at play, so that press ends here; only a failed update goes
  // on to load both the update and the news again.
  if (state.mode !== 'retry') return;
  void update();
  void loadNews();
}

function showProgress({ text, pct }: Progress) {
  // A report without a percentage changes the text and leaves the bar where it was; passing `done:
  // undefined` would overwrite its width.
  change(pct === undefined ? { status: text } : { status: text, done: pct });
}

draw();
// Registered before update is called, so that its first reports find a listener.
launcher.onProgress(showProgress);
void launcher.getState().then(({ version }) => version && change({ version: `Version ${version}` }));
void loadNews();
void update();
