/*
 * Gathers what can be done with a session in the list calendar, along with the dialogs that doing
 * it needs. Each action either opens a sheet, asks a question or starts a workout, and the choice
 * depends on whether the session belongs to the coach or to a client. The caller has to render the
 * returned dialogs, or the actions would change state with nothing to show for it.
 */
import type { ReactNode } from 'react';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { COACH_SELF_CLIENT_ID } from '@/model/workouts/coach/coachWorkoutView';
import { useCoachWorkoutDialogs } from '@/schedule/coachWorkouts/useCoachWorkoutDialogs';
import { SessionFormDialog, type SessionFormRequest } from '@/schedule/session/SessionFormDialog';
import { useSessionQuestions } from '@/schedule/session/useSessionQuestions';
import { useSessionWorkout } from '@/schedule/session/useSessionWorkout';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { SessionAnalysisReport } from '@/workouts/report/SessionAnalysisReport';

/**
 * Five actions share one signature and take the whole session, since the client id is needed to
 * choose a dialog.
 */
export interface ListActions
  extends Record<'edit' | 'start' | 'report' | 'restore' | 'remove', (session: Session) => void> {
  /**
   * Without a date the form opens with no day filled in.
   */
  add(date?: LocalDate): void;
}

/** What the rows of the list calendar do. An own workout has dialogs of its own for all of it. */
export function useListActions(selectedDay: LocalDate): { actions: ListActions; dialogs: ReactNode } {
  // Holds a prefill for a new session or an existing session to edit. If the coach switches the
  // form to a personal workout, the prefilled date goes along, and selectedDay steps in when there
  // is none.
  const form = useRecordSheet<SessionFormRequest>();
  // Keeps just the session id, and the report is mounted only while there is one.
  const report = useRecordSheet<string>();
  const questions = useSessionQuestions();
  const workout = useSessionWorkout();
  const own = useCoachWorkoutDialogs();
  // Builds a handler that picks its branch at the click. The coach's branch gets only the id, the
  // client's branch the session.
  const either = (ofCoach: (id: string) => void, ofClient: (session: Session) => void) => (session: Session) =>
    session.clientId === COACH_SELF_CLIENT_ID ? ofCoach(session.id) : ofClient(session);

  return {
    actions: {
      add: (date) => form.show({ prefill: { date } }),
      edit: either(own.open, (session) => form.show({ session })),
      start: either(own.conduct, ({ id }) => workout.start(id)),
      report: either(own.conduct, ({ id }) => report.show(id)),
      restore: either(own.open, questions.askRestore),
      remove: either(own.open, questions.askDelete),
    },
    dialogs: (
      <>
        <SessionFormDialog
          key={form.key}
          open={form.open}
          request={form.record}
          onClose={form.close}
          onSelectPersonal={() => own.create({ date: form.record?.prefill?.date ?? selectedDay })}
        />
        <Modal open={report.open} size="wide" title="Отчёт о тренировке" onClose={report.close}>
          {report.record && <SessionAnalysisReport sessionId={report.record} />}
        </Modal>
        {workout.flow}
        {questions.dialogs}
        {own.dialogs}
      </>
    ),
  };
}
