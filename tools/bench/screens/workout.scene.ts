import { tap } from '../../../e2e/support/screen';
import type { Scene } from './scene';

export const scene: Scene = {
  role: 'coach',
  async play(page, time) {
    const shown = (testId: string) => `[data-testid="${testId}"]`;
    const open = () => tap(page, 'next-session-open');

    await time.open('the brief', { act: open, shows: shown('pre-session-brief'), undo: () => page.goBack() });
    await open();
    await tap(page, 'psb-skip-btn');
    await page.getByTestId('wt-create').waitFor();
    await page.goBack();
    await time.open('the plan', { act: open, shows: shown('wt-create'), undo: () => page.goBack() });

    await open();
    await time.open('the sessions to copy', {
      act: () => tap(page, 'wt-copy-open'),
      shows: shown('wt-copy-client'),
      undo: () => page.goBack(),
    });
    await tap(page, 'wt-source-previous');
    if (await page.getByTestId('confirm-modal-confirm-btn').isVisible()) await tap(page, 'confirm-modal-confirm-btn');
    await tap(page, 'wt-start-btn');
    await time.tap('a stepper', { act: () => tap(page, 'wt-panel-weight-plus') });
    await time.tap('«Подход выполнен»', { act: () => tap(page, 'wt-set-done') });

    await page.goBack();
    await time.open('the console', {
      act: () => page.getByTestId('resume-workout-btn').or(page.getByTestId('next-session-open')).first().click(),
      shows: shown('wt-panel'),
      undo: () => page.goBack(),
    });
  },
};
