/*
 * Turns a client's training log into a strength chart, a list of lifts without growth and a card
 * with today's achievements. The data runs one way: store slices and the client's own workouts
 * become performances, these become progress per exercise, and the panels below read that result.
 * The heavy step works on deferred values, so the section is absent at first and appears once
 * there is progress to show. It has to stand inside the card's workouts provider, because the
 * client's own workouts come from its context. The exercise charted last is remembered per client
 * in browser storage.
 */
import { useDeferredValue, useMemo, useState } from 'react';
import { AchievementMedal } from '@/body/progress/AchievementMedal';
import { StrengthPanel } from '@/body/progress/StrengthPanel';
import { useCardWorkouts } from '@/clients/card/workouts/CardWorkouts';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readText, storeText } from '@/core/storage/storedValues';
import { formatTrainingCount } from '@/core/text/plural';
import type { Achievement } from '@/model/achievements/achievementRules';
import { achievementCard, achievementCountText } from '@/model/achievements/achievementTexts';
import { bodyProgressContext } from '@/model/achievements/bodyProgressContext';
import { evaluateAchievements } from '@/model/achievements/evaluateAchievements';
import { computeExerciseProgress, type ExerciseProgress } from '@/model/progress/exerciseProgress';
import { collectExercisePerformances } from '@/model/progress/performances';
import { stalledExercises } from '@/model/progress/progressSummary';
import { recordValueText } from '@/model/progress/recordTexts';
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { LocalDate } from '@/model/records/values';
import { NONE } from '@/model/slices/sliceIndex';
import { useAppSlices } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { phrase } from '@/ui/controls/Phrase';
import { SectionCard } from '@/ui/layout/SectionCard';
import { ExerciseProgressDialog } from '@/workouts/console/ExerciseProgressDialog';
import { useClientBodyData } from './useClientBodyData';
import './ClientProgressSection.css';

/**
 * These names also shape the type of the records in useTrainingLog, so the collector can rely on
 * just these slices. Adding a name here passes the slice on to it as well.
 */
const TRAINING_SLICES = ['sessions', 'exerciseExecutions', 'workoutSets', 'exercises'] as const;
/**
 * Stands in for the log as long as the deferred records are still null.
 */
const EMPTY_LOG = { workouts: NONE, performances: NONE };
const CHART_LIFT_KEY = 'kestrova:progress-chart-lift:v1';

/** How a client's strength grows, where it has stopped, and what he has earned today. */
export function ClientProgressSection({ client: { id: clientId } }: { readonly client: Client }) {
  const today = useToday();
  const { own } = useCardWorkouts();
  // NONE is a shared constant, which matters here: a fresh [] on each render would be a new
  // dependency each time and make the whole log be computed again.
  const { log, progressList } = useTrainingLog(clientId, today, own.value ?? NONE);
  const { analyses, measurements, goals } = useClientBodyData(clientId);
  // Achievements are evaluated over the whole log and then cut down to those with today's date.
  // One earned yesterday is left out, and when today changes the list is worked out anew.
  const earnedToday = useMemo(
    () =>
      evaluateAchievements(log, progressList, bodyProgressContext(analyses, measurements, goals), today).filter(
        ({ earnedOn }) => earnedOn === today,
      ),
    [log, progressList, analyses, measurements, goals, today],
  );
  const liftKey = userScopedKey(CHART_LIFT_KEY, clientId);
  // The initializer reads storage at mount only. After that chartLift is the one place that
  // changes the choice, and it writes state and storage together.
  const [liftId, setLiftId] = useState(() => readText(createBrowserStorage(), liftKey));
  // Holds the id, not the progress object, so an open dialog shows the recomputed figures after
  // new sets arrive. Null matches no exercise, and the dialog then gets undefined.
  const [openedId, setOpenedId] = useState<string | null>(null);
  // This return must stay below all the hooks above. Moved higher, it would change the number of
  // hooks between the empty first render and the later ones, which React does not allow.
  if (progressList.length === 0) return null;

  function chartLift(exerciseId: string) {
    setLiftId(exerciseId);
    storeText(createBrowserStorage(), liftKey, exerciseId);
  }

  return (
    <div className="client-progress stack" data-testid="client-progress-section">
      <StrengthPanel exercises={progressList} today={today} liftId={liftId} onPick={chartLift} onOpen={setOpenedId} />
      {own.failed && (
        <p className="small muted" data-testid="client-progress-own-failed">
          Свои тренировки клиента не загрузились — прогресс посчитан по тренировкам с вами.
        </p>
      )}
      <StalledLifts progressList={progressList} today={today} />
      <Congratulations achievements={earnedToday} />
      <ExerciseProgressDialog
        progress={progressList.find(({ exerciseId }) => exerciseId === openedId)}
        clientId={clientId}
        onClose={() => setOpenedId(null)}
      />
    </div>
  );
}

/** Years of sets are gone through after the card has answered the tap, never before. */
function useTrainingLog(clientId: string, today: LocalDate, ownWorkouts: readonly ClientWorkout[]) {
  // The second argument is the value for the first render: null, so that render skips the
  // collecting altogether. React then renders again in the background with the real slices, and
  // later store changes also reach the log through such a deferred render.
  const records = useDeferredValue<Pick<AppState, (typeof TRAINING_SLICES)[number]> | null>(
    useAppSlices(TRAINING_SLICES),
    null,
  );
  // Deferred for the same reason as the slices: workouts that arrive from the server can also set
  // off the whole computation.
  const clientWorkouts = useDeferredValue(ownWorkouts);
  // Log and list are built together and keep their identity until an input changes, which the memo
  // for the achievements above depends on.
  return useMemo(() => {
    const log = records ? collectExercisePerformances({ ...records, clientId, today, clientWorkouts }) : EMPTY_LOG;
    return { log, progressList: computeExerciseProgress(log) };
  }, [records, clientId, today, clientWorkouts]);
}

function StalledLifts({
  progressList,
  today,
}: {
  readonly progressList: readonly ExerciseProgress[];
  readonly today: LocalDate;
}) {
  // The rule for what counts as stalled sits in the model; here an empty result removes the card
  // with its heading.
  const stalled = stalledExercises(progressList, today);
  if (stalled.length === 0) return null;
  return (
    <SectionCard
      title="Без роста"
      level={3}
      badge={<Badge variant="warning">только у вас</Badge>}
      testId="client-progress-stalled"
    >
      <div className="stack">
        {stalled.map(({ exerciseId, name, best, days, after }) => {
          // The row from stalledExercises has the best set but not what recordValueText needs
          // besides, so the exercise is looked up again. If it isn't found, only the value is left
          // out. The badge counts full weeks, rounded down: 45 days give 6, and 48 days still give
          // 6.
          const progress = progressList.find((candidate) => candidate.exerciseId === exerciseId);
          return (
            <div key={exerciseId} className="client-progress__stalled small" data-testid="client-progress-stalled-row">
              <Badge variant="warning">{achievementCountText('weeks', Math.floor(days / 7))}</Badge>
              <p>
                <b>{name}</b>
                {progress && phrase(` — ${recordValueText(progress, best)}`)} с {formatPastDate(best.date, today)},
                после него {phrase(formatTrainingCount(after))}
              </p>
            </div>
          );
        })}
        <p className="small muted">Повод сменить схему или вес. Клиент этого блока не видит.</p>
      </div>
    </SectionCard>
  );
}

/**
 * Gets achievements that are already filtered to today; the date is read here only for the wording
 * of each card.
 */
function Congratulations({ achievements }: { readonly achievements: readonly Achievement[] }) {
  const today = useToday();
  if (achievements.length === 0) return null;
  return (
    <SectionCard
      title="🎉 Повод поздравить"
      level={3}
      badge={<Badge variant="accent">сегодня</Badge>}
      testId="client-progress-congrats-card"
    >
      <div className="stack stack--tight">
        {achievements
          .map((one) => achievementCard(one, today))
          .map(({ id, badge, icon, label }) => (
            <p key={id} className="row" data-testid="client-progress-congrats">
              <AchievementMedal earned badge={badge} icon={icon} size={44} />
              <b>{label}</b>
            </p>
          ))}
        <p className="small muted">Поздравьте при встрече.</p>
      </div>
    </SectionCard>
  );
}
