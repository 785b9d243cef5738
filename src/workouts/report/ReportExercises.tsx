/*
 * Renders the exercises of a workout report, with supersets framed together and each exercise
 * followed by its sets. The list is first merged with the client's edits, then grouped by the
 * stored order, and each member gets its outcome before it is drawn. ExerciseBlock sets the plan
 * against what was done, SetRow writes out a single set, and the two text helpers at the end keep
 * entries and times in one format.
 */
import { pad2 } from '@/core/text/numbers';
import { planSetsSummary } from '@/model/programs/programEntry';
import type { ProgramExercise } from '@/model/records/program';
import type { DropSet } from '@/model/records/setPlan';
import type { OrderKey, WorkoutSet } from '@/model/records/workout';
import { clientChangeLabel, effortShortLabel, effortTone, planDifferenceLabel } from '@/model/workouts/marks/markTexts';
import { executionOrderKey } from '@/model/workouts/order/orderKeys';
import { groupBySupersets } from '@/model/workouts/order/supersetGroups';
import { exerciseOutcome, type ShownExercise, withClientEdits } from '@/model/workouts/session/exerciseOutcome';
import { clientMarkLabel } from '@/model/workouts/session/recordedBy';
import type { ReportExercise } from '@/model/workouts/session/sessionReport';
import { isSetNotSkipped } from '@/model/workouts/session/sessionSets';
import { cardioOf, formatPairWeight, formatSetText, formatSetWeight } from '@/model/workouts/sets/setTexts';
import { Badge } from '@/ui/controls/Badge';
import { ReminderStatusList, ReportSection } from './reportParts';
import './ReportExercises.css';

/**
 * Keyed by the outcomes that are plain strings. An outcome with counts has no entry here and is
 * drawn as «3 из 4».
 */
const STATUS_BADGES = {
  not_started: { children: 'Не начато', variant: 'neutral' },
  in_progress: { children: 'В процессе', variant: 'warning' },
  completed: { children: 'Выполнено', variant: 'success' },
  skipped: { children: 'Пропущено', variant: 'neutral' },
  substituted: { children: 'Замена', variant: 'info' },
} as const;

interface ReportExercisesProps {
  readonly exercises: readonly ReportExercise[];
  readonly order: readonly OrderKey[];
  /** The workout is held, so nothing of it is in progress. */
  readonly isOver: boolean;
  readonly testId?: string;
}

export function ReportExercises({ exercises, order, isOver, testId }: ReportExercisesProps) {
  if (exercises.length === 0) return null;
  const shown = withClientEdits(exercises);
  // Built from the merged list and not from exercises, so each key stands at the same index as its
  // item.
  const keys = shown.map(({ exercise }) => executionOrderKey(exercise.execution.id));
  return (
    <ReportSection title="Упражнения" testId={testId}>
      {groupBySupersets(shown, keys, order).flatMap((group) => {
        // The whole shown item is spread into the block, so the client's edit travels with its
        // exercise.
        const blocks = group.map((one) => (
          <ExerciseBlock key={one.exercise.execution.id} {...one} outcome={exerciseOutcome(one, isOver)} />
        ));
        // An exercise on its own goes out without the frame, and flatMap unwraps the array.
        if (blocks.length < 2) return blocks;
        return (
          <div key={group[0]?.exercise.execution.id} className="report-superset" data-testid="report-superset">
            <b>Суперсет</b>
            {blocks}
          </div>
        );
      })}
    </ReportSection>
  );
}

interface ExerciseBlockProps extends ShownExercise {
  readonly outcome: ReturnType<typeof exerciseOutcome>;
}

function ExerciseBlock({ exercise, clientEdit, outcome }: ExerciseBlockProps) {
  const { execution, plannedEntry, originalEntry, status, sets, reminders, substitutedForExerciseName } = exercise;
  // A client's edit takes precedence over the exercise. The second argument is then true even if
  // the exercise has no planned entry.
  const clientChange = clientChangeLabel((clientEdit ?? exercise).execution, Boolean(clientEdit ?? plannedEntry));
  // The value 'client' is a marker and not a text to quote, so it gives no reason line.
  const reason = status === 'skipped' && execution.skippedReason !== 'client' && execution.skippedReason;
  // A part that does not apply yields false or an empty value such as undefined instead of a text,
  // and the filter keeps strings only.
  const lines = [
    plannedEntry && `План: ${entryText(plannedEntry, formatSecondsShort(plannedEntry.restSec))}`,
    originalEntry && `По программе: ${entryText(originalEntry, `${originalEntry.restSec}с`)}`,
    reason && `Причина: «${reason}»`,
    status === 'substituted' && substitutedForExerciseName && `Вместо: ${substitutedForExerciseName}`,
  ].filter((line) => typeof line === 'string');

  return (
    <article className="report-exercise">
      <div className="row row--wrap">
        <h4 className="report-exercise__name">{exercise.exerciseName}</h4>
        {typeof outcome === 'string' ? (
          <Badge size="sm" {...STATUS_BADGES[outcome]} />
        ) : (
          <Badge size="sm" variant="warning">
            {outcome.done} из {outcome.planned}
          </Badge>
        )}
        {clientChange && (
          <Badge size="sm" variant="info" testId="report-client-change">
            {clientChange}
          </Badge>
        )}
      </div>
      {lines.map((line) => (
        <p key={line} className="small muted">
          {line}
        </p>
      ))}
      {execution.note && <p className="small">{execution.note}</p>}
      {sets.length > 0 && (
        <ol className="report-sets">
          {sets.map((set, index) => (
            <SetRow key={set.id} set={set} position={index + 1} paired={exercise.paired} />
          ))}
        </ol>
      )}
      {reminders.length > 0 && (
        <>
          <p className="small muted">Напоминания к упражнению</p>
          <ReminderStatusList reminders={reminders} />
        </>
      )}
    </article>
  );
}

interface SetRowProps {
  readonly set: WorkoutSet;
  readonly position: number;
  /**
   * Matters only for a set with weight; repetitions alone and cardio ignore it.
   */
  readonly paired: boolean;
}

function SetRow({ set, position, paired }: SetRowProps) {
  // A missing duration becomes 0 and is not shown. Rest has no default, so a recorded rest of 0
  // does appear, as «отдых 0с».
  const { effort, durationActual = 0, restActual } = set;
  // Only an undefined weight leaves the repetitions alone; a weight of 0 is still written out.
  const loadText = ({ reps, weight }: DropSet) =>
    weight === undefined ? `${reps} повт.` : `${reps} повт. × ${formatPairWeight(formatSetWeight(weight), paired)}`;
  // Drops are read as a chain that begins with the set itself: 10 repetitions and then a drop of
  // 8, both without weight, give «10 повт. ↘ 8 повт.». A cardio set is left to formatSetText as a
  // whole.
  const volume = cardioOf(set) ? formatSetText(set) : [set, ...(set.drops ?? [])].map(loadText).join(' ↘ ');
  const mark = clientMarkLabel(set);
  const planNote = planDifferenceLabel(set);
  return (
    <li className="report-set">
      <span className="report-set__position">{position}</span>
      <div className="report-set__body">
        <span className="report-set__volume">{volume}</span>
        <span>
          <span className={`report-set--${effortTone(effort)}`} data-testid="report-set-effort" data-effort={effort}>
            {effortShortLabel(effort)}
          </span>
          {!isSetNotSkipped(set) && ' · пропущен'}
          {set.techniqueStatus === 'issue' && ' · техника ⚠'}
          {durationActual > 0 && ` · подход ${formatSecondsShort(durationActual)}`}
          {restActual !== undefined && ` · отдых ${formatSecondsShort(restActual)}`}
        </span>
        {(set.note || mark || planNote) && (
          <span className="report-set__notes">
            {set.note}
            {mark && (
              <Badge size="sm" variant="info">
                {mark}
              </Badge>
            )}
            {planNote && <span data-testid="report-set-plan-note">{planNote}</span>}
          </span>
        )}
      </div>
    </li>
  );
}

function entryText(entry: ProgramExercise, rest: string): string {
  // Cardio has no repetitions, and would read «1 × 0».
  const isCardio = entry.plan?.sets.some(({ cardio }) => cardio);
  // Three sets of 10 read «3 × 10». An entry without a plan takes this branch too, because the
  // optional chain then yields undefined.
  const load = isCardio ? planSetsSummary(entry) : `${entry.sets} × ${entry.reps}`;
  // Empty parts are dropped before joining, so an entry without a note ends in «3 × 10 · отдых
  // 1:30» with no trailing separator.
  return [load, `отдых ${rest}`, entry.note].filter(Boolean).join(' · ');
}

function formatSecondsShort(seconds: number): string {
  // Rounding comes before the comparison, so 59.6 becomes 60 and reads «1:00», not «60с». 45 gives
  // «45с» and 125 gives «2:05», where pad2 supplies the zero. Minutes are not carried into hours:
  // 3600 reads «60:00».
  const whole = Math.round(seconds);
  return whole < 60 ? `${whole}с` : `${Math.floor(whole / 60)}:${pad2(whole % 60)}`;
}
