import { nowInstant } from '@/core/dates/instant';
import { todayLocalDate } from '@/core/dates/localDate';
import type { Patch } from '@/core/fields';
import type { ClientFormFields } from '@/model/clients/clientFormValues';
import { clientCleanup } from '@/model/clients/clientRemoval';
import { unitedSwitches } from '@/model/clients/clientSwitches';
import { clientFromFriendRequest } from '@/model/clients/friendRequests';
import type { ById } from '@/model/records/action';
import type { Client } from '@/model/records/client';
import type { Note } from '@/model/records/note';
import type { Instant } from '@/model/records/values';
import { findById } from '@/model/slices/listEdits';
import { type ActionContext, refreshWith } from './actionContext';

export function clientActions(context: ActionContext) {
  const { dispatch, getState, dataStore } = context;
  const { clientMerge, friendRequests } = dataStore;

  /** What the client may do in his application, he may go on doing. */
  async function switchesInUse(keepId: string, mergeId: string) {
    const signedIn = await clientMerge?.accountClientIds();
    const { clients } = getState();
    const [kept, merged] = [findById(clients, keepId), findById(clients, mergeId)];
    if (!kept || !merged) return {};
    return signedIn?.has(mergeId) ? unitedSwitches(merged, kept) : unitedSwitches(kept, merged);
  }

  return {
    addClient: (client: Client) => dispatch({ type: 'ADD_CLIENT', payload: client }),
    updateClient: (edit: ById & Patch<ClientFormFields>) => dispatch({ type: 'UPDATE_CLIENT', payload: edit }),
    archiveClient: (id: string) => dispatch({ type: 'ARCHIVE_CLIENT', payload: { id } }),
    restoreClient: (id: string) => dispatch({ type: 'RESTORE_CLIENT', payload: { id } }),

    async removeClient(id: string): Promise<void> {
      const cleanup = clientCleanup(id, getState());
      if (cleanup) {
        if (cleanup.healthNotes) await dataStore.clientHealth?.save(id, null, null);
        for (const own of cleanup.clientAnalysisIds) await dataStore.bodyComposition?.removeClientAnalysis(own);
        for (const own of cleanup.clientMeasurementIds) await dataStore.bodyMeasurements?.removeClientMeasurement(own);
      }
      dispatch({ type: 'REMOVE_CLIENT', payload: { id } });
    },

    async mergeClients(keepId: string, mergeId: string): Promise<void> {
      if (clientMerge) {
        // The server moves the rows that it has: one saved later would name a card that is gone.
        await context.whenSettled();
        const switches = await switchesInUse(keepId, mergeId);
        await clientMerge.merge(keepId, mergeId, switches);
        dispatch({ type: 'SET_CLIENT_SWITCHES', payload: { clientId: keepId, switches } });
      }
      dispatch({ type: 'MERGE_CLIENTS', payload: { keepId, mergeId } });
    },

    loadAccountClientIds: clientMerge?.accountClientIds,
    loadClientChangeLog: dataStore.changeLog?.listForClient,

    async acceptFriendRequest(requestId: string): Promise<'accepted' | 'withdrawn'> {
      const request = findById(getState().friendRequests, requestId);
      if (request?.status !== 'pending' || !friendRequests) return 'withdrawn';
      const clientId = await friendRequests.accept(requestId);
      const client = clientId ? clientFromFriendRequest(request, clientId, todayLocalDate()) : null;
      const oldCard = client && findById(getState().clients, client.id);
      dispatch({ type: 'ACCEPT_FRIEND_REQUEST', payload: { requestId, client, resolvedAt: nowInstant() } });
      // The server has opened it again.
      if (oldCard) context.reload();
      // A refresh may have brought the accepted request first, without its card.
      else if (client && !findById(getState().clients, client.id)) dispatch({ type: 'ADD_CLIENT', payload: client });
      return client ? 'accepted' : 'withdrawn';
    },

    async declineFriendRequest(requestId: string): Promise<void> {
      await friendRequests?.decline(requestId);
      dispatch({ type: 'DECLINE_FRIEND_REQUEST', payload: { requestId, resolvedAt: nowInstant() } });
    },

    refreshFriendRequests: refreshWith(context, friendRequests, (payload) => ({
      type: 'MERGE_FRIEND_REQUESTS',
      payload,
    })),

    addNote: (note: Note) => dispatch({ type: 'ADD_NOTE', payload: note }),
    toggleNote: (id: string) => dispatch({ type: 'TOGGLE_NOTE', payload: { id } }),
    deleteNote: (id: string) => dispatch({ type: 'DELETE_NOTE', payload: { id } }),

    snoozeAttentionItem: (itemId: string, snoozedUntil: Instant, updatedAt = nowInstant()) =>
      dispatch({ type: 'SNOOZE_ATTENTION_ITEM', payload: { itemId, snoozedUntil, updatedAt } }),
  };
}
