/*
 * Shows how busy the working hours were as a table of weekdays and parts of the day, and points
 * out free mornings. One grid feeds the table, the note and the offer. If mornings are underused,
 * the note appears, and if there are also evening clients to ask, a button opens the sheet with a
 * ready message for them. Without a grid only a hint to set the working hours is shown.
 */
import { useMemo } from 'react';
import { WEEKDAY_SHORT_LOWER } from '@/core/dates/calendarNames';
import { monthStartOf } from '@/core/dates/weeksAndMonths';
import { countWithPlural } from '@/core/text/plural';
import { formatRubles } from '@/model/money/amounts';
import type { LocalDate, Money } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import {
  buildLoadGrid,
  DAYPARTS,
  eveningClients,
  freestMorningDays,
  isMorningUnderused,
  type LoadCell,
  type LoadGrid,
  loadPercent,
  monthlyGainOf,
} from '@/model/statistics/loadGrid';
import { computePeriodStats } from '@/model/statistics/periodStats';
import type { StatsInput } from '@/model/statistics/statsInput';
import { Button } from '@/ui/controls/Button';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Callout } from '@/ui/notices/Callout';
import { LeverClientsSheet, type LeverSheet, morningOfferSheet } from './LeverClientsSheet';
import { StatsSection } from './StatsSection';
import './LoadSection.css';

/**
 * Inclusive: at 75 the note adds that this is almost the ceiling, at 74 it does not.
 */
const NEARLY_FULL_PERCENT = 75;

/** How full the working hours of the last four weeks were, by weekday and part of the day. */
export function LoadSection({ input, today }: { readonly input: StatsInput; readonly today: LocalDate }) {
  const grid = useMemo(() => buildLoadGrid(input, today), [input, today]);
  // Created before the early return below, because hooks must run in every render, with or without
  // a grid.
  const sheet = useRecordSheet<LeverSheet>();
  if (!grid) {
    return (
      <Callout testId="stats-load-hint">
        Задайте рабочие часы в «Профиль → Рабочие часы» — тогда покажем, где вы заняты.
      </Callout>
    );
  }
  const underused = isMorningUnderused(grid);
  // Looked up only when mornings are underused. An empty list hides the button, while the note
  // stays.
  const clients = underused ? eveningClients(input, today) : [];
  // Taken over the current month up to today, not over the weeks of the grid. A missing price
  // counts as 0, and the note mentions money only when the gain is above zero.
  const price = computePeriodStats(input, monthStartOf(today), today, today).pricePerWorkout ?? 0;

  return (
    <StatsSection
      title="Когда вы заняты"
      badge={countWithPlural(grid.weeks, 'неделя', 'недели', 'недель')}
      foot="Занято — проведённые и записанные тренировки, из ваших рабочих часов («Профиль → Рабочие часы»). Отпуск не считается."
      testId="stats-load"
    >
      <HeatMap grid={grid} />
      {underused && <MorningNote grid={grid} gain={monthlyGainOf(price)} />}
      {clients.length > 0 && (
        <Button
          variant="secondary"
          data-testid="stats-load-offer"
          onClick={() => sheet.show(morningOfferSheet(clients, freestMorningDays(grid)))}
        >
          Предложить утро клиентам
        </Button>
      )}
      <LeverClientsSheet sheet={sheet} />
    </StatsSection>
  );
}

/**
 * The header, the rows and the totals all run through the same list of dayparts, which keeps the
 * columns aligned even when a weekday lacks a cell. Rows follow the order of the grouping, and a
 * weekday without any cells gets no row.
 */
function HeatMap({ grid: { cells, totals } }: { readonly grid: LoadGrid }) {
  return (
    <table className="heat-map" aria-label="Загрузка по дням и времени суток">
      <thead>
        <tr>
          <td />
          {DAYPARTS.map(({ key, title, hours }) => (
            <th key={key} scope="col">
              <b>{title}</b> {hours}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {[...groupBy(cells, ({ weekday }) => weekday)].map(([weekday, ofDay]) => (
          <tr key={weekday}>
            <th scope="row">{WEEKDAY_SHORT_LOWER[weekday]}</th>
            {DAYPARTS.map(({ key }) => (
              <HeatCell key={key} hours={ofDay.find(({ daypart }) => daypart === key)} />
            ))}
          </tr>
        ))}
      </tbody>
      <tfoot>
        <tr>
          <th scope="row">итого</th>
          {DAYPARTS.map(({ key }) => (
            <HeatCell key={key} hours={totals[key]} testId={`stats-load-${key}`} />
          ))}
        </tr>
      </tfoot>
    </table>
  );
}

interface HeatCellProps {
  /**
   * Asks for no more than these two numbers, so that a cell of the grid and a column total both
   * fit. Undefined stands for a part of the day the weekday does not have.
   */
  readonly hours: Pick<LoadCell, 'busy' | 'capacity'> | undefined;
  readonly testId?: string;
}

function HeatCell({ hours, testId }: HeatCellProps) {
  // No hours and a capacity of 0 both give null, shown as a dash, and so nothing is divided by
  // zero. A real zero stays a number: 0 busy hours out of 8 read as 0 %.
  const percent = hours?.capacity ? loadPercent(hours.busy, hours.capacity) : null;
  return (
    <td
      className={percent === null ? 'muted' : 'heat-map__cell'}
      style={{ '--load': percent ?? 0 }}
      data-testid={testId}
    >
      {percent === null ? '—' : `${percent}\u00a0%`}
    </td>
  );
}

/**
 * Rendered only when mornings are underused, so the morning sentence needs no condition; the
 * evening, the days and the money are each left out when there is nothing to say.
 */
function MorningNote({ grid, gain }: { readonly grid: LoadGrid; readonly gain: Money }) {
  // An evening without working hours has a capacity of 0, and its sentence is dropped rather than
  // giving a load of nothing.
  const { morning, evening } = grid.totals;
  // The same call supplies the days for the offer, so the note and the message to clients name the
  // same ones.
  const days = freestMorningDays(grid);
  return (
    <p className="small" data-testid="stats-load-note">
      {evening.capacity > 0 && (
        <>
          Вечер занят на <b>{evening.load}&nbsp;%</b> — свободно ≈ {Math.round(evening.freePerWeek)}&nbsp;ч в неделю
          {evening.load >= NEARLY_FULL_PERCENT && ', это почти потолок'}.{' '}
        </>
      )}
      Утро — на {morning.load}&nbsp;%: ≈ {Math.round(morning.freePerWeek)}&nbsp;ч свободно
      {days.length > 0 && `, больше всего — ${days.join(' и ')}`}.
      {gain > 0 && ` Каждая утренняя тренировка в неделю — +${formatRubles(gain)} в месяц.`}
    </p>
  );
}
