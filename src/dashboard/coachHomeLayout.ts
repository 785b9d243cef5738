/*
 * Lists the blocks of the coach's home screen with their labels, and the key the layout is stored
 * under. The satisfies check tests the shape while as const keeps the ids as literal types.
 */
import type { HomeLayoutScheme } from '@/ui/homeLayout/homeLayout';

export const COACH_HOME_LAYOUT = {
  storageKey: 'kestrova:dashboard-layout:v1',
  blocks: [
    { id: 'coach', label: 'Тренер и дата' },
    { id: 'tiles', label: 'Плитки с цифрами' },
    { id: 'resume', label: 'Тренировки в процессе' },
    { id: 'next', label: 'Ближайшая тренировка' },
    { id: 'today', label: 'Сегодня' },
    { id: 'firstSteps', label: 'С чего начать' },
    { id: 'attention', label: 'Требует внимания' },
    { id: 'brief', label: 'Сигналы по клиентам' },
    { id: 'tasks', label: 'Заметки и задачи' },
  ],
} as const satisfies HomeLayoutScheme;
