/*
 * Shows a client's balance with its explanation and opens the sheets and dialogs that act on it.
 * The figures are derived from the store slices on render, and changes go out through addPayment,
 * updatePayment and deletePayment. Editing or deleting starts in the list of moves: the list
 * closes, the payment is looked up by id, and the form or the confirmation takes over. Forgiving a
 * debt also ends as added payments, so it can be undone by deleting them.
 */
import { useMemo, useState } from 'react';
import { nowInstant } from '@/core/dates/instant';
import { useToday } from '@/core/dates/useClock';
import { formatSessionCount } from '@/core/text/plural';
import { formatRubleAmount, formatRublesAbs } from '@/model/money/amounts';
import { clientAccountMoves } from '@/model/money/balance/accountMoves';
import { balanceExplanation, clientBalanceSummary } from '@/model/money/balance/balanceSummary';
import { paymentTarget } from '@/model/money/balance/contractCost';
import { contractsOfClient, isRunningContract } from '@/model/money/contracts/contractIndex';
import { forgivenPayments } from '@/model/money/payments/closingPayments';
import { isForgivenPayment } from '@/model/money/payments/paymentSums';
import { trainsOnAnothers } from '@/model/money/sharing/usableContracts';
import type { Client } from '@/model/records/client';
import type { Payment } from '@/model/records/payment';
import { byId } from '@/model/slices/sliceIndex';
import { AmountLine, BigFigure } from '@/money/figures/Figures';
import { PaymentGuideSheet } from '@/money/guide/PaymentGuideSheet';
import { PaymentForm } from '@/money/payments/PaymentForm';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { IconButton } from '@/ui/controls/IconButton';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Icon } from '@/ui/icons/Icon';
import { AccountMovesSheet } from './AccountMovesSheet';
import './ClientAccountPanel.css';

/**
 * These slices are all that the balance functions below receive as `books`, so a rule that starts
 * reading another part of the state needs it listed here.
 */
const SLICES = [
  'clients',
  'activeContracts',
  'payments',
  'contractEvents',
  'sessions',
  'programPurchases',
  'regulation',
  'clientPolicyOverrides',
] as const;

interface ClientAccountPanelProps {
  readonly client: Client;
  /**
   * Takes away paying, issuing and forgiving, and passes no actions to the guide or to the list of
   * moves. The figures and the moves stay visible.
   */
  readonly readOnly: boolean;
  readonly onIssue: () => void;
}

/** What a client owes or has paid ahead, why, and the ways to change that. */
export function ClientAccountPanel({ client, readOnly, onIssue }: ClientAccountPanelProps) {
  const { id: clientId, payerClientId } = client;
  const books = useAppSlices(SLICES);
  const today = useToday();
  const { addPayment, updatePayment, deletePayment } = useAppActions();
  // One value for three sheets, so at most one of them is open. The payment form and the removal
  // dialog keep their own state.
  const [sheet, setSheet] = useState<'guide' | 'moves' | 'forgive' | null>(null);
  // Without `edited` the form records a new payment.
  const form = useRecordSheet<{ readonly edited?: Payment }>();
  // The record supplies the texts of the removal dialog, and `open` its visibility. The dialog is
  // not rendered until a payment has been picked.
  const removal = useRecordSheet<Payment>();

  const summary = clientBalanceSummary(clientId, today, books, payerClientId);
  // The memo helps only while useAppSlices returns the same object for unchanged slices, because
  // `books` is compared by identity.
  const moves = useMemo(() => clientAccountMoves(clientId, books), [clientId, books]);
  const contracts = contractsOfClient(books.activeContracts, clientId);
  // Two names are enough to tell none, one and several running packages apart. With packages A and
  // B both running, `anotherLive` is B and `onlyPackage` becomes undefined, so neither is
  // preferred.
  const [live, anotherLive] = contracts.filter(isRunningContract);
  const onlyPackage = anotherLive ? undefined : live;
  // One package tells its own rest below, and who trains on another's package has no sessions here.
  const tellsSessions = anotherLive || (!live && !trainsOnAnothers(client, books.activeContracts));
  // Used for new payments only. With no running package, or with several, paymentTarget is given
  // undefined in place of a contract. An edited payment keeps the contract it already has.
  const payableId = paymentTarget(onlyPackage, books.payments);
  // `money` carries a sign: below zero is debt, above zero is prepayment, and at zero no figure is
  // shown.
  const { money, sessions, unpaidSessions } = summary;
  const edited = form.record?.edited;

  const close = () => setSheet(null);
  const pay = () => form.show({});
  // Undefined when there is nothing to list, which hides the button here and gives the guide no
  // way to open the list.
  const showMoves = moves.length > 0 ? () => setSheet('moves') : undefined;

  // Turns a step that needs a payment into a handler that takes its id, as the rows know only ids.
  // The list is closed before the next dialog opens. If the payment is no longer in the books,
  // closing is all that happens.
  function fromMoves(next: (payment: Payment) => void) {
    return (paymentId: string) => {
      const payment = byId(books.payments).get(paymentId);
      close();
      if (payment) next(payment);
    };
  }

  function forgive() {
    close();
    // Offered only for a debt, so the sign is flipped: with money at -1500, the amount to forgive
    // is 1500. The result is a list, and each payment in it is added separately.
    for (const payment of forgivenPayments(clientId, -money, books, today, nowInstant())) addPayment(payment);
  }

  return (
    <div className="stack" data-testid="client-account">
      <div className="client-account__summary">
        <p className="client-account__label">Счёт клиента</p>
        <IconButton
          aria-label="Как устроены оплата и списание"
          data-testid="client-account-guide"
          onClick={() => setSheet('guide')}
        >
          <Icon name="info" size={20} />
        </IconButton>
        {money !== 0 && (
          <BigFigure tone={money < 0 ? 'bad' : 'good'} testId="client-account-money">
            <span className="client-account__word">{money < 0 ? 'Долг' : 'Предоплата'}</span> {formatRublesAbs(money)}
          </BigFigure>
        )}
        {tellsSessions && (
          <p data-testid="client-account-sessions">
            <b>{formatSessionCount(sessions)}</b> на счёте
          </p>
        )}
        {unpaidSessions > 0 && (
          <AmountLine label="Без оплаты" tone="bad" testId="client-account-unpaid">
            {formatSessionCount(unpaidSessions)}
          </AmountLine>
        )}
        <p className="small muted" data-testid="client-account-why">
          {balanceExplanation(summary, clientId, books)}
        </p>
      </div>

      <div className="client-account__actions">
        {showMoves && (
          <Button
            variant="secondary"
            className="client-account__moves"
            data-testid="client-account-moves-open"
            onClick={showMoves}
          >
            <Icon name="wallet" size={18} />
            <span className="grow">Движения по счёту</span>
            <Icon name="chevron" size={18} />
          </Button>
        )}
        {!readOnly && (
          <>
            <Button data-testid="client-account-pay" onClick={pay}>
              Внести оплату
            </Button>
            <Button variant="secondary" data-testid="client-account-issue" onClick={() => onIssue()}>
              Новый блок
            </Button>
          </>
        )}
      </div>
      {!readOnly && money < 0 && (
        <Button variant="ghost" size="sm" data-testid="client-account-forgive" onClick={() => setSheet('forgive')}>
          Простить долг
        </Button>
      )}

      <PaymentGuideSheet
        role="coach"
        open={sheet === 'guide'}
        actions={readOnly ? undefined : { pay, issue: onIssue, moves: showMoves }}
        onClose={close}
      />
      <AccountMovesSheet
        open={sheet === 'moves'}
        moves={moves}
        contracts={contracts}
        actions={
          readOnly
            ? undefined
            : { onEdit: fromMoves((it) => form.show({ edited: it })), onDelete: fromMoves(removal.show) }
        }
        onClose={close}
      />
      <Modal
        open={form.open}
        title={edited ? 'Изменить оплату' : 'Внести оплату'}
        closeOnBackdrop={false}
        onClose={form.close}
      >
        <PaymentForm
          key={form.key}
          clientId={clientId}
          contractId={edited ? edited.contractId : payableId}
          initial={edited}
          submitLabel="Внести оплату"
          onCancel={form.close}
          onSubmit={(payment) => {
            form.close();
            // `edited` was read when this form was rendered, so closing the form just before does
            // not turn an update into a new payment.
            if (edited) updatePayment(payment);
            else addPayment(payment);
          }}
        />
      </Modal>
      <ConfirmModal
        open={sheet === 'forgive'}
        title="Простить долг?"
        message={`Долг ${formatRublesAbs(money)} спишется со счёта клиента. В доход не попадёт, в «Движениях по счёту» останется запись «Долг прощён» — удалите её, и долг вернётся.`}
        confirmLabel="Простить долг"
        variant="danger"
        onCancel={close}
        onConfirm={forgive}
      />
      {removal.record && (
        <ConfirmModal
          open={removal.open}
          {...removalTexts(removal.record)}
          variant="danger"
          onCancel={removal.close}
          onConfirm={() => {
            removal.close();
            if (removal.record) deletePayment(removal.record.id);
          }}
        />
      )}
    </div>
  );
}

/**
 * Words the warning by what deleting would do to the balance: removing a forgiven debt brings the
 * debt back, and removing a refund makes the sum count as paid again.
 */
function removalTexts(payment: Payment) {
  const amount = formatRubleAmount(payment.amount);
  // Asked before the kind, because a forgiven debt is stored as a payment too and would otherwise
  // get the text of an ordinary one, with no word of the returning debt.
  if (isForgivenPayment(payment)) {
    return { title: 'Удалить «Долг прощён»?', message: `Долг ${amount} вернётся на счёт клиента.` };
  }
  if (payment.kind === 'refund') {
    return { title: 'Удалить возврат?', message: `${amount} снова будут считаться оплаченными.` };
  }
  return { title: 'Удалить оплату?', message: 'Оплата пропадёт со счёта клиента. Это действие нельзя отменить.' };
}
