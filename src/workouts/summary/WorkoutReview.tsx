/*
 * Renders the review that buildWorkoutReview works out from the app state: figures on top, then
 * groups of exercises, then load streaks. Findings gives the groups a common frame and calls a
 * function child to draw what follows an exercise's name. Groups with nothing to show drop out, so
 * the page shrinks with the data.
 */
import type { ReactNode } from 'react';
import { formatDecimalComma, formatNumberRu } from '@/core/text/numbers';
import { pickPluralRu } from '@/core/text/plural';
import { buildWorkoutReview } from '@/model/workouts/review/workoutReview';
import { useAppState } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Figure, Figures, ReportSection } from '@/workouts/report/reportParts';
import { LoadStreakList } from './LoadStreakList';
import './WorkoutReview.css';

/**
 * Spread straight into Badge as its props, so a reason that the review gives needs an entry here;
 * without one its badge would have no text.
 */
const REASONS = {
  techniqueIssue: { children: 'техника', variant: 'warning' },
  highEffort: { children: 'тяжело', variant: 'warning' },
  reduceRecommended: { children: 'снизить вес', variant: 'danger' },
} as const;

const ACTIONS = {
  increaseWeight: { children: 'увеличить', variant: 'success' },
  reduceWeight: { children: 'снизить', variant: 'warning' },
} as const;

/** What improved, what needs attention, and what to change next time. */
export function WorkoutReview({ sessionId }: { readonly sessionId: string }) {
  // A missing session and one with too little data are told apart: the first gives no review at
  // all, the second gives one marked isEmpty.
  const review = buildWorkoutReview(useAppState(), sessionId);
  if (!review) return <p className="muted">Тренировка не найдена.</p>;
  if (review.isEmpty) return <p className="muted">Недостаточно данных для обзора тренировки.</p>;
  // Boolean() round durationMinutes matters in the markup below: a bare 0 before && would be
  // rendered by React as the text 0. The volume needs no such care, as its comparison already
  // gives a boolean.
  const { totalVolume, durationMinutes, loadStreaks } = review;

  // Gains are shown when above zero. A weightDelta of 2.5 with a repsDelta of 0 gives the weight
  // badge alone; a null or negative weightDelta gives none, so -2.5 with 3 more reps shows just
  // +3.
  return (
    <>
      <Figures>
        <Figure
          value={review.exerciseCount}
          label={pickPluralRu(review.exerciseCount, 'упражнение', 'упражнения', 'упражнений')}
        />
        <Figure value={review.totalSets} label={pickPluralRu(review.totalSets, 'подход', 'подхода', 'подходов')} />
        {totalVolume > 0 && <Figure value={formatNumberRu(totalVolume, 2)} unit="кг" label="объём" />}
        {Boolean(durationMinutes) && <Figure value={`~${durationMinutes}`} unit="мин" label="время" />}
      </Figures>
      <Findings title="Прогресс" entries={review.progress}>
        {({ weightDelta, repsDelta }) => (
          <>
            {weightDelta !== null && weightDelta > 0 && (
              <Badge variant="success">+{formatDecimalComma(weightDelta)} кг</Badge>
            )}
            {repsDelta > 0 && <Badge variant="success">+{repsDelta} повт.</Badge>}
          </>
        )}
      </Findings>
      <Findings title="Отметил клиент" testId="review-client-marked" entries={review.clientMarked}>
        {({ count, total }) => `${count} из ${total}`}
      </Findings>
      <Findings title="Требуют внимания" entries={review.difficultExercises}>
        {({ reasons }) => reasons.map((reason) => <Badge key={reason} {...REASONS[reason]} />)}
      </Findings>
      <Findings title="На следующей тренировке" entries={review.nextWorkoutHints}>
        {({ action, suggestedWeight }) => (
          <>
            <Badge {...ACTIONS[action]} />
            {suggestedWeight !== null && `→ ${formatDecimalComma(suggestedWeight)} кг`}
          </>
        )}
      </Findings>
      {loadStreaks.length > 0 && (
        <ReportSection title="Тенденция">
          <LoadStreakList streaks={loadStreaks} testId="review-trends" withTechnique />
        </ReportSection>
      )}
    </>
  );
}

interface FindingsProps<Entry> {
  readonly title: string;
  readonly testId?: string;
  readonly entries: readonly Entry[];
  /** What stands after an exercise's name. */
  readonly children: (entry: Entry) => ReactNode;
}

function Findings<Entry extends { readonly exerciseName: string }>(props: FindingsProps<Entry>) {
  const { title, testId, entries, children } = props;
  // An empty group takes its title with it.
  if (entries.length === 0) return null;
  // Rows are keyed by position, so an exercise may occur twice in a group.
  return (
    <ReportSection title={title} testId={testId}>
      <ul className="review-findings">
        {entries.map((entry, index) => (
          <li key={index}>
            <span className="review-findings__name">{entry.exerciseName}</span>
            <span className="row small muted">{children(entry)}</span>
          </li>
        ))}
      </ul>
    </ReportSection>
  );
}
