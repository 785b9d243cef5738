/*
 * Picks the dialog for an action on a package: a sheet for those that need input, a confirmation
 * for a change of status. For a confirmation, `useFacts` gathers what the rules and the accounts
 * say, `statusTexts` words it, and `betterAction` may offer another step. Such an offer goes back
 * through `onChoose`, and the parent then passes in the new action. Figures are held while a
 * dialog closes, so the order of closing first and changing second matters.
 */
import { useToday } from '@/core/dates/useClock';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatRubleAmount } from '@/model/money/amounts';
import { type MoneyBooks, moneyOnAccount } from '@/model/money/balance/balanceSummary';
import { isRefunded } from '@/model/money/balance/contractCost';
import type { ContractFinance } from '@/model/money/balance/contractFinance';
import { accountAfterCancellation, unpaidAfterCancellation } from '@/model/money/contracts/accountAfterCancellation';
import { roomForSessions } from '@/model/money/contracts/deductedUnits';
import { pauseLimitWarning, pauseTermText } from '@/model/money/packages/pauseLimits';
import type { RefundOffer } from '@/model/money/payments/closingPayments';
import { isRefundPromised } from '@/model/money/payments/promisedRefunds';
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

/**
 * What `useFacts` reads from the store by itself. The payments and other accounts arrive with the
 * subject, as `books`.
 */
const SLICES = ['regulation', 'clientPolicyOverrides', 'contractEvents', 'sessions'] as const;

/**
 * The package with the figures worked out for it. They describe one moment and have to be replaced
 * together, which is why they are held as one object while the dialog closes.
 */
interface Subject {
  readonly contract: Contract;
  readonly finance: ContractFinance;
  readonly refund: RefundOffer;
  readonly books: MoneyBooks;
}

/**
 * The type parameter lets `StatusConfirmation` accept only the changes of status, while `onChoose`
 * still takes any action, as the offered step may be a refund.
 */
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
  // The props shared by all sheets. The contract is the held one, so a sheet shows the figures
  // from before its own change until it is gone.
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
    // A refund as the first of two steps. The sheet only reports that it is done, and choosing
    // `complete` next opens the confirmation, so the package does not end without a second
    // consent.
    case 'refund-then-complete':
      return <RefundSheet {...sheet} offer={subject.refund} onRefunded={() => onChoose('complete')} />;
    case 'refund-then-cancel':
      return <RefundSheet {...sheet} offer={subject.refund} onRefunded={() => onChoose('cancel')} />;
    case 'pause':
    case 'resume':
    case 'complete':
    case 'cancel':
      return <StatusConfirmation action={action} open={open} subject={subject} onClose={onClose} onChoose={onChoose} />;
  }
}

/**
 * The confirm button always carries out the action first asked for, even when a better one is
 * offered. The offer is an extra button inside the dialog, and pressing it changes nothing in the
 * package yet.
 */
function StatusConfirmation({ action, open, subject, onClose, onChoose }: ContractDialogProps<StatusChange>) {
  // The name of the store action is built from the status change: `pause` calls `pauseContract`. A
  // new kind of change therefore needs a store action named in the same way.
  const change = useAppActions()[`${action}Contract`];
  const facts = useFacts(subject);
  const better = betterAction(action, subject, facts);
  return (
    <ConfirmModal
      open={open}
      {...statusTexts(action, subject, facts)}
      onCancel={onClose}
      onConfirm={() => {
        // Closing comes first, so that the subject is held before the change alters its figures.
        // In the other order the texts could switch while the dialog is still in sight.
        onClose();
        change(subject.contract.id);
      }}
    >
      {better && (
        <Button
          data-testid={better === 'complete' ? 'contract-complete-instead' : 'contract-refund-first'}
          onClick={() => onChoose(better)}
        >
          {better === 'complete' ? 'Завершить договор' : 'Оформить возврат'}
        </Button>
      )}
    </ConfirmModal>
  );
}

type Facts = ReturnType<typeof useFacts>;

/** What the client's rules say of a pause and of a refund, and what a cancellation leaves unpaid. */
function useFacts(subject: Subject) {
  // `promised` is narrower than the amount of the refund: it needs sessions left and a policy that
  // promises the money, and is 0 otherwise. `unpaid` counts sessions and not money, and stays 0
  // for a package nobody has paid for, as its cancellation takes no payment away from them.
  const { contract, refund, books } = subject;
  const { regulation, clientPolicyOverrides, contractEvents, sessions } = useAppSlices(SLICES);
  const today = useToday();
  const policy = policyOfClient(regulation, clientPolicyOverrides, contract.clientId);
  return {
    pauseTerm: pauseTermText(policy, today),
    // The coach may go beyond them.
    pauseWarning: pauseLimitWarning(contract, contractEvents, policy, today),
    promised: contract.sessionsLeft > 0 && isRefundPromised(policy) ? refund.amount : 0,
    unpaid: isPaid(subject) ? unpaidAfterCancellation(contract, books, sessions) : 0,
  };
}

/** What the coach should rather do, first or instead. */
function betterAction(action: StatusChange, { refund }: Subject, { promised, unpaid }: Facts) {
  // Completing is held up only by a refund the rules promise. One that is merely possible brings
  // no offer here.
  if (action === 'complete' && promised > 0) return 'refund-then-complete';
  if (action !== 'cancel') return null;
  // For a cancellation the refund goes first, whatever is unpaid. An amount of 3000 with 2 unpaid
  // sessions gives `refund-then-cancel`, no amount with 2 unpaid gives `complete`, and neither
  // gives no offer.
  if (refund.amount > 0) return 'refund-then-cancel';
  return unpaid > 0 ? 'complete' : null;
}

/**
 * The result is spread into the confirmation, so its keys must be props of `ConfirmModal`. Where
 * money could still be returned, the confirm label says that it will not be, because pressing it
 * skips the refund offered beside it.
 */
function statusTexts(action: StatusChange, subject: Subject, facts: Facts) {
  switch (action) {
    case 'pause':
      return {
        title: 'Приостановить договор?',
        message: ['Договор перейдёт в статус «На паузе». Вы сможете возобновить его в любой момент.', facts.pauseTerm]
          .filter(Boolean)
          .join(' '),
        warning: facts.pauseWarning,
        confirmLabel: 'Приостановить',
      };
    case 'resume':
      return {
        title: 'Возобновить договор?',
        message: 'Договор переходит в статус «Активен».',
        warning: facts.pauseWarning,
        confirmLabel: 'Возобновить',
      };
    case 'complete':
      return {
        title: 'Завершить договор?',
        message: 'Договор перейдёт в статус «Завершён» и не вернётся в активный без отдельного решения.',
        warning: completeWarning(subject, facts),
        confirmLabel: facts.promised > 0 ? 'Завершить без возврата' : 'Завершить договор',
        variant: 'danger' as const,
      };
    case 'cancel':
      return {
        title: 'Отменить договор?',
        message: 'Договор останется в истории, но больше не будет считаться активным.',
        warning: cancelWarning(subject, facts),
        confirmLabel: subject.refund.amount > 0 ? 'Отменить без возврата' : 'Отменить договор',
        cancelLabel: 'Не отменять',
        variant: 'danger' as const,
      };
  }
}

/**
 * `null` leaves the warning out. Without sessions left there is nothing to lose. Otherwise the
 * unused sessions are named, and a promised refund is put before them, as it can no longer be made
 * afterwards.
 */
function completeWarning({ contract, refund, books }: Subject, { promised }: Facts): string | null {
  // Its money has gone back.
  if (contract.sessionsLeft <= 0 || (refund.amount <= 0 && isRefunded(contract, books.payments))) return null;
  const left = `Остались неиспользованные занятия: ${formatDecimalComma(contract.sessionsLeft)}. При завершении они не возвращаются.`;
  return promised > 0
    ? `По вашим правилам клиенту положен возврат ${formatRubleAmount(promised)}. После завершения его не оформить. ${left}`
    : left;
}

/** The money may have been booked on the account. Then the cancellation sets it free. */
function isPaid({ contract, finance, books }: Subject): boolean {
  // A debt is raised to zero before the comparison. With an account at -500 and 0 after the
  // cancellation, the rise only reflects the debt and does not count as payment. With 2000 now and
  // 5000 after, 3000 was tied up in this package, so it counts as paid.
  const account = Math.max(0, moneyOnAccount(contract.clientId, books));
  return finance.totalPaid > 0 || accountAfterCancellation(contract, books) > account;
}

/** Only a running package can be refunded: the money of a cancelled one lies on the client's account. */
function cancelWarning(subject: Subject, { unpaid }: Facts): string | null {
  const { contract, finance, refund, books } = subject;
  // Passing this line means that at least one sentence below applies: there is a refund, a
  // payment, or a positive account after the cancellation. So the joined text is never empty.
  if (refund.amount <= 0 && !isPaid(subject)) return null;
  const account = accountAfterCancellation(contract, books);
  // Room for fewer sessions than the package holds shows that some were written off by hand, for
  // example room for 8 out of 10. After a refund this is not mentioned.
  const forgetsCorrections =
    !isRefunded(contract, books.payments) && roomForSessions(contract, books.contractEvents) < contract.sessionsTotal;
  // Sentences that do not apply come out as `false` and are dropped before joining. The first
  // entry chooses between the refund and earlier payments, so the two never stand together. The
  // advice to complete instead appears only without a refund, in step with the offer of
  // `betterAction`.
  return [
    refund.amount > 0
      ? `Клиенту можно вернуть ${formatRubleAmount(refund.amount)}. После отмены возврат не оформить.`
      : finance.totalPaid > 0 && 'По договору есть платежи. Возврат при необходимости выполняется вручную.',
    account > 0 && `На счёте клиента будет предоплата ${formatRubleAmount(account)}.`,
    unpaid > 0 && `Проведённые занятия станут неоплаченными: ${formatDecimalComma(unpaid)}.`,
    unpaid > 0 && refund.amount <= 0 && 'Если они были, договор нужно завершить, а не отменять.',
    forgetsCorrections && 'Занятия, списанные вручную, не учтутся.',
  ]
    .filter(Boolean)
    .join(' ');
}
