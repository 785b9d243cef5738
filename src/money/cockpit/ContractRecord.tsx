/*
 * Shows a contract as a record to read back: its facts, the reason it ended if there is one, and
 * its payments, newest first. The component reads all payments from the store, works out the
 * finance figures and hands the contract's own payments down to a foldable history. Two changes
 * can start here: prolonging a package that was closed by its date, and deleting a payment of a
 * cancelled contract, which goes through a confirmation first.
 */
import { useState } from 'react';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { formatPlainRubles } from '@/model/money/amounts';
import { computeContractFinance } from '@/model/money/balance/contractFinance';
import { isClosedByExpiry } from '@/model/money/packages/expiredPackages';
import {
  CONTRACT_STATUS_BADGES,
  expiredContractNote,
  formatExpiryShort,
  formatUsedOfTotal,
} from '@/model/money/packages/packageTexts';
import { PAYMENT_METHOD_LABELS } from '@/model/money/payments/paymentMethodLabels';
import { PAYMENT_STATUS_LABELS, PAYMENT_STATUS_VARIANTS } from '@/model/money/payments/paymentStatusLabels';
import { isForgivenPayment, newestPaymentsFirst } from '@/model/money/payments/paymentSums';
import type { Payment } from '@/model/records/payment';
import type { LocalDate } from '@/model/records/values';
import { Amount, Fact, FactGrid } from '@/money/figures/Figures';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { ListRow } from '@/ui/controls/ListRow';
import { ClauseDot } from '@/ui/controls/Phrase';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { ContractFacts, ContractOverage, type ContractProps, marksOf, wasPaidEarlier } from './contractParts';
import { ExtendExpirySheet } from './ExtendExpirySheet';

/** A longer history begins folded. */
const OPEN_HISTORY_PAYMENTS = 3;

/** A finished package: what it cost, what was held, and how it was paid. */
export function ContractRecord({ contract }: ContractProps) {
  // The payments of all contracts. The finance figures are computed from this full list, while the
  // history below gets a filtered one.
  const payments = useAppSelector((state) => state.payments);
  const finance = computeContractFinance(contract, payments);
  // Matched by contract id, so payments tied to another contract, or to none, don't show up in
  // this history.
  const own = newestPaymentsFirst(payments.filter(({ contractId }) => contractId === contract.id));
  // One value of today serves both the expiry note and the expiry fact, so the two can't disagree
  // about the date.
  const today = useToday();
  // When this is empty the paragraph with the reason is left out altogether.
  const expiredNote = expiredContractNote(contract, today);
  return (
    <div className="stack" {...marksOf(contract, 'finance-section')}>
      <div className="stack stack--tight">
        <h4>
          {contract.variantName}
          <ClauseDot />
          <span className="muted">{CONTRACT_STATUS_BADGES[contract.status].label}</span>
        </h4>
        {expiredNote && (
          <p className="small muted" {...marksOf(contract, 'contract-completion-reason')}>
            {expiredNote}
          </p>
        )}
        {isClosedByExpiry(contract) && <ProlongButton contract={contract} />}
        {wasPaidEarlier(contract) && <Badge>Оплачен раньше</Badge>}
      </div>
      <ContractOverage contract={contract} />
      <FactGrid>
        <ContractFacts contract={contract}>
          {finance.hasPrice && (
            <Fact label="Стоимость по договору" testId="contract-price-snapshot" contractId={contract.id}>
              {formatPlainRubles(contract.priceSnapshot)}
            </Fact>
          )}
          {finance.hasValidSessionCount && (
            <Fact label="Проведено занятий" testId="finance-sessions-used" contractId={contract.id}>
              {formatUsedOfTotal(finance.sessionsUsed, finance.sessionsTotal)}
            </Fact>
          )}
          <Fact label="Срок действия" testId="contract-expiry" contractId={contract.id}>
            {formatExpiryShort(contract.expiryDate, today)}
          </Fact>
        </ContractFacts>
      </FactGrid>
      <PaymentHistory contract={contract} payments={own} />
    </div>
  );
}

/**
 * Holds the open state of its own sheet, so opening or closing it doesn't render the whole record
 * again. ContractRecord mounts it just while isClosedByExpiry holds; once the contract is open
 * again, the button and the sheet go away together.
 */
function ProlongButton({ contract }: ContractProps) {
  const [open, setOpen] = useState(false);
  return (
    <div>
      <Button variant="secondary" size="sm" {...marksOf(contract, 'contract-prolong')} onClick={() => setOpen(true)}>
        Продлить снова
      </Button>
      <ExtendExpirySheet open={open} contract={contract} onClose={() => setOpen(false)} />
    </div>
  );
}

/**
 * Expects payments already filtered and sorted; it shows them in the order given. The coach's
 * choice to fold or unfold lives here and is lost on unmount.
 */
function PaymentHistory({ contract, payments }: ContractProps & { readonly payments: readonly Payment[] }) {
  const { deletePayment } = useAppActions();
  const today = useToday();
  // Null means that the coach has not touched the toggle yet. A plain boolean could not tell that
  // apart from a list folded on purpose.
  const [toggled, setToggled] = useState<boolean | null>(null);
  const removal = useRecordSheet<Payment>();
  // Until the first click the length decides: 3 payments start open, 4 start folded. After a click
  // the choice wins, so deleting one of 4 payments doesn't change what the coach has set.
  const expanded = toggled ?? payments.length <= OPEN_HISTORY_PAYMENTS;
  // The payment waiting for confirmation. It is kept apart from removal.open, because the dialog's
  // message needs the amount and date of the record whatever the open flag says.
  const doomed = removal.record;
  // Has to stay below the hooks. React needs the same hooks in the same order at each render, and
  // this list can become empty while mounted, when its last payment is deleted.
  if (payments.length === 0) return null;

  return (
    <div>
      <Button
        variant="link"
        aria-expanded={expanded}
        {...marksOf(contract, 'cockpit-history-toggle')}
        onClick={() => setToggled(!expanded)}
      >
        История платежей · {payments.length} <small aria-hidden="true">{expanded ? '▲' : '▼'}</small>
      </Button>
      {expanded && (
        <div {...marksOf(contract, 'payment-list')}>
          {payments.map((payment) => (
            <PaymentRow
              key={payment.id}
              payment={payment}
              today={today}
              onDelete={contract.status === 'cancelled' ? () => removal.show(payment) : undefined}
            />
          ))}
        </div>
      )}
      {doomed && (
        <ConfirmModal
          open={removal.open}
          title="Удалить оплату?"
          message={`${formatPlainRubles(doomed.amount)} от ${formatPastDate(doomed.paidAt.slice(0, 10), today)} по отменённому договору «${contract.variantName}» перестанет учитываться в деньгах клиента.`}
          confirmLabel="Удалить оплату"
          variant="danger"
          onCancel={removal.close}
          onConfirm={() => {
            // Closing first is fine for the next line: doomed is a constant of this render, so its
            // id is still at hand after the dialog's state has changed.
            removal.close();
            deletePayment(doomed.id);
          }}
        />
      )}
    </div>
  );
}

interface PaymentRowProps {
  readonly payment: Payment;
  readonly today: LocalDate;
  /**
   * Undefined means that the row gets no delete button. PaymentHistory passes a function just for
   * a cancelled contract, and that function opens the confirmation; it doesn't delete by itself.
   */
  readonly onDelete: (() => void) | undefined;
}

/**
 * The minus sign comes from the kind and not from the amount: a refund with amount 1500 is shown
 * as 1500 with a minus before it. A forgiven debt names no payment method, since its text takes
 * the place of the method label.
 */
function PaymentRow({ payment, today, onDelete }: PaymentRowProps) {
  // The date shown is the first ten characters of paidAt, so that field must begin with the date
  // in year-month-day form; a time after it is cut off.
  const { amount, kind, paidAt, method, status, note } = payment;
  return (
    <ListRow
      trailing={
        onDelete && (
          <Button variant="ghost" size="sm" data-testid="cancelled-payment-delete" onClick={onDelete}>
            Удалить
          </Button>
        )
      }
    >
      <span className="row row--wrap">
        <Amount>{`${kind === 'refund' ? '−' : ''}${formatPlainRubles(amount)}`}</Amount>
        <Badge size="sm" variant={PAYMENT_STATUS_VARIANTS[status]}>
          {PAYMENT_STATUS_LABELS[status]}
        </Badge>
      </span>
      <span className="small muted">
        {formatPastDate(paidAt.slice(0, 10), today)} ·{' '}
        {isForgivenPayment(payment) ? 'Долг прощён' : PAYMENT_METHOD_LABELS[method]}
      </span>
      {note && <span className="small muted">{note}</span>}
    </ListRow>
  );
}
