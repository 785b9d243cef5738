/*
 * Checks the attention signals, the queue, the bell count and the snooze times against a fixed
 * moment. Small builders make partial app states, which are laid over a state with one default
 * client. The first group looks at single signals before they are grouped; the second goes through
 * the whole queue, where signals merge into one item for each client, snoozes hide items and the
 * order is settled.
 */
import { describe, expect, it } from 'vitest';
import { addDays } from '@/core/dates/localDate';
import type { AppState } from '@/model/records/appState';
import type { SessionStatus } from '@/model/records/session';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import {
  aBookingRequest,
  aClaim,
  aClient,
  aContract,
  aMeasurement,
  aMessage,
  anAnalysis,
  aPackagePurchase,
  aProgramPurchase,
  aSession,
  aState,
} from '@/model/testing/samples';
import type { AttentionKind } from './attentionKinds';
import {
  attentionBellCount,
  attentionSnoozeUntil,
  DEFAULT_ATTENTION_PREFS,
  parseAttentionPrefs,
} from './attentionPrefs';
import {
  attentionQueuePage,
  buildAttentionQueue,
  collectAttentionSignals,
  momentOfPuttingOff,
  signalsOfItem,
} from './attentionQueue';

const TODAY = '2026-03-05';
/**
 * Built from local parts, so it is noon on 5 March in whatever time zone the tests run; months
 * count from 0.
 */
const NOW = new Date(2026, 2, 5, 12, 0);
/**
 * Joined today, so that having no sessions does not make her inactive in cases about something
 * else.
 */
const anna = aClient({ joinedAt: TODAY });
const books = (slices: Partial<AppState>) => aState({ clients: [anna], ...slices });
/**
 * Undefined when the kind is not raised. With several clients the first match wins, so the others
 * must not raise the same kind.
 */
const signalOf = (kind: AttentionKind, slices: Partial<AppState>) =>
  collectAttentionSignals(books(slices), NOW).find(({ type }) => type === kind);

const owing = (priceSnapshot: number) => ({ activeContracts: [aContract({ priceSnapshot })] });
const heldDaysAgo = (days: number) => ({ sessions: [aSession({ status: 'solo', date: addDays(TODAY, -days) })] });
/**
 * The first status falls on yesterday and each next one a day earlier, so none of them is today's.
 */
const attending = (...statuses: SessionStatus[]) => ({
  sessions: statuses.map((status, i) => aSession({ id: `se${i}`, status, date: addDays(TODAY, -1 - i) })),
});
const left = (...counts: number[]) => ({
  activeContracts: counts.map((sessionsLeft, i) => aContract({ id: `ac${i}`, sessionsLeft, priceSnapshot: 0 })),
});
/**
 * The mother is archived and raises no signals herself, yet her package still counts for the
 * client she pays for.
 */
const besidePayers = (own: number, payers: number) => ({
  clients: [{ ...anna, payerClientId: 'mother' }, aClient({ id: 'mother', status: 'archived' })],
  activeContracts: [
    aContract({ sessionsLeft: own }),
    aContract({ id: 'payers', clientId: 'mother', sessionsLeft: payers }),
  ],
});
/**
 * The payer has left but her ward has not, so the packages are shared and their renewal still
 * matters.
 */
const leftPayer = {
  ...left(0),
  clients: [{ ...anna, hasLeft: true }, aClient({ id: 'ward', payerClientId: anna.id })],
};
/**
 * The son joined today, or his own inactivity would show up where none is expected.
 */
const payingForSon = { clients: [aClient(), aClient({ id: 'son', payerClientId: 'c1', joinedAt: TODAY })] };
const expiringIn = (days: number): Partial<AppState> => ({
  regulation: { ...defaultRegulation(), enabledClauses: ['package_expiry_grace'], packageExpiryGraceDays: 3 },
  activeContracts: [aContract({ expiryDate: addDays(TODAY, days) })],
});
/**
 * In milliseconds, to stand on either side of the bound: three days exactly still raise the
 * signal, one more millisecond does not.
 */
const boughtAgo = (ms: number) => ({
  programPurchases: [aProgramPurchase({ createdAt: new Date(NOW.getTime() - ms).toISOString() })],
});
/**
 * The messages are a minute apart in the order given, so the last author decides: after "coach,
 * client" a question is open, after "client, coach" it is answered.
 */
const asked = (date: string, ...authors: ('client' | 'coach')[]) => ({
  sessions: [aSession({ date })],
  workoutMessages: authors.map((author, i) =>
    aMessage({ id: `wm${i}`, author, createdAt: `2026-03-01T10:0${i}:00.000Z` }),
  ),
});

describe('signals', () => {
  it.each<[AttentionKind, string, Partial<AppState>, string | undefined]>([
    ['client_debt', '5000', owing(5000), 'high'],
    ['client_debt', '4999.99', owing(4999.99), 'medium'],
    ['client_inactive', '21 days', heldDaysAgo(21), undefined],
    ['client_inactive', '22 days', heldDaysAgo(22), 'medium'],
    ['client_inactive', '31 days', heldDaysAgo(31), 'high'],
    ['client_inactive', '61 days', heldDaysAgo(61), 'critical'],
    ['client_inactive', 'on pause', { ...heldDaysAgo(61), clients: [aClient({ status: 'paused' })] }, undefined],
    ['client_inactive', 'never trained', { clients: [aClient()] }, 'high'],
    ['client_inactive', 'never trained, but booked', { clients: [aClient()], sessions: [aSession()] }, undefined],
    ['client_inactive', 'never trained, but pays for another', payingForSon, undefined],
    ['client_inactive', 'pays for another and used to train', { ...payingForSon, ...heldDaysAgo(61) }, 'critical'],
    ['session_today', 'in two hours', { sessions: [aSession({ time: '14:00' })] }, 'critical'],
    ['session_today', 'a minute later', { sessions: [aSession({ time: '14:01' })] }, 'high'],
    ['client_no_show', 'left planned', attending('planned'), 'critical'],
    ['package_expired', 'all used', left(0, -1), 'critical'],
    ['package_expired', 'of one who has left', { ...left(0), clients: [{ ...anna, hasLeft: true }] }, undefined],
    ['package_expired', 'of a payer who has left, and her ward has not', leftPayer, 'critical'],
    ['package_expired', 'another one runs', left(0, 5), undefined],
    ['package_expiring', 'one left', left(1), 'critical'],
    ['package_expiring', 'three left', left(3), 'high'],
    ['package_expiring', 'four left', left(4), undefined],
    ['package_expiring', 'the next one is sold', left(1, 5), undefined],
    ['package_expired', "his payer's has sessions left", besidePayers(0, 5), undefined],
    ['package_expired', "his payer's is used up too", besidePayers(0, 0), 'critical'],
    ['package_expiring', "his payer's has sessions left", besidePayers(1, 5), undefined],
    ['package_expiry_date', 'in 8 days', expiringIn(8), undefined],
    ['package_expiry_date', 'today', expiringIn(0), 'high'],
    ['package_expiry_date', 'yesterday', expiringIn(-1), 'critical'],
    ['session_without_package', 'held', attending('done'), 'high'],
    [
      'session_without_package',
      'not to be charged',
      { sessions: [aSession({ status: 'done', contractId: null })] },
      undefined,
    ],
    [
      'session_without_package',
      'with a former coach',
      { sessions: [aSession({ status: 'done', fromPastCoach: true })] },
      undefined,
    ],
    ['low_attendance', 'too few to judge', attending('no_show', 'no_show', 'no_show', 'no_show'), undefined],
    ['low_attendance', '60 %', attending('done', 'done', 'solo', 'no_show', 'cancelled'), undefined],
    ['low_attendance', '40 %', attending('done', 'done', 'no_show', 'no_show', 'cancelled'), 'medium'],
    ['low_attendance', '20 %', attending('done', 'no_show', 'no_show', 'no_show', 'cancelled'), 'high'],
    ['program_purchase', 'three days ago', boughtAgo(3 * 86_400_000), 'medium'],
    ['program_purchase', 'earlier', boughtAgo(3 * 86_400_000 + 1), undefined],
    ['client_workout_question', 'about today', asked(TODAY, 'coach', 'client'), 'high'],
    ['client_workout_question', 'about yesterday', asked('2026-03-04', 'client'), 'medium'],
    ['client_workout_question', 'answered', asked(TODAY, 'client', 'coach'), undefined],
    ['client_workout_question', 'in a closed chat', asked('2026-03-02', 'client'), undefined],
    [
      'body_composition_due',
      'none this month',
      { bodyCompositionAnalyses: [anAnalysis({ measuredOn: '2026-02-20' })] },
      'low',
    ],
    ['body_composition_due', 'never measured', {}, undefined],
    ['client_debt', 'in the archive', { ...owing(5000), clients: [aClient({ status: 'archived' })] }, undefined],
  ])('%s: %s', (kind, _, slices, priority) => {
    // The optional chain turns a missing signal into undefined, so one check serves the rows with
    // a priority and those without.
    expect(signalOf(kind, slices)?.priority).toBe(priority);
  });

  it('say what happened', () => {
    // Numbers come formatted with non-breaking spaces, which would not equal the plain ones typed
    // below.
    const said = (kind: AttentionKind, slices: Partial<AppState>) => signalOf(kind, slices)?.whyNow.replace(/\s/g, ' ');
    expect(said('package_expiry_date', expiringIn(-1))).toBe('Срок вышел 4 марта. Занятия сгорят через 3 дн.');
    // Both packages carry the sample's name of 10 sessions. Only the newer one has a total of 8,
    // so the 8 in the text shows which one is described.
    const [first, last] = [aContract({ sessionsLeft: 0 }), aContract({ id: 'ac2', sessionsLeft: 0, sessionsTotal: 8 })];
    expect(said('package_expired', { activeContracts: [first, { ...last, createdAt: NOW.toISOString() }] })).toBe(
      'Пакет «10 занятий» — использованы все 8 занятий',
    );
    expect(said('client_inactive', { clients: [aClient({ joinedAt: addDays(TODAY, -24) })] })).toBe(
      'Карточка создана 24 дня назад, тренировок ещё не было',
    );
    const withReceipt = aClaim({ receiptPath: 'c/r.jpg' });
    expect(said('payment_claim', { paymentClaims: [withReceipt] })).toBe('Оплатил 5 000 ₽ и приложил чек');
    expect(said('payment_claim', { paymentClaims: [aClaim()] })).toBe('Сообщил об оплате 5 000 ₽');
    // Two claims of 5 000 add up to 10 000. Receipts are mentioned because both have one; the next
    // case has one with and one without, and drops them.
    expect(said('payment_claim', { paymentClaims: [withReceipt, { ...withReceipt, id: 'pcl2' }] })).toBe(
      '2 оплаты на 10 000 ₽ с чеками',
    );
    expect(said('payment_claim', { paymentClaims: [withReceipt, aClaim({ id: 'pcl2' })] })).toBe(
      '2 оплаты на 10 000 ₽',
    );
    expect(said('client_workout_question', asked(TODAY, 'client'))).toBe(
      'Спрашивает в чате тренировки сегодня, 10:00: «Привет»',
    );
    const asksBefore = (time: string) =>
      signalOf('client_workout_question', { ...asked(TODAY, 'client'), sessions: [aSession({ date: TODAY, time })] });
    expect(asksBefore('12:01')?.nextAction).toBe('Ответьте до начала — вопрос про тренировку сегодня');
    expect(asksBefore('12:00')?.nextAction).toBe('Ответьте в чате тренировки');
    const bodyMeasurements = [
      aMeasurement({ addedBy: 'client' }),
      aMeasurement({ id: 'bm2', addedBy: 'client', measuredOn: '2026-02-02', createdAt: NOW.toISOString() }),
    ];
    expect(said('client_body_measurement_added', { bodyMeasurements })).toBe(
      'Клиент добавил замер от 2 февраля 2026 · новых замеров: 2',
    );
    expect(signalOf('package_purchase', { packagePurchases: [aPackagePurchase()] })?.nextAction).toMatch(
      /не хватает 8\s000/,
    );
  });
});

describe('the queue', () => {
  const kindsOf = (slices: Partial<AppState>, hidden: AttentionKind[] = []) =>
    buildAttentionQueue(books(slices), NOW, hidden).map((item) => signalsOfItem(item).map(({ type }) => type));
  const indebtedAndAsking = { ...owing(5000), bookingRequests: [aBookingRequest()] };

  // Money goes ahead at equal priority. Hidden kinds are dropped before grouping, so the request
  // takes the lead instead of vanishing with the debt.
  it('lets money lead among equals, and the next signal when money is hidden', () => {
    expect(kindsOf(indebtedAndAsking)).toEqual([['client_debt', 'booking_request']]);
    expect(kindsOf(indebtedAndAsking, ['client_debt'])).toEqual([['booking_request']]);
  });

  it('does not call a client inactive whose package has run out', () => {
    // Seventy days would be a critical inactivity by itself; grouping drops that signal beside a
    // package that has run out.
    expect(kindsOf({ ...left(0), ...heldDaysAgo(70) })).toEqual([['package_expired']]);
  });

  it('hides a snoozed item until its moment, or until more urgent news leads', () => {
    // The key is the leading kind and the client, the same as the id of the item.
    const until = (ms: number) => ({
      attentionSnooze: {
        'client_debt:c1': { snoozedUntil: new Date(NOW.getTime() + ms).toISOString(), updatedAt: '' },
      },
    });
    expect(kindsOf({ ...owing(100), ...until(1) })).toEqual([]);
    expect(kindsOf({ ...owing(100), ...until(0) })).toEqual([['client_debt']]);
    // The session now leads, so the item's id begins with session_today and the snooze of
    // client_debt does not match it.
    expect(kindsOf({ ...owing(100), ...until(1), sessions: [aSession()] })).toEqual([['session_today', 'client_debt']]);
  });

  // The minutes count from NOW, and the item was put off at -60: a claim at -61 is old, one at -59
  // is news, and so is one half a minute ahead of the clock.
  it.each([
    ['before', -61, []],
    ['since', -59, [['client_debt', 'payment_claim']]],
    ['this minute', 0.5, [['client_debt', 'payment_claim']]],
  ])('an item that was put off an hour ago, and what the client has sent %s', (_, minutes, kinds) => {
    const after = (time: number) => new Date(NOW.getTime() + time * 60_000).toISOString();
    // The snooze has an hour to run, so only news can bring the item back. A signal with no date
    // of its own is dated NOW, which does not count.
    const attentionSnooze = { 'client_debt:c1': { snoozedUntil: after(60), updatedAt: after(-60) } };
    const paymentClaims = [aClaim(), aClaim({ id: 'pcl2', createdAt: after(minutes) })];
    expect(kindsOf({ ...owing(5000), paymentClaims, attentionSnooze })).toEqual(kinds);
  });

  it('an item is put off with all that it shows, also on a phone whose clock is slow', () => {
    const paymentClaims = [aClaim({ createdAt: new Date(NOW.getTime() + 60_000).toISOString() })];
    const [item] = buildAttentionQueue(books({ paymentClaims }), NOW);
    const snoozedUntil = new Date(NOW.getTime() + 3_600_000).toISOString();
    // Put off at 12:01, the later of the clock and the claim. With 12:00 the claim would be newer
    // than the snooze and bring the item back at once.
    const attentionSnooze = item && { [item.id]: { snoozedUntil, updatedAt: momentOfPuttingOff(item, NOW) } };
    expect(kindsOf({ paymentClaims, ...(attentionSnooze && { attentionSnooze }) })).toEqual([]);
  });

  it('orders by urgency and deadline, and shows twelve', () => {
    const clients = Array.from({ length: 13 }, (_, i) => aClient({ id: `c${i}`, joinedAt: TODAY }));
    // Session times run from 22:00 for c0 down to 10:00 for c12. At noon those up to 14:00 are
    // critical, which is c8 to c12, the past ones included.
    const sessions = clients.map(({ id }, i) => aSession({ id: `se${i}`, clientId: id, time: `${22 - i}:00` }));
    const activeContracts = [aContract({ clientId: 'c0' })];
    const page = attentionQueuePage(buildAttentionQueue(books({ clients, sessions, activeContracts }), NOW));
    // The critical ones come by start time. Among the high ones c0 leads in spite of its 22:00,
    // because its package raises a money signal; then c7 at 15:00 to c2 at 20:00. The thirteenth,
    // c1, is cut off.
    expect(page.visibleItems.map(({ clientId }) => clientId).join(' ')).toBe('c12 c11 c10 c9 c8 c0 c7 c6 c5 c4 c3 c2');
    expect(page).toMatchObject({ hiddenCount: 1, totalCount: 13 });
  });

  it('rings once for each request of those in the list, and once for any other kind that is in the bell', () => {
    // The last request belongs to a client with no item in the queue, so it must not ring.
    const requests = ['c1', 'c1', 'c1', 'put off'].map((clientId) => aBookingRequest({ clientId }));
    const items = buildAttentionQueue(books({ ...indebtedAndAsking, packagePurchases: [aPackagePurchase()] }), NOW);
    // Three requests of c1 and one package purchase make 4; the debt is not in the default bell.
    expect(attentionBellCount(items, DEFAULT_ATTENTION_PREFS, requests)).toBe(4);
    expect(attentionBellCount(items, { hiddenOnHome: [], inBell: ['client_debt'] }, requests)).toBe(1);
  });
});

// "toString" is inherited by plain objects but is no kind. With a broken inBell the valid
// hiddenOnHome is given up too, and toBe asks for the default object itself.
it('stored preferences keep the known kinds, and a broken record falls back as a whole', () => {
  expect(parseAttentionPrefs({ hiddenOnHome: ['client_debt', 'toString'], inBell: [] })).toEqual({
    hiddenOnHome: ['client_debt'],
    inBell: [],
  });
  expect(parseAttentionPrefs({ hiddenOnHome: ['client_debt'], inBell: 1 })).toBe(DEFAULT_ATTENTION_PREFS);
});

// Ten minutes past midnight, tomorrow still means the 6th, not the coming morning. Where the
// clocks go forward on 29 March, adding 72 hours would give 19:30 instead of 18:30.
it.each([
  ['tomorrow', new Date(2026, 2, 5, 0, 10), new Date(2026, 2, 6, 9)],
  ['3d', new Date(2026, 2, 27, 18, 30), new Date(2026, 2, 30, 18, 30)],
] as const)('a snooze of %s goes by the calendar', (preset, now, until) => {
  expect(attentionSnoozeUntil(preset, now)).toBe(until.toISOString());
});
