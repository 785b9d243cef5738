/*
 * Shows the weekly working hours and the switch for shared training slots. Both values are read
 * from the app state and written back through its actions, so this component holds no state of its
 * own. An edit in the week editor goes out through setWorkingDay and comes back as new rules.
 */
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { SectionTitle } from '@/ui/layout/Page';
import { ActionHint } from '@/ui/notices/ActionHint';
import { WorkingHoursWeekEditor } from './WorkingHoursWeekEditor';

export function AvailabilityTab() {
  const rules = useAppSelector((state) => state.availabilityRules);
  // Comparing with true turns an unset value into false, so the switch gets a plain boolean.
  const sharedSlots = useAppSelector((state) => state.regulation.sharedSlots === true);
  const { setWorkingDay, updateRegulation } = useAppActions();
  return (
    <>
      <SectionTitle
        lead
        action={
          <ActionHint
            testId="availability-info"
            label="Как устроены рабочие часы"
            text="Когда вы принимаете. По этой сетке считаются свободные слоты для записи клиентов. Проведите пальцем по строке дня — часы закрасятся, по закрашенному — сотрутся. Нажмите на название дня, чтобы настроить время и перерывы точно."
          />
        }
      >
        Рабочие часы
      </SectionTitle>
      <Card>
        <WorkingHoursWeekEditor rules={rules} onSetDay={setWorkingDay} />
      </Card>
      <Card variant="flat-list">
        <SwitchRow
          title="Тренировки вдвоём по согласию"
          note="Клиент может попроситься на занятое время. Если записанный клиент согласен, заявка придёт вам"
          on={sharedSlots}
          data-testid="settings-shared-slots-row"
          switchTestId="settings-shared-slots-toggle"
          onChange={(on) => updateRegulation({ sharedSlots: on })}
        />
      </Card>
    </>
  );
}
