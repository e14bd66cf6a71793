import { Avatar, Empty, Icon, Name, PageBar, Shot, TextField, Toggle } from '../pieces';
import type { TagfeedPost } from '../records';
import type { TagfeedActs } from '../tagfeed';
import styles from '../tagfeed.module.css';
import { avatarOf, type Screen } from './page';
import { Person } from './people';

export const me: Screen = (state, acts) => {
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
            <button type="button" onClick={() => acts.wish({ a: 'block', uid, on: blocked ? 0 : 1 })}>
              {blocked ? 'Unblock' : 'Block'}
            </button>
          </>
        )}
        {isAdmin && (
          <button
            type="button"
            title="Admin: verified badge"
            onClick={() => acts.wish({ a: 'verify', uid, on: vf ? 0 : 1 })}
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
      {mine
        ? bioField(state, acts)
        : profile.bio && (
            <p class={styles.bio} dir="auto">
              {profile.bio}
            </p>
          )}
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

export const settings: Screen = (state, acts) => {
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
        (id) => acts.wish({ a: 'avatar', id }),
      )}
      {av > 0 && (
        <button type="button" class={styles.link} onClick={() => acts.wish({ a: 'avatar', id: 0 })}>
          Remove picture
        </button>
      )}
      <h3>Privacy</h3>
      <Toggle on={pv} onToggle={() => acts.wish({ a: 'privacy', on: pv ? 0 : 1 })}>
        Private account
        <small>Only your followers can see your posts</small>
      </Toggle>
      <h3>Blocked players</h3>
      {!blocks && <Empty>Loading…</Empty>}
      {blocks?.length === 0 && <p class={styles.muted}>Nobody blocked</p>}
      {blocks?.map((user) => (
        <div key={user.uid} class={styles.blocked}>
          <Person {...{ acts, user }} name={user.name} onOpen={() => acts.openProfile(user.uid)} />
          <button type="button" onClick={() => acts.wish({ a: 'block', uid: user.uid, on: 0 })}>
            Unblock
          </button>
        </div>
      ))}
    </>
  );
};

export const avpick: Screen = ({ profile }, acts) =>
  profile?.me ? (
    acts.avatar.view(profile.name, avatarOf(acts, profile.av), acts.goBack)
  ) : (
    <>
      <PageBar title="Profile picture" onBack={acts.goBack} />
      <Empty>Loading…</Empty>
    </>
  );

const bioField: Screen = ({ profile, bio }, acts) => (
  <TextField
    placeholder="Add a bio (Enter to save)"
    maxLength={120}
    value={bio ?? profile?.bio ?? ''}
    onInput={(text) => acts.set({ bio: text })}
    onEnter={(field) => {
      acts.wish({ a: 'bio', bio: field.value });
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
        <Shot src={acts.imgOf(post.id)} />
        {post.n > 1 && <Icon name="squares" />}
      </button>
    ))}
  </div>
);
