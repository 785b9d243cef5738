import type { SessionStatus } from '@/model/records/session';

/** The workout took place, with the coach or without him. */
export function isHeldStatus(status: SessionStatus): boolean {
  return status === 'done' || status === 'solo';
}

/** `markedSets` is the number of sets that go with the session. */
export function deleteSessionWarning(status: SessionStatus, returnsCharge: boolean, markedSets = 0): string {
  const restored = returnsCharge ? ' Списанное занятие будет восстановлено.' : '';
  const lost = markedSets > 0 ? `Вместе с ней пропадут отмеченные подходы: ${markedSets}. ` : '';
  switch (status) {
    case 'done':
      return `Проведённая тренировка будет удалена.${restored}`;
    case 'no_show':
      return `Тренировка с отметкой «Не пришёл» будет удалена.${restored}`;
    case 'planned':
    case 'cancelled':
    case 'solo':
      return `${lost}Это действие нельзя отменить.`;
  }
}
