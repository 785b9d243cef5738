import { closeDialogs } from '../../../e2e/support/clients';
import { drag, pointOf } from '../../../e2e/support/finger';
import { button, goTo, tap } from '../../../e2e/support/screen';
import type { Scene } from './scene';

export const scene: Scene = {
  role: 'coach',
  async play(page, time) {
    await time.open('the calendar', {
      act: () => goTo(page, 'Календарь'),
      shows: '[data-testid="cal2-grid"] .fc-timegrid-slot',
      undo: () => goTo(page, 'Сегодня'),
    });
    await goTo(page, 'Календарь');
    await time.tap('the day before', { act: () => button(page, 'Предыдущий день').click() });
    const strip = page.getByTestId('cal2-date-strip');
    await time.tap('a swipe to the week before', {
      act: async () => drag(page, await pointOf(strip, 0.3), await pointOf(strip, 0.8)),
    });
    await time.open('the month', {
      act: () => tap(page, 'cal2-month-btn'),
      shows: '[data-testid="cal2-month-title"]',
      undo: () => tap(page, 'cal2-month-btn'),
    });
    await time.open('the choice of a client', {
      act: () => button(page, 'Добавить тренировку').click(),
      shows: '[data-testid="cal2-pick-personal"]',
      undo: () => closeDialogs(page),
    });
  },
};
