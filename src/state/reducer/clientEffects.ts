import { type Patch, patched, sameValue } from '@/core/fields';
import type { ClientFormFields } from '@/model/clients/clientFormValues';
import { mergeClientsInState } from '@/model/clients/clientMerge';
import { enteredByCoach } from '@/model/clients/enteredByCoach';
import { normalizeHealthNotes, withHealthNotes, withoutHealthNotesChangeMark } from '@/model/clients/healthNotes';
import { sanitizeFamilyLink } from '@/model/money/sharing/familyLinks';
import type { ById } from '@/model/records/action';
import type { AppState } from '@/model/records/appState';
import type { Client, ClientSwitches, FriendRequest } from '@/model/records/client';
import type { AttentionSnoozeEntry, Note } from '@/model/records/note';
import type { Instant } from '@/model/records/values';
import { amendById, findById, removeById, updateById, updateEach, withEntry } from '@/model/slices/listEdits';
import { removeClient } from './clientRemoval';
import { type Changes, type Effects, UNCHANGED } from './effect';

interface OfClient {
  readonly clientId: string;
}

export const clientEffects = {
  ADD_CLIENT: ({ clients }, client: Client) => ({ clients: [sanitizeFamilyLink(clients, client), ...clients] }),

  UPDATE_CLIENT: ({ clients }, { id, ...fields }: ById & Patch<ClientFormFields>) => ({
    clients: updateById(clients, id, (stored) => sanitizeFamilyLink(clients, patched(stored, fields))),
  }),

  SET_CLIENT_HEALTH_NOTES: (state, { clientId, text }: OfClient & { text: string }) =>
    editClient(state, clientId, (client) =>
      withoutHealthNotesChangeMark(withHealthNotes(client, normalizeHealthNotes(text))),
    ),

  MERGE_CLIENT_ENTRIES: ({ clients }, incoming: readonly Client[]) => ({
    clients: updateEach(clients, (client) => {
      const stored = findById(incoming, client.id);
      if (!stored) return client;
      const { healthNotes, healthNotesClientChangedAt, phone, gender, birthDate, ownEntries } = stored;
      // What the coach enters on another device comes with the document: taken from here, it would be sent once more.
      const isOwnNews =
        !sameValue(ownEntries, client.ownEntries) && sameValue(enteredByCoach(stored), enteredByCoach(client));
      const own = isOwnNews ? { phone, gender, birthDate, ownEntries } : {};
      return patched<Client>(client, { healthNotes, healthNotesClientChangedAt, ...own });
    }),
  }),

  ACKNOWLEDGE_CLIENT_HEALTH_NOTES: (state, { clientId }: OfClient) =>
    editClient(state, clientId, withoutHealthNotesChangeMark),

  ACKNOWLEDGE_CLIENT_JOINED: (state, { clientId }: OfClient) =>
    editClient(state, clientId, (client) =>
      patched<Client>(client, { clientJoinedAt: undefined, clientLeftAt: undefined }),
    ),

  SET_CLIENT_SWITCHES: (state, { clientId, switches }: OfClient & { switches: Patch<ClientSwitches> }) =>
    editClient(state, clientId, (client) => patched<Client>(client, switches)),

  ARCHIVE_CLIENT: ({ clients }, { id }: ById) => ({ clients: amendById(clients, id, { status: 'archived' }) }),

  RESTORE_CLIENT: ({ clients }, { id }: ById) => ({ clients: amendById(clients, id, { status: 'active' }) }),

  MERGE_CLIENTS: (state, { keepId, mergeId }: { keepId: string; mergeId: string }) =>
    mergeClientsInState(state, keepId, mergeId),

  REMOVE_CLIENT: (state, { id }: ById) => removeClient(state, id),

  MERGE_FRIEND_REQUESTS: (state, friendRequests: readonly FriendRequest[]) =>
    sameValue(state.friendRequests, friendRequests) ? UNCHANGED : { friendRequests },

  // Without a card: the friend withdrew while the coach was deciding.
  ACCEPT_FRIEND_REQUEST: (
    { clients, friendRequests },
    { requestId, client, resolvedAt }: { requestId: string; client: Client | null; resolvedAt: Instant },
  ) => {
    if (findById(friendRequests, requestId)?.status !== 'pending') return UNCHANGED;
    return {
      clients: client && !findById(clients, client.id) ? [client, ...clients] : clients,
      friendRequests: amendById(friendRequests, requestId, {
        status: client ? 'accepted' : 'withdrawn',
        clientId: client?.id ?? null,
        resolvedAt,
      }),
    };
  },

  DECLINE_FRIEND_REQUEST: (
    { friendRequests },
    { requestId, resolvedAt }: { requestId: string; resolvedAt: Instant },
  ) =>
    findById(friendRequests, requestId)?.status === 'pending'
      ? { friendRequests: amendById(friendRequests, requestId, { status: 'declined', resolvedAt }) }
      : UNCHANGED,

  ADD_NOTE: ({ notes }, note: Note) => ({ notes: [note, ...notes] }),

  TOGGLE_NOTE: ({ notes }, { id }: ById) => ({
    notes: updateById(notes, id, (note) => ({ ...note, done: !note.done })),
  }),

  DELETE_NOTE: ({ notes }, { id }: ById) => ({ notes: removeById(notes, id) }),

  SNOOZE_ATTENTION_ITEM: ({ attentionSnooze }, { itemId, ...entry }: AttentionSnoozeEntry & { itemId: string }) => ({
    attentionSnooze: withEntry(attentionSnooze, itemId, entry),
  }),
} satisfies Effects;

function editClient({ clients }: AppState, id: string, edit: (client: Client) => Client): Changes {
  return { clients: updateById(clients, id, edit) };
}
