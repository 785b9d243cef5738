/*
 * Draws the bar that switches the calendar between the coach's own schedule and the shared one
 * with the partner. The mode lives in the partner view passed in, and the bar itself remembers
 * only whether the sheet of common windows is open. In shared mode it adds the button for that
 * sheet and the partner's name, with a note when the schedule is a cached copy or did not load.
 */
import { useState } from 'react';
import { partnerCacheStamp } from '@/model/partner/partnerSchedule';
import type { LocalDate } from '@/model/records/values';
import type { Moment } from '@/model/sessions/sessionOrder';
import { Button } from '@/ui/controls/Button';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { BothFreeSheet } from './BothFreeSheet';
import type { PartnerView } from './usePartnerView';
import './PartnerBar.css';

interface PartnerBarProps {
  readonly partner: PartnerView;
  readonly date: LocalDate;
  readonly today: LocalDate;
  /**
   * Gets the start of a window once the sheet has been told to close.
   */
  readonly onPickWindow: (start: Moment) => void;
}

export function PartnerBar({ partner, date, today, onPickWindow }: PartnerBarProps) {
  // Kept outside the shared-mode block, as is the sheet, so the sheet stays mounted when the mode
  // changes.
  const [bothFreeOpen, setBothFreeOpen] = useState(false);
  const together = partner.mode === 'we';
  return (
    <div className="partner-bar">
      <SegmentedControl
        label="Чьё расписание"
        testId="cal2-we-toggle"
        value={partner.mode}
        options={[
          { value: 'me', label: 'Я', usage: 'tap:calendar.me-we' },
          { value: 'we', label: 'Мы', testId: 'cal2-we-both', usage: 'tap:calendar.me-we' },
        ]}
        onChange={partner.setMode}
      />
      {together && (
        <>
          <Button variant="secondary" data-testid="cal2-both-free" onClick={() => setBothFreeOpen(true)}>
            Оба свободны
          </Button>
          <p className="partner-bar__columns" data-testid="cal2-we-columns">
            <span className="partner-bar__swatch" />
            <span className="truncate" data-testid="cal2-partner-column-label">
              {partner.name}
              {scheduleNote(partner)}
            </span>
          </p>
        </>
      )}
      <BothFreeSheet
        open={bothFreeOpen}
        partner={partner}
        fromDate={date}
        today={today}
        onClose={() => setBothFreeOpen(false)}
        onPick={(start) => {
          // Closing comes first because picking a window does not close the sheet by itself, and
          // whatever the parent opens next should not compete with it.
          setBothFreeOpen(false);
          onPickWindow(start);
        }}
      />
    </div>
  );
}

/**
 * A cached schedule is noted with its stamp even if the latest load failed, because there is still
 * something to show. The failure text is left for the case with no schedule at all, and a fresh
 * schedule gets no note.
 */
function scheduleNote({ schedule, failed }: PartnerView): string {
  if (schedule?.fromCache) return ` · ${partnerCacheStamp(schedule.savedAt, new Date())}`;
  return failed && !schedule ? ' · не загрузилось' : '';
}
