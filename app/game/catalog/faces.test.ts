import { expect, test } from 'vitest';
import { changedFaces, faceFingerprints, readFingerprints } from '../../../tools/faces';

// A failure here means that paint of players would move to other walls. If that is wanted, or a kind is
// new, `npx tsx tools/faces.ts` writes the file anew.
test('stored paint stays on its faces', () => {
  expect(changedFaces(readFingerprints(), faceFingerprints())).toEqual({});
}, 60_000);
