import { useState } from 'react';
import { sameValue } from '@/core/fields';
import { exerciseEquipmentLabel } from '@/model/exercises/equipment';
import { exerciseMuscleGroupLabel, isExerciseInfoEmpty } from '@/model/exercises/exerciseMedia';
import type { Exercise } from '@/model/records/exercise';
import { byId } from '@/model/slices/sliceIndex';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { ExerciseShowcase } from './ExerciseShowcase';
import { ExerciseMusclesBlock } from './TechniqueAnimation';
import { TechniqueBlock, TechniqueMissingNote } from './TechniqueBlocks';

export interface TechniqueSubject {
  readonly exerciseId: string;
  readonly name: string;
  /** Of a row of a plan: its sets in words, and what the coach wrote to it. */
  readonly plannedText?: string | undefined;
  readonly note?: string | undefined;
}

export interface ExerciseTechniqueSheetProps {
  /** Null closes the sheet. */
  readonly exercise: TechniqueSubject | null;
  readonly exercises: readonly Exercise[];
  readonly viewer?: 'client' | 'coach' | undefined;
  readonly onClose: () => void;
  readonly onAsk?: (() => void) | undefined;
}

/** Explains one exercise, to either role. */
export function ExerciseTechniqueSheet({ exercise, onClose, ...rest }: ExerciseTechniqueSheetProps) {
  // It stays in sight while the sheet slides away.
  const [shown, setShown] = useState(exercise);
  if (exercise && !sameValue(exercise, shown)) setShown(exercise);
  return (
    <BottomSheet open={exercise !== null} title={shown?.name || 'Упражнение'} onClose={onClose}>
      {shown && <Technique key={shown.exerciseId} {...rest} subject={shown} />}
    </BottomSheet>
  );
}

type TechniqueProps = Omit<ExerciseTechniqueSheetProps, 'exercise' | 'onClose'> & {
  readonly subject: TechniqueSubject;
};

function Technique({ subject, exercises, viewer = 'client', onAsk }: TechniqueProps) {
  const { exerciseId, name, plannedText, note = '' } = subject;
  const exercise = byId(exercises).get(exerciseId);
  return (
    <div className="stack stack--loose" data-testid="client-plan-technique">
      <ExerciseShowcase
        exerciseId={exerciseId}
        exercises={exercises}
        title={name}
        group={exercise ? exerciseMuscleGroupLabel(exercise) : ''}
        equipment={exercise ? exerciseEquipmentLabel(exercise) : ''}
      />
      {plannedText && (
        <TechniqueBlock label="В вашей тренировке">
          <strong>{plannedText}</strong>
        </TechniqueBlock>
      )}
      {note.trim() && (
        <TechniqueBlock label="Заметка тренера">
          <p>{note}</p>
        </TechniqueBlock>
      )}
      {isExerciseInfoEmpty(exerciseId, exercise, note) && <TechniqueMissingNote viewer={viewer} />}
      <ExerciseMusclesBlock exerciseId={exerciseId} exercises={exercises} />
      {exercise?.description.trim() && (
        <TechniqueBlock label="Описание упражнения">
          <p>{exercise.description}</p>
        </TechniqueBlock>
      )}
      {onAsk && (
        <Button data-testid="client-plan-technique-ask" onClick={() => onAsk()}>
          Спросить тренера про упражнение
        </Button>
      )}
    </div>
  );
}
