import { contractsOfClient, isContractExhausted } from '@/model/money/contracts/contractIndex';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';

/** Whose rules a client trains under: his payer's, unless he has sessions left on a package of his own. */
export function policyClientOf(
  { id, payerClientId = id }: Pick<Client, 'id' | 'payerClientId'>,
  contracts: readonly Contract[],
): string {
  const paysHimself = contractsOfClient(contracts, id).some((it) => it.status === 'active' && !isContractExhausted(it));
  return paysHimself ? id : payerClientId;
}
