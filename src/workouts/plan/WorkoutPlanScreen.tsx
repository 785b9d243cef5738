/*
 * Puts together the screen where a workout is planned: the source choice, the plan's name, the
 * exercises and the start button. Sources come from the chips, the program sheet and the copy
 * sheet, and all of them pass through choose. It either applies a source through usePlanSource or
 * holds it in pending until the user confirms.
 */
import { useState } from 'react';
import { patched } from '@/core/fields';
import type { Session } from '@/model/records/session';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { useWorkoutActions } from '@/state/CoachWorkoutScope';
import { Button } from '@/ui/controls/Button';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { PLAN_NAME_FIELD } from '@/workouts/screen/PlanNameEditor';
import { usePersonName } from '@/workouts/screen/usePersonName';
import { useSessionExercises } from '@/workouts/screen/useSessionExercises';
import { WorkoutScreen, WorkoutScreenHead } from '@/workouts/screen/WorkoutScreen';
import { CopySessionSheet } from './CopySessionSheet';
import { PlanExercises } from './PlanExercises';
import { PlanSourceChoice } from './PlanSourceChoice';
import { ProgramDaySheet } from './ProgramDaySheet';
import { SlotSwitch } from './SlotSwitch';
import { type PlanSource, usePlanSource } from './usePlanSource';

const TITLE = 'Новая тренировка';

interface WorkoutPlanScreenProps {
  readonly session: Session;
  readonly onClose: () => void;
  readonly onStart: () => void;
  /** To another session of the same hour. */
  readonly onSwitchSession?: ((sessionId: string) => void) | undefined;
}

/** Assembles a session's exercises and sets before it starts. Everything is written at once. */
export function WorkoutPlanScreen(props: WorkoutPlanScreenProps) {
  // The key mounts Plan anew for another session of the hour. Without it the chosen source and a
  // pending replacement would carry over, and usePlanSource, which prefills on mount only, would
  // not fill the new session.
  return (
    <WorkoutScreen label={TITLE} testId="wt-create" onClose={props.onClose}>
      <Plan key={props.session.id} {...props} />
    </WorkoutScreen>
  );
}

function Plan({ session, onClose, onStart, onSwitchSession }: WorkoutPlanScreenProps) {
  const { updateSession } = useWorkoutActions();
  const { executions, removedByClient } = useSessionExercises(session.id);
  const { source, apply } = usePlanSource(session);
  const nameOf = usePersonName();
  const sheet = useRecordSheet<'program' | 'copy'>();
  // The source that waits for confirmation. Null keeps the dialog closed.
  const [pending, setPending] = useState<PlanSource | null>(null);

  // Serves both a direct choice and a confirmed one, so it closes the dialog and the sheet
  // whichever of them was open.
  function replaceWith(next: PlanSource) {
    setPending(null);
    sheet.close();
    apply(next);
  }
  // Applying a source clears the exercises already there, so with at least one execution the
  // choice only goes to pending. The sheet is not closed at that point, and cancelling the dialog
  // leads back to it. Without executions there is nothing to lose, and the source is applied at
  // once.
  const choose = executions.length > 0 ? setPending : replaceWith;

  // The plan's name can be edited only while the session has no program. A cleared field is stored
  // as undefined rather than as an empty string, and the input turns it back into an empty one.
  return (
    <>
      <WorkoutScreenHead
        title={TITLE}
        subtitle={`${nameOf(session.clientId)} · ${formatSessionWhen(session)}`}
        onBack={onClose}
        action={
          <Button variant="secondary" size="sm" data-testid="wt-copy-open" onClick={() => sheet.show('copy')}>
            <Icon name="clients" size={16} />
            Копия
          </Button>
        }
      />
      <div className="wt-scroll">
        {onSwitchSession && <SlotSwitch session={session} onSwitch={onSwitchSession} />}
        <PlanSourceChoice
          session={session}
          source={source}
          onChoose={choose}
          onOpenPrograms={() => sheet.show('program')}
        />
        {!session.programId && (
          <FormField label="Название программы" helperText="Видно в «Копии». В библиотеку программ не попадает.">
            <TextInput
              {...PLAN_NAME_FIELD}
              data-testid="wt-plan-name"
              value={session.planName ?? ''}
              onChange={({ target }) => updateSession(patched(session, { planName: target.value || undefined }))}
            />
          </FormField>
        )}
        <PlanExercises {...{ session, executions, removedByClient }} />
      </div>
      <div className="wt-footer">
        <Button size="lg" data-testid="wt-start-btn" data-usage="tap:workout.start-button" onClick={() => onStart()}>
          Начать тренировку
        </Button>
      </div>

      {sheet.record === 'program' && (
        <ProgramDaySheet
          key={sheet.key}
          open={sheet.open}
          clientId={session.clientId}
          onChoose={(programId, day) => choose({ kind: 'program', programId, day })}
          onClose={sheet.close}
        />
      )}
      {sheet.record === 'copy' && (
        <CopySessionSheet
          key={sheet.key}
          open={sheet.open}
          session={session}
          onChoose={(from) => choose({ kind: 'copy', from })}
          onClose={sheet.close}
        />
      )}
      <ConfirmModal
        open={pending !== null}
        variant="danger"
        title="Заменить собранное?"
        message="Упражнения, собранные сейчас, уйдут из тренировки."
        confirmLabel="Заменить"
        onCancel={() => setPending(null)}
        onConfirm={() => pending && replaceWith(pending)}
      />
    </>
  );
}
