/**
 * Players' paint is stored by face number. `npx tsx tools/faces.ts` writes the fingerprint of every
 * kind's numbered faces anew and names the kinds whose stored paint would move: a decision, never a
 * side effect.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { CATALOG_BY_KIND } from '../app/game/catalog/registry';
import { fingerprintFaces } from '../app/game/graffiti/faces';
import { createKindModels } from '../app/game/world/kindModels';
import { isCommand } from './steps';

export const FACES_FILE = resolve(import.meta.dirname, '../app/game/catalog/faces.json');

export type Fingerprints = Record<string, string>;

/** Fingerprint by model key; kinds built at their true length also stand in for half and double. */
export function faceFingerprints(): Fingerprints {
  const models = createKindModels({ catalog: CATALOG_BY_KIND });
  const found: Fingerprints = {};
  for (const kind of [...CATALOG_BY_KIND.keys()].sort()) {
    for (const ln of CATALOG_BY_KIND.get(kind)?.lenBuild ? [0.5, 1, 2] : [1]) {
      const { key, root } = models.model(kind, ln);
      found[key] = fingerprintFaces(root);
    }
  }
  return found;
}

export function readFingerprints(): Fingerprints {
  return JSON.parse(readFileSync(FACES_FILE, 'utf8'));
}

/** What differs: `new`, `gone`, or the old and the new fingerprint. */
export function changedFaces(before: Fingerprints, now: Fingerprints): Fingerprints {
  const changes: Fingerprints = {};
  for (const key of new Set([...Object.keys(before), ...Object.keys(now)])) {
    if (before[key] === now[key]) continue;
    changes[key] = !before[key] ? 'new' : !now[key] ? 'gone' : `${before[key]} -> ${now[key]}`;
  }
  return changes;
}

if (isCommand(import.meta.filename)) {
  let before: Fingerprints = {};
  try {
    before = readFingerprints();
  } catch {
    console.log('No readable file yet: every kind is new.');
  }
  const now = faceFingerprints();
  const changes = Object.entries(changedFaces(before, now));
  for (const [key, change] of changes) if (change !== 'new') console.log(`${key}: ${change}`);
  console.log(
    `${Object.keys(now).length} models, ${changes.filter(([, change]) => change === 'new').length} new`,
  );
  writeFileSync(FACES_FILE, `${JSON.stringify(now, null, 2)}\n`);
}
