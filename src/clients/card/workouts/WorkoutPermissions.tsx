import type { Client } from '@/model/records/client';
import { useAppActions } from '@/state/store/storeHooks';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { useSaving } from '@/ui/forms/useSaving';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';

const CLIENT_WORKOUT_SWITCHES = [
  {
    flag: 'selfWorkouts',
    label: 'Клиент составляет тренировки сам',
    icon: 'programs',
    tone: 'primary',
    on: 'у клиента есть «Новая тренировка» во вкладке «Тренировки»',
    off: 'клиент видит только тренировки, которые составили вы',
    testId: 'client-own-workouts',
  },
  {
    flag: 'clientEditSets',
    label: 'Клиент вводит вес и повторы',
    icon: 'edit',
    tone: 'success',
    on: 'в ваших тренировках клиент отмечает подход со своим весом и повторами',
    off: 'клиент отмечает подход «сделал» — вес и повторы из вашего плана',
    testId: 'client-edit-sets',
  },
  {
    flag: 'clientEditExercises',
    label: 'Клиент меняет упражнения',
    icon: 'swap',
    tone: 'info',
    on: 'в ваших тренировках клиент заменяет, убирает и добавляет упражнения',
    off: 'упражнения в ваших тренировках клиент не меняет',
    testId: 'client-edit-exercises',
  },
] as const;

/** How far the client may train on his own and change what the coach has planned. */
export function WorkoutPermissions({ client }: { readonly client: Client }) {
  return CLIENT_WORKOUT_SWITCHES.map((permission) => (
    <WorkoutPermissionSwitch key={permission.flag} client={client} permission={permission} />
  ));
}

interface WorkoutPermissionSwitchProps {
  readonly client: Client;
  readonly permission: (typeof CLIENT_WORKOUT_SWITCHES)[number];
}

/** Shows the record, which changes only once the server has agreed. */
function WorkoutPermissionSwitch({ client, permission }: WorkoutPermissionSwitchProps) {
  const { flag, label, icon, tone, testId } = permission;
  const { setClientSwitches } = useAppActions();
  const { saving, error, save } = useSaving('Не удалось сохранить — проверьте связь и нажмите ещё раз.');
  return (
    <SwitchRow
      title={label}
      note={
        error && (
          <span className="error-text" role="alert" data-testid={`${testId}-toggle-error`}>
            {error}
          </span>
        )
      }
      leading={<ProfileRowIcon name={icon} tone={tone} size={18} />}
      on={client[flag] === true}
      disabled={saving || client.status === 'archived'}
      data-testid={`${testId}-switch`}
      switchTestId={`${testId}-toggle`}
      onChange={(on) => save(() => setClientSwitches(client.id, { [flag]: on || undefined }))}
    />
  );
}

interface PermissionsGuideProps {
  readonly open: boolean;
  readonly archived: boolean;
  readonly onClose: () => void;
}

export function PermissionsGuide({ open, archived, onClose }: PermissionsGuideProps) {
  return (
    <BottomSheet open={open} title="Тренировки клиента" onClose={onClose}>
      <div className="stack stack--loose" data-testid="client-own-workouts-guide">
        {archived && (
          <p className="muted">Карточка в архиве — клиент только смотрит свои тренировки, переключать нечего.</p>
        )}
        {CLIENT_WORKOUT_SWITCHES.map(({ flag, label, icon, tone, on, off }) => (
          <div key={flag} className="stack stack--tight">
            <p className="row">
              <ProfileRowIcon name={icon} tone={tone} size={18} />
              <b>{label}</b>
            </p>
            <p className="small muted">
              <b>Вкл</b> — {on}
            </p>
            <p className="small muted">
              <b>Выкл</b> — {off}
            </p>
          </div>
        ))}
      </div>
    </BottomSheet>
  );
}
