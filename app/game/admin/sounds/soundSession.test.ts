/*
 * Tests the editing session against a real SoundManager and a pretended server. The server has two
 * voices that the tests play by hand in varying order: broadcast() for the news that goes to
 * everybody, and session.hear() for the answer to the one who saved. The map stored holds the
 * server's state and has to be changed before broadcast() is called. Each test starts with a
 * fresh, opened session.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { CATALOG, type SoundEntry } from '../../audio/catalog';
import { SoundManager } from '../../audio/SoundManager';
import type { Message } from '../../wire';
import { createSoundSession } from './soundSession';

let typed: string;
// Vitest moves this call above the imports. The factory may still name typed, because it is read
// only when a prompt is opened. Questions are answered with yes, so leaving a changed sound goes
// through.
vi.mock('../dialog', () => ({
  uiConfirm: async () => true,
  uiPrompt: async () => typed,
  uiAlert: async () => true,
}));

let stored: Map<string, SoundEntry>;
let sent: Message[];
let Sound: SoundManager;
let session: ReturnType<typeof createSoundSession>;
let told: string[];

/** What everybody is told after a save or a reset. */
function broadcast() {
  // The overrides go in first, so that the session finds the new entries in the SoundManager when
  // it is told.
  Sound.applyOverrides(stored);
  session.onSoundsChanged();
}

beforeEach(() => {
  stored = new Map();
  sent = [];
  told = [];
  Sound = new SoundManager();
  session = createSoundSession({
    ...{ Sound, builtin: CATALOG, getServerSounds: () => stored },
    ...{ redraw() {}, onOpened() {} },
    // Empty texts are dropped, so told holds only notices with words in them.
    note: (text) => void (text && told.push(text)),
    // push returns the new length, which is at least 1, so each message counts as sent.
    send: (message) => sent.push(message) > 0,
  });
  session.begin();
});

test('only what was sent counts as saved', async () => {
  await session.select('rain');
  session.change({ volume: 0.2 });
  session.save();
  // Changed while the answer is still due. It confirms 0.2, so 0.3 has to stay unsaved and
  // audible.
  session.change({ volume: 0.3 });
  stored.set('rain', { ...CATALOG.get('rain'), volume: 0.2 });
  broadcast();
  session.hear({ t: 'snd', a: 'saved', id: 'rain' });
  expect([session.dirty, session.def.volume, Sound.getDef('rain')?.volume]).toEqual([true, 0.3, 0.3]);
  // Leaving the sound discards the 0.3, and rain goes back to the 0.2 that the server holds.
  await session.select('wind');
  expect([session.dirty, Sound.getDef('rain')?.volume]).toEqual([false, 0.2]);
});

test('an answer that comes after the panel was closed and opened again is for no other sound', async () => {
  await session.select('rain');
  session.change({ volume: 0.2 });
  session.save();
  session.end();
  session.begin();
  // Closing and opening does not end the wait for the answer.
  expect(session.busy).toBe(true);
  session.hear({ t: 'snd', a: 'saved', id: 'rain' });
  await session.select('wind');
  session.change({ volume: 0.3 });
  session.save();
  // A second answer for rain arrives while wind is being saved; it must end neither the wait nor
  // the unsaved state of wind.
  session.hear({ t: 'snd', a: 'saved', id: 'rain' });
  expect([session.busy, session.dirty]).toEqual([true, true]);
  session.hear({ t: 'snd', a: 'saved', id: 'wind' });
  expect([session.busy, session.dirty]).toEqual([false, false]);
});

test.each(['before', 'after'])(
  'a reset takes later changes along when all are told %s the answer',
  async (when) => {
    stored.set('rain', { ...CATALOG.get('rain'), volume: 0.2 });
    broadcast();
    await session.select('rain');
    session.change({ volume: 0.9 });
    await session.reset();
    const tellAll = () => {
      stored.clear();
      broadcast();
    };
    // The news and the answer may come in either order, and both must end at the catalog's volume
    // of 0.5, with neither the stored 0.2 nor the unsaved 0.9 left.
    if (when === 'before') tellAll();
    session.hear({ t: 'snd', a: 'saved', id: 'rain', reset: true });
    if (when === 'after') tellAll();
    expect([session.dirty, session.def.volume, Sound.getDef('rain')?.volume]).toEqual([false, 0.5, 0.5]);
  },
);

test('a new sound is unsaved from the start, and nothing is left of it once it is deleted', async () => {
  // The id is made from the name: lower case, then ü becomes ue, which gives tuer.
  typed = 'Tür';
  await session.create();
  expect([session.id, session.dirty, session.isNew('tuer')]).toEqual(['tuer', true, true]);
  session.save();
  stored.set('tuer', session.def);
  broadcast();
  session.hear({ t: 'snd', a: 'saved', id: 'tuer' });
  expect([session.dirty, session.isNew('tuer'), session.isStored('tuer')]).toEqual([false, false, true]);

  session.change({ volume: 0.1 });
  await session.reset();
  stored.clear();
  broadcast();
  session.hear({ t: 'snd', a: 'saved', id: 'tuer', reset: true });
  // No built-in entry stands behind this id, so after the reset there is nothing to fall back on
  // and the choice is empty.
  expect([session.id, session.ids().includes('tuer'), Sound.getDef('tuer')]).toEqual([
    null,
    false,
    undefined,
  ]);
});

test('whoever is still writing is told what others have made of the entry, but not of his own saves', async () => {
  const save = (id: string, volume: number) => {
    stored.set(id, { file: 'sounds/door.ogg', volume });
    broadcast();
  };
  save('door', 0.5);
  await session.select('door');
  // The first round brings the news before the answer, the second after it. The change to 0.3
  // keeps the entry unsaved throughout, the state in which a foreign save would be reported.
  for (const volume of [0.2, 0.4]) {
    session.change({ volume });
    session.save();
    session.change({ volume: 0.3 });
    if (volume === 0.2) save('door', volume);
    session.hear({ t: 'snd', a: 'saved', id: 'door' });
    if (volume === 0.4) save('door', volume);
    save('other', 0.5);
  }
  expect(told.filter((text) => !text.startsWith('Gespeichert'))).toEqual([]);

  // A value that this session never sent: it is reported, but the 0.3 being worked on stays.
  save('door', 0.9);
  expect([told.at(-1), session.def.volume]).toEqual([expect.stringContaining('anderswo gespeichert'), 0.3]);
  session.save();
  session.hear({ t: 'snd', a: 'saved', id: 'door' });
  save('door', 0.3);
  expect(told.at(-1)).toContain('Gespeichert');
  // Nothing is unsaved now, so the foreign value is taken over and not just reported.
  save('door', 0.7);
  expect([told.at(-1), session.def.volume]).toEqual([expect.stringContaining('neuen Stand'), 0.7]);
  session.change({ volume: 0.3 });
  // Taken while the server holds 0.7; the later resume meets 0.1 and has to report the difference.
  const work = session.unsaved();
  stored.delete('door');
  broadcast();
  expect(told.at(-1)).toContain('gelöscht');
  // Deleted by others, the entry lives on as a new, unsaved sound, so the work is not lost.
  expect([session.isNew('door'), session.ids().includes('door')]).toEqual([true, true]);

  save('door', 0.1);
  session.end();
  told = [];
  session.resume(work);
  expect(told).toEqual([expect.stringContaining('anderswo gespeichert')]);
});

test('work that a lost connection cut off goes on where it was', async () => {
  const work = { id: 'rain', def: { volume: 0.1 } };
  session.resume(work);
  // The work names only a volume; loop comes from the catalog entry beneath it.
  expect([session.id, session.dirty, session.def.volume, session.def.loop]).toEqual([
    'rain',
    true,
    0.1,
    true,
  ]);
  // Saved in the moment in which the connection was lost.
  stored.set('rain', { ...CATALOG.get('rain'), ...work.def });
  session.resume({ ...work, start: '' });
  expect([session.dirty, told]).toEqual([false, [expect.stringContaining('ist gespeichert')]]);
  stored.clear();
  session.resume(work);
  // Closing throws the resumed work away, and rain sounds with the catalog's 0.5 again.
  session.end();
  expect([session.id, session.dirty, Sound.getDef('rain')?.volume]).toEqual([null, false, 0.5]);
});
