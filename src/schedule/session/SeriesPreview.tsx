/*
 * Shows what a series would create before the coach confirms it: the rule, the first and last day,
 * the total, the first few dates, and warnings about skipped dates and overlaps. It only displays
 * what it is given; the dates are worked out beforehand, and confirming is left to the surrounding
 * dialog. When no date is left, a notice to change the settings takes the place of the chips.
 */
import { formatDayList, formatDayMonth } from '@/core/dates/dateTexts';
import { countWithPlural, formatTrainingCount } from '@/core/text/plural';
import type { TimeOfDay } from '@/model/records/values';
import { type RepeatSettings, repeatRuleText } from '@/model/schedule/repeatSettings';
import type { SeriesDates } from '@/model/schedule/session/sessionSeries';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { Callout } from '@/ui/notices/Callout';

/**
 * Further dates are only counted: 12 dates give 5 chips and "7 more", while exactly 5 give no such
 * note.
 */
const DATES_NAMED = 5;

interface SeriesPreviewProps extends SeriesDates {
  readonly name: string;
  readonly time: TimeOfDay;
  readonly repeat: RepeatSettings;
  /** What else takes that time, with the dates. */
  readonly overlap: string | null;
}

export function SeriesPreview({ name, time, repeat, overlap, dates, skipped }: SeriesPreviewProps) {
  // Taken by position, so the dates must come in ascending order for the range to be right. An
  // empty list gives undefined twice and the range is left out; a single date stands at both ends.
  const [first, last] = [dates[0], dates.at(-1)];
  return (
    <div ref={showFromTop} className="stack" data-testid="session-series-preview">
      <h3>Создать серию тренировок?</h3>
      <Card variant="muted">
        <p>
          <b>{name}</b> · {repeatRuleText(repeat)} · {time}
        </p>
        {first && last && (
          <p className="muted">
            {formatDayMonth(first)} — {formatDayMonth(last)}
          </p>
        )}
        <p className="muted">Итого: {formatTrainingCount(dates.length)}</p>
      </Card>
      {dates.length === 0 ? (
        <Callout tone="danger">Все даты конфликтуют с существующими записями. Измените параметры.</Callout>
      ) : (
        <div className="row row--wrap">
          {dates.slice(0, DATES_NAMED).map((date) => (
            <Chip key={date} size="sm">
              {formatDayMonth(date)}
            </Chip>
          ))}
          {dates.length > DATES_NAMED && <span className="small muted">...и ещё {dates.length - DATES_NAMED}</span>}
        </div>
      )}
      {skipped.length > 0 && (
        <Callout tone="warning">
          {countWithPlural(skipped.length, 'дата пропущена', 'даты пропущены', 'дат пропущено')} — конфликт с
          существующей записью: {formatDayList(skipped)}
        </Callout>
      )}
      {overlap && (
        <Callout tone="warning" testId="session-series-overlap">
          {overlap}
        </Callout>
      )}
    </div>
  );
}

/** The step before was left by a button at the very end of the dialog. */
function showFromTop(preview: HTMLElement | null): void {
  // As a ref callback it runs when the preview is mounted, and with null when it goes, which the
  // optional chaining lets pass. It stands outside the component so that its identity stays the
  // same; a function made in each render would be called again each time and throw the coach back
  // to the top.
  preview?.closest('[role="dialog"]')?.scrollTo({ top: 0 });
}
