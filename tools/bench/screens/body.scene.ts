/*
 * Plays the coach's visit to a client's body and progress screens, and times opening them and
 * switching between their metrics. It goes to the first client's card, and everything after that
 * happens from there. The steps build on each other, so a screen has to be closed before the next
 * one is opened.
 */
import { goTo, tap } from '../../../e2e/support/screen';
import type { Scene } from './scene';

export const scene: Scene = {
  role: 'coach',
  async play(page, time, { clients }) {
    const open = (name: string, button: string, content: string) =>
      time.open(name, {
        act: () => tap(page, button),
        shows: `[data-testid="${content}"]`,
        // Closes the screen again, so the next opening starts from the card.
        undo: () => leave(content),
      });
    // The rounds go through the tiles in turn: with two tiles, rounds 0, 1 and 2 tap the first,
    // the second and the first, so successive taps choose different metrics.
    const switchBetween = (name: string, ...tiles: readonly string[]) =>
      time.tap(name, { act: (round) => tap(page, tiles[round % tiles.length] ?? '') });

    // Waits until the screen has left the page, so that the next tap does not land on one that is
    // still closing.
    async function leave(content: string) {
      await page.keyboard.press('Escape');
      await page.getByTestId(content).waitFor({ state: 'detached' });
    }

    await goTo(page, 'Клиенты');
    await page
      .getByRole('button', { name: clients[0]?.card.name ?? '' })
      .first()
      .click();
    await open('body composition', 'bodycomp-open', 'bodycomp-screen');
    // Opened once more without timing, because the timed opening is undone and the tiles exist
    // only on the open screen.
    await tap(page, 'bodycomp-open');
    await switchBetween('another body metric', 'bodycomp-tile-fatMassKg', 'bodycomp-tile-fatPercent');
    await leave('bodycomp-screen');
    await open('measurements', 'measure-open', 'measure-screen');
    await open('the progress of an exercise', 'progress-open-lift', 'exercise-progress');
    await tap(page, 'progress-open-lift');
    await switchBetween(
      'another metric of an exercise',
      'exercise-progress-tile-tonnage',
      'exercise-progress-tile-weight',
    );
  },
};
