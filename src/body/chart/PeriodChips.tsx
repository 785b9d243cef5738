import { BODY_CHART_PERIODS } from '@/model/body/bodyPeriods';
import { Chip } from '@/ui/controls/Chip';
import './PeriodChips.css';

interface PeriodChipsProps {
  /** Null is all the time. */
  readonly months: number | null;
  readonly onChange: (months: number | null) => void;
  /** Each chip adds its months to it, or «all». */
  readonly testId: string;
  readonly label?: string | undefined;
}

/** How far back a chart looks. */
export function PeriodChips({ months, onChange, testId, label = 'Период' }: PeriodChipsProps) {
  return (
    <fieldset className="bc-periods" aria-label={label}>
      {BODY_CHART_PERIODS.map((period) => (
        <Chip
          key={period.label}
          size="sm"
          active={period.months === months}
          data-testid={`${testId}-${period.months ?? 'all'}`}
          onClick={() => onChange(period.months)}
        >
          {period.label}
        </Chip>
      ))}
    </fieldset>
  );
}
