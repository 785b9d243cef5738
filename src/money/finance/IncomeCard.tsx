/*
 * Shows the month's received money, its change against last month, a chart of earned and received
 * sums by day, and the latest payments. The headline figures come ready in the overview, while the
 * change, the chart and the recent list are derived from the store's statistics input. Picking a
 * day changes only the chart and the readout under it, because the pick is state of that part and
 * not of the card.
 */
import { useMemo, useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { addDays } from '@/core/dates/localDate';
import { monthStartOf } from '@/core/dates/weeksAndMonths';
import { formatPercentChange } from '@/core/text/numbers';
import { countWithPlural } from '@/core/text/plural';
import { formatRubleAmount, formatRubles, roundMoney } from '@/model/money/amounts';
import { monthIncomeSeries } from '@/model/money/finance/dailyIncome';
import { type FinanceOverview, recentPayments } from '@/model/money/finance/financeOverview';
import type { Payment } from '@/model/records/payment';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { monthToDateIncome } from '@/model/statistics/income';
import { type StatsInput, statsInputOf } from '@/model/statistics/statsInput';
import { Amount, BigFigure, Change, Clauses } from '@/money/figures/Figures';
import { Legend } from '@/money/figures/Legend';
import { ClientPhotoAvatar } from '@/people/avatars/ClientPhotoAvatar';
import { useAppSelector } from '@/state/store/storeHooks';
import { MonthIncomeChart } from '@/ui/charts/MonthIncomeChart';
import { Badge } from '@/ui/controls/Badge';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { ClauseDot } from '@/ui/controls/Phrase';
import './IncomeCard.css';

const RECENT_PAYMENTS = 3;

/**
 * The plan must stay last: the legend drops it with slice(0, -1) when nothing more is planned. The
 * marks also serve as the legend's class suffixes and keys.
 */
const LINES = [
  { mark: 'earned', label: 'отработано' },
  { mark: 'received', label: 'получено' },
  { mark: 'plan', label: 'план' },
] as const;

interface IncomeCardProps {
  readonly overview: FinanceOverview;
  readonly today: LocalDate;
}

export function IncomeCard({ overview, today }: IncomeCardProps) {
  const { monthLabel, monthReceived, monthPaymentsCount, pendingSum } = overview;
  const input = useAppSelector(statsInputOf);
  const { payments } = input;
  // A null change hides the comparison line, while 0 still shows and gets the good tone, since
  // only a value below zero counts as bad.
  const { changePct } = useMemo(() => monthToDateIncome(payments, today), [payments, today]);
  const recent = useMemo(() => recentPayments(payments, RECENT_PAYMENTS), [payments]);

  return (
    <Card variant="section" data-testid="finance-income">
      <div>
        <h2 className="income-card__label">Получено в {monthLabel}</h2>
        <BigFigure testId="finance-month-received">{formatRubles(monthReceived)}</BigFigure>
        <p className="small muted" data-testid="finance-month-note">
          {countWithPlural(monthPaymentsCount, 'оплата', 'оплаты', 'оплат')}
          {pendingSum > 0 && ` · ещё ${formatRubleAmount(pendingSum)} ожидает подтверждения`}
        </p>
        {changePct !== null && (
          <p className="small muted" data-testid="finance-income-change">
            <Change tone={changePct < 0 ? 'bad' : 'good'}>{formatPercentChange(changePct)}</Change> к тем же дням
            прошлого месяца
          </p>
        )}
      </div>
      <IncomeByDay input={input} today={today} />
      {recent.length > 0 && (
        <div className="income-card__recent" data-testid="finance-recent-payments">
          {recent.map((payment) => (
            <RecentPayment key={payment.id} payment={payment} clients={input.clients} />
          ))}
        </div>
      )}
    </Card>
  );
}

function IncomeByDay({ input, today }: { readonly input: StatsInput; readonly today: LocalDate }) {
  const series = useMemo(() => monthIncomeSeries(input, today), [input, today]);
  // Infinity stands for no pick yet: the minimum below turns it into the series' current day and
  // keeps following that day as it moves.
  const [picked, setPicked] = useState(Number.POSITIVE_INFINITY);
  // A pick of 20 with series.day at 18 gives 18, so the selection cannot run past the series' day.
  const day = Math.min(picked, series.day);
  // Day 1 reads index 0, and a missing entry counts as 0. The entries are treated as running
  // totals: the last one serves as the sum so far.
  const earned = series.earned[day - 1] ?? 0;
  const received = series.received[day - 1] ?? 0;
  // Received 9 500 against 12 000 earned gives -2 500, shown as worked more than received by 2
  // 500. Equal sums show no line.
  const gap = roundMoney(received - earned);
  const earnedSoFar = series.earned.at(-1) ?? 0;
  // With a plan ending at 80 000 and 50 000 earned, 30 000 is left. At zero or below, both the
  // plan line and its legend entry are dropped.
  const planned = (series.plan.at(-1) ?? 0) - earnedSoFar;
  return (
    <>
      <MonthIncomeChart
        data={series}
        selected={day}
        ariaLabel={`Отработано ${formatRubleAmount(earnedSoFar)}, получено ${formatRubleAmount(series.received.at(-1) ?? 0)}`}
        testId="finance-income-chart"
        onPick={setPicked}
      />
      <Legend entries={planned > 0 ? LINES : LINES.slice(0, -1)} />
      <div className="income-card__readout" aria-live="polite" data-testid="finance-earned-readout">
        <p>
          <b>{formatDayMonth(addDays(monthStartOf(today), day - 1))}</b>
          <ClauseDot />
          <Clauses text={`отработано ${formatRubles(earned)} · получено ${formatRubles(received)}`} />
        </p>
        {gap !== 0 && (
          <p className={gap > 0 ? 'income-card__ahead' : 'income-card__owed'}>
            {gap > 0 ? 'Получено больше, чем отработано, на' : 'Отработано больше, чем получено, на'}{' '}
            {formatRubles(Math.abs(gap))}
          </p>
        )}
        {planned > 0 && <p className="muted">До конца месяца в плане ещё {formatRubles(planned)}</p>}
      </div>
    </>
  );
}

function RecentPayment({ payment, clients }: { readonly payment: Payment } & Pick<StatsInput, 'clients'>) {
  // The minus is written for kind 'refund' only; a payment whose status is 'refunded' keeps a
  // plain amount and is told apart by its badge.
  const { clientId, paidAt, note, amount, kind } = payment;
  // An unknown client leaves the row without an avatar and with a generic title, and the payment
  // stays listed.
  const client = byId(clients).get(clientId);
  const { label, variant } = badgeOf(payment);
  return (
    <ListRow
      leading={client && <ClientPhotoAvatar client={client} size="sm" />}
      trailing={
        <span className="income-card__payment">
          <Amount>{`${kind === 'refund' ? '−' : ''}${formatRubleAmount(amount)}`}</Amount>
          <Badge size="sm" variant={variant}>
            {label}
          </Badge>
        </span>
      }
    >
      <RowText
        title={client?.name ?? 'Клиент'}
        note={`${formatDayMonth(paidAt.slice(0, 10))}${note ? ` · ${note}` : ''}`}
      />
    </ListRow>
  );
}

/**
 * The refund test comes first, so a confirmed refund reads as a return and not as paid. A status
 * other than 'confirmed' that gets past it shows as waiting.
 */
function badgeOf({ kind, status }: Payment) {
  if (kind === 'refund' || status === 'refunded') return { label: 'Возврат', variant: 'neutral' } as const;
  return status === 'confirmed'
    ? ({ label: 'Оплачено', variant: 'success' } as const)
    : ({ label: 'Ожидает', variant: 'warning' } as const);
}
