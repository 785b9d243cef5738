/*
 * Offers the session lengths as a row of chips, one active at a time, with a line beneath that
 * says what the chosen length leads to. The choice is the caller's state: a press only reports the
 * hours, and the hint follows from the `value` that comes back.
 */
import { addHoursToTime } from '@/core/dates/timeOfDay';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatTrainingCount } from '@/core/text/plural';
import { SESSION_UNITS, type Units } from '@/model/money/sessionUnits';
import { Chip } from '@/ui/controls/Chip';
import './FormField.css';

interface SessionDurationChipsProps {
  readonly value: Units;
  readonly onChange: (hours: Units) => void;
  /** The session's start, HH:MM. */
  readonly time?: string | undefined;
  /** Whether the session takes units from a package. */
  readonly deducts?: boolean | undefined;
  /**
   * Also the base of the label's id, which names the group, so two groups on one page need
   * different ones.
   */
  readonly testId: string;
}

export function SessionDurationChips({ value, onChange, time, deducts, testId }: SessionDurationChipsProps) {
  // Each part appears only if its prop is given. With both, a dot separates them; with neither,
  // the text is empty and no paragraph is drawn.
  const hint = [time && `до ${addHoursToTime(time, value)}`, deducts && `спишется ${formatTrainingCount(value)}`]
    .filter(Boolean)
    .join(' · ');
  return (
    <fieldset className="form-field session-duration" aria-labelledby={`${testId}-label`}>
      <span id={`${testId}-label`} className="form-field__label">
        Длительность
      </span>
      <div className="form-row">
        {SESSION_UNITS.map((hours) => (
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
