/*
 * Turns the records of a coach's calendar into database rows and back: weekly hours, leave, events
 * and booking requests. The writers take the coach's id as an argument and put it in each row, and
 * the readers leave that column out of the record. Missing optional values go out as null; on
 * reading, some fields have a fallback for a column that gives nothing. The functions share no
 * state and can be called in any order.
 */
import { defined } from '@/core/fields';
import { toDbId, toDbIdOrNull } from '@/core/ids/dbIds';
import { textOrNull } from '@/core/narrow';
import type { Row } from '@/core/rest/selectAll';
import { durationHoursPatch, normalizeDurationHours } from '@/model/money/sessionUnits';
import {
  type AvailabilityRule,
  BOOKING_STATUSES,
  type BookingRequest,
  type BookingRequestFields,
  type CoachEvent,
  type CoachLeavePeriod,
} from '@/model/records/schedule';
import { DEFAULT_SLOT_MINUTES } from '@/model/schedule/hours/workingDay';
import { asId, asNumber, asText, choiceIfAny, flagIfOn, idIfAny, idOrNull, numberIfAny, textIfFilled } from './columns';

/**
 * An empty createdAt goes out as null instead of an empty string.
 */
export function toAvailabilityRuleRow(rule: AvailabilityRule, coachId: string) {
  return {
    id: toDbId(rule.id),
    coach_id: coachId,
    weekday: rule.weekday,
    start_time: rule.startTime,
    end_time: rule.endTime,
    slot_duration_minutes: rule.slotDurationMinutes,
    created_at: rule.createdAt || null,
  };
}

/**
 * The default slot length applies when numberIfAny gives null or undefined; because of ??, a 0
 * from it would stay 0.
 */
export function fromAvailabilityRuleRow(row: Row): AvailabilityRule {
  return {
    id: asId('av', row['id']),
    weekday: asNumber(row['weekday']),
    startTime: asText(row['start_time']),
    endTime: asText(row['end_time']),
    slotDurationMinutes: numberIfAny(row['slot_duration_minutes']) ?? DEFAULT_SLOT_MINUTES,
    createdAt: asText(row['created_at']),
  };
}

export function toCoachLeavePeriodRow(leave: CoachLeavePeriod, coachId: string) {
  return {
    id: toDbId(leave.id),
    coach_id: coachId,
    start_date: leave.startDate,
    end_date: leave.endDate,
    reason: leave.reason,
    created_at: leave.createdAt || null,
  };
}

export function fromCoachLeavePeriodRow(row: Row): CoachLeavePeriod {
  return {
    id: asId('cl', row['id']),
    startDate: asText(row['start_date']),
    endDate: asText(row['end_date']),
    reason: asText(row['reason']),
    createdAt: asText(row['created_at']),
  };
}

/**
 * remind_time depends on remindCoach: with remindCoach off and remindTime '09:00' the column gets
 * null, so the time is lost on saving. For allow_booking and remind_coach, false and absent are
 * both written as null and can't be told apart later.
 */
export function toCoachEventRow(event: CoachEvent, coachId: string) {
  return {
    id: toDbId(event.id),
    coach_id: coachId,
    title: event.title,
    date: event.date,
    time: event.time,
    duration_min: event.durationMin,
    created_at: event.createdAt || null,
    allow_booking: event.allowBooking || null,
    remind_coach: event.remindCoach || null,
    recurrence_group_id: event.recurrenceGroupId ?? null,
    remind_time: (event.remindCoach && event.remindTime) || null,
    shared_id: toDbIdOrNull(event.sharedId),
  };
}

/**
 * An event for which no length can be read gets 60 as its durationMin.
 */
export function fromCoachEventRow(row: Row): CoachEvent {
  return defined({
    id: asId('cev', row['id']),
    title: asText(row['title']),
    date: asText(row['date']),
    time: asText(row['time']),
    durationMin: numberIfAny(row['duration_min']) ?? 60,
    createdAt: asText(row['created_at']),
    allowBooking: flagIfOn(row['allow_booking']),
    remindCoach: flagIfOn(row['remind_coach']),
    remindTime: textIfFilled(row['remind_time']),
    recurrenceGroupId: textIfFilled(row['recurrence_group_id']),
    sharedId: idIfAny('cev', row['shared_id']),
  });
}

/**
 * Leaves out priorDate and priorTime; the restoring of client rows from a backup needs them and
 * therefore goes through toWholeBookingRequestRow.
 */
export function toBookingRequestRow(request: BookingRequest, coachId: string) {
  return {
    id: toDbId(request.id),
    coach_id: coachId,
    client_id: toDbId(request.clientId),
    kind: request.kind,
    requested_date: request.date,
    requested_time: request.time,
    target_session_id: toDbIdOrNull(request.targetSessionId),
    status: request.status,
    created_at: request.createdAt,
    resolved_at: request.resolvedAt,
    session_id: toDbIdOrNull(request.sessionId),
    counter_date: request.counterDate,
    counter_time: request.counterTime,
    duration_hours: normalizeDurationHours(request.durationHours) ?? null,
  };
}

/** With the time from which the session was moved, which the server adds. */
export function toWholeBookingRequestRow(request: BookingRequest, coachId: string) {
  // Both keys are present in every row, with null for an absent value, so all rows of a batch have
  // the same columns.
  const prior = { prior_date: request.priorDate ?? null, prior_time: request.priorTime ?? null };
  return { ...toBookingRequestRow(request, coachId), ...prior };
}

export function fromBookingRequestRow(row: Row): BookingRequest {
  // The earlier date and time count only as a pair. With '2024-05-01' and no time, the spread
  // below adds nothing and the record has neither field.
  const priorDate = textIfFilled(row['prior_date']);
  const priorTime = textIfFilled(row['prior_time']);
  const fields: BookingRequestFields = {
    id: asId('br', row['id']),
    clientId: asId('c', row['client_id']),
    targetSessionId: idOrNull('se', row['target_session_id']),
    status: choiceIfAny(BOOKING_STATUSES, row['status']) ?? 'pending',
    createdAt: asText(row['created_at']),
    resolvedAt: textOrNull(row['resolved_at']),
    sessionId: idOrNull('se', row['session_id']),
    counterDate: textOrNull(row['counter_date']),
    counterTime: textOrNull(row['counter_time']),
    ...durationHoursPatch(numberIfAny(row['duration_hours'])),
    ...(priorDate && priorTime && { priorDate, priorTime }),
  };
  // A cancellation has no date or time of its own, so both become null even if the requested
  // columns hold something.
  if (row['kind'] === 'cancel') return { ...fields, kind: 'cancel', date: null, time: null };
  // Whatever is neither 'cancel' nor 'reschedule', a missing kind included, is read as a booking.
  const kind = row['kind'] === 'reschedule' ? 'reschedule' : 'book';
  return { ...fields, kind, date: asText(row['requested_date']), time: asText(row['requested_time']) };
}
