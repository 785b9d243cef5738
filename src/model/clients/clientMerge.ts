import { defined, patched } from '@/core/fields';
import { normalizeFamilyLinks, sanitizeFamilyLink } from '@/model/money/sharing/familyLinks';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import { findById, updateEach, without } from '@/model/slices/listEdits';
import { withoutClientSnoozes } from './snoozes';

type MergeBlock = 'same' | 'missing' | 'pair-contract';

export function clientMergeBlock(
  state: Pick<AppState, 'clients' | 'activeContracts'>,
  keepId: string,
  mergeId: string,
): MergeBlock | null {
  if (keepId === mergeId) return 'same';
  const exists = (id: string) => state.clients.some((client) => client.id === id && client.status !== 'deleted');
  if (!exists(keepId) || !exists(mergeId)) return 'missing';
  const isEither = (id: string | undefined) => id === keepId || id === mergeId;
  const paired = state.activeContracts.some(
    ({ clientId, pairClientId }) => isEither(clientId) && isEither(pairClientId),
  );
  return paired ? 'pair-contract' : null;
}

/** The kept card, its gaps filled from the merged one. Whoever is archived on one alone goes on training. */
export function mergeClientCards(kept: Client, merged: Client): Client {
  const card = patched(kept, {
    status: kept.status === 'archived' ? merged.status : kept.status,
    hasLeft: kept.hasLeft && merged.hasLeft,
    ...(merged.joinedAt < kept.joinedAt && { joinedAt: merged.joinedAt }),
    phone: kept.phone || merged.phone,
    goal: kept.goal || merged.goal,
    gender: kept.gender ?? merged.gender,
    birthDate: kept.birthDate ?? merged.birthDate,
    ownEntries: mergedOwnEntries(kept, merged),
    tags: [...new Set([...kept.tags, ...merged.tags])],
    // The held sessions that were counted against the old balance move too.
    sessionsLeft: kept.sessionsLeft + merged.sessionsLeft,
    mergedIds: [...new Set([...(kept.mergedIds ?? []), merged.id, ...(merged.mergedIds ?? [])])],
  });
  // An injury noted on either card must stay in sight.
  if (kept.healthNotes || !merged.healthNotes) return card;
  const { healthNotes, healthNotesClientChangedAt } = merged;
  return patched(card, { healthNotes, healthNotesClientChangedAt });
}

/** Each entry stays the client's own on whichever card it is taken from. */
function mergedOwnEntries(kept: Client, merged: Client): Client['ownEntries'] {
  const own = defined({
    phone: (kept.phone ? kept : merged).ownEntries?.phone,
    gender: (kept.gender ? kept : merged).ownEntries?.gender,
    birthDate: (kept.birthDate ? kept : merged).ownEntries?.birthDate,
  });
  return Object.keys(own).length > 0 ? own : undefined;
}

/** Does to the document what the procedure `merge_clients` does to the stored rows: the two must agree. */
export function mergeClientsInState(state: AppState, keepId: string, mergeId: string): AppState {
  const merged = findById(state.clients, mergeId);
  if (!merged || clientMergeBlock(state, keepId, mergeId)) return state;

  function repointed<T extends object>(records: readonly T[], ...fields: (keyof T)[]): readonly T[] {
    return updateEach(records, (record) => {
      let next = record;
      for (const field of fields) if (record[field] === mergeId) next = { ...next, [field]: keepId };
      return next;
    });
  }

  function moved<T extends { readonly clientId?: string | null }>(records: readonly T[]): readonly T[] {
    return repointed(records, 'clientId');
  }

  /** For slices with one record per client and key: the kept card's record wins. */
  function movedUnlessHeld<T extends { readonly clientId: string }>(
    records: readonly T[],
    keyOf: (record: T) => string,
  ) {
    const held = new Set(records.filter(({ clientId }) => clientId === keepId).map(keyOf));
    return moved(without(records, (record) => record.clientId === mergeId && held.has(keyOf(record))));
  }

  // Paid for by the merged card, the kept one would become its own payer, and its family would lose their links to it.
  const isPaidFor = ({ payerClientId }: Client) => payerClientId && payerClientId !== mergeId;
  const { payerClientId, guardianView } = merged;
  const cards = state.clients
    .filter(({ id }) => id !== mergeId)
    .map((client) => {
      if (client.id !== keepId) return client;
      const card = mergeClientCards(client, merged);
      if (isPaidFor(client)) return card;
      return sanitizeFamilyLink(state.clients, patched<Client>(card, { payerClientId, guardianView }));
    });

  return {
    ...state,
    clients: normalizeFamilyLinks(repointed(cards, 'payerClientId')),
    programs: moved(state.programs),
    notes: moved(state.notes),
    sessions: moved(state.sessions),
    clientPolicyOverrides: movedUnlessHeld(state.clientPolicyOverrides, () => 'the only one'),
    activeContracts: repointed(state.activeContracts, 'clientId', 'pairClientId'),
    contractEvents: repointed(state.contractEvents, 'pairClientId'),
    // A friend grant names the friend in `period`: left behind, the gift for him would be due again.
    rewardGrants: repointed(state.rewardGrants, 'clientId', 'period'),
    exerciseSetups: movedUnlessHeld(state.exerciseSetups, (setup) => setup.exerciseId),
    programAssignments: movedUnlessHeld(state.programAssignments, (assignment) => assignment.programId),
    bodyCompositionAnalyses: moved(state.bodyCompositionAnalyses),
    bodyMeasurements: moved(state.bodyMeasurements),
    bodyCompositionGoals: movedUnlessHeld(state.bodyCompositionGoals, (goal) => goal.metric),
    exerciseGoals: movedUnlessHeld(state.exerciseGoals, (goal) => goal.exerciseId),
    workoutMessages: moved(state.workoutMessages),
    bookingRequests: moved(state.bookingRequests),
    paymentClaims: moved(state.paymentClaims),
    packagePurchases: moved(state.packagePurchases),
    programPurchases: moved(state.programPurchases),
    payments: moved(state.payments),
    friendRequests: repointed(state.friendRequests, 'clientId', 'referrerClientId'),
    serviceVariants: moved(state.serviceVariants),
    attentionSnooze: withoutClientSnoozes(state.attentionSnooze, mergeId),
  };
}
