/*
 * Draws the report pages of the moderation window: reports about players, the list of reported
 * walls, and the page of a single wall with its evidence and painters. The components keep no
 * state and send each decision to the desk as a wish that names the report by its id. Open reports
 * can be resolved, walls also rejected; handled walls can be deleted by an admin. Removing strokes
 * and deleting a report go through a question first, and the wish is sent only after a yes.
 */
import { Button } from '../../ui/controls';
import { apart } from '../../ui/format';
import { uiConfirm } from '../dialog';
import { EmptyList, ListRow, LongRows, MiniButton } from './listRow';
import type { Desk } from './moderationWindow';
import styles from './moderationWindow.module.css';
import panel from './panel/modPanel.module.css';
import type { GraffitiAuthor, GraffitiDetail, GraffitiReport, PlayerReport } from './reading';
import { fmtTime } from './times';

export type GraffitiFilter = 'open' | 'closed';

const FILTERS = [
  ['open', 'Open'],
  ['closed', 'Handled'],
] as const;

/** Whoever has no account any more goes by a number. */
const NAMELESS = 'Player #';

/**
 * An undefined list is not an empty one and does not give "No reports.". Handled rows are dimmed,
 * lose their buttons and name who resolved them, or "?" if nobody is known.
 */
export function ReportsPage({ desk, list }: { desk: Desk; list: readonly PlayerReport[] | undefined }) {
  if (list?.length === 0) return <EmptyList>No reports.</EmptyList>;
  return (
    <LongRows items={list}>
      {({ id, target, reporter, reason, at, open, by }) => (
        <ListRow
          key={id}
          title={`${apart(target)} · reported by ${apart(reporter)}`}
          dimmed={!open}
          actions={
            open && (
              <>
                {desk.may('bans') && (
                  <MiniButton warn onClick={() => desk.prefillBan(target)}>
                    Ban …
                  </MiniButton>
                )}
                <MiniButton onClick={() => desk.wish('report_done', { id })}>Resolve</MiniButton>
              </>
            )
          }
        >
          <p dir="auto">{reason}</p>
          <small>{fmtTime(at) + (open ? '' : ` · resolved by ${apart(by || '?')}`)}</small>
        </ListRow>
      )}
    </LongRows>
  );
}

interface GraffitiListProps {
  desk: Desk;
  filter: GraffitiFilter;
  list: readonly GraffitiReport[] | undefined;
  onFilter(filter: GraffitiFilter): void;
  onView(id: number): void;
}

/**
 * The pressed filter button and the text for an empty list both follow `filter`; the rows are
 * shown as they come in, without filtering here. View is there for each report, Delete only for a
 * handled one and an admin.
 */
export const GraffitiList = ({ desk, filter, list, onFilter, onView }: GraffitiListProps) => (
  <>
    <div class={styles.bar}>
      {FILTERS.map(([value, label]) => (
        <button type="button" key={value} aria-pressed={value === filter} onClick={() => onFilter(value)}>
          {label}
        </button>
      ))}
    </div>
    {list?.length === 0 && (
      <EmptyList>{filter === 'open' ? 'No open graffiti reports.' : 'Nothing handled yet.'}</EmptyList>
    )}
    <LongRows items={list}>
      {(report) => (
        <ListRow
          key={report.id}
          title={`Wall ${report.oid}/${report.mi} · reported by ${apart(report.reporter)}${times(report.count)}`}
          dimmed={!report.open}
          actions={
            <>
              <MiniButton onClick={() => onView(report.id)}>View</MiniButton>
              {!report.open && desk.isAdmin() && (
                <MiniButton warn onClick={() => gfxDelete(desk, report.id)}>
                  Delete
                </MiniButton>
              )}
            </>
          }
        >
          <p>{paintersText(report)}</p>
          <small>{fateText(report)}</small>
        </ListRow>
      )}
    </LongRows>
  </>
);

/**
 * A single report needs no mention: 1 gives nothing, 3 gives " · reported 3×".
 */
const times = (count: number) => (count > 1 ? ` · reported ${count}×` : '');

/**
 * `baked` is checked first, because the painters are then unknown whatever the list says.
 * Otherwise each name comes with its strokes, and a star if near the reported spot: "A (12) ★, B
 * (3)".
 */
function paintersText({ baked, authors }: GraffitiReport): string {
  if (baked) return 'Author unknown (already baked in, image only)';
  if (authors.length === 0) return 'No strokes';
  return `Painted by: ${authors.map(({ name, strokes, near }) => `${apart(name)} (${strokes})${near ? ' ★' : ''}`).join(', ')}`;
}

/**
 * An open report shows just its time, plus the strokes removed if there are any. A handled one
 * adds its outcome and who decided, with "?" for an empty name.
 */
function fateText({ at, open, rejected, by, removed }: GraffitiReport): string {
  const handled = open ? '' : ` · ${rejected ? 'rejected' : 'resolved'} by ${apart(by || '?')}`;
  return `${fmtTime(at)}${handled}${removed ? ` · ${removed} strokes removed` : ''}`;
}

interface GraffitiPageProps {
  desk: Desk;
  report: GraffitiDetail;
  onBack(): void;
}

/**
 * The buttons depend on the state: Reject and Resolve send the same wish with a different status
 * while the report is open; once it is handled, an admin gets Delete in their place. The painters'
 * rows are left out for a baked wall.
 */
export function GraffitiPage({ desk, report, onBack }: GraffitiPageProps) {
  const { id, picture, baked, authors, strokes, open } = report;
  // The star is explained only if at least one row carries it.
  const star = authors.some(({ near }) => near) ? ', ★ = close to the reported spot' : '';
  return (
    <>
      <div ref={toTop}>
        <MiniButton onClick={onBack}>‹ Back</MiniButton>
      </div>
      {picture ? (
        <img class={styles.evidence} src={picture} alt="Evidence" title="Evidence image" />
      ) : (
        <EmptyList>No image saved.</EmptyList>
      )}
      <div class={styles.facts}>
        {factsOf(report).map((line) => (
          <p key={line}>{line}</p>
        ))}
      </div>
      {baked || authors.length === 0 ? (
        <p class={styles.hint}>
          Everything was already baked in when this was reported: only the image is saved, the authors are no
          longer known.
        </p>
      ) : (
        <h3 class={styles.heading}>{`Painted by (${strokes} strokes${star})`}</h3>
      )}
      {!baked && authors.map((author) => <AuthorRow key={author.uid} {...{ desk, id, author }} />)}
      <footer class={panel.buttons}>
        {open && (
          <>
            <Button onClick={() => desk.wish('gfx_done', { id, status: 'rejected' })}>Reject</Button>
            <Button kind="main" onClick={() => desk.wish('gfx_done', { id, status: 'done' })}>
              Resolve
            </Button>
          </>
        )}
        {!open && desk.isAdmin() && (
          <Button kind="danger" onClick={() => gfxDelete(desk, id)}>
            Delete report
          </Button>
        )}
      </footer>
    </>
  );
}

/** The list may have been scrolled far down. */
const toTop = (first: HTMLElement | null) => first?.parentElement?.scrollTo(0, 0);

/** One decimal, and never "-0.0". */
const fmtTenth = (metres: number) => (Math.round(metres * 10) / 10 || 0).toFixed(1);

/**
 * The page uses each line as its key too, so no two lines may be equal; their different beginnings
 * see to that. Size, position, outcome and removed strokes appear only when there is something to
 * tell.
 */
function factsOf(report: GraffitiDetail): string[] {
  const { oid, mi, dims, reporter, at, count, pos, open, rejected, by, handledAt, removed } = report;
  const size = dims ? ` · ${dims.widthM.toFixed(1)} × ${dims.heightM.toFixed(1)} m` : '';
  const lines = [
    `Wall ${oid}/${mi}${size}`,
    `Reported by ${apart(reporter)} · ${fmtTime(at)}${count > 1 ? ` · reported ${count}× in total` : ''}`,
  ];
  if (pos) {
    // Positions can be negative: -0.04 rounds to minus zero, which `fmtTenth` turns into "0.0",
    // while -1.26 gives "-1.3".
    const [x, y, z] = [pos.x, pos.y, pos.z].map((metres) => fmtTenth(metres));
    lines.push(`Reporter was standing at x ${x} · y ${y} · z ${z}`);
  }
  // Shows `handledAt`, the time of the decision, whereas the line above shows when the wall was
  // reported.
  if (!open)
    lines.push(`${rejected ? 'Rejected' : 'Resolved'} by ${apart(by || '?')} · ${fmtTime(handledAt)}`);
  if (removed) lines.push(`${removed} strokes have already been removed`);
  return lines;
}

interface AuthorRowProps {
  desk: Desk;
  /** The report's id. */
  id: number;
  author: GraffitiAuthor;
}

/**
 * Ban fills the form by name, so it is left out for painters who only go by a number. Removing
 * strokes works by `uid` and stays possible for them. A painter near the reported spot is marked
 * and gets the star.
 */
const AuthorRow = ({ desk, id, author }: AuthorRowProps) => (
  <ListRow
    title={apart(author.name) + (author.near ? '  ★' : '')}
    swatch={author.color ?? null}
    marked={author.near}
    actions={
      <>
        {desk.may('bans') && !author.name.startsWith(NAMELESS) && (
          <MiniButton warn onClick={() => desk.prefillBan(author.name)}>
            Ban …
          </MiniButton>
        )}
        <MiniButton warn onClick={() => removeStrokes(desk, id, author)}>
          Remove strokes
        </MiniButton>
      </>
    }
  >
    <small>{`${author.strokes} strokes · ${fmtTime(author.first)} – ${fmtTime(author.last)}`}</small>
  </ListRow>
);

/**
 * Needs the report's id and the painter's `uid`; the name serves only for the question. A refusal
 * ends here, without any wish.
 */
async function removeStrokes(desk: Desk, id: number, { uid, name }: GraffitiAuthor) {
  const question = `Remove all strokes by ${apart(name)} on this wall that are not baked in yet?`;
  const answers = { title: 'Remove strokes', okText: 'Remove', cancelText: 'Cancel', danger: true };
  if (await uiConfirm(question, answers)) desk.wish('gfx_remove', { id, uid });
}

/**
 * Shared by the list and the page of a single wall. Both offer it only to an admin and only for a
 * handled report, which the wording of the question relies on.
 */
async function gfxDelete(desk: Desk, id: number) {
  const question =
    'Permanently delete this handled report including its image and strokes? This cannot be undone.';
  const answers = { title: 'Delete report', okText: 'Delete', cancelText: 'Cancel', danger: true };
  if (await uiConfirm(question, answers)) desk.wish('gfx_delete', { id });
}
