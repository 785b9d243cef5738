import { closeDialogs } from '../../../e2e/support/clients';
import { goTo } from '../../../e2e/support/screen';
import type { Scene } from './scene';

export const scene: Scene = {
  role: 'coach',
  async play(page, time, { clients }) {
    await time.open('the list of clients', {
      act: () => goTo(page, 'Клиенты'),
      shows: '[data-testid="clients-screen"]',
      undo: () => goTo(page, 'Сегодня'),
    });
    await goTo(page, 'Клиенты');
    await time.open('the card of a regular', {
      act: () =>
        page
          .getByRole('button', { name: clients[0]?.card.name ?? '' })
          .first()
          .click(),
      shows: '[data-testid="client-card"]',
      undo: () => closeDialogs(page),
    });
  },
};
