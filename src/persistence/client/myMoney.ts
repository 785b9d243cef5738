/** What the client reads of his money: payments, packages that he shares, rewards and the programs on sale. */

import { isRecord, textOrNull } from '@/core/narrow';
import type { RestSession } from '@/core/rest/restRequest';
import { callRpc } from '@/core/rest/restRequest';
import type { ClientRewards } from '@/model/client-app/clientBundle';
import type { SharedPackage } from '@/model/money/sharing/sharedPackages';
import type { ProgramOffer } from '@/model/money/shop/programOffers';
import type { Payment } from '@/model/records/payment';
import { asId, asIds, asNumber, asRows, asText } from '@/persistence/rows/columns';
import { fromPackageShareRow } from '@/persistence/rows/contractRows';
import { fromClientPaymentRow } from '@/persistence/rows/paymentRows';
import { fromRewardGrantRow, fromRewardRuleRow } from '@/persistence/rows/rewardRows';
import { procedureRows } from './procedureRows';

/**
 * The procedure gets no client id: whose payments come back is decided by the session alone.
 */
export async function listMyPayments(session: RestSession): Promise<Payment[]> {
  return (await procedureRows('list_my_payments', session)).map(fromClientPaymentRow);
}

/** The packages of others in which he is the second of a pair. */
export async function listPairPackages(session: RestSession): Promise<SharedPackage[]> {
  return (await procedureRows('list_pair_packages', session)).map(fromPackageShareRow);
}

/** The packages of the family member who pays for him. */
export async function listPayerPackages(session: RestSession): Promise<SharedPackage[]> {
  const rows = await procedureRows('list_payer_packages', session);
  // The `family` mark is what tells these packages from those of a pair once both are in one list.
  // `loadClientBundle` relies on it to pick them out of the known bundle when this read fails.
  return rows.map((row) => ({ ...fromPackageShareRow(row), family: true }));
}

export async function loadMyRewards(clientId: string, session: RestSession): Promise<ClientRewards> {
  const answer = await callRpc('my_rewards', {}, session);
  // An answer that is not an object is read as an empty one: the rewards are then off and the
  // lists are built from absent values, without an error. A failed call still rejects.
  const rewards = isRecord(answer) ? answer : {};
  // The grants take the client's id from the argument, and their rule and contract are set to null
  // over whatever the row mapper gave. In `shared`, a partner whose name is blank after trimming
  // is called «клиент», and only a literal `true` counts as done.
  return {
    enabled: rewards['enabled'] === true,
    rules: asRows(rewards['rules']).map(fromRewardRuleRow),
    grants: asRows(rewards['grants']).map((row) => ({
      ...fromRewardGrantRow(row),
      clientId,
      ruleId: null,
      contractId: null,
    })),
    offSale: asIds('sv', rewards['off_sale']),
    shared: asRows(rewards['shared']).map((row) => ({
      sessionId: asId('se', row['session_id']),
      partnerName: asText(row['partner_name']).trim() || 'клиент',
      partnerDone: row['partner_done'] === true,
    })),
  };
}

/**
 * Used both for the whole bundle and by `loadShops`, which reads the offers again. `text` is null
 * when the sale text is not a string, so a screen has to cope with an offer that has none.
 */
export async function listProgramShop(session: RestSession): Promise<ProgramOffer[]> {
  return (await procedureRows('client_program_shop', session)).map((row) => ({
    programId: asId('p', row['program_id']),
    name: asText(row['name']),
    weeks: asNumber(row['duration_weeks']),
    days: asNumber(row['days_count']),
    price: asNumber(row['sale_price']),
    text: textOrNull(row['sale_text']),
  }));
}
