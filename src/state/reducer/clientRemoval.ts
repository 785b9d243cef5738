import { clientHasNoHistory, deletedClientStub } from '@/model/clients/clientRemoval';
import { withoutClientSnoozes } from '@/model/clients/snoozes';
import { normalizeFamilyLinks } from '@/model/money/sharing/familyLinks';
import type { AppState } from '@/model/records/appState';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { findById, removeById, updateById, updateEach, without } from '@/model/slices/listEdits';
import { type Changes, UNCHANGED } from './effect';
import { removeSessions } from './sessionRemoval';

/** A card with money or held sessions behind it stays as a tombstone; its contracts and payments stay in any case. */
export function removeClient(state: AppState, id: string): Changes {
  if (!findById(state.clients, id)) return UNCHANGED;
  const completely = clientHasNoHistory(id, state);
  const sessionIds = new Set(sessionsOfClient(state.sessions, id).map((session) => session.id));
  const isHis = (record: { readonly clientId?: string | null }) => record.clientId === id;
  const isOfHisSession = (record: { readonly sessionId: string }) => sessionIds.has(record.sessionId);
  // The server closes it too: an offer that he has accepted would keep its hour.
  const bookingRequests = without(state.bookingRequests, (request) => isHis(request) && request.status === 'accepted');

  return {
    ...removeSessions({ ...state, bookingRequests }, sessionIds),
    clients: normalizeFamilyLinks(
      completely ? removeById(state.clients, id) : updateById(state.clients, id, deletedClientStub),
    ),
    trainingReminders: without(state.trainingReminders, isOfHisSession),
    recommendationEvents: without(state.recommendationEvents, isOfHisSession),
    notes: without(state.notes, isHis),
    exerciseSetups: without(state.exerciseSetups, isHis),
    clientPolicyOverrides: without(state.clientPolicyOverrides, isHis),
    bodyCompositionAnalyses: without(state.bodyCompositionAnalyses, isHis),
    bodyCompositionGoals: without(state.bodyCompositionGoals, isHis),
    exerciseGoals: without(state.exerciseGoals, isHis),
    bodyMeasurements: without(state.bodyMeasurements, isHis),
    workoutMessages: without(state.workoutMessages, isHis),
    programAssignments: without(state.programAssignments, isHis),
    programs: updateEach(state.programs, (program) => (isHis(program) ? { ...program, clientId: null } : program)),
    attentionSnooze: withoutClientSnoozes(state.attentionSnooze, id),
    ...(completely && {
      rewardGrants: without(state.rewardGrants, isHis),
      serviceVariants: without(state.serviceVariants, isHis),
    }),
  };
}
