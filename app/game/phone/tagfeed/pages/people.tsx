import type { ComponentChild } from 'preact';
import { ago, apart } from '../../../ui/format';
import { Avatar, Empty, Name, PageBar, TextField } from '../pieces';
import type { TagfeedNotification } from '../records';
import type { TagfeedActs } from '../tagfeed';
import styles from '../tagfeed.module.css';
import { avatarOf, type Screen } from './page';

export const find: Screen = ({ dmPick, q, found }, acts) => (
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

export const notif: Screen = ({ notifs }, acts) => (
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
    {notifs?.map((news) => {
      const { type, uid, user, av, vf, pid, rd, ts } = news;
      const open = () => {
        if (type === 'claim') acts.trade.openClaims();
        else if (pid) acts.openPost(pid);
        else acts.openProfile(uid);
      };
      return (
        <div key={[ts, type, uid, pid].join()} class={styles.row} data-unread={!rd} onClick={open}>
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

function newsText({ type, text }: TagfeedNotification): string {
  switch (type) {
    case 'like':
      return 'liked your photo';
    case 'comment':
      return `commented: ${apart(text)}`;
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

interface PersonProps {
  acts: TagfeedActs;
  user: { uid: number; av: number; vf: number };
  name: string;
  onOpen(): void;
  children?: ComponentChild;
}

/** A row about a player; his picture leads to his profile, the row wherever it says. */
export const Person = ({ acts, user: { uid, av, vf }, name, onOpen, children }: PersonProps) => (
  <div class={styles.row} onClick={onOpen}>
    <Avatar name={name} src={avatarOf(acts, av)} onClick={onOpen} key={uid} />
    <span>
      <Name name={name} vf={vf} />
      {children}
    </span>
  </div>
);
