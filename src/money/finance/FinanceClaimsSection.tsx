/*
 * Lists the open payment claims from the store under one total, grouped by client, and leaves the
 * claims of each client to PaymentClaimsBlock.
 */
import { claimsTotalText, openClaims } from '@/model/money/payments/paymentClaims';
import { PaymentClaimsBlock } from '@/money/decisions/PaymentClaimsBlock';
import { useAppSelector } from '@/state/store/storeHooks';
import { SectionCard } from '@/ui/layout/SectionCard';

/** Every reported payment that waits for the coach. Absent without any. */
export function FinanceClaimsSection() {
  const claims = openClaims(useAppSelector((state) => state.paymentClaims));
  // Groups follow the order of this list, and a client with three open claims still gets one
  // group, since the filter only asks whether some claim carries the id.
  const clients = useAppSelector((state) => state.clients);
  // The early return stands after both selectors, because React needs the same hooks to run on
  // each render.
  if (claims.length === 0) return null;
  return (
    <SectionCard icon="cardAlert" title="Клиенты сообщили об оплате" testId="finance-claims">
      <div className="stack">
        <p className="muted" data-testid="finance-claims-total">
          {claimsTotalText(claims)}
        </p>
        {clients
          .filter(({ id }) => claims.some(({ clientId }) => clientId === id))
          .map(({ id, name }) => (
            <div key={id} className="stack stack--tight" data-testid={`finance-claims-${id}`}>
              <b>{name}</b>
              <PaymentClaimsBlock clientId={id} />
            </div>
          ))}
        <p className="small muted">
          Подтверждение пополнит баланс клиента — как в «Требует внимания» и в карточке клиента. Неверную заявку —
          «Отклонить», клиент подаст новую.
        </p>
      </div>
    </SectionCard>
  );
}
