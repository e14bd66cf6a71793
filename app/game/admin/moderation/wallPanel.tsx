import type { ComponentChildren } from 'preact';
import { NoticeLine } from '../../ui/controls';
import { apart } from '../../ui/format';
import type { Notice } from '../../ui/notice';
import type { ModTab } from '../rights';
import { ListRow, MiniButton, Swatch } from './listRow';
import { fmtTime, mtDur } from './times';
import type { WallAuthor, WallInfo } from './wallInfo';
import styles from './wallPanel.module.css';
import type { Preview, WallActions } from './wallTool';

/** Paint this fresh is pointed out, ms. */
const FRESH = 10_000;

interface WallPanelProps {
  /** None until the first data have come. */
  info: WallInfo | undefined;
  preview: Preview | undefined;
  /** The mouse is free for the buttons. */
  free: boolean;
  /** What is shown is not from the wall that is looked at. */
  waiting: boolean;
  /** Label of the key that frees the mouse. */
  freeKey: string;
  notice: Notice;
  actions: WallActions;
  may(tab: ModTab): boolean;
}

/** At the right edge of the game: the wall under the crosshair, and what can be done about it. */
export function WallPanel(props: WallPanelProps) {
  const { info, preview, free, waiting, freeKey, notice, actions, may } = props;
  const hasPaint = info !== undefined && (info.strokes > 0 || info.snap !== undefined);
  const mayWipe = may('perms') && (hasPaint || (info?.stickers.length ?? 0) > 0);
  return (
    <aside class={styles.panel} data-free={free}>
      <header class={styles.head}>
        <i class={styles.dot} data-busy={waiting} />
        <h2>{info ? `Wall ${info.oid}/${info.mi}` : 'Mod Tool'}</h2>
        <span>{info?.size}</span>
        <button type="button" title="Close" onClick={actions.close}>
          ✕
        </button>
      </header>
      {/* Cards of another wall must not be pressed: they wait for its data. */}
      <div class={styles.body} data-waiting={waiting} inert={waiting}>
        {info ? <Wall {...{ info, preview, actions, may }} /> : <p class={styles.hint}>Loading …</p>}
      </div>
      {/* Below the buttons of the cards: they stay under the mouse. */}
      {notice.text && (
        <div class={styles.notice}>
          <NoticeLine notice={notice} />
        </div>
      )}
      <footer class={styles.footer}>
        <MiniButton disabled={!info} onClick={actions.refresh}>
          Refresh
        </MiniButton>
        <MiniButton disabled={waiting || !hasPaint} onClick={actions.evidence}>
          Save evidence
        </MiniButton>
        <MiniButton warn disabled={waiting || !mayWipe} onClick={() => info && actions.wipe(info)}>
          Wipe wall
        </MiniButton>
      </footer>
      <p class={styles.keys}>
        <kbd>{freeKey}</kbd>
        {free
          ? ' or click the game: back to playing  ·  Esc: close'
          : ' free the cursor to use the buttons  ·  P: close'}
      </p>
    </aside>
  );
}

interface WallProps extends Pick<WallPanelProps, 'preview' | 'actions' | 'may'> {
  info: WallInfo;
}

function Wall({ info, preview, actions, may }: WallProps) {
  const { authors, stickers, recent, snap, now } = info;
  const star = authors.some(({ near }) => near) ? '  ·  ★ near crosshair' : '';
  return (
    <>
      <Facts info={info} />
      <h3>{authors.length > 0 ? `Painted by · ${authors.length}${star}` : 'Painted by'}</h3>
      {authors.length === 0 && (
        <p class={styles.hint}>
          {snap
            ? 'Everything on this wall is already baked into the base image, so the authors are no longer known. You can still save evidence or wipe the wall.'
            : 'Nothing has been painted on this wall.'}
        </p>
      )}
      {authors.map((author) => (
        <AuthorCard key={author.uid} {...{ author, now, actions, may }} />
      ))}
      {authors.length > 0 && snap && (
        <p class={styles.hint}>
          Older paint is baked into the base image: its authors are no longer known and "Remove" cannot take
          it away (only "Wipe wall" can).
        </p>
      )}

      <h3>{stickers.length > 0 ? `Stickers · ${stickers.length}` : 'Stickers'}</h3>
      {stickers.length === 0 && <p class={styles.hint}>No stickers on this wall.</p>}
      {stickers.map((sticker) => (
        <ListRow
          key={sticker.id}
          title={
            <>
              <bdi>{sticker.title}</bdi>
              <span class={styles.count}>{`${Math.round(sticker.sizeM * 100)} cm`}</span>
            </>
          }
          actions={
            <MiniButton warn onClick={() => actions.removeSticker(sticker)}>
              Remove
            </MiniButton>
          }
        >
          <small>{`by ${apart(sticker.author)}  ·  ${fmtTime(sticker.ts * 1000)}`}</small>
        </ListRow>
      ))}

      {preview && (
        <div class={styles.preview}>
          <h3>{`Preview: ${apart(nameOf(authors, preview.uid))} · ${preview.strokes} strokes`}</h3>
          {preview.src && <img src={preview.src} alt="Strokes of one player" onLoad={bringIntoSight} />}
          <MiniButton onClick={actions.closePreview}>Close preview</MiniButton>
        </div>
      )}

      {recent.length > 0 && <h3>Latest strokes</h3>}
      {recent.map(({ color, name, ts, size, points }, i) => (
        <p class={styles.stroke} key={i}>
          <Swatch color={color} />
          <b>
            <bdi>{name}</bdi>
          </b>
          {`${mtDur(now - ts * 1000)} ago  ·  ${size} mm  ·  ${points} pts`}
        </p>
      ))}
    </>
  );
}

/** Below several painters a new preview would go unnoticed. */
function bringIntoSight({ currentTarget }: Event) {
  if (currentTarget instanceof HTMLElement) currentTarget.parentElement?.scrollIntoView({ block: 'nearest' });
}

const nameOf = (authors: readonly WallAuthor[], uid: number) =>
  authors.find((author) => author.uid === uid)?.name ?? 'player';

function Facts({ info }: { info: WallInfo }) {
  const { kind, oid, mi, position, strokes, truncated, snap, painted, idleMs } = info;
  return (
    <dl class={styles.facts}>
      <Fact wide label="Object">{`${kind}  ·  ID ${oid}`}</Fact>
      <Fact wide label="Position">
        {position.join('  ·  ')}
      </Fact>
      <Fact label="Live strokes">{`${strokes}${truncated ? ' (newest)' : ''}`}</Fact>
      <Fact label="Base image">{snap ? `v${snap.ver}  ·  ${snap.kb} KB` : 'None'}</Fact>
      <Fact label="Surface">{`#${mi}  ·  ${painted} painted ${painted === 1 ? 'side' : 'sides'}`}</Fact>
      <Fact label="Last painted" fresh={idleMs !== undefined && idleMs < FRESH}>
        {idleMs === undefined ? 'not since load' : `${mtDur(idleMs)} ago`}
      </Fact>
    </dl>
  );
}

interface FactProps {
  label: string;
  wide?: boolean;
  fresh?: boolean;
  children: ComponentChildren;
}

const Fact = ({ label, wide, fresh, children }: FactProps) => (
  <div data-wide={wide} data-fresh={fresh}>
    <dt>{label}</dt>
    <dd>{children}</dd>
  </div>
);

interface AuthorCardProps extends Pick<WallPanelProps, 'actions' | 'may'> {
  author: WallAuthor;
  now: number;
}

function AuthorCard({ author, now, actions, may }: AuthorCardProps) {
  const { name, color, near, online, seen, first, last, dist, strokes, locked } = author;
  const away = seen === undefined ? 'Offline' : `Offline since ${mtDur(now - seen)}`;
  const times = `${fmtTime(first * 1000)} – ${fmtTime(last * 1000)}`;
  const from = dist === undefined ? '' : `  ·  ${dist.toFixed(1)} m from crosshair`;
  return (
    <div class={styles.author}>
      <ListRow
        swatch={color ?? null}
        marked={near}
        title={
          <>
            {apart(name) + (near ? '  ★' : '')}
            <i class={styles.online} data-on={online} title={online ? 'Online' : 'Offline'} />
            <span class={styles.count}>{strokes}</span>
          </>
        }
        actions={
          <>
            <MiniButton onClick={() => actions.preview(author)}>Preview</MiniButton>
            <MiniButton warn onClick={() => actions.remove(author)}>
              Remove
            </MiniButton>
            {!locked && online && may('players') && (
              <MiniButton warn onClick={() => actions.kick(author)}>
                Kick
              </MiniButton>
            )}
            {!locked && may('bans') && (
              <MiniButton warn onClick={() => actions.ban(author)}>
                Ban
              </MiniButton>
            )}
          </>
        }
      >
        <small>{`${online ? 'Online' : away}  ·  ${times}${from}`}</small>
      </ListRow>
    </div>
  );
}
