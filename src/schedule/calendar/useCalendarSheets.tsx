/*
 * Connects the calendar grid with the sheets and dialogs that open over it. The grid calls addAt,
 * tapItem and dropItem; each passes the item or moment on to a sheet or to one of the dialog
 * hooks, and the caller renders the returned sheets once. What the coach picks in one sheet leads
 * to the next: a free time opens the client choice, and that opens the session form, an event or
 * an own workout, all with the same moment. Sessions are looked up in the state again before they
 * are acted on or moved.
 */
import type { ReactNode } from 'react';
import { partnerItemToast } from '@/model/partner/partnerSchedule';
import type { Session } from '@/model/records/session';
import type { TimeOfDay } from '@/model/records/values';
import type { CalendarItem } from '@/model/schedule/calendar/calendarItems';
import type { Moment } from '@/model/sessions/sessionOrder';
import { findById } from '@/model/slices/listEdits';
import { useCoachWorkoutDialogs } from '@/schedule/coachWorkouts/useCoachWorkoutDialogs';
import { useCoachEventDialogs } from '@/schedule/events/useCoachEventDialogs';
import { type SessionAction, SessionDetailsSheet } from '@/schedule/session/SessionDetailsSheet';
import { SessionFormDialog, type SessionFormRequest } from '@/schedule/session/SessionFormDialog';
import { useSessionQuestions } from '@/schedule/session/useSessionQuestions';
import { useSessionSaveAndCancel } from '@/schedule/session/useSessionSaveAndCancel';
import { useSessionWorkout } from '@/schedule/session/useSessionWorkout';
import { useGetAppState } from '@/state/store/storeHooks';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useToast } from '@/ui/notices/ToastProvider';
import { PickClientSheet } from './PickClientSheet';

/**
 * Imported dynamically, so the chat's code is not among this module's static imports.
 */
const CoachWorkoutChat = lazySheet(async () => (await import('@/chat/coach/CoachWorkoutChat')).CoachWorkoutChat);

interface CalendarSheets {
  /** The time for which the coach is choosing a client. */
  readonly pickedTime: TimeOfDay | undefined;
  addAt(start: Moment): void;
  tapItem(item: CalendarItem): void;
  /**
   * The grid already shows the item at its new place when this is called, so undo has to run
   * wherever the move does not go through.
   */
  dropItem(item: CalendarItem, to: Moment, undo: () => void): void;
  readonly sheets: ReactNode;
}

/** All that opens over the calendar, and which touch of the grid opens it. */
export function useCalendarSheets(partnerName: string | undefined): CalendarSheets {
  // Gives the state at the moment of a call, without rendering the calendar for each change.
  const getState = useGetAppState();
  const { showToast } = useToast();
  const pick = useRecordSheet<Moment>();
  const details = useRecordSheet<Session>();
  const chat = useRecordSheet<string>();
  const form = useRecordSheet<SessionFormRequest>();
  const questions = useSessionQuestions();
  const cancelling = useSessionSaveAndCancel();
  const workout = useSessionWorkout();
  const events = useCoachEventDialogs(partnerName);
  const own = useCoachWorkoutDialogs();

  function act(action: SessionAction, id: string) {
    // The details sheet holds the session as it was when tapped. Acting on the record found by id
    // uses its present values, and one that is gone is left alone.
    const session = findById(getState().sessions, id);
    if (!session) return;
    switch (action) {
      case 'start':
        return workout.start(id);
      case 'editWorkout':
        return workout.editSets(id);
      case 'chat':
        return chat.show(id);
      case 'edit':
        return form.show({ session });
      case 'cancel':
        return cancelling.cancel(session);
      case 'restore':
        return questions.askRestore(session);
      case 'delete':
        // A session that belongs to a recurring group gets its own question, as its deletion can
        // concern the series.
        return session.recurrenceGroupId ? questions.askDeleteInSeries(session) : questions.askDelete(session);
    }
  }

  function tapItem(item: CalendarItem) {
    switch (item.kind) {
      case 'partner':
        // A partner's item opens no sheet, only a message, and dropItem puts it straight back.
        return showToast(partnerItemToast(item.partnerItem, partnerName ?? '', item.timeLabel));
      case 'event':
        return events.open(item.id);
      case 'own':
        return own.open(item.id);
      case 'session':
        return details.show(item.session);
    }
  }

  function dropItem(item: CalendarItem, to: Moment, undo: () => void) {
    switch (item.kind) {
      case 'partner':
        return undo();
      case 'event':
        // The question gets undo along with the target, since it is the one to learn whether the
        // move is refused.
        return events.askMove(item.id, to, undo);
      case 'own':
        // Only its form checks that the new time is free.
        undo();
        // Passing the id along with the new date and time ties the form to this workout. The block
        // is already back at its old place, so closing the form needs no further undo.
        return own.create({ id: item.id, ...to });
      case 'session': {
        const session = findById(getState().sessions, item.id);
        // With the session gone from the state there is nothing to ask about, and the block
        // returns at once.
        return session ? questions.askMove(session, to, undo) : undo();
      }
    }
  }

  // A record can outlast its sheet's open state, so the sheets are rendered by record and shown by
  // open. That is why pickedTime checks open as well.
  const [at, detailed] = [pick.record, details.record];
  // A request carries either a session to edit or a prefill for a new one. On a switch to an own
  // workout the date comes from whichever is there, but the time only from a prefill.
  const { session: edited, prefill } = form.record ?? {};
  return {
    pickedTime: pick.open ? at?.time : undefined,
    addAt: pick.show,
    tapItem,
    dropItem,
    sheets: (
      <>
        {detailed && (
          <SessionDetailsSheet
            open={details.open}
            session={detailed}
            onClose={details.close}
            onAction={(action) => act(action, detailed.id)}
          />
        )}
        {at && (
          <PickClientSheet
            open={pick.open}
            at={at}
            onClose={pick.close}
            onEvent={() => events.create(at)}
            onClient={(clientId) => form.show({ prefill: { clientId, ...at } })}
            onPersonal={() => own.create(at)}
          />
        )}
        <SessionFormDialog
          key={form.key}
          open={form.open}
          request={form.record}
          onClose={form.close}
          onSelectPersonal={() => own.create({ date: (edited ?? prefill)?.date, time: prefill?.time })}
        />
        <CoachWorkoutChat open={chat.open} sessionId={chat.record} onClose={chat.close} />
        {events.dialogs}
        {workout.flow}
        {questions.dialogs}
        {cancelling.dialog}
        {own.dialogs}
      </>
    ),
  };
}
