/*
 * Supplies the look of one calendar item in two parts: class names for the element that the grid
 * owns, and the content drawn inside it. Both depend on the item's kind, with training sessions
 * also marked by status and gender. As the outer element is not rendered here, CalendarItemContent
 * reaches up to it after each change of the label to give it a role and a name for screen readers.
 */
import { useLayoutEffect, useRef } from 'react';
import type { SessionStatus } from '@/model/records/session';
import { type CalendarItem, calendarItemLabel } from '@/model/schedule/calendar/calendarItems';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import './CalendarItemContent.css';

/**
 * Several statuses share a look: no_show is drawn as cancelled and solo as done. The Record type
 * makes a new status fail type checking until it is given a class.
 */
const ITEM_STATUS_CLASS: Readonly<Record<SessionStatus, string>> = {
  planned: 'planned',
  done: 'done',
  cancelled: 'cancelled',
  no_show: 'cancelled',
  solo: 'done',
};

const TEST_IDS = {
  session: 'cal2-session',
  own: 'cal2-personal',
  event: 'cal2-coach-event',
  partner: 'cal2-partner-event',
};

/** Of the grid's own element of the item. */
export function calendarItemClasses(item: CalendarItem): string[] {
  switch (item.kind) {
    case 'partner':
      return ['cal2-event--partner', `cal2-event--partner-${item.partnerItem.kind}`];
    case 'event':
      return ['cal2-event--coach-event'];
    case 'own':
      return [`cal2-event--${ITEM_STATUS_CLASS[item.session.status]}`, 'coach-workout-event'];
    case 'session':
      // flatMap drops a missing mark: a done session without a gender yields just
      // "cal2-event--done".
      return [ITEM_STATUS_CLASS[item.session.status], item.gender].flatMap((mark) =>
        mark ? `cal2-event--${mark}` : [],
      );
  }
}

export function CalendarItemContent({ item }: { readonly item: CalendarItem }) {
  const content = useRef<HTMLDivElement>(null);
  const label = calendarItemLabel(item);
  // Narrows the item to the two kinds that carry a session; for the others it is null and the
  // status, check, shared and repeat marks are skipped.
  const training = item.kind === 'session' || item.kind === 'own' ? item : null;

  // The element that takes the focus and the tap is the grid's, not ours.
  useLayoutEffect(() => {
    // Runs as a layout effect, when the content is already in the document but not yet painted.
    // Without an .fc-event ancestor nothing is set.
    const block = content.current?.closest('.fc-event');
    block?.setAttribute('role', 'button');
    block?.setAttribute('aria-label', label);
  }, [label]);

  // A length of 49 is marked short and 180 long, while 50 to 179 get neither class. The status
  // class here uses the raw status, so no_show stays distinct from cancelled, unlike on the outer
  // element.
  return (
    <div
      ref={content}
      className={classNames(
        'cal2-event-inner',
        `cal2-event-inner--${item.kind}`,
        training && `cal2-event-inner--${training.session.status}`,
        training?.gender && `cal2-event-inner--${training.gender}`,
        item.end - item.start < 50 && 'cal2-event-inner--short',
        item.end - item.start >= 180 && 'cal2-event-inner--long',
      )}
      data-testid={TEST_IDS[item.kind]}
    >
      <span className="cal2-event-inner__name truncate">{item.title}</span>{' '}
      <span className="cal2-event-inner__when">
        {item.timeLabel} {training && isHeldStatus(training.session.status) && <Icon name="check" size={14} />}
        {training?.shared && <span data-testid="cal2-event-shared">вдвоём</span>}
        {training?.session.recurrenceGroupId && (
          <span role="img" aria-label="Повторяющаяся тренировка" data-testid="cal2-recurring-icon">
            <Icon name="repeat" size={13} />
          </span>
        )}
      </span>
    </div>
  );
}
