import { createElement, type VNode } from '@fullcalendar/core/preact';
import type { SessionStatus } from '@/model/records/session';
import type { CalendarItem } from '@/model/schedule/calendar/calendarItems';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { classNames } from '@/ui/classNames';
import { type IconName, iconSet, iconTokens } from '@/ui/icons/iconSet';
import './itemContent.css';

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
      return [ITEM_STATUS_CLASS[item.session.status], item.gender].flatMap((mark) =>
        mark ? `cal2-event--${mark}` : [],
      );
  }
}

/**
 * Made of the grid's own elements. React's would cost each block a portal with all its listeners, and after every day
 * the grid would measure and draw itself a second time.
 */
export function calendarItemContent(item: CalendarItem): VNode {
  const training = item.kind === 'session' || item.kind === 'own' ? item : null;
  const marks = [
    training && isHeldStatus(training.session.status) && icon('check', 14),
    training?.shared && createElement('span', { key: 'shared', 'data-testid': 'cal2-event-shared' }, 'вдвоём'),
    training?.session.recurrenceGroupId &&
      createElement(
        'span',
        { role: 'img', 'aria-label': 'Повторяющаяся тренировка', 'data-testid': 'cal2-recurring-icon' },
        icon('repeat', 13),
      ),
  ];
  return createElement(
    'div',
    {
      class: classNames(
        'cal2-event-inner',
        `cal2-event-inner--${item.kind}`,
        training && `cal2-event-inner--${training.session.status}`,
        training?.gender && `cal2-event-inner--${training.gender}`,
        item.end - item.start < 50 && 'cal2-event-inner--short',
        item.end - item.start >= 180 && 'cal2-event-inner--long',
      ),
      'data-testid': TEST_IDS[item.kind],
    },
    createElement('span', { class: 'cal2-event-inner__name truncate' }, wordsOf(item.title)),
    ' ',
    createElement('span', { class: 'cal2-event-inner__when' }, item.timeLabel, ' ', marks),
  );
}

/** Each word an element, so that one too long for its line ends in dots and does not break. */
function wordsOf(title: string) {
  return title.split(' ').flatMap((word, index) => [index > 0 && ' ', createElement('span', {}, word)]);
}

/** `Icon`, as the grid draws it. */
function icon(name: IconName, size: number): VNode {
  return createElement(
    'svg',
    {
      class: 'icon',
      width: size,
      height: size,
      viewBox: iconTokens.viewBox,
      fill: 'none',
      stroke: 'currentColor',
      'stroke-width': iconTokens.strokeWidth,
      'stroke-linecap': iconTokens.linecap,
      'stroke-linejoin': iconTokens.linejoin,
      'aria-hidden': 'true',
    },
    createElement('path', { d: iconSet[name].path }),
  );
}
