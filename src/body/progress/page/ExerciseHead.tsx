/*
 * Heads the page of one exercise with its picture, number of workouts, first date and name. If the
 * exercise's equipment is found in the table, a chip shows or hides a card about it. The item
 * found serves twice: it decides whether there is a chip, and its photo may stand in for the
 * exercise's own.
 */
import { useState } from 'react';
import { ExerciseProgressThumb } from '@/body/progress/ExerciseProgressThumb';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { formatTrainingCount } from '@/core/text/plural';
import { EquipmentInfoCard } from '@/exercises/media/EquipmentInfoCard';
import { ExercisePhoto } from '@/exercises/media/ExercisePhoto';
import { equipmentDisplayName, exerciseEquipmentLabel, findEquipmentByName } from '@/model/exercises/equipment';
import type { EquipmentItem } from '@/model/exercises/tables/equipmentTable';
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import type { Exercise } from '@/model/records/exercise';
import { useEquipmentPhotos } from '@/persistence/files/useEquipmentPhotos';
import { Chip } from '@/ui/controls/Chip';
import { ClauseDot } from '@/ui/controls/Phrase';
import './ExerciseHead.css';

interface ExerciseHeadProps {
  readonly progress: ExerciseProgress;
  /** Its entry in the library, when it has one. */
  readonly exercise: Exercise | undefined;
}

export function ExerciseHead({ progress, exercise }: ExerciseHeadProps) {
  const today = useToday();
  // Starts closed and is flipped by the chip; both the chip's active look and the card under the
  // header follow it.
  const [equipmentOpen, setEquipmentOpen] = useState(false);
  // The performances run from the oldest to the newest, so the first of them gives the date after
  // 'с'.
  const { performances, name } = progress;
  const equipment = exercise ? exerciseEquipmentLabel(exercise) : '';
  const item = findEquipmentByName(equipment);
  return (
    <>
      <header className="xp-head">
        <ExerciseHeadPicture progress={progress} photoPath={exercise?.photoPath} item={item} />
        <div className="xp-head__text">
          <p className="small muted" data-testid="exercise-progress-sub">
            {formatTrainingCount(performances.length)}
            <ClauseDot />с {formatDateRu(performances[0]?.date ?? '', 'short', today)}
          </p>
          <h1 className="xp-head__title">{name}</h1>
          {item && (
            <Chip
              size="sm"
              active={equipmentOpen}
              data-testid="equipment-chip"
              onClick={() => setEquipmentOpen(!equipmentOpen)}
            >
              <span className="truncate">{equipmentDisplayName(equipment)} ›</span>
            </Chip>
          )}
        </div>
      </header>
      {equipmentOpen && <EquipmentInfoCard equipment={equipment} />}
    </>
  );
}

interface ExerciseHeadPictureProps {
  readonly progress: ExerciseProgress;
  /**
   * Taken from the library entry, so it is undefined for an exercise that has none.
   */
  readonly photoPath: string | undefined;
  readonly item: EquipmentItem | undefined;
}

/** The exercise's own photo, else that of its machine in this gym, else its drawing. */
function ExerciseHeadPicture({ progress, photoPath, item }: ExerciseHeadPictureProps) {
  const { paths } = useEquipmentPhotos();
  // The || makes an empty path count as no photo, just as !photoPath does below. The machine's
  // photo needs both a matched item and the paths; while either is absent, the drawing is shown.
  const path = photoPath || (item && paths?.get(item.id));
  if (!path) return <ExerciseProgressThumb exerciseId={progress.exerciseId} />;
  // The text has to name what the picture shows. The machine's name is used only when its photo
  // stands in; an exercise with its own photo keeps its own name, even if its machine is known
  // too.
  const alt = (!photoPath && item?.name) || progress.name;
  return <ExercisePhoto path={path} size={56} alt={alt} className="xp-thumb xp-thumb--photo" zoomable />;
}
