import { patched } from '@/core/fields';
import { findContract, sessionsOfContract } from '@/model/money/contracts/contractIndex';
import { packagesInLine } from '@/model/money/packages/renewal';
import { sessionUnits } from '@/model/money/sessionUnits';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { compareByDateTime } from '@/model/sessions/sessionOrder';
import { amendById } from '@/model/slices/listEdits';
import { redirectToLiveContract } from './contractChoice';
import { packageThatPaidForSlot } from './sessionDeduction';
import type { PackageBooks } from './sessionPackage';

/**
 * What is planned on this package and the others in line with it, each session under the one that it will be charged to: a
 * long series names its first package throughout, and passes to the next one when that is used up.
 */
export function plannedOnPackagesOfKind(contract: Contract, books: PackageBooks): readonly Session[] {
  const { sessions, activeContracts } = books;
  let packages: readonly Contract[] = [contract, ...packagesInLine(contract, activeContracts, books)];
  const chargedForSlot = new Map<string, string>();

  function packageToCharge(session: Session): string {
    const named = session.contractId ?? contract.id;
    const live = findContract(packages, redirectToLiveContract(session.clientId, named, packages, books)) ?? contract;
    const paid = packageThatPaidForSlot(session, live, books);
    if (paid) return paid.id;
    packages = amendById(packages, live.id, { sessionsLeft: live.sessionsLeft - sessionUnits(session) });
    return live.id;
  }

  return packages
    .flatMap(({ id }) => sessionsOfContract(sessions, id))
    .filter(({ status }) => status === 'planned')
    .sort(compareByDateTime)
    .map((session) => {
      const slot = `${session.date} ${session.time}`;
      const contractId = chargedForSlot.get(slot) ?? packageToCharge(session);
      chargedForSlot.set(slot, contractId);
      return patched(session, { contractId });
    });
}
