/*
 * Sums up what a client has left of his package, how he stands with payment and which session
 * comes next. The figures come from model helpers that read the same bundle, and the components
 * here choose the wording. The first upcoming session goes to NextSession, while the others are
 * reduced to a count that leads to the schedule. The money figure is missing altogether when
 * ownFinance returns nothing.
 */
import type { ClientScreenProps } from '@/client-app/shell/places';
import { progressPercent } from '@/core/arithmetic';
import { formatDecimalComma } from '@/core/text/numbers';
import { hasSessionsWithoutPrice, ownFinance, packageSummary, REFUNDED_PACKAGE } from '@/model/client-app/homeSummary';
import { formatRubleAmount } from '@/model/money/amounts';
import type { ClientFinance } from '@/model/money/balance/clientFinance';
import { isAllRefunded } from '@/model/money/balance/contractCost';
import { formatSessionsLeft } from '@/model/money/packages/sessionsLeft';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { Card } from '@/ui/controls/Card';
import { RowChevron } from '@/ui/controls/ListRow';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { NextSession } from './NextSession';
import './SummaryCard.css';

interface SummaryCardProps extends ClientScreenProps {
  /**
   * Must be in order of time, since the first element is shown as the next session.
   */
  readonly upcoming: readonly Session[];
  readonly today: LocalDate;
}

export function SummaryCard({ upcoming, today, ...screen }: SummaryCardProps) {
  const { client, contracts, payments } = screen.data;
  // A null left is put in words, without a bar. A total of 0 hides both the "of" part and the bar,
  // so progressPercent is not called with a zero total. The bar grows with sessions used: with 4
  // left of 10 it is given 6 and 10.
  const { hasPackage, left, total, note } = packageSummary(screen.data, today);
  const finance = ownFinance(screen.data);
  // An empty list makes next undefined and later empty, so both parts drop out. Three sessions
  // give one card and a count of 2.
  const [next, ...later] = upcoming;
  return (
    <Card variant="section" data-testid="client-summary">
      <div className="client-summary__figures">
        <div className="client-figure" data-testid="client-sessions-left">
          <p className="small muted">Осталось занятий</p>
          <p className={left === null ? 'client-figure__words' : 'client-figure__value'}>
            {formatSessionsLeft(left)}
            {total > 0 && <span className="client-figure__total"> из {formatDecimalComma(total)}</span>}
          </p>
          {left !== null && total > 0 && <ProgressBar percent={Math.round(progressPercent(total - left, total))} />}
          {note && (
            <p className="client-figure__note small muted" data-testid="client-package-note">
              {note}
            </p>
          )}
        </div>
        {finance && (
          <MoneyFigure
            finance={finance}
            hasPackage={hasPackage}
            isSettled={!hasSessionsWithoutPrice(screen.data)}
            refunded={isAllRefunded(client.id, contracts, payments)}
          />
        )}
      </div>
      {next && <NextSession {...screen} session={next} today={today} />}
      {later.length > 0 && (
        <button
          type="button"
          className="client-summary__later"
          data-testid="client-later-sessions"
          onClick={() => screen.navigation.go('schedule')}
        >
          Ещё запланировано · {later.length}
          <RowChevron />
        </button>
      )}
    </Card>
  );
}

interface MoneyFigureProps {
  readonly finance: ClientFinance;
  readonly hasPackage: boolean;
  /**
   * False while hasSessionsWithoutPrice finds such a session; it keeps the note from claiming that
   * all is paid.
   */
  readonly isSettled: boolean;
  /**
   * Changes only the note, and only when there is no debt, no advance and isSettled is true.
   */
  readonly refunded: boolean;
}

/**
 * The cases are ranked. A debt comes first and hides an advance, an advance comes before the
 * words, and unpriced sessions come before both the refunded and the paid wording. With a debt of
 * 0 and an advance of 1500, the value says there is no debt and the note gives the 1500.
 */
function MoneyFigure({ finance, hasPackage, isSettled, refunded }: MoneyFigureProps) {
  const { debtAmount, prepaidAmount } = finance;
  const owes = debtAmount > 0;
  // Without a package, a debt or an advance still has to be shown, so this branch needs all three
  // to be absent.
  if (!hasPackage && !owes && prepaidAmount <= 0) {
    return (
      <div className="client-figure" data-testid="client-money">
        <p className="small muted">Оплата</p>
        <p className="client-figure__words">Пакет не оформлен</p>
        <p className="small muted">Занятия считает тренер</p>
      </div>
    );
  }
  const paid = refunded ? REFUNDED_PACKAGE : 'Всё оплачено';
  // A session held without a package has no price yet, so nobody can say that all is paid.
  const words = isSettled ? paid : 'Занятия считает тренер';
  const settled = prepaidAmount > 0 ? `Аванс ${formatRubleAmount(prepaidAmount)}` : words;
  // React leaves out an attribute that is undefined but writes false on a data attribute as the
  // text "false". The fallback to undefined therefore keeps data-due off the element when nothing
  // is owed.
  return (
    <div className="client-figure" data-testid="client-money">
      <p className="small muted">Оплата</p>
      <p className="client-figure__value" data-due={owes || undefined}>
        {owes ? formatRubleAmount(debtAmount) : 'Без долга'}
      </p>
      <p className="small muted">{owes ? 'К оплате' : settled}</p>
    </div>
  );
}
