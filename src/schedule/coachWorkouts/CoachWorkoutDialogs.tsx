/*
 * Chains three dialogs for one own workout: the details lead to the form or the screen, and a
 * saved form leads on to the screen. Two pieces of state decide what shows, the screen's id and
 * the form's record. The details are open only while neither of the other two is, so closing one
 * of them brings back details that the entrance named.
 */
import { useState } from 'react';
import { findById } from '@/model/slices/listEdits';
import { useGetAppState } from '@/state/store/storeHooks';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { CoachWorkoutDetails } from './CoachWorkoutDetails';
import { type CoachWorkoutDraft, CoachWorkoutForm } from './CoachWorkoutForm';
import { CoachWorkoutScreen } from './CoachWorkoutScreen';

/** Which of the dialogs comes first. */
export interface CoachWorkoutEntrance {
  readonly detailsId?: string;
  readonly screenId?: string;
  readonly draft?: CoachWorkoutDraft;
}

interface CoachWorkoutDialogsProps {
  readonly open: boolean;
  /** Read once: each opening has a key of its own. */
  readonly entrance: CoachWorkoutEntrance;
  readonly onClose: () => void;
}

/** The details, the form and the screen of an own workout, and the ways from one to another. */
export function CoachWorkoutDialogs({ open, entrance, onClose }: CoachWorkoutDialogsProps) {
  // While the dialogs are closed this starts as null, so an entrance alone mounts no screen.
  const [screenId, setScreenId] = useState((open && entrance.screenId) || null);
  const getState = useGetAppState();
  const form = useRecordSheet(open ? entrance.draft : undefined);

  function repeat(id: string) {
    setScreenId(null);
    form.show({ repeatFrom: id });
  }

  return (
    <>
      {entrance.detailsId && (
        <CoachWorkoutDetails
          id={entrance.detailsId}
          open={open && !form.open && !screenId}
          onConduct={setScreenId}
          onEdit={(id) => form.show({ id })}
          onRepeat={repeat}
          onClose={onClose}
        />
      )}
      {form.record && (
        <CoachWorkoutForm
          key={form.key}
          open={form.open}
          draft={form.record}
          onClose={form.close}
          onSaved={(firstId) => {
            form.close();
            // The store is read now, not at render, because the save has just changed it. A
            // workout saved as cancelled doesn't go on to the screen.
            if (findById(getState().coachWorkouts, firstId)?.status !== 'cancelled') setScreenId(firstId);
          }}
        />
      )}
      {screenId && (
        <CoachWorkoutScreen key={screenId} workoutId={screenId} onClose={() => setScreenId(null)} onRepeat={repeat} />
      )}
    </>
  );
}
