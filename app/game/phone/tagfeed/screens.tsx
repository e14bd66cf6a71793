import type { ComponentChild } from 'preact';
import { LongFeed } from './longFeed';
import { MAX_IMGS } from './pictures';
import {
  Avatar,
  Carousel,
  Compose,
  Empty,
  Gallery,
  Icon,
  Name,
  NoPhotos,
  PageBar,
  TextField,
  Toggle,
} from './pieces';
import { ago, counted, type TagfeedNotification, type TagfeedPost } from './records';
import type { Page, TagfeedState } from './state';
import type { TagfeedActs } from './tagfeed';
import styles from './tagfeed.module.css';

type Screen = (state: TagfeedState, acts: TagfeedActs) => ComponentChild;

const avatarOf = (acts: TagfeedActs, av: number) => (av > 0 ? acts.imgOf(av) : undefined);

interface PersonProps {
  acts: TagfeedActs;
  user: { uid: number; av: number; vf: number };
  name: string;
  onOpen(): void;
  children?: ComponentChild;
}

/** A row about a player; his picture leads to his profile, the row wherever it says. */
const Person = ({ acts, user: { uid, av, vf }, name, onOpen, children }: PersonProps) => (
  <div class={styles.row} onClick={onOpen}>
    <Avatar name={name} src={avatarOf(acts, av)} onClick={onOpen} key={uid} />
    <span>
      <Name name={name} vf={vf} />
      {children}
    </span>
  </div>
);

function Card({
  post,
  state,
  acts,
  whole,
}: {
  post: TagfeedPost;
  state: TagfeedState;
  acts: TagfeedActs;
  whole?: boolean;
}) {
  const { id, uid, user, av, vf, n, liked, likes, caption, comments } = post;
  const selected = !whole && state.kb && state.posts[state.sel]?.id === id;
  const open = () => whole || acts.openPost(id);
  return (
    <article class={styles.card} data-selected={selected}>
      <header class={styles.head}>
        <Avatar name={user} src={avatarOf(acts, av)} onClick={() => acts.openProfile(uid)} />
        <span onClick={() => acts.openProfile(uid)}>
          <Name name={user} vf={vf} />
          <small>{ago(post.ts)}</small>
        </span>
        {whole && (post.mineFlag || state.isAdmin) && (
          <button
            type="button"
            class={styles.delete}
            title="Delete post"
            data-asks={state.delAsk === id}
            onClick={() => acts.remove(id)}
          >
            {state.delAsk === id ? 'Delete?' : <Icon name="bin" />}
          </button>
        )}
      </header>
      <Carousel key={id} id={id} count={n} srcOf={(picture) => acts.imgOf(id, picture)} onOpen={open} />
      {acts.trade.banner(post)}
      <div class={styles.actions}>
        <button type="button" title="Like" data-liked={liked} onClick={() => acts.flip('like', id)}>
          <Icon name="heart" filled={liked} />
        </button>
        <button type="button" title="Comments" onClick={open}>
          <Icon name="bubble" />
        </button>
        <span>{counted(likes, 'like')}</span>
      </div>
      {caption && (
        <p class={styles.caption}>
          <Name name={user} vf={vf} /> {caption}
        </p>
      )}
      {!whole && comments > 0 && (
        <button type="button" class={styles.link} onClick={open}>
          View {counted(comments, 'comment')}
        </button>
      )}
    </article>
  );
}

const feed: Screen = (state, acts) => {
  const { mode, loaded, posts, more } = state;
  const part = (value: typeof mode, text: string) => (
    <button type="button" aria-pressed={mode === value} onClick={() => acts.setMode(value)}>
      {text}
    </button>
  );
  return (
    <>
      <header class={styles.top}>
        <b class={styles.brand}>Tagfeed</b>
        {acts.trade.bagIcon()}
        <div class={styles.parts}>
          {part('all', 'All')}
          {part('following', 'Following')}
        </div>
      </header>
      {!loaded && <Empty>Loading…</Empty>}
      {loaded && posts.length === 0 && (
        <Empty>
          {mode === 'all' ? 'No posts yet.' : 'Nothing here yet.'}
          <br />
          {mode === 'all' ? 'Be the first to post.' : 'Follow someone via Search.'}
        </Empty>
      )}
      <LongFeed posts={posts}>{(post) => <Card key={post.id} {...{ post, state, acts }} />}</LongFeed>
      {loaded && more && (
        <button type="button" class={styles.wide} onClick={acts.loadMore}>
          Load more
        </button>
      )}
    </>
  );
};

const find: Screen = ({ dmPick, q, found }, acts) => (
  <>
    {dmPick ? <PageBar title="New message" onBack={acts.goBack} /> : <h2>Search</h2>}
    <TextField placeholder="Search players…" maxLength={24} value={q} onInput={acts.search} />
    {!found && <Empty>Loading…</Empty>}
    {found?.length === 0 && <Empty>Nobody found</Empty>}
    {found && found.length > 0 && q === '' && <h3>Recently active</h3>}
    {found?.map((user) => (
      <Person
        key={user.uid}
        {...{ acts, user }}
        name={user.name}
        onOpen={() => (dmPick ? acts.openThread(user.uid) : acts.openProfile(user.uid))}
      />
    ))}
  </>
);

function newsText({ type, text }: TagfeedNotification): string {
  switch (type) {
    case 'like':
      return 'liked your photo';
    case 'comment':
      return `commented: ${text}`;
    case 'follow':
      return 'started following you';
    case 'post':
      return 'posted a new photo';
    case 'sale':
    case 'claim':
      return text;
    default:
      return '';
  }
}

const notif: Screen = ({ notifs }, acts) => (
  <>
    <h2>Notifications</h2>
    {!notifs && <Empty>Loading…</Empty>}
    {notifs?.length === 0 && (
      <Empty>
        Nothing yet.
        <br />
        Likes, comments, new followers and posts from people you follow show up here.
      </Empty>
    )}
    {notifs?.map((news, i) => {
      const { type, uid, user, av, vf, pid, rd, ts } = news;
      const open = () => {
        if (type === 'claim') acts.trade.openClaims();
        else if (pid) acts.openPost(pid);
        else acts.openProfile(uid);
      };
      return (
        <div key={i} class={styles.row} data-unread={!rd} onClick={open}>
          <Avatar name={user} src={avatarOf(acts, av)} onClick={open} />
          <span>
            <p>
              {type === 'claim' ? <b>Tagfeed</b> : <Name name={user} vf={vf} />} {newsText(news)}
            </p>
            <small>{ago(ts)}</small>
          </span>
          {pid > 0 && (
            <img
              key={pid}
              src={acts.imgOf(pid)}
              alt=""
              loading="lazy"
              onError={(event) => {
                event.currentTarget.hidden = true;
              }}
            />
          )}
        </div>
      );
    })}
  </>
);

const msgs: Screen = ({ dms }, acts) => (
  <>
    <header class={styles.top}>
      <h2>Messages</h2>
      <button type="button" class={styles.round} title="New message" onClick={acts.openPicker}>
        <Icon name="pen" />
      </button>
    </header>
    {!dms && <Empty>Loading…</Empty>}
    {dms?.length === 0 && (
      <Empty>
        No messages yet.
        <br />
        Tap the pen to write someone, or open a profile and tap Message.
      </Empty>
    )}
    {dms?.map((row) => (
      <div key={row.uid} class={styles.row} onClick={() => acts.openThread(row.uid)}>
        <Avatar name={row.user} src={avatarOf(acts, row.av)} onClick={() => acts.openThread(row.uid)} />
        <span>
          <Name name={row.user} vf={row.vf} />
          <small class={styles.cut} data-bold={row.unread > 0}>
            {row.mine && 'You: '}
            {row.text} · {ago(row.ts)}
          </small>
        </span>
        {row.unread > 0 && <em class={styles.count}>{row.unread > 9 ? '9+' : row.unread}</em>}
      </div>
    ))}
  </>
);

const thread: Screen = ({ th, dmUnsent }, acts) => {
  if (!th) {
    return (
      <>
        <PageBar title="Message" onBack={acts.goBack} />
        <Empty>Loading…</Empty>
      </>
    );
  }
  const { uid, user, av, vf, list, more } = th;
  const oldest = list?.[0];
  return (
    <>
      <PageBar
        title={
          <span class={styles.partner} onClick={() => acts.openProfile(uid)}>
            {user && <Avatar name={user} src={avatarOf(acts, av)} onClick={() => acts.openProfile(uid)} />}
            <Name name={user} vf={vf} />
          </span>
        }
        onBack={acts.goBack}
      />
      {!list && <Empty>Loading…</Empty>}
      {more && oldest && (
        <button
          type="button"
          class={styles.wide}
          onClick={() => acts.tx({ a: 'dm', uid, before: oldest.id })}
        >
          Load earlier
        </button>
      )}
      {list?.length === 0 && (
        <Empty>
          No messages yet.
          <br />
          Say hi.
        </Empty>
      )}
      <div class={styles.bubbles}>
        {list?.map(({ id, me, text }) => (
          <p key={id} data-me={me}>
            {text}
          </p>
        ))}
      </div>
      <Compose
        placeholder="Message…"
        maxLength={300}
        value={dmUnsent}
        onInput={(text) => acts.set({ dmUnsent: text })}
        onSend={acts.sendMessage}
      />
    </>
  );
};

const bioField: Screen = ({ profile, bio }, acts) => (
  <TextField
    placeholder="Add a bio (Enter to save)"
    maxLength={120}
    value={bio ?? profile?.bio ?? ''}
    onInput={(text) => acts.set({ bio: text })}
    onEnter={(field) => {
      acts.tx({ a: 'bio', bio: field.value });
      field.blur();
    }}
  />
);

const thumbs = (
  posts: readonly TagfeedPost[],
  acts: TagfeedActs,
  framed: (post: TagfeedPost, i: number) => boolean,
  open: (id: number) => void,
) => (
  <div class={styles.thumbs}>
    {posts.map((post, i) => (
      <button type="button" key={post.id} data-framed={framed(post, i)} onClick={() => open(post.id)}>
        <img src={acts.imgOf(post.id)} alt="" loading="lazy" decoding="async" />
        {post.n > 1 && <Icon name="squares" />}
      </button>
    ))}
  </div>
);

const me: Screen = (state, acts) => {
  const { profile, pPosts, back, isAdmin } = state;
  const bar = back.length > 0 && <PageBar title="Profile" onBack={acts.goBack} />;
  if (!profile) {
    return (
      <>
        {bar}
        <Empty>Loading…</Empty>
      </>
    );
  }
  const { uid, name, vf, av, me: mine, followed, blocked, locked } = profile;
  const counts = [
    [profile.posts, 'Posts'],
    [profile.followers, 'Followers'],
    [profile.following, 'Following'],
  ] as const;
  return (
    <>
      {bar}
      <header class={styles.profile}>
        <Avatar
          large
          name={name}
          src={avatarOf(acts, av)}
          title={mine ? 'Change profile picture' : undefined}
          onClick={mine ? acts.openAvatar : undefined}
        >
          {mine && (
            <i>
              <Icon name="camera" />
            </i>
          )}
        </Avatar>
        <span>
          <Name name={name} vf={vf} />
          {mine && <small>This is you</small>}
        </span>
        {mine && (
          <button type="button" class={styles.round} title="Settings" onClick={acts.openSettings}>
            <Icon name="gear" />
          </button>
        )}
      </header>
      <div class={styles.buttons}>
        {!mine && (
          <>
            <button type="button" data-main={!followed} onClick={() => acts.flip('follow', uid)}>
              {followed ? 'Following ✓' : 'Follow'}
            </button>
            <button type="button" onClick={() => acts.openThread(uid)}>
              Message
            </button>
            <button type="button" onClick={() => acts.tx({ a: 'block', uid, on: blocked ? 0 : 1 })}>
              {blocked ? 'Unblock' : 'Block'}
            </button>
          </>
        )}
        {isAdmin && (
          <button
            type="button"
            title="Admin: verified badge"
            onClick={() => acts.tx({ a: 'verify', uid, on: vf ? 0 : 1 })}
          >
            {vf ? 'Unverify' : 'Verify'}
          </button>
        )}
      </div>
      <dl class={styles.counts}>
        {counts.map(([count, title]) => (
          <div key={title}>
            <dd>{count}</dd>
            <dt>{title}</dt>
          </div>
        ))}
      </dl>
      {mine ? bioField(state, acts) : profile.bio && <p class={styles.bio}>{profile.bio}</p>}
      {mine && (
        <button type="button" class={styles.main} onClick={acts.openNewPost}>
          <Icon name="plus" /> New post
        </button>
      )}
      {locked && (
        <Empty>
          <Icon name="lock" />
          <br />
          {blocked ? 'You blocked this player' : 'This account is private'}
          <br />
          {blocked ? 'Unblock to see their posts' : 'Follow to see their posts'}
        </Empty>
      )}
      {!locked && pPosts.length === 0 && <Empty>No posts yet</Empty>}
      {!locked && thumbs(pPosts, acts, (_, i) => i === 0, acts.openPost)}
    </>
  );
};

const settings: Screen = (state, acts) => {
  const { profile, pPosts, blocks } = state;
  const bar = <PageBar title="Settings" onBack={acts.goBack} />;
  if (!profile?.me) {
    return (
      <>
        {bar}
        <Empty>Loading…</Empty>
      </>
    );
  }
  const { name, vf, av, pv } = profile;
  return (
    <>
      {bar}
      <h3>Account</h3>
      <div class={styles.setting}>
        Name <Name name={name} vf={vf} />
      </div>
      <div class={styles.setting}>Bio</div>
      {bioField(state, acts)}
      <div class={styles.setting}>
        <span>
          Profile picture
          <small>Use a gallery photo{pPosts.length > 0 && ' or one of your posts'}</small>
        </span>
      </div>
      <button type="button" class={styles.wide} onClick={acts.openAvatar}>
        Choose from gallery
      </button>
      {thumbs(
        pPosts,
        acts,
        ({ id }) => id === av,
        (id) => acts.tx({ a: 'avatar', id }),
      )}
      {av > 0 && (
        <button type="button" class={styles.link} onClick={() => acts.tx({ a: 'avatar', id: 0 })}>
          Remove picture
        </button>
      )}
      <h3>Privacy</h3>
      <Toggle on={pv} onToggle={() => acts.tx({ a: 'privacy', on: pv ? 0 : 1 })}>
        Private account
        <small>Only your followers can see your posts</small>
      </Toggle>
      <h3>Blocked players</h3>
      {!blocks && <Empty>Loading…</Empty>}
      {blocks?.length === 0 && <p class={styles.muted}>Nobody blocked</p>}
      {blocks?.map((user) => (
        <div key={user.uid} class={styles.blocked}>
          <Person {...{ acts, user }} name={user.name} onOpen={() => acts.openProfile(user.uid)} />
          <button type="button" onClick={() => acts.tx({ a: 'block', uid: user.uid, on: 0 })}>
            Unblock
          </button>
        </div>
      ))}
    </>
  );
};

const detail: Screen = (state, acts) => {
  const { detail: post, comments, comment } = state;
  return (
    <>
      <PageBar title="Post" onBack={acts.goBack} />
      {!post && <Empty>Loading…</Empty>}
      {post && (
        <>
          <Card {...{ post, state, acts }} whole />
          <h3>Comments</h3>
          {comments.length === 0 && <p class={styles.muted}>No comments yet</p>}
          {comments.map(({ uid, user, vf, text, ts }, i) => (
            <p key={i} class={styles.comment}>
              <span onClick={() => acts.openProfile(uid)}>
                <Name name={user} vf={vf} />
              </span>{' '}
              {text}
              <small>{ago(ts)}</small>
            </p>
          ))}
          <Compose
            placeholder="Add a comment…"
            maxLength={140}
            value={comment}
            onInput={(text) => acts.set({ comment: text })}
            onSend={acts.sendComment}
          />
        </>
      )}
    </>
  );
};

const post: Screen = ({ posting }, acts) => {
  const { photos, picks, pick, caption, trade } = acts;
  const bar = <PageBar title="New post" onBack={acts.goBack} />;
  if (photos.length === 0) {
    return (
      <>
        {bar}
        <NoPhotos />
      </>
    );
  }
  return (
    <>
      {bar}
      <div class={styles.draft}>
        <img src={photos[pick].data} alt="" />
        {picks.length > 1 && <span class={styles.chip}>{picks.length} photos</span>}
      </div>
      <TextField
        placeholder="Write a caption…"
        maxLength={140}
        value={caption}
        onInput={acts.setCaption}
        onEnter={(field) => {
          field.blur();
          acts.share();
        }}
      />
      {trade.sellForm()}
      <button type="button" class={styles.main} disabled={posting} onClick={acts.share}>
        {posting ? 'Posting…' : picks.length > 1 ? `Share ${picks.length} photos` : 'Share'}
      </button>
      <h3>Pick photos (up to {MAX_IMGS})</h3>
      <Gallery
        photos={photos}
        isFramed={({ id }, i) => (picks.length > 0 ? picks.includes(id) : i === pick)}
        placeOf={({ id }) => picks.indexOf(id) + 1}
        onPick={acts.choosePhoto}
      />
    </>
  );
};

const avpick: Screen = ({ profile }, acts) =>
  profile?.me ? (
    acts.avatar.view(profile.name, avatarOf(acts, profile.av), acts.goBack)
  ) : (
    <>
      <PageBar title="Profile picture" onBack={acts.goBack} />
      <Empty>Loading…</Empty>
    </>
  );

const PAGES: Readonly<Record<Page, Screen>> = {
  feed,
  find,
  notif,
  msgs,
  me,
  thread,
  post,
  detail,
  settings,
  avpick,
  offer: (_, acts) => acts.trade.view('offer'),
  claims: (_, acts) => acts.trade.view('claims'),
};

export const pageOf = (state: TagfeedState, acts: TagfeedActs): ComponentChild => (
  <div class={styles.page} key={state.tab}>
    {PAGES[state.tab](state, acts)}
  </div>
);
