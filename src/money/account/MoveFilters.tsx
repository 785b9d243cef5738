/*
 * Renders the controls that narrow a list of account moves, and turns the chosen period into two
 * date texts. The caller holds the values: each change goes out through `onChange` as a whole new
 * filter object, and shows only once it comes back in `filters`. `movePeriodOf` reads the bounds
 * out of that object for a given day, and `isPeriodBackwards` decides whether the end date carries
 * an error. The moves themselves are not filtered here.
 */
import { monthEndOf, monthStartOf } from '@/core/dates/weeksAndMonths';
import { sameValue } from '@/core/fields';
import { SERVICE_SESSION_TYPES } from '@/model/records/service';
import type { LocalDate } from '@/model/records/values';
import { SESSION_TYPE_LABELS } from '@/model/sessions/sessionTypeLabels';
import { Button } from '@/ui/controls/Button';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import { TextInput } from '@/ui/forms/TextInput';

/** An empty text is no condition. The dates count only for the period `custom`. */
export const NO_MOVE_FILTERS = { period: 'all', from: '', to: '', contractId: '', sessionType: '' };

/**
 * Taken from the constant, so a filter added there is at once a name that `field` accepts and a
 * value that the reset button restores. Its fields are plain strings, so the compiler does not
 * hold `period` to the three options of the select.
 */
export type MoveFilterValues = typeof NO_MOVE_FILTERS;

interface MoveFiltersProps {
  readonly filters: MoveFilterValues;
  /** The names of the packages to choose from, by id. */
  readonly packages: ReadonlyMap<string, string>;
  /** Offers the type `unknown` under this name. */
  readonly unknownTypeLabel?: string;
  /** Tells what a chosen package or type hides. */
  readonly narrowedNote: string;
  readonly testId: string;
  readonly onChange: (filters: MoveFilterValues) => void;
}

/** Narrows the moves of an account, the coach's list and the client's alike. */
export function MoveFilters({ filters, packages, unknownTypeLabel, narrowedNote, testId, onChange }: MoveFiltersProps) {
  // Binds a control to one filter by its name. The spread keeps the other filters, so leaving the
  // period `custom` does not erase `from` and `to`: they are there again when it is chosen anew.
  const field = (name: keyof MoveFilterValues) => ({
    value: filters[name],
    onChange: ({ target }: { target: { value: string } }) => onChange({ ...filters, [name]: target.value }),
  });
  return (
    <div className="stack stack--tight" data-testid={testId}>
      <div className="form-row">
        <FormField label="Период">
          <Select fullWidth data-testid="account-move-period" {...field('period')}>
            <option value="all">Всё время</option>
            <option value="month">Этот месяц</option>
            <option value="custom">Выбрать даты</option>
          </Select>
        </FormField>
        <FormField label="Тип тренировок">
          <Select fullWidth data-testid="account-move-type" {...field('sessionType')}>
            <option value="">Все типы</option>
            {SERVICE_SESSION_TYPES.map((type) => (
              <option key={type} value={type}>
                {SESSION_TYPE_LABELS[type]}
              </option>
            ))}
            {unknownTypeLabel && <option value="unknown">{unknownTypeLabel}</option>}
          </Select>
        </FormField>
      </div>
      {filters.period === 'custom' && (
        <div className="form-row">
          <FormField label="С даты">
            <TextInput type="date" data-testid="account-move-from" {...field('from')} />
          </FormField>
          <FormField
            label="По дату"
            error={isPeriodBackwards(filters) ? 'Конец периода раньше начала. Измените одну из дат.' : null}
          >
            <TextInput type="date" data-testid="account-move-to" {...field('to')} />
          </FormField>
        </div>
      )}
      <FormField label="Блок">
        <Select fullWidth data-testid="account-move-block" {...field('contractId')}>
          <option value="">Все блоки</option>
          {[...packages].map(([id, label]) => (
            <option key={id} value={id}>
              {label}
            </option>
          ))}
        </Select>
      </FormField>
      {(filters.contractId || filters.sessionType) && <p className="small muted">{narrowedNote}</p>}
      {!sameValue(filters, NO_MOVE_FILTERS) && (
        <Button variant="ghost" size="sm" onClick={() => onChange(NO_MOVE_FILTERS)}>
          Сбросить фильтры
        </Button>
      )}
    </div>
  );
}

/**
 * An empty text is an open end. With `month` the bounds follow `today`, and with `all` any dates
 * left over from `custom` are ignored. Custom dates pass through as typed, so either may be empty
 * and their order is for `isPeriodBackwards` to judge.
 */
export function movePeriodOf({ period, from, to }: MoveFilterValues, today: LocalDate): { from: string; to: string } {
  if (period === 'month') return { from: monthStartOf(today), to: monthEndOf(today) };
  return period === 'custom' ? { from, to } : { from: '', to: '' };
}

/**
 * Date inputs give year, month and day in that order, so comparing the texts compares the dates:
 * from the 20th to the 10th of one month is backwards, a single day is not. An empty `to` has to
 * be ruled out first, because any filled `from` is greater than an empty text.
 */
export function isPeriodBackwards({ period, from, to }: MoveFilterValues): boolean {
  return period === 'custom' && to !== '' && from > to;
}
