import type { CredStore, RememberedLogin } from '../../bridges';
import { Button, Field } from '../ui/controls';
import { mountView } from '../ui/view';
import styles from './login.module.css';
import { TitleScreen } from './titleScreen';

const NAME_KEY = 'muralyx.name';
const NOTICE_KEY = 'muralyx.notice';

export interface LoginEnv {
  version: string;
  /** The shell's remembered login; none outside the shell. */
  store: CredStore | null;
  /** Ends the game; none outside the shell. */
  quit: (() => void) | null;
  connect(name: string, pass: string): void;
}

export interface LoginScreen {
  /** Shows why the attempt ended and lets the player try again. */
  fail(text: string): void;
  /** Hides the screen and remembers, or forgets, the login that was sent. */
  succeed(): void;
}

export function createLogin({ version, store, quit, connect }: LoginEnv): LoginScreen {
  const view = mountView('login', 'over');
  const state = { name: '', pass: '', remember: false, connecting: false, error: takeNotice() };
  /** What `auth` sent: the form may be edited while the answer is under way. */
  let sent: RememberedLogin = { name: '', pass: '' };

  function submit(event: Event) {
    event.preventDefault();
    if (state.connecting) return;
    sent = { name: state.name, pass: state.pass };
    state.error = '';
    state.connecting = true;
    draw();
    connect(sent.name, sent.pass);
  }

  function draw() {
    view.draw(
      <TitleScreen heading="Sign in" aside={version && `Version ${version}`} quit={quit}>
        <form class={styles.form} onSubmit={submit}>
          <Field
            name="name"
            placeholder="Username"
            autocomplete="username"
            maxLength={24}
            value={state.name}
            onInput={(event) => {
              state.name = event.currentTarget.value;
            }}
          />
          <Field
            name="pass"
            password
            placeholder="Password"
            autocomplete="current-password"
            value={state.pass}
            onInput={(event) => {
              state.pass = event.currentTarget.value;
            }}
          />
          <label class={styles.remember}>
            <input
              type="checkbox"
              name="remember"
              checked={state.remember}
              onChange={(event) => {
                state.remember = event.currentTarget.checked;
              }}
            />
            Remember me
          </label>
          <Button class={styles.login} kind="main" type="submit" name="login" disabled={state.connecting}>
            {state.connecting ? 'Connecting…' : 'Log in'}
          </Button>
          <div class={styles.error} role="alert">
            {state.error}
          </div>
        </form>
      </TitleScreen>,
    );
  }

  const focus = (name: string) => view.root.querySelector<HTMLElement>(`[name=${name}]`)?.focus();

  async function loadLogin() {
    const record = store ? await store.load() : { name: localStorage.getItem(NAME_KEY) ?? '', pass: '' };
    // Whoever types already is not interrupted.
    if (!record?.name || state.name) return;
    state.name = record.name;
    state.pass = record.pass ?? '';
    state.remember = true;
    draw();
    focus(state.pass ? 'login' : 'pass');
  }

  async function saveLogin() {
    if (!state.remember) {
      localStorage.removeItem(NAME_KEY);
      await store?.clear();
    } else if (store) await store.save(sent.name, sent.pass);
    else localStorage.setItem(NAME_KEY, sent.name);
  }

  view.show();
  draw();
  focus('name');
  loadLogin().catch(ignore);

  return {
    fail(text) {
      state.error = text;
      state.connecting = false;
      draw();
      view.show();
    },
    succeed() {
      view.hide();
      saveLogin().catch(ignore);
    },
  };
}

/** Keeps a server's last word over the reload that follows a lost connection. */
export function keepNotice(text: string): void {
  try {
    sessionStorage.setItem(NOTICE_KEY, text);
  } catch {
    // the text is then lost with the page
  }
}

function takeNotice(): string {
  try {
    const text = sessionStorage.getItem(NOTICE_KEY) ?? '';
    sessionStorage.removeItem(NOTICE_KEY);
    return text;
  } catch {
    return '';
  }
}

/** Remembering a login is a comfort: the game goes on without it. */
function ignore() {}
