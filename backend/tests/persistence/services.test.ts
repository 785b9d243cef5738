/*
 * Exercises the app's persistence services against a test backend: open invites, the link between
 * two coaches, the change log and the device mark on a change. Each test creates its own people
 * through the shared application, writes rows through helpers or services and reads them back
 * through the service under test. The partner test also replaces network answers through disturb,
 * so its schedule calls must stay in the order written.
 */
import { expect, test } from 'vitest';
import { formatClientInfo } from '@/core/config/clientInfo';
import { randomUuid } from '@/core/ids/createId';
import { generateInviteCode } from '@/core/linking/inviteCodes';
import { createMemoryStorage } from '@/core/storage/keyValueStorage';
import { changeLogEntryText } from '@/model/changeLog/changeLogEntryText';
import { fromChangeLogRow, loadClientChangeLog } from '@/persistence/services/changeLog';
import { createInvite, listOpenInvites, revokeInvite } from '@/persistence/services/invites';
import { createPartnerApi } from '@/persistence/services/partnerApi';
import type { TestUser } from '../../local/testBackend';
import { newBooking, newCoach, newContract, newPayment, newSession } from '../support/people';
import { day, must, patch } from '../support/steps';
import { authOf, disturb, neverSent, setUpApplication } from './application';

const application = setUpApplication();

/**
 * Every call builds an API with a storage of its own, so two coaches in one test cannot see each
 * other's cached schedule.
 */
const partnerApiOf = (coach: TestUser) => createPartnerApi(authOf(coach), coach.id, createMemoryStorage());

test('the open invites are those neither used nor revoked, newest first', async () => {
  const { coach, clientId } = await application.people();
  const [general, revoked, personal] = [generateInviteCode(), generateInviteCode(), generateInviteCode()];
  await createInvite(coach, coach.id, general, null);
  // Awaited one by one: personal has to be created after general for the newest-first expectation
  // below to hold.
  for (const code of [revoked, personal]) await createInvite(coach, coach.id, code, clientId);
  await revokeInvite(coach, revoked);
  expect(await listOpenInvites(coach, coach.id)).toMatchObject([
    { code: personal, clientId },
    { code: general, clientId: null },
  ]);
});

test('two coaches link up, and one sees the other busy, offline too, until the link ends', async () => {
  const { coach, client } = await application.people({ name: 'Анна' });
  const [his, mine] = [partnerApiOf(coach), partnerApiOf(await newCoach(application.backend(), 'Олег'))];
  // The 1.5 hours come back as durationMin 90. Date and time are left to the helper, which the
  // expectation below shows as day(3) at 10:00.
  await newSession(coach, client.card, { duration_hours: 1.5 });

  await expect(mine.invite(await mine.myCode())).rejects.toMatchObject({ hint: 'own_code' });
  await mine.invite(await his.myCode());
  const invitation = await his.status();
  expect(invitation).toMatchObject({ status: 'pending', direction: 'incoming', partnerName: 'Олег' });
  await his.respond(invitation?.id ?? '', true);
  // Names are off until he turns them on, so the same session has clientName null here and a name
  // after setShowNames.
  expect((await mine.schedule(day(0), day(9))).items).toEqual([
    { kind: 'session', date: day(3), time: '10:00', durationMin: 90, clientName: null, title: null, shared: false },
  ]);
  await his.setShowNames(true);
  expect(await mine.status()).toMatchObject({ status: 'active', myShowsNames: false, partnerShowsNames: true });
  const fetched = await mine.schedule(day(0), day(9));
  expect(fetched).toMatchObject({ fromCache: false, items: [{ clientName: expect.stringContaining('Анна') }] });

  const logInPage = async () => new Response('<html>');
  // The four answers are used up in order by the four schedule calls that follow: a lost request,
  // an HTML page with status 200, then two more lost requests. Another schedule call in between
  // would shift them.
  disturb(/partner_schedule/, neverSent, logInPage, neverSent, neverSent);
  // Both ranges lie within the fetched day(0) to day(9), so the cached copy serves them and
  // differs from fetched only in fromCache.
  expect(await mine.schedule(day(1), day(9))).toEqual({ ...fetched, fromCache: true });
  expect(await mine.schedule(day(0), day(8))).toEqual({ ...fetched, fromCache: true });
  // day(10) reaches beyond the cached range, so there is nothing to fall back on and the error
  // comes through.
  await expect(mine.schedule(day(1), day(10))).rejects.toMatchObject({ name: 'PartnerLinkError', hint: null });
  await his.end(invitation?.id ?? '');
  expect(await mine.status()).toBeNull();
  // The cache covered this very range a moment ago. Once status has found no link it is no longer
  // used, and the lost request surfaces.
  await expect(mine.schedule(day(0), day(9))).rejects.toThrow('network');
});

test("a card's history comes in pages and reads in words", async () => {
  const { coach, client, clientId } = await application.people();
  const sessionId = await newSession(coach, client.card, { date: '2026-03-05' });
  // With the insert above this makes 51 session entries. The first page holds the three later
  // entries and 47 of these changes; the second starts with the remaining 3, so a gap or overlap
  // between pages changes the count.
  for (let i = 0; i < 50; i++) await must(patch(coach, 'sessions', sessionId, { comment: `${i}` }));
  await newContract(coach, client.card, { variant_name: 'Блок 8' });
  await newPayment(coach, client.card, 900, { method: 'card' });
  await newBooking(client);

  const first = await loadClientChangeLog(clientId, null, coach);
  // The id of the last entry shown is the cursor for the next page; null asked for the newest
  // entries.
  const second = await loadClientChangeLog(clientId, first.at(-1)?.id, coach);
  expect(first).toHaveLength(50);
  expect(first.slice(0, 4).map((entry) => `${entry.actor}: ${changeLogEntryText(entry)}`.replace(/\s/g, ' '))).toEqual([
    expect.stringMatching(/^client: Заявка на запись: \d+ .+, 10:00$/),
    'coach: Оплата 900 ₽, карта',
    'coach: Оформлен пакет «Блок 8»',
    'coach: Тренировка 5 мар, 10:00: изменён комментарий',
  ]);
  expect([...first, ...second].filter(({ table }) => table === 'sessions')).toHaveLength(51);
  expect(second.at(-1)).toMatchObject({ table: 'clients', op: 'insert', before: null });
});

test('a change knows the device that made it', async () => {
  const { coach, client } = await application.people();
  const deviceId = randomUuid();
  const app = formatClientInfo({ version: '1', commit: null, platform: 'web', env: 'local', deviceId });
  // Only the header carries the device id; the update itself names nothing but the status.
  await must(
    coach.rest('PATCH', `clients?id=eq.${client.card.client_id}`, { status: 'paused' }, { 'x-client-info': app }),
  );
  const [latest = {}] = (await coach.rpc('client_change_log', { p_client: client.card.client_id })).rows;
  // A reader who does not know his own device gets null, which is kept apart from false, the
  // answer for another device.
  expect([deviceId, randomUuid(), null].map((own) => fromChangeLogRow(latest, own).thisDevice)).toEqual([
    true,
    false,
    null,
  ]);
});
