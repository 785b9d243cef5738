/*
 * Asks before signing out and adds a warning when the latest edits may not have reached the cloud.
 */
import { useState } from 'react';
import { useAppActions, useSaveStatus } from '@/state/store/storeHooks';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';

const UNSAVED =
  'Последние правки ещё не в облаке. Они останутся на этом устройстве и сохранятся, когда вы снова войдёте на нём.';

export function SignOutRow() {
  const { signOut } = useAppActions();
  // Either sign is enough for the warning: a status of 'error' or a set offlineAt. With neither,
  // the question is shown without one. This is worked out on each render, not fixed at the click.
  const { status, offlineAt } = useSaveStatus();
  // Only cancelling clears this; confirming starts signOut and leaves the question as it is.
  const [asking, setAsking] = useState(false);
  return (
    <>
      <ListRow
        className="list-row--danger"
        leading={<ProfileRowIcon name="logout" tone="danger" />}
        data-testid="settings-signout-btn"
        onClick={() => setAsking(true)}
      >
        <RowText title="Выйти из аккаунта" />
      </ListRow>
      <ConfirmModal
        open={asking}
        title="Выход из аккаунта"
        message="Вы уверены, что хотите выйти? Данные хранятся в облаке и вернутся при следующем входе."
        warning={status === 'error' || offlineAt ? UNSAVED : null}
        confirmLabel="Выйти"
        variant="danger"
        onConfirm={() => signOut()}
        onCancel={() => setAsking(false)}
      />
    </>
  );
}
