/*
 * Renders the inputs of the coach's profile: names, gender and date of birth. It is fully
 * controlled: values come from the draft, messages from problems, and a change goes out as a patch
 * of one field, which the parent has to merge into the draft. Nothing is checked or stored here.
 */
import type { ChangeEvent } from 'react';
import { MONTH_NAMES } from '@/core/dates/calendarNames';
import type { ProfileErrors, ProfileForm } from '@/model/profile/profileFields';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { TextInput } from '@/ui/forms/TextInput';

interface CoachProfileFieldsProps {
  readonly draft: ProfileForm;
  readonly problems: ProfileErrors;
  /**
   * Starts the test ids of the inputs, so forms that use these fields can be told apart.
   */
  readonly idPrefix: string;
  readonly onChange: (patch: Partial<ProfileForm>) => void;
}

/**
 * Runs to 31 whatever the month, so a pair such as 31 and February can be picked here.
 */
const DAYS = Array.from({ length: 31 }, (_, index) => index + 1);

export function CoachProfileFields({ draft, problems, idPrefix, onChange }: CoachProfileFieldsProps) {
  // Ties an input to its draft field: value, test id and change handler come from one name and
  // cannot get mixed up.
  const control = (field: keyof ProfileForm, testId: string) => ({
    value: draft[field],
    'data-testid': `${idPrefix}-${testId}`,
    // The value is text for selects too: March arrives as "3", since its index 2 is raised by one,
    // and an empty choice as "". The day options have no value of their own, so the browser gives
    // their text, such as "15".
    onChange: (event: ChangeEvent<HTMLInputElement | HTMLSelectElement>) => onChange({ [field]: event.target.value }),
  });

  return (
    <div className="stack">
      <FormField label="Имя" required problem={problems.firstName}>
        <TextInput autoComplete="given-name" placeholder="Анна" {...control('firstName', 'name-input')} />
      </FormField>
      <FormField label="Фамилия" required problem={problems.lastName}>
        <TextInput autoComplete="family-name" placeholder="Смирнова" {...control('lastName', 'lastname-input')} />
      </FormField>
      <div className="form-row">
        <FormField label="Пол" required problem={problems.gender}>
          <Select fullWidth {...control('gender', 'gender')}>
            <option value="">Не выбран</option>
            <option value="male">Мужской</option>
            <option value="female">Женский</option>
          </Select>
        </FormField>
        <FormField label="Год рождения" required problem={problems.birthYear}>
          <TextInput
            inputMode="numeric"
            maxLength={4}
            placeholder="1990"
            {...control('birthYear', 'birthyear-input')}
          />
        </FormField>
      </div>
      <div className="form-row">
        <FormField label="День рождения" required problem={problems.birthDay}>
          <Select fullWidth {...control('birthDay', 'birthday-day')}>
            <option value="">—</option>
            {DAYS.map((day) => (
              <option key={day}>{day}</option>
            ))}
          </Select>
        </FormField>
        <FormField label="Месяц" required problem={problems.birthMonth}>
          <Select fullWidth {...control('birthMonth', 'birthday-month')}>
            <option value="">—</option>
            {MONTH_NAMES.map((month, index) => (
              <option key={month} value={index + 1}>
                {month.toLowerCase()}
              </option>
            ))}
          </Select>
        </FormField>
      </div>
      <p className="small muted">Клиенты увидят напоминание за два дня и в сам день, без года.</p>
    </div>
  );
}
