import type { KeyValueStorage } from '@/core/storage/keyValueStorage';
import { readText, storeText } from '@/core/storage/storedValues';

export type FinanceView = 'payments' | 'stats';

/** One for the device, whoever is signed in. */
const FINANCE_VIEW_KEY = 'kestrova:finance-view:v1';

export function readFinanceView(storage: KeyValueStorage): FinanceView {
  return readText(storage, FINANCE_VIEW_KEY) === 'stats' ? 'stats' : 'payments';
}

/** The finance screen opens on this view the next time. */
export function writeFinanceView(storage: KeyValueStorage, view: FinanceView): void {
  storeText(storage, FINANCE_VIEW_KEY, view);
}
