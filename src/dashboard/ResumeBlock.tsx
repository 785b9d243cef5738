/*
 * Lists today's sessions that were started but not finished, each with a button to go back to it.
 * The block takes its slices in one read, derives the list on each render and keeps no state.
 */
import { inProgressSessionsToday, nextSessionOfDay } from '@/model/dashboard/dayAgenda';
import type { LocalDate } from '@/model/records/values';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Callout } from '@/ui/notices/Callout';

/**
 * The first three are passed on to `inProgressSessionsToday` as part of `books`, though this code
 * doesn't name them all; `clients` supplies the names.
 */
const SLICES = ['sessions', 'workoutSets', 'activeWorkoutSessionId', 'clients'] as const;

interface ResumeBlockProps {
  readonly today: LocalDate;
  readonly onOpenWorkout: (sessionId: string) => void;
}

/** Workouts that were begun and left; the next session says so on its own card. */
export function ResumeBlock({ today, onOpenWorkout }: ResumeBlockProps) {
  const books = useAppSlices(SLICES);
  const next = nextSessionOfDay(books.sessions, today);
  // Both helpers get the same `books.sessions`, so the next session can be excluded by identity.
  // With two sessions begun, one of them next, a single row remains; with just the next one begun,
  // the block is empty.
  const begun = inProgressSessionsToday(books, today).filter((session) => session !== next);
  if (begun.length === 0) return null;
  return (
    <div className="stack stack--tight">
      {begun.map(({ id, clientId, time }) => (
        <Callout
          key={id}
          tone="warning"
          icon="play"
          testId={`resume-row-${id}`}
          action={
            <Button
              variant="secondary"
              size="sm"
              data-testid="resume-workout-btn"
              data-usage="tap:dashboard.resume-workout"
              onClick={() => onOpenWorkout(id)}
            >
              Продолжить →
            </Button>
          }
        >
          <b>Тренировка в процессе</b>
          <p className="small muted">
            {byId(books.clients).get(clientId)?.name ?? 'Клиент'} · {time}
          </p>
        </Callout>
      ))}
    </div>
  );
}
