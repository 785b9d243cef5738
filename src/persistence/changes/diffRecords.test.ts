/*
 * Checks diffRecords on lists written as letters, where each row of the table gives two lists and
 * the marks expected for their differences. A last test records which keys are asked for, to show
 * that unchanged records in between cost nothing.
 */
import { expect, test } from 'vitest';
import { diffRecords } from './diffRecords';

const shared = new Map([...'abcdefg'].map((id) => [id, { id, value: 0 }]));

/** A small letter is the shared record, a capital one that record changed, and "=a" an equal copy of it. */
const list = (text: string) =>
  (text.match(/=?./g) ?? []).map(
    (name) => shared.get(name) ?? { id: name.slice(-1).toLowerCase(), value: name.startsWith('=') ? 0 : 1 },
  );

test.each([
  ['abc', 'abc', ''],
  ['abc', 'cab', ''],
  ['abc', 'a=bc', ''],
  ['abcde', 'AbcdE', '~a ~e'],
  ['de', 'abcdef', '+a +b +c +f'],
  ['abcdefg', 'cdEg', '-a -b -f ~e'],
  ['abc', 'Cbd', '+d -a ~c'],
  ['ab', '', '-a -b'],
])('%s → %s: %s', (before, after, expected) => {
  const changes = diffRecords(list(before), list(after), ({ id }) => id);
  // From "abc" to "Cbd", d has no `before` (+d), a has no `after` (-a), and c has both (~c).
  const marks = changes.map((change) => (change.before ? (change.after ? '~' : '-') : '+') + change.key);
  expect(marks.sort().join(' ')).toBe(expected);
});

test('the records between two distant edits are not read', () => {
  const before = Array.from({ length: 1000 }, (_, at) => ({ id: String(at) }));
  const read: string[] = [];
  // `push` returns the new length, at least 1, so the expression yields the id.
  diffRecords(before, [{ id: 'new' }, ...before.slice(0, -1)], ({ id }) => String(read.push(id) && id));
  expect(read.sort()).toEqual(['999', 'new']);
});
