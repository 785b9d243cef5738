/** What the cover and a section's sheet both say. */
import { countWithPlural } from '@/core/text/plural';
import type { ExportAnalysis, ExportData } from '@/model/export/exportData';
import type { ExportMonth, ExportTotals } from '@/model/export/exportTotals';
import { FORMATS, type KpiTile } from './sheetFrame';
import { column, type TableColumn } from './sheetTable';

export function workoutsTile({ workouts }: ExportData, { workoutsTotal }: ExportTotals): KpiTile {
  const own = countWithPlural(workouts.own, 'своя', 'свои', 'своих');
  return { label: 'Тренировок', value: workoutsTotal, note: `${workouts.coach} с тренером, ${own}` };
}

/**
 * With no session planned there is no share to speak of, so a dash stands in. Otherwise
 * `attendance` must be a fraction: the percent format shows 0.85 as 85%.
 */
export function attendanceTile({ attendance, coachDone, coachPlanned }: ExportTotals): KpiTile {
  return {
    label: 'Посещаемость',
    value: coachPlanned > 0 ? attendance : '—',
    fmt: FORMATS.percent,
    note: `${coachDone} из ${countWithPlural(coachPlanned, 'занятия', 'занятий', 'занятий')} с тренером`,
  };
}

export const MONTH_COLUMN = column<ExportMonth>('Месяц', ({ label }) => label);

export function visitCountColumns(
  titles: Readonly<Record<'done' | 'own' | 'cancelled' | 'missed', string>>,
): TableColumn<ExportMonth>[] {
  // One key picks both the title and the field of the month, so a caller can rename a column but
  // not change what it counts.
  const counts = (['done', 'own', 'cancelled', 'missed'] as const).map((key) =>
    column<ExportMonth>(titles[key], (month) => month[key], FORMATS.count),
  );
  return [MONTH_COLUMN, ...counts];
}

export const COMPOSITION_COLUMNS: readonly TableColumn<ExportAnalysis>[] = [
  column('Вес, кг', ({ weight }) => weight, FORMATS.oneDecimal),
  column('Жир, %', ({ fat }) => fat, FORMATS.oneDecimal),
  column('Мышцы, кг', ({ muscle }) => muscle, FORMATS.oneDecimal),
];

/** Of the records that have the value; null when none has. */
export function seriesFirstLast<Row extends { readonly date: string }>(
  rows: readonly Row[],
  read: (row: Row) => number | null,
) {
  // Drops null but keeps 0. Values null, 80, null, 78 give first 80, last 78 and a count of 2,
  // dated from the second row. The rows must come oldest first, as nothing is sorted here.
  const known = rows.flatMap((row) => {
    const value = read(row);
    return value === null ? [] : { date: row.date, value };
  });
  const [first, last] = [known[0], known.at(-1)];
  // These are objects, so the test asks whether a record exists; a value of 0 passes.
  return first && last ? { since: first.date, first: first.value, last: last.value, count: known.length } : null;
}
