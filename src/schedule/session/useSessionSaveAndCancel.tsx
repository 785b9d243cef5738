/*
 * Takes every change passed to `save` or `cancel` either straight into the store or into a sheet
 * that waits for an answer. `lateCancelPrompt` decides for `save`, while `cancel` asks in each
 * case. The waiting record drives `dialog`, whose answer comes back through `resolve`, which
 * stores the session or keeps the question open. The caller has to render `dialog`, or an asked
 * session stays unstored.
 */
import type { ReactNode } from 'react';
import { payingPackage } from '@/model/money/charges/sessionPackage';
import type { Session } from '@/model/records/session';
import { type LateCancelPrompt, lateCancelPrompt } from '@/model/schedule/session/lateCancelPrompt';
import { findById } from '@/model/slices/listEdits';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useToast } from '@/ui/notices/ToastProvider';
import { LateCancelDialog } from './LateCancelDialog';
import { useAskedSession } from './useAskedSession';

interface SessionSaveAndCancel {
  /** "asked": a late cancellation, which waits for the coach's answer. "rejected": a toast has said why. */
  save(session: Session): 'saved' | 'asked' | 'rejected';
  /** Stores nothing before the coach has confirmed. */
  cancel(session: Session): void;
  readonly dialog: ReactNode;
}

/** The way of every changed session into the document, so that no late cancellation passes unasked. */
export function useSessionSaveAndCancel(): SessionSaveAndCancel {
  const { updateSession } = useAppActions();
  const getState = useGetAppState();
  const { showToast } = useToast();
  const pending = useRecordSheet<{ asked: Session; session: Session; prompt: LateCancelPrompt | null }>();
  const newestOf = useAskedSession();

  function save(session: Session) {
    const prompt = lateCancelPrompt(session, getState(), new Date());
    if (prompt) {
      // `asked` is the session as the store holds it now, or the edited one if the store has none
      // with this id. `resolve` checks it again before storing, since the sheet can stay open for
      // a while.
      pending.show({ asked: findById(getState().sessions, session.id) ?? session, session, prompt });
      return 'asked';
    }
    if (updateSession(session)) return 'saved';
    showToast('Выберите блок для списания в редактировании тренировки', 'error');
    return 'rejected';
  }

  function cancel(planned: Session) {
    const session: Session = { ...planned, status: 'cancelled' };
    // A null prompt still opens the sheet, with the plain confirmation in place of the late
    // cancellation question.
    pending.show({ asked: planned, session, prompt: lateCancelPrompt(session, getState(), new Date()) });
  }

  function resolve(lateCancelCharge?: boolean) {
    if (!pending.open || !pending.record) return;
    // Without a newest version for the asked session, the sheet closes and nothing is stored.
    if (!newestOf(pending.record.asked)) return pending.close();
    const { session } = pending.record;
    // A refused update leaves the sheet open, so the coach can still give another answer, such as
    // cancelling without a charge.
    if (!updateSession(session, { lateCancelCharge })) {
      const isPaused = payingPackage(session, getState())?.status === 'paused';
      showToast(
        isPaused
          ? 'Пакет на паузе. Возобновите его, чтобы списать занятие, или отмените без списания'
          : 'Блок изменился. Вернитесь к тренировке и выберите блок для списания',
        'error',
      );
      return;
    }
    showToast(lateCancelCharge ? 'Тренировка отменена, занятие списано' : 'Тренировка отменена');
    pending.close();
  }

  const dialog = pending.record?.prompt ? (
    <LateCancelDialog open={pending.open} prompt={pending.record.prompt} onAnswer={resolve} onBack={pending.close} />
  ) : (
    <ConfirmModal
      open={pending.open}
      variant="danger"
      title="Отменить тренировку?"
      message="Тренировка получит статус «Отменена». Занятие не спишется."
      confirmLabel="Отменить тренировку"
      cancelLabel="Не отменять"
      onConfirm={() => resolve()}
      onCancel={pending.close}
    />
  );
  return { save, cancel, dialog };
}
