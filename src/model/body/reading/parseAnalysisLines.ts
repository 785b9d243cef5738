import { roundTo } from '@/core/arithmetic';
import { isBodyMetricInRange } from '@/model/body/metric';
import type { BodyMetricKey } from '@/model/records/body';
import { type AnalysisReading, analysisReading } from './analysisReading';
import { blankSegmentText } from './blankSegmentText';
import { findDevice } from './findDevice';
import { DECOY_LABELS, METRIC_RULES, type MetricRule } from './metricRules';
import { type HistoryRow, historyRowsOf, type MetricReading, readMetricOnLine } from './readMetricOnLine';
import { mergeSegmentSources } from './segmentLines';
import { findAnalysisDate, laterAnalysisDates } from './sheetDates';
import { blanks } from './sheetPatterns';

/** Reads the lines of an analyser's sheet, top to bottom, and its segment tables where they were cut out of a PDF. */
export function parseAnalysisLines(sheet: readonly string[], segmentLines: readonly string[] = []): AnalysisReading {
  const text = sheet.map((line) => line.trim()).filter(Boolean);
  const lines = linesOfFirstAnalysis(text);
  const wholeBody = lines.map(blankSegmentText).filter((line) => line.trim());
  const history = historyRowsOf(wholeBody);
  const values: { [Key in BodyMetricKey]?: number } = {};
  for (const rule of METRIC_RULES) {
    const value = values[rule.metric.key] ?? findMetricValue(wholeBody, rule, history, values.weightKg);
    if (value !== null) values[rule.metric.key] = value;
  }
  return analysisReading(lines.length > 0, {
    values,
    measuredOn: findAnalysisDate(lines)?.date,
    device: findDevice(lines),
    // Of tables that were cut out, nobody can tell whose they are.
    segments: mergeSegmentSources(lines, lines === text ? segmentLines : []),
  });
}

/** A file may hold several. After the date of the next one, metrics are named again. */
function linesOfFirstAnalysis(lines: readonly string[]): readonly string[] {
  const first = findAnalysisDate(lines);
  const labels = lines.map((line) => line.replace(DECOY_LABELS, blanks));
  const isNamedIn = (part: readonly string[]) => (rule: MetricRule) => part.some((line) => rule.label.test(line));
  const next =
    first &&
    laterAnalysisDates(lines, first).find((index) =>
      METRIC_RULES.filter(isNamedIn(labels.slice(0, index))).some(isNamedIn(labels.slice(index))),
    );
  return next === undefined ? lines : lines.slice(0, next);
}

/** The first reading that is in the right unit and could be a person's. */
function findMetricValue(
  lines: readonly string[],
  rule: MetricRule,
  history: readonly HistoryRow[],
  weightKg: number | undefined,
): number | null {
  for (const index of lines.keys()) {
    const reading = readMetricOnLine(lines, index, rule, history);
    const amount = reading && inUnitOfMetric(reading, rule, weightKg);
    const value = amount === null ? null : roundTo(amount, rule.metric.digits);
    if (isBodyMetricInRange(rule.metric, value)) return value;
  }
  return null;
}

function inUnitOfMetric({ value, inPercent }: MetricReading, { percent }: MetricRule, weightKg = 0): number | null {
  switch (percent) {
    case 'required':
      return inPercent ? value : null;
    case 'forbidden':
      return inPercent ? null : value;
    case 'either':
      if (inPercent) return value;
      return weightKg > 0 ? (value / weightKg) * 100 : null;
  }
}
