/*
 * Lets the client pick the period of the export by a chip or by two dates of their own. A
 * ready-made chip reports its period to the page at once. Custom dates live as a draft inside the
 * dialog, which previews their counts through `dataOf`, and reach the page only when the form is
 * submitted. The range under the chips comes from the resulting data, not from the choice.
 */
import { useState } from 'react';
import { isValidLocalDate } from '@/core/dates/localDate';
import { monthEndOf, monthStartOf, sameDayMonthsLater, shiftMonthStart } from '@/core/dates/weeksAndMonths';
import type { ExportData } from '@/model/export/exportData';
import type { ExportPeriod } from '@/model/export/exportSource';
import { countWithPluralRu, formatPeriodRange } from '@/model/export/exportTexts';
import type { LocalDate } from '@/model/records/values';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { Modal } from '@/ui/dialogs/Modal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { SectionTitle } from '@/ui/layout/Page';

/**
 * `months: null` means no lower bound. It passes through `months && …` below unchanged and becomes
 * `from: null`.
 */
const EXPORT_PERIOD_OPTIONS = [
  { id: 'all', label: 'Всё время', months: null },
  { id: 'year', label: 'Год', months: 12 },
  { id: 'quarter', label: '3 месяца', months: 3 },
] as const;

/** A year that is still being typed reads "0002". */
const EARLIEST = '1990-01-01';

/**
 * Both ends are required here, while an `ExportPeriod` may have null for `from`. In the form these
 * are raw input values, so they can be empty or incomplete until `isSound` holds.
 */
interface Dates {
  readonly from: LocalDate;
  readonly to: LocalDate;
}

interface PeriodCardProps {
  readonly data: ExportData;
  readonly today: LocalDate;
  /**
   * Works out the data of a period without choosing it, so the draft can be summed up while the
   * page and its file stay on the old one.
   */
  readonly dataOf: (period: ExportPeriod) => ExportData;
  readonly onChange: (period: ExportPeriod) => void;
}

export function PeriodCard({ data, today, dataOf, onChange }: PeriodCardProps) {
  // Either an id from the options above or `custom`. It starts at `all` to match the page's own
  // first period, which has no lower bound; change the two together.
  const [choice, setChoice] = useState('all');
  // The dates last applied, which the dialog opens with again. They are kept when another chip is
  // chosen, and begin as the last three months.
  const [custom, setCustom] = useState<Dates>({ from: sameDayMonthsLater(today, -3), to: today });
  const sheet = useRecordSheet<Dates>();

  function choose(id: string, period: ExportPeriod) {
    setChoice(id);
    onChange(period);
  }

  // Remembers the dates before closing, so the next opening starts from them. Closing the dialog
  // in any other way skips this and drops the draft.
  function apply(dates: Dates) {
    setCustom(dates);
    choose('custom', dates);
    sheet.close();
  }

  return (
    <>
      <SectionTitle>Период</SectionTitle>
      <Card variant="section">
        <div className="row row--wrap">
          {EXPORT_PERIOD_OPTIONS.map(({ id, label, months }) => (
            <Chip
              size="sm"
              key={id}
              active={choice === id}
              data-testid={`client-data-export-period-${id}`}
              onClick={() => choose(id, { from: months && sameDayMonthsLater(today, -months), to: today })}
            >
              {label}
            </Chip>
          ))}
          <Chip
            size="sm"
            active={choice === 'custom'}
            data-testid="client-data-export-period-custom"
            onClick={() => sheet.show(custom)}
          >
            Свой…
          </Chip>
        </div>
        <p className="small muted" data-testid="client-data-export-range">
          {formatPeriodRange(data.start, data.to)}
        </p>
      </Card>
      <Modal open={sheet.open} title="Свой период" onClose={sheet.close}>
        {sheet.record && (
          <CustomPeriodForm key={sheet.key} initial={sheet.record} today={today} dataOf={dataOf} onApply={apply} />
        )}
      </Modal>
    </>
  );
}

interface CustomPeriodFormProps extends Pick<PeriodCardProps, 'today' | 'dataOf'> {
  readonly initial: Dates;
  readonly onApply: (dates: Dates) => void;
}

/**
 * `initial` is read only on mount; the `key` given by the parent is what makes a new opening start
 * from fresh dates.
 */
function CustomPeriodForm({ initial, today, dataOf, onApply }: CustomPeriodFormProps) {
  const [dates, setDates] = useState(initial);
  const { from, to } = dates;
  // Dates written as `YYYY-MM-DD` sort as text in calendar order: `2024-09-30` comes before
  // `2024-10-01`. Equal dates pass, so a period of one day is allowed. The limits on the inputs do
  // not stop a typed value from reaching this state, hence the check.
  const isSound = isValidLocalDate(from) && isValidLocalDate(to) && from <= to;
  const lastMonth = shiftMonthStart(today, -1);
  // A preset only fills the two inputs; it still has to be submitted. Its chip is lit by comparing
  // dates, so typing the same dates by hand lights it too.
  const presets = {
    'Прошлый месяц': { from: lastMonth, to: monthEndOf(lastMonth) },
    'Этот месяц': { from: monthStartOf(today), to: today },
    Полгода: { from: sameDayMonthsLater(today, -6), to: today },
  };
  return (
    <Form
      submitLabel="Готово"
      submitDisabled={!isSound}
      submitTestId="client-data-export-apply"
      onSubmit={() => onApply(dates)}
    >
      <div className="form-row">
        <FormField label="С">
          <TextInput
            type="date"
            min={EARLIEST}
            max={to}
            value={from}
            data-testid="client-data-export-from"
            onChange={({ target }) => setDates({ from: target.value, to })}
          />
        </FormField>
        <FormField label="По">
          <TextInput
            type="date"
            min={from}
            max={today}
            value={to}
            data-testid="client-data-export-to"
            onChange={({ target }) => setDates({ from, to: target.value })}
          />
        </FormField>
      </div>
      <div className="row row--wrap">
        {Object.entries(presets).map(([label, preset]) => (
          <Chip
            key={label}
            size="sm"
            active={preset.from === from && preset.to === to}
            onClick={() => setDates(preset)}
          >
            {label}
          </Chip>
        ))}
      </div>
      <p className={isSound ? 'small muted' : 'error-text'} data-testid="client-data-export-draft-summary">
        {isSound ? draftSummary(dataOf(dates)) : 'Начало периода позже конца — поправьте даты.'}
      </p>
    </Form>
  );
}

/**
 * Called only for sound dates. Workouts with the coach and the client's own are added up: 8 and 3
 * read as 11.
 */
function draftSummary({ workouts, payments, analyses }: ExportData): string {
  const count = countWithPluralRu;
  return `В файл попадут ${count(workouts.coach + workouts.own, 'workout')}, ${count(payments.length, 'payment')} и ${count(analyses.length, 'analysis')} этого периода. Итоги на обложке — тоже за период.`;
}
