/*
 * Shows the time windows in which both the coach and the partner are free, and reports the start
 * of the one that is tapped. The partner's working hours are fetched here each time the sheet
 * opens, while the schedule arrives ready or failed with the partner prop. The windows wait until
 * both have either come or failed, and a warning tells which half is missing. The list is then
 * worked out from the partner's week, the store and the current minute.
 */
import { useEffect, useState } from 'react';
import { toLocalTimeString } from '@/core/dates/timeOfDay';
import { useMinute } from '@/core/dates/useClock';
import { bothFreeWindows } from '@/model/partner/bothFreeWindows';
import type { PartnerHours } from '@/model/records/partner';
import type { LocalDate } from '@/model/records/values';
import { shortDayLabel } from '@/model/schedule/calendar/calendarDays';
import type { Moment } from '@/model/sessions/sessionOrder';
import { NONE } from '@/model/slices/sliceIndex';
import { useAppState } from '@/state/store/storeHooks';
import { Chip } from '@/ui/controls/Chip';
import { ListRow } from '@/ui/controls/ListRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { Callout } from '@/ui/notices/Callout';
import type { PartnerView } from './usePartnerView';

interface WindowsProps {
  readonly partner: PartnerView;
  /**
   * First day of the search, handed on to bothFreeWindows.
   */
  readonly fromDate: LocalDate;
  readonly today: LocalDate;
  /**
   * Receives the date and the start of the window. The end is shown on the chip but not passed on.
   */
  readonly onPick: (start: Moment) => void;
}

interface BothFreeSheetProps extends WindowsProps {
  readonly open: boolean;
  readonly onClose: () => void;
}

/**
 * Everything except open and onClose is collected in windows and spread onto the inner list
 * unchanged.
 */
export function BothFreeSheet({ open, onClose, ...windows }: BothFreeSheetProps) {
  const { api, schedule, failed: scheduleFailed } = windows.partner;
  // Undefined means that no answer has come yet, which is different from an empty list of hours.
  // The last answer outlives closing the sheet, so reopening can show windows at once while fresh
  // hours load.
  const [hours, setHours] = useState<readonly PartnerHours[]>();
  const [hoursFailed, setHoursFailed] = useState(false);

  useEffect(() => {
    // Nothing is fetched for a closed sheet. Since open is a dependency, each opening asks again.
    if (!open) return;
    // Belongs to this one run of the effect. The cleanup lowers it when the sheet closes or the
    // api changes, so a late answer cannot overwrite the state of a newer request.
    let wanted = true;
    api.hours().then(
      (answer) => {
        if (!wanted) return;
        setHours(answer);
        setHoursFailed(false);
      },
      () => wanted && setHoursFailed(true),
    );
    return () => {
      wanted = false;
    };
  }, [open, api]);

  // Without his schedule the partner would seem free all week.
  const ready = (hours || hoursFailed) && (schedule || scheduleFailed);
  return (
    <BottomSheet open={open} title="Оба свободны" onClose={onClose}>
      <div className="stack" data-testid="both-free-sheet">
        <p className="small muted">
          Окна, где нет тренировок ни у вас, ни у партнёра, — в рабочих часах обоих. Нажмите окно, чтобы записать
          клиента или поставить «недоступно» обоим.
        </p>
        {hoursFailed && (
          <Callout tone="warning" testId="both-free-hours-failed">
            Рабочие часы партнёра не загрузились — окна по вашим часам.
          </Callout>
        )}
        {scheduleFailed && !schedule && (
          <Callout tone="warning">Расписание партнёра не загрузилось — его занятое время не учтено.</Callout>
        )}
        {ready ? <Windows {...windows} hours={hours ?? NONE} /> : <p role="status">Загружаю…</p>}
      </div>
    </BottomSheet>
  );
}

/**
 * Kept apart from the sheet so that its hooks and the search for windows run only once the data is
 * ready. Days without a common window keep their row and say so.
 */
function Windows({
  partner,
  hours,
  fromDate,
  today,
  onPick,
}: WindowsProps & { readonly hours: readonly PartnerHours[] }) {
  // A schedule that failed to load counts as having no items. The windows then ignore the
  // partner's busy time, which the warning above the list admits.
  const week = { hours, items: partner.schedule?.items ?? NONE };
  // The time comes from the minute clock, so an open sheet does not keep working with the moment
  // at which it was opened.
  const now = { date: today, time: toLocalTimeString(useMinute()) };
  const days = bothFreeWindows(fromDate, useAppState(), week, now);
  return (
    <div>
      {days.map(({ date, windows }) => (
        <ListRow key={date} data-testid={`both-free-day-${date}`}>
          <div className="stack stack--tight">
            <b>
              {shortDayLabel(date)}
              {date === today && ' · сегодня'}
            </b>
            <div className="row row--wrap">
              {windows.length === 0 && <span className="small muted">общих окон нет</span>}
              {windows.map(({ start, end }) => (
                <Chip
                  key={start}
                  variant="success"
                  data-testid="both-free-window"
                  onClick={() => onPick({ date, time: start })}
                >
                  {start}–{end}
                </Chip>
              ))}
            </div>
          </div>
        </ListRow>
      ))}
    </div>
  );
}
