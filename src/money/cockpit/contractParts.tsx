/** What the cockpit of an open package and the record of a finished one both show. */
import type { ReactNode } from 'react';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatSessionCount } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import { contractOverage } from '@/model/money/balance/contractFinance';
import { isRunningContract } from '@/model/money/contracts/contractIndex';
import { contractUnitsUsedByOthers } from '@/model/money/sharing/usableContracts';
import type { Contract } from '@/model/records/contract';
import { SESSION_TYPE_LABELS } from '@/model/sessions/sessionTypeLabels';
import { byId } from '@/model/slices/sliceIndex';
import { Amount, Fact, Well } from '@/money/figures/Figures';
import { useAppSelector } from '@/state/store/storeHooks';
import './ContractCard.css';

export interface ContractProps {
  readonly contract: Contract;
}

export interface ContractSheetProps extends ContractProps {
  readonly open: boolean;
  readonly onClose: () => void;
}

/** A client has several packages: the id tells their elements apart. */
export function marksOf({ id }: Contract, testId: string) {
  return { 'data-testid': testId, 'data-contract-id': id };
}

/** A pair's package that a client has bought names nobody until the coach does. */
export function lacksPartner(contract: Contract): boolean {
  return isRunningContract(contract) && contract.sessionTypeSnapshot === 'pair' && contract.pairClientId === undefined;
}

/** A free block of the coach's own stands for sessions that were paid before he had the application. */
export function wasPaidEarlier({ serviceVariantId, priceSnapshot }: Contract): boolean {
  return serviceVariantId === null && priceSnapshot === 0;
}

export function ContractOverage({ contract }: ContractProps) {
  const events = useAppSelector((state) => state.contractEvents);
  const { units, money } = contractOverage(contract, events);
  if (units <= 0) return null;
  return (
    <div {...marksOf(contract, 'contract-overage')}>
      <Well>
        <p className="row row--wrap contract-price">
          <Amount tone="bad">Сверх блока {formatSessionCount(units)}</Amount>{' '}
          {money !== null && <Amount tone="bad">{formatRubleAmount(money)}</Amount>}
        </p>
        <p className="small muted">
          {money === null
            ? 'Цена не указана. Занятия сверх блока учтены без оплаты на общем счёте.'
            : 'Начислено за занятия сверх блока. Оплаты — на общем счёте.'}
        </p>
      </Well>
    </div>
  );
}

/** Entries of a `FactGrid`; the caller's own stand before the family's use. */
export function ContractFacts({ contract, children }: ContractProps & { readonly children?: ReactNode }) {
  const clients = byId(useAppSelector((state) => state.clients));
  const sessions = useAppSelector((state) => state.sessions);
  const events = useAppSelector((state) => state.contractEvents);
  const partner = clients.get(contract.pairClientId ?? '');
  const usage = contractUnitsUsedByOthers(contract, sessions, events).map(
    ({ clientId, units }) => `${clients.get(clientId)?.name || 'Клиент'} —\u00a0${formatDecimalComma(units)}`,
  );
  return (
    <>
      <Fact label="Тип тренировки" contractId={contract.id}>
        {SESSION_TYPE_LABELS[contract.sessionTypeSnapshot]}
      </Fact>
      {(partner || lacksPartner(contract)) && (
        <Fact label="Второй участник" testId="contract-pair-client" contractId={contract.id}>
          {partner?.name ?? (
            <>
              Не указан, <span className="small muted">добавьте в меню пакета</span>
            </>
          )}
        </Fact>
      )}
      {children}
      {usage.length > 0 && (
        <Fact label="Взяли по пакету" testId="contract-paid-usage" contractId={contract.id}>
          {usage.join(', ')}
        </Fact>
      )}
    </>
  );
}
