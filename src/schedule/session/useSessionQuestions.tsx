/*
 * Asks the coach to confirm restoring, deleting or moving a session, and carries out the answer. A
 * question is built from the state at the time of asking, but the record may change while the
 * dialog is open. So each confirmed action first goes through `newestOf`, which returns the
 * current record or shows an error and stops it. Plain questions share one confirm dialog,
 * deletion within a series has its own modal, and the caller must render `dialogs` for either to
 * appear.
 */
import type { ReactNode } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { syncPairPartnerSession } from '@/model/money/sharing/pairSessions';
import { withSharedEvents } from '@/model/partner/partnerSchedule';
import type { Session } from '@/model/records/session';
import { sessionTitle } from '@/model/schedule/calendar/calendarItems';
import { overlapWarning } from '@/model/schedule/overlaps/overlapWarning';
import { restoreSessionMessage } from '@/model/schedule/session/lateCancelPrompt';
import { sessionsFromHere } from '@/model/schedule/session/sessionSeries';
import { takenTimeText } from '@/model/schedule/session/takenTimeText';
import { deleteSessionWarning } from '@/model/sessions/deleteSessionWarning';
import type { Moment } from '@/model/sessions/sessionOrder';
import { isHeldStatus } from '@/model/sessions/sessionStatus';
import { byId } from '@/model/slices/sliceIndex';
import { workDone } from '@/model/workouts/session/sessionSets';
import { usePartnerApi } from '@/persistence/services/usePartnerApi';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useToast } from '@/ui/notices/ToastProvider';
import { useAskedSession } from './useAskedSession';

/**
 * Worked out once when the question is shown. The counts and the warning don't follow later
 * changes of the state.
 */
interface SeriesQuestion {
  readonly session: Session;
  readonly warning: string;
  /** Of the later ones of its series. */
  readonly laterHeld: number;
  /** Of a pair, the later ones go for both. */
  readonly takesPartners: boolean;
}

interface SessionQuestions {
  askRestore(session: Session): void;
  askDelete(session: Session): void;
  /** For a member of a series: it alone, or the later ones too. */
  askDeleteInSeries(session: Session): void;
  /**
   * The caller may already show the session at its new place; `undo` puts it back when the move is
   * refused, cancelled or fails to save.
   */
  askMove(session: Session, to: Moment, undo: () => void): void;
  readonly dialogs: ReactNode;
}

/** What is done to a session only after the coach has confirmed it. */
export function useSessionQuestions(): SessionQuestions {
  const { updateSession, deleteSession, deleteRecurringSessions } = useAppActions();
  const getState = useGetAppState();
  const partner = usePartnerApi();
  const { showToast } = useToast();
  const { ask, dialog } = useConfirm();
  const inSeries = useRecordSheet<SeriesQuestion>();
  const newestOf = useAskedSession();

  // Lays the new fields over the newest record, not over the one asked about, so that other edits
  // made meanwhile, such as a comment, aren't overwritten. Returns false both when the record is
  // no longer the same and when the update is refused; the coach has been told in either case.
  function change(asked: Session, fields: Partial<Session>, doneText: string): boolean {
    const session = newestOf(asked);
    if (!session) return false;
    const changed = updateSession({ ...session, ...fields });
    if (changed) showToast(doneText);
    else showToast('Выберите блок для списания в редактировании тренировки', 'error');
    return changed;
  }

  // Used by the plain question and by the series modal, so both refuse a session that has changed
  // since it was asked about.
  function deleteOne(session: Session) {
    if (!newestOf(session)) return;
    deleteSession(session.id);
    showToast('Тренировка удалена');
  }

  // The ids are gathered anew at the answer, so the number in the toast is that of the sessions
  // passed for deletion now, even if the series changed while the modal was open.
  function deleteFromHere(session: Session) {
    if (!newestOf(session)) return;
    const ids = sessionsFromHere(session, getState());
    deleteRecurringSessions(ids);
    showToast(`Удалено тренировок: ${ids.length}`);
  }

  // Reads the state and the partner's schedule when called, not when rendered, so a question warns
  // about the current diary.
  const overlapOf = (session: Session) =>
    overlapWarning([session], withSharedEvents(getState(), partner?.lastKnownSchedule() ?? []));

  // Makes a click handler for one of the two ways to delete. The modal closes whether or not the
  // deletion went through, as a refusal is told in a toast.
  const answerWith = (remove: (session: Session) => void) => () => {
    if (inSeries.open && inSeries.record) remove(inSeries.record.session);
    inSeries.close();
  };

  return {
    askRestore: (session) =>
      ask({
        title: 'Вернуть тренировку?',
        message: restoreSessionMessage(session, getState()),
        warning: overlapOf({ ...session, status: 'planned' }),
        confirmLabel: 'Вернуть',
        // The overlap above is checked with the same `planned` status that is saved here, so the
        // warning is about the session as it will stand once restored.
        onConfirm: () => change(session, { status: 'planned' }, 'Тренировка возвращена в работу'),
      }),
    askDelete: (session) =>
      ask({
        variant: 'danger',
        title: 'Удалить тренировку?',
        message: deleteSessionWarning(session, getState()),
        onConfirm: () => deleteOne(session),
      }),
    // Shows the modal rather than deleting anything. Its figures cover the later sessions only,
    // while the warning is about the asked one.
    askDeleteInSeries(session) {
      const state = getState();
      // The session itself is taken out, or it would count among the later ones. If a series goes
      // on with 5 more, of which 2 are held and 1 planned one has sets recorded, `laterHeld` is 3.
      const later = new Set(sessionsFromHere(session, state).filter((id) => id !== session.id));
      const following = state.sessions.filter(({ id }) => later.has(id));
      // Recorded sets count as work done even when the status was never changed, since deleting
      // would take them too.
      const hasSets = ({ id }: Session) => workDone(state.workoutSets, id).sets > 0;
      inSeries.show({
        session,
        warning: deleteSessionWarning(session, state),
        laterHeld: following.filter((one) => isHeldStatus(one.status) || hasSets(one)).length,
        takesPartners: following.some(({ clientId }) => clientId !== session.clientId),
      });
    },
    // A taken time ends the move at once, without a question; an overlap only adds a warning to
    // it. From there each way out but a successful change leads to `undo`.
    askMove(session, to, undo) {
      const state = getState();
      // Compared with the old record below, and also used for the overlap warning; what gets saved
      // is `to` laid over the newest record.
      const moved = { ...session, ...to };
      const takenText = takenTimeText(moved, session, state);
      if (takenText) {
        undo();
        showToast(takenText, 'error');
        return;
      }
      // Here `partner` is the session of the other one in a pair, not the partner service of the
      // outer scope. When there is one, both names stand in the message, so the coach sees that
      // the move concerns two people.
      const partner = syncPairPartnerSession(session, moved, state);
      const names = (partner ? [session, partner] : [session]).map((one) => sessionTitle(one, byId(state.clients)));
      ask({
        title: 'Перенести тренировку?',
        message: `${names.join(', ')}: ${formatDayMonth(to.date)}, ${session.time} → ${to.time}`,
        warning: overlapOf(moved),
        confirmLabel: 'Перенести',
        // `change` gives false when nothing was saved, and only then does `undo` run. Moving from
        // 10:00 to 11:30 asks with «10:00 → 11:30» and, once saved, reports «Перенесено на 11:30».
        onConfirm: () => change(session, to, `Перенесено на ${to.time}`) || undo(),
        onCancel: undo,
      });
    },
    dialogs: (
      <>
        {dialog}
        <Modal open={inSeries.open} title="Удалить повторяющуюся тренировку?" onClose={inSeries.close}>
          <div className="stack">
            <p className="muted">Эта тренировка входит в серию повторений. {inSeries.record?.warning}</p>
            {!!inSeries.record?.laterHeld && (
              <p className="error-text">
                Из последующих уже проведено: {inSeries.record.laterHeld}. Их записи тоже будут удалены.
              </p>
            )}
            {inSeries.record?.takesPartners && (
              <p className="error-text">«Эту и все последующие» удалит их и у второго участника пары.</p>
            )}
            <div className="stack stack--tight">
              <Button
                variant="danger"
                size="lg"
                data-testid="cal2-recurring-delete-only-this"
                onClick={answerWith(deleteOne)}
              >
                Только эту
              </Button>
              <Button
                variant="danger"
                size="lg"
                data-testid="cal2-recurring-delete-this-and-following"
                onClick={answerWith(deleteFromHere)}
              >
                Эту и все последующие
              </Button>
              <Button variant="ghost" size="lg" data-testid="cal2-recurring-delete-cancel" onClick={inSeries.close}>
                Отмена
              </Button>
            </div>
          </div>
        </Modal>
      </>
    ),
  };
}
