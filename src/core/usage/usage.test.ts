/*
 * Drives the buffer, recorder and switch together over an in-memory storage, with the sending and
 * the clock replaced. A test seeds the stored days, counts or flushes, then compares what was sent
 * with what is left. The recorder and the switch's override live in their modules and outlast a
 * single test.
 */
import { expect, it, vi } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { createUsageBuffer, type UsageCounts } from './usageBuffer';
import { usageKey } from './usageKey';
import { registerUsageRecorder } from './usageRecorder';
import { isUsageEnabled, setUsageEnabled } from './usageSwitch';

const TODAY = '2026-03-10';

function bufferOf(days: object = {}) {
  const storage = createMemoryStorage({ buffer: JSON.stringify(days) });
  const send = vi.fn(async (_day: string, _counts: UsageCounts) => {});
  const buffer = createUsageBuffer(
    storage,
    'buffer',
    send,
    () => isUsageEnabled(storage),
    () => new Date(2026, 2, 10),
  );
  // Through this registration, switching off reaches the buffer's clear().
  registerUsageRecorder(buffer);
  return { storage, send, buffer, stored: (): unknown => JSON.parse(storage.getItem('buffer') ?? 'null') };
}

it('counts only well-formed keys, up to the limit, and drops what is stored wrongly', () => {
  const { buffer, stored } = bufferOf({
    '2026-02-30': { 'tap:a': 1 },
    [TODAY]: { 'tap:a': 9999, 'tap:b': 1.5, 'tap:c': 0 },
  });
  // The pattern allows 63 characters after the colon, so 64 are refused; «tap:a» already stands at
  // the limit of 9999 and stays there.
  for (const key of ['tap:a', 'tap:Big', 'swipe:a', `tap:${'a'.repeat(64)}`, usageKey('screen', 'gymEquipment')])
    buffer.count(key);
  expect(stored()).toEqual({ [TODAY]: { 'tap:a': 9999, 'screen:gym-equipment': 1 } });
});

it('sends the last eight days, and keeps a day that failed and what was counted meanwhile', async () => {
  const counts = { 'tap:a': 3 };
  const { buffer, send, stored } = bufferOf({
    '2026-03-02': counts,
    '2026-03-03': counts,
    [TODAY]: counts,
    '2026-03-11': counts,
  });
  // The first day fails and stays whole. During the second, 3 becomes 4, and taking off the 3 sent
  // leaves 1.
  send.mockRejectedValueOnce(new Error('offline')).mockImplementationOnce(async () => buffer.count('tap:a'));
  // The second flush returns at once because the first is still running, so no day is sent twice.
  await Promise.all([buffer.flush(), buffer.flush()]);
  expect(send.mock.calls.map(([day]) => day)).toEqual(['2026-03-03', TODAY]);
  expect(stored()).toEqual({ '2026-03-03': counts, [TODAY]: { 'tap:a': 1 } });
});

it('sends and keeps nothing more once counting is switched off, even in the middle of a flush', async () => {
  const { storage, buffer, send, stored } = bufferOf({ '2026-03-09': { 'tap:a': 1 }, [TODAY]: { 'tap:a': 1 } });
  // Switching off clears the buffer during the first send, so the loop ends before today's counts
  // go out.
  send.mockImplementation(async () => void setUsageEnabled(false, storage));
  await buffer.flush();
  buffer.count('tap:a');
  await buffer.flush();
  expect([send.mock.calls.length, stored()]).toEqual([1, null]);
});

it('holds to the choice when the storage takes no changes, and never sends what it could not erase', async () => {
  const { storage, buffer, send } = bufferOf({ [TODAY]: { 'tap:a': 1 } });
  // The old text can't be erased now, so the buffer's key stays marked as pending and reads as
  // empty even after counting is switched on again. That mark is shared by the module: a later
  // test seeding the same key would read nothing.
  Object.assign(storage, { setItem() {}, removeItem() {} });
  expect([setUsageEnabled(false, storage), isUsageEnabled(storage)]).toEqual([false, false]);
  expect(setUsageEnabled(true, storage)).toBe(true);
  await buffer.flush();
  expect(send).not.toHaveBeenCalled();
});
