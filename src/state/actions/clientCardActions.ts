import type { Patch } from '@/core/fields';
import { normalizeHealthNotes } from '@/model/clients/healthNotes';
import type { Client, ClientSwitches } from '@/model/records/client';
import type { Instant } from '@/model/records/values';
import { findById } from '@/model/slices/listEdits';
import type { ActionContext } from './actionContext';

/** The parts of a card that the client sees or writes too: no save carries them. */
export function clientCardActions({ dispatch, getState, dataStore, isSettled, reload }: ActionContext) {
  const { clientHealth, clientJoined, clientWorkouts } = dataStore;
  return {
    /** `seen` is the text with which the coach began. */
    async setClientHealthNotes(clientId: string, text: string, seen: string): Promise<void> {
      await clientHealth?.save(clientId, normalizeHealthNotes(text), seen);
      dispatch({ type: 'SET_CLIENT_HEALTH_NOTES', payload: { clientId, text } });
    },

    async acknowledgeClientHealthNotes(clientId: string): Promise<void> {
      const changedAt = findById(getState().clients, clientId)?.healthNotesClientChangedAt;
      if (!changedAt) return;
      await clientHealth?.acknowledge(clientId, changedAt);
      dispatch({ type: 'ACKNOWLEDGE_CLIENT_HEALTH_NOTES', payload: { clientId } });
    },

    /**
     * Takes over what clients have written about themselves. One who joins may bring a card, and the workouts of
     * years with it, and one who leaves has cancelled his sessions: that takes a load.
     */
    async refreshCards(): Promise<void> {
      if (!clientJoined || !isSettled()) return;
      const before = getState().clients;
      const cards = await clientJoined.listAll();
      // An answer from before an edit would undo it until the next one.
      const unedited = cards.filter(({ id }) => findById(before, id) === findById(getState().clients, id));
      dispatch({ type: 'MERGE_CLIENT_ENTRIES', payload: unedited });
      const isNews = (card: Client) =>
        cameOrWentAt(card) &&
        [before, getState().clients].every((cards) => cameOrWentAt(findById(cards, card.id)) !== cameOrWentAt(card));
      // A card that has been deleted here is on the server until the save is through, and would pass for a new one.
      if (isSettled() && cards.some(isNews)) reload();
    },

    /** Or that he has left. */
    async acknowledgeClientJoined(clientId: string): Promise<void> {
      const card = findById(getState().clients, clientId);
      const seen = cameOrWentAt(card);
      if (!seen) return;
      await (card?.clientLeftAt ? clientJoined?.acknowledgeLeft : clientJoined?.acknowledge)?.(clientId, seen);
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
    clientsTrainWith: clientWorkouts?.anyWithExercise,
  };
}

/** A card never has both marks. */
function cameOrWentAt(card: Client | undefined): Instant | undefined {
  return card?.clientLeftAt ?? card?.clientJoinedAt;
}
