import { tap } from '../../../e2e/support/screen';
import type { Scene } from './scene';

export const scene: Scene = {
  role: 'client',
  async play(page, time) {
    await tap(page, 'client-tab-profile');
    const step = { act: () => tap(page, 'client-export-excel'), undo: () => tap(page, 'client-data-export-back') };
    await time.open('the screen', { ...step, shows: '[data-testid="client-data-export"]' });
    await time.wait('the whole history as a workbook', {
      ...step,
      shows: '[data-testid="client-data-export-file"][aria-busy="false"]',
    });
  },
};
