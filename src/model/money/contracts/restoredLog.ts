import { sumOf } from '@/core/arithmetic';
import { patched } from '@/core/fields';
import type { Stamp } from '@/model/money/stamp';
import type { ContractEvent } from '@/model/records/contract';
import { appended } from '@/model/slices/listEdits';
import { byId, groupBy } from '@/model/slices/sliceIndex';
import { chargeSign } from './chargeSign';
import { counterEvent } from './contractEvents';
import { signedUnits } from './deductedUnits';
import { takingBackEvent } from './takenBack';

/**
 * The log after a backup has replaced the books. Events are never deleted, so those that came after the backup stay,
 * and new ones take back what they have charged, given back or changed.
 */
export function restoredLog(
  backup: readonly ContractEvent[],
  current: readonly ContractEvent[],
  stamp: Stamp,
): readonly ContractEvent[] {
  const known = byId(backup);
  const later = current.filter(({ id }) => !known.has(id)).map(namingItsSession);
  const charges = later.filter((event) => chargeSign(event) !== 0);
  const moves = groupBy(charges, ({ contractId, sessionId }) => `${contractId} ${sessionId}`);
  const standing = [...moves.values()].filter((events) => sumOf(events, chargeSign) || sumOf(events, signedUnits));
  const changes = groupBy(
    later.filter((event) => chargeSign(event) === 0),
    ({ contractId }) => contractId,
  );
  return appended(backup, [
    ...later,
    ...standing.flat().map((event) => counterEvent(event, stamp)),
    ...Array.from(changes, ([contractId, events]) => takingBackEvent(contractId, events, stamp)),
  ]);
}

/** The session may come back with the backup. */
function namingItsSession(event: ContractEvent): ContractEvent {
  const { deletedSessionId } = event;
  return deletedSessionId ? patched(event, { sessionId: deletedSessionId, deletedSessionId: undefined }) : event;
}
