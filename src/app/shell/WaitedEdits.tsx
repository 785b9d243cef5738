import { useEffect, useState } from 'react';
import { todayLocalDate } from '@/core/dates/localDate';
import type { OvertakenEdit } from '@/state/dataStore';
import { useGetAppState } from '@/state/store/storeHooks';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { isAtWork } from '@/ui/dialogs/leaveGuard';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { useToast } from '@/ui/notices/ToastProvider';
import { type DoubleBooking, doubleBooking, overtakenNotices } from './overtakenNotices';

interface WaitedEditsProps {
  readonly overtaken: readonly OvertakenEdit[];
}

/** An hour that was given away twice stays on the screen until the coach has read it, but never covers his work. */
export function WaitedEdits({ overtaken }: WaitedEditsProps) {
  const getState = useGetAppState();
  const { showToast } = useToast();
  const { onNavigateToCalendar } = useCoachNavigation();
  const [clash, setClash] = useState<DoubleBooking | null>(null);
  const [open, setOpen] = useState(false);

  useEffect(() => {
    for (const text of overtakenNotices(overtaken, getState())) showToast(text, 'info');
    const found = doubleBooking(overtaken, getState(), todayLocalDate());
    if (found) setClash(found);
  }, [overtaken, getState, showToast]);

  useEffect(() => {
    if (!clash) return;
    const timer = setInterval(() => !isAtWork() && setOpen(true), 500);
    return () => clearInterval(timer);
  }, [clash]);

  function close() {
    setClash(null);
    setOpen(false);
  }

  return (
    <ConfirmModal
      open={open}
      title="Время занято дважды"
      message={clash?.text ?? ''}
      cancelLabel="Понятно"
      confirmLabel="Открыть календарь"
      onCancel={close}
      onConfirm={() => {
        close();
        onNavigateToCalendar(clash?.first.date, clash?.first.time);
      }}
    />
  );
}
