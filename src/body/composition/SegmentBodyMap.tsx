/*
 * Lays the segment masses of one analysis around a picture of the body, as buttons that lead to
 * the history of that body part. segmentZonesOfAnalysis picks the analysis and the one before it
 * and gives the zones with their values and changes; this component formats and places them. If
 * the picture fails to load, the buttons remain and go on working. If no zone has a value, a text
 * explains why and may offer to add an analysis.
 */
import { useState } from 'react';
import { formatBodyMetricDelta, formatBodyMetricValue } from '@/model/body/metric';
import { SEGMENT_MASS } from '@/model/body/segmentMass';
import { type SegmentTissue, segmentZonesOfAnalysis } from '@/model/body/segments';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import { Button } from '@/ui/controls/Button';
import './SegmentBodyMap.css';

interface SegmentBodyMapProps {
  readonly analyses: readonly BodyCompositionAnalysis[];
  /** The newest analysis when not given. */
  readonly selectedId?: string | null | undefined;
  readonly tissue: SegmentTissue;
  /** With the index of the body part in the segments sheet. */
  readonly onZone: (partIndex: number) => void;
  /**
   * Without it the empty state shows its text but no button.
   */
  readonly onAdd?: (() => void) | undefined;
}

/** From the edge of a zone's card to its place on the body. The figure faces the reader: its right arm is at the left. */
const LEADERS = {
  RightArm: { from: [104, 150], to: [132, 150] },
  LeftArm: { from: [260, 186], to: [238, 186] },
  Trunk: { from: [260, 58], to: [192, 128] },
  RightLeg: { from: [104, 318], to: [160, 274] },
  LeftLeg: { from: [260, 318], to: [204, 274] },
} as const;

/**
 * Chosen by `tissue`, so a new tissue value needs an entry here.
 */
const FOOTNOTES = {
  lean: 'Безжировая масса из листа InBody — не отдельная масса мышц.',
  fat: 'Жировая масса по сегментам из листа InBody, в килограммах — не процент жира.',
} as const;

/** The five segments of one analysis around a silhouette, each with its change since the analysis before. */
export function SegmentBodyMap({ analyses, selectedId, tissue, onZone, onAdd }: SegmentBodyMapProps) {
  // Once set, it stays until the component is mounted again. The leader lines go together with the
  // picture, since they would point at nothing.
  const [pictureFailed, setPictureFailed] = useState(false);
  const { selected, previous, zones } = segmentZonesOfAnalysis(analyses, selectedId, tissue);
  // The text for a zone whose change is null: either there is an earlier analysis but no pair of
  // values to compare, or there is no earlier analysis.
  const noChange = previous ? 'нет сравнения' : 'первый анализ';
  // In the leader paths a coordinate pair is turned into text by the template, so [104, 150] and
  // [132, 150] give "M104,150 L132,150". The dot sits at the `to` end, on the body.
  return (
    <div className="stack" data-testid="bodycomp-body-map">
      <fieldset className="bc-body" aria-label="Пять сегментов тела. Нажмите на зону, чтобы открыть динамику">
        {!pictureFailed && (
          <>
            <img
              className="bc-body__figure"
              src="/body-composition/segment-anatomy.png"
              width={1024}
              height={1536}
              alt=""
              onError={() => setPictureFailed(true)}
            />
            <svg className="bc-body__leaders" viewBox="0 0 364 430" aria-hidden="true">
              {Object.entries(LEADERS).map(([side, { from, to }]) => (
                <g key={side}>
                  <path d={`M${from} L${to}`} />
                  <circle cx={to[0]} cy={to[1]} r={4} />
                </g>
              ))}
            </svg>
          </>
        )}
        {zones.map(({ side, label, position, groupIndex, value, delta }) => {
          // Tested against null, so that a mass of 0 is printed and not taken for a missing one.
          const mass = value === null ? '—' : `${formatBodyMetricValue(SEGMENT_MASS, value)} кг`;
          const change = delta === null ? noChange : `${formatBodyMetricDelta(SEGMENT_MASS, delta)} кг`;
          // The card takes its height from the start of its leader line, as a share of the 430
          // units of the SVG view box: 150 / 430 puts the right arm at about 34.9%. If the view
          // box height changes, this divisor must change with it. The aria-label repeats value and
          // change because it replaces the inner text for screen readers.
          return (
            <button
              key={side}
              type="button"
              className={`bc-body__zone bc-body__zone--${position}`}
              style={{ top: `${(LEADERS[side].from[1] / 430) * 100}%` }}
              aria-label={`${label}: ${mass}. ${change}. Открыть динамику`}
              data-testid={`bodycomp-zone-${side}`}
              onClick={() => onZone(groupIndex)}
            >
              <span>{label}</span>
              <b data-testid={`bodycomp-zone-value-${side}`}>{mass}</b>
              <span data-testid={`bodycomp-zone-delta-${side}`}>{change}</span>
            </button>
          );
        })}
      </fieldset>
      {pictureFailed && (
        <p className="small muted" role="status">
          Силуэт не загрузился. Значения доступны в карточках — нажмите на часть тела, чтобы открыть её динамику.
        </p>
      )}
      {zones.every(({ value }) => value === null) && (
        <div className="stack stack--tight" data-testid="bodycomp-body-empty">
          <p className="small">
            {selected
              ? 'В этом анализе нет сегментных показателей. Выберите другую дату или загрузите лист с анализом по частям тела.'
              : 'Анализов пока нет. Загрузите лист с анализом по частям тела.'}
          </p>
          {onAdd && (
            <Button variant="secondary" onClick={() => onAdd()}>
              Загрузить анализ
            </Button>
          )}
        </div>
      )}
      <p className="small muted">
        {FOOTNOTES[tissue]} Изменение к предыдущему анализу. Нажмите на зону, чтобы открыть динамику.
      </p>
    </div>
  );
}
