/*
 * Shows the payments a client has reported and takes the coach's answer to each. Claims are
 * matched against the payments already entered, so that a similar one appears as a warning.
 * Confirming and rejecting run through useDecision, which disables the answers of all rows while
 * one is being saved. Opening a receipt goes past it but reports failure in the same error place.
 */
import { useAuthSession } from '@/core/auth/authContext';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { formatRubleAmount } from '@/model/money/amounts';
import { openClaims } from '@/model/money/payments/paymentClaims';
import { paymentLikeClaim } from '@/model/money/payments/paymentLikeClaim';
import type { Payment } from '@/model/records/payment';
import { Amount, Clauses } from '@/money/figures/Figures';
import { usePaymentReceiptStorage } from '@/persistence/files/receiptStorage';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ClauseDot } from '@/ui/controls/Phrase';
import { Callout } from '@/ui/notices/Callout';
import { DecisionRow } from './DecisionRow';
import { useDecision } from './useDecision';

/** The payments that a client has reported and the coach has not answered yet. Absent without any. */
export function PaymentClaimsBlock({ clientId }: { readonly clientId: string }) {
  const claims = openClaims(useAppSelector((state) => state.paymentClaims)).filter((it) => it.clientId === clientId);
  const payments = useAppSelector((state) => state.payments);
  const contracts = useAppSelector((state) => state.activeContracts);
  const { confirmPaymentClaim, rejectPaymentClaim } = useAppActions();
  const receipts = usePaymentReceiptStorage(useAuthSession().userId);
  const { busy, error, setError, decide } = useDecision(claims);
  // All hooks have run by this point, as React requires the same calls whether or not there are
  // claims.
  if (claims.length === 0) return null;

  function openReceipt(path: string) {
    // Clears an earlier message, so that one left by a failed answer or receipt doesn't stand
    // beside a new attempt. Since this doesn't go through decide, the answer buttons stay enabled
    // while the receipt opens.
    setError(null);
    receipts.open(path).catch(() => setError('Не удалось открыть чек. Проверьте связь и попробуйте ещё раз.'));
  }

  // A claim without a receipt has no button and gets a second clause, «без чека», which Clauses
  // splits off at the middle dot.
  return (
    <div className="stack stack--tight" data-testid="payment-claim-actions">
      <ul className="stack stack--tight">
        {claims.map(({ id, amount, paidOn, receiptPath }) => (
          <DecisionRow
            key={id}
            name="payment-claim"
            busy={busy}
            warning={enteredText(paymentLikeClaim({ id, clientId, amount, paidOn }, payments, contracts))}
            extra={
              receiptPath && (
                <Button
                  variant="ghost"
                  size="sm"
                  data-testid="payment-claim-receipt"
                  onClick={() => openReceipt(receiptPath)}
                >
                  Чек
                </Button>
              )
            }
            onConfirm={() => decide(() => confirmPaymentClaim(id))}
            onReject={() => decide(() => rejectPaymentClaim(id))}
          >
            <Amount>{formatRubleAmount(amount)}</Amount>
            <span className="small muted">
              <ClauseDot />
              <Clauses text={`оплачено ${formatDayMonth(paidOn)}${receiptPath ? '' : ' · без чека'}`} />
            </span>
          </DecisionRow>
        ))}
      </ul>
      {error && <Callout tone="danger">{error}</Callout>}
    </div>
  );
}

function enteredText(payment: Payment | undefined): string | undefined {
  // Passes undefined on when no similar payment is found, and the row then leaves the warning out.
  // The text informs the coach but doesn't disable confirmation.
  return payment && `${formatDayMonth(payment.paidAt)} уже внесено ${formatRubleAmount(payment.amount)}`;
}
