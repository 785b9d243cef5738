import { closeDialogs } from '../../../e2e/support/clients';
import { goTo, tap } from '../../../e2e/support/screen';
import type { Scene } from './scene';

export const scene: Scene = {
  role: 'coach',
  async play(page, time) {
    await time.open('the cards that need attention', {
      act: () => tap(page, 'attention-toggle'),
      shows: '.attention-card',
      undo: () => tap(page, 'attention-toggle'),
    });
    await tap(page, 'attention-toggle');
    // By the hour the client's question is among the first cards or behind this button.
    const more = page.getByTestId('show-more-btn');
    if (await more.isVisible()) await more.click();
    await time.open('the chat of a workout', {
      act: () => page.getByRole('button', { name: 'Ответить в чате' }).first().click(),
      shows: '[data-testid="coach-chat"]',
      undo: () => closeDialogs(page),
    });
    await time.open('the profile', {
      act: () => goTo(page, 'Профиль'),
      shows: '[data-testid="profile-page"]',
      undo: () => goTo(page, 'Сегодня'),
    });
    await goTo(page, 'Профиль');
    await time.open('the home screen', {
      act: () => goTo(page, 'Сегодня'),
      shows: '[data-testid="attention-queue"]',
      undo: () => goTo(page, 'Профиль'),
    });
  },
};
