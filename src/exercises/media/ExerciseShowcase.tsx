/*
 * Puts an exercise's media above a row of tags for its muscle group and equipment. Pressing the
 * tag of known equipment shows or hides the equipment card below the row. The card is given no
 * `editable`, so photos cannot be changed from here. When there is neither a group, nor equipment,
 * nor further tags, the row is left out altogether.
 */
import { type ReactNode, useState } from 'react';
import { equipmentDisplayName, findEquipmentByName } from '@/model/exercises/equipment';
import { equipmentIcon } from '@/model/exercises/equipmentTiles';
import { Chip } from '@/ui/controls/Chip';
import { Icon } from '@/ui/icons/Icon';
import { EquipmentInfoCard } from './EquipmentInfoCard';
import { ExerciseMedia, type ExerciseMediaProps } from './ExerciseMedia';
import { MuscleGroupIcon } from './MuscleGroupIcon';

interface ExerciseShowcaseProps extends ExerciseMediaProps {
  /** An empty text has no tag. */
  readonly group: string;
  /**
   * An empty text has no tag. A text that the catalogue doesn't know gets a tag as it is written,
   * which cannot be pressed.
   */
  readonly equipment: string;
  /** More tags. */
  readonly children?: ReactNode;
}

/** The media of an exercise and its tags. The tag of equipment that the catalogue knows unfolds its card. */
export function ExerciseShowcase({ group, equipment, children, ...media }: ExerciseShowcaseProps) {
  // Not tied to the equipment: it outlives a change of the props. A parent that swaps exercises
  // gets a folded card by giving a new key, as the technique sheet does.
  const [unfolded, setUnfolded] = useState(false);
  const icon = <Icon name={equipmentIcon(equipment)} size={18} />;
  return (
    <div className="stack">
      <ExerciseMedia {...media} />
      {(group || equipment || children) && (
        <div className="row row--wrap">
          {group && (
            <Chip icon={<MuscleGroupIcon group={group} />}>
              <span className="truncate">{group}</span>
            </Chip>
          )}
          {findEquipmentByName(equipment) ? (
            <Chip icon={icon} active={unfolded} data-testid="equipment-chip" onClick={() => setUnfolded(!unfolded)}>
              <span className="truncate">{`${equipmentDisplayName(equipment)} ›`}</span>
            </Chip>
          ) : (
            equipment && (
              <Chip icon={icon}>
                <span className="truncate">{equipment}</span>
              </Chip>
            )
          )}
          {children}
        </div>
      )}
      {unfolded && <EquipmentInfoCard equipment={equipment} />}
    </div>
  );
}
