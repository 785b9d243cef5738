/*
 * Works out the client's progress once and routes between the overview, its three sections and the
 * page of a single exercise. The training log feeds the summary, and both go down as props, so the
 * pages share the same figures. The open page is a single `view` value: a section name, an
 * exercise with the place it was opened from, or nothing for the overview.
 */
import { useMemo, useState } from 'react';
import { ExerciseProgressPage } from '@/body/progress/ExerciseProgressPage';
import type { UpdateData } from '@/client-app/data/bundleKeeper';
import { useClientExerciseGoal } from '@/client-app/data/useClientExerciseGoal';
import { useClientTrainingLog } from '@/client-app/data/useClientTrainingLog';
import { useSubScreens } from '@/client-app/shell/useSubScreens';
import { useToday } from '@/core/dates/useClock';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { clientAchievements } from '@/model/client-app/trainingLog';
import { computeProgressSummary } from '@/model/progress/progressSummary';
import { AchievementsScreen } from './AchievementsScreen';
import { type BackLink, ProgressOverview, type ProgressSection } from './ProgressOverview';
import { RecordsScreen, type RecordsTab } from './RecordsScreen';
import { RegularityScreen } from './RegularityScreen';

interface ClientProgressTabProps {
  readonly data: LinkedBundle;
  /** Without it nothing can be changed: the progress of a ward. */
  readonly updateData?: UpdateData;
  /**
   * The way out of the whole tab, shown on the overview only. It is distinct from `onBack` below,
   * which leaves a page inside the tab.
   */
  readonly back?: BackLink;
}

/**
 * `from` is the label for the back button of the exercise page; it does not decide where going
 * back leads.
 */
type ProgressView = ProgressSection | { readonly exerciseId: string; readonly from: string };

/** What the client's recorded sets add up to: regularity, records, achievements, and every exercise. */
export function ClientProgressTab({ data, updateData, back }: ClientProgressTabProps) {
  const today = useToday();
  const { log, exercises } = useClientTrainingLog(data);
  // Memoised because it goes through the whole log; `today` is among the dependencies so that the
  // figures move on when the day changes.
  const summary = useMemo(() => computeProgressSummary(log, exercises, today), [log, exercises, today]);
  const achievements = useMemo(() => clientAchievements(data, today), [data, today]);
  const { view, open, back: onBack } = useSubScreens<ProgressView>();
  // Lives here because RecordsScreen is replaced while an exercise is open; the chosen tab is
  // still set when the client returns.
  const [recordsTab, setRecordsTab] = useState<RecordsTab>('best');
  const opened = typeof view === 'object' ? view : undefined;
  // Undefined when no exercise is open, and also when the opened id is no longer in `exercises`.
  // In that second case none of the section checks match either, so the overview is shown instead
  // of a broken page.
  const progress = exercises.find(({ exerciseId }) => exerciseId === opened?.exerciseId);
  // A hook cannot be called conditionally, so it runs even with no exercise open and gets an empty
  // id then. Its result is used only by the exercise page.
  const goal = useClientExerciseGoal(data, updateData, opened?.exerciseId ?? '');

  if (progress) {
    return (
      <ExerciseProgressPage
        progress={progress}
        library={data.exercises}
        backLabel={opened?.from}
        onBack={onBack}
        {...goal}
      />
    );
  }
  if (view === 'regularity') return <RegularityScreen summary={summary} today={today} onBack={onBack} />;
  if (view === 'achievements') {
    return <AchievementsScreen achievements={achievements} log={log} today={today} onBack={onBack} />;
  }
  if (view === 'records') {
    return (
      <RecordsScreen
        exercises={exercises}
        summary={summary}
        today={today}
        tab={recordsTab}
        onTab={setRecordsTab}
        onOpenExercise={(exerciseId) => open({ exerciseId, from: 'Рекорды' })}
        onBack={onBack}
      />
    );
  }
  return (
    <ProgressOverview
      summary={summary}
      exercises={exercises}
      achievements={achievements}
      library={data.exercises}
      today={today}
      back={back}
      onOpenSection={open}
      onOpenExercise={(exerciseId) => open({ exerciseId, from: 'Прогресс' })}
    />
  );
}
