/*
 * Draws one exercise in full: its showcase, description, muscles and usage counts, then the
 * buttons for what can be done with it. It holds no state and changes no record; each press goes
 * out through a callback, and the parent decides which dialog or edit follows. The buttons depend
 * on the record, so a hidden exercise offers restoring where a visible one offers deleting or
 * hiding.
 */
import { pickPluralRu } from '@/core/text/plural';
import { DifficultyBars } from '@/exercises/media/DifficultyBars';
import { ExerciseShowcase } from '@/exercises/media/ExerciseShowcase';
import { ExerciseMusclesBlock } from '@/exercises/media/TechniqueAnimation';
import { type ExerciseUsage, exerciseDeletionMode } from '@/model/exercises/exerciseDeletion';
import type { Exercise } from '@/model/records/exercise';
import { DIFFICULTY_LABELS } from '@/model/sessions/statusLabels';
import { Button } from '@/ui/controls/Button';
import { Chip } from '@/ui/controls/Chip';
import { FormFooter } from '@/ui/forms/FormFooter';
import { Icon } from '@/ui/icons/Icon';
import './ExerciseCard.css';

interface ExerciseCardProps {
  readonly exercise: Exercise;
  /**
   * Passed on with the exercise's id to the showcase and the muscles block. The card itself reads
   * nothing from this list.
   */
  readonly exercises: readonly Exercise[];
  readonly usage: ExerciseUsage;
  readonly onEdit: () => void;
  readonly onAddMedia: () => void;
  readonly onRestore: () => void;
  /**
   * Serves both the delete and the hide button. The card passes no choice along, so the receiver
   * has to work out the same mode from the same `usage`.
   */
  readonly onRemove: () => void;
  readonly onReset: () => void;
}

/**
 * The rest pattern gathers the callbacks in `on`. A prop added later and not named here lands in
 * `on` too, unseen by the markup.
 */
export function ExerciseCard({ exercise, exercises, usage, ...on }: ExerciseCardProps) {
  const { id, name, source, difficulty, description, hidden } = exercise;
  // The media button needs all four conditions. A custom, visible exercise with a video but no
  // photo gives false, so one of the two is enough to drop the button.
  const lacksMedia = source === 'custom' && !hidden && !exercise.photoPath && !exercise.videoUrl;
  // Picks the button's colour, icon and word together, so they can't disagree. A mode other than
  // 'delete' is shown as hiding.
  const deletable = exerciseDeletionMode(source === 'builtin', usage) === 'delete';
  return (
    <div className="stack" data-testid="ex-card">
      <ExerciseShowcase
        exerciseId={id}
        exercises={exercises}
        title={name}
        group={exercise.muscleGroup}
        equipment={exercise.equipment}
      >
        <Chip icon={<DifficultyBars level={difficulty} />}>{DIFFICULTY_LABELS[difficulty].label}</Chip>
        {exercise.kind === 'cardio' && <Chip icon={<Icon name="cardio" size={18} />}>Кардио</Chip>}
      </ExerciseShowcase>
      {description.trim() && (
        <p className="exercise-card__description">
          <Icon name="notes" size={20} />
          <span className="grow">{description}</span>
        </p>
      )}
      <ExerciseMusclesBlock exerciseId={id} exercises={exercises} />
      {lacksMedia && (
        <Button variant="secondary" data-testid="ex-card-add-media" onClick={on.onAddMedia}>
          <Icon name="camera" size={20} />
          Фото или видео для клиента
        </Button>
      )}
      <ul className="exercise-card__usage" aria-label="Где используется" data-testid="ex-card-usage">
        <li>
          <b>{usage.programDays}</b> в программах
        </li>
        <li>
          <b>{usage.sets}</b> {pickPluralRu(usage.sets, 'подход', 'подхода', 'подходов')}
        </li>
      </ul>
      {exercise.customized && (
        <Button variant="ghost" data-testid="exercise-reset-btn" onClick={on.onReset}>
          <Icon name="reset" size={18} />
          Вернуть как в библиотеке
        </Button>
      )}
      <FormFooter>
        {hidden ? (
          <Button variant="secondary" data-testid="ex-restore-btn" onClick={on.onRestore}>
            <Icon name="eye" size={20} />
            Вернуть
          </Button>
        ) : (
          <Button variant={deletable ? 'danger' : 'secondary'} data-testid="exercise-delete-btn" onClick={on.onRemove}>
            <Icon name={deletable ? 'trash' : 'eyeOff'} size={20} />
            {deletable ? 'Удалить' : 'Скрыть'}
          </Button>
        )}
        <Button data-testid="ex-edit-btn" onClick={on.onEdit}>
          <Icon name="edit" size={20} />
          Изменить
        </Button>
      </FormFooter>
    </div>
  );
}
