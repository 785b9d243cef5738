/*
 * Splits the workouts of a period by service and shows the shares twice: as a coloured strip and
 * as a list with percentages and the average earned per workout. Both walk the same groups in the
 * same order, so a group's place gives it the same colour in the strip and in the list.
 */
import { useMemo } from 'react';
import { formatDateRange } from '@/core/dates/dateTexts';
import { formatWorkoutCount } from '@/core/text/plural';
import { formatRubles } from '@/model/money/amounts';
import type { LocalDate } from '@/model/records/values';
import type { PeriodStats } from '@/model/statistics/periodStats';
import { serviceBreakdown } from '@/model/statistics/serviceBreakdown';
import type { StatsInput } from '@/model/statistics/statsInput';
import { Amount } from '@/money/figures/Figures';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { StatsSection } from './StatsSection';
import './ServicesSection.css';

/**
 * The highest tone number, counted from 0, so there are four tones.
 */
const LAST_TONE = 3;

interface ServicesSectionProps {
  readonly input: StatsInput;
  readonly stats: PeriodStats;
  readonly today: LocalDate;
}

export function ServicesSection({ input, stats, today }: ServicesSectionProps) {
  const { from, to } = stats;
  // The memo depends on the two dates and not on `stats`, so a new stats object for the same range
  // doesn't repeat the breakdown.
  const groups = useMemo(() => serviceBreakdown(input, from, to), [input, from, to]);
  // The first three places get tones 0 to 2, and all later ones share the last: place 5 gives
  // min(5, 3) = 3.
  const toneOf = (place: number) => `service-tone--${Math.min(place, LAST_TONE)}`;
  // The strip needs no percentages, because `flexGrow` takes raw counts: 6 and 2 workouts fill
  // three quarters and one quarter. The list rounds each share by itself, so the figures needn't
  // add up to 100: three equal groups show 33 % each. It is the list that screen readers get, as
  // the strip is hidden from them.
  return (
    <StatsSection
      title="Каких тренировок больше"
      badge={formatDateRange(from, to, today)}
      foot="Услуги — из вашего каталога: «Профиль → Услуги и пакеты». Сплит — один час на двоих: одна тренировка."
      testId="stats-services"
    >
      <div className="service-shares" aria-hidden="true">
        {groups.map(({ key, workouts }, place) => (
          <span key={key} className={toneOf(place)} style={{ flexGrow: workouts }} />
        ))}
      </div>
      <div>
        {groups.map(({ key, name, workouts, earned }, place) => (
          <ListRow
            key={key}
            leading={<span className={`service-dot ${toneOf(place)}`} />}
            trailing={<Amount>{`${Math.round((workouts / stats.workouts) * 100)} %`}</Amount>}
            data-testid={`stats-service-${key}`}
          >
            <RowText
              title={name}
              note={`${formatWorkoutCount(workouts)} · ${formatRubles(earned / workouts)} за тренировку`}
            />
          </ListRow>
        ))}
      </div>
    </StatsSection>
  );
}
