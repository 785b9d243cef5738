/*
 * Gives a calendar its ways to create, open and move the coach's events, along with the dialogs
 * they need. Creating and opening fill one sheet, whose record tells by its stored event whether a
 * submit adds or replaces. Deleting and moving first ask through a shared confirmation and act on
 * the store only when it is accepted. Each change ends in a toast, and the returned dialogs must
 * be rendered for any of this to be seen.
 */
import type { ReactNode } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { createId } from '@/core/ids/createId';
import type { CoachEvent } from '@/model/records/schedule';
import type { LocalDate } from '@/model/records/values';
import {
  type CoachEventValues,
  eventDeleteMessage,
  eventMoveMessage,
  eventOverlapsPlannedSession,
  eventsOnDates,
} from '@/model/schedule/calendar/coachEvents';
import { seriesFromHere } from '@/model/schedule/repeatSettings';
import { compareByDateTime, type Moment } from '@/model/sessions/sessionOrder';
import { findById } from '@/model/slices/listEdits';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useToast } from '@/ui/notices/ToastProvider';
import { CoachEventForm } from './CoachEventForm';

const OVERLAP_WARNING =
  'На это время уже запланирована тренировка. Она останется на месте. Перенесите мероприятие на свободное время или подтвердите пересечение.';

interface CoachEventDialogs {
  create(at: Moment): void;
  open(id: string): void;
  /**
   * Calls undo whenever the move doesn't go through, so the caller can put the event back where it
   * was.
   */
  askMove(id: string, to: Moment, undo: () => void): void;
  readonly dialogs: ReactNode;
}

export function useCoachEventDialogs(partnerName: string | undefined): CoachEventDialogs {
  const { saveCoachEvent, removeCoachEvent } = useAppActions();
  const getState = useGetAppState();
  const { showToast } = useToast();
  const { ask, dialog } = useConfirm();
  const form = useRecordSheet<{ initial: CoachEventValues; stored?: CoachEvent }>();
  const stored = form.record?.stored;
  // Ids from this event onwards. The button for deleting a series needs at least two, since one
  // alone is covered by the plain delete.
  const seriesIds = stored ? seriesFromHere(stored, getState().coachEvents) : [];
  const find = (id: string) => findById(getState().coachEvents, id);

  function submit(values: CoachEventValues, dates: readonly LocalDate[]) {
    // Drops a submit that comes after the form has closed, such as a second tap, which would add a
    // new event twice.
    if (!form.open) return;
    const events = eventsOnDates(values, dates, createId);
    // The stored id is put back so that an edit replaces its event. The form offers no repeat for
    // a stored event, so this id isn't spread over a series.
    for (const event of events) saveCoachEvent(stored ? { ...event, id: stored.id } : event);
    if (events.length > 1) showToast(`Добавлено мероприятий: ${events.length}`);
    else showToast(stored ? 'Мероприятие обновлено' : 'Мероприятие добавлено');
    form.close();
  }

  // With a series, the ids on the list are removed, and the same list gives the number in the
  // question and in the toast. Without one, only the event itself goes.
  function askDelete(event: CoachEvent, series?: readonly string[]) {
    ask({
      variant: 'danger',
      title: series ? 'Удалить это и следующие?' : 'Удалить мероприятие?',
      message: eventDeleteMessage(event, series?.length),
      onConfirm() {
        for (const id of series ?? [event.id]) removeCoachEvent(id);
        showToast(series ? `Удалено мероприятий: ${series.length}` : 'Мероприятие удалено');
        // Closes the form under the question too, as its event no longer exists. If the question
        // is declined, the form stays open.
        form.close();
      },
    });
  }

  // Runs after the confirmation, during which the event may have changed. One asked about at 10:00
  // that now stands at 11:00, or has another length, is not moved; a new title alone doesn't stop
  // it.
  function move(dropped: CoachEvent, to: Moment, undo: () => void) {
    const event = find(dropped.id);
    if (!event || compareByDateTime(event, dropped) !== 0 || event.durationMin !== dropped.durationMin) {
      undo();
      showToast('Мероприятие изменилось. Откройте его в календаре и повторите перенос', 'error');
      return;
    }
    // Built on the copy just read, so an edit made during the question, such as a new title, is
    // kept.
    saveCoachEvent({ ...event, ...to });
    showToast(`Мероприятие перенесено на ${formatDayMonth(to.date)}, ${to.time}`);
  }

  return {
    // A new event starts without a title and with a length of 60 minutes.
    create: ({ date, time }) => form.show({ initial: { title: '', date, time, durationMin: 60 } }),
    open(id) {
      const event = find(id);
      if (event) form.show({ initial: event, stored: event });
    },
    askMove(id, to, undo) {
      const event = find(id);
      // With the event gone there is nothing to ask, but the caller still has a move to take back.
      if (!event) return undo();
      ask({
        title: 'Перенести мероприятие?',
        message: eventMoveMessage(event, to),
        warning: eventOverlapsPlannedSession(event, to, getState().sessions) ? OVERLAP_WARNING : null,
        confirmLabel: 'Перенести',
        onConfirm: () => move(event, to, undo),
        onCancel: undo,
      });
    },
    dialogs: (
      <>
        <Modal
          open={form.open}
          title={stored ? 'Мероприятие' : 'Новое мероприятие'}
          closeOnBackdrop={false}
          onClose={form.close}
        >
          {form.record && (
            <CoachEventForm
              key={form.key}
              initial={form.record.initial}
              partnerName={partnerName}
              onSubmit={submit}
              onCancel={form.close}
              onDelete={stored && (() => askDelete(stored))}
              onDeleteSeries={stored && seriesIds.length > 1 ? () => askDelete(stored, seriesIds) : undefined}
            />
          )}
        </Modal>
        {dialog}
      </>
    ),
  };
}
