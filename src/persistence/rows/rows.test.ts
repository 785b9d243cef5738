/** Rows that no writer makes, and records that are tidied on their way out. Whole round trips run against the database. */

import { expect, test } from 'vitest';
import type { Row } from '@/core/rest/selectAll';
import { defaultRegulation } from '@/model/regulation/defaultRegulation';
import { aCoachWorkout, aSession } from '@/model/testing/samples';
import { fromBodyCompositionAnalysisRow, fromBodyMeasurementRow } from './bodyRows';
import { fromClientRow } from './clientRows';
import { parseClientWorkoutRow } from './clientWorkoutRows';
import { fromCoachWorkoutRows, toCoachWorkoutRow } from './coachWorkoutRows';
import { fromExerciseRow } from './exerciseRows';
import { fromBodyCompositionGoalRow, fromExerciseGoalRow } from './goalRows';
import { fromWorkoutMessageRow } from './messageRows';
import { fromPaymentRow } from './paymentRows';
import { fromProgramExerciseRow, fromProgramRows } from './programRows';
import { fromClientPolicyOverrideRow, toRegulationRow } from './regulationRows';
import { fromBookingRequestRow, toCoachEventRow } from './scheduleRows';
import { fromSessionRow, toSessionRow } from './sessionRows';
import { fromExerciseExecutionRow, fromWorkoutSetRow } from './workoutRows';

const UUID = '11111111-2222-4333-8444-555555555555';
/**
 * Stands for a field that the record doesn't have. Expecting undefined would not tell a missing
 * field from one that is present and undefined.
 */
const ABSENT = Symbol('absent');
/**
 * Holds the date under both names, measured_on for body measurements and date for workouts, so one
 * valid base serves both readers and a case spoils only the column it is about.
 */
const dated = { id: UUID, client_id: UUID, measured_on: '2026-03-01', date: '2026-03-01' };
/**
 * Gives fromProgramRows the shape of a reader with one argument, as the table needs; with empty
 * lists the program has no days.
 */
const fromProgramRow = (row: Row) => fromProgramRows(row, [], []);

// Each case names a reader, a row, the field to look at and its expected value. Most rows hold
// only the columns that matter, so these readers must cope with the others missing. In the last
// case exercise a and the set without done disappear, and the set that stays loses its effort of 4
// and its weight, which is text.
test.each<[(row: Row) => object | null, Row, string, unknown]>([
  [fromClientRow, { guardian_view: true }, 'guardianView', ABSENT],
  [fromClientRow, { phone: '', client_phone: '2' }, 'phone', '2'],
  [fromClientRow, { phone: '1', client_phone: '2' }, 'phone', '1'],
  [fromClientRow, { telegram_block_notice: null }, 'telegramBlockNoticeOff', ABSENT],
  [fromExerciseRow, { source: 'imported' }, 'source', 'custom'],
  [fromSessionRow, { contract_id: UUID, no_deduction: true }, 'contractId', `ac-${UUID}`],
  [fromSessionRow, { duration_hours: 1.25 }, 'durationHours', ABSENT],
  [fromProgramExerciseRow, { plan: { sets: [{ reps: 0 }] } }, 'plan', ABSENT],
  [fromExerciseExecutionRow, { plan: { sets: [{ reps: 0 }] } }, 'plan', { sets: [] }],
  [fromWorkoutSetRow, { planned_weight: '22.5' }, 'plannedWeight', 22.5],
  [fromProgramRow, { sale_price: 12.5 }, 'sale', ABSENT],
  [fromPaymentRow, { kind: null }, 'kind', 'payment'],
  [fromClientPolicyOverrideRow, { enabled_clauses: ['unknown'] }, 'enabledClauses', []],
  [fromBookingRequestRow, { prior_date: '2026-03-01' }, 'priorDate', ABSENT],
  [fromBookingRequestRow, { kind: 'cancel' }, 'date', null],
  [fromBodyCompositionAnalysisRow, { lean_trunk_kg: 350 }, 'leanTrunkKg', ABSENT],
  [fromBodyCompositionAnalysisRow, { source_file_ready: null }, 'sourceFilePending', ABSENT],
  [fromBodyCompositionAnalysisRow, { source_file_ready: false }, 'sourceFilePending', true],
  [fromBodyMeasurementRow, { ...dated, neck_cm: '' }, 'neckCm', ABSENT],
  [fromWorkoutMessageRow, { exercise_snapshot: { sets: 4 } }, 'exercise', ABSENT],
  [
    fromWorkoutMessageRow,
    { exercise_snapshot: { name: 'Жим', sets: '4', reps: 8 } },
    'exercise',
    { name: 'Жим', sets: 4, reps: null, weight: null, restSec: null },
  ],
  [
    parseClientWorkoutRow,
    {
      ...dated,
      exercises: [
        { id: 'a' },
        { id: 'b', exerciseId: 'e', name: '', sets: [{ reps: 5 }, { reps: 6, done: false, effort: 4, weight: '5' }] },
      ],
    },
    'exercises',
    [{ id: 'b', exerciseId: 'e', name: '', sets: [{ reps: 6, done: false }] }],
  ],
])('case %#: %o reads %j with its %s', (read, row, field, expected) => {
  const record = read(row);
  // The field is looked up with in first, as Reflect.get gives undefined for a missing field.
  // toStrictEqual also tells { reps: 6 } from { reps: 6, weight: undefined }, so leftovers inside
  // nested objects fail the case.
  expect(record && (field in record ? Reflect.get(record, field) : ABSENT)).toStrictEqual(expected);
});

// Rows that give null as a whole: dates without leading zeros, a missing client, a metric that is
// not in the stored spelling and a value that is no number. The goal rows can do without ids,
// because the readers give up before they look at them.
test.each<[(row: Row) => object | null, Row]>([
  [fromBodyMeasurementRow, { ...dated, measured_on: '2026-3-1' }],
  [fromBodyMeasurementRow, { ...dated, client_id: null }],
  [parseClientWorkoutRow, { ...dated, date: '2026-3-1' }],
  [fromBodyCompositionGoalRow, { metric: 'fatPercent', value: 18 }],
  [fromExerciseGoalRow, { metric: 'weight', value: 'много' }],
])('%o drops %j', (read, row) => expect(read(row)).toBeNull());

// The opposite of dropping: one row that contradicts itself makes fromCoachWorkoutRows throw, so
// the rest of the list isn't returned either.
test('an own workout of the coach whose content names another one fails the read', () => {
  const row = toCoachWorkoutRow(aCoachWorkout({ id: `cw-${UUID}` }), '');
  // Only the id column is changed after writing, so the content still names the first workout.
  expect(() => fromCoachWorkoutRows([{ ...row, id: 'other' }])).toThrow('Не удалось проверить личную тренировку');
});

test('what means nothing is not written', () => {
  // The event has a reminder time but neither date nor time, and the reminder is expected to be
  // written as null.
  const event = { id: '', title: '', date: '', time: '', durationMin: 60, createdAt: '', remindTime: '08:00' };
  // 'sv1' is no cloud id, so the filter empties the list. The result is [] and not null, because
  // the list in the record was not empty.
  const regulation = { ...defaultRegulation(), pairBonusExcludedVariantIds: ['sv1'] };
  // A plan name of nothing but spaces counts as no name.
  expect(toSessionRow(aSession({ planName: '  ' }), '').plan_name).toBeNull();
  expect(toCoachEventRow(event, '').remind_time).toBeNull();
  expect(toRegulationRow(regulation, '').pair_bonus_excluded_variant_ids).toEqual([]);
});
