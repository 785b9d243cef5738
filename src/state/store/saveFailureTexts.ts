/** The words in which the coach is told that something was not saved. */
import { isKeyOf } from '@/core/narrow';
import { FOREIGN_KEY_VIOLATION, UNIQUE_VIOLATION, UpdateNotConfirmedError } from '@/core/rest/restErrors';
import type { SaveError } from './saveError';

/**
 * The texts are worked out without the raw message and the time of the failure, so neither is
 * needed to call these functions.
 */
type Failure = Omit<SaveError, 'message' | 'timestamp'>;

/**
 * PostgreSQL's code for a value it cannot parse into the column's type; here it is read as a
 * malformed id.
 */
const INVALID_TEXT = '22P02';
/** Two sessions overlap. */
const EXCLUSION_VIOLATION = '23P01';
const INSUFFICIENT_PRIVILEGE = '42501';

/**
 * Keyed by the step that a save error names. A step missing here still reaches the summary, under
 * its raw name.
 */
const SAVE_STEP_LABELS = {
  upsertExercises: 'упражнения',
  upsertClientsWithoutProgramLink: 'клиенты',
  upsertProgramFamily: 'программы',
  linkClientPrograms: 'связь клиент-программа',
  upsertSessions: 'тренировки',
  upsertNotes: 'заметки',
  upsertServices: 'услуги',
  upsertServiceVariants: 'пакеты услуг',
  upsertExerciseExecutions: 'выполнение упражнений',
  upsertWorkoutSets: 'подходы',
  upsertSessionExerciseOrders: 'порядок упражнений',
  upsertSessionExerciseOverrides: 'правки плана',
  upsertActiveContracts: 'договоры',
  upsertContractEvents: 'события договоров',
  upsertPayments: 'платежи',
  upsertAvailabilityRules: 'рабочие часы',
  upsertTrainingReminders: 'напоминания',
  upsertCoachMonthGoals: 'цель месяца',
  upsertExerciseSetups: 'настройки тренажёров',
  upsertCoachEvents: 'мероприятия',
  upsertCoachWorkouts: 'мои тренировки',
  deleteMissingCoachWorkouts: 'мои тренировки',
  upsertProgramAssignments: 'программы клиентов',
  upsertRewardRules: 'правила наград',
  upsertRewardGrants: 'награды клиентов',
} as const;

/**
 * A null error, or one without a known reason, leaves just «Не сохранено»; a lost connection gives
 * «Не сохранено · нет сети».
 */
export function saveFailureShortLabel(error: Failure | null): string {
  return joinParts(['Не сохранено', error && saveFailureReason(error)]);
}

export function saveFailureMessage(error: Failure | null): string {
  // Both a missing error and an error without specific advice end in the general text about the
  // connection. Each advice starts in lower case because it continues the sentence after the
  // colon.
  const advice = error && adviceOn(error);
  return advice ? `Не сохранено: ${advice}` : 'Не сохранено. Проверьте интернет и попробуйте ещё раз.';
}

/** The line that the messages ask the coach to pass on to the developer. */
export function saveFailureSummary(error: Failure | null): string {
  if (!error) return '';
  const { step, httpStatus, pgCode } = error;
  // A 409 with code 23505 in `upsertSessions` gives «тренировки · конфликт записи · HTTP 409 ·
  // 23505». Parts that are unknown drop out in `joinParts`.
  return joinParts([
    step !== 'unknown' && (isKeyOf(SAVE_STEP_LABELS, step) ? SAVE_STEP_LABELS[step] : step),
    saveFailureReason(error),
    httpStatus !== undefined && `HTTP ${httpStatus}`,
    pgCode,
  ]);
}

/**
 * The first match wins, so the order matters: an overlap is tested before the statuses, or one
 * that arrives as a 409 would be called a mere conflict.
 */
function saveFailureReason(error: Failure): string | null {
  const { httpStatus, pgCode } = error;
  // An error of kind `invalid-id` may have no HTTP status, and would read as a lost connection if
  // this came after the check for `undefined`.
  if (isInvalidIdError(error)) return 'неверный id';
  if (pgCode === EXCLUSION_VIOLATION) return 'время занято';
  if (httpStatus === 401 || httpStatus === 403) return 'нет доступа';
  if (httpStatus === 409 || pgCode === UNIQUE_VIOLATION) return 'конфликт записи';
  if (pgCode === FOREIGN_KEY_VIOLATION) return 'связанная запись отсутствует';
  if (pgCode === INSUFFICIENT_PRIVILEGE) return 'доступ запрещён политикой';
  if (httpStatus === undefined) return 'нет сети';
  if (httpStatus >= 500) return 'сбой сервера';
  // Reached only with a status below 500 that nothing above has explained. Without a record to
  // blame no reason is given.
  return error.record ? 'неверные данные' : null;
}

function isInvalidIdError({ kind, pgCode }: Failure): boolean {
  return kind === 'invalid-id' || pgCode === INVALID_TEXT;
}

/** For the coach's edit of a client's own workout, which is written apart from the document. */
export function workoutSaveFailureMessage(error: unknown): string {
  // Whatever else was thrown, even something that is no `Error`, gets the advice to check the
  // connection.
  if (!(error instanceof UpdateNotConfirmedError)) {
    return 'Не удалось сохранить тренировку — проверьте связь и нажмите ещё раз.';
  }
  // With no matching row another attempt would not help, so the coach is sent to the client's
  // card; otherwise the outcome is open and saving again is the advice.
  return error.noRows
    ? 'Не удалось сохранить: тренировка удалена или больше недоступна для изменения. Правки остались в открытом редакторе. Проверьте тренировку в карточке клиента.'
    : 'Не удалось подтвердить сохранение тренировки. Правки остались в открытом редакторе — нажмите «Сохранить» ещё раз.';
}

function adviceOn(error: Failure): string | null {
  const { httpStatus, pgCode } = error;
  const tellUs = 'Сообщите разработке подпись ниже.';
  if (pgCode === EXCLUSION_VIOLATION) return 'время уже занято. Измените время тренировки и сохраните снова.';
  if (isInvalidIdError(error)) return `запись с неверным id. ${tellUs}`;
  if (httpStatus === undefined) return 'нет связи с сервером. Проверьте интернет/VPN и попробуйте ещё раз.';
  // Unlike in the short reason, 401 and 403 part here: signing in again helps with the first but
  // not with the second.
  if (httpStatus === 401) return 'сессия истекла. Выйдите и войдите заново.';
  if (httpStatus === 403 || pgCode === INSUFFICIENT_PRIVILEGE) return `сервер отклонил запись. ${tellUs}`;
  if (httpStatus === 409 || pgCode === UNIQUE_VIOLATION || pgCode === FOREIGN_KEY_VIOLATION) {
    return `конфликт данных на сервере. ${tellUs}`;
  }
  if (httpStatus >= 500) return 'сбой на стороне сервера. Попробуйте ещё раз через минуту.';
  // The server has looked at this very record: checking the connection would not help.
  return error.record ? `сервер отклонил запись. ${tellUs}` : null;
}

/**
 * Drops `false`, null, undefined and empty strings, so callers can write conditions inline and no
 * stray separator appears.
 */
function joinParts(parts: readonly (string | false | null | undefined)[]): string {
  return parts.filter(Boolean).join(' · ');
}
