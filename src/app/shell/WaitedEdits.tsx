/*
 * Reports overtaken edits in two ways: ordinary notices go out as toasts at once, while a double
 * booking or a reward used twice joins a queue of warnings. One effect fills the queue, another
 * waits for a moment when the coach is not at work and opens the dialog for the first warning.
 * Either answer removes that warning, and the next one waits for its own free moment.
 */
import { useEffect, useState } from 'react';
import { todayLocalDate } from '@/core/dates/localDate';
import type { OvertakenEdit } from '@/state/dataStore';
import { useGetAppState } from '@/state/store/storeHooks';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { isAtWork } from '@/ui/dialogs/leaveGuard';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { useToast } from '@/ui/notices/ToastProvider';
import { doubleRewards } from './doubleRewards';
import { doubleBooking, overtakenNotices } from './overtakenNotices';

interface WaitedEditsProps {
  readonly overtaken: readonly OvertakenEdit[];
}

interface Warning {
  readonly title: string;
  readonly text: string;
  readonly way: string;
  readonly onGo: () => void;
}

/** What was given away twice stays on the screen until the coach has read it, but never covers his work. */
export function WaitedEdits({ overtaken }: WaitedEditsProps) {
  const getState = useGetAppState();
  const { showToast } = useToast();
  const { onNavigateToCalendar, onNavigateToClient } = useCoachNavigation();
  // The head of the queue is the warning to show, undefined when the queue is empty; close()
  // leaves the rest.
  const [[warning, ...others], setWarnings] = useState<readonly Warning[]>([]);
  const [open, setOpen] = useState(false);

  useEffect(() => {
    // The state is read when the effect runs, not subscribed to, so later changes to it do not
    // tell the same edits again.
    const state = getState();
    for (const text of overtakenNotices(overtaken, state)) showToast(text, 'info');
    const found: Warning[] = [];
    const booking = doubleBooking(overtaken, state, todayLocalDate());
    if (booking) {
      const { text, first } = booking;
      const onGo = () => onNavigateToCalendar(first.date, first.time);
      found.push({ title: 'Время занято дважды', text, way: 'Открыть календарь', onGo });
    }
    for (const { text, clientId } of doubleRewards(overtaken, state)) {
      const onGo = () => onNavigateToClient(clientId);
      found.push({ title: 'Награда учтена дважды', text, way: 'Открыть карточку', onGo });
    }
    // Appends, since warnings from an earlier batch may still be unread.
    if (found.length > 0) setWarnings((waiting) => [...waiting, ...found]);
  }, [overtaken, getState, showToast, onNavigateToCalendar, onNavigateToClient]);

  useEffect(() => {
    if (!warning) return;
    // The timer goes on until the warning changes; opening a dialog that is already open has no
    // effect.
    const timer = setInterval(() => !isAtWork() && setOpen(true), 500);
    return () => clearInterval(timer);
  }, [warning]);

  // React applies both updates in one render, so the next warning does not flash up in the dialog
  // that is closing.
  function close() {
    setWarnings(others);
    setOpen(false);
  }

  return (
    <ConfirmModal
      open={open}
      title={warning?.title ?? ''}
      message={warning?.text ?? ''}
      cancelLabel="Понятно"
      confirmLabel={warning?.way}
      onCancel={close}
      onConfirm={() => {
        close();
        // `warning` is still the one from this render, although close() has just taken it off the
        // queue.
        warning?.onGo();
      }}
    />
  );
}
