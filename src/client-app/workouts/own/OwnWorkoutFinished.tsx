/*
 * Closes a finished own workout with a summary: new records if there are any, otherwise a check
 * mark, then the number of sets done. Records are computed once, when the screen opens, from the
 * bundle's history with the finished workout put in. The set counts and the program label are read
 * from the workout on each render.
 */
import { useState } from 'react';
import { PostWorkoutRecords } from '@/body/progress/PostWorkoutRecords';
import { todayLocalDate } from '@/core/dates/localDate';
import { countWithPlural } from '@/core/text/plural';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { workoutRecordsSummary } from '@/model/progress/postWorkoutRecords';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { upsertById } from '@/model/slices/listEdits';
import { programDayLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { summarizeClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import { Button } from '@/ui/controls/Button';
import { ClauseDot } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import { WorkoutScreen } from '@/workouts/screen/WorkoutScreen';
import './OwnWorkoutFinished.css';

interface OwnWorkoutFinishedProps {
  readonly data: LinkedBundle;
  /** The server has it. */
  readonly workout: ClientWorkout;
  readonly onClose: () => void;
}

export function OwnWorkoutFinished({ data, workout, onClose }: OwnWorkoutFinishedProps) {
  // The initializer runs once, so a later refresh of the bundle or a change of the date does not
  // alter the records while he looks at them.
  const [records] = useState(() => {
    // The bundle may still hold an older version of this workout, since saving marks does not
    // touch it. Replacing it by id makes the history contain the finished sets without counting
    // the workout twice.
    const clientWorkouts = upsertById(data.clientWorkouts, workout);
    const history = { ...data, clientWorkouts, clientId: workout.clientId, today: todayLocalDate() };
    return workoutRecordsSummary(history, workout.id, workout.exercises);
  });
  // With 2 of 3 sets done the text reads «2 из 3 подходов». The plural forms passed below are
  // genitive because the number follows «из».
  const { doneSets, plannedSets } = summarizeClientWorkout(workout);
  const programLabel = programDayLabel(workout, data.programs);

  return (
    <WorkoutScreen label="Своя тренировка завершена" testId="own-conduct-records" onClose={onClose}>
      <div className="wt-scroll own-finished">
        {records.length > 0 ? (
          <PostWorkoutRecords records={records} subtitle="Тренировка завершена · Так держать!" />
        ) : (
          <>
            <span className="own-finished__mark">
              <Icon name="check" size={44} />
            </span>
            <h1>Тренировка завершена</h1>
          </>
        )}
        {programLabel && <b>{programLabel}</b>}
        <p className="muted">
          Сохранено
          <ClauseDot />
          {doneSets} из {countWithPlural(plannedSets, 'подхода', 'подходов', 'подходов')}. Результат доступен тренеру в
          истории и календаре.
        </p>
      </div>
      <div className="wt-footer">
        <Button size="lg" data-testid="own-conduct-records-done" onClick={() => onClose()}>
          Готово
        </Button>
      </div>
    </WorkoutScreen>
  );
}
