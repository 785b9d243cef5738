/*
 * Shows a client's main lifts as tiles and charts one of the lifts below them. The choice isn't
 * kept here: the tiles and the picker report an id through onPick, and the owner returns it as
 * liftId, from which the charted lift is found on each render. LiftFigure works out the best value
 * and recent change for a tile, while LiftChart keeps the selected point of the chart. Without
 * lifts, the card has only its title and count.
 */
import { useState } from 'react';
import { ChartNote } from '@/body/chart/ChartNote';
import { MetricChart } from '@/body/chart/MetricChart';
import { MetricTile, MetricTiles, TileFigure } from '@/body/parts/MetricTile';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { countWithPlural } from '@/core/text/plural';
import { titleWithUnit } from '@/model/body/metric';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import { searchLifts, shortLiftName, topLifts } from '@/model/progress/progressLists';
import {
  bestValueOf,
  metricSeries,
  primaryMetricKey,
  recentChange,
  recordMetricFor,
  STRENGTH_CHANGE_DAYS,
} from '@/model/progress/recordMetrics';
import { formatMetricValue, progressTrend, trendText } from '@/model/progress/recordTexts';
import type { LocalDate } from '@/model/records/values';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { phrase } from '@/ui/controls/Phrase';
import { SectionCard } from '@/ui/layout/SectionCard';
import { LiftPicker } from './LiftPicker';
import { performanceChart } from './performanceChart';

interface StrengthPanelProps {
  readonly exercises: readonly ExerciseProgress[];
  readonly today: LocalDate;
  /** The lift that the coach has chosen for the chart; else the one done last is charted. */
  readonly liftId: string | null;
  readonly onPick: (exerciseId: string) => void;
  readonly onOpen: (exerciseId: string) => void;
}

/** A client's main lifts with their recent change, and the chart of one lift. */
export function StrengthPanel({ exercises, today, liftId, onPick, onOpen }: StrengthPanelProps) {
  const top = topLifts(exercises);
  // Searched without a query, for the chart and the picker. The picker appears only when this list
  // is longer than the row of tiles, since otherwise it would have nothing to add.
  const lifts = searchLifts(exercises);
  // A null id, or one that isn't in the list, falls back to the first lift, so this is undefined
  // only when the list is empty. A tile is pressed when its lift is this very object, so topLifts
  // and searchLifts have to pass on the same objects and not copies.
  const charted = lifts.find(({ exerciseId }) => exerciseId === liftId) ?? lifts[0];
  const count = countWithPlural(exercises.length, 'упражнение', 'упражнения', 'упражнений');
  return (
    <SectionCard icon="strength" title="Сила" level={3} badge={<Badge variant="info">{count}</Badge>}>
      {charted && (
        <div className="stack">
          <MetricTiles columns={1} label="Упражнение графика">
            {top.map((lift) => (
              <MetricTile
                key={lift.exerciseId}
                label={shortLiftName(lift)}
                title={lift.name}
                pressed={lift === charted}
                data-testid={`progress-lift-${lift.exerciseId}`}
                onClick={() => onPick(lift.exerciseId)}
              >
                <LiftFigure lift={lift} today={today} />
              </MetricTile>
            ))}
          </MetricTiles>
          <p className="small muted">{phrase(`Изменения — за последние ${STRENGTH_CHANGE_DAYS} дней`)}</p>
          {lifts.length > top.length && <LiftPicker lifts={lifts} charted={charted} onPick={onPick} />}
          <LiftChart key={charted.exerciseId} lift={charted} />
          <Button
            variant="secondary"
            size="sm"
            data-testid="progress-open-lift"
            onClick={() => onOpen(charted.exerciseId)}
          >
            Открыть упражнение
          </Button>
        </div>
      )}
    </SectionCard>
  );
}

function LiftFigure({ lift, today }: { readonly lift: ExerciseProgress; readonly today: LocalDate }) {
  const key = primaryMetricKey(lift);
  // The metric shown is the exercise's primary one, so the same key serves as both the metric and
  // the kind.
  const metric = recordMetricFor(key, key);
  const change = recentChange(lift, key, today);
  // Tested against null, so a change of 0 still gets its text. Without a change, the note is
  // 'первый раз' after a single workout and a dash in the other cases.
  const trend = change === null ? null : trendText(metric, change);
  return (
    <TileFigure
      value={formatMetricValue(metric, bestValueOf(metricSeries(lift, key), key))}
      unit={metric.unit || 'повт.'}
      note={trend?.text ?? (lift.performances.length === 1 ? 'первый раз' : '—')}
      tone={trend?.good ? 'good' : 'neutral'}
    />
  );
}

/**
 * The panel gives this the exercise id as its key. Another lift therefore mounts a new chart, and
 * a point selected on the old one isn't carried over.
 */
function LiftChart({ lift }: { readonly lift: ExerciseProgress }) {
  const today = useToday();
  // Infinity stands for the last point, however many there are: with 8 points, Math.min makes it
  // index 7. A tap puts a real index here, and the same cap keeps that in range if the points
  // become fewer.
  const [selected, setSelected] = useState(Number.POSITIVE_INFINITY);
  const chart = performanceChart(lift, primaryMetricKey(lift), today);
  // Belongs to the caption, after the date of the first workout; when it is null, the caption ends
  // with that date. The tiles differ in that they tell the change over the recent days.
  const trend = progressTrend(lift);
  return (
    <>
      <p className="small muted" data-testid="progress-strength-caption">
        {phrase(
          `${titleWithUnit(lift.name, chart.metric.unit)} — с ${formatDateRu(lift.performances[0]?.date ?? '', 'short', today)}${trend ? `: ${trend.text}` : ''}`,
        )}
      </p>
      {chart.points.length >= 2 ? (
        <MetricChart
          {...chart}
          selectedIndex={Math.min(selected, chart.points.length - 1)}
          testId="progress-strength-chart"
          onSelect={setSelected}
        />
      ) : (
        <ChartNote>Одна тренировка — график появится после второй</ChartNote>
      )}
    </>
  );
}
