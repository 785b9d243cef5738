import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import type { ClientWorkout } from '@/model/records/clientWorkout';
import { clientWorkoutBadge, programDayLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { summarizeClientWorkout } from '@/model/workouts/client/clientWorkoutTexts';
import { useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { useCardWorkouts } from './CardWorkouts';

interface OwnWorkoutRowProps {
  readonly workout: ClientWorkout;
  readonly notePrefix?: string;
  readonly testId: string;
}

export function OwnWorkoutRow({ workout, notePrefix = '', testId }: OwnWorkoutRowProps) {
  const { openOwn } = useCardWorkouts();
  const name =
    useAppSelector((state) => programDayLabel(workout, state.programs)) ?? summarizeClientWorkout(workout).title;
  const today = useToday();
  const { label, variant } = clientWorkoutBadge(workout, today);
  return (
    <ListRow
      trailing={
        <Badge size="sm" variant={variant}>
          {label}
        </Badge>
      }
      data-testid={testId}
      onClick={() => openOwn(workout)}
    >
      <RowText title={formatPastDate(workout.date, today)} note={notePrefix + name} />
    </ListRow>
  );
}
