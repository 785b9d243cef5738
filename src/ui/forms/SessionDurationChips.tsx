import { addHoursToTime } from '@/core/dates/timeOfDay';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatTrainingCount } from '@/core/text/plural';
import { Chip } from '@/ui/controls/Chip';
import './FormField.css';

const DURATIONS = [1, 1.5, 2] as const;
type Duration = (typeof DURATIONS)[number];

interface SessionDurationChipsProps {
  readonly value: Duration;
  readonly onChange: (hours: Duration) => void;
  /** The session's start, HH:MM. */
  readonly time?: string | undefined;
  /** Whether the session takes units from a package. */
  readonly deducts?: boolean | undefined;
  readonly testId: string;
}

export function SessionDurationChips({ value, onChange, time, deducts, testId }: SessionDurationChipsProps) {
  const hint = [time && `до ${addHoursToTime(time, value)}`, deducts && `спишется ${formatTrainingCount(value)}`]
    .filter(Boolean)
    .join(' · ');
  return (
    <fieldset className="form-field session-duration" aria-labelledby={`${testId}-label`}>
      <span id={`${testId}-label`} className="form-field__label">
        Длительность
      </span>
      <div className="form-row">
        {DURATIONS.map((hours) => (
          <Chip key={hours} active={hours === value} data-testid={`${testId}-${hours}`} onClick={() => onChange(hours)}>
            {`${formatDecimalComma(hours)} ч`}
          </Chip>
        ))}
      </div>
      {hint && (
        <p className="form-field__helper" data-testid={`${testId}-hint`}>
          {hint}
        </p>
      )}
    </fieldset>
  );
}
