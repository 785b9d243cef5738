/*
 * Checks how a device identifies itself to the server and how the page recovers when a lazily
 * loaded part is gone. Storage, clock, reload and network state are passed in as arguments, so the
 * tests run without a browser.
 */
import { describe, expect, test, vi } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { formatClientInfo, parseClientInfo } from './clientInfo';
import { readOrCreateDeviceId } from './deviceId';
import { handleStaleBuildError, lazyWithReloadGuard } from './staleBuildGuard';

const DEVICE = '0bd2bac1-7ffe-40b6-b489-bbacba530378';

describe('the identity of a device', () => {
  test.each([
    [`kestrova/14.5+3f9a1c7 (android; production; d=${DEVICE})`, '3f9a1c7', 'android', 'production', DEVICE],
    ['kestrova/14.5 (web; local)', null, 'web', 'local', null],
  ])('%s is written and read back', (text, commit, platform, env, deviceId) => {
    const info = { version: '14.5', commit, platform, env, deviceId };
    expect([formatClientInfo(info), parseClientInfo(text)]).toEqual([text, info]);
  });

  test('is always a valid header, and foreign texts are none', () => {
    const info = { version: '14.5б', commit: null, platform: 'web', env: 'local', deviceId: null };
    // The Cyrillic letter turns into a question mark, while a null commit and a null device id
    // leave out their `+` and `d=` parts.
    expect(formatClientInfo(info)).toBe('kestrova/14.5? (web; local)');
    expect(['curl/8.0', 'kestrova/14.5', null].map(parseClientInfo)).toEqual([null, null, null]);
  });

  test('has an id only when the storage keeps it', () => {
    const storage = createMemoryStorage({ 'kestrova:device-id:v1': 'rubbish' });
    // The stored rubbish is replaced by the generated id, and the second call reads that same id
    // back.
    expect([readOrCreateDeviceId(storage, () => DEVICE), readOrCreateDeviceId(storage)]).toEqual([DEVICE, DEVICE]);
    expect(readOrCreateDeviceId({ ...storage, getItem: () => null })).toBeNull();
  });
});

test('a part that is gone reloads the page, but not offline, while leaving, or twice in half a minute', async () => {
  const storage = createMemoryStorage();
  const [reload, preventDefault] = [vi.fn(), vi.fn()];
  const fails = (now: number, offline = false, unloading = false) =>
    handleStaleBuildError({ preventDefault }, storage, reload, now, offline, unloading);
  const loadMissingPart = lazyWithReloadGuard(() => Promise.reject(new Error('gone')));

  expect([fails(100_000, true), fails(100_000, false, true)]).toEqual([false, false]);
  await expect(loadMissingPart()).rejects.toThrow('gone');
  // The two refusals above have not used up the reload, so the first call here succeeds. 110,000
  // is 10 seconds after it and too soon; 131,000 is 31 seconds after it.
  expect([fails(100_000), fails(110_000), fails(131_000)]).toEqual([true, false, true]);
  expect([reload.mock.calls.length, preventDefault.mock.calls.length]).toEqual([2, 2]);
  const stillWaiting = new Promise((resolve) => setTimeout(resolve, 5, 'waiting'));
  // The same loader that rejected earlier stays pending once a reload has been asked for, so the 5
  // ms timer wins the race.
  expect(await Promise.race([loadMissingPart(), stillWaiting])).toBe('waiting');
});
