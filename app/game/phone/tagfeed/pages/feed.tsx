import { ago } from '../../../ui/format';
import { placeOf } from '../../placeOf';
import { LongFeed } from '../longFeed';
import { Avatar, Carousel, Compose, Empty, Icon, Name, PageBar } from '../pieces';
import { counted, type TagfeedPost } from '../records';
import type { TagfeedState } from '../state';
import type { TagfeedActs } from '../tagfeed';
import styles from '../tagfeed.module.css';
import { avatarOf, type Screen } from './page';

export const feed: Screen = (state, acts) => {
  const { mode, loaded, posts, more, sel, kb } = state;
  const chosen = kb && posts[placeOf(posts, sel)];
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
      <LongFeed posts={posts}>
        {(post) => <Card key={post.id} {...{ post, state, acts }} selected={post === chosen} />}
      </LongFeed>
      {/* Hidden, not taken out: that would be done before the list grows, and the end of the page would jump. */}
      <button type="button" class={styles.wide} hidden={!loaded || !more} onClick={acts.loadMore}>
        Load more
      </button>
    </>
  );
};

export const detail: Screen = (state, acts) => {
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
              <bdi>{text}</bdi>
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

function Card({
  post,
  state,
  acts,
  selected = false,
  whole,
}: {
  post: TagfeedPost;
  state: TagfeedState;
  acts: TagfeedActs;
  selected?: boolean;
  whole?: boolean;
}) {
  const { id, uid, user, av, vf, n, liked, likes, caption, comments } = post;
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
        <button type="button" title="Like" aria-pressed={liked} onClick={() => acts.flip('like', id)}>
          <Icon name="heart" filled={liked} />
        </button>
        <button type="button" title="Comments" onClick={open}>
          <Icon name="bubble" />
        </button>
        <span>{counted(likes, 'like')}</span>
      </div>
      {caption && (
        <p class={styles.caption}>
          <Name name={user} vf={vf} /> <bdi>{caption}</bdi>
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
