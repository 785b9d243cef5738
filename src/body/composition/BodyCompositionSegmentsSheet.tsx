/*
 * Shows how the lean or fat mass of a body part changed over time, for one or two sides at once.
 * The analyses are sorted and cut to the chosen period, and from that one list come the selected
 * analysis, the series of the sides and the time axis of the chart. The body part, tissue, period
 * and selected id are local state, so a change to any of them derives the rest again. Adding and
 * editing are left to the parent.
 */
import { useState } from 'react';
import { ChartNote } from '@/body/chart/ChartNote';
import { MetricChart } from '@/body/chart/MetricChart';
import { PeriodChips } from '@/body/chart/PeriodChips';
import { SideStroke } from '@/body/parts/SideStroke';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { filterBodySeriesByPeriod } from '@/model/body/bodyPeriods';
import { sortBodyRecords } from '@/model/body/bodyRecords';
import { formatBodyMetricValue } from '@/model/body/metric';
import { SEGMENT_MASS } from '@/model/body/segmentMass';
import { BODY_SEGMENT_GROUPS, bodyMetricSeries, type SegmentTissue, segmentKey } from '@/model/body/segments';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import { Button } from '@/ui/controls/Button';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { Modal } from '@/ui/dialogs/Modal';
import './BodyCompositionSegmentsSheet.css';

/** What the sheet shows first; read once. */
export interface SegmentsStart {
  /**
   * An index into BODY_SEGMENT_GROUPS, the same number that the body map passes to `onZone`.
   */
  readonly initialPartIndex?: number | undefined;
  readonly initialTissue?: SegmentTissue | undefined;
  readonly initialSelectedId?: string | null | undefined;
  readonly initialPeriod?: number | null | undefined;
}

interface BodyCompositionSegmentsSheetProps extends SegmentsStart {
  /**
   * A missing value counts as open.
   */
  readonly open?: boolean | undefined;
  readonly analyses: readonly BodyCompositionAnalysis[];
  readonly onClose: () => void;
  readonly onAdd?: (() => void) | undefined;
  readonly onEdit?: ((analysis: BodyCompositionAnalysis) => void) | undefined;
}

/**
 * Keyed by the tissue values of the switch: `name` goes into the heading and the chart title,
 * `note` into the text at the foot.
 */
const TISSUES = {
  lean: { name: 'Безжировая масса', note: 'Безжировая масса из листа InBody. Это не отдельное измерение массы мышц.' },
  fat: { name: 'Жировая масса', note: 'Жировая масса по сегментам из листа InBody.' },
} as const;

/** The lean or the fat mass of the arms, the legs or the trunk over time. */
export function BodyCompositionSegmentsSheet(props: BodyCompositionSegmentsSheetProps) {
  const today = useToday();
  const { open = true, onAdd, onEdit } = props;
  const [partIndex, setPartIndex] = useState(props.initialPartIndex ?? 0);
  const [tissue, setTissue] = useState<SegmentTissue>(props.initialTissue ?? 'lean');
  // An id rather than an index, because an index would point at another analysis once the period
  // changes the length of the list.
  const [selectedId, setSelectedId] = useState(props.initialSelectedId);
  const [months, setMonths] = useState(props.initialPeriod ?? null);

  // An index that matches no group falls back to the first one, so `group` is always defined
  // below.
  const group = BODY_SEGMENT_GROUPS[partIndex] ?? BODY_SEGMENT_GROUPS[0];
  const { name, note } = TISSUES[tissue];
  // The filter works on series points, so each analysis is wrapped as one. The 0 is no
  // measurement; the masses are read later by bodyMetricSeries. Sorting comes first because the
  // default selection below is the last item of this list.
  const timeline = filterBodySeriesByPeriod(
    sortBodyRecords(props.analyses).map((analysis) => ({ analysis, value: 0 })),
    months,
  );
  // Has the same order and length as `timeline`, so an index from the chart fits both: a click on
  // index 2 selects `inPeriod[2]`.
  const inPeriod = timeline.map(({ analysis }) => analysis);
  // A selected analysis outside the period gives way to the last one inside it. `selectedId`
  // itself stays, so a wider period brings the old choice back. With nothing in the period this is
  // undefined, and the date line says that there are no analyses.
  const selected = inPeriod.find(({ id }) => id === selectedId) ?? inPeriod.at(-1);
  // One series per side of the group. The first is the main line of the chart and the second, if
  // there is one, its companion.
  const sides = group.sides.map((side) => bodyMetricSeries(inPeriod, segmentKey(tissue, side)));
  // Counts distinct days, not points: two analyses on different days with both arms give four
  // points but 2 dates. Zero replaces the chart with a note, and one adds the hint that a trend
  // needs two measurements.
  const dates = new Set(sides.flat().map(({ analysis }) => analysis.measuredOn)).size;

  return (
    <Modal open={open} title="По частям тела" size="wide" onClose={props.onClose}>
      <div className="stack" data-testid="bodycomp-segments">
        <SegmentedControl
          label="Часть тела"
          options={BODY_SEGMENT_GROUPS.map(({ key, label }, value) => ({
            value,
            label,
            testId: `segment-part-${key}`,
          }))}
          value={partIndex}
          onChange={setPartIndex}
        />
        <SegmentedControl
          label="Показатель сегмента"
          options={[
            { value: 'lean', label: 'Безжировая масса', testId: 'segment-tissue-lean' },
            { value: 'fat', label: 'Жир', testId: 'segment-tissue-fat' },
          ]}
          value={tissue}
          onChange={setTissue}
        />
        <div className="bc-segments__head">
          <h3>
            {group.label} · {name.toLowerCase()}
          </h3>
          <p className="small muted" data-testid="segment-date">
            {selected ? formatDateRu(selected.measuredOn, 'short', today) : 'Нет анализов'}
          </p>
        </div>
        <div className="bc-segments__values">
          {sides.map((points, index) => {
            // The sides of a group must be listed with the right one first. A group with a single
            // side is named "right" as well, but that shows only in the key and the test id, as
            // the stroke sample needs two sides.
            const side = index === 0 ? 'right' : 'left';
            // Compared by identity, which works as long as bodyMetricSeries passes on the very
            // objects of `inPeriod`. A side without a value gives undefined and shows a dash,
            // while a mass of 0 is still printed.
            const mass = points.find(({ analysis }) => analysis === selected)?.value;
            return (
              <div key={side}>
                <span className="small muted">
                  {sides.length > 1 && <SideStroke side={side} />}
                  {group.labels[index]}
                </span>
                <p className="bc-segments__value" data-testid={`segment-value-${side}`}>
                  {mass === undefined ? '—' : formatBodyMetricValue(SEGMENT_MASS, mass)}
                  {mass !== undefined && <small className="muted"> кг</small>}
                </p>
              </div>
            );
          })}
        </div>
        {dates > 0 ? (
          <MetricChart
            points={sides[0] ?? []}
            second={sides[1]}
            timeline={timeline}
            metric={{ ...SEGMENT_MASS, key: `${tissue}-${group.key}`, title: `${group.label}: ${name}` }}
            selectedIndex={selected && inPeriod.indexOf(selected)}
            showTip={false}
            testId="segment-chart"
            onSelect={(index) => setSelectedId(inPeriod[index]?.id)}
          />
        ) : (
          <ChartNote testId="segment-empty">
            За этот период нет показателей этой части тела. Загрузите лист с сегментным анализом.
          </ChartNote>
        )}
        <PeriodChips label="Период сегментного анализа" months={months} testId="segment-period" onChange={setMonths} />
        <p className="small muted">
          {dates === 1 && 'Для динамики нужны хотя бы два измерения. '}
          {dates > 0 && 'Пропущенные значения — «—», линия на них прерывается. '}
          {note} В старых анализах сегменты могут отсутствовать.
        </p>
        <div className="row row--wrap">
          {onAdd && (
            <Button size="sm" data-testid="segment-add" onClick={() => onAdd()}>
              Загрузить анализ
            </Button>
          )}
          {onEdit && selected && (
            <Button variant="ghost" size="sm" data-testid="segment-edit" onClick={() => onEdit(selected)}>
              Проверить цифры
            </Button>
          )}
        </div>
      </div>
    </Modal>
  );
}
