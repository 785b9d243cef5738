import { expect, test } from 'vitest';
import type { ContractEvent } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { aContract, anEvent, aSession } from '@/model/testing/samples';
import { chargesByDeletedPartner } from './deletedPartner';

const pair = aContract({ pairClientId: 'c2' });
const charge = (sessionId?: string) => anEvent(sessionId ? { sessionId } : {});
const reversal = (sessionId: string) => anEvent({ sessionId, type: 'session_deduction_reversed' });
const held = (id: string, fields: Partial<Session> = {}) =>
  aSession({ id, date: `2026-03-0${id}`, status: 'done', contractId: 'ac1', ...fields });

test.each<[string, ContractEvent[], string[], typeof pair?]>([
  ['on their sessions', [charge('x'), charge('y')], ['1', '2']],
  ['whose sessions have lost even their names', [charge(), charge()], ['1', '2']],
  [
    'of which one was given back and one made again',
    [charge('x'), reversal('x'), charge('y'), reversal('y'), charge('y')],
    ['1'],
  ],
  ['beside a charge of his own', [charge('1'), charge('x')], ['2']],
  ['beside one of a partner who is still there', [charge('of c2'), charge('x')], ['2']],
  ['that were made by hand', [anEvent({ reason: 'Поправка остатка: Другое' })], []],
  ['on a package that nobody shares', [charge('x')], [], aContract()],
])('charges of a deleted partner %s', (_, log, paid, contract = pair) => {
  const sessions = [held('2'), held('1'), held('3', { status: 'planned' }), held('4', { contractId: null })];
  const present = log.some(({ sessionId }) => sessionId === 'of c2')
    ? [held('1', { id: 'of c2', clientId: 'c2' })]
    : [];
  expect([...chargesByDeletedPartner(contract, [...sessions, ...present], log).keys()]).toEqual(paid);
});
