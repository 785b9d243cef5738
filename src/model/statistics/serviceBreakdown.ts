/*
 * Splits the held workouts of a period, and what was earned in it, among the coach's services.
 * Sessions are first joined into workouts, and both workouts and earnings are then keyed through
 * the same contract-to-service lookup, so the two sides meet under one key. Rows come from the
 * workouts; the earnings are only looked up for them.
 */
import { serviceIdOfContract } from '@/model/money/balance/contractFinance';
import { findContract } from '@/model/money/contracts/contractIndex';
import type { LocalDate } from '@/model/records/values';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import { sumEarned } from './periodStats';
import { workoutKeyOf } from './sessionSlots';
import { earningsBetween, type StatsInput, sessionsBetween } from './statsInput';

interface ServiceGroup {
  readonly key: string;
  readonly name: string;
  readonly workouts: number;
  /** Not rounded. */
  readonly earned: number;
}

/** The held workouts by the coach's services, the most frequent first. */
export function serviceBreakdown(input: StatsInput, from: LocalDate, to: LocalDate): readonly ServiceGroup[] {
  const held = sessionsBetween(input.sessions, from, to).filter(({ status }) => status === 'done');
  // A workout shared by several clients counts once, under the first of its sessions that has a
  // contract. Earnings go by their own contract instead, so a mixed pair may feed two services.
  const ofSlots = Array.from(groupBy(held, workoutKeyOf).values(), (slot) =>
    serviceGroupOf(input, slot.find(({ contractId }) => contractId)?.contractId),
  );
  const earnings = groupBy(earningsBetween(input, from, to), ({ contractId }) => serviceGroupOf(input, contractId).key);
  return Array.from(
    groupBy(ofSlots, ({ key }) => key),
    ([key, slots]) => ({
      key,
      name: slots[0]?.name ?? key,
      workouts: slots.length,
      earned: sumEarned(earnings.get(key) ?? []),
    }),
  ).sort((a, b) => b.workouts - a.workouts || b.earned - a.earned);
}

/** A package that has left the catalogue still tells its service by the first half of its name. */
function serviceGroupOf(input: StatsInput, contractId: string | null | undefined): Pick<ServiceGroup, 'key' | 'name'> {
  const contract = findContract(input.activeContracts, contractId);
  if (!contract) return { key: 'none', name: 'Без пакета' };
  const service = byId(input.services).get(serviceIdOfContract(contract, input.serviceVariants) ?? '');
  if (service) return { key: service.id, name: service.name };
  const name = contract.variantName.split(' — ', 1)[0] || contract.variantName;
  // The prefix keeps a group made from a name apart from one keyed by a service id. «Зал — 10
  // занятий» becomes «Зал».
  return { key: `name:${name}`, name };
}
