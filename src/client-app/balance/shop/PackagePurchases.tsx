import { useClientWrite } from '@/client-app/data/useClientWrite';
import { NoticeCard } from '@/client-app/home/NoticeCard';
import type { BundleProps } from '@/client-app/shell/places';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { formatDecimalComma } from '@/core/text/numbers';
import { pickPluralRu } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import type { PackagePurchase } from '@/model/records/payment';
import { removeById } from '@/model/slices/listEdits';
import { deletePackagePurchaseRow } from '@/persistence/client/myPurchases';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { Callout } from '@/ui/notices/Callout';

const STATUS_LOOKS = {
  pending: { icon: 'hourglass', tone: 'warning', label: 'Ждёт тренера' },
  confirmed: { icon: 'check', tone: 'success', label: 'Подтверждено' },
  rejected: { icon: 'warning', tone: 'danger', label: 'Тренер отклонил' },
} as const;

/** The packages that he has asked to buy: waiting, on their way, or lately refused. */
export function PackagePurchases(props: BundleProps & { readonly purchases: readonly PackagePurchase[] }) {
  const { data, updateData, purchases } = props;
  const write = useClientWrite();
  const { ask, dialog } = useConfirm();

  function cancel(id: string) {
    void write.run({
      failureText: 'Покупка не отменена. Проверьте интернет и попробуйте ещё раз.',
      async send(session) {
        await deletePackagePurchaseRow(id, session);
        updateData((now) => ({ ...now, packagePurchases: removeById(now.packagePurchases, id) }));
      },
    });
  }

  const askToCancel = (id: string) =>
    ask({
      variant: 'danger',
      title: 'Отменить покупку?',
      message: 'Тренер её больше не увидит, деньги останутся на счёте.',
      confirmLabel: 'Отменить покупку',
      cancelLabel: 'Оставить',
      onConfirm: () => cancel(id),
    });

  return (
    <>
      {purchases.map(({ id, status, variantName, sessionsCount, price, createdAt }) => {
        const { icon, tone, label } = STATUS_LOOKS[status];
        const rejected = status === 'rejected';
        return (
          <NoticeCard key={id} icon={icon} tone={tone} title={variantName} testId="client-shop-purchase">
            <div>
              <Badge variant={tone} testId="client-shop-purchase-status">
                {label}
              </Badge>
            </div>
            <div>
              <p>
                <b>{formatDecimalComma(sessionsCount)}</b>{' '}
                {pickPluralRu(sessionsCount, 'занятие', 'занятия', 'занятий')}{' '}
                {rejected
                  ? 'не добавлено'
                  : `${pickPluralRu(sessionsCount, 'появится', 'появятся', 'появятся')} после подтверждения`}
              </p>
              <p className="small muted">
                {rejected
                  ? 'Деньги остались на счёте. Если отклонено по ошибке, напишите тренеру.'
                  : `Заявка от ${formatDayMonth(toLocalDateFromIso(createdAt))} · ${formatRubleAmount(price)} отложены`}
              </p>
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
