/*
 * Checks which services and packages reach the public price list, how the summary line is built
 * from them, and when a service name already tells its session type. The fixtures differ from the
 * samples only in the field that should include or exclude them.
 */
import { describe, expect, it } from 'vitest';
import { aService, aVariant } from '@/model/testing/samples';
import { priceList, serviceNameMentionsType, servicesSummary } from './priceList';

describe('the price list', () => {
  const services = [aService(), aService({ id: 'svc2' }), aService({ id: 'gone', status: 'archived' })];
  const variants = [
    aVariant({ id: 'common', price: 25000 }),
    aVariant({ id: 'free', price: 0 }),
    aVariant({ id: 'archived', price: 1, status: 'archived' }),
    aVariant({ id: 'personal', price: 2, clientId: 'c1' }),
    aVariant({ id: 'of-archived-service', price: 3, serviceId: 'gone' }),
  ];

  it('leaves out what is archived or made for one client', () => {
    const ids = priceList(services, variants).map((entry) => [entry.service.id, ...entry.variants.map(({ id }) => id)]);
    expect(ids).toEqual([['svc1', 'common', 'free'], ['svc2']]);
  });

  it('is summed up by the lowest price that it offers', () => {
    // The free package is listed, but its zero doesn't count as the lowest price. The amount is
    // written with no-break spaces.
    expect(servicesSummary(services, variants)).toBe('2 услуги · от 25\u00a0000\u00a0₽');
    // `svc2` has no packages, so the line ends after the count.
    expect(servicesSummary(services.slice(1), variants)).toBe('1 услуга');
    expect(servicesSummary(services.slice(2), variants)).toBeNull();
  });

  it.each([
    ['ПЕРСОНАЛЬНЫЕ тренировки', 'personal', true],
    ['Персональная тренировка', 'other', false],
    ['Тренировки в паре', 'pair', false],
  ] as const)('knows whether «%s» already says %s', (name, sessionType, says) => {
    expect(serviceNameMentionsType({ name, sessionType })).toBe(says);
  });
});
