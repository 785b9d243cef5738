/*
 * Lets the user choose the period of the statistics: a kind by chip, then a step back or forward,
 * or a range of dates for the custom kind. The choice is controlled by the caller, and each action
 * sends a whole new `PeriodChoice` through `onChange`. Only whether the range dialog is open is
 * kept here. The title and the limit for stepping back come from `period`, the chips and the limit
 * forward from `choice`, so the caller has to change the two together.
 */
import { useState } from 'react';
import type { LocalDate } from '@/model/records/values';
import { customRangePresets, type DateRange, type Period, type PeriodKind } from '@/model/statistics/periods';
import { formatPeriodTitle, statsPeriodSubtitle } from '@/model/statistics/periodTexts';
import { Chip } from '@/ui/controls/Chip';
import { PeriodStepper } from '@/ui/controls/PeriodStepper';
import { Modal } from '@/ui/dialogs/Modal';
import { StatsRangeForm } from './StatsRangeForm';
import './PeriodChooser.css';

const STATS_PERIOD_KINDS = [
  { kind: 'week', label: 'Неделя' },
  { kind: 'month', label: 'Месяц' },
  { kind: 'year', label: 'Год' },
  { kind: 'custom', label: 'Период' },
] as const;

export interface PeriodChoice {
  /**
   * Another kind sets `offset` back to 0, because a count of weeks means nothing as a count of
   * months or years. The custom kind has no stepper.
   */
  readonly kind: PeriodKind;
  /** So many periods back from the current one. */
  readonly offset: number;
  /** Of the kind `custom`; it is kept while another kind is shown. */
  readonly range: DateRange;
}

interface PeriodChooserProps {
  readonly choice: PeriodChoice;
  readonly period: Period;
  readonly today: LocalDate;
  /**
   * Stepping back stops once the shown period starts on or before this day. Null sets no such
   * limit.
   */
  readonly firstActivity: LocalDate | null;
  readonly onChange: (choice: PeriodChoice) => void;
}

export function PeriodChooser({ choice, period, today, firstActivity, onChange }: PeriodChooserProps) {
  // Choosing the custom chip doesn't open the dialog: the kept range is shown first, and a press
  // on it opens the form.
  const [editing, setEditing] = useState(false);
  // Shared by the range button and the stepper, which differ only in the note. The stepper counts
  // forward as positive while `offset` counts backward, hence the subtraction: at offset 2 a step
  // of 1 gives 1, and a step of -1 gives 3. At 0 the way forward is closed.
  const title = (note: string) => (
    <>
      <span className="period-chooser__title" data-testid="stats-period-title">
        {formatPeriodTitle(period, today)}
      </span>
      <span className="small muted">{note}</span>
    </>
  );
  return (
    <>
      <fieldset className="period-chooser__kinds" aria-label="Период">
        {STATS_PERIOD_KINDS.map(({ kind, label }) => (
          <Chip
            key={kind}
            active={kind === choice.kind}
            data-testid={`stats-kind-${kind}`}
            onClick={() => onChange({ ...choice, kind, offset: 0 })}
          >
            {label}
          </Chip>
        ))}
      </fieldset>
      {choice.kind === 'custom' ? (
        <button
          type="button"
          className="period-chooser__range"
          data-testid="stats-range"
          onClick={() => setEditing(true)}
        >
          {title('свой период · нажмите, чтобы изменить')}
        </button>
      ) : (
        <PeriodStepper
          period="any"
          back={{ testId: 'stats-prev', disabled: firstActivity !== null && period.start <= firstActivity }}
          forward={{ testId: 'stats-next', disabled: choice.offset === 0 }}
          onStep={(step) => onChange({ ...choice, offset: choice.offset - step })}
        >
          {title(statsPeriodSubtitle(period, today))}
        </PeriodStepper>
      )}
      <Modal open={editing} title="Свой период" onClose={() => setEditing(false)}>
        <StatsRangeForm
          initial={choice.range}
          presets={customRangePresets(today, firstActivity)}
          today={today}
          firstActivity={firstActivity}
          onApply={(range) => {
            setEditing(false);
            // The kind needs no change, since the button that opens the form is there only while
            // the kind is `custom`.
            onChange({ ...choice, range });
          }}
        />
      </Modal>
    </>
  );
}
