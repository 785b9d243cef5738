import { useState } from 'react';
import type { LocalDate } from '@/model/records/values';
import { Modal } from '@/ui/dialogs/Modal';
import { SessionAnalysisReport } from '@/workouts/report/SessionAnalysisReport';
import { PostWorkoutSummary } from '@/workouts/summary/PostWorkoutSummary';
import { WorkoutReview } from '@/workouts/summary/WorkoutReview';
import { WorkoutRun } from './WorkoutRun';

export interface WorkoutFlowProps {
  /** Without one nothing is drawn, except a summary that is still open: keep the flow mounted until `onClose`. */
  readonly sessionId?: string | null | undefined;
  readonly onClose: () => void;
  /** The caller makes that session the flow's. */
  readonly onNextSession?: ((sessionId: string) => void) | undefined;
  readonly onOpenClient?: ((clientId: string) => void) | undefined;
  readonly onOpenCalendar?: ((date: LocalDate) => void) | undefined;
  /** Opens a held session for correction. */
  readonly editDone?: boolean | undefined;
}

/** Carries a client's session through brief, plan, console and finish to its summary and review. */
export function WorkoutFlow(props: WorkoutFlowProps) {
  const { sessionId, onClose, onNextSession, onOpenClient, onOpenCalendar, editDone = false } = props;
  const [summaryId, setSummaryId] = useState<string | null>(null);
  const [reviewing, setReviewing] = useState(false);

  // The summary takes the run's place, so whatever comes after it is a new run, also of the same session.
  if (summaryId === null) {
    if (!sessionId) return null;
    return (
      <WorkoutRun key={sessionId} givenId={sessionId} editDone={editDone} onFinished={setSummaryId} onClose={onClose} />
    );
  }

  function leaving<Args extends unknown[]>(go: (...args: Args) => void) {
    return (...args: Args) => {
      setSummaryId(null);
      go(...args);
    };
  }

  return (
    <>
      <PostWorkoutSummary
        sessionId={summaryId}
        onClose={leaving(onClose)}
        onNextSession={onNextSession && leaving(onNextSession)}
        onOpenClient={onOpenClient && leaving(onOpenClient)}
        onOpenCalendar={onOpenCalendar && leaving(onOpenCalendar)}
        onOpenReview={() => setReviewing(true)}
      />
      <Modal open={reviewing} size="wide" title="Анализ тренировки" onClose={() => setReviewing(false)}>
        <div className="stack stack--loose">
          <WorkoutReview sessionId={summaryId} />
          <SessionAnalysisReport sessionId={summaryId} exercisesOnly />
        </div>
      </Modal>
    </>
  );
}
