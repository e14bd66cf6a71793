import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPresence, type Presence } from './presence';

let lines: string[];
let builderOpen: boolean;
let presence: Presence;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
  lines = [];
  vi.spyOn(console, 'log').mockImplementation((line) => lines.push(line));
  builderOpen = false;
  presence = createPresence({ playing: () => true, builderOpen: () => builderOpen });
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const states = () => lines.map((line) => JSON.parse(line.replace('@@muralyx:presence ', '')).state);

test('the shell reads one line for each change', () => {
  presence.setPresence('login');
  presence.setPresence('login');
  expect(lines).toEqual(['@@muralyx:presence {"state":"Connecting..."}']);
});

test('short pauses in spraying are not told, long ones are', () => {
  presence.setPresence('explore');
  for (const pause of [0, 19_000, 21_000]) {
    vi.advanceTimersByTime(pause);
    presence.zqPresenceSpray(false);
    presence.zqPresenceSpray(true);
  }
  expect(states()).toEqual(['Scouting Spots', 'In Action', 'Scouting Spots', 'In Action']);
});

test('the hideout and the builder hide what the hand does', () => {
  presence.setPresence('explore');
  presence.followRoom(true);
  presence.zqPresenceSpray(true);
  presence.followRoom(false);
  builderOpen = true;
  presence.setPresence('build');
  presence.followRoom(true);
  presence.zqPresenceSpray(true);
  expect(states()).toEqual(['Scouting Spots', 'Hideout', 'Scouting Spots', 'World Builder']);
});
