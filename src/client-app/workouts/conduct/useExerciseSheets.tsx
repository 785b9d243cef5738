/*
 * Holds which of two sheets is open over a live workout and returns their elements for the caller
 * to place. Calling pick or explain sets the state, and null closes the sheet again. A technique
 * can be opened from inside the picker, and the picker stays open beneath it because the two
 * states are separate.
 */
import { useCallback, useState } from 'react';
import { useStableCallback } from '@/core/useStableCallback';
import { ExerciseTechniqueSheet, type TechniqueSubject } from '@/exercises/media/ExerciseTechniqueSheet';
import { ExercisePicker } from '@/exercises/picker/ExercisePicker';
import type { Exercise } from '@/model/records/exercise';

interface Picking {
  readonly title: string;
  readonly onPicked: (exercise: Exercise) => unknown;
  /** Of the taken ones, the one that may be picked here. */
  readonly freeId: string | undefined;
}

/** The exercise picker and the technique sheet of a live workout. `takenIds` can't be picked. */
export function useExerciseSheets(library: readonly Exercise[], takenIds: readonly string[]) {
  const [picking, setPicking] = useState<Picking | null>(null);
  const [technique, setTechnique] = useState<TechniqueSubject | null>(null);
  const explainListed = useCallback(({ id, name }: Exercise) => setTechnique({ exerciseId: id, name }), []);
  const select = useStableCallback((exercise: Exercise) => {
    // Clearing the state doesn't touch the picking of this render, so onPicked can still be called
    // on the next line.
    setPicking(null);
    picking?.onPicked(exercise);
  });

  return {
    // With takenIds a and b and freeId a, just b is disabled. Without freeId both are.
    pick: (title: string, onPicked: Picking['onPicked'], freeId?: string) => setPicking({ title, onPicked, freeId }),
    explain: (subject: TechniqueSubject) => setTechnique(subject),
    sheets: (
      <>
        {picking && (
          <ExercisePicker
            title={picking.title}
            exercises={library}
            disabledIds={new Set(takenIds.filter((id) => id !== picking.freeId))}
            allowCreate={false}
            onSelect={select}
            onTechnique={explainListed}
            onClose={() => setPicking(null)}
          />
        )}
        <ExerciseTechniqueSheet exercise={technique} exercises={library} onClose={() => setTechnique(null)} />
      </>
    ),
  };
}
