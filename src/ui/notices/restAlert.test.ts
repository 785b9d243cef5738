/*
 * Checks at which tick a rest alert rings, how a stored volume is read, and whether a tap goes to
 * Telegram or to the device's own vibration.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { hapticTap } from './haptics';
import { REST_ALERT_VOLUME_STORAGE_KEY, readRestAlertVolume, restTimerReachedTarget } from './restAlert';

afterEach(() => vi.unstubAllGlobals());

// Going from 12 to 95 passes 60 without a tick on it and still rings, while 60 to 61 stays quiet
// because the target was met before.
test.each([
  [58, 59, 60, false],
  [59, 60, 60, true],
  [12, 95, 60, true],
  [60, 61, 60, false],
  [null, 60, 60, false],
  [-1, 0, 0, false],
])('a rest going from %s to %s with the target %s rings: %s', (previous, elapsed, target, rings) => {
  expect(restTimerReachedTarget(previous, elapsed, target)).toBe(rings);
});

test('an unknown stored volume reads as medium', () => {
  const read = (stored: string) =>
    readRestAlertVolume(createMemoryStorage({ [REST_ALERT_VOLUME_STORAGE_KEY]: stored }));
  expect([read('loud'), read('11')]).toEqual(['loud', 'medium']);
});

test('the device vibrates itself only when Telegram cannot', () => {
  const vibrate = vi.fn();
  const impactOccurred = vi.fn();
  vi.stubGlobal('navigator', { vibrate });
  vi.stubGlobal('window', { Telegram: { WebApp: { HapticFeedback: { impactOccurred } } } });
  hapticTap();
  expect(vibrate).not.toHaveBeenCalled();

  impactOccurred.mockImplementation(() => {
    throw new Error('unsupported');
  });
  hapticTap();
  // The count covers both taps, so only the one on which Telegram threw reached the device.
  expect(vibrate).toHaveBeenCalledExactlyOnceWith([40]);
});
