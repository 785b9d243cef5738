/*
 * Opens a bottom sheet over the technique of the exercise that the parent passes, and puts the
 * planned sets and the coach's note between the media and the explanation. The parent owns opening
 * and closing; the sheet keeps only a copy of the last subject, which it draws from.
 */
import { useState } from 'react';
import { sameValue } from '@/core/fields';
import type { Exercise } from '@/model/records/exercise';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { ExerciseTechnique } from './ExerciseTechnique';
import { TechniqueBlock } from './TechniqueBlocks';

export interface TechniqueSubject {
  readonly exerciseId: string;
  readonly name: string;
  /** Of a row of a plan: its sets in words, and what the coach wrote to it. */
  readonly plannedText?: string | undefined;
  /**
   * Serves twice: as a block of its own, unless it is blank, and in judging whether anything
   * explains the exercise.
   */
  readonly note?: string | undefined;
}

interface ExerciseTechniqueSheetProps {
  /** Null closes the sheet. */
  readonly exercise: TechniqueSubject | null;
  readonly exercises: readonly Exercise[];
  readonly viewer?: 'client' | 'coach' | undefined;
  readonly onClose: () => void;
  readonly onAsk?: (() => void) | undefined;
}

/** Explains one exercise, to either role. */
export function ExerciseTechniqueSheet(props: ExerciseTechniqueSheetProps) {
  const { exercise, exercises, viewer = 'client', onClose, onAsk } = props;
  // It stays in sight while the sheet slides away.
  const [shown, setShown] = useState(exercise);
  // React allows a component to set its own state while rendering if a condition ends it; without
  // the comparison it would render without end. A null is not copied, so the last subject remains.
  // The content is keyed by exercise id, so another exercise starts with a folded equipment card
  // and a fresh video.
  if (exercise && !sameValue(exercise, shown)) setShown(exercise);
  return (
    <BottomSheet open={exercise !== null} title={shown?.name || 'Упражнение'} onClose={onClose}>
      {shown && (
        <ExerciseTechnique
          key={shown.exerciseId}
          exerciseId={shown.exerciseId}
          exercises={exercises}
          title={shown.name}
          viewer={viewer}
          note={shown.note ?? ''}
          testId="client-plan-technique"
          onAsk={onAsk}
        >
          {shown.plannedText && (
            <TechniqueBlock label="В вашей тренировке">
              <strong>{shown.plannedText}</strong>
            </TechniqueBlock>
          )}
          {shown.note?.trim() && (
            <TechniqueBlock label="Заметка тренера">
              <p>{shown.note}</p>
            </TechniqueBlock>
          )}
        </ExerciseTechnique>
      )}
    </BottomSheet>
  );
}
