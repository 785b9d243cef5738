/*
 * Runs two browsers side by side, the coach's desk and a client's phone, from a general invitation
 * link to a confirmed booking. The coach's working hours and rules are written first, since the
 * client needs open times to book and rules to accept. After that each side has to learn of the
 * other's step without a reload.
 */
import { expect, test } from 'vitest';
import { newInvite } from '../backend/tests/support/people';
import { day, read } from '../backend/tests/support/steps';
import { openDay, refreshUntil, setRules, workMornings } from './client-app/clientAtHome';
import { firstSave, openAsCoach, settledCoach } from './support/coach';
import { setUpJourneys } from './support/journeys';
import { button, tap } from './support/screen';

const app = setUpJourneys();

test('a stranger joins by the general link and books, and the coach confirms it without a reload', async () => {
  const coach = await settledCoach(app.backend);
  await workMornings(coach);
  await setRules(coach, { cancellation_window_hours: 12 });
  const desk = await openAsCoach(app, { user: coach });
  await firstSave(desk);

  // This user has an account but no card with the coach yet; the form behind the link creates it
  // from the name and gender entered below.
  const phone = await app.open({ user: await app.backend.signUp('client'), path: `/j/${await newInvite(coach)}` });
  await phone.getByTestId('client-connect-name').fill('Игорь Савин');
  await tap(phone, 'client-connect-gender-male');
  await phone.getByTestId('client-connect-consent').check();
  await button(phone, 'Подключиться').click();
  // His rules are written when the coach's application learns of the card, which may be a moment earlier.
  await phone.addLocatorHandler(phone.getByTestId('client-consent-accept'), (accept) => accept.click());
  await tap(phone, 'client-tab-schedule');
  await openDay(phone, day(3));
  await phone.getByTestId('cs-book-btn').first().click();
  await phone.getByText('заявка отправлена').waitFor();

  // From here the pages take turns: the request must show up at the desk before it can be
  // confirmed, and the confirmation must then mark the same day(3) on the phone as his.
  await refreshUntil(desk.getByTestId('dashboard-requests-btn'));
  await tap(desk, 'dashboard-requests-btn');
  await refreshUntil(desk.getByTestId('booking-confirm-btn'));
  await tap(desk, 'booking-confirm-btn');
  await refreshUntil(phone.getByTestId(`cs-day-${day(3)}`).getByTestId('cs-day-mine'));

  // The list must have exactly one entry, so joining and booking may not create a second card.
  expect(await read(coach, 'clients')).toMatchObject([{ name: 'Игорь Савин', client_gender: 'male' }]);
  // Polled, because the coach's application writes the rules for the new card in its own time.
  await expect.poll(() => read(coach, 'client_regulation_versions')).toMatchObject([{ version: 1 }]);
});
