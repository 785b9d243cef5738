/*
 * Shows how steadily the client trains: the current and best run of weeks, a bar for each week,
 * and tiles with the month's figures. The numbers come ready from the progress summary; this code
 * turns them into labels, tones and bars and holds no state. A streak of zero switches both the
 * icon's tone and the sentence beside it, while the best streak is shown in either case.
 */
import { MetricTile, MetricTiles, TileFigure } from '@/body/parts/MetricTile';
import { SubPage } from '@/client-app/shell/SubPage';
import { splitLocalDate } from '@/core/dates/localDate';
import { pad2 } from '@/core/text/numbers';
import { monthFigures, weekStreakText } from '@/model/client-app/progressTexts';
import type { ProgressSummary } from '@/model/progress/progressSummary';
import type { LocalDate } from '@/model/records/values';
import { BarChart } from '@/ui/charts/BarChart';
import { Card } from '@/ui/controls/Card';
import { ClauseDot } from '@/ui/controls/Phrase';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';

interface RegularityScreenProps {
  readonly summary: ProgressSummary;
  readonly today: LocalDate;
  readonly onBack: () => void;
}

export function RegularityScreen({ summary, today, onBack }: RegularityScreenProps) {
  const { weekStreak, bestWeekStreak, weeks, month } = summary;
  // Weeks must arrive oldest first, since the bars keep their order and the last one is
  // highlighted as the latest. With 8 weeks that is index 7; an empty list simply gives no bars.
  const bars = weeks.map(({ start, count }, index) => {
    const monday = splitLocalDate(start);
    // The day stays as it is and the month is padded to two digits, so a week that starts on 3
    // March is labelled "3.03".
    return { label: `${monday.day}.${pad2(monday.month)}`, value: count, highlight: index === weeks.length - 1 };
  });
  return (
    <SubPage
      title="Регулярность"
      backTo="Прогресс"
      testId="progress-regularity-screen"
      backTestId="progress-regularity-back"
      onBack={onBack}
    >
      <Card variant="section" data-testid="progress-regularity">
        <div className="row">
          <ProfileRowIcon name="flame" tone={weekStreak > 0 ? 'warning' : 'neutral'} />
          <p className="grow" data-testid="progress-streak">
            {weekStreak > 0 ? (
              <>
                <b>{weekStreakText(weekStreak)}</b> с тренировками
              </>
            ) : (
              'На прошлой неделе тренировок не было'
            )}
            <span className="muted">
              <ClauseDot />
              лучшая серия — {bestWeekStreak}
            </span>
          </p>
        </div>
        <hr />
        <p className="small muted" data-testid="progress-weeks-caption">
          Тренировок за неделю
        </p>
        <BarChart bars={bars} ariaLabel="Тренировки по неделям" testId="progress-weeks" />
        <MetricTiles columns={1}>
          {monthFigures(month, today).map(({ label, good, ...figure }) => (
            <MetricTile key={label} label={label}>
              <TileFigure {...figure} tone={good ? 'good' : 'neutral'} />
            </MetricTile>
          ))}
        </MetricTiles>
      </Card>
    </SubPage>
  );
}
