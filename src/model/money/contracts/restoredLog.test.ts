import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import type { ContractEvent } from '@/model/records/contract';
import { anEvent } from '@/model/testing/samples';
import { hasNetDeduction, sessionDeductedUnits } from './deductedUnits';
import { restoredLog } from './restoredLog';

const stamp = { now: '2026-04-01T09:00:00.000Z', newId: createId };
const charged = (event: Partial<ContractEvent>) => anEvent({ id: createId('ce'), sessionId: 'a', ...event });
const givenBack = { type: 'session_deduction_reversed' } as const;
const { sessionId, ...ofDeleted } = charged({ ...givenBack, deletedSessionId: 'a' });

test.each<[string, ContractEvent[], number]>([
  ['nothing', [], 0],
  ['the session was deleted', [ofDeleted], 2],
  ['the session was set back and held again', [charged(givenBack), charged({})], 2],
  ['the session became longer', [charged(givenBack), charged({ delta: 2 })], 4],
  ['another session was charged', [charged({ sessionId: 'b' })], 2],
])('a restored session is charged as in the backup: since then, %s', (_, later, added) => {
  const backup = [charged({})];
  const log = restoredLog(backup, [...backup, ...later], stamp);
  expect(log).toHaveLength(1 + added);
  expect([hasNetDeduction(log, 'a'), sessionDeductedUnits(log, 'a'), sessionDeductedUnits(log, 'b')]).toEqual([
    true,
    1,
    0,
  ]);
});
