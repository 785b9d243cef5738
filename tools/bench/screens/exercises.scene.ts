import { closeDialogs } from '../../../e2e/support/clients';
import { button, goTo, tap } from '../../../e2e/support/screen';
import { openProfile } from '../../../e2e/support/settings';
import type { Scene } from './scene';

export const scene: Scene = {
  role: 'coach',
  async play(page, time) {
    await goTo(page, 'Профиль');
    await time.open('the exercise library', {
      act: () => tap(page, 'profile-exercises-row'),
      shows: '[data-testid="ex-row"]',
      undo: () => goTo(page, 'Профиль'),
    });
    await tap(page, 'profile-exercises-row');
    await time.open('the card of an exercise', {
      act: () => page.getByTestId('ex-row').first().click(),
      shows: '[data-testid="ex-card"]',
      undo: () => closeDialogs(page),
    });
    await time.open('the exercise form', {
      act: () => button(page, 'Добавить упражнение').click(),
      shows: '[data-testid="ex-name"]',
      undo: () => closeDialogs(page),
    });
    const librarySearch = page.getByLabel('Поиск упражнения');
    await time.tap('a key in the library', {
      act: () => librarySearch.press('a'),
      undo: () => librarySearch.clear(),
    });

    await openProfile(page, 'profile-programs-row');
    await time.open('the editor of a program', {
      act: () => page.getByTestId('program-card-open').first().click(),
      shows: '[data-testid="program-day"]',
      undo: () => button(page, 'Назад: Программы').click(),
    });
    await page.getByTestId('program-card-open').first().click();
    await time.open('the exercise picker', {
      act: () => button(page, '+ Добавить упражнение').click(),
      shows: '[data-testid="picker-item-bi-squat"]',
      undo: () => closeDialogs(page),
    });
    await button(page, '+ Добавить упражнение').click();
    await time.tap('ticking an exercise in the picker', { act: () => tap(page, 'picker-item-bi-squat') });
    const search = page.getByTestId('picker-search');
    await time.tap('a key in the picker that brings the whole catalogue back', {
      act: async () => {
        await search.fill('ъ');
        await page.getByTestId('picker-item-bi-squat').waitFor({ state: 'detached' });
        await search.press('Backspace');
      },
      shows: '[data-testid="picker-item-bi-squat"]',
    });
  },
};
