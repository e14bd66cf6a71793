import { isRecord, rowsOf } from '../../reading';
import { clamp, toNumber } from '../../sim/math';
import { MAX_IMGS } from './pictures';
import type {
  DmMessage,
  DmThreadRow,
  TagfeedComment,
  TagfeedNotification,
  TagfeedPost,
  TagfeedProfile,
  TagfeedUser,
} from './records';
import {
  type TradeClaim,
  type TradeLine,
  type TradeOffer,
  type TradeSummary,
  USUAL_FEES,
} from './trade/offers';

/** Reads a record of the server after a model: what is missing stands as it does there, a record in it is left out. */
function readAs<T extends object>(model: T): (value: unknown) => T {
  const fields = Object.entries(model);
  return (value) => {
    const row = isRecord(value) ? value : {};
    return Object.fromEntries(fields.map(([name, usual]) => [name, read(row[name], usual)])) as T;
  };
}

function read(value: unknown, usual: unknown): unknown {
  if (typeof usual === 'number') return toNumber(value, usual);
  if (typeof usual === 'boolean') return Boolean(value);
  if (typeof usual === 'object') return isRecord(value) ? readAs(usual!)(value) : undefined;
  return value == null ? usual : String(value);
}

const USER: TagfeedUser = { uid: 0, name: '', av: 0, vf: 0 };
/** Whoever stands beside his words. */
const AUTHOR = { uid: 0, user: '', av: 0, vf: 0, ts: 0 };
const SUMMARY: TradeSummary = { id: 0, st: '', mode: 'pack', price: 0, left: 0, min: 0 };

export const readUser = readAs(USER);
export const readProfile = readAs<TagfeedProfile>({
  ...USER,
  bio: '',
  me: false,
  followed: false,
  blocked: false,
  locked: false,
  pv: false,
  posts: 0,
  followers: 0,
  following: 0,
});
const readPlainPost = readAs<TagfeedPost>({
  ...AUTHOR,
  id: 0,
  n: 1,
  caption: '',
  likes: 0,
  liked: false,
  comments: 0,
  trade: SUMMARY,
});
export function readPost(value: unknown): TagfeedPost {
  const post = readPlainPost(value);
  return { ...post, n: clamp(Math.floor(post.n), 1, MAX_IMGS) };
}
export const readComment = readAs<TagfeedComment>({ uid: 0, user: '', vf: 0, text: '', ts: 0 });
export const readNews = readAs<TagfeedNotification>({ ...AUTHOR, type: '', pid: 0, text: '', rd: 0 });
export const readThreadRow = readAs<DmThreadRow>({ ...AUTHOR, text: '', mine: false, unread: 0 });
export const readMessage = readAs<DmMessage>({ id: 0, me: false, text: '' });

const ITEM = { id: 0, code: '', name: '', qty: 1, info: '', mid: 0 };
const readLine = readAs<TradeLine>({ ...ITEM, sold: 0, price: 0, q: { total: 0, buyerFee: 0 } });
const readOffer = readAs<Omit<TradeOffer, 'items'>>({
  id: 0,
  st: '',
  mine: false,
  exp: 0,
  mode: 'pack',
  q: { price: 0, buyerFee: 0, total: 0, net: 0 },
  fee: USUAL_FEES,
});

export const readClaim = readAs<TradeClaim>({ ...ITEM, reason: '' });
/** Null: there is no such offer. */
export const readTrade = (value: unknown): TradeOffer | null =>
  isRecord(value) ? { ...readOffer(value), items: rowsOf(value.items, readLine) } : null;
