import { sumOf } from '@/core/arithmetic';
import { listOfNames } from '@/core/text/listOfNames';
import { formatSessionCount } from '@/core/text/plural';
import { isContractExhausted } from '@/model/money/contracts/contractIndex';
import { openContractsOfClient } from '@/model/money/packages/packageLists';
import type { AppState } from '@/model/records/appState';
import type { Contract } from '@/model/records/contract';
import type { LocalDate } from '@/model/records/values';
import { sessionsOfClient } from '@/model/sessions/sessionIndex';
import { presentClients } from './presentClients';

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
