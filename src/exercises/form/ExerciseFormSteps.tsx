/*
 * Provides the main choices of the exercise form: type, muscle group and equipment. Each step
 * reads the shared draft and reports only the fields it changes, keeping no state of its own.
 * Group and equipment both allow a value of the user's own, marked by a flag in the draft because
 * the typed text goes into the same field as a listed choice. A common frame draws every step with
 * its title and its done mark.
 */
import type { ReactNode } from 'react';
import { isBlank } from '@/core/text/isBlank';
import { MuscleGroupIcon } from '@/exercises/media/MuscleGroupIcon';
import { MuscleFigurePair } from '@/exercises/muscles/MuscleFigure';
import { equipmentTakesBrand } from '@/model/exercises/equipment';
import { EQUIPMENT_TILES, type EquipmentTile, equipmentTileOptions } from '@/model/exercises/equipmentTiles';
import {
  activeEquipmentTile,
  cardioChoice,
  draftEquipmentEntry,
  type ExerciseDraft,
  isFigureGroup,
} from '@/model/exercises/exerciseDraft';
import { muscleGroupOf } from '@/model/exercises/tables/muscleTable';
import { classNames } from '@/ui/classNames';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { FormProblem } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { TextInput } from '@/ui/forms/TextInput';
import { Icon } from '@/ui/icons/Icon';
import { FormTile } from './FormTile';
import './ExerciseFormSteps.css';

export interface DraftProps {
  readonly draft: ExerciseDraft;
  /**
   * Takes only the fields that change; ExerciseForm merges them into the draft.
   */
  readonly onChange: (change: Partial<ExerciseDraft>) => void;
}

/**
 * Always done, since cardio is either true or false. Choosing strength clears just that flag,
 * while cardioChoice works out its change from the whole draft.
 */
export function TypeStep({ draft, onChange }: DraftProps) {
  return (
    <ExerciseFormStep title="Тип" done>
      <div className="form-row">
        <ToggleOption
          selected={!draft.cardio}
          data-testid="ex-type-strength"
          onClick={() => onChange({ cardio: false })}
        >
          <Icon name="strength" size={20} />
          Силовое
        </ToggleOption>
        <ToggleOption
          selected={draft.cardio}
          data-testid="exercise-cardio"
          onClick={() => onChange(cardioChoice(draft))}
        >
          <Icon name="cardio" size={20} />
          Кардио
        </ToggleOption>
      </div>
    </ExerciseFormStep>
  );
}

/**
 * A group can be set in three ways: by a muscle on the figures, by a button for a group the
 * figures do not cover, or by typing one. All three write muscleGroup, so the latest choice
 * replaces the one before.
 */
export function GroupStep({
  draft,
  onChange,
  muscleGroups,
}: DraftProps & { readonly muscleGroups: readonly string[] }) {
  // Empty while the user types their own group, so a typed name that equals a listed one lights up
  // neither a muscle nor a button. The step's note then stays empty too.
  const chosen = draft.ownGroup ? '' : draft.muscleGroup;
  const done = !isBlank(draft.muscleGroup);
  // Clearing ownGroup also hides the text field. The button for an own group does nothing when
  // already selected, because pressing it again would otherwise wipe the typed text.
  const choose = (muscleGroup: string) => onChange({ muscleGroup, ownGroup: false });
  return (
    <ExerciseFormStep title="Раздел" done={done} note={done ? chosen : 'Нажмите на мышцу'}>
      <MuscleFigurePair
        natural
        className="ex-form-step__figures"
        levelOf={(muscle) => (muscleGroupOf(muscle) === chosen ? 'primary' : null)}
        onPick={(muscle) => choose(muscleGroupOf(muscle))}
      />
      <div className="row row--wrap">
        {muscleGroups
          .filter((group) => !isFigureGroup(group))
          .map((group) => (
            <ToggleOption
              key={group}
              size="sm"
              className="ex-form-step__group"
              selected={group === chosen}
              onClick={() => choose(group)}
            >
              <MuscleGroupIcon group={group} />
              <span className="truncate">{group}</span>
            </ToggleOption>
          ))}
        <ToggleOption
          size="sm"
          selected={draft.ownGroup}
          data-testid="ex-group-other"
          onClick={() => draft.ownGroup || onChange({ ownGroup: true, muscleGroup: '' })}
        >
          <Icon name="plus" size={16} />
          Свой
        </ToggleOption>
      </div>
      {draft.ownGroup && (
        <TextInput
          aria-label="Свой раздел"
          placeholder="Свой раздел"
          data-testid="ex-group-input"
          value={draft.muscleGroup}
          onChange={({ target }) => onChange({ muscleGroup: target.value })}
        />
      )}
      <FormProblem problem={!done && 'Выберите раздел'} />
    </ExerciseFormStep>
  );
}

/**
 * Stands for "other" in the select only; choose turns it into the ownEquipment flag, so it never
 * gets into the draft as a name.
 */
const OTHER_EQUIPMENT = '__other';

export function EquipmentStep({ draft, onChange }: DraftProps) {
  const entry = draftEquipmentEntry(draft);
  // Without an active tile there are no options and the select is not shown.
  const active = activeEquipmentTile(draft);
  const options = active ? equipmentTileOptions(active) : [];
  // Three cases: own equipment selects "other", an entry among the active tile's options selects
  // its name, and anything else gives the empty value that shows the disabled prompt. Entries are
  // compared by reference, so the options must hold the same objects that draftEquipmentEntry
  // returns.
  const choice = draft.ownEquipment ? OTHER_EQUIPMENT : (options.find((option) => option === entry)?.name ?? '');

  // A tile with an item settles the equipment at once and drops any chosen tile. One without an
  // item only records itself, leaving the old equipment in the draft until something is picked in
  // the select.
  const press = (tile: EquipmentTile) =>
    onChange(tile.item ? { equipment: tile.item, ownEquipment: false, chosenTile: null } : { chosenTile: tile });
  // Picking "other" empties equipment so that the text field starts blank. The listed options have
  // no value attribute, so the select reports their text, which is the name stored in the draft.
  const choose = (value: string) =>
    onChange(
      value === OTHER_EQUIPMENT ? { equipment: '', ownEquipment: true } : { equipment: value, ownEquipment: false },
    );

  // The step is done when no select is needed or when the select has a value. A tile with an item
  // is highlighted by comparing it with the entry's name, the others by being the active tile.
  return (
    <ExerciseFormStep title="Оборудование" done={!active || choice !== ''}>
      <div className="form-tiles">
        {EQUIPMENT_TILES.map((tile) => (
          <FormTile
            key={tile.key}
            icon={<Icon name={tile.icon} />}
            selected={tile.item ? tile.item === entry?.name : tile === active}
            data-testid={`ex-equip-${tile.key}`}
            onClick={() => press(tile)}
          >
            {tile.label}
          </FormTile>
        ))}
      </div>
      {active && (
        <Select
          fullWidth
          aria-label="Какое именно оборудование"
          data-testid="ex-equipment-select"
          value={choice}
          onChange={({ target }) => choose(target.value)}
        >
          <option value="" disabled>
            Какое?
          </option>
          {options.map(({ id, name }) => (
            <option key={id}>{name}</option>
          ))}
          <option value={OTHER_EQUIPMENT}>Другое…</option>
        </Select>
      )}
      {draft.ownEquipment && (
        <TextInput
          aria-label="Своё оборудование"
          placeholder="Например, Фитбол"
          data-testid="ex-equipment-other"
          value={draft.equipment}
          onChange={({ target }) => onChange({ equipment: target.value })}
        />
      )}
      {equipmentTakesBrand(entry, draft.brand) && (
        <TextInput
          aria-label="Фирма или модель"
          placeholder="Фирма, например Matrix"
          data-testid="ex-equipment-brand"
          value={draft.brand}
          onChange={({ target }) => onChange({ brand: target.value })}
        />
      )}
    </ExerciseFormStep>
  );
}

interface ExerciseFormStepProps {
  readonly title: string;
  /**
   * Controls only the check mark and the styling; a message for a missing value has to come from
   * the children, as GroupStep does with FormProblem.
   */
  readonly done: boolean;
  /**
   * Nothing is drawn for an empty string, just as when it is left out.
   */
  readonly note?: string;
  readonly children: ReactNode;
}

/**
 * The title is a plain div and not a legend, so aria-label is what names the fieldset for screen
 * readers.
 */
function ExerciseFormStep({ title, done, note, children }: ExerciseFormStepProps) {
  return (
    <fieldset
      className={classNames('ex-form-step stack stack--tight', done ? 'is-done' : 'is-need')}
      aria-label={title}
    >
      <div className="ex-form-step__head">
        <span className="ex-form-step__mark">{done && <Icon name="check" size={14} />}</span>
        {title}
        {note && <span className="ex-form-step__note truncate">{note}</span>}
      </div>
      {children}
    </fieldset>
  );
}
