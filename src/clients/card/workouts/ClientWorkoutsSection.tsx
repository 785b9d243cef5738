import { useState } from 'react';
import { CardSection } from '@/clients/card/CardSection';
import type { Client } from '@/model/records/client';
import { useAppActions } from '@/state/store/storeHooks';
import { IconButton } from '@/ui/controls/IconButton';
import { ListRow } from '@/ui/controls/ListRow';
import { Icon } from '@/ui/icons/Icon';
import { LoadFailure } from '@/ui/notices/LoadFailure';
import { useCardWorkouts } from './CardWorkouts';
import { FirstRows } from './FirstRows';
import { OwnWorkoutRow } from './OwnWorkoutRow';
import { PermissionsGuide, WorkoutPermissions } from './WorkoutPermissions';

export function ClientWorkoutsSection({ client }: { readonly client: Client }) {
  const [guideOpen, setGuideOpen] = useState(false);
  if (!useAppActions().loadClientWorkouts) return null;
  return (
    <CardSection
      icon="profile"
      title="Тренировки клиента"
      testId="client-own-workouts"
      action={
        <IconButton
          aria-label="Как работают разрешения клиенту"
          data-testid="client-own-workouts-info"
          onClick={() => setGuideOpen(true)}
        >
          <Icon name="info" size={20} />
        </IconButton>
      }
    >
      <WorkoutPermissions client={client} />
      <OwnWorkouts composes={client.selfWorkouts === true} />
      <PermissionsGuide open={guideOpen} archived={client.status === 'archived'} onClose={() => setGuideOpen(false)} />
    </CardSection>
  );
}

function OwnWorkouts({ composes }: { readonly composes: boolean }) {
  const { value: workouts, failed, reload } = useCardWorkouts().own;
  const [whole, setWhole] = useState(false);
  if (failed) {
    return (
      <ListRow>
        <LoadFailure testId="client-own-workouts-error" onRetry={reload}>
          Не удалось загрузить тренировки клиента — проверьте связь.
        </LoadFailure>
      </ListRow>
    );
  }
  if (!workouts) {
    return (
      <ListRow className="muted" data-testid="client-own-workouts-loading">
        Загружаем тренировки клиента…
      </ListRow>
    );
  }
  if (workouts.length === 0) {
    return (
      composes && (
        <ListRow className="muted" data-testid="client-own-workouts-empty">
          Клиент ещё не составлял тренировок.
        </ListRow>
      )
    );
  }
  return (
    <FirstRows
      items={workouts}
      whole={whole}
      testId="client-own-workouts-list"
      showAllTestId="client-own-workouts-show-all"
      onShowAll={() => setWhole(true)}
    >
      {(workout) => <OwnWorkoutRow key={workout.id} workout={workout} testId="client-own-workout-row" />}
    </FirstRows>
  );
}
