import type { ReactNode } from 'react';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import type { CoachWorkoutEntrance } from './CoachWorkoutDialogs';
import type { CoachWorkoutDraft } from './CoachWorkoutForm';

const CoachWorkoutDialogs = lazySheet(async () => (await import('./CoachWorkoutDialogs')).CoachWorkoutDialogs);

interface CoachWorkoutOpeners {
  /** Its details. */
  open(id: string): void;
  /** Its plan, console or result, whichever it has come to. */
  conduct(id: string): void;
  /** The form: for a new workout unless the draft names one. */
  create(draft?: CoachWorkoutDraft): void;
  readonly dialogs: ReactNode;
}

/** How every screen opens the coach's own workouts. The dialogs' code comes apart from the screen's. */
export function useCoachWorkoutDialogs(): CoachWorkoutOpeners {
  const { open, record, key, show, close } = useRecordSheet<CoachWorkoutEntrance>();
  return {
    open: (detailsId) => show({ detailsId }),
    conduct: (screenId) => show({ screenId }),
    create: (draft = {}) => show({ draft }),
    dialogs: <CoachWorkoutDialogs key={`own-${key}`} open={open} entrance={record ?? {}} onClose={close} />,
  };
}
