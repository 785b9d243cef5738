/*
 * Lays out what explains one exercise: the media with its tags, the caller's own blocks, a note if
 * nothing explains it, the muscles, the description and a button to ask the coach. The record is
 * looked up by id, and an id that the list lacks still gives a sheet, just without tags and
 * description.
 */
import type { ReactNode } from 'react';
import { exerciseEquipmentLabel } from '@/model/exercises/equipment';
import { exerciseMuscleGroupLabel, isExerciseInfoEmpty } from '@/model/exercises/exerciseMedia';
import type { Exercise } from '@/model/records/exercise';
import { byId } from '@/model/slices/sliceIndex';
import { Button } from '@/ui/controls/Button';
import { ExerciseShowcase } from './ExerciseShowcase';
import { ExerciseMusclesBlock } from './TechniqueAnimation';
import { TechniqueBlock, TechniqueMissingNote } from './TechniqueBlocks';

interface ExerciseTechniqueProps {
  readonly exerciseId: string;
  readonly exercises: readonly Exercise[];
  /**
   * Comes from the caller and not from the record, so an exercise that is missing from the list
   * can still be named.
   */
  readonly title: string;
  /**
   * Changes only the wording of the note about a missing explanation.
   */
  readonly viewer: 'client' | 'coach';
  /** What the coach wrote about it: it explains the exercise as well as a description does. */
  readonly note: string;
  /**
   * Also the stem of the button's id: 'sheet' gives 'sheet-ask'.
   */
  readonly testId: string;
  /**
   * Without it there is no button. It is called with no arguments, so the click event never
   * reaches the caller.
   */
  readonly onAsk?: (() => void) | undefined;
  /** What is planned and written about it, between the media and the explanation. */
  readonly children: ReactNode;
}

/** The content of a sheet that explains one exercise. */
export function ExerciseTechnique(props: ExerciseTechniqueProps) {
  const { exerciseId, exercises, title, viewer, note, testId, onAsk, children } = props;
  const exercise = byId(exercises).get(exerciseId);
  return (
    <div className="stack stack--loose" data-testid={testId}>
      <ExerciseShowcase
        exerciseId={exerciseId}
        exercises={exercises}
        title={title}
        group={exercise ? exerciseMuscleGroupLabel(exercise) : ''}
        equipment={exercise ? exerciseEquipmentLabel(exercise) : ''}
      />
      {children}
      {isExerciseInfoEmpty(exerciseId, exercise, note) && <TechniqueMissingNote viewer={viewer} />}
      <ExerciseMusclesBlock exerciseId={exerciseId} exercises={exercises} />
      {exercise?.description.trim() && (
        <TechniqueBlock label="Описание упражнения">
          <p>{exercise.description}</p>
        </TechniqueBlock>
      )}
      {onAsk && (
        <Button data-testid={`${testId}-ask`} onClick={() => onAsk()}>
          Спросить тренера про упражнение
        </Button>
      )}
    </div>
  );
}
