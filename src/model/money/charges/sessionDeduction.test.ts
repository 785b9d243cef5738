import { describe, expect, test } from 'vitest';
import type { SessionCharge } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { aClient, aContract, anEvent, aSession, aStamp, aState } from '@/model/testing/samples';
import { computeSessionDeduction, reverseAndRededuct } from './sessionDeduction';

const rules = (...enabledClauses: string[]) => ({ regulation: { ...aState().regulation, enabledClauses } });
const books = (fields: Partial<AppState> = {}) => aState({ activeContracts: [aContract()], ...rules(), ...fields });
const bound = (fields: Partial<Session> = {}) => aSession({ status: 'done', contractId: 'ac1', ...fields });
const charged = { contractEvents: [anEvent({ sessionId: 'se1' })] };
const late = { contractEvents: [anEvent({ sessionId: 'se1', reason: 'late_cancellation' })] };

/** «+1 ac1 se1» gives a unit back, «-1.5 ac1 se1» takes one and a half. */
function moves({ contractReversal, contractDeduction, partnerDeduction }: SessionCharge): string[] {
  return [contractReversal, contractDeduction, partnerDeduction].flatMap((event) => {
    if (!event) return [];
    const units = `${event.type === 'session_deducted' ? '-' : '+'}${event.delta ?? 1}`;
    return [units, event.contractId, event.sessionId, event.reason].join(' ').trim();
  });
}

test('a held session is bound to its package and charged by its length', () => {
  const stamp = aStamp();
  const held = aSession({ status: 'done', durationHours: 1.5 });
  expect(computeSessionDeduction(held, books({ sessions: [aSession()] }), stamp)).toStrictEqual({
    enrichedSession: { ...held, contractId: 'ac1' },
    contractDeduction: anEvent({ id: 'ce-1', sessionId: 'se1', delta: 1.5, createdAt: stamp.now }),
  });
});

test.each<[string, Session['status'], Partial<Session>, Partial<AppState>, string[]]>([
  ['saved again', 'done', {}, charged, []],
  ['set back to planned', 'done', { status: 'planned' }, charged, ['+1 ac1 se1']],
  ['held alone', 'planned', { status: 'solo' }, {}, []],
  ['held without a package', 'planned', { contractId: null }, {}, []],
  ['from a notebook', 'planned', { fromNotebook: true }, {}, []],
  ['from a former coach', 'planned', { fromPastCoach: true }, {}, []],
  ['missed', 'planned', { status: 'no_show' }, {}, []],
  ['missed under the clause', 'planned', { status: 'no_show' }, rules('no_show'), ['-1 ac1 se1']],
  [
    'a charged no-show cancelled after the clause went off',
    'no_show',
    { status: 'cancelled' },
    charged,
    ['+1 ac1 se1'],
  ],
  ['a free no-show corrected to held after the clause came on', 'no_show', {}, rules('no_show'), ['-1 ac1 se1']],
  ['a free no-show edited after the clause came on', 'no_show', { status: 'no_show' }, rules('no_show'), []],
  ['made longer', 'done', { durationHours: 2 }, charged, ['+1 ac1 se1', '-2 ac1 se1']],
  [
    'made longer on a paused package',
    'done',
    { durationHours: 2 },
    { ...charged, activeContracts: [aContract({ status: 'paused' })] },
    [],
  ],
  [
    'a late cancellation made longer',
    'cancelled',
    { status: 'cancelled', durationHours: 1.5 },
    late,
    ['+1 ac1 se1', '-1.5 ac1 se1 late_cancellation'],
  ],
  [
    'undone while its charge stands on another package',
    'done',
    { status: 'planned' },
    { contractEvents: [anEvent({ sessionId: 'se1', contractId: 'old' })] },
    ['+1 old se1'],
  ],
])('%s', (_, status, next, state, expected) => {
  const before = books({ sessions: [bound({ status })], ...state });
  expect(moves(computeSessionDeduction(bound(next), before, aStamp()))).toEqual(expected);
});

test.each<[Session['status'], Partial<AppState>, boolean | undefined, string[]]>([
  ['planned', {}, true, ['-1 ac1 se1 late_cancellation']],
  ['planned', {}, undefined, []],
  ['done', charged, undefined, ['+1 ac1 se1']],
  ['cancelled', late, undefined, []],
  ['cancelled', late, false, ['+1 ac1 se1']],
])('cancelling a session that was %s (case %#)', (status, state, answer, expected) => {
  const before = books({ sessions: [bound({ status })], ...state });
  expect(moves(computeSessionDeduction(bound({ status: 'cancelled' }), before, aStamp(), answer))).toEqual(expected);
});

const FIRST_BURNT_DAY = '2026-03-14';
const untilTheTenth = { expiryDate: '2026-03-10' };
const grace = { regulation: { ...rules('package_expiry_grace', 'no_show').regulation, packageExpiryGraceDays: 3 } };

test.each<[string, Partial<Session>, Partial<AppState>, string | undefined]>([
  ['held on its last day', { date: '2026-03-13' }, {}, 'ac1'],
  ['held on the day on which it burns', {}, {}, undefined],
  ['chosen by hand', { contractId: 'ac1' }, {}, undefined],
  ['missed', { status: 'no_show' }, {}, undefined],
  ['cancelled late', { status: 'cancelled' }, {}, undefined],
  ['beside a new one', {}, { activeContracts: [aContract(untilTheTenth), aContract({ id: 'ac2' })] }, 'ac2'],
  [
    'beside a pair package',
    { contractId: 'ac1' },
    { activeContracts: [aContract(untilTheTenth), aContract({ id: 'ac2', clientId: 'c2', pairClientId: 'c1' })] },
    undefined,
  ],
  [
    'beside a used-up one',
    { contractId: 'ac1' },
    { activeContracts: [aContract(untilTheTenth), aContract({ id: 'ac2', sessionsLeft: 0 })] },
    undefined,
  ],
  [
    'beside one of another kind that has ended, too',
    {},
    { activeContracts: [aContract(untilTheTenth), aContract({ ...untilTheTenth, id: 'ac2', pairClientId: 'c2' })] },
    undefined,
  ],
  [
    'planned on the one before it, which is closed',
    { contractId: 'old' },
    { activeContracts: [aContract({ id: 'old', status: 'completed' }), aContract(untilTheTenth)] },
    undefined,
  ],
  ['prolonged since', {}, { activeContracts: [aContract({ expiryDate: FIRST_BURNT_DAY })] }, 'ac1'],
  ['under rules without the clause', {}, rules('no_show'), 'ac1'],
])('a package that has ended and is still open, and a session %s', (_, fields, state, chargedTo) => {
  const before = books({ activeContracts: [aContract(untilTheTenth)], ...grace, ...state });
  const session = aSession({ date: FIRST_BURNT_DAY, status: 'done', ...fields });
  const { enrichedSession, contractDeduction, selectionRequired } = computeSessionDeduction(
    session,
    { ...before, sessions: [{ ...session, status: 'planned' }] },
    aStamp(),
    session.status === 'cancelled' || undefined,
  );
  expect([enrichedSession.contractId, contractDeduction?.contractId]).toEqual([chargedTo, chargedTo]);
  expect(selectionRequired).toBeUndefined();
});

test.each<[string, Partial<Contract>[], string | null | undefined, boolean]>([
  ['waits without another', [], undefined, false],
  ['waits beside a paused one', [{ id: 'ac2', status: 'paused' }], undefined, false],
  ['goes to the next one', [{ id: 'ac2' }], 'ac2', false],
  ['asks the coach beside one of another kind', [{ id: 'ac2', pairClientId: 'c2' }], 'ac1', true],
])('a session held on a package that is closed %s', (_, others, contractId, asks) => {
  const activeContracts = [aContract({ status: 'completed' }), ...others.map(aContract)];
  const planned = bound({ status: 'planned' });
  const result = computeSessionDeduction(bound(), books({ activeContracts, sessions: [planned] }), aStamp());
  expect([result.enrichedSession.contractId, result.selectionRequired === true]).toEqual([contractId, asks]);
});

test('a session is not charged twice, and not at all while the package is in doubt', () => {
  const twice = computeSessionDeduction(bound(), books({ sessions: [aSession()], ...charged }), aStamp());
  expect(twice).toEqual({ enrichedSession: bound(), duplicateDeduction: true });
  const inDoubt = books({ activeContracts: [aContract(), aContract({ id: 'ac2' })] });
  expect(computeSessionDeduction(aSession({ status: 'done' }), inDoubt, aStamp())).toEqual({
    enrichedSession: aSession(),
    selectionRequired: true,
  });
});

test("a ward's no-show follows his payer's rules", () => {
  const before = books({
    clients: [aClient(), aClient({ id: 'son', payerClientId: 'c1' })],
    clientPolicyOverrides: [{ clientId: 'c1', overriddenAt: '', enabledClauses: ['no_show'] }],
  });
  const missed = aSession({ clientId: 'son', status: 'no_show' });
  expect(moves(computeSessionDeduction(missed, before, aStamp()))).toEqual(['-1 ac1 se1']);
});

test.each<[string, Partial<Client>, Partial<Contract>[], string | undefined, string[]]>([
  ['still pays', { payerClientId: 'c1' }, [{}], 'ac1', ['-1 ac1 se1']],
  ['no longer pays', {}, [{}, { id: 'his', clientId: 'son' }], 'his', ['-1 his se1']],
  ['no longer pays, and he has no package', {}, [{}], undefined, []],
  ['no longer pays and has a pair package', {}, [{ pairClientId: 'friend' }], undefined, []],
  [
    'has handed over to another payer',
    { payerClientId: 'father' },
    [{ status: 'completed' }, { id: 'next' }, { id: 'new', clientId: 'father' }],
    'new',
    ['-1 new se1'],
  ],
])('a session planned on the package of a payer who %s', (_, fields, contracts, contractId, expected) => {
  const planned = bound({ clientId: 'son', status: 'planned' });
  const before = books({
    clients: [aClient(), aClient({ id: 'father' }), aClient({ id: 'son', ...fields })],
    activeContracts: contracts.map(aContract),
    sessions: [planned],
  });
  const result = computeSessionDeduction({ ...planned, status: 'done' }, before, aStamp());
  expect([result.enrichedSession.contractId, moves(result)]).toEqual([contractId, expected]);
});

describe('a held session handed to another client', () => {
  const handOver = (next: Session, ...ids: string[]) => {
    const activeContracts = [aContract(), ...ids.map((id) => aContract({ id, clientId: 'c2' }))];
    return computeSessionDeduction(next, books({ sessions: [bound()], activeContracts, ...charged }), aStamp());
  };

  test('takes its charge along, though it still names the old package', () => {
    const result = handOver(bound({ clientId: 'c2' }), 'ac2');
    expect([result.enrichedSession.contractId, ...moves(result)]).toEqual(['ac2', '+1 ac1 se1', '-1 ac2 se1']);
  });

  test('is left uncovered when he has no package', () => {
    const result = handOver(bound({ clientId: 'c2' }));
    expect([result.enrichedSession.contractId, ...moves(result)]).toEqual([undefined, '+1 ac1 se1']);
  });

  test("is given back when it is a no-show and the other client's rules let that go", () => {
    const before = books({
      sessions: [bound({ status: 'no_show' })],
      clientPolicyOverrides: [{ clientId: 'c1', overriddenAt: '', enabledClauses: ['no_show'] }],
      ...charged,
    });
    const next = aSession({ status: 'no_show', clientId: 'c2' });
    expect(moves(computeSessionDeduction(next, before, aStamp()))).toEqual(['+1 ac1 se1']);
  });

  test('changes nothing until the coach has picked among his packages', () => {
    expect(handOver(bound({ clientId: 'c2' }), 'ac2', 'ac3')).toEqual({
      enrichedSession: bound(),
      selectionRequired: true,
    });
  });
});

describe('a pair slot is charged once', () => {
  const pair = aContract({ pairClientId: 'c2', serviceVariantId: 'sv1' });
  const partner = bound({ id: 'se2', clientId: 'c2' });
  const bothHeld = books({ activeContracts: [pair], sessions: [bound(), partner], ...charged });

  test.each([
    ['on the one package', [pair]],
    [
      'when the first charge used the package up and the next is waiting',
      [
        { ...pair, sessionsLeft: 0 },
        { ...pair, id: 'ac2' },
      ],
    ],
    ['when their package was closed in between', [{ ...pair, status: 'completed' as const }]],
  ])('%s', (_, activeContracts) => {
    const before = books({ activeContracts, sessions: [bound(), { ...partner, status: 'planned' }], ...charged });
    expect(computeSessionDeduction(partner, before, aStamp())).toEqual({ enrichedSession: partner });
  });

  test('but a package that was cancelled since has paid for nobody', () => {
    const activeContracts = [{ ...pair, status: 'cancelled' as const }];
    const before = books({ activeContracts, sessions: [bound(), { ...partner, status: 'planned' }], ...charged });
    expect(computeSessionDeduction(partner, before, aStamp()).enrichedSession.contractId).toBeUndefined();
  });

  test.each([
    ['c3', ['+1 ac1 se1', '-1 ac3 se1', '-1 ac1 se2']],
    ['c2', ['+1 ac1 se1', '-1 ac1 se1']],
  ])('when its charged half is handed to %s', (clientId, expected) => {
    const before = { ...bothHeld, activeContracts: [pair, aContract({ id: 'ac3', clientId: 'c3' })] };
    expect(moves(computeSessionDeduction(bound({ clientId }), before, aStamp()))).toEqual(expected);
  });

  test('the partner takes the charge over, unless he is deleted too', () => {
    const handedOver = ['+1 ac1 se1', '-1 ac1 se2'];
    expect(moves(computeSessionDeduction(bound({ status: 'planned' }), bothHeld, aStamp()))).toEqual(handedOver);
    expect(moves(reverseAndRededuct('se1', bothHeld, aStamp()))).toEqual(handedOver);
    expect(moves(reverseAndRededuct('se1', bothHeld, aStamp(), new Set(['se1', 'se2'])))).toEqual(['+1 ac1 se1']);
    expect(reverseAndRededuct('se2', bothHeld, aStamp())).toEqual({});
  });

  test('the partner who cancelled too late takes the charge over as well', () => {
    const sessions = [bound(), { ...partner, status: 'cancelled', absenceCharged: true } as const];
    const undone = computeSessionDeduction(bound({ status: 'planned' }), { ...bothHeld, sessions }, aStamp());
    expect(moves(undone)).toEqual(['+1 ac1 se1', '-1 ac1 se2 late_cancellation']);
  });

  test('after the charged partner has been deleted, who remains gives the charge back', () => {
    const alone = { ...bothHeld, sessions: [partner] };
    expect(moves(computeSessionDeduction({ ...partner, status: 'planned' }, alone, aStamp()))).toEqual(['+1 ac1 se1']);
  });
});
