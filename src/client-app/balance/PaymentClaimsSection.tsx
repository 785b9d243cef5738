/*
 * Lists the payments a client has reported with the coach's answer to each, and lets him add one
 * or withdraw one that is still pending. The claims are sorted, cut to a first few and paired with
 * the amount that counts today, which `ClaimLine` compares with the reported one. Withdrawing runs
 * from the button through a confirmation to a write that deletes the stored row and then updates
 * the bundle. An archived client can read the list but neither add nor withdraw.
 */
import { useState } from 'react';
import { useClientWrite } from '@/client-app/data/useClientWrite';
import { answeredFailure } from '@/client-app/requests/answeredFailure';
import { ArchivedNote } from '@/client-app/shell/ArchivedNote';
import type { BundleProps } from '@/client-app/shell/places';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { newestFirst } from '@/model/announcements/announcements';
import { formatRubleAmount } from '@/model/money/amounts';
import { claimedPaymentAmount } from '@/model/money/payments/claimedPayment';
import { CLAIM_STATUS_LABELS, isPendingClaim } from '@/model/money/payments/paymentClaims';
import type { PaymentClaim } from '@/model/records/payment';
import type { Money } from '@/model/records/values';
import { removeById } from '@/model/slices/listEdits';
import { deletePaymentClaimRow } from '@/persistence/client/myPaymentClaims';
import { usePaymentReceiptStorage } from '@/persistence/files/receiptStorage';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { Callout } from '@/ui/notices/Callout';

const STATUS_VARIANTS = { pending: 'neutral', confirmed: 'success', rejected: 'danger' } as const;

/** Two years of payments would push everything below them out of reach. */
const SHOWN_AT_FIRST = 5;

/** The payments that the client has reported, and what the coach has said to each. */
export function PaymentClaimsSection({ data, updateData, onAdd }: BundleProps & { readonly onAdd: () => void }) {
  // One write state serves the whole list: while a withdrawal runs, the buttons of all rows are
  // disabled, and an error shows above the list and not at its row.
  const write = useClientWrite();
  const receipts = usePaymentReceiptStorage(data.coachUserId);
  const { ask, dialog } = useConfirm();
  const [showsAll, setShowsAll] = useState(false);
  const mayAct = data.client.status !== 'archived';
  // `toSorted` returns a new array, so the order kept in the bundle is left alone.
  const claims = data.paymentClaims.toSorted(newestFirst);
  // A pending claim is shown however old it is, because it is the only kind that can be withdrawn.
  // Of 12 claims with the eighth pending, the first five and the eighth appear, six in all.
  const shown = claims.filter((claim, index) => showsAll || index < SHOWN_AT_FIRST || isPendingClaim(claim));

  // A confirmed claim is worth what its payment says now. When the payments are listed as missing
  // there is nothing to compare with, so the claim's own amount stands and the row does not pass
  // for deleted or corrected.
  const countedAmount = (claim: PaymentClaim) =>
    claim.status === 'confirmed' && !data.missing.includes('payments')
      ? claimedPaymentAmount(claim, data.payments)
      : claim.amount;

  // Called only from the confirmation. It returns at once; progress and failure reach the screen
  // through `write`.
  function withdraw({ id, receiptPath }: PaymentClaim) {
    void write.run({
      failureText: answeredFailure('Заявка не отозвана. Проверьте интернет и попробуйте ещё раз.'),
      async send(session) {
        // The row goes before its receipt. If this fails, the receipt is still there for the claim
        // that remains, and the list keeps its row.
        await deletePaymentClaimRow(id, session);
        if (receiptPath) await receipts.remove(receiptPath);
        // Filters the current bundle by id, so claims that were added or answered during the
        // request are kept.
        updateData((now) => ({ ...now, paymentClaims: removeById(now.paymentClaims, id) }));
      },
    });
  }

  // Mentions the receipt only when the claim has one, as withdrawing removes that file too.
  const askToWithdraw = (claim: PaymentClaim) =>
    ask({
      variant: 'danger',
      title: 'Отозвать заявку?',
      message: `Тренер её больше не увидит.${claim.receiptPath ? ' Чек удалится.' : ''}`,
      confirmLabel: 'Отозвать',
      onConfirm: () => withdraw(claim),
    });

  return (
    <Card variant="section" data-testid="client-payment-claims">
      {mayAct ? (
        <>
          <div>
            <b>Оплатили тренеру?</b>
            <p className="small muted">
              Укажите сумму — тренер проверит и пополнит баланс. Чек можно приложить, если есть.
            </p>
          </div>
          <Button data-testid="client-payment-claim-add" onClick={onAdd}>
            Я оплатил
          </Button>
        </>
      ) : (
        <ArchivedNote testId="client-balance-archived" />
      )}
      {write.error && <Callout tone="danger">{write.error}</Callout>}
      {claims.length > 0 && (
        <div data-testid="client-payment-claim-list">
          {shown.map((claim) => (
            <ListRow key={claim.id} data-testid="client-payment-claim-row">
              <ClaimLine claim={claim} counted={countedAmount(claim)} />
              {mayAct && isPendingClaim(claim) && (
                <div>
                  <Button
                    variant="link"
                    disabled={write.busy}
                    data-testid="client-payment-claim-withdraw"
                    onClick={() => askToWithdraw(claim)}
                  >
                    Отозвать
                  </Button>
                </div>
              )}
            </ListRow>
          ))}
          {shown.length < claims.length && (
            <Button variant="ghost" className="btn--block" onClick={() => setShowsAll(true)}>
              Показать все · {claims.length}
            </Button>
          )}
          {shown.some(({ status }) => status === 'rejected') && (
            <p className="small muted">Если тренер отклонил по ошибке, напишите ему или отправьте заново.</p>
          )}
        </div>
      )}
      {dialog}
    </Card>
  );
}

/** `counted` differs from the claim's amount when the coach has corrected or deleted the payment since. */
function ClaimLine({ claim, counted }: { readonly claim: PaymentClaim; readonly counted: Money }) {
  const { amount, status, paidOn } = claim;
  const paid = `оплачено ${formatPastDate(paidOn, useToday())}`;
  // A payment that counts for nothing is taken as deleted, provided the claim itself was above
  // zero. For a claim of 3000, a counted 0 means deleted, 2500 means corrected, and 3000 leaves
  // the row plain.
  const isDeleted = counted === 0 && amount > 0;
  // Leaves out the deleted case, or such a row would also say that the coach had corrected the
  // amount to zero.
  const isCorrected = !isDeleted && counted !== amount;
  // The title keeps the amount that the client reported, and a correction goes into the note
  // beside it. Deletion overrides the status in the badge, because the claim itself still reads as
  // confirmed.
  return (
    <div className="row row--wrap">
      <div className="grow">
        <RowText
          title={formatRubleAmount(amount)}
          note={isCorrected ? `${paid} · тренер исправил на ${formatRubleAmount(counted)}` : paid}
        />
      </div>
      <Badge variant={isDeleted ? 'neutral' : STATUS_VARIANTS[status]} testId="client-payment-claim-status">
        {isDeleted ? 'Удалено тренером' : CLAIM_STATUS_LABELS[status]}
      </Badge>
    </div>
  );
}
