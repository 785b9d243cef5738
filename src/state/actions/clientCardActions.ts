import { normalizeHealthNotes } from '@/model/clients/healthNotes';
import type { Client } from '@/model/records/client';
import type { TimeOfDay } from '@/model/records/values';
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

    async setClientSelfWorkouts(clientId: string, enabled: boolean): Promise<void> {
      await clientWorkouts?.setEnabled(clientId, enabled);
      dispatch({ type: 'SET_CLIENT_SELF_WORKOUTS', payload: { clientId, enabled } });
    },

    async setClientEditSets(clientId: string, enabled: boolean): Promise<void> {
      await clientWorkouts?.setEditSets(clientId, enabled);
      dispatch({ type: 'SET_CLIENT_EDIT_SETS', payload: { clientId, enabled } });
    },

    async setClientEditExercises(clientId: string, enabled: boolean): Promise<void> {
      await clientWorkouts?.setEditExercises(clientId, enabled);
      dispatch({ type: 'SET_CLIENT_EDIT_EXERCISES', payload: { clientId, enabled } });
    },

    async setClientTelegramReminder(clientId: string, enabled: boolean, time?: TimeOfDay | null): Promise<void> {
      await clientWorkouts?.setTelegramReminder(clientId, enabled, time ?? null);
      dispatch({ type: 'SET_CLIENT_TELEGRAM_REMINDER', payload: { clientId, enabled, time } });
    },

    async patchClientTelegramBlockNotice(clientId: string, enabled: boolean): Promise<void> {
      await clientWorkouts?.setTelegramBlockNotice(clientId, enabled);
      dispatch({ type: 'SET_CLIENT_TELEGRAM_BLOCK_NOTICE', payload: { clientId, enabled } });
    },

    async setClientShop(clientId: string, enabled: boolean, hiddenVariantIds: readonly string[]): Promise<void> {
      await clientWorkouts?.setShop(clientId, enabled, hiddenVariantIds);
      dispatch({ type: 'SET_CLIENT_SHOP', payload: { clientId, enabled, hiddenVariantIds } });
    },

    loadClientWorkouts: clientWorkouts?.listForClient,
    loadCalendarClientWorkouts: clientWorkouts?.listForDates,
    saveClientWorkout: clientWorkouts?.saveByCoach,
  };
}
