/*
 * Shows one row that unfolds the backup tools, the host's own rows and the erasing tools, in that
 * order. Saving goes through useBackupExport, and restoring through BackupImport, which lends its
 * file picker to a row drawn here. The erasing rows only supply texts and an action; ErasingRow
 * asks the question, waits for the action and reports a failure.
 */
import { type ReactNode, useState } from 'react';
import { useAuthActions } from '@/core/auth/authContext';
import { useAppActions } from '@/state/store/storeHooks';
import { ListRow, RowChevron, RowText } from '@/ui/controls/ListRow';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { useToast } from '@/ui/notices/ToastProvider';
import { BackupImport } from './BackupImport';
import { DataRow } from './DataRow';
import { ErasingRow } from './ErasingRow';
import { useBackupExport } from './useBackupExport';

/** The rows of a list card. Those given as children stand between the backup and the erasing. */
export function DataAccountSection({ children }: { readonly children?: ReactNode }) {
  // Folding unmounts the rows instead of hiding them, so the state they hold, such as an import
  // error or a backup waiting for an answer, is lost with them.
  const [open, setOpen] = useState(false);
  return (
    <>
      <ListRow
        leading={<ProfileRowIcon name="download" tone="neutral" />}
        trailing={<RowChevron open={open} />}
        aria-expanded={open}
        data-testid="profile-data-toggle"
        onClick={() => setOpen(!open)}
      >
        <RowText title="Данные и аккаунт" note="Резервная копия, сброс данных и настроек, удаление аккаунта" />
      </ListRow>
      {open && (
        <>
          <BackupRows />
          {children}
          <ErasingRows />
        </>
      )}
    </>
  );
}

/**
 * Both rows can end in a saved copy: the first directly, the second through the dialog of
 * BackupImport, which offers an export before replacing. Only that dialog acts on the outcome of
 * the export; the first row ignores it.
 */
function BackupRows() {
  const saveBackup = useBackupExport();
  return (
    <>
      <DataRow
        title="Сохранить резервную копию"
        note="JSON-файл"
        icon="download"
        tone="primary"
        testId="settings-export-btn"
        hint="Скачивает файл со всеми вашими данными. Пригодится, чтобы перенести базу или вернуться к прежнему состоянию."
        hintTestId="hint-export"
        onClick={saveBackup}
      />
      {/* A phone has no sidebar, and a copy that can't be brought back there would be of no use. */}
      <BackupImport>
        {(pickFile) => (
          <DataRow
            title="Восстановить из копии"
            note="Из JSON-файла"
            icon="swap"
            tone="primary"
            testId="settings-import-btn"
            hint="Заменяет все ваши данные данными из резервной копии. Перед заменой можно сохранить текущие."
            hintTestId="hint-import"
            onClick={pickFile}
          />
        )}
      </BackupImport>
    </>
  );
}

/**
 * Each erase has to return its promise and let it reject. ErasingRow closes the question on
 * success; on failure it keeps it open and puts the failure in place of the warning. A TypeError
 * during the reset, for example, reads «Не удалось сбросить данные: нет связи с сервером».
 */
function ErasingRows() {
  const { resetAllData, deleteAccount } = useAppActions();
  // Used only once deleteAccount has resolved. If the deletion fails, the sign-out is skipped, and
  // the coach stays in the account with the question still open for another try. The toast about
  // erased data waits for its own request in the same way.
  const { signOutLocally } = useAuthActions();
  const { showToast } = useToast();
  return (
    <>
      <ErasingRow
        title="Сбросить данные"
        note="Клиенты, тренировки, договоры и платежи — безвозвратно"
        icon="reset"
        testId="settings-reset-data-btn"
        hint="Удаляет всех клиентов, тренировки, договоры, платежи, свои упражнения, услуги и цены, рабочие часы и заметки — и на устройстве, и в облаке. Восстановить можно только из резервной копии."
        hintTestId="hint-reset-data"
        message="Клиенты, тренировки, программы, свои упражнения, услуги и цены, рабочие часы, заметки, договоры, платежи и регламент будут удалены безвозвратно — и на этом устройстве, и в облаке."
        warning="Вернуть их будет нельзя. Из аккаунта не выходим. Перед сбросом сохраните резервную копию — кнопка выше. Фото, чеки и другие файлы в неё не входят."
        confirmLabel="Стереть всё"
        runningLabel="Стираю…"
        failureLead="Не удалось сбросить данные"
        erase={() => resetAllData().then(() => showToast('Данные стёрты'))}
      />
      <ErasingRow
        title="Удалить аккаунт"
        note="Вместе со всеми данными, без возврата"
        icon="trash"
        testId="settings-delete-account-btn"
        hint="Удаляет учётную запись и все данные в облаке. Войти в приложение больше не получится, а восстановить данные будет нечем — сохраните резервную копию заранее."
        hintTestId="hint-delete-account"
        message="Аккаунт и все данные будут удалены безвозвратно: клиенты, тренировки, программы, заметки, договоры, платежи и расписание."
        warning="Войти больше не получится, восстановить данные будет нечем. Сохраните резервную копию заранее — кнопка выше."
        confirmLabel="Удалить аккаунт"
        runningLabel="Удаляю…"
        failureLead="Не удалось удалить аккаунт"
        erase={() => deleteAccount().then(signOutLocally)}
      />
    </>
  );
}
