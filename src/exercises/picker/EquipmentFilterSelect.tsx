/*
 * Draws a select with an option for all equipment, followed by one for each equipment name derived
 * from the given exercises. It keeps no state: the host holds the value and receives the chosen
 * one. Names serve as keys too, so they have to be distinct.
 */
import { equipmentFilterOptions } from '@/model/exercises/equipment';
import type { Exercise } from '@/model/records/exercise';
import { Select } from '@/ui/forms/Select';

interface EquipmentFilterSelectProps {
  readonly exercises: readonly Exercise[];
  readonly value: string;
  readonly onChange: (equipment: string) => void;
  readonly testId: string;
}

export function EquipmentFilterSelect({ exercises, value, onChange, testId }: EquipmentFilterSelectProps) {
  return (
    <Select
      fullWidth
      aria-label="Оборудование"
      data-testid={testId}
      value={value}
      onChange={({ target }) => onChange(target.value)}
    >
      <option value="">Всё оборудование</option>
      {equipmentFilterOptions(exercises).map((name) => (
        <option key={name} value={name}>
          {name}
        </option>
      ))}
    </Select>
  );
}
