import type { Contract } from '@/model/records/contract';

type Kind = Pick<Contract, 'serviceVariantId' | 'sessionTypeSnapshot' | 'pairClientId'>;

/** Whether their sessions may be added up. Told by the packages alone: a client does not know every service. */
export function areOfOneKind(packages: readonly Kind[]): boolean {
  const typed = packages.filter((it) => !isRemainder(it));
  return packages.every((it) => isOfSameType(it, typed[0] ?? it));
}

/** For the same people. The remainder from before packages goes with every type. */
function isOfSameType(a: Kind, b: Kind): boolean {
  const sameType = a.sessionTypeSnapshot === b.sessionTypeSnapshot || isRemainder(a) || isRemainder(b);
  return sameType && a.pairClientId === b.pairClientId;
}

function isRemainder({ serviceVariantId, sessionTypeSnapshot }: Kind): boolean {
  return !serviceVariantId && sessionTypeSnapshot === 'other';
}
