/*
 * Keeps the accounts, posts, letters and pictures of the network in memory and fills them from
 * CAST at the start. First each cast member gets an account, then the posts follow from oldest to
 * newest, and last come likes and remarks among the cast. A post is stored together with functions
 * that deliver its pictures on request. The returned maps are the live ones, so callers change the
 * shared state directly.
 */
import { CAST, REMARKS } from './cast';
import { samplePicture } from './samplePicture';

export interface Person {
  uid: number;
  name: string;
  bio: string;
  vf: number;
  pv: boolean;
  /**
   * Id of a post, or 0 for none; cast members end up with their newest.
   */
  av: number;
  seen: number;
  follows: Set<number>;
  blocks: Set<number>;
  news: News[];
}

export interface News {
  type: string;
  from: number;
  pid: number;
  text: string;
  rd: number;
  ts: number;
}

export interface Post {
  id: number;
  uid: number;
  ts: number;
  caption: string;
  n: number;
  likes: Set<number>;
  comments: { uid: number; text: string; ts: number }[];
  /** Offer of items that hangs on the post. */
  offer?: number;
}

export interface Letter {
  id: number;
  from: number;
  to: number;
  text: string;
  ts: number;
  read: boolean;
}

export type Pictures = Map<string, () => Buffer | Promise<Buffer>>;

export const now = () => Math.floor(Date.now() / 1000);

/** Everybody with an account in the network, what they posted and wrote. */
export function createPeople() {
  const people = new Map<number, Person>();
  const posts = new Map<number, Post>();
  const letters: Letter[] = [];
  /** By the name in the address, without its ending. */
  const pictures: Pictures = new Map();
  let lastId = 0;

  function personOf(name: string): Person {
    // Names are compared exactly, and an unknown one gets a new account, so a mere lookup can add
    // a person.
    const known = [...people.values()].find((person) => person.name === name);
    if (known) return known;
    const uid = ++lastId;
    const person: Person = {
      uid,
      name,
      bio: '',
      vf: 0,
      pv: false,
      av: 0,
      seen: now(),
      follows: new Set(),
      blocks: new Set(),
      news: [],
    };
    people.set(uid, person);
    return person;
  }

  function addPost(
    person: Person,
    caption: string,
    shots: readonly (() => Buffer | Promise<Buffer>)[],
    ts = now(),
  ): Post {
    const post: Post = {
      id: ++lastId,
      uid: person.uid,
      ts,
      caption,
      n: shots.length,
      likes: new Set(),
      comments: [],
    };
    posts.set(post.id, post);
    // The first picture goes under the bare post id and later ones get a suffix: '13', '13_1',
    // '13_2'.
    shots.forEach((shot, i) => void pictures.set(i === 0 ? String(post.id) : `${post.id}_${i}`, shot));
    return post;
  }

  const pieces = CAST.flatMap(({ name, bio, verified, posts: shots }) => {
    const person = Object.assign(personOf(name), { bio, vf: verified ? 1 : 0 });
    return shots.map(([tag, caption, hours]) => ({ person, tag, caption, hours }));
  });
  // The oldest first: a later post has a higher id.
  for (const { person, tag, caption, hours } of pieces.sort((a, b) => b.hours - a.hours)) {
    // Nothing is drawn until the first request; later and simultaneous requests share the same
    // promise.
    let drawn: Promise<Buffer> | undefined;
    const shot = () => (drawn ??= samplePicture(tag, hours));
    person.av = addPost(person, caption, [shot], now() - hours * 3600).id;
  }
  const cast = [...people.values()];
  for (const post of posts.values()) {
    // A fixed rule instead of chance, so the same cast gets the same likes at each start. Post 13
    // by uid 12 is liked by 1, 4, 6, 9 and 11: for uid 4, (28 + 13) % 5 is 1.
    const fans = cast.filter(({ uid }) => uid !== post.uid && (uid * 7 + post.id) % 5 < 2);
    for (const { uid } of fans) post.likes.add(uid);
    fans.slice(0, 2).forEach(({ uid }, i) => {
      post.comments.push({
        uid,
        text: REMARKS[(uid + post.id) % REMARKS.length],
        ts: post.ts + 900 * (i + 1),
      });
    });
  }

  return {
    people,
    posts,
    letters,
    pictures,
    personOf,
    addPost,
    // Draws from the same counter as people and posts, so offers, lines and claims never share an
    // id with them.
    newId: () => ++lastId,
    /** Whether one may see what the other posts. */
    mayFollow: (viewer: Person, other: Person) =>
      viewer === other ||
      (!viewer.blocks.has(other.uid) &&
        !other.blocks.has(viewer.uid) &&
        (!other.pv || viewer.follows.has(other.uid))),
  };
}

export type People = ReturnType<typeof createPeople>;
