/*
 * Asks first, then removes the settings keys from browser storage and reloads the page.
 */
import { useState } from 'react';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { DataRow } from './DataRow';
import { removeSettingsKeys } from './settingsReset';

export function ResetSettingsRow() {
  const [asking, setAsking] = useState(false);

  // The order matters: the running page still holds the old theme and modes in memory, and only a
  // start after the removal finds the storage without them. The question is not closed here, as
  // the reload discards this component's state anyway.
  function reset() {
    removeSettingsKeys(createBrowserStorage());
    window.location.reload();
  }

  // The row and the question share a title but have separate texts, so a change in what is reset
  // has to be made in the note, the hint and the message.
  return (
    <>
      <DataRow
        title="Сбросить настройки"
        note="Тема, режимы работы и снятые подсказки вернутся к исходным"
        icon="reset"
        tone="warning"
        danger
        testId="settings-reset-settings-btn"
        hint="Возвращает тему и режимы к исходным. Клиентов, тренировок, договоров и платежей не касается."
        hintTestId="hint-reset-settings"
        onClick={() => setAsking(true)}
      />
      <ConfirmModal
        open={asking}
        title="Сбросить настройки"
        message="Тема, режимы работы и снятые подсказки вернутся к значениям по умолчанию."
        warning="Клиенты, тренировки, договоры и платежи не затрагиваются. Из аккаунта не выходим."
        confirmLabel="Сбросить"
        variant="danger"
        onConfirm={reset}
        onCancel={() => setAsking(false)}
      />
    </>
  );
}
