/*
 * Checks the texts and the decisions of the notices against small sample states. Most cases are
 * table rows that `expectLines` runs: it builds a baseline, lays the change over it and compares
 * the whole digest of client c1, including the order of its lines. The rest call
 * `diffSeenSchedule`, `findFreedSlots` and the coach's request lines directly. The expected texts
 * lean on the defaults of the sample builders, such as a session on 5 March at 10:00, so changing
 * a default breaks many rows at once.
 */
import { describe, expect, it } from 'vitest';
import type { AppState } from '@/model/records/appState';
import type { Session } from '@/model/records/session';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import {
  aBookingRequest,
  aCancelRequest,
  aClient,
  aContract,
  aMessage,
  anEntry,
  aPayment,
  aProgram,
  aSession,
  aState,
  aWorkingRule,
} from '@/model/testing/samples';
import { buildClientDigests } from './clientDigests';
import { findFreedSlots } from './freedSlots';
import { bookingRequestNoticeLine, counterAcceptedNoticeLine } from './requestNotices';
import { diffSeenSchedule, type SeenSlot } from './scheduleChanges';

/**
 * Every sample date is relative to this day. A session on 27 February itself is still told of,
 * while one on the 26th counts as past.
 */
const TODAY = '2026-02-27';
const MOMENT = '2026-02-27T09:00:00.000Z';

/**
 * The ids follow the order of the arguments, not the dates: in `on('03-10', '03-03')` new0 is the
 * later session. The plan cases refer to sessions by these ids.
 */
const on = (...days: string[]) => days.map((day, index) => aSession({ id: `new${index}`, date: `2026-${day}` }));
const one = (fields?: Partial<Session>) => ({ sessions: [aSession(fields)] });

/** What was, what the coach changed, and the lines of the first client; a no-break space is written "_". */
type Case = [name: string, before: Partial<AppState>, change: Partial<AppState>, lines: string[]];

/**
 * The name is skipped in the destructuring because `it.each` has already used it for the title.
 */
function expectLines(...[, before, change, lines]: Case) {
  // `before` is spread last, so a case can replace the client too, as the archived one does.
  const baseline = aState({ clients: [aClient()], ...before });
  // The change is laid over the baseline one level deep: a slice it names is replaced whole, and
  // every other slice stays the same array or object in both states. A row therefore has to repeat
  // the records that should survive in a slice it changes.
  const digests = buildClientDigests(baseline, { ...baseline, ...change }, TODAY);
  const expected = lines.map((line) => line.replaceAll('_', '\u00a0'));
  // Without expected lines the result must be an empty array, not a digest with no lines.
  // Otherwise exactly one digest is allowed, so a line for a second client would fail the case as
  // well.
  expect(digests).toEqual(lines.length > 0 ? [{ clientId: 'c1', lines: expected }] : []);
}

describe('the digest', () => {
  // Shares date and time with the default session and differs in id and client, which makes the
  // two a pair.
  const partner = aSession({ id: 'se2', clientId: 'c2' });

  // Three new sessions are listed one by one in order of date, though the slice holds them in
  // reverse; four are summed up in one line with their first and last day. In «four, and one
  // deleted» the ids new0 to new3 replace se1, so its loss is told first and the summary follows.
  // A session handed to another client reads as cancelled for the first one, at its old hour of
  // 10:00 and not at the new 12:00.
  it.each<Case>([
    [
      'three new sessions',
      {},
      { sessions: on('03-10', '03-03', '02-27') },
      ['27 февраля', '3 марта', '10 марта'].map((day) => `Тренировка назначена: ${day} · 10:00`),
    ],
    [
      'four, and one deleted',
      one(),
      { sessions: on('03-03', '03-10', '03-17', '03-24') },
      ['Тренировка отменена: 5 марта · 10:00', 'Тренировки назначены: 4 — с 3 по 24_марта'],
    ],
    [
      'four on one date',
      {},
      { sessions: on('03-03', '03-03', '03-03', '03-03') },
      ['Тренировки назначены: 4 — 3_марта'],
    ],
    [
      'four across months',
      {},
      { sessions: on('02-28', '03-01', '03-02', '03-03') },
      ['Тренировки назначены: 4 — с 28_февраля по 3_марта'],
    ],
    ['a move', one(), one({ time: '12:00' }), ['Тренировка перенесена: 5 марта · 10:00 → 5 марта · 12:00']],
    [
      'handed to another client',
      one(),
      one({ clientId: 'c2', time: '12:00' }),
      ['Тренировка отменена: 5 марта · 10:00'],
    ],
    ['held', one(), one({ status: 'done' }), []],
    ['in the past', one({ date: '2026-02-26' }), { sessions: [] }, []],
    ['an archived client', { clients: [aClient({ status: 'archived' })] }, one(), []],
    [
      'the partner drops out',
      { sessions: [aSession(), partner] },
      { sessions: [aSession(), { ...partner, status: 'cancelled' }] },
      ['5 марта · 10:00 — вдвоём не получится: второго клиента не будет, ваша тренировка остаётся'],
    ],
    [
      'the partner is replaced',
      { sessions: [aSession(), partner] },
      { sessions: [aSession(), { ...partner, clientId: 'c3' }] },
      [],
    ],
  ])('of sessions: %s', expectLines);

  // Asks to move se1 to 12:00. Each case adds the status it needs.
  const move = aBookingRequest({ kind: 'reschedule', targetSessionId: 'se1', time: '12:00' });
  const booked = aBookingRequest({ status: 'confirmed', sessionId: 'se1' });
  // A baseline where the booking and the move were both confirmed earlier. The cases change only
  // the sessions after it, so the requests are equal on both sides and any line must come from
  // what happened to se1 itself.
  const granted = (fields: Partial<Session>) => ({
    ...one(fields),
    bookingRequests: [booked, { ...move, status: 'confirmed' as const }],
  });
  // A move that carries the hour the session had before it, 5 March at 10:00. The session already
  // stands at 12:00 in that case, yet the expected line still names 10:00 as the start of the
  // move.
  const later = {
    ...move,
    status: 'confirmed' as const,
    createdAt: '2026-03-02T10:00:00.000Z',
    priorDate: '2026-03-05',
    priorTime: '10:00',
  };
  // Keeps its first hour, 5 March at 10:00, beside the offered one, 6 March at 18:00. Once the
  // offer is accepted, the lines are expected to name the offered hour.
  const offered = aBookingRequest({ counterDate: '2026-03-06', counterTime: '18:00' });

  // The status of a request alone does not decide the line; the session has to agree with it. A
  // confirmed booking whose session is cancelled reads as declined, and so does a confirmed
  // cancellation whose session is still planned. A booking confirmed for 10:00 while the session
  // stands at 16:00 becomes an ordinary move from 10:00 to 16:00. An accepted offer that is
  // confirmed at the agreed hour gives no line at all.
  it.each<Case>([
    [
      'a booking confirmed',
      { bookingRequests: [aBookingRequest()] },
      { ...one(), bookingRequests: [booked] },
      ['🟢 Запись: чт 5 марта · 10:00 — тренер подтвердил'],
    ],
    [
      'a cancellation confirmed',
      { ...one(), bookingRequests: [aCancelRequest()] },
      { ...one({ status: 'cancelled' }), bookingRequests: [aCancelRequest({ status: 'confirmed' })] },
      ['🔴 Отмена: чт 5 марта · 10:00 — тренер подтвердил'],
    ],
    [
      'a move confirmed',
      { ...one(), bookingRequests: [move] },
      { ...one({ time: '12:00' }), bookingRequests: [{ ...move, status: 'confirmed' }] },
      ['🟡 Перенос: чт 5 марта · 10:00 → 12:00 — тренер подтвердил'],
    ],
    [
      'moved on by the coach afterwards',
      granted({ time: '12:00' }),
      one({ time: '13:00' }),
      ['Тренировка перенесена: 5 марта · 12:00 → 5 марта · 13:00'],
    ],
    [
      'and back',
      granted({ time: '13:00' }),
      one({ time: '12:00' }),
      ['Тренировка перенесена: 5 марта · 13:00 → 5 марта · 12:00'],
    ],
    [
      'a booked hour brought back',
      granted({ status: 'cancelled' }),
      one({ time: '12:00' }),
      ['Тренировка назначена: 5 марта · 12:00'],
    ],
    ['a booked hour that was held by a slip', granted({ status: 'done' }), one(), []],
    ['also long after a move', granted({ status: 'done', time: '13:00' }), one({ time: '13:00' }), []],
    [
      'and is moved at once',
      granted({ status: 'done' }),
      one({ time: '12:00' }),
      ['Тренировка перенесена: 5 марта · 10:00 → 5 марта · 12:00'],
    ],
    [
      'a booking confirmed, and the hour moved',
      { bookingRequests: [aBookingRequest()] },
      { ...one({ time: '16:00' }), bookingRequests: [booked] },
      ['Тренировка перенесена: 5 марта · 10:00 → 5 марта · 16:00'],
    ],
    [
      'or moved as the client has asked since',
      { bookingRequests: [aBookingRequest()] },
      { ...one({ time: '12:00' }), bookingRequests: [booked, later] },
      [
        '🟢 Запись: чт 5 марта · 10:00 — тренер подтвердил',
        '🟡 Перенос: чт 5 марта · 10:00 → 12:00 — тренер подтвердил',
      ],
    ],
    [
      'or taken out',
      { bookingRequests: [aBookingRequest()] },
      { ...one({ status: 'cancelled' }), bookingRequests: [booked] },
      ['🟢 Запись: чт 5 марта · 10:00 — тренер отклонил'],
    ],
    [
      'a booking declined whose hour the coach has entered himself',
      { bookingRequests: [aBookingRequest()] },
      { ...one(), bookingRequests: [aBookingRequest({ status: 'declined' })] },
      ['Тренировка назначена: 5 марта · 10:00'],
    ],
    [
      'a cancellation and a move taken back',
      { ...one(), bookingRequests: [aCancelRequest(), move] },
      {
        ...one(),
        bookingRequests: [aCancelRequest({ status: 'confirmed' }), { ...move, status: 'confirmed' }],
      },
      [
        '🔴 Отмена — тренер отклонил, тренировка 5 марта · 10:00 в силе',
        '🟡 Перенос на 12:00 — тренер отклонил, тренировка остаётся 5 марта · 10:00',
      ],
    ],
    [
      'a move declined',
      { ...one(), bookingRequests: [move] },
      { bookingRequests: [{ ...move, status: 'declined' }] },
      ['🟡 Перенос на 12:00 — тренер отклонил, тренировка остаётся 5 марта · 10:00'],
    ],
    [
      'a move declined after the session was cancelled',
      { ...one({ status: 'cancelled' }), bookingRequests: [move] },
      { ...one({ status: 'cancelled' }), bookingRequests: [{ ...move, status: 'declined' }] },
      ['🟡 Перенос: чт 5 марта · 10:00 → 12:00 — тренер отклонил'],
    ],
    [
      'another time offered',
      { bookingRequests: [aBookingRequest()] },
      { bookingRequests: [{ ...offered, status: 'countered' }] },
      ['Тренер предлагает: 6 марта · 18:00'],
    ],
    [
      'an accepted offer confirmed',
      { bookingRequests: [{ ...offered, status: 'accepted' }] },
      {
        ...one({ date: '2026-03-06', time: '18:00' }),
        bookingRequests: [{ ...offered, status: 'confirmed', sessionId: 'se1' }],
      },
      [],
    ],
    [
      'or confirmed, and taken out',
      { bookingRequests: [{ ...offered, status: 'accepted' }] },
      { bookingRequests: [{ ...offered, status: 'confirmed' }] },
      ['🟢 Запись: пт 6 марта · 18:00 — тренер отклонил'],
    ],
    [
      'an accepted one declined',
      { bookingRequests: [aBookingRequest({ status: 'accepted' })] },
      { bookingRequests: [aBookingRequest({ status: 'declined' })] },
      ['🟢 Запись: чт 5 марта · 10:00 — тренер отклонил'],
    ],
  ])('of requests: %s', expectLines);

  // Listed from the latest to the earliest, new0 on 4 March down to new3 on 1 March, while the
  // expected lines run upwards by date. All four point to the same program day, so one changed
  // entry touches each of them.
  const sessions = on('03-04', '03-03', '03-02', '03-01').map((session) => ({
    ...session,
    programId: 'p1',
    dayId: 'd1',
  }));
  // Used with 3 in the baseline and 4 in the change, which makes the number of sets the only
  // difference between the two programs.
  const withSets = (sets: number) => ({
    programs: [aProgram({ days: [{ id: 'd1', name: 'А', exercises: [anEntry({ sets })] }] })],
  });
  // The days must be given in ascending order, as the lines are compared in order.
  const updated = (...days: number[]) => days.map((day) => `План тренировки обновлён: ${day} марта · 10:00`);

  // Four changed plans are merged into one count. With new0 live in the baseline, 4 March drops
  // out, although the change ends that workout, and the three that remain are listed singly. An
  // override for new0 and an exercise order for new1 each count as a changed plan, on 4 and 3
  // March. A program that cannot be found is still announced, without its name.
  it.each<Case>([
    ['four plans', { sessions, ...withSets(3) }, withSets(4), ['План обновлён у 4 тренировок']],
    [
      'without the live one',
      { sessions, ...withSets(3), activeWorkoutSessionId: 'new0' },
      { ...withSets(4), activeWorkoutSessionId: null },
      updated(1, 2, 3),
    ],
    [
      'an override and an order',
      { sessions },
      {
        sessionExerciseOverrides: [{ sessionId: 'new0', programExerciseId: 'pe1', sets: 5 }],
        sessionExerciseOrders: { new1: ['entry:pe1'] },
      },
      updated(3, 4),
    ],
    ['a program', withSets(3), { clients: [aClient({ programId: 'p1' })] }, ['Назначена программа «Сила»']],
    ['a program that is gone', {}, { clients: [aClient({ programId: 'p1' })] }, ['Назначена новая программа']],
  ])('of plans: %s', expectLines);

  // Replaces the whole slice with one contract. Used on both sides of a row, it gives the same
  // default id, so the two are compared as one package.
  const contract = (fields: Parameters<typeof aContract>[0]) => ({ activeContracts: [aContract(fields)] });

  // In the first row the default payment is missing afterwards and so is told as deleted, the
  // refund is told as added, and the pending payment and the one of client c2 are left out. The
  // resumed package shows the fixed order of its lines: status, then total, then date. A date that
  // moves during the pause stays untold, but it is told on leaving the pause even when it did not
  // change just then.
  it.each<Case>([
    [
      'payments',
      { payments: [aPayment()] },
      {
        payments: [
          aPayment({ id: 'a', kind: 'refund', amount: 500 }),
          aPayment({ id: 'b', status: 'pending' }),
          aPayment({ id: 'c', clientId: 'c2' }),
        ],
      },
      ['Возврат записан: 500\u00a0₽', 'Запись об оплате удалена: 20_000\u00a0₽ от 1 марта'],
    ],
    ['a payment corrected', { payments: [aPayment()] }, { payments: [aPayment({ note: 'наличными' })] }, []],
    [
      'a new package',
      {},
      contract({ sessionsTotal: 8.5, expiryDate: '2026-04-30' }),
      ['Новый пакет «10 занятий»: 8,5 трен., до 30_апреля'],
    ],
    ['one that is completed already', {}, contract({ status: 'completed' }), []],
    [
      'a resumed one',
      contract({ status: 'paused', expiryDate: '2026-04-01' }),
      contract({ sessionsTotal: 12, expiryDate: '2026-04-08' }),
      [
        'Пакет «10 занятий» снова действует',
        'Пакет «10 занятий»: теперь 12 трен.',
        'Пакет «10 занятий» действует до 8_апреля',
      ],
    ],
    [
      'one that was prolonged in its pause',
      contract({ status: 'paused', expiryDate: '2026-04-01' }),
      contract({ status: 'paused', expiryDate: '2026-04-08' }),
      [],
    ],
    [
      'one that a pause has not moved',
      contract({ status: 'paused', expiryDate: '2026-04-08' }),
      contract({ expiryDate: '2026-04-08' }),
      ['Пакет «10 занятий» снова действует', 'Пакет «10 занятий» действует до 8_апреля'],
    ],
    ['an activated one', contract({ status: 'pending' }), contract({ expiryDate: '2026-04-08' }), []],
  ])('of money: %s', expectLines);

  // `configuredAt` is all that this adds to the default rules; the row with rules never configured
  // leaves it out and expects silence in spite of an override.
  const regulation = { ...defaultRegulation(), configuredAt: MOMENT };
  // The window of 6 hours is what makes a difference to the client. The next row changes only the
  // reason and the time of the override and expects no line.
  const override = { clientId: 'c1', overriddenAt: MOMENT, cancellationWindowHours: 6 };
  // Has no `addedBy`, so the measurement is told. The analysis made from it is marked as added by
  // the client, who needs no notice of his own entry.
  const record = { id: 'b1', clientId: 'c1', measuredOn: TODAY, createdAt: MOMENT };
  // `as const` keeps the metric a literal type, which the typed state can accept where a plain
  // string would be too wide.
  const goal = { clientId: 'c1', metric: 'weightKg', value: 60, updatedAt: MOMENT } as const;

  // The body of 121 letters is one over the limit of 120. The expected quote has 119 letters and
  // the ellipsis, so the ellipsis counts towards the limit. The second message in that row is the
  // client's own and is left out. An exercise card that names no exercise points to the chat
  // instead.
  it.each<Case>([
    [
      'his own rules',
      { regulation },
      { clientPolicyOverrides: [override] },
      ['Правила занятий обновлены — загляните в «Регламент»'],
    ],
    [
      'only their reason',
      { regulation, clientPolicyOverrides: [override] },
      { clientPolicyOverrides: [{ ...override, reason: 'друг', overriddenAt: '' }] },
      [],
    ],
    ['rules never configured', {}, { clientPolicyOverrides: [override] }, []],
    [
      'a long message',
      one(),
      { workoutMessages: [aMessage({ body: 'я'.repeat(121) }), aMessage({ id: 'wm2', author: 'client' })] },
      [`Сообщение от тренера (тренировка 5 марта · 10:00): «${'я'.repeat(119)}…»`],
    ],
    [
      'a card of nothing',
      {},
      { workoutMessages: [aMessage({ kind: 'exercise' })] },
      ['Тренер предлагает упражнение: см. чат тренировки'],
    ],
    [
      'body data',
      { bodyCompositionGoals: [goal] },
      {
        bodyMeasurements: [record],
        bodyCompositionAnalyses: [{ ...record, device: '', addedBy: 'client' }],
        bodyCompositionGoals: [{ ...goal, value: 59 }],
      },
      ['Новый замер от 27 февраля', 'Цели по показателям обновлены'],
    ],
  ])('of the rest: %s', expectLines);

  it('has nothing to tell of an equal document', () => {
    const state = aState({
      clients: [aClient()],
      sessions,
      regulation,
      payments: [aPayment()],
      ...withSets(3),
      ...contract({}),
    });
    // The clone has equal values but new references everywhere. The shortcuts that compare by
    // identity cannot apply, so the comparisons by id and by value have to find nothing on their
    // own.
    expect(buildClientDigests(state, structuredClone(state), TODAY)).toEqual([]);
  });
});

// In the first row the client has seen nothing yet and se1 now lies before today, so its confirmed
// booking must not bring up a notice. In the second the seen slot is closed, and planning the same
// id for 6 March counts as a new session, not as a move.
it.each<[string, SeenSlot[], Partial<Session>, string[]]>([
  ['a booked hour that was moved to a day that is over', [], { date: '2026-02-26' }, []],
  [
    'a missed hour that is planned anew',
    [{ id: 'se1', date: '2026-02-26', time: '10:00', closed: true }],
    { date: '2026-03-06' },
    ['added'],
  ],
])('at home, the schedule tells of %s', (_, seen, fields, kinds) => {
  // Only the row with nothing seen gets the confirmed booking; the other one has to work without
  // any request.
  const bookingRequests = seen.length > 0 ? [] : [aBookingRequest({ status: 'confirmed', sessionId: 'se1' })];
  const comparison = { seen, sessions: [aSession(fields)], bookingRequests, todayISO: TODAY, clientId: 'c1' };
  expect(diffSeenSchedule(comparison).map(({ kind }) => kind)).toEqual(kinds);
});

describe('freed slots', () => {
  // Another client's session at the default hour unless the fields say otherwise, so with no
  // fields it pairs with `aSession()`.
  const other = (fields: Partial<Session>) => aSession({ id: 'se2', clientId: 'c2', ...fields });
  // Starts at 23:00 and takes an hour and a half, so it ends at 00:30 on the next day.
  const late = aSession({ time: '23:00', durationHours: 1.5 });

  // Moving from 10:00 to 11:00 frees the old hour, because spans that only touch do not overlap;
  // moving to 10:30 does not, since the session still covers its second half. Two deleted sessions
  // of a pair free one slot, not two. In the last row the late session runs from minute 1380 to
  // 1470 and the other starts on the next day at minute 1440, so the slot counts as taken.
  it.each<[string, Session[], Session[], string[]]>([
    ['cancelled', [late], [{ ...late, status: 'cancelled' }], ['23:00-00:30']],
    ['moved to the next hour', [aSession()], [aSession({ time: '11:00' })], ['10:00-11:00']],
    ['moved by half an hour', [aSession()], [aSession({ time: '10:30' })], []],
    ['a pair deleted', [aSession(), other({})], [], ['10:00-11:00']],
    ['marked as held', [aSession()], [aSession({ status: 'done' })], []],
    ['in the past', [aSession({ date: '2026-02-26' })], [], []],
    ['replaced in the last hour of the day', [aSession({ time: '23:00' })], [other({ time: '23:00' })], []],
    ['taken after midnight', [late], [other({ date: '2026-03-06', time: '00:00' })], []],
  ])('%s', (_, before, after, freed) => {
    const slots = findFreedSlots({ sessions: before }, aState({ sessions: after }), TODAY);
    expect(slots.map(({ start, end }) => `${start}-${end}`)).toEqual(freed);
  });

  it('lie between two others, where slots of 45 minutes follow each other', () => {
    // The time doubles as the id, which keeps the two neighbours apart.
    const neighbours = ['09:15', '10:45'].map((time) => other({ id: time, time }));
    // With 45 minutes the first neighbour ends at 10:00 and the freed slot at 10:45, just where
    // the second begins. Counted as full hours, 09:15 would run to 10:15 and hide the slot.
    const availabilityRules = [aWorkingRule({ slotDurationMinutes: 45 })];
    const sessions = [aSession(), ...neighbours];
    expect(findFreedSlots({ sessions }, aState({ availabilityRules, sessions: neighbours }), TODAY)).toEqual([
      { date: '2026-03-05', start: '10:00', end: '10:45' },
    ]);
  });

  it('are at most fifty', () => {
    // One session a year from 2027 to 2086: none is past and no two slots are equal, so only the
    // limit can shorten the list.
    const sessions = Array.from({ length: 60 }, (_, index) =>
      aSession({ id: `se${index}`, date: `${2027 + index}-03-05` }),
    );
    // The first fifty in the order of the slice are kept, and the last ten are dropped.
    expect(findFreedSlots({ sessions }, aState(), TODAY).map(({ date }) => date)).toEqual(
      sessions.slice(0, 50).map(({ date }) => date),
    );
  });
});

it('tells the coach what a client did', () => {
  // The third argument is the number of hours that the late remark names. The session list is
  // empty, so the summary has to come from the request itself.
  expect(bookingRequestNoticeLine(aBookingRequest(), [], 2)).toBe(
    '🟢 Запись: чт 5 марта · 10:00 — новая заявка, поздняя — до начала меньше 2 ч',
  );
  expect(counterAcceptedNoticeLine(aBookingRequest({ counterDate: '2026-03-06', counterTime: '18:00' }))).toBe(
    'Предложенное время принято: 6 марта · 18:00',
  );
});
