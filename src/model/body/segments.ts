import type { BodyCompositionAnalysis, BodySegmentKey } from '@/model/records/body';
import { previousAnalysis } from './analyses';
import { sortBodyRecords } from './bodyRecords';
import type { ShownBodyMetricKey } from './compositionMetrics';
import { type BodyMetric, deltaOfValues, type MetricPoint, metricPoints } from './metric';
import { isValidSegmentMass, SEGMENT_MASS } from './segmentMass';

export const BODY_SEGMENT_SIDES = ['RightArm', 'LeftArm', 'RightLeg', 'LeftLeg', 'Trunk'] as const;
export type SegmentSide = (typeof BODY_SEGMENT_SIDES)[number];

const BODY_SEGMENT_TISSUES = ['lean', 'fat'] as const;
export type SegmentTissue = (typeof BODY_SEGMENT_TISSUES)[number];

const SIDES = {
  RightArm: { side: 'RightArm', label: 'Правая рука', position: 'right-arm', groupIndex: 0 },
  LeftArm: { side: 'LeftArm', label: 'Левая рука', position: 'left-arm', groupIndex: 0 },
  Trunk: { side: 'Trunk', label: 'Корпус', position: 'trunk', groupIndex: 2 },
  RightLeg: { side: 'RightLeg', label: 'Правая нога', position: 'right-leg', groupIndex: 1 },
  LeftLeg: { side: 'LeftLeg', label: 'Левая нога', position: 'left-leg', groupIndex: 1 },
} as const satisfies Record<SegmentSide, { side: SegmentSide; label: string; position: string; groupIndex: number }>;

/** A zone of the body figure; `groupIndex` points into `BODY_SEGMENT_GROUPS`. */
type SegmentZone = (typeof SIDES)[SegmentSide];

/** From the top of the figure down. */
const BODY_SEGMENT_ZONES: readonly SegmentZone[] = Object.values(SIDES);

interface SegmentGroup {
  readonly key: 'arms' | 'legs' | 'trunk';
  readonly label: string;
  readonly sides: readonly SegmentSide[];
  /** Of the sides, in their order. */
  readonly labels: readonly string[];
}

export const BODY_SEGMENT_GROUPS: readonly [SegmentGroup, SegmentGroup, SegmentGroup] = [
  group('arms', 'Руки', ['RightArm', 'LeftArm']),
  group('legs', 'Ноги', ['RightLeg', 'LeftLeg']),
  group('trunk', 'Корпус', ['Trunk']),
];

function group(key: SegmentGroup['key'], label: string, sides: readonly SegmentSide[]): SegmentGroup {
  return { key, label, sides, labels: sides.map((side) => SIDES[side].label) };
}

interface SegmentMetric extends BodyMetric<BodySegmentKey> {
  readonly tissue: SegmentTissue;
  readonly side: SegmentSide;
  /** Its column in the backend. */
  readonly column: string;
}

export const BODY_SEGMENT_METRICS: readonly SegmentMetric[] = BODY_SEGMENT_TISSUES.flatMap((tissue) =>
  BODY_SEGMENT_SIDES.map((side) => ({
    ...SEGMENT_MASS,
    key: segmentKey(tissue, side),
    tissue,
    side,
    column: `${tissue}_${SIDES[side].position.replace('-', '_')}_kg`,
    label: SIDES[side].label,
    title: `${SIDES[side].label} · ${tissue === 'lean' ? 'безжировая масса' : 'жир'}`,
  })),
);

export function segmentKey(tissue: SegmentTissue, side: SegmentSide): BodySegmentKey {
  return `${tissue}${side}Kg`;
}

/** The tissue that the figure shows while this metric is chosen. */
export function segmentTissueOfMetric(key: ShownBodyMetricKey): SegmentTissue | null {
  if (key === 'muscleMassKg') return 'lean';
  return key === 'fatMassKg' || key === 'fatPercent' ? 'fat' : null;
}

export function bodyMetricSeries(
  analyses: readonly BodyCompositionAnalysis[],
  key: BodySegmentKey,
): MetricPoint<BodyCompositionAnalysis>[] {
  return metricPoints(sortBodyRecords(analyses), (analysis) => segmentMass(analysis, key));
}

type SegmentZoneReading = SegmentZone & {
  readonly key: BodySegmentKey;
  readonly value: number | null;
  /** Against the analysis just before. */
  readonly delta: number | null;
};

interface SegmentFigure {
  readonly selected: BodyCompositionAnalysis | null;
  readonly previous: BodyCompositionAnalysis | null;
  readonly zones: readonly SegmentZoneReading[];
}

/** An unknown id selects the newest analysis. */
export function segmentZonesOfAnalysis(
  analyses: readonly BodyCompositionAnalysis[],
  selectedId: string | null | undefined,
  tissue: SegmentTissue,
): SegmentFigure {
  const sorted = sortBodyRecords(analyses);
  const selected = sorted.find(({ id }) => id === selectedId) ?? sorted.at(-1) ?? null;
  const previous = previousAnalysis(sorted, selected);
  const zones = BODY_SEGMENT_ZONES.map((zone) => {
    const key = segmentKey(tissue, zone.side);
    const value = segmentMass(selected, key);
    const delta = deltaOfValues(SEGMENT_MASS, segmentMass(previous, key), value);
    return { ...zone, key, value: value ?? null, delta: delta?.value ?? null };
  });
  return { selected, previous, zones };
}

function segmentMass(analysis: BodyCompositionAnalysis | null, key: BodySegmentKey): number | undefined {
  const mass = analysis?.[key];
  return isValidSegmentMass(mass) ? mass : undefined;
}
