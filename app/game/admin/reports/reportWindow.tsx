import { isRecord } from '../../reading';
import type { InputClaims } from '../../ui/claims';
import { Button, Field, Select } from '../../ui/controls';
import { createNotice } from '../../ui/notice';
import { mountView } from '../../ui/view';
import { WindowFrame } from '../../ui/windowFrame';
import type { Message, Send } from '../../wire';
import styles from './reportWindow.module.css';

const REASON = { min: 3, max: 200 };
/** The press that opened the window must not end up in the field. */
const FOCUS_MS = 50;
/** How long the thanks are shown before the window closes, ms. */
const THANKS_MS = 1000;

export interface ReportWindowEnv {
  input: InputClaims;
  send: Send;
  /** The last player list. */
  players(): readonly unknown[];
  ownName(): string;
}

export interface ReportWindow {
  setReport(open: boolean): void;
  /** The answer to a report. */
  reportResult(message: Message): void;
}

export function createReportWindow(env: ReportWindowEnv): ReportWindow {
  const view = mountView('report', 'over');
  const claim = env.input.window('reports', 'all', () => setReport(false));
  const notice = createNotice(() => view.shown && draw());
  let names: readonly string[] = [];
  let name = '';
  let reason = '';
  let sending = false;
  let closing: ReturnType<typeof setTimeout> | undefined;

  function setReport(open: boolean) {
    clearTimeout(closing);
    if (!open) {
      view.hide();
      claim.release();
      return;
    }
    names = namesIn(env.players()).filter((other) => other !== env.ownName());
    [name = ''] = names;
    reason = '';
    sending = false;
    claim.take();
    view.show();
    notice.clear();
    setTimeout(() => view.root.querySelector('input')?.focus(), FOCUS_MS);
  }

  function sendReport() {
    if (sending) return;
    const text = reason.trim();
    if (!name) notice.say('No player selected', false, 0);
    else if (text.length < REASON.min) notice.say('Please enter a reason', false, 0);
    else sending = env.send({ t: 'report', name, reason: text });
    draw();
  }

  function reportResult({ ok, msg }: Message) {
    // A window that was opened anew is about another report.
    const isAwaited = sending;
    sending = false;
    notice.say(String(msg ?? ''), Boolean(ok), 0);
    clearTimeout(closing);
    if (ok && isAwaited && view.shown) closing = setTimeout(() => setReport(false), THANKS_MS);
  }

  function draw() {
    const options = names.map((other) => [other, other] as const);
    view.draw(
      <WindowFrame title="Report player" notice={notice} width={440} onClose={() => setReport(false)}>
        <form
          class={styles.form}
          onSubmit={(event) => {
            event.preventDefault();
            sendReport();
          }}
        >
          <span>Player</span>
          <Select
            label="Player"
            options={options.length > 0 ? options : [['', 'No other player online']]}
            disabled={options.length === 0}
            value={name}
            onChange={(chosen) => {
              name = chosen;
              notice.clear();
            }}
          />
          <span>Reason</span>
          <Field
            aria-label="Reason"
            placeholder="What happened?"
            maxLength={REASON.max}
            value={reason}
            onInput={(event) => {
              reason = event.currentTarget.value;
              if (notice.text) notice.clear();
            }}
          />
          <footer>
            <Button onClick={() => setReport(false)}>Cancel</Button>
            <Button kind="main" type="submit" disabled={sending}>
              Report
            </Button>
          </footer>
        </form>
      </WindowFrame>,
    );
  }

  return { setReport, reportResult };
}

function namesIn(list: readonly unknown[]): string[] {
  const rows = list.filter(isRecord).filter(({ name }) => typeof name === 'string' && name !== '');
  return rows.map(({ name }) => String(name)).sort((a, b) => a.localeCompare(b));
}
