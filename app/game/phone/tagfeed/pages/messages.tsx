import { ago } from '../../../ui/format';
import { Avatar, Compose, Empty, Icon, Name, PageBar } from '../pieces';
import styles from '../tagfeed.module.css';
import { avatarOf, type Screen } from './page';

export const msgs: Screen = ({ dms }, acts) => (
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
            <bdi>{row.text}</bdi> · {ago(row.ts)}
          </small>
        </span>
        {row.unread > 0 && <em class={styles.count}>{row.unread > 9 ? '9+' : row.unread}</em>}
      </div>
    ))}
  </>
);

export const thread: Screen = ({ th, dmUnsent }, acts) => {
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
          onClick={() => acts.wish({ a: 'dm', uid, before: oldest.id })}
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
          <p key={id} dir="auto" data-me={me}>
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
