/*
 * Compares two whole states for one client and words what differs in his program, rules, chat and
 * body data. Each exported function returns an empty array when there is nothing to tell, so the
 * digest can join the results and drop clients without lines. Messages and body records count as
 * new by id, through `addedRecords`, so an edit under the same id stays untold. Rules and goals
 * are compared by value instead.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { sameValue } from '@/core/fields';
import { cutText } from '@/core/text/cutText';
import { isAddedByClient } from '@/model/body/bodyRecords';
import type { AppState } from '@/model/records/appState';
import type { BodyRecord } from '@/model/records/body';
import { findClientPolicyOverride, isRegulationConfigured } from '@/model/regulation/effectivePolicy';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { byId } from '@/model/slices/sliceIndex';
import { addedRecords } from './addedRecords';

// The lines of a digest about the client's program, rules, chat and body data.

const DIGEST_MESSAGE_MAX_CHARS = 120;

export function programAssignmentLines(baseline: AppState, current: AppState, clientId: string): string[] {
  const programId = byId(current.clients).get(clientId)?.programId;
  // Taking a program away gives no line, because the current id is then empty. A client who is
  // missing from the baseline has no earlier id, so his program counts as newly assigned.
  if (!programId || programId === byId(baseline.clients).get(clientId)?.programId) return [];
  const program = byId(current.programs).get(programId);
  return [program ? `Назначена программа «${program.name}»` : 'Назначена новая программа'];
}

export function regulationChangeLines(baseline: AppState, current: AppState, clientId: string): string[] {
  // Only the current state is tested. The same flag is also part of the signature, so configuring
  // the rules for the first time is a change even if every other value stayed the same.
  if (!isRegulationConfigured(current.regulation)) return [];
  if (sameValue(regulationSignature(baseline, clientId), regulationSignature(current, clientId))) return [];
  return ['Правила занятий обновлены — загляните в «Регламент»'];
}

/** The rules whose change the client is told of, to be compared with `sameValue`. */
function regulationSignature({ regulation, clientPolicyOverrides }: AppState, clientId: string): readonly unknown[] {
  // The reason and the time of an override are blanked below, so editing only these tells the
  // client nothing; adding or removing an override does, as null differs from an object.
  const override = findClientPolicyOverride(clientPolicyOverrides, clientId);
  return [
    isRegulationConfigured(regulation),
    regulation.cancellationWindowHours,
    regulation.lateCancellationRule,
    regulation.enabledClauses,
    regulation.clientPauseMaxDays,
    regulation.clientPauseMaxTimesPerPackage,
    regulation.packageExpiryGraceDays,
    regulation.bookingGapRule,
    regulation.bookingMaxGapHours ?? null,
    override ? { ...override, reason: null, overriddenAt: null } : null,
  ];
}

export function coachMessageLines(baseline: AppState, current: AppState, clientId: string): string[] {
  return addedRecords(baseline.workoutMessages, current.workoutMessages, clientId)
    .filter((message) => message.author === 'coach')
    .map(({ sessionId, kind, exercise, body }) => {
      // The session is looked up in the current state; if it is gone, the message is still told,
      // without the bracket.
      const session = byId(current.sessions).get(sessionId);
      const about = session ? ` (тренировка ${formatSessionWhen(session)})` : '';
      return kind === 'exercise'
        ? `Тренер предлагает упражнение${about}: ${exercise?.name ?? 'см. чат тренировки'}`
        : `Сообщение от тренера${about}: «${cutText(body, DIGEST_MESSAGE_MAX_CHARS)}»`;
    });
}

export function bodyDataLines(baseline: AppState, current: AppState, clientId: string): string[] {
  const newDates = (slice: 'bodyCompositionAnalyses' | 'bodyMeasurements') =>
    addedRecords<BodyRecord>(baseline[slice], current[slice], clientId)
      .filter((record) => !isAddedByClient(record))
      .map((record) => formatDayMonth(record.measuredOn));
  // Sorting makes the order of the goals irrelevant, and only metric and value are kept, so a goal
  // saved again with the same value is no change. However many goals change, one line results.
  const goals = ({ bodyCompositionGoals }: AppState) =>
    bodyCompositionGoals
      .filter((goal) => goal.clientId === clientId)
      .map(({ metric, value }) => `${metric} ${value}`)
      .sort();
  return [
    ...newDates('bodyCompositionAnalyses').map((date) => `Новый анализ состава тела от ${date}`),
    ...newDates('bodyMeasurements').map((date) => `Новый замер от ${date}`),
    ...(sameValue(goals(baseline), goals(current)) ? [] : ['Цели по показателям обновлены']),
  ];
}
