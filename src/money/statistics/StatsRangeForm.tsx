/*
 * Lets the user pick a start and an end date and hands the pair to the caller only on submit. The
 * presets and the two date inputs write into one local range, and each render derives an error
 * from it or, failing that, a sentence on what the range will be compared with. The hint is worked
 * out only for a range that has passed the check, so the period functions get two valid dates in
 * the right order.
 */
import { useState } from 'react';
import { formatDateRange } from '@/core/dates/dateTexts';
import { isValidLocalDate } from '@/core/dates/localDate';
import { countWithPlural, pickPluralRu } from '@/core/text/plural';
import type { LocalDate } from '@/model/records/values';
import {
  customComparisonRanges,
  type DateRange,
  daysOfRange,
  isComparable,
  type RangePreset,
} from '@/model/statistics/periods';
import { Chip } from '@/ui/controls/Chip';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';

/** A year that is only half typed reads as 0020: the chart would get twenty thousand bars. */
const EARLIEST_DATE = '2000-01-01';

interface StatsRangeFormProps {
  readonly initial: DateRange;
  readonly presets: readonly RangePreset[];
  readonly today: LocalDate;
  readonly firstActivity: LocalDate | null;
  readonly onApply: (range: DateRange) => void;
}

export function StatsRangeForm({ initial, presets, today, firstActivity, onApply }: StatsRangeFormProps) {
  // The prop seeds the state at mount only: a later change of it does not overwrite what is being
  // picked.
  const [range, setRange] = useState(initial);
  const error = rangeError(range, today);
  const hint = error ? null : comparisonHint(range, today, firstActivity);
  // The name is both the key that is read and the key that is written. The min and max limits do
  // not stop a date outside them from being typed, which is why rangeError tests the same bounds
  // again.
  const field = (name: keyof DateRange) => ({
    type: 'date',
    min: EARLIEST_DATE,
    max: today,
    value: range[name],
    // A cleared input sends an empty string, which is stored as it is; rangeError then keeps the
    // button disabled.
    onChange: ({ target }: { target: { value: string } }) => setRange({ ...range, [name]: target.value }),
  });
  return (
    <Form
      submitLabel="Показать"
      submitTestId="stats-range-apply"
      submitDisabled={error !== null}
      onSubmit={() => onApply(range)}
    >
      <div className="row row--wrap">
        {presets.map(({ key, label, from, to }) => (
          <Chip
            key={key}
            active={from === range.start && to === range.end}
            data-testid={`stats-preset-${key}`}
            onClick={() => setRange({ start: from, end: to })}
          >
            {label}
          </Chip>
        ))}
      </div>
      <div className="form-row">
        <FormField label="С">
          <TextInput data-testid="stats-range-from" {...field('start')} />
        </FormField>
        <FormField label="По" error={error}>
          <TextInput data-testid="stats-range-to" {...field('end')} />
        </FormField>
      </div>
      {hint && (
        <p className="small muted" data-testid="stats-range-hint">
          {hint}
        </p>
      )}
    </Form>
  );
}

function rangeError({ start, end }: DateRange, today: LocalDate): string | null {
  // Has to come first: the comparisons below work on text and match the calendar only for full
  // dates. A half-typed 0020-05-01 sorts before 2000-01-01 and gets the same message as an empty
  // field.
  if (![start, end].every((date) => isValidLocalDate(date) && date >= EARLIEST_DATE)) return 'Укажите обе даты.';
  if (start > end) return '«С» позже «По» — поменяйте даты местами.';
  // Today itself is allowed as the end. The start needs no test of its own, as by now it is not
  // later than the end.
  return end > today ? 'За будущие дни статистики ещё нет.' : null;
}

/** Null when there is nothing to compare with yet. */
function comparisonHint({ start, end }: DateRange, today: LocalDate, firstActivity: LocalDate | null): string | null {
  const { prev, year } = customComparisonRanges(start, end);
  // The whole hint hangs on the range just before: without it the year-ago part is not mentioned
  // either.
  if (!isComparable(prev, firstActivity, 'custom')) return null;
  const days = daysOfRange(start, end);
  // The adjective has to agree with the number: 1 day takes «таким же», 5 days take «такими же».
  const same = pickPluralRu(days, 'таким же', 'такими же', 'такими же');
  const isYearCompared = year && isComparable(year, firstActivity, 'custom');
  const yearAgo = isYearCompared ? ` и с теми же датами ${year.end.slice(0, 4)} года` : '';
  return `Сравним с ${same} ${countWithPlural(days, 'днём', 'днями', 'днями')} перед ним (${formatDateRange(prev.start, prev.end, today)})${yearAgo}.`;
}
