/*
 * Tests what a client reads about his own account: the moves of money and sessions, his home,
 * rewards and progress, and what he gives up by changing coach. Cases build their data from sample
 * records and override only the fields that matter to them. The current day goes in as an argument
 * where a result depends on it. One table runs the client's and the coach's calculation on the
 * same records, as both have to give the same answer.
 */
import { describe, expect, test } from 'vitest';
import { hasUnpaidSessions } from '@/model/money/balance/balanceSummary';
import { isAllRefunded } from '@/model/money/balance/contractCost';
import { extensionReason } from '@/model/money/packages/expiredPackages';
import { daysUntilBirthday, parseCoachBirthday } from '@/model/profile/coachBirthday';
import type { Contract, ContractEvent } from '@/model/records/contract';
import type { Payment } from '@/model/records/payment';
import type { Session } from '@/model/records/session';
import { aBundle } from '@/model/testing/clientBundle';
import {
  aContract,
  aGrant,
  aMessage,
  anAnalysis,
  anEvent,
  aPayment,
  aProgramPurchase,
  aRewardRule,
  aSession,
  aSet,
} from '@/model/testing/samples';
import type { ClientRewards, LinkedBundle } from './clientBundle';
import { buildClientMoves, filterAccountMoves } from './clientMoves';
import { compositionView } from './compositionView';
import { hasSessionsWithoutPrice, packageSummary, unreadReplies } from './homeSummary';
import { leftWithCoachTexts } from './leftWithCoach';
import { monthFigures } from './progressTexts';
import { rewardsView } from './rewardsView';
import { clientSessionRows } from './sessionRows';

const TODAY = '2026-03-20';

describe('the moves of his account', () => {
  // The size and the rest differ on purpose: the line for a new package shows 10, the one for an
  // expired package takes off the 2 that were left.
  const contract = aContract({ sessionsTotal: 10, sessionsLeft: 2 });
  const sessions = [
    aSession({ id: 'held', status: 'done', date: '2026-02-10' }),
    aSession({ id: 'cancelled', status: 'cancelled' }),
    aSession({ id: 'missed', status: 'no_show' }),
  ];
  // The ward's session has his own client id, and a charge for it carries his first name: «Артём»
  // out of «Артём Смирнов».
  const family = {
    wards: [{ id: 'son', name: 'Артём Смирнов' }],
    wardSessions: [aSession({ id: 'sons', clientId: 'son', status: 'no_show' })],
  };
  const movesOf = (fields: Partial<LinkedBundle>) =>
    buildClientMoves(aBundle({ contracts: [contract], sessions, ...family, ...fields }));
  // The pattern also matches non-breaking spaces, so the expected lines can be typed with plain
  // ones. A move without a value reads as the word null.
  const linesOf = (fields: Partial<LinkedBundle>) =>
    movesOf(fields).map(({ title, value }) => `${title} | ${value}`.replace(/\s/g, ' '));

  // The status of the session picks the title of a charge; without a session the reason does. A
  // session found neither among his own nor among the wards' gets the mark «семья». Where the
  // reason comes from extensionReason(14), its 14 days are shown and not the delta of 31.
  test.each<[Partial<ContractEvent>, string | null]>([
    [{ type: 'session_deducted', sessionId: 'held', delta: 1.5 }, 'Тренировка проведена | −1,5 занятия'],
    [{ type: 'session_deducted', sessionId: 'cancelled' }, 'Поздняя отмена | −1 занятие'],
    [{ type: 'session_deducted', sessionId: 'missed' }, 'Неявка | −1 занятие'],
    [{ type: 'session_deducted', reason: 'late_cancellation' }, 'Поздняя отмена | −1 занятие'],
    [{ type: 'session_deducted', sessionId: 'sons' }, 'Неявка · Артём | −1 занятие'],
    [{ type: 'session_deducted', sessionId: 'unseen' }, 'Тренировка проведена · семья | −1 занятие'],
    [{ type: 'session_deduction_reversed', sessionId: 'held' }, 'Занятие возвращено | +1 занятие'],
    [
      { type: 'session_deduction_reversed', reason: 'Поправка остатка: Подарок' },
      'Поправка остатка: Подарок | +1 занятие',
    ],
    [{ type: 'contract_created' }, 'Пакет оформлен | 10 занятий'],
    [{ type: 'contract_completed', completionReason: 'expired' }, 'Срок пакета истёк | −2 занятия'],
    [{ type: 'contract_completed', completionReason: 'manual' }, 'Пакет закончился | null'],
    [{ type: 'contract_expiry_extended', delta: 7 }, 'Срок продлён | +7 дн.'],
    [{ type: 'contract_expiry_extended', delta: 31, reason: extensionReason(14) }, 'Срок продлён | +14 дн.'],
    // It was still February where the coach was.
    [
      { type: 'contract_expiry_extended', delta: 4, reason: 'Тренер недоступен с 2026-02-20 по 2026-03-03' },
      'Срок продлён | +4 дн.',
    ],
    [{ type: 'contract_activated' }, 'Пакет оформлен | 10 занятий'],
  ])('event %o', (fields, line) => {
    // The sessionId of the sample is dropped, so the cases that name none really test the way
    // without a session.
    const { sessionId: _, ...bare } = anEvent({ contractId: contract.id });
    expect(linesOf({ contractEvents: [{ ...bare, ...fields }] })).toEqual(line ? [line] : []);
  });

  test('two leaves that share days add up to the days by which the package is prolonged', () => {
    const extension = (id: string, contractId: string, delta: number, dates: string) =>
      anEvent({ id, contractId, type: 'contract_expiry_extended', delta, reason: `Тренер недоступен ${dates}` });
    const contractEvents = [
      extension('a', contract.id, 5, 'с 2026-03-10 по 2026-03-14'),
      extension('b', contract.id, 7, 'с 2026-03-12 по 2026-03-18'),
      extension('c', contract.id, 1, '2026-03-11'),
      extension('d', 'other', 1, '2026-03-11'),
    ];
    // The first leave covers 10 to 14 March, 5 days. The second shares three of them and adds only
    // 15 to 18, hence 4. The single day of 11 March is covered already and gives no line, but for
    // the other package the same day counts in full.
    expect(movesOf({ contractEvents }).map(({ value }) => value)).toEqual(['+5 дн.', '+4 дн.', '+1 дн.']);
  });

  test('a gift is counted once: the package and the gift add up to its size', () => {
    const contractEvents = [
      anEvent({ id: 'a', contractId: contract.id, type: 'contract_activated' }),
      anEvent({ id: 'b', contractId: contract.id, type: 'manual_adjustment', delta: 1 }),
    ];
    // The total of 10 already includes the gift, so the package line shows 10 − 1 = 9.
    expect(linesOf({ contractEvents })).toEqual(['Пакет оформлен | 9 занятий', 'Изменение остатка | +1 занятие']);
  });

  // A refund is told either by the kind or by the status, and both give one line with a minus. A
  // forgiven debt has no sign, and a pending payment does not appear.
  test.each<[Partial<Payment>, string | null]>([
    [{ method: 'card' }, 'Оплата, карта | +1 500 ₽'],
    [{ kind: 'refund' }, 'Возврат | −1 500 ₽'],
    [{ status: 'refunded' }, 'Возврат | −1 500 ₽'],
    [{ kind: 'forgiven' }, 'Долг прощён | 1 500 ₽'],
    [{ status: 'pending' }, null],
  ])('payment %o', (fields, line) => {
    expect(linesOf({ payments: [aPayment({ amount: 1500, ...fields })] })).toEqual(line ? [line] : []);
  });

  // The order is newest first. The charge was recorded on 19 March but stands on 10 February, the
  // date of its session, and so comes after the purchase of 2 March. Both ends of the range are
  // included, and a range whose start lies after its end keeps nothing. A refunded purchase gives
  // two moves, the second with its own id.
  test.each([
    [{}, ['prp:refund', 'pay', 'prp', 'own', 'shared']],
    [{ from: '2026-02-10', to: '2026-02-10' }, ['own']],
    [{ from: '2026-03-10', to: '2026-03-01' }, []],
    [{ contractId: contract.id }, ['own']],
    [{ sessionType: 'unknown' }, ['shared']],
  ])('a charge stands on the day of its session; the filter %o', (filter, ids) => {
    const moves = movesOf({
      contractEvents: [
        anEvent({
          id: 'own',
          contractId: contract.id,
          type: 'session_deducted',
          sessionId: 'held',
          createdAt: '2026-03-19T10:00:00Z',
        }),
        anEvent({ id: 'shared', contractId: 'other', type: 'contract_paused', createdAt: '2026-01-05T10:00:00Z' }),
      ],
      payments: [aPayment({ id: 'pay', contractId: null, paidAt: '2026-03-05' })],
      programPurchases: [
        aProgramPurchase({ id: 'prp', createdAt: '2026-03-02T10:00:00Z', refundedAt: '2026-03-08T10:00:00Z' }),
      ],
    });
    // An empty string leaves that field unfiltered, as the first case shows by keeping all five
    // moves.
    const kept = filterAccountMoves(moves, { from: '', to: '', contractId: '', sessionType: '', ...filter });
    expect(kept.map(({ id }) => id)).toEqual(ids);
  });
});

describe('his home', () => {
  test('a shared package counts only while he has none of his own', () => {
    const { variantName, status, expiryDays, activatedAt } = aContract();
    const terms = { variantName, status, expiryDays, activatedAt, sessionsTotal: 8, sessionsLeft: 5 };
    const pairPackages = [{ ...terms, contractId: 'shared', expiryDate: '2026-04-05' }];
    expect(packageSummary(aBundle({ pairPackages }), TODAY)).toEqual({
      hasPackage: true,
      left: 5,
      total: 8,
      note: 'Общий пакет на двоих · до 5\u00a0апреля',
    });
    // His own package wins although it has less left, 2.5 against 5. Without an end date the note
    // is empty.
    const contracts = [aContract({ sessionsTotal: 10, sessionsLeft: 2.5, expiryDays: null, expiryDate: null })];
    expect(packageSummary(aBundle({ pairPackages, contracts }), TODAY)).toMatchObject({
      left: 2.5,
      total: 10,
      note: '',
    });
    // The end date has passed here too, but the pause is what the note tells.
    const paused = [aContract({ expiryDate: '2026-03-01', status: 'paused' })];
    expect(packageSummary(aBundle({ contracts: paused }), TODAY).note).toBe('На паузе');
    // With a session left, the note sends him to the coach; with none left, the date alone is
    // enough.
    const expired = (sessionsLeft: number) =>
      packageSummary(aBundle({ contracts: [aContract({ expiryDate: '2026-03-01', sessionsLeft })] }), TODAY).note;
    expect(expired(1)).toBe('истёк 1\u00a0марта, об остатке спросите тренера');
    expect(expired(0)).toBe('истёк 1\u00a0марта');
  });

  test.each([
    ['his only package', [10], true],
    ['beside a new, paid one', [10, 10], false],
    ['beside an earlier one that is used up', [10, 0], true],
    ['and used up since, beside a new one', [0, 10], false],
  ])('the money for his sessions was given back: %s', (_, left, all) => {
    // The ids follow the position, so the refund below belongs to the first package in each case.
    // The answer is no as soon as another package still has sessions, whatever is left of the
    // refunded one.
    const contracts = left.map((sessionsLeft, i) => aContract({ id: `ac${i}`, sessionsLeft }));
    const payments = [aPayment({ contractId: 'ac0', kind: 'refund' })];
    expect(isAllRefunded('c1', contracts, payments)).toBe(all);
  });

  const charge = anEvent({ sessionId: 'se1' });
  const closed = aContract({ status: 'completed' });
  // An explicit null as contractId marks a session held free of charge, which waits for nothing. A
  // missed one waits only if the absence is charged. A closed package settles just what was
  // charged before, and a package of no sessions at no price settles nothing, even with a charge.
  test.each<[string, boolean, Partial<Session>, Contract, ContractEvent[]]>([
    ['held without a package', true, {}, aContract(), []],
    ['charged', false, { contractId: 'ac1' }, aContract(), [charge]],
    ['held free of charge', false, { contractId: null }, aContract(), []],
    ['copied from a notebook', false, { fromNotebook: true }, aContract(), []],
    ['missed, and not charged', false, { status: 'no_show', absenceCharged: false }, aContract(), []],
    ['missed, and waiting for a package', true, { status: 'no_show', absenceCharged: true }, aContract(), []],
    ['bound to a package that was closed before', true, { contractId: 'ac1' }, closed, []],
    ['charged before the package was closed', false, { contractId: 'ac1' }, closed, [charge]],
    [
      "paid by the partner's half",
      false,
      { contractId: 'ac1' },
      { ...closed, pairClientId: 'c2' },
      [anEvent({ sessionId: 'his' })],
    ],
    [
      "paid by the partner's half, which alone names their package",
      false,
      {},
      aContract({ pairClientId: 'c2' }),
      [anEvent({ sessionId: 'his' })],
    ],
    ['beyond a free package', true, { contractId: 'ac1' }, aContract({ sessionsTotal: 0, priceSnapshot: 0 }), [charge]],
  ])('both phones know whether a session has no price yet: %s', (_, waits, fields, contract, contractEvents) => {
    const session = aSession({ status: 'done', ...fields });
    const partners = aSession({ id: 'his', clientId: 'c2', status: 'done', contractId: 'ac1' });
    // The client's data lacks the partner's session and has only the charge that names it, while
    // the coach's data has both sessions. The two have to reach the same answer from these
    // different records.
    const ofClient = { sessions: [session], contracts: [contract], pairPackages: [], contractEvents };
    const ofCoach = { sessions: [session, partners], activeContracts: [contract], contractEvents };
    expect([hasSessionsWithoutPrice(ofClient), hasUnpaidSessions('c1', ofCoach)]).toEqual([waits, waits]);
  });

  test("of the coach's unread messages, the latest of each known session is shown", () => {
    const at = (hour: number) => `2026-03-05T${hour}:00:00Z`;
    const reply = (id: string, sessionId: string, hour: number) =>
      aMessage({ id, sessionId, author: 'coach', createdAt: at(hour) });
    const messages = [
      reply('early', 'a', 10),
      reply('other', 'b', 11),
      reply('late', 'a', 12),
      reply('orphan', 'gone', 13),
      { ...reply('read', 'b', 14), readAt: at(15) },
      aMessage({ id: 'own', sessionId: 'b', author: 'client', createdAt: at(16) }),
    ];
    // Of session a only the message of 12:00 stays. The others drop out for an unknown session,
    // for being read, or for being the client's own; the rest come latest first.
    const replies = unreadReplies(messages, [aSession({ id: 'a' }), aSession({ id: 'b' })]);
    expect(replies.map(({ message }) => message.id)).toEqual(['late', 'other']);
  });

  // In a year without 29 February the birthday falls on the 28th; in 2028 the 28th is still one
  // day early. Two days ahead is announced, also across the new year, but three days ahead is not.
  // 31 April is no date, so parsing gives null.
  test.each([
    [{ month: 2, day: 29 }, '2027-02-28', 0],
    [{ month: 2, day: 29 }, '2027-02-27', 1],
    [{ month: 2, day: 29 }, '2028-02-28', 1],
    [{ month: 1, day: 1 }, '2026-12-30', 2],
    [{ month: 1, day: 1 }, '2026-12-29', null],
    [{ month: 4, day: 31 }, '2026-04-30', null],
  ])("the coach's birthday %o, seen on %s", (stored, today, days) => {
    // Null here stands both for a stored date that is not valid and for a birthday too far off; 0
    // is a real answer, the day itself.
    const birthday = parseCoachBirthday(stored);
    expect(birthday && daysUntilBirthday(birthday, today)).toBe(days);
  });
});

// At 12:00 the session of 11:30 has begun by the clock, and the one of 12:10 counts as begun
// because it has a recorded set. That leaves tonight and next week, so the text names 2 sessions,
// on 5 and 12 March. In the money case, 2 000 of the 22 000 paid is not used up.
test.each<[string, Partial<LinkedBundle>, string[]]>([
  ['nothing', { contracts: [aContract({ sessionsLeft: 0 })] }, []],
  [
    'sessions and money',
    {
      contracts: [aContract({ sessionsLeft: 2.5 })],
      payments: [aPayment({ amount: 22_000 })],
    },
    ['У прежнего тренера останется: 2,5 занятия и 2 000 ₽ на счёте. К новому это не переходит.'],
  ],
  [
    'planned sessions, but none that has begun',
    {
      sessions: [
        aSession({ id: 'yesterday', date: '2026-03-04' }),
        aSession({ id: 'under way', date: '2026-03-05', time: '11:30' }),
        aSession({ id: 'begun early', date: '2026-03-05', time: '12:10' }),
        aSession({ id: 'tonight', date: '2026-03-05', time: '19:00' }),
        aSession({ id: 'next week', date: '2026-03-12' }),
        aSession({ id: 'called off', date: '2026-03-13', status: 'cancelled' }),
      ],
      workoutSets: [aSet({ sessionId: 'begun early' })],
    },
    ['Будет отменено без списания 2 занятия: 5, 12 марта.'],
  ],
])('a client who changes coach reads what he gives up: %s', (_, fields, texts) => {
  const told = leftWithCoachTexts(aBundle(fields), new Date(2026, 2, 5, 12, 0));
  expect(told.map((text) => text.replace(/\s/g, ' '))).toEqual(texts);
});

describe('his rewards', () => {
  // Five sessions of 1.5 hours make 7.5 points, the figure behind the goals below.
  const sessions = [1, 2, 3, 4, 5].map((day) =>
    aSession({ id: `se-${day}`, date: `2026-03-0${day}`, status: 'done', durationHours: 1.5 }),
  );
  const view = (fields: Partial<ClientRewards>) =>
    rewardsView(
      { enabled: true, rules: [], grants: [], offSale: [], shared: [], ...fields },
      sessions,
      aSession().clientId,
      TODAY,
    );
  const pointsRule = (threshold: number) => aRewardRule({ kind: 'points', threshold, reward: 'gift', percent: null });

  test('the next goal, or the one that is reached', () => {
    // The threshold of 5 is already passed, so only the next one shows: 10 − 7.5 leaves 2.5 hours,
    // and 7.5 of 10 is 75 percent. When no higher rule is left, the reached one is shown instead.
    expect(view({ rules: [pointsRule(5), pointsRule(10)] }).goals).toEqual([
      { kind: 'points', title: 'Подарочная тренировка', note: 'ещё 2,5 ч', percent: 75 },
    ]);
    expect(view({ rules: [pointsRule(5)] }).goals).toMatchObject([{ title: 'Набрано: подарочная тренировка' }]);
    expect(view({ rules: [pointsRule(5)], enabled: false }).goals).toEqual([]);
  });

  test('what he has earned says what it is for', () => {
    // Without these two values a grant is still waiting for the next package.
    const unused = { appliedAt: null, contractId: null };
    const discount = aGrant({ ...unused, kind: 'month', period: '2026-03', reward: 'discount', percent: 10 });
    // Two grants become one text: the discount gives the title, and the gift is added at the end
    // of the note.
    expect(view({ grants: [discount, aGrant({ ...unused, id: 'gift', reward: 'gift' })] }).earned).toEqual({
      title: 'Скидка 10% на следующий блок',
      note: 'За итоги марта. Скидка применится, когда тренер оформит следующий блок. И +1 занятие в подарок в следующем блоке.',
    });
  });
});

describe('his progress', () => {
  // A rise from 9000 to 9010 is about 0.1 percent, so it rounds to 0 and has no arrow. From a
  // month with no tonnage no percentage can be formed, and the note names the current month
  // instead. January is compared with December.
  test.each([
    [
      '2026-03-20',
      { workouts: 0, previousWorkouts: 4, tonnage: 0, previousTonnage: 9000 },
      ['▼ 4 к февралю', '▼ 100 % к февралю'],
    ],
    [
      '2026-01-20',
      { workouts: 5, previousWorkouts: 5, tonnage: 9010, previousTonnage: 9000 },
      ['как в декабре', '0 % к декабрю'],
    ],
    [
      '2026-03-20',
      { workouts: 2, previousWorkouts: 0, tonnage: 4250, previousTonnage: 0 },
      ['▲ 2 к февралю', 'в марте'],
    ],
  ])('on %s, the month %o against the one before', (today, month, notes) => {
    // The gap skips the second figure, which these cases do not check.
    const [workouts, , lifted] = monthFigures({ ...month, records: 0 }, today);
    expect([workouts?.note, lifted?.note]).toEqual(notes);
  });

  test('a cancelled session is upcoming until its day is over; a held one is past at once', () => {
    const sessions = [
      aSession({ id: 'held', date: TODAY, status: 'done' }),
      aSession({ id: 'later', date: '2026-03-22' }),
      aSession({ id: 'cancelled', date: TODAY, status: 'cancelled' }),
      aSession({ id: 'unmarked', date: '2026-03-19' }),
    ];
    const { upcoming, past } = clientSessionRows(aBundle({ sessions }), aSession().clientId, TODAY);
    // The two lists run in opposite directions: upcoming starts with the nearest date, past with
    // the latest. A session of yesterday that nobody marked is past as well.
    expect([upcoming, past].map((rows) => rows.map(({ sessionId }) => sessionId))).toEqual([
      ['cancelled', 'later'],
      ['held', 'unmarked'],
    ]);
  });

  test('a workout from a notebook shows no made-up hour', () => {
    // The record does hold a time, 00:00; the row has to replace it with words because of
    // fromNotebook.
    const sessions = [aSession({ date: '2026-03-12', time: '00:00', status: 'done', fromNotebook: true })];
    const { past } = clientSessionRows(aBundle({ sessions }), aSession().clientId, TODAY);
    expect(past.map(({ time }) => time)).toEqual(['из тетради']);
  });

  test('fat offers every analysis of the period, weight only those that have it', () => {
    // Both figures are taken off the sample, so the analysis called empty truly has neither.
    const { fatPercent: _fat, weightKg: _weight, ...bare } = anAnalysis();
    const analyses = [
      { ...bare, id: 'old', measuredOn: '2025-01-10', fatPercent: 30, weightKg: 70 },
      { ...bare, id: 'winter', measuredOn: '2026-01-10', fatPercent: 27, weightKg: 68 },
      { ...bare, id: 'fat only', measuredOn: '2026-02-10', fatPercent: 25 },
      { ...bare, id: 'empty', measuredOn: '2026-03-10' },
    ];
    // The analysis of January 2025 lies outside the 3 months. The empty one is still offered for
    // fat, though it has no value. From 27 to 25 the change is −2, and for fat a drop is good.
    expect(compositionView(analyses, { key: 'fatPercent', months: 3, selectedId: 'fat only' })).toMatchObject({
      choices: [{ id: 'winter' }, { id: 'fat only' }, { id: 'empty' }],
      sinceStart: { from: { id: 'winter' }, delta: { value: -2, tone: 'good' } },
    });
    // The chosen analysis is out of the period, so the selection moves to one that is offered.
    // With a single weight there is nothing to compare, hence no change since the start.
    expect(compositionView(analyses, { key: 'weightKg', months: 3, selectedId: 'old' })).toMatchObject({
      choices: [{ id: 'winter' }],
      selected: { id: 'winter' },
      sinceStart: null,
    });
  });
});
