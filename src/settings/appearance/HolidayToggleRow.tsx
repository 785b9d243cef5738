/*
 * Shows the switch for the holiday look and lets it move only after the choice has been stored.
 */
import { useState } from 'react';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { Card } from '@/ui/controls/Card';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { applyHoliday, isHolidayOn, setHolidayOn } from '@/ui/theme/holiday';

export function HolidayToggleRow() {
  const [on, setOn] = useState(() => isHolidayOn(createBrowserStorage()));

  function flip(next: boolean) {
    // Storing comes first. On a falsy answer the look is not applied and the switch stays where it
    // was.
    if (!setHolidayOn(createBrowserStorage(), next)) return;
    applyHoliday(next);
    setOn(next);
  }

  return (
    <Card variant="flat-list">
      <SwitchRow
        title="Праздничное оформление"
        note="Снег под Новый год, тыквы на Хэллоуин — само включается и уходит"
        on={on}
        data-testid="holiday-row"
        switchTestId="holiday-toggle"
        onChange={flip}
      />
    </Card>
  );
}
