import type { ComponentChild } from 'preact';
import type { TagfeedState } from '../state';
import type { TagfeedActs } from '../tagfeed';

/** Draws one page of the network. */
export type Screen = (state: TagfeedState, acts: TagfeedActs) => ComponentChild;

export const avatarOf = (acts: TagfeedActs, av: number) => (av > 0 ? acts.imgOf(av) : undefined);
