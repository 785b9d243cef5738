import { closeDialogs } from '../../../e2e/support/clients';
import { tap } from '../../../e2e/support/screen';
import type { Scene } from './scene';

export const scene: Scene = {
  role: 'client',
  async play(page, time) {
    const openTab = (tab: string) => tap(page, `client-tab-${tab}`);
    for (const tab of ['schedule', 'workouts', 'progress', 'balance', 'profile']) {
      await time.open(`the client's ${tab}`, {
        act: () => openTab(tab),
        shows: `[data-testid="client-${tab}"]`,
        undo: () => openTab('today'),
      });
    }
    await time.open("the client's home", {
      act: () => openTab('profile').then(() => openTab('today')),
      shows: '[data-testid="client-summary"]',
    });

    await openTab('workouts');
    await time.open("a held session in the client's workouts", {
      act: () => page.getByTestId('client-workout-row').filter({ hasText: 'Проведена' }).first().click(),
      shows: '[data-testid="client-fact"]',
      undo: () => tap(page, 'client-fact-back'),
    });
    await openTab('schedule');
    await tap(page, 'cs-next-month');
    await time.open("a day of the client's schedule", {
      act: () => page.locator('.cs-day--free').first().click(),
      shows: '[data-testid="cs-day-sheet"]',
      undo: () => closeDialogs(page),
    });
    await openTab('balance');
    await time.open("the moves of the client's account", {
      act: () => tap(page, 'client-moves-open'),
      shows: '[data-testid="client-move"]',
      undo: () => closeDialogs(page),
    });
  },
};
