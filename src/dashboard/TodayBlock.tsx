import { useState } from 'react';
import { formatDayTitle } from '@/core/dates/dateTexts';
import { dayOwnWorkouts, daySessions, nextSessionOfDay } from '@/model/dashboard/dayAgenda';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { deleteSessionWarning } from '@/model/sessions/sessionStatus';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { SectionCard } from '@/ui/layout/SectionCard';
import { useToast } from '@/ui/notices/ToastProvider';
import { DashboardSessionRow, OwnWorkoutRow } from './DashboardSessionRow';
import './TodayBlock.css';

interface TodayBlockProps {
  readonly today: LocalDate;
  readonly onOpenClient: (clientId: string) => void;
}

export function TodayBlock({ today, onOpenClient }: TodayBlockProps) {
  const sessions = useAppSelector((state) => daySessions(state.sessions, today));
  const next = useAppSelector((state) => nextSessionOfDay(state.sessions, today));
  const ownWorkouts = useAppSelector((state) => dayOwnWorkouts(today, state.coachWorkouts));
  const { deleteSession } = useAppActions();
  const { showToast } = useToast();
  const [deleting, setDeleting] = useState<Session | null>(null);

  function confirmDelete() {
    if (!deleting) return;
    deleteSession(deleting.id);
    showToast('Тренировка удалена');
    setDeleting(null);
  }

  return (
    <SectionCard
      icon="calendar"
      title="Сегодня"
      note={formatDayTitle(today)}
      className="dashboard-today"
      testId="dashboard-today"
    >
      {sessions.length + ownWorkouts.length === 0 ? (
        <p className="dashboard-today__none muted">На сегодня тренировок не запланировано</p>
      ) : (
        <ul className="dashboard-today__list">
          {sessions.map((session) => (
            <DashboardSessionRow
              key={session.id}
              session={session}
              isNext={session === next}
              onOpenClient={onOpenClient}
              onDelete={setDeleting}
            />
          ))}
          {ownWorkouts.map((workout) => (
            <OwnWorkoutRow key={workout.id} workout={workout} />
          ))}
        </ul>
      )}
      <ConfirmModal
        open={deleting !== null}
        title="Удалить тренировку?"
        message={deleting ? deleteSessionWarning(deleting.status) : ''}
        variant="danger"
        onConfirm={confirmDelete}
        onCancel={() => setDeleting(null)}
      />
    </SectionCard>
  );
}
