/*
 * Checks withKeptRecords, which merges a backup with the current state so that some of what has
 * happened since is not undone. The tests go from records that the backup lacks, to records that
 * both sides have in different versions, to sessions that compete for an hour. Each builds the two
 * states from samples and compares ids or chosen fields of the result.
 */
import { expect, test } from 'vitest';
import {
  aBookingRequest,
  aClient,
  aContract,
  aGrant,
  anEvent,
  anExecution,
  anExercise,
  aPayment,
  aProgram,
  aService,
  aSession,
  aSet,
  aState,
  aVariant,
} from '@/model/testing/samples';
import { withKeptRecords } from './keptRecords';

test('a package sold after the backup stays with its money, its sessions and whoever trained on it', () => {
  // `taken back` is gone from the current state, which still has its client, and doesn't return.
  // `old` belongs to a client whom the current state doesn't have, and stays.
  const backup = aState({
    clients: [aClient({ id: 'known' })],
    payments: [aPayment({ id: 'taken back', clientId: 'known' }), aPayment({ id: 'old', clientId: 'other' })],
  });
  const [sold, draft] = ['sold', 'draft'].map((id) =>
    aContract({ id, clientId: 'known', serviceVariantId: 'variant' }),
  );
  // Neither `refund` nor `unrelated` names a contract. The first, a refund to a client of the
  // backup, comes over; the second, a payment of `stranger`, doesn't.
  const current = aState({
    clients: ['known', 'ward', 'stranger'].map((id) => aClient({ id, payerClientId: 'known' })),
    services: [aService({ id: 'service' }), aService({ id: 'unsold' })],
    serviceVariants: [aVariant({ id: 'variant', serviceId: 'service' })],
    activeContracts: [sold, draft].flatMap((contract) => contract ?? []),
    contractEvents: [anEvent({ id: 'event', contractId: 'sold', type: 'contract_activated' })],
    payments: [
      aPayment({ id: 'paid', clientId: 'known', contractId: 'sold' }),
      aPayment({ id: 'refund', clientId: 'known', contractId: null, kind: 'refund' }),
      aPayment({ id: 'unrelated', clientId: 'stranger', contractId: null }),
    ],
    programs: ['followed', 'other'].map((id) => aProgram({ id })),
    sessions: [
      aSession({ id: 'held', clientId: 'ward', contractId: 'sold', programId: 'followed' }),
      aSession({ id: 'free', clientId: 'known' }),
      aSession({ id: 'trial', clientId: 'stranger' }),
    ],
    exercises: ['lift', 'unused'].map((id) => anExercise({ id })),
    workoutSets: [aSet({ id: 'set', sessionId: 'held', exerciseId: 'lift' })],
  });

  const restored = withKeptRecords(backup, current);
  const idsOf = (records: readonly { readonly id: string }[] = []) => records.map(({ id }) => id);
  expect({
    clients: idsOf(restored.clients),
    services: idsOf(restored.services),
    variants: idsOf(restored.serviceVariants),
    packages: idsOf(restored.activeContracts),
    events: idsOf(restored.contractEvents),
    payments: idsOf(restored.payments),
    programs: idsOf(restored.programs),
    sessions: idsOf(restored.sessions),
    exercises: idsOf(restored.exercises.filter(({ source }) => source !== 'builtin')),
    sets: idsOf(restored.workoutSets),
  }).toEqual({
    clients: ['known', 'ward'],
    services: ['service'],
    variants: ['variant'],
    packages: ['sold'],
    events: ['event'],
    payments: ['old', 'paid', 'refund'],
    programs: ['followed'],
    sessions: ['held'],
    exercises: ['lift'],
    sets: ['set'],
  });
  // With no event nothing is merged, and the very backup object comes back, `taken back` included.
  expect(withKeptRecords(backup, { ...current, contractEvents: [] })).toBe(backup);
});

test('what the backup knows from before it was charged to the package, or paid for it, stays as it is now', () => {
  const clientId = 'known';
  // Both are planned in the backup. In the current state only `held` is still charged to the
  // package, so it alone should come out as it is now.
  const [held, undone] = ['held', 'undone'].map((id) => aSession({ id, clientId, status: 'planned' }));
  const payment = aPayment({ id: 'advance', clientId, contractId: null });
  const gift = aGrant({ id: 'gift', clientId, contractId: null });
  const backup = aState({
    clients: [aClient({ id: clientId })],
    sessions: [held, undone].flatMap((session) => session ?? []),
    exerciseExecutions: [anExecution({ id: 'planned', sessionId: 'held' })],
    payments: [payment],
    rewardGrants: [gift],
  });
  // The type is part of the id because `undone` gets two events, a charge and its reversal.
  const charge = (sessionId: string, type: 'session_deducted' | 'session_deduction_reversed') =>
    anEvent({ id: `${type} ${sessionId}`, contractId: 'sold', sessionId, type });
  // The package is unknown to the backup, and has charges here but no activation event.
  const current = aState({
    ...backup,
    sessions: [
      aSession({ id: 'held', clientId, contractId: 'sold', status: 'done' }),
      aSession({ id: 'undone', clientId, status: 'cancelled' }),
    ],
    exerciseExecutions: [anExecution({ id: 'done', sessionId: 'held' })],
    workoutSets: [aSet({ id: 'set', sessionId: 'held' })],
    sessionExerciseOrders: { held: ['execution:done'] },
    activeContracts: [aContract({ id: 'sold', clientId })],
    contractEvents: [
      charge('held', 'session_deducted'),
      charge('undone', 'session_deducted'),
      charge('undone', 'session_deduction_reversed'),
    ],
    payments: [{ ...payment, contractId: 'sold' }],
    rewardGrants: [{ ...gift, contractId: 'sold' }],
  });

  const { sessions, ...restored } = withKeptRecords(backup, current);
  // The charge of `undone` was reversed, so the backup's `planned` wins over the current
  // `cancelled`.
  expect(new Map(sessions?.map(({ id, status }) => [id, status]))).toEqual(
    new Map([
      ['held', 'done'],
      ['undone', 'planned'],
    ]),
  );
  const { exerciseExecutions, workoutSets, sessionExerciseOrders, payments, rewardGrants } = current;
  // toMatchObject wants arrays of equal length, so the backup's execution `planned` must be gone,
  // not merely joined by `done`.
  expect(restored).toMatchObject({ exerciseExecutions, workoutSets, sessionExerciseOrders, payments, rewardGrants });
});

test('an hour that a client was given after the backup is his alone', () => {
  // Session and client share the id, so each session has a client of its own and the hours are all
  // that can clash.
  const at = (id: string, time: string, fields = {}) =>
    aSession({ id, clientId: id, date: '2026-03-10', time, status: 'planned', ...fields });
  const clients = ['cancelled', 'moved', 'pushed', 'deleted', 'beside', 'free', 'booked'].map((id) => aClient({ id }));
  const backup = aState({
    clients,
    sessions: [
      ...[at('cancelled', '10:30'), at('moved', '10:00'), at('pushed', '12:00'), at('deleted', '10:00')],
      ...[at('beside', '10:00'), at('free', '15:00')],
    ],
  });
  // `booked` now has 10:00, so `moved`, `deleted` and `cancelled` can't go back to 10:00 or 10:30.
  // `moved` therefore keeps 12:00, which in turn leaves `pushed` at 14:00 instead of its old
  // 12:00. Nobody has taken 15:00, so `free` is planned again.
  const current = aState({
    clients,
    sessions: [
      ...[at('cancelled', '10:30', { status: 'cancelled' }), at('moved', '12:00'), at('pushed', '14:00')],
      ...[at('beside', '10:00'), at('free', '15:00', { status: 'cancelled' }), at('booked', '10:00')],
    ],
    bookingRequests: [aBookingRequest({ id: 'request', clientId: 'booked', status: 'confirmed', sessionId: 'booked' })],
  });

  const { sessions } = withKeptRecords(backup, current);
  // `deleted` must be missing here. `beside` shares 10:00 with `booked` just as in the current
  // state, and stays planned. Sorting the lines frees the check from the order of the sessions.
  expect(sessions.map(({ id, time, status }) => `${id} ${time} ${status}`).sort()).toEqual([
    'beside 10:00 planned',
    'booked 10:00 planned',
    'cancelled 10:30 cancelled',
    'free 15:00 planned',
    'moved 12:00 planned',
    'pushed 14:00 planned',
  ]);
});
