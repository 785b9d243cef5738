/*
 * Marks the page with the holiday of the day: the date picks a period, and its id becomes the
 * `data-holiday` attribute, which is taken off outside the periods or when the stored switch is
 * off.
 */
import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readText, storeText } from '@/core/storage/storedValues';
import './holiday.css';

const HOLIDAY_STORAGE_KEY = 'kestrova:holiday:v1';

/** Both ends are inclusive and written as month × 100 + day. */
const HOLIDAY_PERIODS = [
  { id: 'halloween', from: 1025, to: 1101 },
  { id: 'newyear', from: 1220, to: 114 },
] as const;
type Holiday = (typeof HOLIDAY_PERIODS)[number]['id'];

/**
 * On unless switched off: a device with nothing stored gets the decorations.
 */
export function isHolidayOn(storage: KeyValueStorage): boolean {
  return readText(storage, HOLIDAY_STORAGE_KEY) !== 'off';
}

/** False when the storage refused: the switch and the decorations then stay as they were. */
export function setHolidayOn(storage: KeyValueStorage, on: boolean): boolean {
  return storeText(storage, HOLIDAY_STORAGE_KEY, on ? 'on' : 'off');
}

export function holidayFor(date: Date): Holiday | null {
  // `getMonth` counts from 0, so 25 October gives (9 + 1) × 100 + 25 = 1025.
  const day = (date.getMonth() + 1) * 100 + date.getDate();
  // A period whose start is the larger number runs over the new year, so one bound is enough: 1225
  // passes `>= 1220`, 105 passes `<= 114`.
  const period = HOLIDAY_PERIODS.find(({ from, to }) =>
    from <= to ? day >= from && day <= to : day >= from || day <= to,
  );
  return period?.id ?? null;
}

export function applyHoliday(on: boolean, date = new Date(), element: Element = document.documentElement): void {
  const holiday = on ? holidayFor(date) : null;
  if (holiday) element.setAttribute('data-holiday', holiday);
  else element.removeAttribute('data-holiday');
}
