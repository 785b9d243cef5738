/*
 * Brings together the dialogs that the day's blocks can open: sessions, the coach's own workouts,
 * the workout chat and the question before a deletion. Callers get the actions to trigger them,
 * and must render the returned dialogs for those actions to show anything.
 */
import { type ReactNode, useEffect, useMemo } from 'react';
import { useSessionDialogs } from '@/clients/sessions/useSessionDialogs';
import { useStableCallback } from '@/core/useStableCallback';
import type { CoachWorkout } from '@/model/records/coachWorkout';
import { deleteSessionWarning } from '@/model/sessions/deleteSessionWarning';
import { useCoachWorkoutDialogs } from '@/schedule/coachWorkouts/useCoachWorkoutDialogs';
import { useAskedSession } from '@/schedule/session/useAskedSession';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useToast } from '@/ui/notices/ToastProvider';
import type { DayActions } from './dayActions';

/**
 * Loaded by a dynamic import, so the chat's code is fetched apart from this module.
 */
const CoachWorkoutChat = lazySheet(async () => (await import('@/chat/coach/CoachWorkoutChat')).CoachWorkoutChat);

interface DayDialogs {
  readonly actions: DayActions;
  readonly dialogs: ReactNode;
  readonly workoutOpen: boolean;
}

export function useDayDialogs(autoStartSessionId: string | undefined): DayDialogs {
  const { deleteSession } = useAppActions();
  const getState = useGetAppState();
  const { showToast } = useToast();
  const { ask, dialog: question } = useConfirm();
  const own = useCoachWorkoutDialogs();
  // A cancelled workout is only opened; one with another status goes straight to being conducted.
  const openCoachWorkout = useStableCallback(({ id, status }: CoachWorkout) =>
    status === 'cancelled' ? own.open(id) : own.conduct(id),
  );
  const newestOf = useStableCallback(useAskedSession());
  const chat = useRecordSheet<string>();
  const { openWorkout, openReport, workoutOpen, dialogs } = useSessionDialogs('dashboard-report-edit-btn');

  // The object keeps its identity as long as the listed functions do, which is why chat.show is a
  // dependency and not the whole chat.
  const actions = useMemo(
    (): DayActions => ({
      openWorkout,
      openReport,
      openChat: chat.show,
      openCoachWorkout,
      askToDelete: (session) =>
        ask({
          title: 'Удалить тренировку?',
          message: deleteSessionWarning(session, getState()),
          variant: 'danger',
          // Looked up again on confirming, since the session may have changed while the question
          // was open; without a result nothing is deleted and no toast appears.
          onConfirm() {
            if (!newestOf(session)) return;
            deleteSession(session.id);
            showToast('Тренировка удалена');
          },
        }),
    }),
    [openWorkout, openReport, openCoachWorkout, deleteSession, getState, showToast, ask, newestOf, chat.show],
  );

  // Runs again when the id or openWorkout changes, so openWorkout has to stay stable or the
  // workout would be reopened.
  useEffect(() => {
    if (autoStartSessionId) openWorkout(autoStartSessionId);
  }, [autoStartSessionId, openWorkout]);

  return {
    actions,
    workoutOpen,
    dialogs: (
      <>
        {dialogs}
        {own.dialogs}
        {question}
        <CoachWorkoutChat open={chat.open} sessionId={chat.record} onClose={chat.close} />
      </>
    ),
  };
}
