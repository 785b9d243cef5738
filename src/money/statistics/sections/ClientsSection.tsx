/*
 * Describes the clients of a period: how many trained, who is new, how packages were renewed and,
 * in the current period, who has stopped coming. The period's figures arrive ready in the stats,
 * while the lists of people are derived here from the input. In full mode a second component adds
 * the top payers and the worth of a client, mixing figures of the period with figures of the whole
 * history.
 */
import { useMemo } from 'react';
import { formatPastDate } from '@/core/dates/dateTexts';
import { formatNumberRu } from '@/core/text/numbers';
import { countWithPlural, daysWord, formatSessionCount } from '@/core/text/plural';
import { formatRubles, roundToHundred } from '@/model/money/amounts';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { firstHeldDates, lapsedClients } from '@/model/statistics/activity';
import { clientLifetimeValue, topPayers } from '@/model/statistics/clientValue';
import type { PeriodStats } from '@/model/statistics/periodStats';
import { yearStartOf } from '@/model/statistics/periods';
import { firstPackageOutcome, renewalRate } from '@/model/statistics/renewals';
import { renewalSummaryText } from '@/model/statistics/statMetrics';
import type { StatsInput } from '@/model/statistics/statsInput';
import { Amount, Clauses, Fact, FactGrid } from '@/money/figures/Figures';
import { Badge } from '@/ui/controls/Badge';
import { GrowingList } from '@/ui/layout/GrowingList';
import { ClientLinkRow } from './ClientLinkRow';
import { StatsSection } from './StatsSection';

const PAYERS_SHOWN = 3;

/**
 * Two time spans travel together here: the stats carry the bounds of the chosen period, while
 * today is the reference date for figures that do not depend on that choice.
 */
interface PeriodProps {
  readonly input: StatsInput;
  readonly stats: PeriodStats;
  readonly today: LocalDate;
}

interface ClientsSectionProps extends PeriodProps {
  /** Who has stopped coming is news of today, not of a past period. */
  readonly current: boolean;
  /** With who paid most and what a client is worth. */
  readonly full: boolean;
}

export function ClientsSection({ input, stats, today, current, full }: ClientsSectionProps) {
  // A past period gets an empty list without any search, so the rows of lapsed clients vanish
  // there.
  const lapsed = useMemo(() => (current ? lapsedClients(input, today) : []), [current, input, today]);
  // Used as filter and map in one: an empty array drops the entry, a client stays as one item.
  // Deleted clients get no row but still count in the «Новые» figure, so 5 new ones with 1 deleted
  // give the number 5 and 4 rows.
  const newcomers = stats.newClients.flatMap((id) => {
    const client = byId(input.clients).get(id);
    return client && client.status !== 'deleted' ? client : [];
  });
  // Runs from the start of today's year up to today, whichever period is chosen. Null means two
  // things, but they do not mix on screen: without full the figure is not rendered at all, and
  // with it null shows as a dash.
  const yearRate = full ? renewalRate(input, yearStartOf(today), today, today) : null;
  return (
    <StatsSection
      title="Клиенты"
      badge={countWithPlural(stats.activeClients.length, 'занимался', 'занимались', 'занимались')}
      testId="stats-clients"
    >
      <FactGrid>
        <Fact label="Новые" testId="stats-clients-new">
          {stats.newClients.length}
        </Fact>
        <Fact label="Продления">
          <Clauses text={renewalSummaryText(stats)} />
        </Fact>
        <Fact label="В неделю на клиента">{stats.frequency === null ? '—' : formatNumberRu(stats.frequency, 1)}</Fact>
        {full && <Fact label="Продления за год">{yearRate === null ? '—' : `${yearRate} %`}</Fact>}
      </FactGrid>
      {lapsed.length + newcomers.length > 0 && (
        <div>
          {lapsed.map(({ client, days, sessionsLeft }) => (
            <ClientLinkRow
              key={client.id}
              client={client}
              note={`${client.gender === 'female' ? 'Не была' : 'Не был'} ${days} ${daysWord(days)} · в пакете ${formatSessionCount(sessionsLeft)}`}
              testId={`stats-clients-inactive-${client.id}`}
            >
              <Badge variant="danger">{client.gender === 'female' ? 'пропала' : 'пропал'}</Badge>
            </ClientLinkRow>
          ))}
          <GrowingList items={newcomers} step={12}>
            {(client) => (
              <ClientLinkRow
                key={client.id}
                client={client}
                note={`Первая тренировка ${formatPastDate(firstHeldDates(input.sessions).get(client.id) ?? '', today)}`}
                testId={`stats-clients-newrow-${client.id}`}
              >
                <Badge variant="success">{client.gender === 'female' ? 'новая' : 'новый'}</Badge>
              </ClientLinkRow>
            )}
          </GrowingList>
        </div>
      )}
      {full && <ClientWorth input={input} stats={stats} today={today} />}
    </StatsSection>
  );
}

/**
 * Mounted only in full mode, so none of this is calculated for the other metrics. Each of the
 * three blocks drops out by itself when its count is zero, which keeps averages over nobody off
 * the screen.
 */
function ClientWorth({ input, stats, today }: PeriodProps) {
  // Takes no period: the outcome of first packages stays the same when another month is chosen.
  const { ended, lostClientIds } = firstPackageOutcome(input, today);
  // The only figure here that follows the chosen period. The cut keeps the order topPayers
  // returns, so that order decides who is shown.
  const payers = topPayers(input, stats.from, stats.to).slice(0, PAYERS_SHOWN);
  // Depends on the input and today alone, so switching the period does not calculate it again.
  const life = useMemo(() => clientLifetimeValue(input, today), [input, today]);
  return (
    <>
      {ended > 0 && (
        <p className="small" data-testid="stats-clients-first">
          Первый пакет: из {ended} не продлили {lostClientIds.length}.
        </p>
      )}
      {payers.length > 0 && (
        <div>
          <h3>Больше всех заплатили</h3>
          <div data-testid="stats-clients-payers">
            {payers.map(({ clientId, amount, share }) => {
              // A payer whose record is not found is skipped, and as the list is already cut,
              // fewer than three rows may remain. A deleted client is still listed, but his row
              // does not open. The share is a fraction: 0.256 reads as 26 %.
              const client = byId(input.clients).get(clientId);
              return (
                client && (
                  <ClientLinkRow
                    key={clientId}
                    client={client}
                    note={`${Math.round(share * 100)} % полученного`}
                    testId={`stats-clients-payer-${clientId}`}
                  >
                    <Amount>{formatRubles(amount)}</Amount>
                  </ClientLinkRow>
                )
              );
            })}
          </div>
        </div>
      )}
      {life.payers > 0 && (
        <p className="small muted" data-testid="stats-clients-life">
          За всё время клиент занимается в среднем {formatNumberRu(life.months, 1)} мес. и приносит{' '}
          {formatRubles(roundToHundred(life.value))} — по{' '}
          {countWithPlural(life.payers, 'клиенту', 'клиентам', 'клиентам')} с пакетами.
        </p>
      )}
    </>
  );
}
