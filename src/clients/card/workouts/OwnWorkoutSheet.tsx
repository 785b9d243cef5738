import { useState } from 'react';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { clientWorkoutSourceLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { isClientWorkoutOver } from '@/model/workouts/client/clientWorkoutStatus';
import { ClientReportEditor } from '@/schedule/calendar/ClientReportEditor';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { ClientOwnWorkoutView } from '@/workouts/own/ClientOwnWorkoutView';

interface OwnWorkoutSheetProps {
  readonly open: boolean;
  readonly workout: ClientWorkout | undefined;
  readonly allWorkouts: readonly ClientWorkout[];
  readonly onSaved: (workout: ClientWorkout) => void;
  readonly onClose: () => void;
}

/** A workout that the client did on his own, which the coach reads and may correct. */
export function OwnWorkoutSheet({ open, workout, allWorkouts, onSaved, onClose }: OwnWorkoutSheetProps) {
  const { saveClientWorkout } = useAppActions();
  const programs = useAppSelector((state) => state.programs);
  const [editing, setEditing] = useState(false);
  const today = useToday();
  if (!workout) return null;
  return (
    <>
      <Modal open={open && !editing} title={formatPastDate(workout.date, today)} onClose={onClose}>
        <div className="stack">
          <ClientOwnWorkoutView workout={workout} caption={clientWorkoutSourceLabel(workout, programs)} />
          {saveClientWorkout && isClientWorkoutOver(workout, today) && (
            <Button variant="secondary" data-testid="client-own-workout-edit" onClick={() => setEditing(true)}>
              Изменить
            </Button>
          )}
        </div>
      </Modal>
      {saveClientWorkout && (
        <ClientReportEditor
          open={open && editing}
          title="Тренировка клиента"
          backTo="Карточка"
          workout={workout}
          previousWorkouts={allWorkouts}
          onSave={async (edited) => {
            const saved = await saveClientWorkout(edited);
            setEditing(false);
            onSaved(saved);
          }}
          onClose={() => setEditing(false)}
        />
      )}
    </>
  );
}
