/*
 * Drags each kind of handle on one sample day and reads the result as summary text, then tries to
 * add a break near the day's start.
 */
import { expect, it } from 'vitest';
import { timeToMinutes } from '@/core/dates/timeOfDay';
import { type WorkingDay, workingDaySummary } from './workingDay';
import { addBreakAround, moveWorkingDayHandle, type WorkingDayHandle } from './workingDayHandles';

const day: WorkingDay = {
  start: '09:00',
  end: '21:00',
  breaks: [{ start: '13:00', end: '14:00' }],
  slotDurationMinutes: 60,
};

// Only a moved break depends on the press: from 13:30 to 15:45 is 135 minutes, so 13:00 becomes
// 15:15. The other handles go to the held time, within their limits. The second row leaves the
// break outside the shortened day, because moving a handle doesn't cut breaks.
it.each<[WorkingDayHandle, string, string]>([
  [{ role: 'start' }, '20:30', '20:00–21:00 · перерыв 13:00–14:00'],
  [{ role: 'end' }, '05:00', '09:00–10:00 · перерыв 13:00–14:00'],
  [{ role: 'break-start', index: 0 }, '07:00', '09:00–21:00 · перерыв 09:00–14:00'],
  [{ role: 'break-end', index: 0 }, '13:00', '09:00–21:00 · перерыв 13:00–13:15'],
  [{ role: 'break-move', index: 0 }, '15:45', '09:00–21:00 · перерыв 15:15–16:15'],
  [{ role: 'break-move', index: 0 }, '24:00', '09:00–21:00 · перерыв 20:00–21:00'],
])('%o, pressed at 13:30 and held at %s', (handle, time, summary) => {
  const moved = moveWorkingDayHandle(day, handle, timeToMinutes(time), timeToMinutes('13:30'));
  expect(workingDaySummary(moved, null, '')).toBe(summary);
});

it('adds a break only where the whole hour fits', () => {
  // An hour around 09:15 would begin at 08:45, before the day does.
  expect(addBreakAround(day, timeToMinutes('09:15'))).toBeNull();
  expect(addBreakAround(day, timeToMinutes('09:30'))?.breaks[0]).toEqual({ start: '09:00', end: '10:00' });
});
