/*
 * Lets the user turn usage counting on or off and warns when the choice could not be stored.
 */
import { useState } from 'react';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { isUsageEnabled, setUsageEnabled } from '@/core/usage/usageSwitch';
import { Card } from '@/ui/controls/Card';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { Callout } from '@/ui/notices/Callout';

export function UsageSwitchCard() {
  // Storage is read once, on mount. `stored` starts as true because no write has failed yet;
  // afterwards it holds the result of the latest `setUsageEnabled`. Both live in one state, so the
  // switch and the warning change together: a failed write still moves the switch, and a later
  // successful one removes the warning.
  const [{ on, stored }, setChoice] = useState(() => ({ on: isUsageEnabled(createBrowserStorage()), stored: true }));
  return (
    <>
      <Card variant="flat-list">
        <SwitchRow
          title="Помогать улучшать приложение"
          note="Считаем, какие экраны и кнопки вы открываете, — без текста и данных клиентов"
          leading={<ProfileRowIcon name="chart" tone="info" />}
          on={on}
          data-testid="settings-usage-row"
          switchTestId="settings-usage-toggle"
          onChange={(next) => setChoice({ on: next, stored: setUsageEnabled(next, createBrowserStorage()) })}
        />
      </Card>
      {!stored && (
        <Callout tone="danger" testId="settings-usage-error">
          Не удалось запомнить настройку. До закрытия приложения выбор действует. После перезапуска проверьте его снова.
        </Callout>
      )}
    </>
  );
}
