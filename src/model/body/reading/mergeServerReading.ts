import { roundTo } from '@/core/arithmetic';
import { isValidLocalDate } from '@/core/dates/localDate';
import { isFiniteNumber, isText } from '@/core/narrow';
import { textHead } from '@/core/text/cutText';
import { DEVICE_MAX_LENGTH } from '@/model/body/analysisForm';
import { BODY_COMPOSITION_METRICS, getBodyCompositionMetric } from '@/model/body/compositionMetrics';
import { isBodyMetricInRange } from '@/model/body/metric';
import { isValidSegmentMass } from '@/model/body/segmentMass';
import { BODY_SEGMENT_KEYS } from '@/model/records/body';
import { type AnalysisReading, analysisReading } from './analysisReading';

/** What the server recognised on a photo goes before what was parsed from its lines, where it is plausible. */
export function mergeServerReading(
  parsed: AnalysisReading,
  server: Readonly<Record<string, unknown>> | null,
): AnalysisReading {
  if (!server) return parsed;
  const segments = { ...parsed.segments };
  for (const key of BODY_SEGMENT_KEYS) {
    const mass = server[key];
    if (isValidSegmentMass(mass)) segments[key] = mass;
  }

  const values = { ...parsed.values };
  for (const metric of BODY_COMPOSITION_METRICS) {
    const value = server[metric.key];
    if (isBodyMetricInRange(metric, value)) values[metric.key] = roundTo(value, metric.digits);
  }

  const { waterPercent, waterLiters, measuredOn, device } = server;
  const water = getBodyCompositionMetric('waterPercent');
  if (!isBodyMetricInRange(water, waterPercent) && isFiniteNumber(waterLiters) && values.weightKg) {
    const share = roundTo((waterLiters / values.weightKg) * 100, water.digits);
    if (isBodyMetricInRange(water, share)) values.waterPercent = share;
  }

  return analysisReading(parsed.hasText, {
    values,
    segments,
    measuredOn: isText(measuredOn) && isValidLocalDate(measuredOn) ? measuredOn : parsed.measuredOn,
    device: (isText(device) && textHead(device.trim(), DEVICE_MAX_LENGTH)) || parsed.device,
  });
}
