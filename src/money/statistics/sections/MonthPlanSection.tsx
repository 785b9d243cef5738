/*
 * Shows what the current month has brought in, how far that is from the goal, and which packages
 * end before the month does. The goal comes from the store and everything else from one forecast,
 * which the `Renewals` part below shares. Editing happens in a modal: the form hands back an
 * amount or null, and the section closes the modal and stores the result under the month. Reported
 * payments only get a notice here, and checking them is passed on to `onShowClaims`.
 */
import { useMemo, useState } from 'react';
import { formatMonthName } from '@/core/dates/dateTexts';
import { daysBetween } from '@/core/dates/localDate';
import { countWithPlural, daysWord } from '@/core/text/plural';
import { monthGoalFor } from '@/model/goals/monthGoals';
import { formatRubles } from '@/model/money/amounts';
import { claimsTotalText } from '@/model/money/payments/paymentClaims';
import type { LocalDate, Money } from '@/model/records/values';
import {
  averageMonthHint,
  leftToGoal,
  type PlanForecast,
  planForecast,
  renewalsNeeded,
} from '@/model/statistics/monthPlan';
import { formatPackageCount } from '@/model/statistics/statMetrics';
import type { StatsInput } from '@/model/statistics/statsInput';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { Icon } from '@/ui/icons/Icon';
import { Callout } from '@/ui/notices/Callout';
import { GoalProgress } from './GoalProgress';
import { MonthGoalForm } from './MonthGoalForm';
import { RenewalRow } from './RenewalRow';
import { StatsSection } from './StatsSection';
import './MonthPlanSection.css';

/**
 * This is both the length of the folded list and the limit above which the toggle does anything,
 * so the two can't disagree.
 */
const RENEWAL_ROWS_SHOWN = 3;

interface MonthPlanSectionProps {
  readonly input: StatsInput;
  readonly today: LocalDate;
  readonly onShowClaims: () => void;
}

/** This month's money against its goal, and the packages whose renewal would close the gap. */
export function MonthPlanSection({ input, today, onShowClaims }: MonthPlanSectionProps) {
  // Null means that this month has no goal. The section then shows the bare sum received and
  // offers to set a goal, while `Renewals` leaves out its advice.
  const goal = useAppSelector((state) => monthGoalFor(state.coachMonthGoals, today));
  const { setCoachMonthGoal } = useAppActions();
  // Opening or closing the modal redraws the section without redoing the forecast. That holds only
  // while the parent passes the same `input` object; a new one on each render would defeat the
  // memo.
  const forecast = useMemo(() => planForecast(input, today), [input, today]);
  const [editing, setEditing] = useState(false);
  const { received, claims, month } = forecast;
  const daysLeft = daysBetween(today, month.end);

  return (
    <StatsSection
      title={`План на ${formatMonthName(today)}`}
      testId="stats-plan"
      action={
        <Button variant="secondary" size="sm" data-testid="stats-goal-edit" onClick={() => setEditing(true)}>
          <Icon name="edit" size={16} />
          {goal === null ? 'Задать цель' : 'Цель'}
        </Button>
      }
    >
      {goal === null ? (
        <p data-testid="stats-plan-received">
          Получено <b>{formatRubles(received)}</b>
        </p>
      ) : (
        <GoalProgress
          name="stats-plan"
          received={received}
          goal={goal}
          shortText={`Осталось ${formatRubles(leftToGoal(forecast, goal))} за ${daysLeft} ${daysWord(daysLeft)}`}
        />
      )}
      {claims.length > 0 && (
        <Callout tone="warning" icon="cardAlert" testId="stats-plan-claims">
          <b>Клиенты сообщили об оплате</b>
          <p>{claimsTotalText(claims)} — на баланс после подтверждения</p>
          <Button variant="link" data-testid="stats-plan-claims-open" onClick={() => onShowClaims()}>
            Проверить
          </Button>
        </Callout>
      )}
      <Renewals forecast={forecast} goal={goal} />
      <Modal open={editing} title={`Цель на ${formatMonthName(today)}`} onClose={() => setEditing(false)}>
        <MonthGoalForm
          goal={goal}
          hint={averageMonthHint(input, today)}
          onSave={(amount) => {
            // The modal closes at once, without waiting for the store action. Null from the remove
            // button takes this same path.
            setEditing(false);
            // Goals are kept by year and month, so the day is cut off: '2031-05-17' becomes
            // '2031-05'.
            setCoachMonthGoal(today.slice(0, 7), amount);
          }}
        />
      </Modal>
    </StatsSection>
  );
}

/**
 * Sums up the packages that end by the close of the month and lists them. The total is shown even
 * with no endings, while the advice and the list need at least one.
 */
function Renewals({ forecast, goal }: { readonly forecast: PlanForecast; readonly goal: Money | null }) {
  const [expanded, setExpanded] = useState(false);
  const { endings, renewalsSum, claims } = forecast;
  // Three outcomes matter here. Null means that there is no goal or nothing is left to earn, and
  // no advice is shown. Zero means that money is still missing but expected payments will cover
  // it. A greater number is how many of the endings have to be renewed, counted from the earliest.
  const needed = goal !== null && leftToGoal(forecast, goal) > 0 ? renewalsNeeded(forecast, goal) : null;
  // Money already on its way. It is shown only next to the advice, to explain why fewer renewals
  // are needed than the bare gap suggests.
  const expected = forecast.pending + forecast.outstanding;
  // With 3 endings the whole list is visible, so the toggle is disabled and carries no
  // `aria-expanded`. With 4 it works: folded it shows the first 3, and unfolded the slice has no
  // end and shows all 4. Each row gets the claims of its client, not of its contract, so two
  // endings of one client show the same claims.
  const isLong = endings.length > RENEWAL_ROWS_SHOWN;
  return (
    <>
      <hr />
      <div>
        <p className="small muted">Продления до конца месяца</p>
        <b data-testid="stats-plan-renewals">{`${formatPackageCount(endings.length)} · ${formatRubles(renewalsSum)}`}</b>
        {needed !== null && endings.length > 0 && (
          <p className="small muted" data-testid="stats-plan-need">
            {needed === 0
              ? 'Чтобы выполнить план, продления не нужны: хватит ожидаемых оплат.'
              : `Чтобы выполнить план, хватит ${countWithPlural(needed, 'продления', 'продлений', 'продлений')} из ${endings.length} — самых ранних по дате.`}
          </p>
        )}
        {needed !== null && endings.length > 0 && expected > 0 && (
          <p className="small muted">Ожидаемые оплаты и долги уже учтены: {formatRubles(expected)}.</p>
        )}
      </div>
      {endings.length > 0 && (
        <div>
          <button
            type="button"
            className="month-plan__toggle"
            disabled={!isLong}
            aria-expanded={isLong ? expanded : undefined}
            data-testid="stats-plan-toggle"
            onClick={() => setExpanded(!expanded)}
          >
            <b>Кому продлевать · {endings.length}</b> {isLong && <span>{expanded ? 'Свернуть' : 'Показать всех'}</span>}
          </button>
          {endings.slice(0, expanded ? undefined : RENEWAL_ROWS_SHOWN).map((ending) => (
            <RenewalRow
              key={ending.contract.id}
              ending={ending}
              claims={claims.filter(({ clientId }) => clientId === ending.client.id)}
            />
          ))}
        </div>
      )}
    </>
  );
}
