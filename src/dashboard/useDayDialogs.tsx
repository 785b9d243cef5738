import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { deleteSessionWarning } from '@/model/sessions/sessionStatus';
import { useAppActions } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useToast } from '@/ui/notices/ToastProvider';
import type { DayActions } from './dayActions';

const CoachWorkoutChat = lazySheet(async () => (await import('@/chat/coach/CoachWorkoutChat')).CoachWorkoutChat);

interface DayDialogs {
  readonly actions: DayActions;
  readonly dialogs: ReactNode;
  readonly workoutOpen: boolean;
}

export function useDayDialogs(autoStartSessionId: string | undefined): DayDialogs {
  const { setActiveWorkoutSession, deleteSession } = useAppActions();
  const { showToast } = useToast();
  const { ask, dialog: question } = useConfirm();
  const chat = useRecordSheet<string>();
  const report = useRecordSheet<string>();
  const [workoutId, setWorkoutId] = useState<string | null>(null);

  const actions = useMemo(
    (): DayActions => ({
      openWorkout(sessionId) {
        setActiveWorkoutSession(sessionId);
        setWorkoutId(sessionId);
      },
      openReport: report.show,
      openChat: chat.show,
      openOwnWorkout: () => {},
      askToDelete: ({ id, status }) =>
        ask({
          title: 'Удалить тренировку?',
          message: deleteSessionWarning(status),
          variant: 'danger',
          onConfirm() {
            deleteSession(id);
            showToast('Тренировка удалена');
          },
        }),
    }),
    [setActiveWorkoutSession, deleteSession, showToast, ask, report.show, chat.show],
  );

  useEffect(() => {
    if (autoStartSessionId) actions.openWorkout(autoStartSessionId);
  }, [autoStartSessionId, actions]);

  return {
    actions,
    workoutOpen: workoutId !== null,
    dialogs: (
      <>
        {question}
        <CoachWorkoutChat open={chat.open} sessionId={chat.record} onClose={chat.close} />
      </>
    ),
  };
}
