import { type ReactNode, useCallback } from 'react';
import { useAppActions } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';

const WorkoutFlowSheet = lazySheet(async () => (await import('./WorkoutFlowSheet')).WorkoutFlowSheet);
const SessionReportSheet = lazySheet(async () => (await import('./SessionReportSheet')).SessionReportSheet);

export interface SessionDialogs {
  /** Both keep their identity. */
  readonly openWorkout: (sessionId: string) => void;
  readonly openReport: (sessionId: string) => void;
  /** A workout covers the screen. */
  readonly workoutOpen: boolean;
  readonly dialogs: ReactNode;
}

/** A client's session over a screen: its workout, its report, and the correction of a held one. */
export function useSessionDialogs(reportEditTestId: string): SessionDialogs {
  const { setActiveWorkoutSession } = useAppActions();
  const { onAutoStartHandled } = useCoachNavigation();
  const flow = useRecordSheet<{ sessionId: string; editDone: boolean }>();
  const report = useRecordSheet<string>();

  const openWorkout = useCallback(
    (sessionId: string) => {
      setActiveWorkoutSession(sessionId);
      flow.show({ sessionId, editDone: false });
    },
    [setActiveWorkoutSession, flow.show],
  );

  return {
    openWorkout,
    openReport: report.show,
    workoutOpen: flow.open,
    dialogs: (
      <>
        <SessionReportSheet
          open={report.open}
          sessionId={report.record}
          editTestId={reportEditTestId}
          onNavigate={report.show}
          onEdit={(sessionId) => {
            report.close();
            flow.show({ sessionId, editDone: true });
          }}
          onClose={report.close}
        />
        <WorkoutFlowSheet
          open={flow.open}
          {...flow.record}
          onNextSession={openWorkout}
          onClose={() => {
            flow.close();
            onAutoStartHandled();
          }}
        />
      </>
    ),
  };
}
