/*
 * Shows a client his bonus balance, a preview of his next package's price and the workouts the
 * bonus came from. The ledger gives the balance and the items, while contracts and grants give the
 * price, which is lowered first by the best discount and then by the usable part of the bonus. All
 * of it is worked out anew on each render and nothing is written. `BonusRow` draws one line of the
 * history.
 */
import { sumOf } from '@/core/arithmetic';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { formatTrainingCount } from '@/core/text/plural';
import type { ClientRewards } from '@/model/client-app/clientBundle';
import { formatRubles } from '@/model/money/amounts';
import { nextBlockPrice } from '@/model/money/bonus/nextBlockPrice';
import { type PairBonusItem, type PairBonusLedger, usablePairBonusItems } from '@/model/money/bonus/pairBonusLedger';
import { pairBonusCap, pairBonusCapText } from '@/model/money/bonus/pairBonusTerms';
import { initialsOf } from '@/model/profile/personName';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import { applyDiscountPercent, bestDiscountGrant } from '@/model/rewards/contractRewards';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { PairTag } from '@/ui/controls/PairTag';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';
import { SectionCard } from '@/ui/layout/SectionCard';
import './pairBonus.css';

/**
 * As much of a client as the avatar and the search for his discount and price need, so a caller
 * need not hand over the whole record.
 */
type Person = Pick<Client, 'id' | 'initials' | 'color'>;

interface ClientPairBonusCardProps {
  readonly client: Person;
  readonly ledger: PairBonusLedger;
  readonly capPercent: number;
  readonly rewards: Pick<ClientRewards, 'grants' | 'offSale'>;
  readonly contracts: readonly Contract[];
  /** He can also buy packages himself, for their full price. */
  readonly hasShop: boolean;
}

/** What a client has earned by training together, and what it takes off his next package. Absent without a bonus. */
export function ClientPairBonusCard(props: ClientPairBonusCardProps) {
  const { client, ledger, capPercent, contracts, hasShop } = props;
  const { grants, offSale } = props.rewards;
  const today = useToday();
  // `available` is the whole balance and `nextExpiry` the day on which the next part of it lapses.
  // Without such a day the gold tag is left out.
  const { available, nextExpiry } = ledger;
  // The exit stands after `useToday`, since hooks must run on every render. What follows are plain
  // calls and may be skipped.
  if (available <= 0) return null;
  const items = usablePairBonusItems(ledger, today);
  // The price before any reduction, shown struck through. Zero means there is no price to preview,
  // and the whole block about the next package is then left out.
  const listPrice = nextBlockPrice(client.id, contracts, grants, offSale);
  // Without a grant for this client the discount is 0 percent, which also hides the discount tag.
  const discountPercent = bestDiscountGrant(grants, [client.id])?.percent ?? 0;
  // As when the coach issues it: the bonus covers a part of what the discount has left.
  const price = applyDiscountPercent(listPrice, discountPercent);
  // With a known price only the capped part of the balance counts. Without one there is nothing to
  // take a share of, so the tag names the full balance. The cap is taken from the discounted
  // price, hence this line must follow the discount.
  const usable = price > 0 ? pairBonusCap(price, available, capPercent) : available;
  // Several items can lapse on the same day, and the tag names their sum: 300 and 200 left for the
  // nearest day and 400 for a later one give 500. It adds up `left`, so what is already spent is
  // not announced as expiring.
  const expiring = sumOf(items, ({ expiresOn, left }) => (expiresOn === nextExpiry ? left : 0));

  // The check `price > 0` also keeps the bar from dividing by zero. With a discounted price of
  // 8000 and 2000 usable, the bar stands at 25 percent and the client reads 6000 as his price.
  // `toReversed` puts the last item on top in a copy, so the order of `items` stays as it was.
  return (
    <>
      <Card variant="section" data-testid="client-pair-bonus">
        <div className="row row--wrap">
          <h2 className="pair-bonus__title">Бонус вдвоём</h2>
          {nextExpiry && (
            <PairTag tone="gold" icon="hourglass" testId="client-pair-bonus-expiry">
              {`${formatRubles(expiring)} до ${formatDayMonth(nextExpiry)}`}
            </PairTag>
          )}
        </div>
        <p className="pair-bonus__sum" data-testid="client-pair-bonus-sum">
          {formatRubles(available)}
        </p>
        <div className="row row--wrap">
          <PairTag tone="pink" icon="heart">{`${formatTrainingCount(items.length)} вдвоём`}</PairTag>
          <PairTag tone="green" icon="wallet">{`−${formatRubles(usable)} со следующего блока`}</PairTag>
          {discountPercent > 0 && <PairTag tone="gold" icon="zap">{`и скидка ${discountPercent}%`}</PairTag>}
        </div>
        {price > 0 && (
          <div className="stack stack--tight">
            <p className="row row--wrap">
              <span className="grow">Следующий блок</span>
              <s className="small muted">{formatRubles(listPrice)}</s>
              <b>{formatRubles(price - usable)}</b>
            </p>
            <ProgressBar tone="success" percent={Math.round((usable / price) * 100)} />
            <p className="small muted">
              Бонусом можно оплатить до {formatRubles(pairBonusCap(price, price, capPercent))} —{' '}
              {pairBonusCapText(capPercent)}
            </p>
          </div>
        )}
        {hasShop && (
          <p className="small muted">Бонус применится, когда блок оформит сам тренер: при покупке ниже цена полная.</p>
        )}
      </Card>
      <SectionCard title="Откуда бонус" testId="client-pair-bonus-history">
        {items.toReversed().map((item) => (
          <BonusRow key={item.sessionId} client={client} item={item} />
        ))}
      </SectionCard>
    </>
  );
}

/**
 * The gain at the end of the row is what is left of the bonus, while the percentage comes from the
 * amount first earned. So 150 earned on a price of 1500 reads as 10 percent even when only 50 of
 * it remains. The division relies on items having a price above zero.
 */
function BonusRow({ client, item }: { readonly client: Person; readonly item: PairBonusItem }) {
  const { date, partnerName, amount, price, left } = item;
  return (
    <ListRow
      leading={
        <span className="pair-bonus__couple">
          <ClientAvatar client={client} size="xs" />
          <ClientAvatar client={{ initials: initialsOf(partnerName) }} size="xs" />
        </span>
      }
      trailing={<b className="pair-bonus__gain">+{formatRubles(left)}</b>}
    >
      <RowText
        title={formatDayMonth(date)}
        note={`вы и ${partnerName} · ${Math.round((amount / price) * 100)}% от ${formatRubles(price)}`}
      />
    </ListRow>
  );
}
