import { useToday } from '@/core/dates/useClock';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatRubleAmount } from '@/model/money/amounts';
import type { MoneyBooks } from '@/model/money/balance/balanceSummary';
import { isRefunded } from '@/model/money/balance/contractCost';
import type { ContractFinance } from '@/model/money/balance/contractFinance';
import { accountAfterCancellation } from '@/model/money/contracts/accountAfterCancellation';
import { roomForSessions } from '@/model/money/contracts/deductedUnits';
import { pauseLimitWarning, pauseTermText } from '@/model/money/packages/pauseLimits';
import type { RefundOffer } from '@/model/money/payments/closingPayments';
import type { Contract } from '@/model/records/contract';
import { policyOfClient } from '@/model/regulation/effectivePolicy';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useKeptWhileClosing } from '@/ui/dialogs/useDialog';
import { AdjustSessionsSheet } from './AdjustSessionsSheet';
import type { ContractAction, StatusChange } from './ContractMenu';
import { ContractPriceSheet } from './ContractPriceSheet';
import { ExtendExpirySheet } from './ExtendExpirySheet';
import { RefundSheet } from './RefundSheet';
import { ReplacePairSheet } from './ReplacePairSheet';

const PAUSE_SLICES = ['regulation', 'clientPolicyOverrides', 'contractEvents'] as const;

interface Subject {
  readonly contract: Contract;
  readonly finance: ContractFinance;
  readonly refund: RefundOffer;
  readonly books: MoneyBooks;
}

interface ContractDialogProps<Action = ContractAction> {
  readonly action: Action;
  readonly open: boolean;
  readonly subject: Subject;
  readonly onClose: () => void;
  readonly onChoose: (next: ContractAction) => void;
}

/** The dialog of one action of the cockpit. */
export function ContractDialog({ action, open, subject: current, onClose, onChoose }: ContractDialogProps) {
  // The action changes the figures at once, and the dialog is still in sight while it slides away.
  const subject = useKeptWhileClosing(open, current);
  const sheet = { open, contract: subject.contract, onClose };
  switch (action) {
    case 'adjust':
      return <AdjustSessionsSheet {...sheet} />;
    case 'extend':
      return <ExtendExpirySheet {...sheet} />;
    case 'price':
      return <ContractPriceSheet {...sheet} />;
    case 'replace-pair':
      return <ReplacePairSheet {...sheet} />;
    case 'refund':
      return <RefundSheet {...sheet} offer={subject.refund} />;
    case 'refund-first':
      return <RefundSheet {...sheet} offer={subject.refund} onRefunded={() => onChoose('cancel')} />;
    case 'pause':
    case 'resume':
    case 'complete':
    case 'cancel':
      return <StatusConfirmation action={action} open={open} subject={subject} onClose={onClose} onChoose={onChoose} />;
  }
}

function StatusConfirmation({ action, open, subject, onClose, onChoose }: ContractDialogProps<StatusChange>) {
  const change = useAppActions()[`${action}Contract`];
  const pauseRules = usePauseRules(subject.contract);
  return (
    <ConfirmModal
      open={open}
      {...statusTexts(action, subject, pauseRules)}
      onCancel={onClose}
      onConfirm={() => {
        onClose();
        change(subject.contract.id);
      }}
    >
      {action === 'cancel' && subject.refund.amount > 0 && (
        <Button data-testid="contract-refund-first" onClick={() => onChoose('refund-first')}>
          Оформить возврат
        </Button>
      )}
    </ConfirmModal>
  );
}

/** What the client's rules say of a pause. The coach may go beyond them. */
function usePauseRules(contract: Contract) {
  const { regulation, clientPolicyOverrides, contractEvents } = useAppSlices(PAUSE_SLICES);
  const today = useToday();
  const policy = policyOfClient(regulation, clientPolicyOverrides, contract.clientId);
  return {
    term: pauseTermText(policy, today),
    warning: pauseLimitWarning(contract, contractEvents, policy, today),
  };
}

function statusTexts(action: StatusChange, subject: Subject, { term, warning }: ReturnType<typeof usePauseRules>) {
  const { sessionsLeft } = subject.contract;
  switch (action) {
    case 'pause':
      return {
        title: 'Приостановить договор?',
        message: ['Договор перейдёт в статус «На паузе». Вы сможете возобновить его в любой момент.', term]
          .filter(Boolean)
          .join(' '),
        warning,
        confirmLabel: 'Приостановить',
      };
    case 'resume':
      return {
        title: 'Возобновить договор?',
        message: 'Договор переходит в статус «Активен».',
        warning,
        confirmLabel: 'Возобновить',
      };
    case 'complete':
      return {
        title: 'Завершить договор?',
        message: 'Договор перейдёт в статус «Завершён» и не вернётся в активный без отдельного решения.',
        warning:
          sessionsLeft > 0
            ? `Остались неиспользованные занятия: ${formatDecimalComma(sessionsLeft)}. При завершении они не возвращаются.`
            : null,
        confirmLabel: 'Завершить договор',
        variant: 'danger' as const,
      };
    case 'cancel':
      return {
        title: 'Отменить договор?',
        message: 'Договор останется в истории, но больше не будет считаться активным.',
        warning: cancelWarning(subject),
        confirmLabel: subject.refund.amount > 0 ? 'Отменить без возврата' : 'Отменить договор',
        variant: 'danger' as const,
      };
  }
}

/** Only a running package can be refunded: the money of a cancelled one lies on the client's account. */
function cancelWarning({ contract, finance, refund, books }: Subject): string | null {
  if (refund.amount <= 0 && finance.totalPaid <= 0) return null;
  const account = accountAfterCancellation(contract, books);
  const forgetsCorrections =
    !isRefunded(contract, books.payments) && roomForSessions(contract, books.contractEvents) < contract.sessionsTotal;
  return [
    refund.amount > 0
      ? `Клиенту можно вернуть ${formatRubleAmount(refund.amount)}. После отмены возврат не оформить.`
      : 'По договору есть платежи. Возврат при необходимости выполняется вручную.',
    account > 0 && `На счёте клиента будет предоплата ${formatRubleAmount(account)}.`,
    forgetsCorrections && 'Занятия, списанные вручную, не учтутся.',
  ]
    .filter(Boolean)
    .join(' ');
}
