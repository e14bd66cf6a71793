import { randomBytes } from 'node:crypto';
import type { Message } from '../../app/game/wire';
import { Nonsense, textOf, wholeIn } from '../checks';
import type { Family, Game, Player } from '../family';
import { createOffers } from '../tagfeed/offers';
import { createPeople, now, type Person, type Post } from '../tagfeed/people';
import { Refusal } from './counters';

const PAGE = 8;
const MAX_IMGS = 6;
/** Characters of a picture in Base64. */
const MAX_PICTURE = 560_000;

/** The city's social network: posts, people, messages, and what is sold there. */
export function tagfeedFamily(game: Game): Family {
  const network = createPeople();
  const { people, posts, letters, pictures, personOf, mayFollow } = network;
  const tokens = new Map<string, string>();
  const uploads = new Map<Player, Buffer[]>();
  const icons = new Map<string, { hash: string; data: Buffer }>();

  const tokenOf = ({ name }: Player) => {
    const token = tokens.get(name) ?? randomBytes(18).toString('hex');
    tokens.set(name, token);
    return token;
  };
  const tell = (player: Player, a: string, fields: object = {}) =>
    player.send({ t: 'tf', a, tk: tokenOf(player), ...fields });
  const onlineOf = (uid: number) =>
    [...game.players.values()].find(({ name }) => name === people.get(uid)?.name);
  const user = ({ uid, name, av, vf }: Person) => ({ uid, name, av, vf });

  const offers = createOffers(game, network, tell, onlineOf);

  function postFor(viewer: Person, post: Post) {
    const { name, av, vf } = people.get(post.uid)!;
    const { id, uid, ts, n, caption, likes, comments } = post;
    return {
      id,
      uid,
      user: name,
      av,
      vf,
      ts,
      n,
      caption,
      likes: likes.size,
      liked: likes.has(viewer.uid),
      comments: comments.length,
      trade: offers.summary(post),
    };
  }

  /** What a player may see, the newest first. */
  const shownTo = (viewer: Person) =>
    [...posts.values()].filter(({ uid }) => mayFollow(viewer, people.get(uid)!)).reverse();

  function postOf(viewer: Person, id: unknown): Post {
    const post = posts.get(Number(id));
    if (!post || !mayFollow(viewer, people.get(post.uid)!)) throw new Refusal('This post is gone');
    return post;
  }

  function someone(id: unknown): Person {
    const person = people.get(Number(id));
    if (!person) throw new Refusal('Player not found');
    return person;
  }

  const unreadNews = (person: Person) => person.news.filter(({ rd }) => !rd).length;
  const unreadLetters = ({ uid, blocks }: Person) =>
    letters.filter(({ from, to, read }) => to === uid && !read && !blocks.has(from)).length;

  function inform(to: Person, from: Person, type: string, pid = 0, text = ''): void {
    if (to === from || to.blocks.has(from.uid)) return;
    to.news.unshift({ type, from: from.uid, pid, text, rd: 0, ts: now() });
    const online = onlineOf(to.uid);
    if (online) tell(online, 'nbadge', { n: unreadNews(to) });
  }

  function tellProfile(player: Player, viewer: Person, person: Person): void {
    const own = person === viewer;
    const blocked = viewer.blocks.has(person.uid);
    const locked = !mayFollow(viewer, person);
    const list = shownTo(viewer).filter(({ uid }) => uid === person.uid);
    const count = [...posts.values()].filter(({ uid }) => uid === person.uid).length;
    const followers = [...people.values()].filter(({ follows }) => follows.has(person.uid)).length;
    const profile = {
      ...user(person),
      bio: person.bio,
      me: own,
      followed: viewer.follows.has(person.uid),
      blocked,
      locked,
      pv: person.pv,
      posts: count,
      followers,
      following: person.follows.size,
    };
    tell(player, 'profile', {
      profile,
      posts: list.map((post) => postFor(viewer, post)),
      admin: player.admin,
    });
  }

  function threads(viewer: Person) {
    const rows = new Map<number, object>();
    for (const letter of letters.toReversed()) {
      if (letter.from !== viewer.uid && letter.to !== viewer.uid) continue;
      const mine = letter.from === viewer.uid;
      const other = people.get(mine ? letter.to : letter.from)!;
      if (rows.has(other.uid) || viewer.blocks.has(other.uid)) continue;
      const unread = letters.filter(
        ({ from, to, read }) => from === other.uid && to === viewer.uid && !read,
      ).length;
      const { text, ts } = letter;
      rows.set(other.uid, {
        uid: other.uid,
        user: other.name,
        av: other.av,
        vf: other.vf,
        text,
        mine,
        ts,
        unread,
      });
    }
    return [...rows.values()];
  }

  function pictureOf(message: Message): Buffer {
    const data = Buffer.from(textOf(message, 'data', MAX_PICTURE), 'base64');
    if (data[0] !== 0xff || data[1] !== 0xd8) throw new Refusal('This is no picture');
    return data;
  }

  const wishes: Readonly<Record<string, (player: Player, me: Person, message: Message) => void>> = {
    feed(player, me, { mode, before }) {
      const all = shownTo(me)
        .filter(({ id }) => !before || id < Number(before))
        .filter(({ uid }) => mode !== 'following' || me.follows.has(uid));
      const page = all.slice(0, PAGE).map((post) => postFor(me, post));
      tell(player, 'feed', { mode, before, more: all.length > PAGE, posts: page });
    },
    profile: (player, me, { uid }) => tellProfile(player, me, uid === undefined ? me : someone(uid)),
    find(player, me, message) {
      const q = textOf(message, 'q', 24);
      const list = [...people.values()]
        .filter((person) => person !== me && !person.blocks.has(me.uid))
        .filter(({ name }) => name.toLowerCase().includes(q.toLowerCase()))
        .sort((a, b) => b.seen - a.seen);
      tell(player, 'found', { q, list: list.slice(0, 20).map(user) });
    },
    notifs(player, me, { mark }) {
      const list = me.news.slice(0, 50).map(({ from, ...news }) => {
        const { uid, name, av, vf } = people.get(from)!;
        return { ...news, uid, user: name, av, vf };
      });
      if (mark) for (const news of me.news) news.rd = 1;
      tell(player, 'notifs', { list, unread: unreadNews(me) });
    },
    badges: (player, me) => tell(player, 'badges', { n: unreadNews(me), m: unreadLetters(me) }),
    dms: (player, me) => tell(player, 'dms', { list: threads(me), unread: unreadLetters(me) }),
    dm(player, me, { uid, before }) {
      const other = someone(uid);
      const all = letters.filter(
        ({ id, from, to }) =>
          (!before || id < Number(before)) &&
          ((from === me.uid && to === other.uid) || (from === other.uid && to === me.uid)),
      );
      for (const letter of all) if (letter.to === me.uid) letter.read = true;
      const list = all.slice(-30).map(({ id, from, text }) => ({ id, me: from === me.uid, text }));
      tell(player, 'dm', {
        uid,
        user: user(other),
        list,
        more: all.length > 30,
        unread: unreadLetters(me),
        before,
      });
    },
    dmread(player, me, { uid }) {
      for (const letter of letters) if (letter.from === uid && letter.to === me.uid) letter.read = true;
      tell(player, 'dmbadge', { n: unreadLetters(me) });
    },
    dmsend(player, me, message) {
      const other = someone(message.uid);
      const text = textOf(message, 'text', 300).trim();
      if (!text) throw new Nonsense('tf.text');
      if (other.blocks.has(me.uid) || me.blocks.has(other.uid))
        throw new Refusal('You cannot write to this player');
      const letter = { id: network.newId(), from: me.uid, to: other.uid, text, ts: now(), read: false };
      letters.push(letter);
      tell(player, 'dmsent', { uid: other.uid, m: { id: letter.id, me: true, text } });
      const online = onlineOf(other.uid);
      const m = { id: letter.id, me: false, text };
      if (online) tell(online, 'dmin', { uid: me.uid, m, n: unreadLetters(other), from: me.name });
    },
    blocks: (player, me) =>
      tell(player, 'blocks', { list: [...me.blocks].map((uid) => user(people.get(uid)!)) }),
    block(player, me, { uid, on }) {
      const other = someone(uid);
      if (on) me.blocks.add(other.uid);
      else me.blocks.delete(other.uid);
      if (on) {
        me.follows.delete(other.uid);
        other.follows.delete(me.uid);
      }
      tell(player, 'blocked', { uid, on: on ? 1 : 0 });
    },
    view(player, me, { id }) {
      const post = postOf(me, id);
      const comments = post.comments.map(({ uid, text, ts }) => {
        const { name, vf } = people.get(uid)!;
        return { uid, user: name, vf, text, ts };
      });
      tell(player, 'view', {
        post: postFor(me, post),
        mine: post.uid === me.uid,
        admin: player.admin,
        comments,
      });
    },
    like(player, me, { id }) {
      const { likes, uid } = postOf(me, id);
      const liked = !likes.delete(me.uid);
      if (liked) {
        likes.add(me.uid);
        inform(people.get(uid)!, me, 'like', Number(id));
      }
      tell(player, 'liked', { id, liked, likes: likes.size });
    },
    comment(player, me, message) {
      const post = postOf(me, message.id);
      const text = textOf(message, 'text', 140).trim();
      if (!text) throw new Nonsense('tf.text');
      post.comments.push({ uid: me.uid, text, ts: now() });
      const c = { uid: me.uid, user: me.name, vf: me.vf, text, ts: now() };
      tell(player, 'commented', { id: post.id, c, n: post.comments.length });
      inform(people.get(post.uid)!, me, 'comment', post.id, text);
    },
    follow(player, me, { uid }) {
      const other = someone(uid);
      const following = other !== me && !me.follows.delete(other.uid);
      if (following) {
        me.follows.add(other.uid);
        inform(other, me, 'follow');
      }
      const followers = [...people.values()].filter(({ follows }) => follows.has(other.uid)).length;
      tell(player, 'followed', { uid, following, followers });
    },
    verify(player, _, { uid, on }) {
      if (!player.admin) throw new Refusal('Only administrators give badges');
      const other = someone(uid);
      other.vf = on ? 1 : 0;
      tell(player, 'verified', { uid, vf: other.vf });
    },
    privacy(player, me, { on }) {
      me.pv = Boolean(on);
      tell(player, 'privacy', { pv: me.pv });
    },
    avatar(player, me, { id }) {
      if (id && posts.get(Number(id))?.uid !== me.uid) throw new Refusal('This is not your post');
      me.av = Number(id) || 0;
      tell(player, 'avatar', { uid: me.uid, av: me.av });
    },
    avatarimg(player, me, message) {
      const picture = pictureOf(message);
      me.av = network.newId();
      pictures.set(String(me.av), () => picture);
      tell(player, 'avatar', { uid: me.uid, av: me.av });
    },
    bio(player, me, message) {
      me.bio = textOf(message, 'bio', 120);
      tell(player, 'bio', { bio: me.bio });
    },
    postimg(player, _, message) {
      const i = wholeIn(message, 'i', 0, MAX_IMGS - 1);
      const shots = i === 0 ? [] : (uploads.get(player) ?? []);
      if (i !== shots.length) throw new Refusal('Pictures came out of order');
      uploads.set(player, [...shots, pictureOf(message)]);
      tell(player, 'imgok', { i });
    },
    post(player, me, message) {
      const shots = uploads.get(player) ?? [];
      if (shots.length !== wholeIn(message, 'n', 1, MAX_IMGS)) throw new Refusal('Some pictures are missing');
      const caption = textOf(message, 'caption', 140).trim();
      const offer = message.trade ? offers.take(player, me, message.trade) : undefined;
      const post = network.addPost(
        me,
        caption,
        shots.map((shot) => () => shot),
      );
      if (offer) offers.hang(offer, post);
      uploads.delete(player);
      tell(player, 'posted', { post: postFor(me, post) });
      for (const fan of people.values()) if (fan.follows.has(me.uid)) inform(fan, me, 'post', post.id);
    },
    del(player, me, { id }) {
      const post = postOf(me, id);
      if (post.uid !== me.uid && !player.admin) throw new Refusal('This is not your post');
      offers.withdraw(post);
      posts.delete(post.id);
      for (const person of people.values()) if (person.av === post.id) person.av = 0;
      tell(player, 'deleted', { id: post.id });
    },
    iconhave(player) {
      const list = Object.fromEntries([...icons].map(([code, { hash }]) => [code, hash]));
      tell(player, 'iconhave', { list });
    },
    iconput(player, _, message) {
      if (!player.admin) throw new Refusal('Only administrators send icons');
      const code = textOf(message, 'code', 40);
      icons.set(code, {
        hash: textOf(message, 'hash', 8),
        data: Buffer.from(textOf(message, 'data', 190_000), 'base64'),
      });
      tell(player, 'iconok');
    },
    ...offers.wishes,
  };

  return {
    // Others find him also if he has never opened the app.
    onJoin: ({ name }) => void personOf(name),
    messages: {
      tf(player, message) {
        const a = String(message.a);
        if (!Object.hasOwn(wishes, a)) throw new Nonsense(`tf.a ${a}`);
        const me = personOf(player.name);
        me.seen = now();
        try {
          wishes[a](player, me, message);
        } catch (error) {
          if (!(error instanceof Refusal)) throw error;
          tell(player, 'err', { msg: error.message });
        }
      },
    },
    onLeave: (player) => void uploads.delete(player),
    onRequest(request, response) {
      const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
      const found = /^\/tagfeed\/(img|icon)\/([\w.-]+)\.(jpg|png)$/.exec(pathname);
      if (!found) return false;
      // A token opens everything: the pages ask for what their players may see.
      const known = [...tokens.values()].includes(searchParams.get('k') ?? '');
      const [, kind, name] = found;
      const picture = kind === 'img' ? pictures.get(name) : icons.has(name) && (() => icons.get(name)!.data);
      if (!known || !picture) response.writeHead(known ? 404 : 403).end();
      else {
        Promise.resolve(picture()).then(
          (data) =>
            response
              .writeHead(200, {
                'content-type': kind === 'img' ? 'image/jpeg' : 'image/png',
                'content-length': data.length,
                'cache-control': 'private, max-age=3600',
              })
              .end(data),
          () => response.writeHead(500).end(),
        );
      }
      return true;
    },
  };
}
