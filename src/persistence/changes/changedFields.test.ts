/*
 * Checks how edits are timed and merged field by field. `changeTimes` names the fields that an
 * edit touched, `typedColumns` groups a row's columns by the time they were entered, and
 * `withFieldsOf` lays the touched fields over a stored record that may have changed meanwhile.
 */
import { expect, test } from 'vitest';
import { changeTimes, typedColumns, withFieldsOf } from './changedFields';
import type { CollectionName } from './collections';

/**
 * The exercise whose row is saved; the other id serves for the day and for a neighbouring
 * exercise.
 */
const entry = '0b8f9f3e-5b0c-4f37-9a3b-2d1c6e7f8a90';
const day = '1c9f9f3e-5b0c-4f37-9a3b-2d1c6e7f8a91';

// The key '' holds the time of a whole new record. `weekday` has no time of its own and takes the
// later of date and time, 6 rather than 4. For the exercise only the path that ends in its own id
// counts: 3, not its neighbour's 8 or the name's 9.
test.each<[string, CollectionName, object, Record<string, number>, string]>([
  ['each field by its own time', 'clients', { goal: 'бег', phone: '1' }, { goal: 5, phone: 9 }, '5 goal; 9 phone'],
  ['a record that is new', 'notes', { text: 'a', done: false }, { '': 7 }, '7 text; 7 done'],
  ['a column without a field of its name', 'sessions', { weekday: 1 }, { date: 4, time: 6 }, '6 weekday'],
  ['a move', 'sessions', { date: 'd', time: 't' }, { date: 4, time: 4 }, '4 date time'],
  [
    'a session that was held stands where it was',
    'sessions',
    { date: 'd', time: 't', status: 'done', contract_id: null },
    { status: 4, contractId: 4, date: 4, time: 4 },
    '4 status date time contract_id',
  ],
  [
    'a session that was moved after it was held',
    'sessions',
    { status: 'done', date: 'd', time: 't' },
    { status: 4, date: 8, time: 8 },
    '4 status; 8 date time',
  ],
  [
    'a cancelled session says nothing of its hour',
    'sessions',
    { status: 'cancelled', date: 'd', time: 't' },
    { status: 4, date: 4, time: 4 },
    '4 status; 4 date time',
  ],
  [
    'one exercise of a program',
    'programs',
    { id: entry, reps: '5' },
    { name: 9, [`days/d-${day}/exercises/pe-${day}/reps`]: 8, [`days/d-${day}/exercises/pe-${entry}/reps`]: 3 },
    '3 reps',
  ],
])('%s', (_, collection, row, times, expected) => {
  // The id says which row it is and is not an entered column.
  const columns = Object.keys(row).filter((name) => name !== 'id');
  const parts = typedColumns(collection, row, columns, times);
  expect(parts.map((part) => part.join(' ')).join('; ')).toBe(expected);
});

// Each letter is one day of a program: the list before the edit, the edited one, the stored one
// and the merged result. In the first case X was put in here and Y came from elsewhere, and both
// must survive.
test.each([
  ['an entry that was put in stands before the next one', 'abc', 'aXbc', 'abcY', 'aXbcY'],
  ['or before the one after that, when the next is gone', 'abc', 'aXbc', 'ac', 'aXc'],
  ['a new order leaves alone what it does not know', 'abc', 'cab', 'abYc', 'caYb'],
  ['what was taken out is gone', 'abc', 'b', 'abcY', 'bY'],
  ['a list that was emptied', 'ab', '', 'abY', 'Y'],
])('%s', (_, before, edited, stored, expected) => {
  const listed = (ids: string) => ({ days: [...ids].map((id) => ({ id })) });
  const change = { collection: 'programs', key: 'p', before: listed(before), record: listed(edited) } as const;
  // Only the names of the fields matter, so the clock always gives 1.
  const fields = Object.keys(changeTimes(change, () => 1));
  expect(withFieldsOf(listed(stored), listed(edited), fields)).toEqual(listed(expected));
  // As an older version has kept the edit.
  expect(withFieldsOf(listed(stored), listed(edited), ['days'])).toEqual(listed(edited));
});

// The phone goes from '' to a new number in both cases. It counts as the coach's edit only when it
// differs from the one in `ownEntries`: '1' against '1' gives nothing, '2' against '1' gives
// `phone`. `ownEntries` itself is not reported.
test.each([
  ['a number of hers that a poll has brought', { phone: '1', ownEntries: { phone: '1' } }, []],
  ['a number of the coach', { phone: '2', ownEntries: { phone: '1' } }, ['phone']],
])('%s changes %j: %j', (_, entered, expected) => {
  const before = { goal: 'бег', phone: '' };
  const change = { collection: 'clients', key: 'c', before, record: { ...before, ...entered } } as const;
  expect(Object.keys(changeTimes(change, () => 1))).toEqual(expected);
});
