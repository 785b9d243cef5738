/*
 * Checks how the local and the cloud snoozes are merged, both for a key they share and for a key
 * that one side alone holds.
 */
import { expect, test } from 'vitest';
import { mergeAttentionSnooze } from './snoozes';

const entry = (updatedAt: string, snoozedUntil: string) => ({ updatedAt, snoozedUntil });

// The second row ties on the edit, so the longer snooze wins; in the third 'never' is no date and
// counts as 1970.
test.each([
  ['local', entry('2026-03-02', '2026-04-01'), entry('2026-03-01', '2026-05-01')],
  ['cloud', entry('2026-03-01', '2026-04-01'), entry('2026-03-01', '2026-05-01')],
  ['cloud', entry('never', '2026-05-01'), entry('2026-03-01', '2026-04-01')],
])('the %s entry wins of %j and %j', (winner, local, cloud) => {
  expect(mergeAttentionSnooze({ both: local, here: local }, { both: cloud, there: cloud })).toEqual({
    both: winner === 'local' ? local : cloud,
    here: local,
    there: cloud,
  });
});
