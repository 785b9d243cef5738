/** All that a client's workbook shows of one period. */
import { compareText } from '@/core/text/compareText';
import { formatDecimalComma } from '@/core/text/numbers';
import { BODY_COMPOSITION_METRICS } from '@/model/body/compositionMetrics';
import type { LocalDate } from '@/model/records/values';
import {
  type ExportPack,
  type ExportPayment,
  type ExportProgram,
  type ExportSessionsLeft,
  type ExportVisit,
  exportBooks,
} from './exportBooks';
import { type ExportProgress, exportProgress } from './exportProgress';
import { type ExportSetRow, exportSets } from './exportSets';
import { type ExportBundle, type ExportPeriod, inPeriod } from './exportSource';

/**
 * Carries the period itself, so the same object is handed to the builders as both options and
 * period.
 */
interface ExportOptions extends ExportPeriod {
  readonly clientName: string;
  readonly coachName: string;
  /** Local, YYYY-MM-DDTHH:MM. */
  readonly exportedAt: string;
}

/**
 * A date with one figure per name; null means that it wasn't measured, which differs from 0.
 */
type Figures<Name extends string> = { readonly date: LocalDate } & Readonly<Record<Name, number | null>>;

export type ExportAnalysis = Figures<'weight' | 'fat' | 'muscle' | 'water' | 'visceral' | 'bmi' | 'bmr'> & {
  readonly device: string;
};
/**
 * Arm and thigh are those of the right side, or of the left where the right is missing.
 */
export type ExportMeasure = Figures<'chest' | 'waist' | 'belly' | 'hips' | 'arm' | 'thigh'>;

export interface ExportNote {
  /** In one word, for the summaries. */
  readonly topic: string;
  readonly title: string;
  readonly text: string;
}

export interface ExportData extends ExportOptions, ExportProgress {
  /** `from`, or the first day on which anything happened. */
  readonly start: LocalDate;
  readonly payments: readonly ExportPayment[];
  readonly packs: readonly ExportPack[];
  readonly sessionsLeft: ExportSessionsLeft;
  readonly programs: readonly ExportProgram[];
  readonly visits: readonly ExportVisit[];
  readonly sets: readonly ExportSetRow[];
  /**
   * Held sessions and the client's own workouts; cancelled and missed visits aren't counted.
   */
  readonly workouts: { readonly coach: number; readonly own: number };
  readonly analyses: readonly ExportAnalysis[];
  readonly measures: readonly ExportMeasure[];
  readonly notes: readonly ExportNote[];
}

/**
 * Books, sets and body figures are built before the result because the start date is read from
 * their rows. The parts are then spread into one object, where a key used twice would silently
 * overwrite the earlier value, so a new field needs a name of its own.
 */
export function buildExportData(bundle: ExportBundle, options: ExportOptions): ExportData {
  const books = exportBooks(bundle, options);
  const sets = exportSets(bundle, options);
  const body = exportBody(bundle, options);
  // Takes the first row of each list as its earliest, so the lists must come in ascending order of
  // date. An empty list adds nothing. Packages and programs have no say in the start.
  const firstDates = [books.payments, books.visits, sets, body.analyses, body.measures].flatMap(
    ([first]) => first?.date ?? [],
  );
  const count = (status: ExportVisit['status']) => books.visits.filter((visit) => visit.status === status).length;
  // Without a beginning of the period, the start is the smallest of these dates: payments from
  // 2026-02-10 and visits from 2026-02-03 give 2026-02-03. If nothing happened at all, it falls
  // back to the last day of the period.
  return {
    ...options,
    ...books,
    ...body,
    ...exportProgress(bundle, options),
    sets,
    start: options.from ?? firstDates.sort()[0] ?? options.to,
    workouts: { coach: count('done'), own: count('own') },
    notes: exportNotes(bundle),
  };
}

function exportBody({ bodyCompositionAnalyses, bodyMeasurements }: ExportBundle, period: ExportPeriod) {
  // The filter makes a new array, so sorting it in place leaves the bundle's own records in their
  // order.
  const ofPeriod = <T extends { readonly measuredOn: LocalDate }>(records: readonly T[]) =>
    records
      .filter(({ measuredOn }) => inPeriod(measuredOn, period))
      .sort((a, b) => compareText(a.measuredOn, b.measuredOn));
  // Missing figures become null, while a measured 0 is kept, which "or" instead of "??" would
  // lose.
  return {
    analyses: ofPeriod(bodyCompositionAnalyses).map(
      (it): ExportAnalysis => ({
        date: it.measuredOn,
        device: it.device ?? '',
        weight: it.weightKg ?? null,
        fat: it.fatPercent ?? null,
        muscle: it.muscleMassKg ?? null,
        water: it.waterPercent ?? null,
        visceral: it.visceralFatLevel ?? null,
        bmi: it.bmi ?? null,
        bmr: it.bmrKcal ?? null,
      }),
    ),
    measures: ofPeriod(bodyMeasurements).map(
      (it): ExportMeasure => ({
        date: it.measuredOn,
        chest: it.chestCm ?? null,
        waist: it.waistCm ?? null,
        belly: it.bellyCm ?? null,
        hips: it.hipsCm ?? null,
        arm: it.armRightCm ?? it.armLeftCm ?? null,
        thigh: it.thighRightCm ?? it.thighLeftCm ?? null,
      }),
    ),
  };
}

/** Neither has a date, so the period does not limit them. */
function exportNotes({ healthNotes = '', bodyCompositionGoals }: ExportBundle): ExportNote[] {
  // A goal whose metric isn't in the table is skipped. The trim removes the space left behind by a
  // metric without a unit.
  const goals = bodyCompositionGoals.flatMap(({ metric: key, value }) => {
    const metric = BODY_COMPOSITION_METRICS.find((known) => known.key === key);
    return metric ? `${metric.title} — ${formatDecimalComma(value)} ${metric.unit}`.trim() : [];
  });
  // Topics without text are dropped, so a client with neither notes nor goals gets an empty list.
  return [
    { topic: 'травмы', title: 'Травмы и заболевания', text: healthNotes.trim() },
    { topic: 'цели', title: 'Цели по составу тела', text: goals.join('; ') },
  ].filter(({ text }) => text !== '');
}
