import { closeDialogs } from '../../../e2e/support/clients';
import { tap } from '../../../e2e/support/screen';
import type { Scene } from './scene';

export const scene: Scene = {
  role: 'coach',
  async play(page, time) {
    await time.open('the history of notes', {
      act: () => tap(page, 'whats-new-btn'),
      shows: '[data-testid="whats-new"]',
      undo: () => closeDialogs(page),
    });
  },
};
