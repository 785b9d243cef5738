/*
 * Lays out one program as a card: a tile with the week count beside the name, a row of tags, the
 * optional text, and a last row with the price. It holds no state and works out each part from its
 * props alone. What can be done with the program is left to the caller, whose `action` node stands
 * next to the price.
 */
import type { ReactNode } from 'react';
import { countWithPlural, daysWord } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import type { Money } from '@/model/records/values';
import { Card } from '@/ui/controls/Card';
import { PairTag } from '@/ui/controls/PairTag';
import { CountTile } from './CountTile';
import './ProgramShopCard.css';

interface ProgramShopCardProps {
  readonly name: string;
  readonly weeks: number;
  /**
   * Zero drops the tag for days, while the tags for weeks and for instant access stay.
   */
  readonly days: number;
  /**
   * An amount of zero or less is shown as a dash with the ruble sign, not as "0".
   */
  readonly price: Money;
  readonly text?: string | null | undefined;
  readonly action?: ReactNode;
}

/** A program on sale, as the client sees it in his shop and the coach in its preview. */
export function ProgramShopCard({ name, weeks, days, price, text, action }: ProgramShopCardProps) {
  return (
    <Card variant="section" data-testid="program-shop-card">
      <div className="program-shop-card__head">
        <CountTile count={weeks} unit="нед." />
        <b className="grow">{name}</b>
      </div>
      <div className="row row--wrap">
        <PairTag tone="violet" icon="calendarClock">
          {countWithPlural(weeks, 'неделя', 'недели', 'недель')}
        </PairTag>
        {days > 0 && <PairTag tone="blue" icon="dumbbell">{`${days} ${daysWord(days)}`}</PairTag>}
        <PairTag tone="green" icon="zap">
          сразу у вас
        </PairTag>
      </div>
      {text && <p className="program-shop-card__text small muted">{text}</p>}
      <div className="row row--wrap">
        <span className="program-shop-card__price">{price > 0 ? formatRubleAmount(price) : '— ₽'}</span>
        {action}
      </div>
    </Card>
  );
}
