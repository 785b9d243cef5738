/*
 * Shows the editor for one of the client's own workouts, new or existing, and connects it to the
 * writes from `useOwnWorkoutWrites`. The workout is picked from the bundle once, on the first
 * render, and that same version decides between plan and report. It also goes to `replace` as the
 * opened version. A failed write is turned into a message for the client by `failureText`.
 */
import { useState } from 'react';
import type { BundleProps } from '@/client-app/shell/places';
import { useToday } from '@/core/dates/useClock';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { findById } from '@/model/slices/listEdits';
import { isClientWorkoutDone } from '@/model/workouts/client/clientWorkoutStatus';
import { isAccessRefused } from '@/model/workouts/marks/markTexts';
import { ClientOwnWorkoutEditor } from '@/workouts/own/ClientOwnWorkoutEditor';
import { useOwnWorkoutWrites } from './useOwnWorkoutWrites';

interface ClientOwnWorkoutEditorScreenProps extends BundleProps {
  readonly workout: ClientWorkout;
  readonly isNew: boolean;
  readonly onBack: () => void;
}

export function ClientOwnWorkoutEditorScreen(props: ClientOwnWorkoutEditorScreenProps) {
  const { data, isNew, onBack } = props;
  const { create, replace, remove } = useOwnWorkoutWrites(props);
  // Marks that were just sent have given the workout a newer version than the one that came from their screen.
  const [workout] = useState(() => findById(data.clientWorkouts, props.workout.id) ?? props.workout);
  // `useState` holds the workout that was opened, so a refresh of the bundle does not change it
  // under his edits. `replace` needs exactly this version as the base when it merges the edits
  // with a newer stored one.
  return (
    <ClientOwnWorkoutEditor
      workout={workout}
      isNew={isNew}
      isReport={isClientWorkoutDone(workout)}
      today={useToday()}
      title={isNew ? 'Новая тренировка' : 'Своя тренировка'}
      backTo="Тренировки"
      library={data.exercises}
      previousWorkouts={data.clientWorkouts}
      onBack={onBack}
      onSave={isNew ? create : (edited) => replace(edited, workout)}
      onDelete={remove}
      failure={failureText}
    />
  );
}

function failureText(error: unknown, action: 'save' | 'delete'): string {
  // Checked before the action, because a refusal gets the same text for saving and deleting, and
  // pressing again would not help.
  if (isAccessRefused(error))
    return 'Тренер закрыл составление тренировок — сохранить уже нельзя. Обновите приложение.';
  return action === 'save'
    ? 'Не удалось сохранить тренировку — проверьте связь и нажмите ещё раз.'
    : 'Не удалось удалить тренировку — проверьте связь и нажмите ещё раз.';
}
