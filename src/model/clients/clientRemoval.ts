import { sumOf } from '@/core/arithmetic';
import { listOfNames } from '@/core/text/listOfNames';
import { formatSessionCount } from '@/core/text/plural';
import { isAddedByClient } from '@/model/body/bodyRecords';
import { isContractExhausted } from '@/model/money/contracts/contractIndex';
import { openContractsOfClient } from '@/model/money/packages/packageLists';
import type { AppState } from '@/model/records/appState';
import type { BodyRecord } from '@/model/records/body';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { findById } from '@/model/slices/listEdits';
import { presentClients } from './presentClients';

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

/** Who else still has sessions on the client's packages: his wards and his pair partners. */
export function packageSharersText(
  clientId: string,
  { clients, activeContracts }: Pick<AppState, 'clients' | 'activeContracts'>,
): string | null {
  const sharersOf = ({ pairClientId }: Contract) =>
    presentClients(clients).filter(({ id, payerClientId }) => id === pairClientId || payerClientId === clientId);
  const shared = openContractsOfClient(clientId, activeContracts).filter(
    (contract) => !isContractExhausted(contract) && sharersOf(contract).length > 0,
  );
  if (shared.length === 0) return null;
  const names = [...new Set(shared.flatMap(sharersOf))].map(({ name }) => name);
  const verb = names.length === 1 ? 'занимается' : 'занимаются';
  const left = formatSessionCount(sumOf(shared, ({ sessionsLeft }) => sessionsLeft));
  return `По пакету ${verb} ${listOfNames(names)}: осталось ${left}.`;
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

/** What is still running for a client who is about to be archived. */
export function clientArchiveWarning(
  clientId: string,
  state: Pick<AppState, 'activeContracts' | 'sessions'>,
  today: LocalDate,
): string | null {
  const hasContract = state.activeContracts.some(
    (contract) => contract.clientId === clientId && contract.status === 'active',
  );
  const hasPlans = sessionsOfClient(state.sessions, clientId).some(
    ({ status, date }) => status === 'planned' && date >= today,
  );
  if (hasContract && hasPlans) return 'Внимание: у клиента есть активный договор и запланированные тренировки.';
  if (hasContract) return 'Внимание: у клиента есть активный договор.';
  return hasPlans ? 'Внимание: есть запланированные тренировки.' : null;
}
