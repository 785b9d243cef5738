/*
 * Lists the package purchases it is given as cards with their status, sessions and a note on the
 * money, and lets the client withdraw a pending one. The button asks for confirmation first, then
 * the row is deleted on the server, and after that the purchase leaves the local bundle. The
 * parent then passes down a shorter list, so no copy of the list is kept here.
 */
import { useClientWrite } from '@/client-app/data/useClientWrite';
import { NoticeCard } from '@/client-app/home/NoticeCard';
import { answeredFailure } from '@/client-app/requests/answeredFailure';
import type { BundleProps } from '@/client-app/shell/places';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { formatDecimalComma } from '@/core/text/numbers';
import { pickPluralRu } from '@/core/text/plural';
import { formatRubleAmount, formatRublesAbs } from '@/model/money/amounts';
import { purchaseServiceName } from '@/model/money/shop/packagePurchases';
import type { PackagePurchase } from '@/model/records/payment';
import type { Money } from '@/model/records/values';
import { removeById } from '@/model/slices/listEdits';
import { deletePackagePurchaseRow } from '@/persistence/client/myPurchases';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { Callout } from '@/ui/notices/Callout';

/**
 * Looked up by a purchase's status, so a new status needs its entry here before it can be drawn.
 */
const STATUS_LOOKS = {
  pending: { icon: 'hourglass', tone: 'warning', label: 'Ждёт тренера' },
  confirmed: { icon: 'check', tone: 'success', label: 'Подтверждено' },
  rejected: { icon: 'warning', tone: 'danger', label: 'Тренер отклонил' },
} as const;

interface PackagePurchasesProps extends BundleProps {
  /**
   * Already filtered by the parent. Cancelling edits the full list in the bundle, not this one.
   */
  readonly purchases: readonly PackagePurchase[];
  /** What the open purchases leave on his account. Below 0 it no longer covers them: the coach may have refunded it. */
  readonly money: Money;
}

/** The packages that he has asked to buy: waiting, on their way, or lately refused. */
export function PackagePurchases({ data, updateData, purchases, money }: PackagePurchasesProps) {
  // One write serves all the cards: while it is busy every cancel button is disabled, and its
  // error appears once, below the list.
  const write = useClientWrite();
  const { ask, dialog } = useConfirm();

  // The row goes first and the local list second. If the deletion throws, the update is not
  // reached and the card stays, so he can try again. The update works on the current bundle, not
  // on the one from the time of the click, and so keeps what has changed during the request.
  function cancel(id: string) {
    void write.run({
      failureText: answeredFailure('Покупка не отменена. Проверьте интернет и попробуйте ещё раз.'),
      async send(session) {
        await deletePackagePurchaseRow(id, session);
        updateData((now) => ({ ...now, packagePurchases: removeById(now.packagePurchases, id) }));
      },
    });
  }

  // With a negative balance the message leaves out the promise that the money stays on the
  // account.
  const askToCancel = (id: string) =>
    ask({
      variant: 'danger',
      title: 'Отменить покупку?',
      message: `Тренер её больше не увидит${money < 0 ? '' : ', деньги останутся на счёте'}.`,
      confirmLabel: 'Отменить покупку',
      cancelLabel: 'Оставить',
      onConfirm: () => cancel(id),
    });

  return (
    <>
      {purchases.map((purchase) => {
        const { id, status, variantName, sessionsCount } = purchase;
        const { icon, tone, label } = STATUS_LOOKS[status];
        // Turns the sentence round: for 5 sessions it reads «не добавлено» after a refusal, and
        // otherwise that they appear once confirmed.
        const rejected = status === 'rejected';
        return (
          <NoticeCard key={id} icon={icon} tone={tone} title={variantName} testId="client-shop-purchase">
            <div className="row row--wrap">
              <Badge variant={tone} testId="client-shop-purchase-status">
                {label}
              </Badge>
              <span className="small muted">
                {purchaseServiceName(purchase, data.shop.services, data.shop.variants)}
              </span>
            </div>
            <div>
              <p>
                <b>{formatDecimalComma(sessionsCount)}</b>{' '}
                {pickPluralRu(sessionsCount, 'занятие', 'занятия', 'занятий')}{' '}
                {rejected
                  ? 'не добавлено'
                  : `${pickPluralRu(sessionsCount, 'появится', 'появятся', 'появятся')} после подтверждения`}
              </p>
              <p className="small muted">{moneyNote(purchase, money)}</p>
            </div>
            {status === 'pending' && data.client.status !== 'archived' && (
              <Button
                variant="secondary"
                disabled={write.busy}
                data-testid="client-shop-purchase-withdraw"
                onClick={() => askToCancel(id)}
              >
                Отменить покупку
              </Button>
            )}
          </NoticeCard>
        );
      })}
      {write.error && <Callout tone="danger">{write.error}</Callout>}
      {dialog}
    </>
  );
}

/**
 * For a refused purchase the money is mentioned only if the balance covers its price. At a price
 * of 3000, a balance of 3000 gets the sentence and 2000 does not, as part of that money is
 * evidently no longer there.
 */
function moneyNote({ status, price, createdAt }: PackagePurchase, money: Money): string {
  if (status === 'rejected') {
    return `${money < price ? '' : 'Деньги остались на счёте. '}Если отклонено по ошибке, напишите тренеру.`;
  }
  // The lack belongs to the whole account, not to one purchase: at −500 two open purchases both
  // say that 500 is missing. At zero or above, the note names this purchase's own price as set
  // aside.
  const cover = money < 0 ? `на счёте не хватает ${formatRublesAbs(money)}` : `${formatRubleAmount(price)} отложены`;
  return `Заявка от ${formatDayMonth(toLocalDateFromIso(createdAt))} · ${cover}`;
}
