import { isAddedByClient } from '@/model/body/bodyRecords';
import type { AppState } from '@/model/records/appState';
import type { BodyRecord } from '@/model/records/body';
import type { Client } from '@/model/records/client';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { findById } from '@/model/slices/listEdits';

type History = Pick<AppState, 'activeContracts' | 'payments' | 'sessions'>;

interface ClientHistoryFlags {
  readonly contracts: boolean;
  readonly payments: boolean;
  /** A no-show counts: it may have been charged. */
  readonly doneSessions: boolean;
}

/** What no save removes from the server, because the client wrote it himself. */
interface ClientCleanup {
  readonly healthNotes: boolean;
  readonly clientAnalysisIds: readonly string[];
  readonly clientMeasurementIds: readonly string[];
}

export function clientHistoryFlags(clientId: string, state: History): ClientHistoryFlags {
  return {
    contracts: state.activeContracts.some(
      (contract) => contract.clientId === clientId || contract.pairClientId === clientId,
    ),
    payments: state.payments.some((payment) => payment.clientId === clientId),
    doneSessions: sessionsOfClient(state.sessions, clientId).some(
      ({ status }) => isHeldStatus(status) || status === 'no_show',
    ),
  };
}

/** Such a client is removed completely; any other leaves a stub. */
export function clientHasNoHistory(clientId: string, state: History): boolean {
  const { contracts, payments, doneSessions } = clientHistoryFlags(clientId, state);
  return !contracts && !payments && !doneSessions;
}

export function clientDeletionBlockText({ contracts, payments, doneSessions }: ClientHistoryFlags): string | null {
  const items = [contracts && 'договоры', payments && 'платежи', doneSessions && 'проведённые тренировки'].filter(
    Boolean,
  );
  return items.length > 0 ? `У клиента есть история — ${items.join(', ')}. Такого клиента можно архивировать.` : null;
}

/** Enough of a deleted client to keep the finance reports readable, and nothing personal. */
export function deletedClientStub({ id, name, initials, color, joinedAt, sessionsLeft }: Client): Client {
  return {
    id,
    name,
    initials,
    color,
    joinedAt,
    sessionsLeft,
    status: 'deleted',
    goal: '',
    phone: '',
    tags: [],
    programId: null,
  };
}

/** Null when the card itself goes: the server then removes all that hangs on it. */
export function clientCleanup(
  clientId: string,
  state: History & Pick<AppState, 'clients' | 'bodyCompositionAnalyses' | 'bodyMeasurements'>,
): ClientCleanup | null {
  const client = findById(state.clients, clientId);
  if (!client || clientHasNoHistory(clientId, state)) return null;
  const ownIds = (records: readonly BodyRecord[]) =>
    records.filter((record) => record.clientId === clientId && isAddedByClient(record)).map(({ id }) => id);
  return {
    healthNotes: Boolean(client.healthNotes),
    clientAnalysisIds: ownIds(state.bodyCompositionAnalyses),
    clientMeasurementIds: ownIds(state.bodyMeasurements),
  };
}
