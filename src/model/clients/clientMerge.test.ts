import { describe, expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import {
  aBookingRequest,
  aClaim,
  aClient,
  aContract,
  aFriendRequest,
  aGrant,
  aMeasurement,
  aMessage,
  anAnalysis,
  anEvent,
  aPayment,
  aProgram,
  aSession,
  aState,
  aVariant,
} from '@/model/testing/samples';
import { clientMergeBlock, mergeClientCards, mergeClientsInState } from './clientMerge';
import {
  MERGE_BOTH_ACCOUNTS_TEXT,
  MERGE_FAILED_TEXT,
  MERGE_PAIR_PACKAGE_TEXT,
  mergeCandidates,
  mergeFailureText,
  mergeLossText,
  mergeRefusalText,
  mergeSummaryLines,
} from './mergePreview';

const kept = aClient({ id: 'kept' });
const merged = aClient({ id: 'merged', name: 'анна С.' });
const united = { ...kept, mergedIds: ['merged'] };
const twoCards = (fields: Partial<AppState> = {}) => aState({ clients: [kept, merged], ...fields });
const pairContracts = { activeContracts: [aContract({ clientId: 'merged', pairClientId: 'kept' })] };

describe('merging', () => {
  it.each([
    ['same', twoCards(), 'kept'],
    ['missing', twoCards(), 'nobody'],
    ['missing', twoCards({ clients: [{ ...kept, status: 'deleted' }, merged] }), 'merged'],
    ['pair-contract', twoCards(pairContracts), 'merged'],
  ])('is blocked as %s', (block, state, mergeId) => {
    expect(clientMergeBlock(state, 'kept', mergeId)).toBe(block);
    expect(mergeClientsInState(state, 'kept', mergeId)).toBe(state);
  });

  it.each([
    ['2025-01-10', '2026-12-27'],
    ['2026-12-27', '2025-01-10'],
  ])('has a client who came on %s and on %s be there from the first', (joinedAt, again) => {
    expect(mergeClientCards({ ...kept, joinedAt }, { ...merged, joinedAt: again }).joinedAt).toBe('2025-01-10');
  });

  it('fills only the gaps of the kept card', () => {
    const gaps = {
      phone: '+7 916',
      gender: 'female',
      healthNotes: 'грыжа L5',
      healthNotesClientChangedAt: 'then',
    } as const;
    const other = { ...merged, ...gaps, goal: 'Масса', tags: ['b', 'c'] };
    expect(mergeClientCards({ ...kept, goal: 'Сила', tags: ['a', 'b'] }, other)).toStrictEqual({
      ...united,
      ...gaps,
      goal: 'Сила',
      tags: ['a', 'b', 'c'],
    });
    const own = mergeClientCards({ ...kept, healthNotes: 'колено' }, other);
    expect([own.healthNotes, own.healthNotesClientChangedAt]).toEqual(['колено', undefined]);
  });

  it.each([
    ['archived', 'paused', 'paused'],
    ['finished', 'archived', 'finished'],
    ['paused', 'active', 'paused'],
  ] as const)('makes of an %s and an %s card one that is %s', (status, other, united) => {
    expect(mergeClientCards({ ...kept, status }, { ...merged, status: other }).status).toBe(united);
  });

  it('adds up the balances from before packages', () => {
    expect(mergeClientCards({ ...kept, sessionsLeft: -1 }, { ...merged, sessionsLeft: -2.5 }).sessionsLeft).toBe(-3.5);
  });

  it('turns every mention of the merged card into the kept one', () => {
    const belongingsOf = (clientId: string): Partial<AppState> => {
      const his = { clientId, updatedAt: '' };
      const purchase = { id: 'x', clientId, price: 1, createdAt: '' };
      return {
        programs: [aProgram({ clientId }), aProgram()],
        notes: [{ id: 'n1', kind: 'note', text: '', done: false, clientId, dueDate: null, createdAt: '' }],
        sessions: [aSession({ clientId }), aSession()],
        clientPolicyOverrides: [{ clientId, overriddenAt: '' }],
        activeContracts: [aContract({ clientId }), aContract({ pairClientId: clientId })],
        contractEvents: [anEvent({ pairClientId: clientId })],
        rewardGrants: [aGrant({ clientId }), aGrant({ kind: 'friend', period: clientId })],
        exerciseSetups: [{ ...his, exerciseId: 'e1', setup: '4' }],
        programAssignments: [{ id: 'cpa1', clientId, programId: 'p1', assignedAt: '' }],
        bodyCompositionAnalyses: [anAnalysis({ clientId })],
        bodyMeasurements: [aMeasurement({ clientId })],
        bodyCompositionGoals: [{ ...his, metric: 'bmi', value: 22 }],
        exerciseGoals: [{ ...his, exerciseId: 'e1', metric: 'reps', value: 10 }],
        workoutMessages: [aMessage({ clientId })],
        bookingRequests: [aBookingRequest({ clientId })],
        paymentClaims: [aClaim({ clientId })],
        packagePurchases: [
          {
            ...purchase,
            variantId: null,
            variantName: '',
            sessionsCount: 1,
            expiryDays: null,
            sessionType: 'personal',
            status: 'pending',
            contractId: null,
            resolvedAt: null,
          },
        ],
        programPurchases: [{ ...purchase, programId: null, programName: '', status: 'active', refundedAt: null }],
        payments: [aPayment({ clientId })],
        friendRequests: [aFriendRequest({ clientId }), aFriendRequest({ referrerClientId: clientId, clientId: null })],
        serviceVariants: [aVariant({ clientId }), aVariant()],
      };
    };
    expect(mergeClientsInState(twoCards(belongingsOf('merged')), 'kept', 'merged')).toStrictEqual(
      aState({ ...belongingsOf('kept'), clients: [united] }),
    );
  });

  it("keeps the kept card's record where both have one, and shares what it did not touch", () => {
    const setup = (clientId: string, exerciseId: string, text: string) => ({
      clientId,
      exerciseId,
      setup: text,
      updatedAt: '',
    });
    const snooze = { snoozedUntil: '', updatedAt: '' };
    const state = twoCards({
      sessions: [aSession()],
      exerciseSetups: [setup('merged', 'e1', '5'), setup('kept', 'e1', '4'), setup('merged', 'e2', '7')],
      attentionSnooze: { 'debt:merged': snooze, 'debt:kept': snooze },
    });
    const next = mergeClientsInState(state, 'kept', 'merged');
    expect(next.exerciseSetups).toEqual([setup('kept', 'e1', '4'), setup('kept', 'e2', '7')]);
    expect(Object.keys(next.attentionSnooze)).toEqual(['debt:kept']);
    expect(next.sessions).toBe(state.sessions);
  });

  it('passes the family to the kept card, which does not become its own payer', () => {
    const clients = [{ ...kept, payerClientId: 'merged' }, merged, aClient({ payerClientId: 'merged' })];
    expect(mergeClientsInState(aState({ clients }), 'kept', 'merged').clients).toEqual([
      united,
      aClient({ payerClientId: 'kept' }),
    ]);
  });
});

describe('before the merge', () => {
  it('offers alike cards first, the rest by name, never the kept or a deleted one', () => {
    const clients = [
      aClient({ name: 'Иван' }),
      aClient({ name: 'Диана' }),
      aClient({ name: 'Борис' }),
      aClient({ status: 'deleted' }),
      kept,
      merged,
    ];
    expect(mergeCandidates(clients, kept, ' АН ').map(({ client, alike }) => [client.name, alike])).toEqual([
      ['анна С.', true],
      ['Диана', false],
      ['Иван', false],
    ]);
  });

  it('tells what passes over', () => {
    const clientId = 'merged';
    const state = twoCards({
      sessions: [aSession({ clientId }), aSession({ clientId, status: 'cancelled' })],
      activeContracts: [
        aContract({ clientId, sessionsLeft: 3 }),
        aContract({ clientId, sessionsLeft: -1 }),
        aContract({ clientId, status: 'cancelled' }),
      ],
    });
    expect(mergeSummaryLines(state, 'kept', merged, new Set([clientId]))).toEqual([
      'тренировки: 0 проведённых, 1 запланированная',
      'пакеты: 2, осталось 3 занятия',
      'платежи: 0',
      'заметки, замеры, анализы, цели',
      'вход в приложение: по «анна С.» — перейдёт',
    ]);
  });

  it.each([
    ['the kept card is paid for, the other pays', { payerClientId: 'dad' }, {}, 'merged', 'Маша'],
    ['the other is paid for, the kept card pays', {}, { payerClientId: 'dad' }, 'kept', 'Анна'],
    ['the other card alone pays', {}, {}, 'merged', null],
    ['the other pays for the kept card, too', { payerClientId: 'merged' }, {}, 'merged', null],
  ])('says who loses his payer: %s', (_, ofKept, ofMerged, payerClientId, loser) => {
    const [first, second] = [aClient({ ...kept, ...ofKept, name: 'Анна' }), aClient({ ...merged, ...ofMerged })];
    const clients = [first, second, aClient({ id: 'dad' }), aClient({ id: 'ward', name: 'Маша', payerClientId })];
    const text = mergeLossText(clients, first, second);
    expect(text?.split('.')[0] ?? null).toBe(loser && `Без плательщика останется ${loser}`);
    const united = mergeClientsInState(aState({ clients }), 'kept', 'merged').clients;
    expect(united.find(({ id }) => id === 'ward')?.payerClientId).toBe(loser === 'Маша' ? undefined : 'kept');
  });

  it('names the refusal, whether found here or by the server', () => {
    const both = new Set(['kept', 'merged']);
    expect(mergeRefusalText(twoCards(pairContracts), 'kept', 'merged', both)).toBe(MERGE_PAIR_PACKAGE_TEXT);
    expect(mergeRefusalText(twoCards(), 'kept', 'merged', both)).toBe(MERGE_BOTH_ACCOUNTS_TEXT);
    expect(mergeRefusalText(twoCards(), 'kept', 'merged', null)).toBeNull();
    expect(
      [new Error('400: both_accounts'), new Error('pair_contract'), 'pair_contract'].map(mergeFailureText),
    ).toEqual([MERGE_BOTH_ACCOUNTS_TEXT, MERGE_PAIR_PACKAGE_TEXT, MERGE_FAILED_TEXT]);
  });
});
