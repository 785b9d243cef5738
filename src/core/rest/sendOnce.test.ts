/*
 * Each case sends the same content three times and checks the ids that go out: the second send
 * takes over the first id only after a lost answer whose record is not yet known.
 */
import { expect, test } from 'vitest';
import { RestRequestError } from './restErrors';
import { sendOnce } from './sendOnce';

test.each([
  ['whose answer was lost goes under the same id', new Error('timeout'), [], 'first'],
  ['that is seen to have arrived is another one', new Error('timeout'), [{ id: 'first' }], 'second'],
  ['that was refused is another one', new RestRequestError('no', 400), [], 'second'],
  ['that has arrived is another one', null, [], 'second'],
])('the same again after one %s', async (body, failure, known, expected) => {
  const sent: string[] = [];
  // The case's title serves as the body, so that no case finds another's entry in the map that
  // `sendOnce` keeps between calls.
  const send = (id: string, error: Error | null) =>
    sendOnce([{ id, body, createdAt: id }], known, async ([record]) => {
      sent.push(record?.id ?? '');
      if (error) throw error;
    });
  await send('first', failure).catch(() => {});
  await send('second', null);
  await send('third', null);
  expect(sent).toEqual(['first', expected, 'third']);
});
