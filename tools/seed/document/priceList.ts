/*
 * Expands a fixed table of offers into two flat lists, services and their variants, and adds the
 * coach's rules for cancelling, pausing and booking. Both lists keep the order of the table, and
 * openPurchases takes the first online variant it meets, so the order of rows has an effect there.
 */
import { formatSessionCount } from '@/core/text/plural';
import type { AppState } from '@/model/records/appState';
import type { Service, ServiceSessionType, ServiceVariant } from '@/model/records/service';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import type { Scene } from './scene';

/**
 * A null in the last place means that the package does not expire; hasExpiry is derived from it,
 * so the two cannot disagree.
 */
type Package = readonly [sessions: number, price: number, expiryDays: number | null];

/** Not every price divides by its sessions: kopecks come up, as they do in life. */
const OFFERS: readonly (readonly [name: string, type: ServiceSessionType, packages: readonly Package[]])[] = [
  [
    'Персональные',
    'personal',
    [
      [1, 3500, null],
      [8, 24_000, 40],
      [10, 29_000, 50],
      [12, 34_000, 60],
      [24, 65_000, null],
    ],
  ],
  [
    'Тренировки в паре',
    'pair',
    [
      [1, 5000, null],
      [8, 36_000, 90],
      [12, 50_000, 120],
    ],
  ],
  ['Онлайн', 'online', [[4, 8000, 30]]],
];

export function priceList({ chance, openedAt }: Scene): Pick<AppState, 'services' | 'serviceVariants' | 'regulation'> {
  const services: Service[] = [];
  const serviceVariants: ServiceVariant[] = [];
  for (const [name, sessionType, packages] of OFFERS) {
    // Kept in a variable because each variant below points back to its service by this id.
    const id = chance.id('svc');
    services.push({
      id,
      name,
      sessionType,
      status: 'active',
      createdAt: openedAt,
      archivedAt: null,
      visibleToClients: true,
    });
    for (const [sessionsCount, price, expiryDays] of packages) {
      serviceVariants.push({
        id: chance.id('sv'),
        serviceId: id,
        name: sessionsCount === 1 ? 'Разовое занятие' : formatSessionCount(sessionsCount),
        sessionsCount,
        hasExpiry: expiryDays !== null,
        expiryDays,
        price,
        status: 'active',
      });
    }
  }
  // The defaults are spread first so that the values after them win; moved to the end, they would
  // undo these settings.
  return {
    services,
    serviceVariants,
    regulation: {
      ...defaultRegulation(),
      cancellationWindowHours: 12,
      configuredAt: openedAt,
      enabledClauses: ['client_lateness', 'no_show', 'trainer_unavailable', 'client_pause'],
      clientPauseMaxDays: 30,
      clientPauseMaxTimesPerPackage: 2,
      bookingLeadHours: 2,
      rewardsEnabled: true,
    },
  };
}
