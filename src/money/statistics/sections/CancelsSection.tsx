/*
 * Shows how many workouts of the period were cancelled or missed and how much was charged for
 * them, with the cancellations of the previous period in the badge for comparison.
 */
import { formatTrainingCount } from '@/core/text/plural';
import { formatRubles } from '@/model/money/amounts';
import type { PeriodStats } from '@/model/statistics/periodStats';
import { Fact, FactGrid } from '@/money/figures/Figures';
import { StatsSection } from './StatsSection';

interface CancelsSectionProps {
  readonly stats: PeriodStats;
  /**
   * Null leaves the badge out. The warning colour needs strictly more cancellations than before: 5
   * against 4 warns, 4 against 4 stays neutral.
   */
  readonly previous: PeriodStats | null;
}

export function CancelsSection({ stats, previous }: CancelsSectionProps) {
  const { cancelled, cancelledCharged, noShow, chargedSum } = stats;
  // With 5 cancelled and 2 of them charged, 3 are free and the footnote ends with that count; at 0
  // it stops after «заранее».
  const free = cancelled - cancelledCharged;
  return (
    <StatsSection
      title="Отмены и неявки"
      badge={previous ? `${cancelled} против ${previous.cancelled}` : undefined}
      badgeVariant={previous && cancelled > previous.cancelled ? 'warning' : 'neutral'}
      foot={`Со списанием — по вашему регламенту: поздняя отмена и неявка. Без списания — отменённые заранее${free > 0 ? `: ${formatTrainingCount(free)} без денег` : ''}.`}
      testId="stats-cancels"
    >
      <FactGrid large>
        <Fact label="Отменено" testId="stats-cancels-total">
          {cancelled}
        </Fact>
        <Fact label="Из них со списанием" testId="stats-cancels-charged">
          {cancelledCharged}
        </Fact>
        <Fact label="Не пришли" testId="stats-cancels-noshow">
          {noShow}
        </Fact>
        <Fact label="Списано за них">{formatRubles(chargedSum)}</Fact>
      </FactGrid>
    </StatsSection>
  );
}
