/** What a client has asked for or bought in his application. */

import { sumOf } from '@/core/arithmetic';
import { formatMomentRu } from '@/core/dates/dateTexts';
import { DAY_MS } from '@/core/dates/localDate';
import { minutesUntil } from '@/core/dates/timeOfDay';
import { compareText } from '@/core/text/compareText';
import { countWithPlural } from '@/core/text/plural';
import { formatChatSessionWhen, questionExcerpt, unansweredWorkoutQuestions } from '@/model/chat/chatQuestions';
import { formatRubleAmount, roundMoney } from '@/model/money/amounts';
import { checkPackagePurchase, openPurchasesOfClient } from '@/model/money/shop/packagePurchases';
import type { DecisionStatus } from '@/model/records/payment';
import type { Instant } from '@/model/records/values';
import { awaitingRequestsOfClient } from '@/model/schedule/booking/requestLists';
import { bookingRequestSummaryParts } from '@/model/schedule/booking/requestSummary';
import { recordsOfClient } from './recordsOfClient';
import type { Detector } from './signal';

/**
 * Counted as full days back from the present moment, not as calendar days: at 09:00 on 10 March a
 * purchase made at 09:00 on 7 March is still shown.
 */
const PROGRAM_PURCHASE_RECENT_DAYS = 3;

/**
 * One signal covers all waiting requests of the client. The first in the list dates it and the
 * last gives `latestAt`, so it leans on the list running from oldest to newest. With a single
 * request both moments are the same.
 */
export const bookingRequest: Detector = ({ id, name, gender }, { bookingRequests, sessions }, today) => {
  const requests = awaitingRequestsOfClient(recordsOfClient(bookingRequests, id), id);
  const [oldest] = requests;
  if (!oldest) return null;
  return {
    priority: 'high',
    title: 'Заявка на запись',
    whyNow: bookingRequestSummaryParts(requests, sessions, today, gender)
      .map(({ text }) => text)
      .join(''),
    reason: `${name} ждёт вашего решения`,
    nextAction: 'Подтвердите или отклоните заявку',
    detectedAt: oldest.createdAt,
    latestAt: requests.at(-1)?.createdAt,
  };
};

/**
 * Several claims become one signal with their sum: 3000 and 1500 are told as two payments of 4500
 * together. The signal is dated by the claim that has waited longest, and `latestAt` shows that
 * another has come since.
 */
export const paymentClaim: Detector = ({ id, name, gender }, { paymentClaims }) => {
  const claims = pendingOldestFirst(paymentClaims, id);
  const [oldest] = claims;
  if (!oldest) return null;
  // Rounded after adding, since sums of fractions can leave a tiny remainder.
  const sum = formatRubleAmount(roundMoney(sumOf(claims, ({ amount }) => amount)));
  // One claim without a receipt is enough to make this false. The coach is then asked to look for
  // the money itself and not for a receipt.
  const withReceipts = claims.every(({ receiptPath }) => receiptPath);
  const several = `${countWithPlural(claims.length, 'оплата', 'оплаты', 'оплат')} на ${sum}`;
  // Feminine ending of the past tense. Only the wording for a single claim needs it, as the one
  // for several has no verb.
  const a = gender === 'female' ? 'а' : '';
  const single = withReceipts ? `Оплатил${a} ${sum} и приложил${a} чек` : `Сообщил${a} об оплате ${sum}`;
  return {
    priority: 'high',
    title: 'Клиент сообщил об оплате',
    whyNow: claims.length === 1 ? single : several + (withReceipts ? ' с чеками' : ''),
    reason: `${name} ждёт подтверждения оплаты`,
    nextAction: `Проверьте ${withReceipts ? 'чек' : 'поступление'} и подтвердите — баланс пополнится на эту сумму`,
    detectedAt: oldest.createdAt,
    latestAt: claims.at(-1)?.createdAt,
  };
};

/**
 * Only the first open purchase is described and checked; any further ones show solely through
 * `latestAt`.
 */
export const packagePurchase: Detector = ({ id, name }, books) => {
  const purchases = openPurchasesOfClient(books, id);
  const [purchase] = purchases;
  if (!purchase) return null;
  return {
    priority: 'high',
    title: 'Клиент покупает пакет',
    whyNow: `Покупает «${purchase.variantName}» за ${formatRubleAmount(purchase.price)}`,
    reason: `${name} ждёт подтверждения покупки`,
    nextAction:
      checkPackagePurchase(books, purchase) ?? 'Денег на счёте хватает. Подтвердите, и пакет появится у вас обоих',
    detectedAt: purchase.createdAt,
    latestAt: purchases.at(-1)?.createdAt,
  };
};

/**
 * News that asks for no decision, hence the medium priority, and it goes away by itself once the
 * purchase is older than the limit. Of several recent purchases only the newest is told.
 */
export const programPurchase: Detector = ({ id }, { programPurchases }, _today, now) => {
  const since = now.getTime() - PROGRAM_PURCHASE_RECENT_DAYS * DAY_MS;
  // `filter` makes a new array, so sorting in place does not disturb the slice in the books. A
  // `createdAt` that cannot be parsed gives NaN, fails the comparison and drops out.
  const [latest] = programPurchases
    .filter(
      ({ clientId, status, createdAt }) => clientId === id && status === 'active' && Date.parse(createdAt) >= since,
    )
    .sort((a, b) => compareText(b.createdAt, a.createdAt));
  if (!latest) return null;
  const { programName, price, createdAt } = latest;
  return {
    priority: 'medium',
    title: 'Клиент купил программу',
    whyNow: `Покупка программы «${programName}» за ${formatRubleAmount(price)} · ${formatMomentRu(createdAt, now)}`,
    reason: 'Программа уже у клиента, цена списана со счёта',
    nextAction: 'Подтверждать не нужно. Загляните в карту клиента — программа в его списке',
    detectedAt: createdAt,
  };
};

/**
 * The first unanswered chat is told in full, the others are only counted. Priority follows the
 * first one: high if its session is today, medium on other days.
 */
export const workoutQuestion: Detector = ({ id, name }, { sessions, workoutMessages }, today, now) => {
  const [first, ...others] = unansweredWorkoutQuestions(id, sessions, workoutMessages, now);
  if (!first) return null;
  const { session, last } = first;
  const isToday = session.date === today;
  // The hint to answer before the start needs a session that is planned and still to begin. At the
  // very minute of the start the difference is 0 and the plain wording is used.
  const isAhead = isToday && session.status === 'planned' && minutesUntil(session.date, session.time, now) > 0;
  const more = others.length > 0 ? ` · и ещё в ${others.length} ${others.length === 1 ? 'чате' : 'чатах'}` : '';
  return {
    priority: isToday ? 'high' : 'medium',
    title: 'Вопрос в чате тренировки',
    whyNow: `Спрашивает в чате тренировки ${formatChatSessionWhen(session, now)}: «${questionExcerpt(last)}»${more}`,
    reason: `${name} ждёт ответа`,
    nextAction: isAhead ? 'Ответьте до начала — вопрос про тренировку сегодня' : 'Ответьте в чате тренировки',
    sessionId: session.id,
    detectedAt: last.createdAt,
    latestAt: [first, ...others]
      .map((chat) => chat.last.createdAt)
      .sort()
      .at(-1),
  };
};

/**
 * The least a record must have to be listed by `pendingOldestFirst`, whatever else it carries.
 */
interface Decided {
  readonly clientId: string;
  readonly status: DecisionStatus;
  readonly createdAt: Instant;
}

/**
 * Once the coach has decided, a record is no longer pending and leaves the signal. `filter` must
 * come before `sort`: it gives a new array, while the list from `recordsOfClient` is shared with
 * the other callers and must keep its order.
 */
function pendingOldestFirst<T extends Decided>(records: readonly T[], clientId: string): T[] {
  return recordsOfClient(records, clientId)
    .filter((record) => record.status === 'pending')
    .sort((a, b) => compareText(a.createdAt, b.createdAt));
}
