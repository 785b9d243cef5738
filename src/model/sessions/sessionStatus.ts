import type { SessionStatus } from '@/model/records/session';

/** The workout took place, with the coach or without him. */
export function isHeldStatus(status: SessionStatus): boolean {
  return status === 'done' || status === 'solo';
}

export function deleteSessionWarning(status: SessionStatus, returnsCharge: boolean): string {
  const restored = returnsCharge ? ' Списанное занятие будет восстановлено.' : '';
  switch (status) {
    case 'done':
      return `Проведённая тренировка будет удалена.${restored}`;
    case 'no_show':
      return `Тренировка с отметкой «Не пришёл» будет удалена.${restored}`;
    case 'planned':
    case 'cancelled':
    case 'solo':
      return 'Это действие нельзя отменить.';
  }
}
