import type { Patch } from '@/core/fields';
import { normalizeHealthNotes } from '@/model/clients/healthNotes';
import type { Client, ClientSwitches } from '@/model/records/client';
import { findById } from '@/model/slices/listEdits';
import type { ActionContext } from './actionContext';

/** The parts of a card that the client sees or writes too: no save carries them. */
export function clientCardActions({ dispatch, getState, dataStore, isSettled, reload }: ActionContext) {
  const { clientHealth, clientJoined, clientWorkouts } = dataStore;
  return {
    async setClientHealthNotes(clientId: string, text: string): Promise<void> {
      await clientHealth?.save(clientId, normalizeHealthNotes(text));
      dispatch({ type: 'SET_CLIENT_HEALTH_NOTES', payload: { clientId, text } });
    },

    async acknowledgeClientHealthNotes(clientId: string): Promise<void> {
      const changedAt = findById(getState().clients, clientId)?.healthNotesClientChangedAt;
      if (!changedAt) return;
      await clientHealth?.acknowledge(clientId, changedAt);
      dispatch({ type: 'ACKNOWLEDGE_CLIENT_HEALTH_NOTES', payload: { clientId } });
    },

    /** A client who joins may bring a card, and the workouts of years with it. */
    async refreshJoinedClients(): Promise<void> {
      if (!clientJoined || !isSettled()) return;
      const before = getState().clients;
      const joined = await clientJoined.listAll();
      const isNews = ({ id, clientJoinedAt }: Client) =>
        [before, getState().clients].every((cards) => findById(cards, id)?.clientJoinedAt !== clientJoinedAt);
      // A card that has been deleted here is on the server until the save is through, and would pass for a new one.
      if (isSettled() && joined.some(isNews)) reload();
    },

    async acknowledgeClientJoined(clientId: string): Promise<void> {
      const joinedAt = findById(getState().clients, clientId)?.clientJoinedAt;
      if (!joinedAt) return;
      await clientJoined?.acknowledge(clientId, joinedAt);
      dispatch({ type: 'ACKNOWLEDGE_CLIENT_JOINED', payload: { clientId } });
    },

    /** Those that are given; one without a value is switched off. */
    async setClientSwitches(clientId: string, switches: Patch<ClientSwitches>): Promise<void> {
      await clientWorkouts?.setSwitches(clientId, switches);
      dispatch({ type: 'SET_CLIENT_SWITCHES', payload: { clientId, switches } });
    },

    loadAllClientWorkouts: clientWorkouts?.listAll,
    loadClientWorkouts: clientWorkouts?.listForClient,
    loadCalendarClientWorkouts: clientWorkouts?.listForDates,
    saveClientWorkout: clientWorkouts?.saveByCoach,
  };
}
