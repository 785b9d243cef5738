/*
 * Gives a screen two openers, for a session's workout and for its report, and one node with the
 * dialogs they control. The report can hand its session over to the set editor, which belongs to
 * the workout part.
 */
import type { ReactNode } from 'react';
import { useSessionWorkout } from '@/schedule/session/useSessionWorkout';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';

const SessionReportSheet = lazySheet(async () => (await import('./SessionReportSheet')).SessionReportSheet);

interface SessionDialogs {
  /** Both keep their identity. */
  readonly openWorkout: (sessionId: string) => void;
  readonly openReport: (sessionId: string) => void;
  /** A workout covers the screen. */
  readonly workoutOpen: boolean;
  /**
   * The screen has to render this, or the openers change state with nothing to show for it.
   */
  readonly dialogs: ReactNode;
}

/** A client's session over a screen: its workout, its report, and the correction of a held one. */
export function useSessionDialogs(reportEditTestId: string): SessionDialogs {
  const workout = useSessionWorkout(useCoachNavigation().onNavigateToCalendar);
  // Holds the id and not the record, so the sheet reads the current session from the store.
  const report = useRecordSheet<string>();
  return {
    openWorkout: workout.start,
    openReport: report.show,
    workoutOpen: workout.open,
    dialogs: (
      <>
        <SessionReportSheet
          open={report.open}
          sessionId={report.record}
          editTestId={reportEditTestId}
          onNavigate={report.show}
          onEdit={(sessionId) => {
            // The report goes first, so that it doesn't stay open together with the set editor.
            report.close();
            workout.editSets(sessionId);
          }}
          onClose={report.close}
        />
        {workout.flow}
      </>
    ),
  };
}
