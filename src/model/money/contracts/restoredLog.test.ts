/*
 * Checks that replacing the books by a backup leaves a log that reads as the backup did, although
 * events written since are kept. Charges are undone by opposite events, and other changes of a
 * package by one event that names them. The first table counts what is appended and the units that
 * remain charged; the second replays the package, reconciles it on several days and restores back
 * and forth between two copies.
 */
import { expect, test } from 'vitest';
import { createId } from '@/core/ids/createId';
import type { Contract, ContractEvent } from '@/model/records/contract';
import { aContract, anEvent } from '@/model/testing/samples';
import { applyContractEvent } from './applyContractEvent';
import { eventsOfContract, hasNetDeduction, sessionDeductedUnits } from './deductedUnits';
import { leaveReasonText } from './leaveDays';
import { reconcileMergedLog } from './mergedLog';
import { restoredLog } from './restoredLog';

const stamp = { now: '2026-04-01T09:00:00.000Z', newId: createId };
const charged = (event: Partial<ContractEvent>) => anEvent({ id: createId('ce'), sessionId: 'a', ...event });
const givenBack = { type: 'session_deduction_reversed' } as const;
/**
 * Once its session is deleted, an event names it by deletedSessionId alone, so sessionId is taken
 * out here.
 */
const { sessionId, ...ofDeleted } = charged({ ...givenBack, deletedSessionId: 'a' });

// The number is how many events follow the backup: the later ones and their counter events. A
// reversal and an equal charge cancel out and need none, so 2. With a charge of 2 units the signs
// still add up to 0 but the units to 1, so both events are countered: 2 + 2 = 4.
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
  // Session 'a' must keep the 1 unit of the backup, and 'b', unknown to it, must end with none.
  expect([hasNetDeduction(log, 'a'), sessionDeductedUnits(log, 'a'), sessionDeductedUnits(log, 'b')]).toEqual([
    true,
    1,
    0,
  ]);
});

const SOLD = anEvent({ id: 'sold', type: 'contract_activated' });
const PAUSED = change('contract_paused', '03-10');
const CLOSED = expired('04-05');
const LEAVE = { delta: 5, reason: leaveReasonText({ startDate: '2026-03-20', endDate: '2026-03-24' }) };

function change(type: ContractEvent['type'], day: string, details: Partial<ContractEvent> = {}): ContractEvent {
  return anEvent({ id: createId('ce'), type, createdAt: `2026-${day}T09:00:00Z`, ...details });
}

/**
 * The date in the reason is read back when logs are merged, to tell which expiry date the closing
 * device knew. No days of grace are named, which counts as 0.
 */
function expired(day: string): ContractEvent {
  const reason = 'Срок пакета истёк 2026-03-31. Занятий сгорело: 7.';
  return change('contract_completed', day, { completionReason: 'expired', reason });
}

test.each<[string, ContractEvent[], ContractEvent[]]>([
  ['cancelled', [SOLD], [change('contract_cancelled', '03-15', { delta: 3 })]],
  ['paused', [SOLD], [change('contract_paused', '03-15')]],
  ['completed', [SOLD], [change('contract_completed', '03-15', { completionReason: 'manual' })]],
  ['resumed', [SOLD, PAUSED], [change('contract_resumed', '03-15', { delta: 5 })]],
  ['prolonged', [SOLD], [change('contract_expiry_extended', '03-15', { delta: 14 })]],
  ['prolonged for a leave', [SOLD], [change('contract_expiry_extended', '03-15', LEAVE)]],
  [
    'opened again',
    [SOLD, CLOSED],
    [change('contract_reactivated', '04-15'), change('contract_expiry_extended', '04-15', { delta: 29 })],
  ],
  ['given another partner', [SOLD], [change('contract_pair_member_changed', '03-15', { pairClientId: 'c3' })]],
])('a package that was %s after the backup is as in the backup, and stays so', (_, backup, later) => {
  const whenCopied = aContract({ expiryDays: 30, pairClientId: 'c2' });
  // The package is replayed from the events of the backup, so its fields agree with that log
  // before anything is reconciled.
  const restored = backup.reduce<Contract>((contract, event) => applyContractEvent(contract, event), whenCopied);
  // Expects the very same array on three days running: a load must find nothing to correct,
  // neither at once nor as the days pass.
  const starts = (contract: Contract, contractEvents: readonly ContractEvent[]) => {
    const books = { sessions: [], payments: [], activeContracts: [contract], contractEvents };
    for (const now of ['2026-05-02', '2026-05-03', '2026-05-04']) {
      expect(reconcileMergedLog(books, `${now}T09:00:00Z`).activeContracts).toBe(books.activeContracts);
    }
  };

  const log = restoredLog(backup, [...backup, ...later], stamp);
  starts(restored, log);
  // The raw log still holds the later events and the one that takes them back, but a reader of the
  // package must see neither.
  expect(eventsOfContract(log, restored.id)).toEqual(backup);
  const closing = expired('05-01');
  // A closing written after the restore must stand. If a prolongation that was taken back still
  // counted, the closing would look premature and the package would be opened again. Paused and
  // completed packages have no such closing to test.
  if (restored.status === 'active') starts(applyContractEvent(restored, closing), [...log, closing]);

  // A copy that was made after the change brings it back, and the first one takes it back once more.
  const latest = restoredLog([...backup, ...later], log, stamp);
  // Here the event that took the changes back is itself taken back, so the changes count again.
  expect(eventsOfContract(latest, restored.id)).toEqual([...backup, ...later]);
  // Now both earlier events of that kind are named too, along with the changes, and the backup
  // alone is left.
  expect(eventsOfContract(restoredLog(backup, latest, stamp), restored.id)).toEqual(backup);
});
