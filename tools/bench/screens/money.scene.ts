import { closeDialogs } from '../../../e2e/support/clients';
import { goTo, tap } from '../../../e2e/support/screen';
import type { Scene } from './scene';

const marked = (testId: string) => `[data-testid="${testId}"]`;

export const scene: Scene = {
  role: 'coach',
  async play(page, time, { clients }) {
    await time.open('the finance screen', {
      act: () => goTo(page, 'Финансы'),
      shows: marked('finance-income'),
      undo: () => goTo(page, 'Сегодня'),
    });
    await goTo(page, 'Финансы');
    await time.tap('an earlier month by days', { act: () => tap(page, 'finance-daily-prev') });
    await time.open('the statistics', {
      act: () => tap(page, 'finance-view-stats'),
      shows: marked('coach-stats'),
      undo: () => tap(page, 'finance-view-payments'),
    });

    await tap(page, 'finance-view-stats');
    await time.tap('an earlier month of statistics', {
      act: () => tap(page, 'stats-prev'),
      undo: () => tap(page, 'stats-next'),
    });
    await time.open('a year of statistics', {
      act: () => tap(page, 'stats-kind-year'),
      shows: marked('stats-legend'),
      undo: () => tap(page, 'stats-kind-month'),
    });
    await tap(page, 'stats-kind-year');
    await time.tap('another metric', {
      act: (round) => tap(page, `stats-tile-${['workouts', 'price', 'clients', 'load'][round % 4]}`),
    });

    await tap(page, 'finance-view-payments');
    await tap(page, `finance-row-${clients[1]?.card.id}`);
    const closeSheet = () => page.keyboard.press('Escape');
    await time.open("the moves of a debtor's account", {
      act: () => tap(page, 'client-account-moves-open'),
      shows: marked('client-account-move'),
      undo: closeSheet,
    });
    await time.open('a new block', {
      act: () => tap(page, 'client-account-issue'),
      shows: marked('issue-block-form'),
      undo: closeSheet,
    });
    await closeDialogs(page);
  },
};
