/*
 * Shows three figures: sessions held, money earned and debts. The first two follow the chosen
 * period, day or month, while the debt is the same for both. Tapping the sessions opens the
 * calendar on today, and tapping the earnings opens the finance page on its statistics.
 */
import { useState } from 'react';
import { MONTH_NAMES } from '@/core/dates/calendarNames';
import { splitLocalDate } from '@/core/dates/localDate';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { formatNumberRu } from '@/core/text/numbers';
import { debtTile } from '@/model/dashboard/debts';
import { periodTiles, type TilePeriod } from '@/model/dashboard/periodTiles';
import { formatRubles, wholeRubles } from '@/model/money/amounts';
import type { LocalDate, Money } from '@/model/records/values';
import { writeFinanceView } from '@/money/finance/financeView';
import { useAppSelector } from '@/state/store/storeHooks';
import { Chip } from '@/ui/controls/Chip';
import { StatTile } from '@/ui/layout/StatTile';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import './CoachDashboard.css';

export function TilesBlock({ today }: { readonly today: LocalDate }) {
  const { onNavigate, onNavigateToCalendar } = useCoachNavigation();
  // Kept in the component alone, so each mount starts again from the day.
  const [period, setPeriod] = useState<TilePeriod>('day');
  // The selector returns both periods and the choice is made outside it, so switching chips just
  // picks the other set.
  const { done, planned, earned, income } = useAppSelector((state) => periodTiles(state, today))[period];
  const { debt, unpaidSessions } = useAppSelector((state) => debtTile(state, today));

  // The view is stored before navigating, so that it is already there when the finance page opens.
  function openStatistics() {
    writeFinanceView(createBrowserStorage(), 'stats');
    onNavigate('finance');
  }

  // The label may be undefined because the month's name comes from an array lookup.
  const periodChip = (id: TilePeriod, label: string | undefined) => (
    <Chip
      active={period === id}
      data-testid={`tiles-period-${id}`}
      data-usage={`tap:dashboard.period-${id}`}
      onClick={() => setPeriod(id)}
    >
      {label}
    </Chip>
  );
  // Months count from 1 and the names from 0, so month 3 reads index 2.
  return (
    <div className="stack">
      <fieldset className="row" aria-label="Период плиток">
        {periodChip('day', 'Сегодня')}
        {periodChip('month', MONTH_NAMES[splitLocalDate(today).month - 1])}
      </fieldset>
      <div className="stat-tiles dashboard-tiles">
        <StatTile
          icon="calendar"
          label="Тренировки"
          value={done}
          hint={planned > 0 ? `+${planned} в плане` : 'проведено'}
          testId="tile-today"
          onClick={() => onNavigateToCalendar(today)}
        />
        <StatTile
          icon="wallet"
          tone="success"
          label="Заработано"
          value={formatNumberRu(earned)}
          hint={`получено ${formatRubles(income)}`}
          testId="tile-income"
          onClick={openStatistics}
        />
        <StatTile
          icon="warning"
          tone="danger"
          label="Долги"
          value={formatNumberRu(wholeRubles(debt))}
          {...debtNote(debt, unpaidSessions)}
          testId="tile-debt"
        />
      </div>
    </div>
  );
}

/** With nothing to add, the sign stands by the figure: alone on a line it looks lost. */
function debtNote(debt: Money, unpaidSessions: number): { hint: string } | { unit: string } {
  // Unpaid sessions come first, whatever the sum: 3 of them give «₽ · 3 трен.» as the hint.
  if (unpaidSessions > 0) return { hint: `₽ · ${unpaidSessions} трен.` };
  // A debt of 1500 with no unpaid sessions puts «₽» beside the figure; a debt of 0 gives the hint
  // «₽ · долгов нет». The tile receives either a hint or a unit, not both.
  return debt > 0 ? { unit: '₽' } : { hint: '₽ · долгов нет' };
}
