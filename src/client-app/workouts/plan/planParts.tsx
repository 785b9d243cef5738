/** What the plan's list and its console both show of a row. */
import type { TechniqueSubject } from '@/exercises/media/ExerciseTechniqueSheet';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { plannedSetsText } from '@/model/client-app/planTexts';
import type { ClientPlanExercise } from '@/model/client-app/sessionPlan';
import type { ShownPlan } from '@/model/client-app/shownPlan';
import { findExerciseSetupText } from '@/model/workouts/exerciseSetups';
import { ExerciseSetupLine } from '@/workouts/marking/ExerciseSetupLine';
import { PlanNote } from './PlanNote';
import type { PlanActions } from './usePlanActions';

export interface PlanProps {
  readonly data: LinkedBundle;
  readonly plan: ShownPlan;
  /**
   * The screen makes these once and gives the same object to the list or the console, so a busy
   * row or an error carries over between them.
   */
  readonly actions: PlanActions;
  /** Opens the chat with the exercise quoted. Absent once the chat has closed. */
  readonly onAsk: ((row: ClientPlanExercise) => void) | undefined;
}

interface SetupAndNoteProps extends Pick<PlanProps, 'data' | 'actions'> {
  readonly row: ClientPlanExercise;
  readonly compact?: boolean;
  readonly noteTestId?: string;
  readonly onOpenChange?: (open: boolean) => void;
}

/**
 * The setup is looked up by client and exercise, not by session, so a text saved here belongs to
 * the exercise wherever the client does it. `onSave` returns the promise of `saveSetup`, which
 * lets the setup line see a failure. A blank note draws nothing.
 */
export function SetupAndNote({ data, actions, row, compact, noteTestId, onOpenChange }: SetupAndNoteProps) {
  return (
    <>
      <ExerciseSetupLine
        name={row.name}
        compact={compact}
        value={findExerciseSetupText(data.exerciseSetups, data.client.id, row.exerciseId)}
        onSave={(text) => actions.saveSetup(row.exerciseId, text)}
        onOpenChange={onOpenChange}
      />
      <PlanNote note={row.note} testId={noteTestId} />
    </>
  );
}

/**
 * Takes everything from the plan's row, without a look into the exercise library, so the sheet
 * shows the coach's note and the planned sets as the row has them.
 */
export function techniqueOf(row: ClientPlanExercise): TechniqueSubject {
  return { exerciseId: row.exerciseId, name: row.name, note: row.note, plannedText: plannedSetsText(row) };
}
