/*
 * Picks the tone and the text of the payment line for one session. The checks run in a fixed order
 * and the first that applies ends the search: a session without a charge, unpaid sessions, a
 * payer's package, no running package, and at last the number of sessions left. All but the first
 * judge the packages by the session's own day.
 */
import { formatDecimalComma } from '@/core/text/numbers';
import { contractsOfClient, isRunningContract } from '@/model/money/contracts/contractIndex';
import { contractsOnDay } from '@/model/money/packages/burntPackages';
import { clientBalanceLabel, contractSessionsLeft } from '@/model/money/packages/sessionsLeft';
import { familyPayerSummary } from '@/model/money/sharing/usableContracts';
import { splitFullName } from '@/model/profile/personName';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import { ownSessionsLeft } from './ownSessionsLeft';

interface PaymentHint {
  readonly tone: 'danger' | 'warning' | 'muted';
  readonly text: string;
}

/** What the coach should know about a client's package when he sees the session in the day's list. */
export function sessionPaymentHint(
  session: Pick<Session, 'contractId' | 'date'>,
  client: Client,
  state: Pick<
    AppState,
    'clients' | 'activeContracts' | 'services' | 'serviceVariants' | 'sessions' | 'regulation' | 'clientPolicyOverrides'
  >,
): PaymentHint {
  const { clients, sessions } = state;
  if (session.contractId === null) return { tone: 'muted', text: 'без списания' };
  // Everything below has to use this list and not state.activeContracts, or the parts of one hint
  // would speak of different days.
  const contracts = contractsOnDay(session.date, state);
  const balance = clientBalanceLabel(client, contracts, sessions);
  if (balance.unpaid) return { tone: 'danger', text: `не оплачено: ${balance.value}` };

  const shared = familyPayerSummary(clients, contracts, client.id);
  if (shared?.payer) {
    const payer = `платит ${splitFullName(shared.payer.name).firstName}`;
    return hintFor(shared.left, `закончились · ${payer}`, `последнее · ${payer}`, payer);
  }

  const own = contractsOfClient(contracts, client.id);
  // A shared summary without a payer skips this branch and goes on to the count, even if the
  // client has no running package in his own name.
  if (!shared && !own.some(isRunningContract)) {
    return own.some(({ status }) => status === 'completed')
      ? { tone: 'danger', text: 'пакет закончился' }
      : { tone: 'warning', text: 'без пакета' };
  }

  const left = shared?.left ?? ownSessionsLeft(client, { ...state, activeContracts: contracts });
  // Null here means packages of several kinds, for which one total would mislead. The number in
  // left still decides whether the sessions are over or down to the last.
  const several = contractSessionsLeft(client, contracts) === null;
  const enough = several ? 'несколько пакетов' : `осталось ${formatDecimalComma(left)}`;
  return hintFor(left, 'занятия закончились', 'последнее занятие', enough);
}

/**
 * Up to 0 is over, above 0 and up to 1 is the last one, so 0.5 warns and 1.5 does not.
 */
function hintFor(left: number, none: string, last: string, enough: string): PaymentHint {
  if (left <= 0) return { tone: 'danger', text: none };
  return left <= 1 ? { tone: 'warning', text: last } : { tone: 'muted', text: enough };
}
